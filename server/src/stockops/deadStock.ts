/*
 * Finds stock that has lain unsold, suggests a markdown for it, and moves articles into clearance
 * and back. The dead stock list and the season leftovers share one way of building rows; they
 * differ in how the articles are chosen and in how long these must have lain. Suggestions are only
 * computed and returned: an article changes when a clearance request names a price for it. Age
 * bands and the markdown ladder come from the shop's settings.
 */
import type {
  ArticleFilter,
  ClearanceRequest,
  DeadStockEntry,
  DeadStockList,
  SeasonLeftover,
} from '@mirvo/domain/api/stockops.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sellingPrice } from '@mirvo/domain/footwear.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { updateArticle } from '#articles/saveArticle.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands } from '#masters/records.ts';
import { brokenAmong, idleStock } from '#stock/alerts.ts';
import { titleOf } from '#stock/holdings.ts';
import { netSales } from '#stock/netSales.ts';
import { seasons } from './seasons.ts';

/** The highest step of the ladder that was reached, and more for a broken run; in whole rupees. */
function markdownOf({ settings }: ShopContext, { mrp, cost }: StoredArticle, idleDays: number, broken: boolean) {
  // Sorted from the longest time down, the first step that fits is the highest one reached. With
  // steps at 90 and 180 days, 200 idle days take the step of 180. The sort works on a copy, so the
  // settings keep their order.
  const step = settings.markdownLadder.toSorted((a, b) => b.days - a.days).find(({ days }) => idleDays >= days);
  // A broken run gets its extra even before the first step is reached. Both together stop at 90%.
  const suggestedPercentBp = Math.min(9000, (step?.percentBp ?? 0) + (broken ? settings.markdownBrokenExtraBp : 0));
  // The division turns paise and basis points into rupees, which are rounded and then made paise
  // again: 999.00 less 20% is 799.2, so 799.00. With no markdown there is no price, rather than
  // the full MRP.
  const suggestedPrice = suggestedPercentBp
    ? Math.round((mrp * (10_000 - suggestedPercentBp)) / 1_000_000) * 100
    : null;
  return { suggestedPercentBp, suggestedPrice, belowCost: suggestedPrice !== null && suggestedPrice < cost };
}

/** The chosen articles that are in stock; those that have lain longest first. */
function stockEntries(shop: ShopContext, { season, ...filter }: ArticleFilter, leastIdleDays = 0): DeadStockEntry[] {
  const bands = shop.settings.ageBuckets;
  const idle = idleStock(shop, { ...filter, season: { sameText: season } }, leastIdleDays);
  // The ids are gathered first so that broken runs and sales are each fetched once for the whole
  // list, not once for each article.
  const articleIds = idle.map(({ article }) => article.id);
  const brokenRuns = brokenAmong(shop, articleIds);
  const sales = netSales(shop, 'articleId', { articleId: { in: articleIds } });
  const allBrands = brands.byId(shop);
  return idle.map(({ article, qty, idleDays, lastSoldOn }) => {
    const { id, status, mrp } = article;
    // The bands must rise for this to find the right one. With 60, 120 and 180, an article idle
    // for 130 days gets index 1, so bucket 2 with 120 days. Below the first band the index is -1
    // and the row carries no bucket.
    const band = bands.findLastIndex((days) => idleDays >= days);
    const broken = brokenRuns.has(id);
    // No dates are passed for the sales, so the sell-through sets all net sales against those
    // sales plus the pairs still here.
    const sold = sales.get(id) ?? 0;
    return {
      ...titleOf(article),
      brand: allBrands.get(article.brandId ?? '')?.name ?? null,
      season: article.season,
      status,
      mrp,
      qty,
      idleDays,
      broken,
      lastSoldOn,
      ...(band >= 0 && { bucket: band + 1, bucketDays: bands[band] }),
      sellThroughBp: shareBp(sold, sold + qty),
      clearancePrice: status === 'CLEARANCE' ? sellingPrice(article, mrp) : null,
      ...markdownOf(shop, article, idleDays, broken),
      valueAtCost: qty * article.cost,
    };
  });
}

const totalsOf = (rows: readonly DeadStockEntry[]) => ({
  pairs: sumOf(rows, (row) => row.qty),
  valueAtCost: sumOf(rows, (row) => row.valueAtCost ?? 0),
});

export function deadStock(shop: ShopContext, filter: ArticleFilter): DeadStockList {
  const { ageBuckets, markdownLadder, markdownBrokenExtraBp } = shop.settings;
  // The first band is also the least age for the list. Without any bands it is undefined, and the
  // default of 0 days lets younger stock in.
  const rows = stockEntries(shop, filter, ageBuckets[0]);
  // Each band has its entry even when no row falls into it. A row counts only in the highest band
  // it reached, so the totals don't overlap.
  const buckets = ageBuckets.map((days, band) => ({
    bucket: band + 1,
    days,
    ...totalsOf(rows.filter((row) => row.bucket === band + 1)),
  }));
  return { rows, buckets, ladder: markdownLadder, brokenExtraBp: markdownBrokenExtraBp, ageBuckets };
}

/** Stock of a season that has not begun is not left over. */
export function seasonLeftovers(shop: ShopContext): SeasonLeftover[] {
  return seasons
    .list(shop, { where: { active: true, startDate: { to: shop.today } }, orderBy: 'endDate' })
    .map(({ id, name, endDate }) => {
      // Articles are tied to a season by its name, not its id. No least age is given, so stock
      // that sold recently is included as well.
      const rows = stockEntries(shop, { season: name });
      // Negative while the season still runs, hence the floor at 0. On the last day itself it is 0
      // too, and `ended` stays false.
      const daysSinceEnd = Math.max(0, daysBetween(endDate, shop.today));
      return {
        season: { id, name, endDate },
        ended: daysSinceEnd > 0,
        daysSinceEnd,
        articles: rows.length,
        ...totalsOf(rows),
        rows,
      };
    });
}

export function moveToClearance(shop: ShopContext, { items }: ClearanceRequest): { changed: number } {
  for (const { articleId, clearancePrice } of items) {
    const { articleNo, mrp } = articles.get(shop, articleId);
    // A price of zero is refused just like a missing one; a price equal to the MRP is allowed.
    if (!clearancePrice) throw refusal('CLEARANCE_PRICE_REQUIRED', { articleNo });
    if (clearancePrice > mrp) throw refusal('CLEARANCE_PRICE_ABOVE_MRP', { articleNo });
    updateArticle(shop, articleId, { status: 'CLEARANCE', clearancePrice });
  }
  // An article named twice is updated twice, and the later price is the one written last, but it
  // counts once.
  const changed = new Set(items.map((item) => item.articleId)).size;
  audit(shop, 'CLEARANCE_BULK', { count: changed }, { entity: 'article' });
  return { changed };
}

export function restoreFromClearance(shop: ShopContext, articleIds: readonly string[]): { changed: number } {
  // Picks whatever isn't active, not only what is in clearance. Articles that are active already
  // are left alone and not counted.
  const inactive = articles.list(shop, { where: { id: { in: articleIds }, status: { not: 'ACTIVE' } } });
  for (const { id } of inactive) updateArticle(shop, id, { status: 'ACTIVE', clearancePrice: null });
  if (inactive.length > 0) audit(shop, 'CLEARANCE_RESTORE', { count: inactive.length }, { entity: 'article' });
  return { changed: inactive.length };
}
