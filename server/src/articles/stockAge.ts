import type { OldestStock } from '@mirvo/domain/api/articles.ts';
import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels, stockMoves } from '#core/stockJournal.ts';

/** Moves that bring pairs new to the shop. A return or a transfer does not make a pair younger. */
const ARRIVALS: readonly StockMoveType[] = ['OPENING', 'PURCHASE', 'PRODUCTION', 'ADJUST', 'AUDIT'];

const ARRIVED = { bucket: 'GOOD', qty: { above: 0 }, type: { in: ARRIVALS } } as const;
const byNewest = (a: { date: string }, b: { date: string }) => b.date.localeCompare(a.date);

/** Newest first. */
export function arrivalsOf(
  shop: ShopContext,
  of: { variantId: string } | { articleId: string },
  limit?: number,
): StockMove[] {
  return stockMoves.list(shop, {
    where: { ...of, ...ARRIVED },
    orderBy: '-date',
    limit,
  });
}

/** Supposes that the oldest pairs were sold first, so that what is left came with the latest arrivals. */
function oldestOf(arrivals: readonly Pick<StockMove, 'date' | 'qty'>[], inStock: number): OldestStock {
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

/** Of each article the day that its oldest pair came in, by the good pairs that it has. */
export function oldestArrivals(shop: ShopContext, inStock: ReadonlyMap<string, number>): Map<string, string | null> {
  const sums = stockMoves.sumBy(shop, 'qty', ['articleId', 'date'], {
    where: { ...ARRIVED, articleId: { in: [...inStock.keys()] } },
  });
  const byArticle = Map.groupBy(sums, (sum) => sum.articleId);
  return new Map(
    Array.from(inStock, ([articleId, pairs]) => {
      const arrivals = (byArticle.get(articleId) ?? []).map(({ date, total }) => ({ date, qty: total }));
      return [articleId, oldestOf(arrivals.toSorted(byNewest), pairs).oldestInOn];
    }),
  );
}

export function oldestStock(shop: ShopContext, variantId: string, locationId?: string): OldestStock {
  return oldestOf(arrivalsOf(shop, { variantId }), stockLevels.sum(shop, 'GOOD', { where: { variantId, locationId } }));
}
