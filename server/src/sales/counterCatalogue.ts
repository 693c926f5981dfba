import type { OfflineCatalogue } from '@mirvo/domain/api/offline.ts';
import type { AddOn, SaleLookup } from '@mirvo/domain/api/sales.ts';
import { sellingPrice } from '@mirvo/domain/footwear.ts';
import { describeVariant, scanCode } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt, stockLevels } from '#core/stockJournal.ts';
import { brands, defaultLocation } from '#masters/records.ts';

// The counter sells from the main location, so that is the stock it is told about.

export function lookUp(shop: ShopContext, code: string): SaleLookup {
  const locationId = defaultLocation(shop).id;
  const scan = scanCode(shop, code, locationId);
  if (scan.kind === 'ARTICLE') return scan;
  return {
    ...scan,
    stock: { qty: scan.variant.stockQty, seconds: stockAt(shop, scan.variant.variantId, locationId, 'SECONDS') },
  };
}

/** Every pair that can be sold, from four queries however many there are. */
export function offlineCatalogue(shop: ShopContext): OfflineCatalogue {
  const articlesById = articles.byId(shop);
  const brandsById = brands.byId(shop);
  const levels = new Map(
    stockLevels
      .list(shop, { where: { locationId: defaultLocation(shop).id } })
      .map((level) => [level.variantId, level]),
  );
  return {
    variants: variants.list(shop, { where: { active: true } }).flatMap((variant) => {
      const article = articlesById.get(variant.articleId);
      if (!article) return [];
      const level = levels.get(variant.id);
      const record = describeVariant(
        { article, variant },
        brandsById.get(article.brandId ?? '')?.name ?? null,
        level?.GOOD ?? 0,
      );
      return Object.assign(record, { altBarcodes: variant.altBarcodes, seconds: level?.SECONDS ?? 0 });
    }),
  };
}

/** The accessories that go with these pairs, as far as they are in stock. */
export function addOnsFor(shop: ShopContext, variantIds: string[]): AddOn[] {
  const locationId = defaultLocation(shop).id;
  const onBill = articles.byId(
    shop,
    [...variants.byId(shop, variantIds).values()].map((variant) => variant.articleId),
  );
  const addOnIds = new Set([...onBill.values()].flatMap((article) => article.addOnIds));
  return [...addOnIds].flatMap((articleId) => {
    const article = articles.find(shop, articleId);
    const stocked = variants
      .list(shop, { where: { articleId, active: true } })
      .filter(({ id }) => stockAt(shop, id, locationId) > 0);
    if (!article || stocked.length === 0) return [];
    return {
      articleId,
      name: article.name,
      mrp: sellingPrice(article, article.mrp),
      variants: stocked.map(({ id, barcode }) => ({ variantId: id, barcode })),
    };
  });
}
