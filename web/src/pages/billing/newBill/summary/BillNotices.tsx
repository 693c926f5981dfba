import Alert from '@mui/material/Alert';
import { BillingErrorAlert } from '#billing/BillingErrorAlert.tsx';
import type { BillPreview } from '#cart/pricing.ts';
import { sizeLabel } from '#footwear/labels.ts';
import { tOr, useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';

/** What the server foresees for the save. Shortages and approvals only warn: the save itself decides. */
export function BillNotices({ bill, error }: { bill: BillPreview; error: unknown }) {
  const t = useT();
  const shortages = bill.shortages.map(({ articleNo, size, available }) =>
    t('billing.shortage', { article: articleNo, size: sizeLabel(size), available }),
  );
  const approvals = new Set(bill.approvals.map(({ kind }) => tOr(`billing.approval.${kind}`, kind)));
  return (
    <>
      {shortages.length > 0 && <Alert severity="warning">{joinParts(...shortages)}</Alert>}
      {approvals.size > 0 && (
        <Alert severity="info">{t('billing.approval.note', { what: [...approvals].join(', ') })}</Alert>
      )}
      <BillingErrorAlert error={error} />
    </>
  );
}
