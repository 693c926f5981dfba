import { mrpOf } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';

/** Every variant that a location holds any pairs of, with its good pairs valued at today's MRP and cost. */
export function valuedStock(shop: ShopContext, locationId?: string) {
  const [allArticles, allVariants] = [articles.byId(shop), variants.byId(shop)];
  return stockLevels.list(shop, { where: { locationId } }).flatMap((level) => {
    const [article, variant] = [allArticles.get(level.articleId), allVariants.get(level.variantId)];
    const { GOOD: pairs, DAMAGED: damaged, SECONDS: seconds } = level;
    if (!article || !variant || !(pairs || damaged || seconds)) return [];
    const worth = {
      mrpValue: pairs * mrpOf(article, variant.size),
      cost: pairs * article.cost,
      otherCost: (damaged + seconds) * article.cost,
    };
    return { article, variant, locationId: level.locationId, pairs, damaged, seconds, ...worth };
  });
}
