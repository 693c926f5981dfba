import { collection } from '#core/collection.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { articles } from './records.ts';

/** Under the article's id. Papers change what it costs, but not what the pairs did that were sold before its cost was known. */
const firstCosts = collection<{ id: string; cost: number }>('firstCosts');

/** A paper names the cost of an article. */
export function setCost(shop: ShopContext, articleId: string, cost: number): void {
  const known = articles.get(shop, articleId).cost || cost;
  if (known && !firstCosts.find(shop, articleId)) firstCosts.insert(shop, { id: articleId, cost: known });
  articles.update(shop, articleId, { cost });
}

/** The paper that told it first was wrong. */
export const forgetFirstCost = (shop: ShopContext, articleId: string): void => firstCosts.remove(shop, articleId);

/** What each article cost when that became known. Until a paper changes it, this is what it costs now. */
export function firstCostReader(shop: ShopContext, articleIds?: readonly string[]): (articleId: string) => number {
  const [first, now] = [firstCosts.byId(shop, articleIds), articles.byId(shop, articleIds)];
  return (articleId) => (first.get(articleId) ?? now.get(articleId))?.cost ?? 0;
}
