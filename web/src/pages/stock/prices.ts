import type { Article } from '@mirvo/domain/api/articles.ts';
import type { Translate } from '#platform/messages.ts';
import { wholeRupees } from '#ui/rupees.ts';

/** Why an article's cost is not what its latest bill says. */
export const averageCostHint = (t: Translate, article: Article | undefined) =>
  article?.lastCost && article.lastCost !== article.cost
    ? t('stock.wizard.averageCost', { amount: wholeRupees(article.lastCost) })
    : null;

export interface TypedPrices {
  mrp: number | null;
  /** Some sizes have an MRP of their own. */
  sizeWise: boolean;
  sizeMrp: Record<string, number>;
}

/** The size MRPs worth saving: those of the article's sizes that differ from its MRP. */
export function ownSizeMrps(
  { mrp, sizeWise, sizeMrp }: TypedPrices,
  sizes: readonly string[],
): Record<string, number> | null {
  const own = Object.entries(sizeMrp).filter(([size, paise]) => sizes.includes(size) && paise > 0 && paise !== mrp);
  return sizeWise && own.length > 0 ? Object.fromEntries(own) : null;
}

export function mrpBelowCost({ mrp, cost }: { mrp: number | null; cost?: number | null }, seesCost: boolean): boolean {
  return seesCost && mrp !== null && mrp > 0 && (cost ?? 0) > mrp;
}
