/*
 * Answers a search for pairs with one hit for each colour and size that has good stock. Articles
 * are narrowed by the words first, then their active variants by size and colour, and only then
 * are stock and price worked out, since the price limit applies to what a pair really sells at.
 */
import type { StockSearchHit, StockSearchQuery } from '@mirvo/domain/api/stock.ts';
import { areAtOldMrp } from '@mirvo/domain/footwear.ts';
import { comparable, undotted } from '@mirvo/domain/text.ts';
import { describeVariant, inArticleOrder } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands, categories } from '#masters/records.ts';
import { goodPairsByVariant, titleOf } from './holdings.ts';

/** The colours and sizes in stock, at any location, that fit what a customer asks for. */
export function findPairs(
  shop: ShopContext,
  { size, colour, q = '', maxMrp, ...where }: StockSearchQuery,
): StockSearchHit[] {
  const brandsById = brands.byId(shop);
  const categoriesById = categories.byId(shop);
  const brandOf = (brandId: string | null) => brandsById.get(brandId ?? '')?.name ?? null;
  const words = undotted(comparable(q)).split(' ');

  // Each word may match anywhere in the number, name or brand, in any order, so "stride ox" finds
  // an Oxford of the brand Stride.
  const named = articles.list(shop, { where, orderBy: 'articleNo' }).filter(({ articleNo, name, brandId }) => {
    const text = undotted(comparable([articleNo, name, brandOf(brandId)].join(' ')));
    return words.every((word) => text.includes(word));
  });
  const fitting = variants.list(shop, {
    where: {
      articleId: { in: named.map(({ id }) => id) },
      active: true,
      size: { sameText: size },
      colour: { sameText: colour },
    },
  });
  const good = goodPairsByVariant(
    shop,
    fitting.map(({ id }) => id),
  );
  const byArticle = Map.groupBy(fitting, (variant) => variant.articleId);

  return named.flatMap((article) => {
    const category = categoriesById.get(article.categoryId ?? '');
    return inArticleOrder(article, byArticle.get(article.id))
      .map((variant): StockSearchHit => {
        // The variant knows its colour only by name. If the article no longer lists that name, the
        // hit has no hex and falls back on the article's first photo.
        const shade = article.colours.find(({ name }) => name === variant.colour);
        const brand = brandOf(article.brandId);
        const qty = good.get(variant.id) ?? 0;
        const pair = describeVariant({ article, variant }, brand, qty, qty);
        // The price is the old MRP where a single pair would sell at it, otherwise the present
        // one. The filter below compares maxMrp with this price, and a missing or zero maxMrp sets
        // no limit.
        return {
          ...titleOf(article),
          brand,
          category: category?.name ?? null,
          categoryCode: category?.code ?? null,
          gender: article.gender,
          rack: article.rack,
          photo: shade?.photo ?? article.photos[0] ?? null,
          variantId: variant.id,
          colour: variant.colour,
          hex: shade?.hex ?? null,
          size: variant.size,
          qty,
          mrp: (areAtOldMrp(1, pair, qty) && pair.oldMrp) || pair.mrp,
        };
      })
      .filter((hit) => hit.qty > 0 && (!maxMrp || hit.mrp <= maxMrp));
  });
}
