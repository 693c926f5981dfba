import { pick } from '#core/answers.ts';
import { changedKeys } from '#core/audit.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { articles, pastPrices, type StoredArticle } from './records.ts';

const pricesOf = (article: StoredArticle) => pick(article, ['mrp', 'sizeMrp', 'status', 'clearancePrice']);

/** Saves the article, and keeps the prices that it had: a counter without a connection goes on billing by them. */
export function putArticle(shop: ShopContext, after: StoredArticle): void {
  const before = articles.find(shop, after.id);
  if (before && changedKeys(pricesOf(before), pricesOf(after)).length > 0)
    pastPrices.add(shop, { articleId: after.id, prices: pricesOf(before), until: shop.now });
  articles.put(shop, after);
}

export const priceChanges = (shop: ShopContext, articleIds: readonly string[]): string[] =>
  pastPrices.list(shop, { where: { articleId: { in: articleIds } } }).map(({ until }) => until);

/** The article at the prices that it had before that moment. */
export function articleBefore(shop: ShopContext, article: StoredArticle, moment: string): StoredArticle {
  const past = pastPrices.first(shop, {
    where: { articleId: article.id, until: { from: moment } },
    orderBy: 'until',
  });
  return { ...article, ...past?.prices };
}
