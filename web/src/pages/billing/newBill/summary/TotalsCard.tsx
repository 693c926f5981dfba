import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { ApiError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import type { BillPreview } from '#topics/cart/pricing.ts';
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

function couponProblem(coupon: BillPreview['coupon']): string | null {
  if (!coupon || coupon.ok) return null;
  return billingErrorText(new ApiError(coupon.error ?? 'COUPON_INVALID', 400, coupon.details ?? { code: coupon.code }));
}

export const TotalsCard = memo(function TotalsCard({ store, pricing, online, seeCost, onDiscount }: Props) {
  const t = useT();
  const coupon = useSummary(pricing, (bill) => bill.coupon);
  const loyaltyEarn = useSummary(pricing, (bill) => bill.loyaltyEarn);
  const problem = couponProblem(coupon);
  return (
    <Card sx={{ display: 'grid', gap: 1, p: 2 }}>
      <BillTotalsPanel pricing={pricing} seeCost={seeCost} />
      <Reductions store={store} couponRefused={problem !== null} online={online} onDiscount={onDiscount} />
      {problem && (
        <Typography role="alert" variant="body2" color="error">
          {problem}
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
        code="keep"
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
