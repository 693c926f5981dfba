/*
 * Lists invoices as table columns, with a compact row as the narrow form. Both forms link to the
 * same invoice page and mark cancelled bills in their own way: the table mutes the row, the
 * compact form strikes the total through. A bill without a customer name is shown as a walk-in in
 * both.
 */
import type { InvoiceRow } from '@mirvo/domain/api/invoices.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { BillingStatusChip } from '#topics/billing/BillingStatusChip.tsx';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';

/**
 * Shared by the table rows and NarrowInvoice, so the two forms cannot lead to different pages.
 */
const invoiceLink = (invoice: InvoiceRow) => path`/invoices/${invoice.id}`;

/** A bill may carry udhaar without a payment row for it. */
function paidBy({ paid, udhaarAmount }: InvoiceRow): string {
  // The amounts in paid are not looked at, only its keys. With paid { CASH: 500 } and udhaarAmount
  // 200 the set holds CASH and UDHAAR, and the cell joins their two labels with a comma. Being a
  // set, it names udhaar once even if paid already has that key.
  const modes = new Set(Object.keys(paid));
  if (udhaarAmount > 0) modes.add('UDHAAR');
  return Array.from(modes, (mode) => translateCodeOrWords('billing.tender', mode)).join(', ');
}

export function InvoiceTable({ invoices }: { invoices: InvoiceRow[] }) {
  const t = useT();
  return (
    <DataTable
      label={t('billing.invoices.title')}
      rows={invoices}
      empty={t('billing.invoices.none')}
      rowLink={invoiceLink}
      rowTone={(invoice) => invoice.status === 'CANCELLED' && 'muted'}
      narrowRow={(invoice) => <NarrowInvoice invoice={invoice} />}
      columns={[
        { header: t('billing.invoices.number'), cell: (invoice) => invoice.number, noWrap: true },
        { header: t('common.date'), cell: (invoice) => formatDate(invoice.date), noWrap: true },
        {
          header: t('common.customer'),
          // A missing customer leaves the second line undefined, while a customer without a name
          // keeps the phone under the walk-in label.
          cell: ({ customer }) => <TwoLines main={customer?.name ?? t('billing.walkIn')} sub={customer?.phone} />,
        },
        { header: t('common.pairs'), count: (invoice) => invoice.pairs },
        { header: t('common.total'), money: (invoice) => invoice.total, bold: true },
        { header: t('billing.invoices.paidBy'), cell: paidBy },
        { header: t('billing.invoices.salesman'), cell: (invoice) => invoice.salesmanName },
        { header: t('common.status'), cell: (invoice) => <BillingStatusChip status={invoice.status} /> },
      ]}
    />
  );
}

function NarrowInvoice({ invoice }: { invoice: InvoiceRow }) {
  const t = useT();
  // Unlike the table, which has a status chip on each row, this form shows the chip for a
  // cancelled bill alone, to save room.
  const cancelled = invoice.status === 'CANCELLED';
  const total = formatRupees(invoice.total);
  return (
    <ListRow
      to={invoiceLink(invoice)}
      title={invoice.number}
      sub={joinParts(
        formatDate(invoice.date),
        invoice.customer?.name ?? t('billing.walkIn'),
        t('footwear.pairs', { count: invoice.pairs }),
      )}
      right={cancelled ? <s>{total}</s> : total}
      rightSub={cancelled && <BillingStatusChip status={invoice.status} />}
    />
  );
}
