import { pick } from '#core/answers.ts';
import { changedKeys } from '#core/audit.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { Pair } from './pairs.ts';
import {
  articles,
  pastPrices,
  pastStickers,
  PRICED_BY,
  variants,
  type StoredArticle,
  type StoredVariant,
} from './records.ts';

const pricesOf = (article: StoredArticle) => pick(article, PRICED_BY);

/** Saves the article, and keeps the prices that it had: a counter without a connection goes on billing by them. */
export function putArticle(shop: ShopContext, after: StoredArticle): void {
  const before = articles.find(shop, after.id);
  if (before && changedKeys(pricesOf(before), pricesOf(after)).length > 0)
    pastPrices.add(shop, { articleId: after.id, prices: pricesOf(before), until: shop.now });
  articles.put(shop, after);
}

/** Changes what the old stickers of a size say, and keeps what they said, for the same counter. */
export function putStickers(
  shop: ShopContext,
  variantId: string,
  after: Pick<StoredVariant, 'oldMrp' | 'oldMrpQty'>,
): void {
  const { oldMrp, oldMrpQty } = variants.get(shop, variantId);
  // A price that no pair bears any more may still be on one that was sold without the server.
  if (oldMrp !== null) pastStickers.add(shop, { variantId, oldMrp, oldMrpQty, until: shop.now });
  variants.update(shop, variantId, after);
}

/** The moments at which the prices of these pairs changed. */
export const priceChanges = (shop: ShopContext, pairs: readonly StoredVariant[]): string[] =>
  [
    ...pastPrices.list(shop, { where: { articleId: { in: pairs.map((pair) => pair.articleId) } } }),
    ...pastStickers.list(shop, { where: { variantId: { in: pairs.map((pair) => pair.id) } } }),
  ].map(({ until }) => until);

/** The article at the prices that it had before that moment. */
export function articleBefore(shop: ShopContext, article: StoredArticle, moment: string): StoredArticle {
  const past = pastPrices.first(shop, {
    where: { articleId: article.id, until: { from: moment } },
    orderBy: 'until',
  });
  return { ...article, ...past?.prices };
}

/** The same for a pair, with the old stickers that its size had. */
export function pairBefore(shop: ShopContext, { article, variant }: Pair, moment: string): Pair {
  const past = pastStickers.first(shop, {
    where: { variantId: variant.id, until: { from: moment } },
    orderBy: 'until',
  });
  return {
    article: articleBefore(shop, article, moment),
    variant: { ...variant, ...(past && pick(past, ['oldMrp', 'oldMrpQty'])) },
  };
}
