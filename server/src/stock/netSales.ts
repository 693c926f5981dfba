import type { StockMoveType } from '@mirvo/domain/journals.ts';
import type { Where } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { defaultLocation } from '#masters/records.ts';
import { invoiceLines, type StoredInvoiceLine } from '#sales/records.ts';
import { challans } from '#wholesale/records.ts';

/** The moves that sell a pair or take a sale back. */
export const NET_SALE_MOVES: readonly StockMoveType[] = [
  'SALE',
  'EXCHANGE_OUT',
  'SALE_CANCEL',
  'SALE_RETURN',
  'EXCHANGE_IN',
];

type Sold = Where<Pick<StoredInvoiceLine, 'articleId' | 'variantId' | 'colour' | 'date'>>;

/** Chooses the bills' lines whose pairs had gone out on a challan. It is the bill that sells them, but it moves no stock. */
export function billedFromChallans(shop: ShopContext, where: Sold) {
  const closed = challans.list(shop, { where: { status: { in: ['PARTLY_CLOSED', 'CLOSED'] } } });
  return { where: { ...where, invoiceId: { in: closed.flatMap(({ invoices }) => invoices.map(({ id }) => id)) } } };
}

/** The day of the latest sale by article, or by article and colour with a blank between them. A returned pair is no sale. */
export function lastSales(
  shop: ShopContext,
  where: Sold,
  groups: readonly ['articleId'] | readonly ['articleId', 'colour'] = ['articleId'],
): Map<string, string> {
  const billed = { ...where, status: 'ACTIVE' } as const;
  const whole = invoiceLines.lastBy(shop, 'date', groups, { where: { ...billed, returnedQty: 0 } });
  const partly = invoiceLines
    .list(shop, { where: { ...billed, returnedQty: { above: 0 } } })
    .filter(({ qty, returnedQty }) => returnedQty < qty)
    .map((line) => ({ ...line, last: line.date }));
  const byDay = [...whole, ...partly].toSorted((a, b) => a.last.localeCompare(b.last));
  return new Map(byDay.map((sale) => [groups.map((field) => sale[field]).join(' '), sale.last]));
}

/** Pairs sold less returns, by variant or article. One that did not sell has no entry. */
export function netSales(
  shop: ShopContext,
  by: 'variantId' | 'articleId',
  { locationId, ...where }: Sold & { locationId?: string },
): Map<string, number> {
  const sold = new Map<string, number>();
  const add = (id: string, pairs: number) => sold.set(id, (sold.get(id) ?? 0) + pairs);
  const moves = { ...where, locationId, type: { in: NET_SALE_MOVES } };
  for (const sum of stockMoves.sumBy(shop, 'qty', [by], { where: moves })) add(sum[by], -sum.total);
  // Challans leave from the main location.
  if (!locationId || locationId === defaultLocation(shop).id)
    for (const sum of invoiceLines.sumBy(shop, 'qty', [by], billedFromChallans(shop, where))) add(sum[by], sum.total);
  return new Map([...sold].filter(([, pairs]) => pairs > 0));
}
