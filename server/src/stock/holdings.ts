/*
 * Sums the good pairs in the stock levels into maps by variant or by article, which the alerts and
 * the search look up by id. Damaged pairs and seconds are left out.
 */
import type { ArticleTitle } from '@mirvo/domain/api/stock.ts';
import { variants, type StoredArticle, type StoredVariant } from '#articles/records.ts';
import type { Where } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels, type StockLevel } from '#core/stockJournal.ts';

export const titleOf = ({ id, articleNo, name }: StoredArticle): ArticleTitle => ({ articleId: id, articleNo, name });

/** Over all locations, for the variants named or for all. One that never had stock has no entry. */
export const goodPairsByVariant = (shop: ShopContext, variantIds?: readonly string[]): Map<string, number> =>
  goodPairs(shop, { variantId: { in: variantIds } });

/**
 * Only the variant is grouped by, so the levels of several locations add up to one total unless
 * the condition names a location.
 */
export function goodPairs(shop: ShopContext, where: Where<StockLevel>): Map<string, number> {
  const sums = stockLevels.sumBy(shop, 'GOOD', ['variantId'], { where });
  return new Map(sums.map(({ variantId, total }) => [variantId, total]));
}

export function goodPairsByArticle(shop: ShopContext): Map<string, number> {
  return new Map(stockLevels.sumBy(shop, 'GOOD', ['articleId']).map(({ articleId, total }) => [articleId, total]));
}

/**
 * An article without an active variant has no entry, so callers must expect undefined.
 */
export function activeVariantsByArticle(shop: ShopContext): Map<string, StoredVariant[]> {
  return Map.groupBy(variants.list(shop, { where: { active: true } }), (variant) => variant.articleId);
}
