/*
 * Works out which sizes to buy again and turns the chosen lines into purchase orders. For each
 * colour and size it adds up stock, open orders and transfers under way, then compares the sum
 * with the model stock, or with recent sales weighed by the season. Lines may be rounded up to
 * full sets, get the rate last paid, and are grouped by supplier. Suggesting writes nothing;
 * ordering takes the pairs from the request and doesn't compute the need again. Figures that span
 * all articles are gathered once, before the loop over them.
 */
import { randomUUID } from 'node:crypto';
import type {
  ReorderLine,
  ReorderQuery,
  ReorderRequest,
  ReorderResult,
  ReorderSuggestion,
} from '@mirvo/domain/api/stockops.ts';
import { addDays, daysBetween } from '@mirvo/domain/dates.ts';
import { expandSetRatio, pairsPerSet } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { rateBehindCost } from '@mirvo/domain/purchasing.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import { comparable } from '@mirvo/domain/text.ts';
import { articles, type StoredArticle, type StoredVariant } from '#articles/records.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { setRatios } from '#masters/records.ts';
import { comparedCost } from '#purchases/costs.ts';
import { createPurchaseOrder } from '#purchases/orders.ts';
import { pairsOf } from '#purchases/priceBill.ts';
import { purchaseOrders, purchases, type SizeLine } from '#purchases/records.ts';
import { activeVariantsByArticle, titleOf } from '#stock/holdings.ts';
import { netSales } from '#stock/netSales.ts';
import { suppliers } from '#suppliers/records.ts';
import { pairsInTransit } from '#transfers/transfers.ts';
import { seasons } from './seasons.ts';

/**
 * Used both for the sales that are counted and for the days that shareToSell looks back and ahead,
 * so that its share fits those sales.
 */
const SALES_DAYS = 60;
const YEAR_DAYS = 365;
/** An order that is so late won't come any more, or its pairs are here without it. */
const AWAITED_DAYS = 30;

/**
 * Joins order lines, bill lines and variants without a variant id. Colours match whatever their
 * case; sizes must be the same exactly.
 */
const sizeKey = ({ articleId, colour, size }: Pick<SizeLine, 'articleId' | 'colour' | 'size'>) =>
  `${articleId}|${colour.toLowerCase()}|${size}`;

/**
 * Whoever types a supplier's bill by itself leaves the order open, so its pairs fill what was ordered before. What came on
 * the day of an order may have been there before it.
 */
function pairsOnOrder(shop: ShopContext, locationId?: string): Map<string, number> {
  const ordered = purchaseOrders
    .list(shop, { where: { status: { in: ['OPEN', 'PARTLY_RECEIVED'] } }, orderBy: 'date' })
    .filter(({ expectedDate, date }) => addDays(expectedDate ?? date, AWAITED_DAYS) >= shop.today)
    // The reorder list's own orders name no location, and must come off the list of the one that they were made for.
    .filter((order) => !locationId || !order.locationId || order.locationId === locationId)
    .flatMap(({ date, lines }) =>
      lines.map((line) => ({ date, key: sizeKey(line), pairs: Math.max(0, line.qty - line.received) })),
    );
  // Only bills later than the earliest awaited order can matter, and `ordered` is sorted by date,
  // so its first entry gives that day. Bills tied to an order are left out, since `received`
  // already covers them.
  const came = purchases
    .list(shop, {
      where: { status: 'ACTIVE', orderId: null, locationId, date: { above: ordered[0]?.date ?? shop.today } },
    })
    .flatMap(({ date, lines }) => lines.map((line) => ({ date, key: sizeKey(line), pairs: -pairsOf(line) })));

  const due = new Map<string, number>();
  // Goes through both in order of date and never drops below zero, so a surplus doesn't eat into a
  // later order: 10 ordered, 12 came, 6 ordered leaves 6, not 4. The sort keeps ties as they
  // stand, so bills, listed first, come before orders of the same day.
  for (const { key, pairs } of [...came, ...ordered].toSorted((a, b) => a.date.localeCompare(b.date)))
    due.set(key, Math.max(0, (due.get(key) ?? 0) + pairs));
  return due;
}

/** What an article's usual supplier charged last, else its cost. Looks through the purchases once for all articles. */
function usualRates(shop: ShopContext): (article: StoredArticle) => number | undefined {
  const lastRates = new Map<string, number | null>();
  const newestFirst = { where: { status: 'ACTIVE' }, orderBy: '-date', newestFirst: true } as const;
  for (const { supplierId, lines } of purchases.list(shop, newestFirst)) {
    for (const { articleId, rate } of lines) {
      const key = `${supplierId} ${articleId}`;
      // The newest purchase comes first, so the first rate seen for a supplier and article is the
      // last one charged, and older ones are passed over.
      if (!lastRates.has(key)) lastRates.set(key, rate);
    }
  }
  return (article) => {
    const { id, supplierId } = article;
    const known = { ...article, cost: comparedCost(article) };
    const usual = () => rateBehindCost(known, shop.settings, shop.today, suppliers.find(shop, supplierId));
    // `||` rather than `??`: a rate of zero also falls back to the cost, and a cost of zero
    // becomes undefined. The fallback is a function, so it is worked out only when needed.
    return lastRates.get(`${supplierId} ${id}`) || usual() || undefined;
  };
}

/**
 * How much of what an article has sold it will sell once more: less towards the end of its season, then nothing until the
 * next one is near. A season comes again each year, whether or not anybody gives it new dates, but "Monsoon 26" came once.
 */
function shareToSell(shop: ShopContext): (article: StoredArticle) => number {
  const days = Array.from({ length: SALES_DAYS }, (_, day) => day + 1);
  const shares = seasons.list(shop, { where: { active: true } }).map(({ name, startDate, endDate }) => {
    const season = comparable(name);
    const isOn = (date: string) => {
      const sinceFirst = daysBetween(startDate, date);
      // A name with a digit is taken as a single season. Others wrap around the year: 400 days
      // after the first start counts as day 35, and 10 days before it as day 355. The second
      // modulo is there because JavaScript's remainder keeps the minus sign.
      const sinceStart = /\d/.test(season) ? sinceFirst : ((sinceFirst % YEAR_DAYS) + YEAR_DAYS) % YEAR_DAYS;
      return sinceStart >= 0 && sinceStart <= daysBetween(startDate, endDate);
    };
    const ahead = days.filter((day) => isOn(addDays(shop.today, day))).length;
    const behind = days.filter((day) => isOn(addDays(shop.today, -day))).length;
    const isToCome = ahead > 0 || startDate > shop.today;
    // A season that ran through the last 60 days and has 15 to go gives 15 / 60, so 0.25. If it
    // wasn't on in those days, there is nothing to divide by: the share is then 1 if it is still
    // to come, else 0.
    return [season, behind > 0 ? Math.min(1, ahead / behind) : Number(isToCome)] as const;
  });
  const byName = new Map(shares);
  // An article without a season, or with one that isn't active or known, counts as selling all
  // year.
  return ({ season }) => byName.get(comparable(season ?? '')) ?? 1;
}

/** Model stock is filled to its most. Without one, a size that ran low is bought again as it sold and will still sell. */
function pairsNeeded(
  shop: ShopContext,
  article: StoredArticle,
  size: string,
  expected: number,
  { sold, share }: { sold: number; share: number },
): number {
  if (article.modelStock) {
    // With a least of 4 and a most of 8, 3 expected pairs need 5 more, while 4 need none. A size
    // the model leaves out has 0 for both and is never bought.
    const { min = 0, max = 0 } = article.modelStock[size] ?? {};
    return expected < min ? Math.max(min, max) - expected : 0;
  }
  const lowAt = article.lowStockQty ?? shop.settings.lowStockQty;
  // What didn't sell isn't bought again, however low it is. Pairs on order or on the way are in
  // `expected`, so they keep a size from being suggested twice.
  if (sold === 0 || expected > lowAt) return 0;
  // At full share the aim is at least one above the low mark, or the size would still be low after
  // the delivery: 2 sold, a mark of 3 and 1 expected give 4 - 1 = 3. Near the season's end only
  // the sales count: 12 sold at 0.25 aim for 3.
  const wanted = share < 1 ? Math.round(sold * share) : Math.max(sold, lowAt + 1);
  return Math.max(0, wanted - expected);
}

/** As many of the article's sets as hold the pairs needed. A set with a size that is not made cannot be ordered. */
function inFullSets(shop: ShopContext, { setRatioId, sizeScaleId }: StoredArticle, line: ReorderLine): ReorderLine {
  // A ratio set on the article is used even if it is no longer active; otherwise the first fitting
  // active one of its size scale is taken.
  const candidates = setRatios.list(shop, { where: setRatioId ? { id: setRatioId } : { sizeScaleId, active: true } });
  // `stock` has a key for each size made in this colour, even at zero pairs, so `in` asks whether
  // the size exists, not whether it is here.
  const ratio = candidates.find(({ sizes }) => sizes.length > 0 && sizes.every((size) => size in line.stock));
  if (!ratio) return line;
  // 13 pairs needed in sets of 12 make 2 sets, so 24 pairs. The sizes then follow the ratio, not
  // the gaps, so a size may get more or fewer pairs than it lacked.
  const sets = Math.ceil(totalPairs(line.need) / pairsPerSet(ratio));
  return { ...line, sets, need: expandSetRatio(ratio, sets) };
}

function suggestedLines(shop: ShopContext, { locationId, roundToSets, ...filter }: ReorderQuery) {
  const levels = stockLevels.sumBy(shop, 'GOOD', ['variantId'], { where: { locationId } });
  const stock = new Map(levels.map(({ variantId, total }) => [variantId, total]));
  const sold = netSales(shop, 'variantId', { locationId, date: { from: addDays(shop.today, -SALES_DAYS) } });
  const onOrder = pairsOnOrder(shop, locationId);
  const onTheWay = Map.groupBy(
    pairsInTransit(shop).filter((pair) => !locationId || pair.toLocationId === locationId),
    (pair) => pair.variantId,
  );
  const made = activeVariantsByArticle(shop);
  const usualRate = usualRates(shop);
  const shareOf = shareToSell(shop);

  const ordered = (variant: StoredVariant) => onOrder.get(sizeKey(variant)) ?? 0;
  // Stock below zero counts as none, so it doesn't raise the need: -2 in stock, 5 ordered and 3 on
  // the way make 8. The line itself still shows the -2.
  const expected = (variant: StoredVariant) =>
    Math.max(0, stock.get(variant.id) ?? 0) +
    ordered(variant) +
    sumOf(onTheWay.get(variant.id) ?? [], (pair) => pair.qty);

  return articles.list(shop, { where: { ...filter, status: 'ACTIVE' }, orderBy: 'articleNo' }).flatMap((article) =>
    [...Map.groupBy(made.get(article.id) ?? [], (variant) => variant.colour)].flatMap(([colour, run]) => {
      const bySize = (pairsOf: (variant: StoredVariant) => number) =>
        Object.fromEntries(run.map((variant) => [variant.size, pairsOf(variant)]));
      const need = bySize((variant) =>
        pairsNeeded(shop, article, variant.size, expected(variant), {
          sold: sold.get(variant.id) ?? 0,
          share: shareOf(article),
        }),
      );
      // Each colour is a line of its own, and one that needs nothing in any size is dropped.
      if (totalPairs(need) === 0) return [];
      const { modelStock } = article;
      const line: ReorderLine = {
        ...titleOf(article),
        colour,
        basis: modelStock ? 'MODEL' : 'SALES',
        sizes: article.sizes.filter((size) => size in need),
        stock: bySize(({ id }) => stock.get(id) ?? 0),
        onOrder: bySize(ordered),
        need,
        rate: usualRate(article),
        ...(modelStock && {
          min: bySize(({ size }) => modelStock[size]?.min ?? 0),
          max: bySize(({ size }) => modelStock[size]?.max ?? 0),
        }),
      };
      return [{ article, line: roundToSets ? inFullSets(shop, article, line) : line }];
    }),
  );
}

export function suggestReorder(shop: ShopContext, query: ReorderQuery): ReorderSuggestion {
  const known = suppliers.byId(shop);
  // An article whose supplier isn't set or isn't found gets undefined as its key, so all of these
  // fall into one group, which is returned apart as `noSupplier`.
  const bySupplier = Map.groupBy(suggestedLines(shop, query), ({ article }) => known.get(article.supplierId ?? ''));
  // A line without a known rate adds nothing to the value, so the sum may be lower than the order
  // will cost.
  const groups = Array.from(bySupplier, ([supplier, own]) => ({
    supplierId: supplier?.id,
    supplierName: supplier?.name,
    value: sumOf(own, ({ line }) => totalPairs(line.need) * (line.rate ?? 0)),
    articles: own.map(({ line }) => line),
  })).toSorted((a, b) => (a.supplierName ?? '').localeCompare(b.supplierName ?? ''));
  return {
    suppliers: groups.filter((group) => group.supplierId),
    noSupplier: groups.find((group) => !group.supplierId) ?? null,
    days: SALES_DAYS,
  };
}

export function orderSuggested(shop: ShopContext, { supplierId, items }: ReorderRequest): ReorderResult {
  const wanted = items
    .filter((item) => totalPairs(item.sizes) > 0)
    .map((item) => ({ item, article: articles.get(shop, item.articleId) }));
  if (wanted.length === 0) throw refusal('REORDER_EMPTY');

  const usualRate = usualRates(shop);
  const result: ReorderResult = { orders: [], skipped: [] };
  // A supplier in the request takes all the items. Without one, each item goes to its article's
  // own supplier, with one order for each.
  for (const [supplier, own] of Map.groupBy(wanted, ({ article }) => supplierId ?? article.supplierId)) {
    // A rate from the request wins, even zero; only a missing one is filled in.
    const lines = own.map(({ item, article }) => ({ ...item, rate: item.rate ?? usualRate(article) }));
    if (supplier) {
      const { id, number, supplierName, pairs } = createPurchaseOrder(shop, {
        id: randomUUID(),
        supplierId: supplier,
        lines,
      }).order;
      result.orders.push({ order: { id, number, supplierName, pairs } });
    } else result.skipped = [...new Set(own.map(({ article }) => article.articleNo))];
  }
  // Articles without a supplier are merely reported as skipped as long as some order was made. If
  // none was, the request is refused.
  if (result.orders.length === 0) throw refusal('REORDER_SUPPLIER_REQUIRED');
  return result;
}
