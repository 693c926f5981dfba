import { addDays } from '@mirvo/domain/dates.ts';
import { forgetFirstCost, setCost } from '#articles/costs.ts';
import { articles } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { landingCostOf } from './prices.ts';
import { purchases, type StoredPurchase } from './records.ts';

// An article costs what its latest pairs did, by the day on which they came. Each purchase remembers the cost before it,
// so that one can be put in between or taken out as from a chain. One that has been taken out remembers none.

/** The chain of an article from that day on. */
function chainFrom(shop: ShopContext, articleId: string, date: string): StoredPurchase[] {
  const where = { articleIds: { has: articleId }, status: 'ACTIVE', date: { from: date } } as const;
  return purchases.list(shop, { where, orderBy: 'date' }).filter(({ previousCosts }) => articleId in previousCosts);
}

/** Whether pairs of the article were bought or made after that day. */
export function cameLater(shop: ShopContext, articleId: string, date: string): boolean {
  const made = { articleId, type: 'PRODUCTION', date: { above: date } } as const;
  return chainFrom(shop, articleId, addDays(date, 1)).length + stockMoves.count(shop, { where: made }) > 0;
}

/** The next standing purchase of the article. */
function purchaseAfter(shop: ShopContext, { id, date }: StoredPurchase, articleId: string): StoredPurchase | undefined {
  const chain = chainFrom(shop, articleId, date);
  return chain[chain.findIndex((purchase) => purchase.id === id) + 1];
}

const withCost = ({ previousCosts }: StoredPurchase, articleId: string, cost: number) => ({
  previousCosts: { ...previousCosts, [articleId]: cost },
});

/** Pairs that came for nothing say nothing of the cost of others, whatever it took to bring them. */
function costAfter({ lines, previousCosts }: StoredPurchase, articleId: string): number {
  const isFree = lines.every((line) => line.articleId !== articleId || line.taxable === 0);
  return (isFree && previousCosts[articleId]) || landingCostOf(articleId, lines);
}

export function bookCosts(shop: ShopContext, { id, articleIds }: StoredPurchase): void {
  for (const articleId of articleIds) {
    const next = purchaseAfter(shop, purchases.get(shop, id), articleId);
    const before = next?.previousCosts[articleId] ?? articles.get(shop, articleId).cost;
    const purchase = purchases.update(shop, id, withCost(purchases.get(shop, id), articleId, before));
    const cost = costAfter(purchase, articleId);
    if (next) purchases.update(shop, next.id, withCost(next, articleId, cost));
    else if (!cameLater(shop, articleId, purchase.date)) setCost(shop, articleId, cost);
  }
}

/**
 * Takes a purchase out of the chain of every article of which it leaves no pair. A cost that something later has set is
 * left alone.
 */
export function restoreCosts(shop: ShopContext, id: string, left: readonly { articleId: string }[] = []): void {
  const purchase = purchases.get(shop, id);
  const previousCosts = { ...purchase.previousCosts };
  for (const [articleId, before] of Object.entries(purchase.previousCosts)) {
    if (left.some((line) => line.articleId === articleId)) continue;
    delete previousCosts[articleId];
    const cost = costAfter(purchase, articleId);
    const next = purchaseAfter(shop, purchase, articleId);
    if (next?.previousCosts[articleId] === cost) purchases.update(shop, next.id, withCost(next, articleId, before));
    else if (!next && articles.find(shop, articleId)?.cost === cost) setCost(shop, articleId, before);
    if (before === 0) forgetFirstCost(shop, articleId);
  }
  purchases.update(shop, id, { previousCosts });
}
