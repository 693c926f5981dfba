/*
 * Draws the rows of estimates it is given, as a table or as compact rows on narrow screens, with
 * an empty state when there are none. It loads and filters nothing itself. Rows lead to the
 * estimate's own page, and cancelled ones are muted but stay in the list.
 */
import type { EstimateRow } from '@mirvo/domain/api/invoices.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { BillingStatusChip } from '#topics/billing/BillingStatusChip.tsx';
import { DataTable } from '#ui/DataTable.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, formatDateOrBlank, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';

/**
 * Used for table rows and narrow rows alike, so both lead to the same address.
 */
const estimateLink = (estimate: EstimateRow) => path`/estimates/${estimate.id}`;

export function EstimateTable({ estimates }: { estimates: EstimateRow[] }) {
  const t = useT();
  // Falls back to the walk-in text for an estimate without a customer, in both layouts.
  const customerName = (estimate: EstimateRow) => estimate.customer?.name ?? t('billing.walkIn');
  return (
    <DataTable
      label={t('billing.estimates.title')}
      rows={estimates}
      empty={<EmptyState title={t('billing.estimates.none')} sub={t('billing.estimates.noneHelp')} />}
      rowLink={estimateLink}
      rowTone={(estimate) => estimate.status === 'CANCELLED' && 'muted'}
      narrowRow={(estimate) => (
        <ListRow
          to={estimateLink(estimate)}
          title={estimate.number}
          sub={joinParts(formatDate(estimate.date), customerName(estimate))}
          right={formatRupees(estimate.total)}
          rightSub={<BillingStatusChip status={estimate.status} />}
        />
      )}
      columns={[
        { header: t('billing.estimates.number'), cell: (estimate) => estimate.number, noWrap: true },
        { header: t('common.date'), cell: (estimate) => formatDate(estimate.date), noWrap: true },
        { header: t('common.customer'), cell: customerName },
        { header: t('common.pairs'), count: (estimate) => estimate.pairs },
        { header: t('common.total'), money: (estimate) => estimate.total, bold: true },
        {
          header: t('billing.estimates.validTill'),
          // The validity date is optional, unlike the estimate's own date, so it goes through the
          // formatter that allows for a blank. The narrow row leaves this date out, along with the
          // number of pairs.
          cell: (estimate) => formatDateOrBlank(estimate.validTill),
          noWrap: true,
        },
        { header: t('common.status'), cell: (estimate) => <BillingStatusChip status={estimate.status} /> },
      ]}
    />
  );
}
