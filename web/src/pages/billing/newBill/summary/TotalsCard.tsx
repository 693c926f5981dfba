/*
 * Puts the bill's figures on a card together with the two ways to lower them, a coupon code and a
 * discount. The code goes into the cart store as it is typed, and the verdict on it comes back
 * through the pricing store, from which the card draws the refusal or the confirmation. Enter in
 * the coupon field ties the two together: it waits for a pending price before it moves the cursor
 * on or leaves it for another code.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { type KeyboardEvent, memo, type RefObject, useState } from 'react';
import { stopTypist, useTypeAhead } from '#hands/typeAhead.ts';
import { useT } from '#platform/messages.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { couponError } from '#topics/cart/pricing.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { type CartStore, useCart, useOpenCart } from '../state/cartStore.ts';
import { type PricingStore, useSummary } from '../state/pricingStore.ts';
import { goToScanField } from '../state/useScanFocus.ts';
import { BillTotalsPanel } from './BillTotalsPanel.tsx';

interface Props {
  store: CartStore;
  pricing: PricingStore;
  online: boolean;
  seeCost: boolean;
  scanField: RefObject<HTMLInputElement | null>;
  onDiscount: () => void;
}

/** What is said of a coupon as it is typed. One that a change of the bill makes void must not move the lines. */
function showToTypist(text: HTMLElement | null) {
  // React calls this ref with the element when the message appears and with null when it goes. As
  // the function is the same at each render, a message that stays isn't scrolled to again. The
  // parent is the card, so focus anywhere in it counts.
  if (text?.parentElement?.contains(document.activeElement)) text.scrollIntoView({ block: 'nearest' });
}

/**
 * The seeCost flag is split off because only the figures need it. Reductions gets the refusal as a
 * boolean, so a new error object with the same outcome doesn't defeat its memo.
 */
export const TotalsCard = memo(function TotalsCard({ seeCost, ...props }: Props) {
  const { pricing } = props;
  const t = useT();
  const coupon = useSummary(pricing, (bill) => bill.coupon);
  const loyaltyEarn = useSummary(pricing, (bill) => bill.loyaltyEarn);
  const refused = couponError(coupon);
  return (
    <Card sx={{ display: 'grid', gap: 1, p: 2 }}>
      <BillTotalsPanel pricing={pricing} seeCost={seeCost} />
      <Reductions {...props} couponRefused={refused !== null} />
      {refused && (
        <Typography ref={showToTypist} role="alert" variant="body2" color="error" sx={{ scrollMarginBottom: 16 }}>
          {billingErrorText(refused)}
        </Typography>
      )}
      {coupon?.ok && (
        <Typography variant="body2" color="success">
          {t('billing.coupon.applied', { code: coupon.code })}
        </Typography>
      )}
      {loyaltyEarn > 0 && (
        <Typography variant="body2" color="textSecondary">
          {t('billing.totals.earn', { points: loyaltyEarn })}
        </Typography>
      )}
    </Card>
  );
});

/** After a coupon or none and Enter, the next pair is typed, or another coupon once this one is refused. */
function useCouponEnter({ pricing, scanField }: Pick<Props, 'pricing' | 'scanField'>) {
  // True from an Enter that has to wait until the price has come.
  const [asked, setAsked] = useState(false);
  useTypeAhead(asked && 'answer');

  // Whoever has moved to another field meanwhile is left there. The bill is read at this moment
  // and not at the key press, so the verdict is on the price that was waited for. A refused code
  // keeps the focus for correction.
  function goOn(field: HTMLInputElement) {
    if (document.activeElement !== field) return;
    if (couponError(pricing.bill().coupon)) return stopTypist();
    field.blur();
    goToScanField(scanField);
  }
  return ({ key, target }: KeyboardEvent) => {
    if (key !== 'Enter' || !(target instanceof HTMLInputElement)) return;
    if (!pricing.state.getState().pending) return goOn(target);
    setAsked(true);
    // A Zustand store calls its listeners on later changes only, never during subscribe, so stop
    // is set by the time it is used. That is also why the case without a pending price had to be
    // handled before.
    const stop = pricing.state.subscribe(({ pending }) => {
      if (pending) return;
      // One Enter moves the cursor once. Left subscribed, it would do so again after each later
      // change of the price.
      stop();
      goOn(target);
      setAsked(false);
    });
  };
}

type ReductionsProps = Omit<Props, 'seeCost'> & { couponRefused: boolean };

/**
 * What remains in bill is just the pricing store and the scan field, as the Enter handler needs
 * them. The coupon field is disabled offline, while the discount button stays usable and shows the
 * amount in place of its label once there is one above zero.
 */
const Reductions = memo(function Reductions({ store, couponRefused, online, onDiscount, ...bill }: ReductionsProps) {
  const t = useT();
  const onKeyDown = useCouponEnter(bill);
  const couponCode = useOpenCart(store, (cart) => cart.couponCode);
  const billDiscount = useCart(store, (cart) => cart.billDiscount);
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 1, mt: 0.75 }}>
      <CapitalsInput
        code="coupon"
        label={t('billing.coupon.label')}
        value={couponCode}
        clean={capitalsAndDigits(30, '_-')}
        onChange={(code) => store.update({ couponCode: code })}
        onKeyDown={onKeyDown}
        error={couponRefused}
        disabled={!online}
      />
      <Button variant="outlined" onClick={onDiscount}>
        {billDiscount > 0 ? `− ${formatRupees(billDiscount, 0)}` : t('billing.discount.button')}
      </Button>
    </Box>
  );
});
