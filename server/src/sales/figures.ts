import type { DateRange } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { ALL_PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import { firstCostReader } from '#articles/costs.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { creditNoteLines, creditNotes } from '#exchange/records.ts';
import { invoiceLines, invoices, type StoredInvoice, type BilledLine } from './records.ts';

// The day close, the dashboard, the reports and the GST returns all count sales from these, so they agree.

const standingIn = ({ from, to }: DateRange) =>
  ({ where: { date: { from, to }, status: 'ACTIVE' }, orderBy: 'date' }) as const;

type CostedLine = Pick<BilledLine, 'articleId' | 'taxable' | 'cost' | 'qty'>;

/**
 * Pairs that were sold before anybody entered their cost have cost what then became known first. While nothing is they earn
 * nothing, rather than their whole price. Credit without a pair has no cost.
 */
export function withCosts<Line extends CostedLine>(shop: ShopContext, lines: Line[]): Line[] {
  const unknown = lines.filter(({ cost, qty }) => !cost && qty > 0);
  if (unknown.length === 0) return lines;
  const costOf = firstCostReader(shop, [...new Set(unknown.map((line) => line.articleId))]);
  for (const line of unknown) line.cost = costOf(line.articleId) * line.qty || line.taxable;
  return lines;
}

/** What was sold at a cost that proves wrong, while no other is known, costs what becomes known next. */
export function forgetCostOfSold(shop: ShopContext, articleId: string, cost: number): void {
  const isWrong = (line: Pick<CostedLine, 'cost' | 'qty'>) => line.cost === line.qty * cost;
  for (const line of invoiceLines.list(shop, { where: { articleId } }).filter(isWrong))
    invoiceLines.update(shop, line.id, { cost: 0 });
  for (const line of creditNoteLines.list(shop, { where: { articleId } }).filter(isWrong))
    creditNoteLines.update(shop, line.id, { cost: 0 });
}

export const billsOf = (shop: ShopContext, period: DateRange) => invoices.list(shop, standingIn(period));
export const soldLinesOf = (shop: ShopContext, period: DateRange) =>
  withCosts(shop, invoiceLines.list(shop, standingIn(period)));
export const creditNotesOf = (shop: ShopContext, period: DateRange) => creditNotes.list(shop, standingIn(period));
export const returnedLinesOf = (shop: ShopContext, period: DateRange) =>
  withCosts(shop, creditNoteLines.list(shop, standingIn(period)));

export const sumField = <Field extends string>(rows: readonly Partial<Record<Field, number | null>>[], field: Field) =>
  sumOf(rows, (row) => row[field] ?? 0);

/** On a bill or one of its lines. A swapped pair keeps the discount of its first bill, and nobody gives it a second time. */
export const discountGiven = (
  { originalInvoiceId }: StoredInvoice,
  { discount, manualDiscount }: { discount: number; manualDiscount: number },
) => (originalInvoiceId ? { discount: discount - manualDiscount, manualDiscount: 0 } : { discount, manualDiscount });

export const discountOnLine = (bill: StoredInvoice, line: BilledLine) =>
  discountGiven(bill, { ...line, discount: line.lineDiscount + line.billDiscountShare });

export const profitOn = (lines: readonly CostedLine[]) => sumField(lines, 'taxable') - sumField(lines, 'cost');

export function salesByTender(bills: readonly StoredInvoice[]) {
  return ALL_PAYMENT_MODES.flatMap((mode) => {
    const paid = bills.map((bill) => bill.paid).filter((amounts) => amounts[mode]);
    return paid.length > 0 ? { mode, bills: paid.length, amount: sumField(paid, mode) } : [];
  });
}

/** The five articles or brands that sold the most pairs, each with one of its lines. */
export function bestSellers<Line extends BilledLine>(lines: readonly Line[], by: 'articleId' | 'brandId') {
  return [...Map.groupBy(lines, (line) => line[by]).values()]
    .flatMap((own) => (own[0] ? { line: own[0], pairs: sumField(own, 'qty'), value: sumField(own, 'total') } : []))
    .toSorted((a, b) => b.pairs - a.pairs || b.value - a.value)
    .slice(0, 5);
}
