import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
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

function netSales(
  shop: ShopContext,
  where: Where<StockMove>,
): { articleId: string; variantId: string; pairs: number }[] {
  return stockMoves
    .sumBy(shop, 'qty', ['articleId', 'variantId'], { where: { ...where, type: { in: NET_SALE_MOVES } } })
    .flatMap(({ total, ...variant }) => (total < 0 ? { ...variant, pairs: -total } : []));
}

/** Pairs sold less returns, by variant. One that did not sell has no entry. */
export function netSalesByVariant(shop: ShopContext, where: Where<StockMove>): Map<string, number> {
  return new Map(netSales(shop, where).map(({ variantId, pairs }) => [variantId, pairs]));
}

/** Pairs sold less returns, by article. One that did not sell has no entry. */
export function netSalesByArticle(shop: ShopContext, articleIds: readonly string[]): Map<string, number> {
  const sold = Map.groupBy(netSales(shop, { articleId: { in: articleIds } }), ({ articleId }) => articleId);
  return new Map(Array.from(sold, ([articleId, own]) => [articleId, sumOf(own, ({ pairs }) => pairs)]));
}
