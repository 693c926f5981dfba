/*
 * Works out what to buy more or less of, from sales, purchases and stock. The sell-through report
 * turns all three into one list of moves per size and ends in a verdict; the others lay out net
 * pairs by article and size, rank articles, or set two periods side by side. Sales reach every
 * report through soldPairs, which carries returned pairs as well, so figures are net and may fall
 * to zero or below.
 */
import { daysBetween } from '@mirvo/domain/dates.ts';
import { compareSizesChildFirst } from '@mirvo/domain/reports.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { purchases } from '#purchases/records.ts';
import { sumField } from '#sales/figures.ts';
import { goodPairsByArticle } from '#stock/holdings.ts';
import { valuedStock } from '#stock/valuation.ts';
import type { ReportFamily, ReportRequest } from '../report.ts';
import { ARTICLE_FILTERS, articleGroup, chosenArticles, salesFigures, soldPairs } from '../soldPairs.ts';
import { COST, grouped, highestFirst, linkTo, MEASURE, rateBp, ratio, shareOf, table } from '../table.ts';

const FILTERS = ['from', ...ARTICLE_FILTERS] as const;
const RANKED_ARTICLES = 50;

/** A size is bought right while its share of sales is within three points of its share of the supply. */
const FAIR_GAP_BP = 300;

/** However fast a size sells, nobody should buy more of it while the stock will outlast a season. */
const AMPLE_COVER_DAYS = 180;

/**
 * The order of the tests matters: a size without net sales is reported as such before its gap is
 * looked at. A gap of exactly 300 either way is OK, and so is a larger positive gap when the stock
 * covers more than 180 days.
 */
function verdictOf(coverDays: number | null, gapBp: number): string {
  if (coverDays === null) return 'NO_SALES';
  if (gapBp < -FAIR_GAP_BP) return 'BUY_FEWER';
  return gapBp > FAIR_GAP_BP && coverDays <= AMPLE_COVER_DAYS ? 'BUY_MORE' : 'OK';
}

function sellThrough(shop: ShopContext, request: ReportRequest) {
  const { period } = request;
  const chosen = chosenArticles(shop, request);
  const bought = purchases.list(shop, { where: { date: period, status: 'ACTIVE' } }).flatMap(({ lines }) => lines);
  // Each move carries just one of sold, bought or stock, so a single grouping by size can sum all
  // three. Purchases and stock are read for the whole shop, and the closing filter is what holds
  // them to the chosen footwear. A purchase line of 10 with 1 free and 2 returned counts as 9.
  const moves: { articleId: string; size: string; sold?: number; bought?: number; stock?: number }[] = [
    ...soldPairs(shop, request).map(({ articleId, size, qty, returned }) => ({
      articleId,
      size,
      sold: returned ? -qty : qty,
    })),
    ...bought.map(({ articleId, size, qty, free, returned }) => ({ articleId, size, bought: qty + free - returned })),
    ...valuedStock(shop).map(({ variant: { articleId, size }, pairs }) => ({ articleId, size, stock: pairs })),
  ].filter(({ articleId }) => chosen.get(articleId)?.kind === 'FOOTWEAR');

  const figuresOf = (own: typeof moves) => ({
    sold: sumField(own, 'sold'),
    bought: sumField(own, 'bought'),
    stock: sumField(own, 'stock'),
  });
  const all = figuresOf(moves);
  // If nothing was bought on balance in the period, shares of stock stand in for shares of
  // purchases. The choice is made once for all sizes, so their gaps stay comparable.
  const supply = all.bought > 0 ? 'bought' : 'stock';
  // Both end days count, so the first to the thirtieth of a month is 30 days.
  const days = daysBetween(period.from, period.to) + 1;
  const rows = grouped(
    moves,
    ({ size }) => size,
    (own, { size }) => {
      const figures = figuresOf(own);
      const { sold, stock } = figures;
      // A size with 30 of 100 pairs sold and 20 of 100 bought has a gap of 3000 - 2000 = 1000, or
      // ten points. A share that cannot be worked out counts as zero.
      const gapBp = (rateBp(sold, all.sold) ?? 0) - (rateBp(figures[supply], all[supply]) ?? 0);
      // Cover is how long the stock lasts at the period's pace: 12 pairs in stock with 6 sold in
      // 30 days last 60 days. Negative stock gives 0, and null means no net sales, which also
      // avoids dividing by zero.
      const coverDays = sold > 0 ? Math.max(0, Math.round((stock * days) / sold)) : null;
      return { size, ...figures, offered: sold + stock, gapBp, coverDays, verdict: verdictOf(coverDays, gapBp) };
    },
  ).toSorted((a, b) => compareSizesChildFirst(a.size, b.size));

  return {
    ...table(rows, {
      size: 'text',
      bought: 'int',
      sold: 'int',
      stock: 'int',
      sellThroughBp: ratio('sold', 'offered'),
      saleShareBp: shareOf('sold'),
      buyShareBp: shareOf('bought'),
      stockShareBp: shareOf('stock'),
      gapBp: 'bp',
      coverDays: MEASURE,
      verdict: 'enum',
    }),
    meta: {
      best: rows
        .filter(({ sold }) => sold > 0)
        .toSorted(highestFirst('sold'))
        .slice(0, 3)
        .map(({ size }) => size),
    },
  };
}

function sizeMatrix(shop: ShopContext, request: ReportRequest) {
  const lines = soldPairs(shop, request);
  const sizes = [...new Set(lines.map(({ size }) => size))].toSorted(compareSizesChildFirst);
  const rows = grouped(
    lines,
    ({ articleId }) => articleId,
    (own, { article }) => ({
      ...articleGroup('article', article),
      ...Object.fromEntries(
        grouped(
          own,
          ({ size }) => size,
          (ofSize, { size }) => [`s:${size}`, salesFigures(ofSize).netPairs] as const,
        ),
      ),
      sold: salesFigures(own).netPairs,
    }),
  ).toSorted(highestFirst('sold'));
  // The prefix must match the one used for the row keys above. It also keeps the size order:
  // JavaScript lists integer-like keys such as 7 ahead of all others, whatever order they were
  // added in.
  const sizeColumns = Object.fromEntries(sizes.map((size) => [`s:${size}`, 'int'] as const));
  return {
    rows,
    columns: { articleNo: linkTo('article', 'articleId'), name: 'text', ...sizeColumns, sold: 'int' } as const,
  };
}

/** The worst are looked for among the articles in stock, since those are the ones to do something about. */
function bestOrWorst(shop: ShopContext, request: ReportRequest) {
  const sales = Map.groupBy(soldPairs(shop, request), ({ articleId }) => articleId);
  const inStock = goodPairsByArticle(shop);
  // Starting from the chosen articles, not from the sales, keeps in those that sold nothing;
  // without them the worst list would miss its main candidates.
  const all = [...chosenArticles(shop, request).values()].map(({ id, articleNo, name, brand }) => ({
    id,
    articleNo,
    name,
    brand,
    stock: inStock.get(id) ?? 0,
    ...salesFigures(sales.get(id) ?? []),
  }));
  // Among the worst, equal sales put the larger stock first; among the best, the higher value. An
  // article with more returns than sales has negative pairs and so leads the worst.
  const ranked =
    request.order === 'worst'
      ? all.filter(({ stock }) => stock > 0).toSorted((a, b) => a.netPairs - b.netPairs || b.stock - a.stock)
      : all
          .filter(({ netPairs }) => netPairs > 0)
          .toSorted((a, b) => b.netPairs - a.netPairs || b.netValue - a.netValue);
  return table(
    ranked.slice(0, RANKED_ARTICLES).map((row, index) => ({ ...row, rank: index + 1 })),
    {
      rank: MEASURE,
      articleNo: linkTo('article', 'id'),
      name: 'text',
      brand: 'text',
      netPairs: 'int',
      netValue: 'money',
      profit: COST,
      stock: 'int',
    },
  );
}

function seasonCompare(shop: ShopContext, request: ReportRequest) {
  // The two periods are told apart by object identity in this set. The lines must therefore reach
  // the grouping uncopied, or current sales would be counted under the earlier period. A group
  // that sold in one period only still gets its row.
  const [now, before] = [new Set(soldPairs(shop, request)), soldPairs(shop, request, request.period2)];
  const rows = grouped(
    [...now, ...before],
    ({ article }) => articleGroup(request.groupBy, article).key,
    (own, { article }) => {
      const [a, b] = [
        salesFigures(own.filter((line) => now.has(line))),
        salesFigures(own.filter((line) => !now.has(line))),
      ];
      return {
        ...articleGroup(request.groupBy, article),
        pairs: a.netPairs,
        value: a.netValue,
        profit: a.profit,
        pairs2: b.netPairs,
        value2: b.netValue,
        profit2: b.profit,
        pairsChange: a.netPairs - b.netPairs,
        valueChange: a.netValue - b.netValue,
      };
    },
  );
  return table(rows.toSorted(highestFirst('value')), {
    name: linkTo('article', 'articleId'),
    pairs: 'int',
    pairs2: 'int',
    pairsChange: 'int',
    value: 'money',
    value2: 'money',
    valueChange: 'money',
    growthBp: ratio('valueChange', 'value2'),
    profit: COST,
    profit2: COST,
  });
}

export const BUYING_REPORTS: ReportFamily = {
  group: 'BUYING',
  right: ['stock', 'view'],
  reports: [
    { code: 'sell-through', filters: FILTERS, run: sellThrough },
    { code: 'sell-through-matrix', filters: FILTERS, run: sizeMatrix },
    { code: 'best-worst', filters: [...FILTERS, 'order'], run: bestOrWorst },
    {
      code: 'season-compare',
      filters: [...FILTERS, 'from2'],
      groupBy: ['brand', 'category', 'article'],
      run: seasonCompare,
    },
  ],
};
