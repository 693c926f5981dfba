import type { ClaimCustomerStatus, ClaimResolution, ClaimSupplierStatus, ClaimWarranty } from '@mirvo/domain/claims.ts';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { claimStatusTone, supplierClaimTone, warrantyText } from './claimStatus.ts';

/** Lists pass the resolution too, so that a settled claim says how it was settled. */
export function ClaimStatusChip({
  status,
  resolution,
}: {
  status: ClaimCustomerStatus;
  resolution?: ClaimResolution | null;
}) {
  const t = useT();
  const label = status === 'RESOLVED' && resolution ? t(`claims.resolved.${resolution}`) : t(`claims.cust.${status}`);
  return <ToneChip label={label} tone={claimStatusTone(status)} />;
}

/** Nothing for a claim that the supplier has no part in. */
export function SupplierClaimChip({ status }: { status: ClaimSupplierStatus }) {
  const t = useT();
  return status !== 'NA' && <ToneChip label={t(`claims.sup.${status}`)} tone={supplierClaimTone(status)} />;
}

export function WarrantyChip({ warranty }: { warranty: ClaimWarranty }) {
  const t = useT();
  const tone = warranty.status === 'IN' ? 'success' : warranty.status === 'OUT' ? 'error' : 'default';
  return <ToneChip label={warrantyText(t, warranty)} tone={tone} />;
}
