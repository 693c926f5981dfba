import type { Variant, VariantRecord } from '@mirvo/domain/api/articles.ts';
import { sellingPrice } from '@mirvo/domain/footwear.ts';
import { ApiError } from '#platform/apiError.ts';
import { fetchArticleRun } from '#topics/footwear/api.ts';

export function toSaleVariant(
  { stockQty, ...facts }: VariantRecord,
  stock?: { qty: number; seconds?: number | null },
): Variant {
  return { ...facts, stock: stock?.qty ?? stockQty, seconds: stock?.seconds ?? null };
}

/** Reads a pair from its article's stock grid, for when there is no barcode to look it up by. */
export async function loadSaleVariant(articleId: string, variantId: string): Promise<Variant> {
  const { article, rows } = await fetchArticleRun(articleId);
  const cells = rows.flatMap(({ colour, cells }) => cells.map((cell) => ({ ...cell, colour })));
  const cell = cells.find((each) => each.variantId === variantId);
  if (!cell) throw new ApiError('NOT_FOUND', 404, { what: 'variant' });

  const { articleNo, name, brandId, categoryId, kind, hsn, taxKind, gstRateBp, status, season } = article;
  const { colour, size, barcode, mrp, oldMrp, oldMrpQty, qty, seconds } = cell;
  return {
    variantId,
    articleId,
    articleNo,
    name,
    brand: null,
    brandId,
    categoryId,
    kind,
    colour,
    size,
    barcode,
    // The grid shows what the sticker says; a scan gives what the pair sells at.
    mrp: sellingPrice(article, mrp),
    oldMrp: oldMrp && sellingPrice(article, oldMrp),
    oldMrpQty,
    hsn,
    taxKind,
    gstRateBp,
    status,
    season,
    cost: article.cost || null,
    stock: qty,
    seconds,
  };
}
