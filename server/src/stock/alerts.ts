import type { AgeingItem, BrokenRun, ColourRun, LowStockRun, StockAlertsQuery } from '@mirvo/domain/api/stock.ts';
import { addDays, daysBetween } from '@mirvo/domain/dates.ts';
import { stockLevel } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { coreSizesOf, lastSoldOn } from '#articles/articleViews.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { arrivalsOf, oldestOf, SALE_MOVES } from '#articles/stockAge.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { activeVariantsByArticle, goodPairsByArticle, goodPairsByVariant, titleOf } from './holdings.ts';

/** Every colour of the articles that the shop still orders, with its good pairs by size. */
function colourRuns(shop: ShopContext, filter: StockAlertsQuery): { article: StoredArticle; run: ColourRun }[] {
  const good = goodPairsByVariant(shop);
  const made = activeVariantsByArticle(shop);
  const ordered = articles.list(shop, { where: { ...filter, status: { not: 'DISCONTINUED' } }, orderBy: 'articleNo' });
  return ordered.flatMap((article) =>
    Array.from(
      Map.groupBy(made.get(article.id) ?? [], (variant) => variant.colour),
      ([colour, ofColour]) => {
        const stock = Object.fromEntries(ofColour.map(({ id, size }) => [size, good.get(id) ?? 0]));
        return { article, run: { ...titleOf(article), colour, sizes: article.sizes, stock } };
      },
    ),
  );
}

function sizesWhere({ sizes, stock }: ColourRun, test: (qty: number) => boolean): string[] {
  return sizes.filter((size) => stock[size] !== undefined && test(stock[size]));
}

function gapsIn(runs: readonly { run: ColourRun }[]): Omit<BrokenRun, 'lastSoldOn'>[] {
  return runs.flatMap(({ run }) => {
    const remaining = sumOf(Object.values(run.stock), (qty) => qty);
    const missing = sizesWhere(run, (qty) => qty <= 0);
    const missingCore = coreSizesOf(run.sizes).filter((size) => missing.includes(size));
    return remaining > 0 && missingCore.length > 0 ? { ...run, missing, missingCore, remaining } : [];
  });
}

/** Colours in stock that lack a core size, as the article's grid marks them; the worst first. */
export function brokenRuns(shop: ShopContext, filter: StockAlertsQuery = {}): BrokenRun[] {
  return gapsIn(colourRuns(shop, filter))
    .map((run) => ({ ...run, lastSoldOn: lastSoldOn(shop, { articleId: run.articleId, colour: run.colour }) }))
    .toSorted((a, b) => b.missingCore.length - a.missingCore.length);
}

/** A count needs no date of the last sale, which is a query for each run. */
export const countBrokenRuns = (shop: ShopContext): number => gapsIn(colourRuns(shop, {})).length;

/** Colours with sizes down to their last pairs; the worst first. A sold-out size is not low. */
export function lowStockRuns(shop: ShopContext, filter: StockAlertsQuery = {}): LowStockRun[] {
  return colourRuns(shop, filter)
    .flatMap(({ article, run }) => {
      const lowAt = article.lowStockQty ?? shop.settings.lowStockQty;
      const low = sizesWhere(run, (qty) => stockLevel(qty, lowAt) === 'LOW');
      return low.length > 0 ? [{ ...run, low, lowAt }] : [];
    })
    .toSorted((a, b) => b.low.length - a.low.length);
}

/** Stock is idle from its last sale, or from the day that its oldest pair came in if that is later. */
export function idleDaysOf(shop: ShopContext, articleId: string, inStock: number): number {
  const sold = lastSoldOn(shop, { articleId }) ?? '';
  const arrived = oldestOf(arrivalsOf(shop, { articleId }), inStock).oldestInOn ?? '';
  return daysBetween((sold > arrived ? sold : arrived) || shop.today, shop.today);
}

/** Articles in stock that have lain unsold for the first of the shop's age bands or longer; the oldest first. */
export function ageingStock(shop: ShopContext, filter: StockAlertsQuery = {}): AgeingItem[] {
  const good = goodPairsByArticle(shop);
  const bands = shop.settings.ageBuckets;
  // Most articles have sold since, and need no look at their own moves.
  const sellingSince = { above: addDays(shop.today, -Math.min(...bands)) };
  const selling = new Set(
    stockMoves.distinct(shop, 'articleId', { where: { date: sellingSince, type: { in: SALE_MOVES } } }),
  );
  return articles
    .list(shop, { where: filter, orderBy: 'articleNo' })
    .flatMap((article) => {
      const { id: articleId, brandId, categoryId, season, status, mrp, cost } = article;
      const qty = good.get(articleId) ?? 0;
      if (qty <= 0 || selling.has(articleId)) return [];
      const idleDays = idleDaysOf(shop, articleId, qty);
      const band = bands.findLastIndex((days) => idleDays >= days);
      const bucketDays = bands[band];
      if (bucketDays === undefined) return [];
      const age = { idleDays, bucket: band + 1, bucketDays, lastSoldOn: lastSoldOn(shop, { articleId }) };
      return [{ ...titleOf(article), brandId, categoryId, season, status, mrp, qty, valueAtCost: qty * cost, ...age }];
    })
    .toSorted((a, b) => b.idleDays - a.idleDays);
}
