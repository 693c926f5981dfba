import { roundHalfAway } from '@mirvo/domain/gst.ts';
import { shareValue } from '#articles/costs.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { landingCostOf } from './prices.ts';
import { purchases, type StoredPurchase } from './records.ts';

/** What the next purchase is compared with: the latest one, or a cost that was typed since. */
export const comparedCost = ({ lastCost, cost }: StoredArticle): number => lastCost || cost;

/** What the article did on the latest purchase of which pairs have stayed, or 0. */
function latestCost(shop: ShopContext, articleId: string): number {
  const bought = stockMoves.distinct(shop, 'refId', { where: { articleId, type: 'PURCHASE' } });
  const where = { id: { in: bought }, status: 'ACTIVE' } as const;
  const latest = purchases
    .list(shop, { where, orderBy: '-date', newestFirst: true, limit: 10 })
    .find(({ lines }) =>
      lines.some((line) => line.articleId === articleId && line.taxable > 0 && line.returned < line.qty),
    );
  return latest ? landingCostOf(articleId, latest.lines) : 0;
}

export function noteLatestCosts(shop: ShopContext, { articleIds }: StoredPurchase): void {
  for (const id of articleIds) articles.update(shop, id, { lastCost: latestCost(shop, id) });
}

/** Pairs are about to go back to their supplier. Those of a purchase leave the others at what these cost before, if they can. */
export function giveBack(
  shop: ShopContext,
  { articleId, qty }: { articleId: string; qty: number },
  value: number,
  purchase?: StoredPurchase,
): void {
  const { cost } = articles.get(shop, articleId);
  const before = purchase ? (purchase.averages ?? purchase.previousCosts)[articleId] : cost;
  // Where only this purchase told of a cost, it is unknown again.
  const isOnlyOne = cost === roundHalfAway(value / qty);
  const limit = before || latestCost(shop, articleId) || (isOnlyOne ? 0 : cost);
  shareValue(shop, { articleId, qty: -qty, value: -value }, limit);
}
