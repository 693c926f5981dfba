import type { ExchangeWindow, findBillQuery, ReturnableBill, ReturnableLine } from '@mirvo/domain/api/exchange.ts';
import { addDays, daysBetween } from '@mirvo/domain/dates.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import type { z } from 'zod';
import { lineItemOf } from '#articles/pairs.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { contactOf } from '#customers/records.ts';
import { salesOfPair } from '#sales/invoiceViews.ts';
import { invoiceLines, invoices, type StoredInvoiceLine, type StoredInvoice } from '#sales/records.ts';

export function exchangeWindow(shop: ShopContext, billDate: string): ExchangeWindow {
  const days = shop.settings.exchangeDays;
  const lastDay = addDays(billDate, days);
  const daysLeft = daysBetween(shop.today, lastDay);
  return { status: days === 0 ? 'NONE' : daysLeft < 0 ? 'EXPIRED' : 'WITHIN', days, daysLeft, lastDay };
}

export const paidPerPair = ({ total, qty }: StoredInvoiceLine): number => roundHalfAway(total / qty);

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

function returnableLine({ today }: ShopContext, line: StoredInvoiceLine, matched: boolean): ReturnableLine {
  const { id: lineId, qty, returnedQty, mrp, bucket, warrantyTill: till } = line;
  return {
    lineId,
    ...lineItemOf(line),
    qty,
    mrp,
    bucket,
    matched,
    returnedQty,
    returnable: line.status === 'ACTIVE' ? qty - returnedQty : 0,
    paidPerPair: paidPerPair(line),
    warranty: { status: till === null ? 'NONE' : till < today ? 'OVER' : 'ACTIVE', till },
  };
}

export function returnableBill(shop: ShopContext, id: string, matchedLineId?: string): ReturnableBill {
  const { number, date, kind, status, pairs, total, customer, locationId } = invoices.get(shop, id);
  const lines = invoiceLines
    .list(shop, { where: { invoiceId: id } })
    .map((line) => returnableLine(shop, line, line.id === matchedLineId));
  return {
    invoice: { id, number, date, kind, status, pairs, total, customer: contactOf(customer), locationId },
    returnablePairs: sumOf(lines, (line) => line.returnable),
    window: exchangeWindow(shop, date),
    canOverrideWindow: shop.special('exchangeAfterWindow'),
    lines,
  };
}

/** Newest first. A number that is not a whole bill number finds the bills whose numbers hold it. */
export function findBills(shop: ShopContext, query: z.output<typeof findBillQuery>): ReturnableBill[] {
  const { number, code, mobile, limit } = query;
  if (code) return salesOfPair(shop, code, limit).map((line) => returnableBill(shop, line.invoiceId, line.id));
  const text = number ?? mobile;
  if (!text) throw refusal('SEARCH_EMPTY');
  if (!number && text.length < 4) throw refusal('SEARCH_TOO_SHORT');

  const exact = number && invoices.first(shop, { where: { number: number.toUpperCase() } });
  const search = { text, in: [number ? 'number' : 'customerPhone'] } as const;
  const found = exact ? [exact] : invoices.list(shop, { search, orderBy: '-date', newestFirst: true, limit });
  return found.map(({ id }) => returnableBill(shop, id));
}
