import type { Article } from '@mirvo/domain/api/articles.ts';
import type { Translate } from '#platform/messages.ts';
import { wholeRupees } from '#ui/rupees.ts';

/** Why an article's cost is not what its latest bill says. */
export function averageCostHint(t: Translate, article: Article | undefined): string | null {
  const [average, last] = [article?.cost, article?.lastCost].map((paise) => wholeRupees(paise ?? 0));
  return article?.lastCost && last !== average ? t('stock.wizard.averageCost', { amount: last }) : null;
}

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
