import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { STOCK_BUCKETS, type StockMoveType } from '@mirvo/domain/journals.ts';
import { getPair, mrpOf, oldMrpPairs } from '#articles/pairs.ts';
import { variants, type StoredVariant } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt, stockLevels } from '#core/stockJournal.ts';
import { pairsInTransit } from '#transfers/transfers.ts';

/** These pairs are tagged at today's MRP. One that is returned or found again may well bear the old sticker. */
const NEWLY_TAGGED: readonly StockMoveType[] = ['PURCHASE', 'PRODUCTION', 'OPENING'];

const goodPairsHere = (shop: ShopContext, variantId: string) => stockLevels.sum(shop, 'GOOD', { where: { variantId } });

/** Good or not: seconds are sold, too, and a damaged pair may be made good. */
const pairsHere = (shop: ShopContext, variantId: string) =>
  sumOf(STOCK_BUCKETS, (bucket) => stockLevels.sum(shop, bucket, { where: { variantId } }));

export const pairsOnTheWay = (variantId: string, inTransit: ReturnType<typeof pairsInTransit>): number =>
  sumOf(inTransit, (pair) => (pair.variantId === variantId ? pair.qty : 0));

/** The pairs that can bear a sticker: those at every location, good or not, and those on the way between two. */
export const taggedPairs = (shop: ShopContext, variantId: string, inTransit = pairsInTransit(shop)): number =>
  pairsHere(shop, variantId) + pairsOnTheWay(variantId, inTransit);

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
  const good = goodPairsHere(shop, variantId) + pairsOnTheWay(variantId, pairsInTransit(shop));
  variants.update(shop, variantId, { oldMrpQty: oldMrpPairs(variant, good) });
}

export const NEW_STICKERS = { oldMrp: null, oldMrpQty: 0 };

/**
 * Notes that so many pairs of a size still bear the sticker that they had before its MRP changed. A size has room for one
 * old price. If the stickers differ, it is the lower, so that no pair sells above its own.
 */
export function keepStickers(
  shop: ShopContext,
  variant: StoredVariant,
  { was, now, pairs }: { was: number; now: number; pairs: number },
): void {
  const earlier = oldMrpPairs(variant, pairs);
  const stickers = [earlier > 0 ? variant.oldMrp : null, earlier < pairs ? was : null];
  const oldMrp = Math.min(...stickers.flatMap((price) => price ?? []));
  // Pairs of an article without an MRP bear no sticker at all.
  const marked = pairs > 0 && oldMrp > 0 && oldMrp !== now;
  variants.update(shop, variant.id, marked ? { oldMrp, oldMrpQty: pairs } : NEW_STICKERS);
}

/** As many pairs as got a new label no longer sell at the old MRP: all but those on the way, unless told otherwise. */
export function putNewLabels(shop: ShopContext, variantId: string, pairs = pairsHere(shop, variantId)): void {
  const variant = variants.get(shop, variantId);
  const oldMrpQty = Math.max(0, oldMrpPairs(variant, taggedPairs(shop, variantId)) - pairs);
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

/** Sold pairs that come back bear the sticker of their day, whatever the MRP has become since. Below 0, they leave again. */
export function countStickersBack(shop: ShopContext, variantId: string, sticker: number, pairs: number): void {
  const { article, variant } = getPair(shop, variantId);
  if (sticker === mrpOf(article, variant.size)) return;
  const { oldMrp, oldMrpQty } = variant;
  variants.update(shop, variantId, {
    oldMrp: oldMrp && oldMrpQty > 0 ? Math.min(oldMrp, sticker) : sticker,
    oldMrpQty: Math.max(0, oldMrpQty + pairs),
  });
}
