/*
 * Turns a loaded invoice into the cards beside and below its items: totals, payments, credit notes
 * and general facts. The cards fetch nothing and hold no state; they translate labels, format
 * figures and hand rows to shared components. A row that does not apply is passed as a falsy entry
 * in place of a label and value pair.
 */
import type { InvoicePage, InvoiceView, InvoicePayment } from '@mirvo/domain/api/invoices.ts';
import { formatCount, formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { DefinitionList, type DefinitionRow } from '#ui/DefinitionList.tsx';
import { formatDate, formatDateOrBlank, formatDateTime, joinParts } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TotalCard } from '../documents/TotalCard.tsx';

export function InvoiceTotalCard({ invoice }: { invoice: InvoicePage }) {
  const t = useT();
  const offers = invoice.offers.map(({ name, amount }) => ({ label: name, amount }));
  // Slabs at a zero rate are dropped, so rates of 0 and 500 leave one tax row. The rows reach the
  // card in GST mode; any other mode passes null instead of an empty list.
  const slabs = invoice.slabs
    .filter(({ rateBp }) => rateBp > 0)
    .map(({ rateBp, gst }) => ({ label: t('billing.totals.gstAt', { rate: formatPercent(rateBp) }), amount: gst }));
  // With taxable 1000, charges 50 and cost 700 the margin is 250. A missing cost leaves the margin
  // undefined, whereas a cost of 0 still counts as known.
  const { taxable, charges = 0, cost } = invoice;
  return (
    <TotalCard
      sale={invoice}
      deductions={[{ label: t('billing.totals.discount'), amount: invoice.manualDiscount }, ...offers]}
      taxes={invoice.taxMode === 'GST' ? slabs : null}
      // Freight is passed on, not earned.
      margin={cost == null ? undefined : taxable - charges - cost}
    />
  );
}

export function PaymentsCard({ invoice, payments }: { invoice: InvoicePage; payments: InvoicePayment[] }) {
  const t = useT();
  const { changeReturned, udhaarAmount, dueDate, loyaltyEarned } = invoice;
  // The voucher code stands in when there is no transaction reference, so a payment with both
  // shows the reference. Zero points become null and not a figure.
  const paymentRow = ({ mode, txnRef, voucherCode, points, amount }: InvoicePayment): DefinitionRow => [
    joinParts(t(`billing.tender.${mode}`), txnRef || voucherCode, points ? formatCount(points) : null),
    formatRupees(amount),
  ];
  // The dash answers for the payments alone: a bill sold wholly on udhaar has none, yet its due
  // date can still follow in the list.
  return (
    <SectionCard title={t('billing.invoices.payments')}>
      {payments.length === 0 && '—'}
      <DefinitionList
        figures
        rows={[
          ...payments.map(paymentRow),
          changeReturned > 0 && [t('billing.pay.change'), formatRupees(changeReturned)],
          udhaarAmount > 0 && dueDate && [t('billing.pay.dueDate'), formatDate(dueDate)],
          loyaltyEarned > 0 && [t('billing.invoices.pointsEarned'), formatCount(loyaltyEarned)],
        ]}
      />
    </SectionCard>
  );
}

/**
 * A note's total wins over its amount whenever it is present, even when it is 0.
 */
export function CreditNotesCard({ creditNotes }: { creditNotes: InvoiceView['creditNotes'] }) {
  const t = useT();
  return (
    <SectionCard title={t('billing.invoices.creditNotes')}>
      <DefinitionList
        figures
        rows={creditNotes.map((note) => [
          joinParts(note.number, formatDateOrBlank(note.date)),
          formatRupees(note.total ?? note.amount),
        ])}
      />
    </SectionCard>
  );
}

export function InvoiceFactsCard({ invoice }: { invoice: InvoicePage }) {
  const t = useT();
  return (
    <SectionCard>
      <DefinitionList
        rows={[
          [t('billing.invoices.billedBy'), invoice.cashierName],
          invoice.salesmanName && [t('billing.invoices.salesman'), invoice.salesmanName],
          [t('billing.invoices.madeAt'), formatDateTime(invoice.createdAt)],
          invoice.notes && [t('common.notes'), invoice.notes],
        ]}
      />
    </SectionCard>
  );
}
