/*
 * Changes the state of a variant's pairs at a location: between buckets, out of the stock, or onto
 * display. Rebucketing and writing off build journal lines from the same item, book them with
 * moveStock under the request's id, and then leave an audit entry on the article. Display is a
 * mere count on the variant, so it checks the stock and emits the change itself.
 */
import type { DisplayRequest, RebucketRequest, WriteOffRequest } from '@mirvo/domain/api/stock.ts';
import type { StockBucket, StockMoveType } from '@mirvo/domain/journals.ts';
import { getPair, stockItemOf } from '#articles/pairs.ts';
import { variants } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, stockAt } from '#core/stockJournal.ts';
import { defaultLocation, locations } from '#masters/records.ts';

/**
 * The bucket that receives the pairs decides the type of both lines. Three pairs from GOOD to
 * DAMAGED are booked as DAMAGE -3 and DAMAGE +3, and bringing one back as ADJUST -1 and +1.
 */
const MOVE_INTO: Record<StockBucket, StockMoveType> = { GOOD: 'ADJUST', DAMAGED: 'DAMAGE', SECONDS: 'SECONDS' };

/**
 * A cost of 0 is booked as null, so that a reader such as lostPairs looks up the article's first
 * cost instead of counting the pair as worth nothing.
 */
function pairsOf(shop: ShopContext, { variantId, locationId }: Pick<RebucketRequest, 'variantId' | 'locationId'>) {
  const pair = getPair(shop, variantId);
  return { ...stockItemOf(pair), locationId, cost: pair.article.cost || null };
}

/** Moves pairs between the good, the damaged and the seconds of one location. */
export function rebucket(shop: ShopContext, request: RebucketRequest): void {
  const { id, qty, from, to, reason: kind, note } = request;
  const item = { ...pairsOf(shop, request), type: MOVE_INTO[to] };
  moveStock(shop, { refType: 'rebucket', refId: id, note, noteCode: 'STOCK_REBUCKET', noteParams: { kind, note } }, [
    { ...item, bucket: from, qty: -qty },
    { ...item, bucket: to, qty },
  ]);
  const { articleId, articleNo, colour, size } = item;
  audit(
    shop,
    'STOCK_REBUCKET',
    { articleNo, qty, colour, size, from, to, kind },
    { entity: 'article', entityId: articleId },
  );
}

export function writeOff(shop: ShopContext, request: WriteOffRequest): void {
  const { id, qty, bucket, note } = request;
  const item = pairsOf(shop, request);
  moveStock(shop, { refType: 'writeOff', refId: id, note }, [{ ...item, type: 'WRITE_OFF', bucket, qty: -qty }]);
  audit(
    shop,
    'STOCK_WRITE_OFF',
    { articleNo: item.articleNo, qty, bucket },
    { entity: 'article', entityId: item.articleId },
  );
}

/** Display pairs are a count within the good pairs, so nothing moves in the journal. */
export function setDisplayPairs(shop: ShopContext, { variantId, locationId, displayQty }: DisplayRequest): void {
  const { display } = variants.get(shop, variantId);
  const location = locationId ? locations.get(shop, locationId) : defaultLocation(shop);
  // Stock below zero counts as none, so a display count of 0 is accepted even then.
  const available = Math.max(0, stockAt(shop, variantId, location.id));
  if (displayQty > available) throw refusal('DISPLAY_QTY_INVALID', { available });
  variants.update(shop, variantId, { display: { ...display, [location.id]: displayQty } });
  shop.emit('stock.changed');
}
