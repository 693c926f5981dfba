import type { ArticleScan, VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { LineItem, StockItem } from '@mirvo/domain/api/journals.ts';
import type { ColourLine } from '@mirvo/domain/api/transfers.ts';
import { sellingPrice } from '@mirvo/domain/footwear.ts';
import { toLatinDigits } from '@mirvo/domain/text.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { brands } from '#masters/records.ts';
import { articles, barcodes, variants, type StoredArticle, type StoredVariant } from './records.ts';

/** A variant with its article: what every document line starts from. */
export interface Pair {
  article: StoredArticle;
  variant: StoredVariant;
}

export type StockedVariant = VariantRecord & { stockQty: number };

export function getPair(shop: ShopContext, variantId: string): Pair {
  const variant = variants.get(shop, variantId);
  return { variant, article: articles.get(shop, variant.articleId) };
}

export function stockItemOf({ article, variant }: Pair): StockItem {
  return {
    articleId: article.id,
    variantId: variant.id,
    articleNo: article.articleNo,
    colour: variant.colour,
    size: variant.size,
  };
}

export function mrpOf(article: Pick<StoredArticle, 'mrp' | 'sizeMrp'>, size: string): number {
  const own = article.sizeMrp?.[size];
  return typeof own === 'number' ? own : article.mrp;
}

/** The article's own, else its brand's, else the shop's. 0 is none. */
export function warrantyDaysOf(shop: ShopContext, article: StoredArticle): number {
  return article.warrantyDays ?? brands.find(shop, article.brandId)?.warrantyDays ?? shop.settings.warrantyDays;
}

/** Pairs can leave without a bill saying which sticker they bore, so the count never exceeds the stock. */
export function oldMrpPairs(variant: StoredVariant, inStock: number): number {
  return Math.max(0, Math.min(variant.oldMrpQty, inStock));
}

/** With the good pairs of one location, or of all. `everywhere` is those of all. */
export function describeVariant(
  { article, variant }: Pair,
  brand: string | null,
  stockQty: number,
  everywhere: number,
): StockedVariant {
  return {
    variantId: variant.id,
    articleId: article.id,
    articleNo: article.articleNo,
    name: article.name,
    brand,
    brandId: article.brandId,
    categoryId: article.categoryId,
    kind: article.kind,
    colour: variant.colour,
    size: variant.size,
    barcode: variant.barcode,
    mrp: sellingPrice(article, mrpOf(article, variant.size)),
    oldMrp: variant.oldMrp && sellingPrice(article, variant.oldMrp),
    oldMrpQty: oldMrpPairs(variant, stockQty),
    ...(variant.oldMrpQty > 0 && variant.oldMrpQty < everywhere && { mixedStickers: true }),
    hsn: article.hsn,
    taxKind: article.taxKind,
    gstRateBp: article.gstRateBp,
    status: article.status,
    season: article.season,
    cost: article.cost || null,
    stockQty,
  };
}

export function variantRecord(shop: ShopContext, pair: Pair, locationId?: string): StockedVariant {
  const goodPairs = (at?: string) =>
    stockLevels.sum(shop, 'GOOD', { where: { variantId: pair.variant.id, locationId: at } });
  const brand = brands.find(shop, pair.article.brandId)?.name ?? null;
  return describeVariant(pair, brand, goodPairs(locationId), goodPairs());
}

export function pairByBarcode(shop: ShopContext, code: string): Pair | undefined {
  const printed = toLatinDigits(code).toUpperCase();
  // A list that was kept in Excel has lost the zeros that a sticker begins with.
  const barcode = barcodes.find(shop, printed) ?? barcodes.find(shop, printed.replace(/^0+/, ''));
  return barcode && getPair(shop, barcode.variantId);
}

export function articleByNumber(shop: ShopContext, articleNo: string): StoredArticle | undefined {
  return articles.first(shop, { where: { articleNo: toLatinDigits(articleNo).toUpperCase() } });
}

/** Lines of any day under the brand that their article has now, which may have been filled in or corrected since. */
export function withBrands<Line extends { articleId: string; brandId: string | null }>(
  shop: ShopContext,
  lines: readonly Line[],
): Line[] {
  const now = articles.byId(shop, [...new Set(lines.map((line) => line.articleId))]);
  return lines.map((line) => ({ ...line, brandId: (now.get(line.articleId) ?? line).brandId }));
}

/** A size or colour that was added later comes where the article has it. */
export function inArticleOrder<Variant extends Pick<StoredVariant, 'colour' | 'size'>>(
  { colours, sizes }: Pick<StoredArticle, 'colours' | 'sizes'>,
  made: readonly Variant[] = [],
): Variant[] {
  const places = new Map(colours.map(({ name }, place) => [name, place]));
  const placeOf = ({ colour, size }: Variant) => (places.get(colour) ?? 0) * sizes.length + sizes.indexOf(size);
  return made.toSorted((a, b) => placeOf(a) - placeOf(b));
}

/** A barcode names a pair; an article number, a whole name, or words that fit one article only, name an article. */
export function scanCode(
  shop: ShopContext,
  code: string,
  locationId?: string,
): { kind: 'VARIANT'; variant: StockedVariant } | ArticleScan {
  if (!code) throw refusal('SCAN_EMPTY');
  const pair = pairByBarcode(shop, code);
  if (pair) return { kind: 'VARIANT', variant: variantRecord(shop, pair, locationId) };
  const exact = articleByNumber(shop, code);
  const named = exact ? [exact] : articles.list(shop, { where: { name: { sameText: code } }, limit: 2 });
  const [article, another] =
    named.length > 0 ? named : articles.list(shop, { search: { text: code, in: ['name', 'articleNo'] }, limit: 2 });
  if (!article || another) throw refusal('NOT_FOUND', { what: 'barcode', code });
  return { kind: 'ARTICLE', articleId: article.id, articleNo: article.articleNo, name: article.name };
}

/** The sizes of a line that have pairs, in the article's order. */
export function pairsOfLine(
  shop: ShopContext,
  { articleId, colour, sizes }: ColourLine,
): { pair: Pair; qty: number }[] {
  const article = articles.get(shop, articleId);
  const made = variants.list(shop, { where: { articleId, colour: { sameText: colour } } });
  return Object.entries(sizes)
    .filter(([, qty]) => qty > 0)
    .toSorted(([a], [b]) => article.sizes.indexOf(a) - article.sizes.indexOf(b))
    .map(([size, qty]) => {
      const variant = made.find((one) => one.size === size);
      if (!variant) throw refusal('NOT_FOUND', { what: 'variant' });
      return { pair: { article, variant }, qty };
    });
}

export function lineItemOf({ variantId, articleId, articleNo, name, colour, size }: LineItem): LineItem {
  return { variantId, articleId, articleNo, name, colour, size };
}
