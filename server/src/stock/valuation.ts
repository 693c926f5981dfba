/*
 * Values stock at the MRP and cost that its articles carry now, in rows per location and variant
 * or as one sum for the whole shop. The sum multiplies pair counts by the article's price where
 * one price covers all sizes, and goes through the rows only for articles that have size prices.
 */
import { mrpOf } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { goodPairsByArticle } from './holdings.ts';

/** Every variant that a location holds any pairs of, with its good pairs valued at today's MRP and cost. */
export function valuedStock(shop: ShopContext, locationId?: string, articleIds?: readonly string[]) {
  const allArticles = articles.byId(shop, articleIds);
  const held = { articleId: { in: articleIds } };
  const allVariants = new Map(variants.list(shop, { where: held }).map((variant) => [variant.id, variant]));
  return stockLevels.list(shop, { where: { ...held, locationId } }).flatMap((level) => {
    const [article, variant] = [allArticles.get(level.articleId), allVariants.get(level.variantId)];
    const { GOOD: pairs, DAMAGED: damaged, SECONDS: seconds } = level;
    // A level with only damaged pairs or seconds stays in. With 0 good pairs, 2 damaged and a cost
    // of 300, mrpValue and cost are 0 and otherCost is 600.
    if (!article || !variant || !(pairs || damaged || seconds)) return [];
    const worth = {
      mrpValue: pairs * mrpOf(article, variant.size),
      cost: pairs * article.cost,
      otherCost: (damaged + seconds) * article.cost,
    };
    return { article, variant, locationId: level.locationId, pairs, damaged, seconds, ...worth };
  });
}

/** All good pairs, over all locations. Variants are read only where sizes have prices of their own. */
export function stockWorth(shop: ShopContext) {
  const pairsOf = goodPairsByArticle(shop);
  const [bySize, whole] = [new Array<string>(), { pairs: 0, valueAtMrp: 0, valueAtCost: 0 }];
  const add = (pairs: number, mrpValue: number, cost: number) => {
    whole.pairs += pairs;
    whole.valueAtMrp += mrpValue;
    whole.valueAtCost += cost;
  };
  for (const { id, mrp, cost, sizeMrp } of articles.list(shop)) {
    const pairs = pairsOf.get(id) ?? 0;
    // An empty sizeMrp counts as none. Each article goes one way or the other, so no pair is added
    // twice.
    if (Object.keys(sizeMrp ?? {}).length > 0) bySize.push(id);
    else add(pairs, pairs * mrp, pairs * cost);
  }
  for (const { pairs, mrpValue, cost } of valuedStock(shop, undefined, bySize)) add(pairs, mrpValue, cost);
  return whole;
}
