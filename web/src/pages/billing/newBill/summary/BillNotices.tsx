/*
 * Shows the warnings that go with the open bill: a coupon entered while offline, pairs short in
 * stock, approvals needed and the pricing error. It keeps no state of its own; the coupon comes
 * from the cart and the rest from the pricing store, so the notices change as the bill is priced
 * anew.
 */
import Alert from '@mui/material/Alert';
import { useStore } from 'zustand';
import { useT } from '#platform/messages.ts';
import { BillingErrorAlert } from '#topics/billing/BillingErrorAlert.tsx';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { joinParts } from '#ui/format.ts';
import { type CartStore, useOpenCart } from '../state/cartStore.ts';
import { type PricingStore, useSummary } from '../state/pricingStore.ts';

interface Props {
  store: CartStore;
  pricing: PricingStore;
  online: boolean;
}

/** What the server foresees for the save. Shortages and approvals only warn: the save itself decides. */
export function BillNotices({ store, pricing, online }: Props) {
  const t = useT();
  const couponCode = useOpenCart(store, (cart) => cart.couponCode);
  const error = useStore(pricing.summary, (price) => price.error);
  // One text for each short article and size, later joined into a single alert.
  const shortages = useSummary(pricing, (bill) => bill.shortages).map(({ articleNo, size, available }) =>
    t('billing.shortage', { article: articleNo, size: sizeLabel(size), available }),
  );
  const needs = useSummary(pricing, (bill) => bill.approvals);
  // The set drops repeats: two needs that translate to the same words are named once.
  const approvals = new Set(needs.map(({ kind }) => translateCodeOrWords('billing.approval', kind)));
  return (
    <>
      {!online && couponCode && <Alert severity="warning">{t('billing.coupon.offline')}</Alert>}
      {shortages.length > 0 && <Alert severity="warning">{joinParts(...shortages)}</Alert>}
      {approvals.size > 0 && (
        <Alert severity="info">{t('billing.approval.note', { what: [...approvals].join(', ') })}</Alert>
      )}
      <BillingErrorAlert error={error} />
    </>
  );
}
