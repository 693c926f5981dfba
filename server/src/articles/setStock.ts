import { randomUUID } from 'node:crypto';
import type { StockAdjustment, StockAdjustmentResult } from '@mirvo/domain/api/articles.ts';
import { allDifferent } from '@mirvo/domain/api/fields.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, stockAt, type StockChange } from '#core/stockJournal.ts';
import { activeLocation, defaultLocation } from '#masters/records.ts';
import { isOnPaper } from './costs.ts';
import { getPair, stockItemOf } from './pairs.ts';
import { articles } from './records.ts';

export const STOCK_SET_REF = 'stockSet';

/** Brings the books to the counted pairs. Sending the same counts again changes nothing. */
export function setStock(
  shop: ShopContext,
  { locationId, reason, note, cells }: StockAdjustment,
): StockAdjustmentResult {
  if (!allDifferent(cells.map((cell) => cell.variantId))) throw refusal('VALIDATION');
  const location = locationId ? activeLocation(shop, locationId) : defaultLocation(shop);
  const opening = reason === 'OPENING';

  const changes = cells.map(({ variantId, qty, unitCost }): StockChange => {
    const pair = getPair(shop, variantId);
    const difference = qty - stockAt(shop, variantId, location.id);
    const { id: articleId, cost: costNow } = pair.article;
    const cost = (opening && shop.special('seeCost') && unitCost) || costNow;
    // The first pairs of an article are entered bit by bit, and one cost is shown for all of them.
    if (cost !== costNow && !isOnPaper(shop, articleId)) articles.update(shop, articleId, { cost });
    return {
      ...stockItemOf(pair),
      type: opening ? 'OPENING' : 'ADJUST',
      qty: difference,
      locationId: location.id,
      cost: cost || null,
    };
  });
  const why = opening
    ? { noteCode: 'OPENING_STOCK' as const }
    : { noteCode: 'STOCK_ADJUST' as const, noteParams: { kind: reason, note } };
  const moves = moveStock(shop, { refType: STOCK_SET_REF, refId: randomUUID(), note, ...why }, changes);

  const pairs = sumOf(moves, (move) => Math.abs(move.qty));
  if (pairs === 0) return { pairs };
  // A counter that goes offline now must know of its first pairs.
  if (opening) shop.emit('article.changed');
  audit(shop, opening ? 'STOCK_OPENING' : 'STOCK_ADJUST', {
    kind: reason,
    sizes: moves.length,
    pairs,
    location: location.name,
  });
  return { pairs };
}
