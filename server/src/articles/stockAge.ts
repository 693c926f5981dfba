import type { OldestStock } from '@mirvo/domain/api/articles.ts';
import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels, stockMoves } from '#core/stockJournal.ts';

/** Moves that bring pairs new to the shop. A return or a transfer does not make a pair younger. */
const ARRIVALS: readonly StockMoveType[] = ['OPENING', 'PURCHASE', 'PRODUCTION', 'ADJUST', 'AUDIT'];

/** The bill of a challan moves nothing, so its pairs count as sold from the day they leave. */
export const SALE_MOVES: readonly StockMoveType[] = ['SALE', 'EXCHANGE_OUT', 'CHALLAN_OUT'];

/** Newest first. */
export function arrivalsOf(
  shop: ShopContext,
  of: { variantId: string } | { articleId: string },
  limit?: number,
): StockMove[] {
  return stockMoves.list(shop, {
    where: { ...of, bucket: 'GOOD', qty: { above: 0 }, type: { in: ARRIVALS } },
    orderBy: '-date',
    limit,
  });
}

/** Supposes that the oldest pairs were sold first, so that what is left came with the latest arrivals. */
export function oldestOf(arrivals: readonly StockMove[], inStock: number): OldestStock {
  let unplaced = inStock;
  let oldest: OldestStock = { mixed: false, oldestInOn: null, oldestQty: 0 };
  for (const [date, moves] of Map.groupBy(arrivals, (move) => move.date)) {
    if (unplaced <= 0) break;
    const oldestQty = Math.min(
      unplaced,
      sumOf(moves, (move) => move.qty),
    );
    oldest = { mixed: oldest.oldestInOn !== null, oldestInOn: date, oldestQty };
    unplaced -= oldestQty;
  }
  return oldest;
}

export function oldestStock(shop: ShopContext, variantId: string, locationId?: string): OldestStock {
  return oldestOf(arrivalsOf(shop, { variantId }), stockLevels.sum(shop, 'GOOD', { where: { variantId, locationId } }));
}
