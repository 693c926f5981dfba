import { articles, type StoredArticle, type StoredVariant, variants } from '#articles/records.ts';
import { addDraftArticle, storeArticle } from '#articles/saveArticle.ts';
import { addBarcode } from '#articles/variantEdits.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import { ShopContext } from '#core/shopContext.ts';
import { colours } from '#masters/records.ts';
import type { PricedLine, PricedRow } from './priceBill.ts';
import { landingCostOf } from './prices.ts';
import { purchases, type ReceivedLine, type SizeLine, type StoredPurchase } from './records.ts';

/** Saves the row's article when it is new, and its colour when the article has not come in it before. */
function catalogued(
  shop: ShopContext,
  { article: draft, colour }: PricedRow,
  lines: readonly PricedLine[],
): StoredArticle {
  const saved = articles.find(shop, draft.id);
  if (saved?.colours.some(({ name }) => name === colour)) return saved;
  const hex = colours.first(shop, { where: { name: { sameText: colour } } })?.hex ?? null;
  const added = { name: colour, hex, photo: null };
  if (saved) {
    storeArticle(shop, { ...saved, colours: [...saved.colours, added] });
  } else {
    requireRight(shop, ['stock', 'create']);
    // It may still be without an MRP, but not below what it costs.
    if (draft.mrp > 0 && draft.mrp < landingCostOf(draft.id, lines)) throw refusal('MRP_BELOW_COST');
    addDraftArticle(shop, { ...draft, colours: [added] });
  }
  return articles.get(shop, draft.id);
}

/** Brings the catalogue up to what came, and answers the lines with their variants. */
export function receiveRows(shop: ShopContext, rows: readonly PricedRow[]): ReceivedLine[] {
  const lines = rows.flatMap((row) => row.cells);
  return rows.flatMap((row) => {
    const { articleNo } = catalogued(shop, row, lines);
    return row.cells.map((cell) => {
      const variant = variantOf(shop, cell);
      const makerBarcode = row.line.barcodes?.[cell.size];
      if (makerBarcode) addBarcode(shop, variant.id, makerBarcode);
      return { ...cell, articleNo, variantId: variant.id, returned: 0 };
    });
  });
}

/** The articles had no usual supplier before the purchase, and keep this one only as long as it stands. */
export function nameUsualSupplier(shop: ShopContext, { supplierId, firstOf = [] }: StoredPurchase): void {
  for (const articleId of firstOf) articles.update(shop, articleId, { supplierId });
}

export function forgetUsualSupplier(shop: ShopContext, { supplierId, firstOf = [] }: StoredPurchase): void {
  for (const articleId of firstOf) {
    if (articles.find(shop, articleId)?.supplierId !== supplierId) continue;
    const where = { articleIds: { has: articleId }, status: 'ACTIVE' } as const;
    const other = purchases.first(shop, { where, newestFirst: true });
    articles.update(shop, articleId, { supplierId: other?.supplierId ?? null });
  }
}

export function variantOf(shop: ShopContext, { articleId, colour, size }: SizeLine): StoredVariant {
  const variant = variants.first(shop, { where: { articleId, colour, size } });
  if (!variant) throw refusal('LINE_COLOUR_REQUIRED');
  return variant;
}
