import type { StockMove } from '@mirvo/domain/api/journals.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import { SALE_MOVES } from '#articles/stockAge.ts';
import type { Where } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';

/** The moves that sell a pair or take a sale back. */
export const NET_SALE_MOVES: readonly StockMoveType[] = [
  ...SALE_MOVES,
  'SALE_CANCEL',
  'SALE_RETURN',
  'EXCHANGE_IN',
  'CHALLAN_RETURN',
];

/** Pairs sold less returns, by variant. One that did not sell has no entry. */
export function netSalesByVariant(shop: ShopContext, where: Where<StockMove>): Map<string, number> {
  const sums = stockMoves.sumBy(shop, 'qty', ['variantId'], { where: { ...where, type: { in: NET_SALE_MOVES } } });
  return new Map(sums.filter(({ total }) => total < 0).map(({ variantId, total }) => [variantId, -total]));
}
