import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { useT } from '#platform/messages.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { couponError } from '#topics/cart/pricing.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { type CartStore, useCart, useOpenCart } from '../state/cartStore.ts';
import { type PricingStore, useSummary } from '../state/pricingStore.ts';
import { BillTotalsPanel } from './BillTotalsPanel.tsx';

interface Props {
  store: CartStore;
  pricing: PricingStore;
  online: boolean;
  seeCost: boolean;
  onDiscount: () => void;
}

export const TotalsCard = memo(function TotalsCard({ store, pricing, online, seeCost, onDiscount }: Props) {
  const t = useT();
  const coupon = useSummary(pricing, (bill) => bill.coupon);
  const loyaltyEarn = useSummary(pricing, (bill) => bill.loyaltyEarn);
  const refused = couponError(coupon);
  return (
    <Card sx={{ display: 'grid', gap: 1, p: 2 }}>
      <BillTotalsPanel pricing={pricing} seeCost={seeCost} />
      <Reductions store={store} couponRefused={refused !== null} online={online} onDiscount={onDiscount} />
      {refused && (
        <Typography role="alert" variant="body2" color="error">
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

type ReductionsProps = Pick<Props, 'store' | 'online' | 'onDiscount'> & { couponRefused: boolean };

const Reductions = memo(function Reductions({ store, couponRefused, online, onDiscount }: ReductionsProps) {
  const t = useT();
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
        error={couponRefused}
        disabled={!online}
      />
      <Button variant="outlined" onClick={onDiscount}>
        {billDiscount > 0 ? `− ${formatRupees(billDiscount, 0)}` : t('billing.discount.button')}
      </Button>
    </Box>
  );
});
