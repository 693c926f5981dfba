import type { ExchangeWindow, findBillQuery, ReturnableBill, ReturnableLine } from '@mirvo/domain/api/exchange.ts';
import { addDays, daysBetween } from '@mirvo/domain/dates.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import type { z } from 'zod';
import { lineItemOf } from '#articles/pairs.ts';
import { replacementsAmong } from '#claims/heldPairs.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { contactOf } from '#customers/records.ts';
import { salesOfPair } from '#sales/invoiceViews.ts';
import { invoiceLines, invoices, type StoredInvoiceLine, type StoredInvoice } from '#sales/records.ts';

export function exchangeWindow(
  shop: ShopContext,
  { date, exchangeDays: days = shop.settings.exchangeDays }: Pick<StoredInvoice, 'date' | 'exchangeDays'>,
): ExchangeWindow {
  const lastDay = addDays(date, days);
  const daysLeft = daysBetween(shop.today, lastDay);
  return { status: days === 0 ? 'NONE' : daysLeft < 0 ? 'EXPIRED' : 'WITHIN', days, daysLeft, lastDay };
}

/** The line with those of its bill that an offer priced together with it. */
export function pricedTogether(shop: ShopContext, line: StoredInvoiceLine): StoredInvoiceLine[] {
  const { invoiceId, bundle } = line;
  if (bundle === undefined) return [line];
  return invoiceLines.list(shop, { where: { invoiceId } }).filter((other) => other.bundle === bundle);
}

/** What a pair of the line counts for among those priced together: a free pair is worth as much as it would have cost. */
export const weightOf = ({ unitPrice }: StoredInvoiceLine, together: readonly StoredInvoiceLine[]): number =>
  together.length > 1 ? unitPrice : 1;

export function paidPerPair(shop: ShopContext, line: StoredInvoiceLine): number {
  const together = pricedTogether(shop, line);
  const weight = sumOf(together, (one) => one.qty * weightOf(one, together));
  return roundHalfAway((sumOf(together, (one) => one.total) * weightOf(line, together)) / weight);
}

/** The line of this bill, once it is certain that the customer still holds `qty` pairs of it. */
export function lineToTakeBack(
  shop: ShopContext,
  invoice: StoredInvoice,
  lineId: string | null | undefined,
  qty: number,
) {
  if (invoice.status === 'CANCELLED') throw refusal('INVOICE_CANCELLED', { number: invoice.number });
  const line = invoiceLines.find(shop, lineId);
  if (line?.invoiceId !== invoice.id) throw refusal('NOT_FOUND', { what: 'invoiceLine' });
  const { articleNo, colour, size, qty: sold, returnedQty: returned } = line;
  if (qty > sold - returned)
    throw refusal('RETURN_QTY_EXCEEDS', { articleNo, colour, size, sold, returned, returnable: sold - returned });
  return line;
}

function returnableLine(shop: ShopContext, line: StoredInvoiceLine, matched: boolean): ReturnableLine {
  const { id: lineId, qty, returnedQty, mrp, bucket, warrantyTill: till } = line;
  // What a claim gave in place of the pair is what the customer has in hand.
  const [replacement] = replacementsAmong(shop, line, 1);
  return {
    lineId,
    ...lineItemOf({ ...line, ...replacement }),
    qty,
    mrp,
    bucket,
    matched,
    returnedQty,
    returnable: line.status === 'ACTIVE' ? qty - returnedQty : 0,
    paidPerPair: paidPerPair(shop, line),
    warranty: { status: till === null ? 'NONE' : till < shop.today ? 'OVER' : 'ACTIVE', till },
  };
}

export function returnableBill(shop: ShopContext, id: string, matchedLineId?: string): ReturnableBill {
  const invoice = invoices.get(shop, id);
  const { number, date, kind, status, pairs, total, customer, locationId } = invoice;
  const lines = invoiceLines
    .list(shop, { where: { invoiceId: id } })
    .map((line) => returnableLine(shop, line, line.id === matchedLineId));
  return {
    invoice: { id, number, date, kind, status, pairs, total, customer: contactOf(customer), locationId },
    returnablePairs: sumOf(lines, (line) => line.returnable),
    window: exchangeWindow(shop, invoice),
    canOverrideWindow: shop.special('exchangeAfterWindow'),
    lines,
  };
}

/** Newest first. Of a number that is not whole, those that end in it come before those that hold it. */
export function findBills(shop: ShopContext, query: z.output<typeof findBillQuery>): ReturnableBill[] {
  const { number, code, mobile, limit } = query;
  if (code) return salesOfPair(shop, code, limit).map((line) => returnableBill(shop, line.invoiceId, line.id));
  const text = number ?? mobile;
  if (!text) throw refusal('SEARCH_EMPTY');
  if (!number && text.length < 4) throw refusal('SEARCH_TOO_SHORT');

  const exact = number && invoices.first(shop, { where: { number: number.toUpperCase() } });
  const newest = { orderBy: '-date', newestFirst: true, limit } as const;
  // Every number holds the financial year, so that "26" alone would find them all.
  const numbered = /^\d+$/.test(number ?? '')
    ? invoices.list(shop, { where: { serial: Number(number) }, ...newest })
    : [];
  const search = { text, in: [number ? 'number' : 'customerPhone'] } as const;
  const found = exact ? [exact] : [...numbered, ...invoices.list(shop, { search, ...newest })];
  const ids = new Set(found.map(({ id }) => id));
  return [...ids].slice(0, limit).map((id) => returnableBill(shop, id));
}
