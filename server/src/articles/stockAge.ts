import type { OldestStock } from '@mirvo/domain/api/articles.ts';
import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import type { Where } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels, stockMoves } from '#core/stockJournal.ts';
import { purchases } from '#purchases/records.ts';

/** Moves that bring pairs new to the shop. A return or a transfer does not make a pair younger. */
const ARRIVALS: readonly StockMoveType[] = ['OPENING', 'PURCHASE', 'PRODUCTION', 'ADJUST', 'AUDIT'];

const ARRIVED = { bucket: 'GOOD', qty: { above: 0 }, type: { in: ARRIVALS } } as const;
const byNewest = (a: { date: string }, b: { date: string }) => b.date.localeCompare(a.date);

const wentBack = (shop: ShopContext, where: Where<StockMove>) =>
  stockMoves.list(shop, { where: { ...where, type: 'PURCHASE_RETURN' } });

/** Newest first, without the pairs that went back to their supplier, on a return or with a cancelled purchase. */
export function arrivalsOf(shop: ShopContext, of: { variantId: string } | { articleId: string }): StockMove[] {
  const moves = stockMoves.list(shop, { where: { ...of, ...ARRIVED }, orderBy: '-date' });
  if (wentBack(shop, of).length === 0) return moves;
  const bills = purchases.byId(
    shop,
    moves.map((move) => move.refId),
  );
  return moves.flatMap((move) => {
    const bill = bills.get(move.refId ?? '');
    const returned = bill?.lines.find((line) => line.variantId === move.variantId)?.returned ?? 0;
    const qty = bill?.status === 'CANCELLED' ? 0 : move.qty - returned;
    return qty > 0 ? { ...move, qty } : [];
  });
}

/** The day a size last came in. A correction brings nothing new, unless the pairs were never entered but by a count. */
export const lastArrival = (arrivals: readonly StockMove[]): string | null =>
  (arrivals.find(({ type }) => !['ADJUST', 'AUDIT'].includes(type)) ?? arrivals.at(-1))?.date ?? null;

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
  const lying = { articleId: { in: [...inStock.keys()] } };
  const sums = stockMoves.sumBy(shop, 'qty', ['articleId', 'date'], { where: { ...ARRIVED, ...lying } });
  const byArticle = Map.groupBy(sums, (sum) => sum.articleId);
  // The sums are quick, but hold the pairs that went back.
  const sentBack = new Set(wentBack(shop, lying).map((move) => move.articleId));
  return new Map(
    Array.from(inStock, ([articleId, pairs]) => {
      const arrivals = sentBack.has(articleId)
        ? arrivalsOf(shop, { articleId })
        : (byArticle.get(articleId) ?? []).map(({ date, total }) => ({ date, qty: total }));
      return [articleId, oldestOf(arrivals.toSorted(byNewest), pairs).oldestInOn];
    }),
  );
}

export function oldestStock(shop: ShopContext, variantId: string, locationId?: string): OldestStock {
  return oldestOf(arrivalsOf(shop, { variantId }), stockLevels.sum(shop, 'GOOD', { where: { variantId, locationId } }));
}
