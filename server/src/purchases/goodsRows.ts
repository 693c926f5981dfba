import { allDifferent } from '@mirvo/domain/api/fields.ts';
import type { ArticleColourGroup, NewPurchaseArticle, PurchaseLine } from '@mirvo/domain/api/purchases.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { keepPositiveSizes, purchaseRowKey, type SizeQty } from '@mirvo/domain/purchasing.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { draftArticle } from '#articles/saveArticle.ts';
import { groupsOf } from '#core/groups.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { brands, categories, sizeScales } from '#masters/records.ts';
import type { SizeLine } from './records.ts';

/** A line of a request, checked against its article. */
export interface GoodsRow {
  line: PurchaseLine;
  /** Not yet saved when the request brings it. */
  article: StoredArticle;
  colour: string;
  /** The sizes that have pairs, in the article's order. */
  cells: (SizeLine & { free: number })[];
}

function draftOf(shop: ShopContext, { id, ...fields }: NewPurchaseArticle): StoredArticle {
  sizeScales.get(shop, fields.sizeScaleId);
  if (fields.brandId) brands.get(shop, fields.brandId);
  const { kind, gender, hsn, taxKind, gstRateBp } = fields.categoryId ? categories.get(shop, fields.categoryId) : {};
  return draftArticle(shop, id, { ...fields, kind, gender, hsn, taxKind, gstRateBp, colours: [] });
}

/** Leaves out the lines without pairs. An article and colour may stand only once. */
export function goodsRows(shop: ShopContext, lines: readonly PurchaseLine[]): GoodsRow[] {
  const drafts = new Map(lines.flatMap(({ article }) => (article ? [[article.id, draftOf(shop, article)]] : [])));
  const rows = lines.map((line): GoodsRow => {
    const articleId = line.article?.id ?? line.articleId;
    if (!articleId) throw refusal('LINE_ARTICLE_REQUIRED');
    const article = articles.find(shop, articleId) ?? drafts.get(articleId);
    if (!article) throw refusal('NOT_FOUND', { what: 'article' });
    if (Object.keys({ ...line.sizes, ...line.free }).some((size) => !article.sizes.includes(size)))
      throw refusal('LINE_SIZE_REQUIRED');

    const { articleNo, name, brandId } = article;
    const colour = article.colours.find((known) => !allDifferent([known.name, line.colour]))?.name ?? line.colour;
    const cells = article.sizes
      .map((size) => ({
        articleId,
        articleNo,
        name,
        brandId,
        colour,
        size,
        qty: line.sizes[size] ?? 0,
        free: line.free?.[size] ?? 0,
        rate: line.sizeRates?.[size] ?? line.rate ?? null,
      }))
      .filter((cell) => cell.qty + cell.free > 0);
    return { line, article, colour, cells };
  });
  if (!allDifferent(rows.map((row) => purchaseRowKey(row.article.id, row.colour)))) throw refusal('VALIDATION');
  return rows.filter((row) => row.cells.length > 0);
}

export function isSamePair(one: SizeLine, other: SizeLine): boolean {
  return (
    one.size === other.size &&
    purchaseRowKey(one.articleId, one.colour) === purchaseRowKey(other.articleId, other.colour)
  );
}

export function bySize<Line extends SizeLine>(lines: readonly Line[], pairsOf: (line: Line) => number): SizeQty {
  return keepPositiveSizes(Object.fromEntries(lines.map((line) => [line.size, pairsOf(line)])));
}

/** Null when it differs by size, or none was given. */
export function sharedRate(lines: readonly SizeLine[]): number | null {
  const [rate = lines[0]?.rate ?? null, otherRate] = new Set(
    lines.filter((line) => line.qty > 0).map((line) => line.rate),
  );
  return otherRate === undefined ? rate : null;
}

/** The lines by article and colour, each group with what `more` adds for its kind of document. */
export function groupLines<Line extends SizeLine, More>(
  shop: ShopContext,
  lines: readonly Line[],
  more: (lines: Line[], first: Line) => More,
): (ArticleColourGroup & { pairs: number } & More)[] {
  return groupsOf(lines, (line) => purchaseRowKey(line.articleId, line.colour)).map(([first, group]) => {
    const { articleId, articleNo, name, colour } = first;
    return {
      articleNo,
      name,
      brand: brands.find(shop, first.brandId)?.name ?? null,
      colour,
      sizes: articles.find(shop, articleId)?.sizes ?? group.map((line) => line.size),
      qty: bySize(group, (line) => line.qty),
      pairs: sumOf(group, (line) => line.qty),
      ...more(group, first),
    };
  });
}
