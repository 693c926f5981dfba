import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { STOCK_BUCKETS, type StockMoveType } from '@mirvo/domain/journals.ts';
import { getPair, mrpOf, oldMrpPairs } from '#articles/pairs.ts';
import { variants, type StoredVariant } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt, stockLevels } from '#core/stockJournal.ts';

/** These pairs are tagged at today's MRP. One that is returned or found again may well bear the old sticker. */
const NEWLY_TAGGED: readonly StockMoveType[] = ['PURCHASE', 'PRODUCTION', 'OPENING'];

const goodPairsHere = (shop: ShopContext, variantId: string) => stockLevels.sum(shop, 'GOOD', { where: { variantId } });

/** Good or not: seconds are sold, too, and a damaged pair may be made good. */
export const pairsHere = (shop: ShopContext, variantId: string): number =>
  sumOf(STOCK_BUCKETS, (bucket) => stockLevels.sum(shop, bucket, { where: { variantId } }));

/** So many pairs with one price on their stickers. */
export interface Stickers {
  mrp: number;
  pairs: number;
}

export const NEW_STICKERS = { oldMrp: null, oldMrpQty: 0 };

/**
 * A size has room for one price besides its MRP. If older stickers differ, it is the lowest, so that no pair sells above its
 * own. A pair that says more than the MRP sells at that, and counts only where none says less.
 */
function olderStickers(stickers: readonly Stickers[], now: number): Pick<StoredVariant, 'oldMrp' | 'oldMrpQty'> {
  // Pairs of an article without an MRP bear no sticker at all.
  const older = stickers.filter(({ mrp, pairs }) => mrp > 0 && mrp !== now && pairs !== 0);
  const lower = older.filter(({ mrp }) => mrp < now);
  const counted = lower.length > 0 ? lower : older;
  const oldMrpQty = sumOf(counted, ({ pairs }) => pairs);
  const left = counted.filter(({ pairs }) => pairs > 0);
  return oldMrpQty > 0 ? { oldMrp: Math.min(...left.map(({ mrp }) => mrp)), oldMrpQty } : NEW_STICKERS;
}

/**
 * Pairs leave in many ways that do not say whether they bore an old sticker or stood on display. Those counts are cut to
 * what is left before more pairs come in, so that the newcomers do not take them over.
 */
export function dropStaleMarks(
  shop: ShopContext,
  { variantId, locationId, type }: Pick<StockMove, 'variantId' | 'locationId' | 'type'>,
): void {
  const variant = variants.find(shop, variantId);
  if (!variant) return;

  const here = Math.max(0, stockAt(shop, variantId, locationId));
  if ((variant.display[locationId] ?? 0) > here)
    variants.update(shop, variantId, { display: { ...variant.display, [locationId]: here } });

  if (variant.oldMrpQty === 0 || !NEWLY_TAGGED.includes(type)) return;
  // Were those kept apart counted here, the counter would take as many new pairs for old ones.
  variants.update(shop, variantId, { oldMrpQty: oldMrpPairs(variant, goodPairsHere(shop, variantId)) });
}

/** Notes that so many pairs of a size still bear the stickers that they had before its MRP changed. */
export function keepStickers(
  shop: ShopContext,
  variant: StoredVariant,
  { was, now, pairs }: { was: number; now: number; pairs: number },
): void {
  const earlier = oldMrpPairs(variant, pairs);
  const stickers = [
    { mrp: variant.oldMrp ?? 0, pairs: earlier },
    { mrp: was, pairs: pairs - earlier },
  ];
  variants.update(shop, variant.id, olderStickers(stickers, now));
}

/** As many pairs as got a new label no longer sell at the old MRP. */
export function putNewLabels(shop: ShopContext, variantId: string, pairs = Infinity): void {
  const variant = variants.get(shop, variantId);
  const oldMrpQty = Math.max(0, oldMrpPairs(variant, pairsHere(shop, variantId)) - pairs);
  variants.update(shop, variantId, { oldMrpQty, oldMrp: oldMrpQty > 0 ? variant.oldMrp : null });
  shop.emit('article.changed');
}

/** The sizes of which pairs here still await a label with the present MRP, and how many. */
export function pairsToRelabel(shop: ShopContext): (StoredVariant & { pairs: number })[] {
  const marked = variants.list(shop, { where: { oldMrpQty: { above: 0 } } });
  const levels = stockLevels.list(shop, { where: { variantId: { in: marked.map(({ id }) => id) } } });
  const here = Map.groupBy(levels, (level) => level.variantId);
  return marked
    .map((variant) => {
      const inStock = sumOf(here.get(variant.id) ?? [], (level) => sumOf(STOCK_BUCKETS, (bucket) => level[bucket]));
      return { ...variant, pairs: oldMrpPairs(variant, inStock) };
    })
    .filter(({ pairs }) => pairs > 0);
}

/** Pairs that come back bear the sticker of their day, whatever the MRP has become since. Below 0, they leave again. */
export function countStickersBack(shop: ShopContext, variantId: string, sticker: number, pairs: number): void {
  const { article, variant } = getPair(shop, variantId);
  const stickers = [
    { mrp: variant.oldMrp ?? 0, pairs: variant.oldMrpQty },
    { mrp: sticker, pairs },
  ];
  variants.update(shop, variantId, olderStickers(stickers, mrpOf(article, variant.size)));
}

/**
 * The stickers of pairs that have just left for another place, where no new label reaches them. Where only some pairs bear an
 * older one, those that left are taken for as mixed as those that stay.
 */
export function sendStickers(shop: ShopContext, variantId: string, pairs: number): Stickers[] {
  const { article, variant } = getPair(shop, variantId);
  const before = Math.max(0, pairsHere(shop, variantId)) + pairs;
  const older = oldMrpPairs(variant, before);
  const sent = Math.floor((older * pairs) / before);
  variants.update(shop, variantId, { oldMrpQty: older - sent });
  return [
    { mrp: variant.oldMrp ?? 0, pairs: sent },
    { mrp: mrpOf(article, variant.size), pairs: pairs - sent },
  ].filter((stickers) => stickers.pairs > 0);
}
