/*
 * Reports on the stock held now and on the moves that changed it. Holdings are valued first and
 * then narrowed to the articles the request chose, and both the value report and the damaged
 * report build on that one list. Idle stock, broken runs and low stock are found by the alert
 * functions and only shaped here. Reports on moves read the stock journal for a period and share
 * one factory, which differs only in the types of move it lets through.
 */
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { STOCK_CORRECTIONS } from '#dayClose/summary.ts';
import { locations } from '#masters/records.ts';
import { sumField } from '#sales/figures.ts';
import { ageingStock, brokenRuns, lowStockRuns } from '#stock/alerts.ts';
import { valuedStock } from '#stock/valuation.ts';
import type { ReportFamily, ReportRequest } from '../report.ts';
import { ARTICLE_FILTERS, articleGroup, chosenArticles } from '../soldPairs.ts';
import { COST, filteredBy, grouped, highestFirst, linkTo, MEASURE, PRICE, shareOf, table } from '../table.ts';

/**
 * The number links through `articleId`, so rows that use these columns must carry that field even
 * though it is not shown.
 */
const ARTICLE = { articleNo: linkTo('article', 'articleId'), name: 'text' } as const;
const HOLDING_FILTERS = [...ARTICLE_FILTERS, 'locationId'] as const;
const ALERT_FILTERS = ['brandId', 'categoryId'] as const;

/**
 * Valued stock is taken for the location, and then each holding whose article was not chosen is
 * dropped. The article from `chosen` replaces the one on the holding, so the reports read one
 * version of it. A location that is not found leaves the name empty but keeps the stock.
 */
function holdings(shop: ShopContext, request: ReportRequest) {
  const [chosen, places] = [chosenArticles(shop, request), locations.byId(shop)];
  return valuedStock(shop, request.locationId).flatMap((held) => {
    const article = chosen.get(held.article.id);
    return article ? { ...held, article, location: places.get(held.locationId)?.name } : [];
  });
}

function stockValue(shop: ShopContext, request: ReportRequest) {
  const all = holdings(shop, request);
  // Location is handled here because it belongs to the holding and not to the article, so
  // `articleGroup` could not supply it.
  const groupOf = ({ article, locationId, location }: (typeof all)[number]): ReturnType<typeof articleGroup> =>
    request.groupBy === 'location' ? { key: locationId, name: location } : articleGroup(request.groupBy, article);
  // An article can have many holdings, by variant and place, so articles are counted through a
  // set: three sizes of one article count as 1. The pairs and values are simply added.
  const rows = grouped(
    all,
    (held) => groupOf(held).key,
    (own, first) => ({
      ...groupOf(first),
      articles: new Set(own.map(({ article }) => article.id)).size,
      pairs: sumField(own, 'pairs'),
      damaged: sumField(own, 'damaged'),
      seconds: sumField(own, 'seconds'),
      mrpValue: sumField(own, 'mrpValue'),
      cost: sumField(own, 'cost'),
      otherCost: sumField(own, 'otherCost'),
    }),
  );
  // Grouped by article, the count of articles would be 1 in each row, so the article's own columns
  // take its place. In other groupings an article can be in several rows, which makes the count a
  // `MEASURE`.
  return table(rows.toSorted(highestFirst('mrpValue')), {
    ...(request.groupBy === 'article' ? ARTICLE : { name: 'text', articles: MEASURE }),
    pairs: 'int',
    mrpValue: 'money',
    cost: COST,
    shareBp: shareOf('mrpValue'),
    damaged: 'int',
    seconds: 'int',
    otherCost: COST,
  });
}

/**
 * Takes idle articles from the alerts and adds their value at MRP from the valuation. The value
 * covers all locations, as no location is passed.
 */
function deadStock(shop: ShopContext, { brandId, categoryId, status }: ReportRequest) {
  const idle = ageingStock(shop, { brandId, categoryId });
  const articleIds = idle.map((item) => item.articleId);
  // Stock is valued only for the idle articles and grouped by id once. An article with no valued
  // stock gets 0 through the empty list.
  const held = Map.groupBy(valuedStock(shop, undefined, articleIds), ({ article }) => article.id);
  const rows = idle.map((item) => ({ ...item, valueAtMrp: sumField(held.get(item.articleId) ?? [], 'mrpValue') }));
  // The buckets overlap: with limits of 60, 90 and 180 days, an article idle for 100 days counts
  // in the first two. They must not be added together. The status is tested here because `rows`
  // still holds every status at this point.
  const buckets = shop.settings.ageBuckets.map((days) => {
    const older = rows.filter((row) => row.idleDays >= days && (!status || row.status === status));
    return { days, articles: older.length, pairs: sumField(older, 'qty') };
  });
  return {
    ...table(rows, {
      ...ARTICLE,
      season: 'text',
      status: filteredBy('status'),
      qty: 'int',
      idleDays: MEASURE,
      lastSoldOn: 'date',
      mrp: PRICE,
      valueAtMrp: 'money',
      valueAtCost: COST,
    }),
    meta: { buckets },
  };
}

/**
 * Keeps a holding if it has damaged pairs or seconds, and leaves out those with good pairs only.
 * `value` is taken from `otherCost`, while `cost` is the article's cost for one pair.
 */
function damagedAndSeconds(shop: ShopContext, request: ReportRequest) {
  const rows = holdings(shop, request)
    .filter(({ damaged, seconds }) => damaged || seconds)
    .map(({ article, variant, ...held }) => ({
      ...held,
      ...variant,
      articleNo: article.articleNo,
      name: article.name,
      cost: article.cost,
      value: held.otherCost,
    }));
  return table(rows, {
    ...ARTICLE,
    colour: 'text',
    size: 'text',
    location: 'text',
    damaged: 'int',
    seconds: 'int',
    cost: { ...COST, each: true },
    value: COST,
  });
}

/**
 * Called once per report to fix the types, and returns the runner. The ledger passes no types, so
 * `in` is undefined there; the adjustments report passes the stock corrections.
 */
const movesReport = (types?: readonly StockMoveType[]) => (shop: ShopContext, request: ReportRequest) => {
  const [chosen, places] = [chosenArticles(shop, request), locations.byId(shop)];
  const moves = stockMoves.list(shop, {
    where: { date: request.period, locationId: request.locationId, type: { in: types } },
    orderBy: 'date',
  });
  // A move of an article that was not chosen is dropped. The value uses the cost stored on the
  // move and falls back to the article's cost only if none is stored: 3 pairs at a stored cost of
  // 40 give 120, even if the article now costs 50. A stored 0 is kept.
  const rows = moves.flatMap((move) => {
    const article = chosen.get(move.articleId);
    return article
      ? {
          ...move,
          articleNo: article.articleNo,
          name: article.name,
          location: places.get(move.locationId)?.name,
          value: move.qty * (move.cost ?? article.cost),
        }
      : [];
  });
  return table(rows, {
    date: 'date',
    type: filteredBy('type'),
    ...ARTICLE,
    colour: 'text',
    size: 'text',
    qty: 'int',
    bucket: 'enum',
    location: 'text',
    value: COST,
    refNo: 'text',
    note: 'text',
    staffName: 'text',
  });
};

export const STOCK_REPORTS: ReportFamily = {
  group: 'STOCK',
  right: ['stock', 'view'],
  reports: [
    {
      code: 'stock-value',
      filters: HOLDING_FILTERS,
      groupBy: ['brand', 'category', 'article', 'location'],
      run: stockValue,
    },
    {
      code: 'broken-runs',
      filters: ALERT_FILTERS,
      // Each row is a run of sizes in one colour, and `stock` is shown as a whole set of sizes in
      // a single column.
      run: (shop, { brandId, categoryId }) =>
        table(brokenRuns(shop, { brandId, categoryId }), {
          ...ARTICLE,
          colour: 'text',
          stock: 'sizes',
          missingCore: 'text',
          missing: 'text',
          remaining: 'int',
          lastSoldOn: 'date',
        }),
    },
    {
      code: 'low-stock',
      filters: ALERT_FILTERS,
      // A run with several low sizes becomes one row per size, each with its own stock: low sizes
      // 6 and 7 give two rows that share the article and colour. A run whose `low` list is empty
      // gives none.
      run: (shop, { brandId, categoryId }) =>
        table(
          lowStockRuns(shop, { brandId, categoryId }).flatMap((run) =>
            run.low.map((size) => ({ ...run, size, qty: run.stock[size] })),
          ),
          { ...ARTICLE, colour: 'text', size: 'text', qty: 'int', lowAt: MEASURE },
        ),
    },
    { code: 'dead-stock', filters: [...ALERT_FILTERS, 'status'], run: deadStock },
    { code: 'damaged-seconds', filters: HOLDING_FILTERS, run: damagedAndSeconds },
    { code: 'stock-ledger', filters: ['from', ...HOLDING_FILTERS, 'type'], run: movesReport() },
    { code: 'stock-adjustments', filters: ['from', ...HOLDING_FILTERS, 'type'], run: movesReport(STOCK_CORRECTIONS) },
  ],
};
