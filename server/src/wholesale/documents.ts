import type { DocumentCustomer } from '@mirvo/domain/api/customers.ts';
import type { DocumentParty, WholesaleBillLine } from '@mirvo/domain/api/wholesale/bills.ts';
import type { PickedLine, SizeLine } from '@mirvo/domain/api/wholesale/documents.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { pick } from '#core/answers.ts';
import { groupsOf } from '#core/groups.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { documentCustomer } from '#customers/records.ts';
import type { StoredInvoice } from '#sales/records.ts';
import { goodsOf, requireRatesAboveCost } from './goods.ts';
import { getParty } from './parties.ts';
import { priceGoods, requireTotal } from './pricing.ts';
import type { Billable, Goods, TradeItem } from './records.ts';

// What sales orders and challans share: both hold pairs at agreed rates, which bills then take in parts.

interface NewDocument {
  id: string;
  customerId: string;
  lines: WholesaleBillLine[];
  notes?: string;
  expectTotal?: number;
}

export function newDocument(shop: ShopContext, series: string, request: NewDocument) {
  const { id, customerId, lines, notes } = request;
  if (lines.some((line) => line.type === 'CARTON' || line.type === 'LOT')) throw refusal('LINE_TYPE_INVALID');
  const party = getParty(shop, customerId);
  const goods = goodsOf(shop, party, lines);
  requireTotal(request.expectTotal, priceGoods(shop, party, goods, {}).totals.total);
  requireRatesAboveCost(shop, goods.items);
  return {
    id,
    number: takeNumber(shop, series).number,
    date: shop.today,
    status: 'OPEN' as const,
    customerId,
    customer: documentCustomer(party),
    customerName: party.name,
    staffName: shop.staff.name,
    notes: notes || null,
    cancelReason: null,
    goods,
    invoices: [],
  };
}

type NumberedItem = TradeItem & { lineNo: number };

/** One line for each size and rate, however its pairs were entered. */
export function numberedLines({ items }: Goods): NumberedItem[] {
  return groupsOf(items, (item) => `${item.variantId} ${item.rate}`).map(([first, same], index) => ({
    ...first,
    lineNo: index + 1,
    qty: pairsIn(same),
    pack: 'LOOSE',
    note: null,
  }));
}

/** Reads how many pairs of a line the picks hold together. */
export function tally(picks: readonly PickedLine[]): (lineNo: number) => number {
  const byLine = Map.groupBy(picks, (pick) => pick.lineNo);
  return (lineNo) => pairsIn(byLine.get(lineNo) ?? []);
}

export const billedPicks = ({ invoices }: Billable) => invoices.flatMap((bill) => bill.lines);

/** The picked pairs out of those that are `open` on each line; all of them when nothing is picked. */
export function takePairs(
  lines: readonly (NumberedItem & { open: number })[],
  picks: readonly PickedLine[] | undefined,
  tooMany: 'DISPATCH_QTY_INVALID' | 'CHALLAN_QTY_INVALID',
): NumberedItem[] {
  const picked = picks && tally(picks);
  const taken = lines
    .map(({ open, ...line }) => {
      const qty = picked ? picked(line.lineNo) : open;
      if (qty > open) throw refusal(tooMany);
      return { ...line, qty };
    })
    .filter((line) => line.qty > 0);
  if (picks && pairsIn(taken) !== pairsIn(picks)) throw refusal(tooMany);
  return taken;
}

/** Sets stay sets on the bill only when the whole document is billed at once. */
export function goodsToBill({ goods }: Billable, taken: NumberedItem[]): Goods {
  return pairsIn(taken) === pairsIn(goods.items) ? goods : { items: taken, sets: 0, cartonIds: [], lotIds: [] };
}

export const picksOf = (taken: readonly NumberedItem[]): PickedLine[] =>
  taken.map(({ lineNo, qty }) => ({ lineNo, qty }));

export function withBill<Document extends Billable>(
  document: Document,
  { id, number, date, pairs }: StoredInvoice,
  taken: NumberedItem[],
): Document {
  return { ...document, invoices: [...document.invoices, { id, number, date, pairs, lines: picksOf(taken) }] };
}

export function withoutBill<Document extends Billable>(document: Document, invoiceId: string): Document {
  return { ...document, invoices: document.invoices.filter((bill) => bill.id !== invoiceId) };
}

/** A line as pages and prints show it. */
export const sizeLine = (line: NumberedItem): SizeLine =>
  pick(line, ['lineNo', 'articleId', 'articleNo', 'name', 'colour', 'size', 'rate', 'qty']);

/** The party of a document, whose id the document has itself. */
export const partyOf = ({ id: _id, ...customer }: DocumentCustomer): DocumentParty => customer;

export const billsMade = ({ invoices }: Billable) => invoices.map(({ lines, ...bill }) => bill);
