import type { AgeingItem, BrokenRun, ColourRun, LowStockRun, StockAlertsQuery } from '@mirvo/domain/api/stock.ts';
import { addDays, daysBetween } from '@mirvo/domain/dates.ts';
import { stockLevel } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { coreSizesOf } from '#articles/articleViews.ts';
import { articles, variants, type StoredArticle } from '#articles/records.ts';
import { oldestArrivals } from '#articles/stockAge.ts';
import type { Where } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { goodPairs, goodPairsByArticle, titleOf } from './holdings.ts';
import { lastSales } from './netSales.ts';

/**
 * Every colour of the articles that the shop orders again, or of those chosen, with its good pairs by size. One that never
 * came is not sold out, and has none.
 */
function colourRuns(shop: ShopContext, chosen: Where<StoredArticle>): { article: StoredArticle; run: ColourRun }[] {
  const ofChosen = { articleId: chosen.id };
  const good = goodPairs(shop, ofChosen);
  const made = Map.groupBy(variants.list(shop, { where: { ...ofChosen, active: true } }), ({ articleId }) => articleId);
  const where = { status: 'ACTIVE', ...chosen } as const;
  return articles.list(shop, { where, orderBy: 'articleNo' }).flatMap((article) =>
    Array.from(
      Map.groupBy(made.get(article.id) ?? [], (variant) => variant.colour),
      ([colour, ofColour]) => {
        const stocked = ofColour.filter(({ id }) => good.has(id));
        const stock = Object.fromEntries(stocked.map(({ id, size }) => [size, good.get(id) ?? 0]));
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
  const runs = gapsIn(colourRuns(shop, filter)).toSorted((a, b) => b.missingCore.length - a.missingCore.length);
  const soldOn = lastSales(shop, { articleId: { in: runs.map((run) => run.articleId) } }, ['articleId', 'colour']);
  return runs.map((run) => ({ ...run, lastSoldOn: soldOn.get(`${run.articleId} ${run.colour}`) ?? null }));
}

/** A count needs no dates of the last sales. */
export const countBrokenRuns = (shop: ShopContext): number => gapsIn(colourRuns(shop, {})).length;

/** Those of the articles, whatever their status, that have a broken run. */
export const brokenAmong = (shop: ShopContext, articleIds: readonly string[]): Set<string> =>
  new Set(gapsIn(colourRuns(shop, { id: { in: articleIds }, status: undefined })).map((run) => run.articleId));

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

export interface IdleStock {
  article: StoredArticle;
  /** Its good pairs, over all locations. */
  qty: number;
  idleDays: number;
  lastSoldOn: string | null;
}

/**
 * The chosen articles in stock that have lain for so many days, the longest first. Stock is idle from its last sale, or
 * from the day that its oldest pair came in if that is later.
 */
export function idleStock(shop: ShopContext, where: Where<StoredArticle>, leastDays = 0): IdleStock[] {
  const good = goodPairsByArticle(shop);
  // Most articles have sold since, and need no look at their own moves.
  const selling = lastSales(shop, { date: { above: addDays(shop.today, -leastDays) } });
  const lying = articles
    .list(shop, { where, orderBy: 'articleNo' })
    .map((article) => ({ article, qty: good.get(article.id) ?? 0 }))
    .filter(({ article, qty }) => qty > 0 && !selling.has(article.id));
  const inStock = new Map(lying.map(({ article, qty }) => [article.id, qty]));
  const arrivedOn = oldestArrivals(shop, inStock);
  const soldOn = lastSales(shop, { articleId: { in: [...inStock.keys()] } });
  return lying
    .map(({ article, qty }) => {
      const [sold = '', arrived = ''] = [soldOn.get(article.id), arrivedOn.get(article.id) ?? undefined];
      const idleDays = daysBetween((sold > arrived ? sold : arrived) || shop.today, shop.today);
      return { article, qty, idleDays, lastSoldOn: sold || null };
    })
    .filter(({ idleDays }) => idleDays >= leastDays)
    .toSorted((a, b) => b.idleDays - a.idleDays);
}

/** Articles in stock that have lain unsold for the first of the shop's age bands or longer; the oldest first. */
export function ageingStock(shop: ShopContext, filter: StockAlertsQuery = {}): AgeingItem[] {
  const bands = shop.settings.ageBuckets;
  return idleStock(shop, filter, Math.min(...bands)).flatMap(({ article, ...age }) => {
    const { brandId, categoryId, season, status, mrp, cost } = article;
    const band = bands.findLastIndex((days) => age.idleDays >= days);
    const bucketDays = bands[band];
    if (bucketDays === undefined) return [];
    const valueAtCost = age.qty * cost;
    return {
      ...titleOf(article),
      brandId,
      categoryId,
      season,
      status,
      mrp,
      valueAtCost,
      bucket: band + 1,
      bucketDays,
      ...age,
    };
  });
}
