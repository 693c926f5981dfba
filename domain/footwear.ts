import { sumOf } from './gst.ts';

export const ARTICLE_STATUSES = ['ACTIVE', 'CLEARANCE', 'DISCONTINUED'] as const;
export type ArticleStatus = (typeof ARTICLE_STATUSES)[number];

export const ARTICLE_FITS = ['NARROW', 'REGULAR', 'WIDE'] as const;

export const FOOTWEAR_MATERIALS = ['LEATHER', 'TEXTILE', 'RUBBER_PLASTIC', 'WATERPROOF', 'OTHER'] as const;
export type FootwearMaterial = (typeof FOOTWEAR_MATERIALS)[number];

/** The HSN heading of footwear follows the material of its upper. */
export const HSN_BY_MATERIAL: Record<FootwearMaterial, string> = {
  WATERPROOF: '6401',
  RUBBER_PLASTIC: '6402',
  LEATHER: '6403',
  TEXTILE: '6404',
  OTHER: '6405',
};

export const STOCK_ADJUST_REASONS = ['OPENING', 'COUNT', 'DAMAGE', 'LOST', 'SAMPLE', 'FOUND', 'OTHER'] as const;
export type StockAdjustReason = (typeof STOCK_ADJUST_REASONS)[number];

/** The buckets of pairs that are not good stock. */
export const KEPT_APART = ['DAMAGED', 'SECONDS'] as const;
export type KeptApart = (typeof KEPT_APART)[number];

/** Why good pairs are put apart. They come back with the reason REPAIRED. */
export const BUCKET_REASONS = [
  'SINGLE_SHOE',
  'MISMATCHED_PAIR',
  'BOX_DAMAGED',
  'DEFECT',
  'DISPLAY_WORN',
  'CUT_SIZE',
  'OTHER',
] as const;
export type BucketReason = (typeof BUCKET_REASONS)[number];

/** The smallest and the biggest of an article's sizes are harder to sell. */
export const isOddSize = (sizes: readonly string[], size: string): boolean =>
  sizes.length > 2 && [sizes[0], sizes.at(-1)].includes(size);

/** What papers and messages say of a pair's size: nothing where the article has only one. */
export const shownSize = (size: string | null | undefined): string => (size === 'FREE' ? '' : (size ?? ''));

/** A clearance price takes the place of any MRP above it. */
export function sellingPrice(article: { status: ArticleStatus; clearancePrice?: number | null }, mrp: number): number {
  return article.status === 'CLEARANCE' && article.clearancePrice ? Math.min(mrp, article.clearancePrice) : mrp;
}

/**
 * Whether so many pairs sell at the price of before a revision: every good pair still bears that sticker, and no customer pays
 * more than it says. Where some bear the new one, only the cashier can tell which it is.
 */
export function areAtOldMrp(
  pairs: number,
  variant: { mrp: number; oldMrp: number | null; oldMrpQty: number; mixedStickers?: boolean },
  inStock: number | null | undefined,
): boolean {
  const { mrp, oldMrp, oldMrpQty, mixedStickers } = variant;
  return !mixedStickers && !!oldMrp && oldMrp < mrp && !!inStock && oldMrpQty >= Math.max(inStock, pairs);
}

/** The margin on the MRP, as a percentage with one decimal. */
export function marginPercent(mrp: number, cost: number): number {
  return mrp > 0 ? Math.round(((mrp - cost) * 1000) / mrp) / 10 : 0;
}

export type StockLevel = 'IN' | 'LOW' | 'OUT';

export function stockLevel(qty: number, lowAt = 2): StockLevel {
  if (qty <= 0) return 'OUT';
  return qty <= lowAt ? 'LOW' : 'IN';
}

/** How many good pairs may leave: any number, where the shop bills pairs whose purchase is not entered yet. */
export function pairsForSale(inStock: number, shop: { allowNegativeStock: boolean } | undefined): number {
  return shop?.allowNegativeStock ? Infinity : Math.max(0, inStock);
}

/** An assortment as it comes in a carton: `pairs[i]` pairs of `sizes[i]`. */
interface SizeSet {
  sizes: readonly string[];
  pairs: readonly number[];
}

export function pairsPerSet(ratio: SizeSet): number {
  return sumOf(ratio.pairs, (pairs) => pairs);
}

export function expandSetRatio(ratio: SizeSet, sets: number): Record<string, number> {
  const bySize = new Map<string, number>();
  ratio.sizes.forEach((size, index) => bySize.set(size, (bySize.get(size) ?? 0) + (ratio.pairs[index] ?? 0) * sets));
  return Object.fromEntries(bySize);
}

export const pairsIn = (lines: readonly { qty: number }[]) => sumOf(lines, (line) => line.qty);
