/*
 * Closes a production order and keeps its cost right afterwards. Finishing checks the counted
 * pairs against the order and its jobs, fixes the actual cost, writes the result on the order and
 * only then moves the pairs into stock, because that step reads the stored result and cost. When a
 * job changes the cost later, correctCost works it out again and passes the difference on to the
 * stock value, unless the pairs went in at the article's cost.
 */
import type { FinishOrderRequest } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { shareValue } from '#articles/costs.ts';
import { stockItemOf } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, type StockChange } from '#core/stockJournal.ts';
import { perPair, totalCost } from './boms.ts';
import { namedMoney, postingDate, requireDistinctCells } from './checks.ts';
import { jobMaterials, pairsOutside } from './jobViews.ts';
import { openOrder, requireBegun, workedOrder } from './orders.ts';
import { costSoFar, countedCells } from './orderView.ts';
import { jobWorks, productionOrders, type StoredOrder } from './records.ts';
import { orderedPairs } from './stages.ts';

const spentOn = ({ cost: { actual } }: StoredOrder) => (actual ? totalCost(actual) : 0);

function takeIntoStock(shop: ShopContext, order: StoredOrder, date: string): void {
  const { id, number, articleId, locationId, goodPairs, secondsPairs } = order;
  const article = articles.get(shop, articleId);
  // Rejected pairs are left out: they don't enter the stock, and the others carry their cost.
  const made = goodPairs + secondsPairs;
  // Without the material that went into them, an order doesn't know what its pairs cost.
  const isKnown = article.cost === 0 || Boolean(order.cost.actual?.material);
  // Records the value at which the pairs went in, 20 pairs at 450 being 9000. That inStock is set
  // at all also tells correctCost to leave the stock's value alone.
  if (!isKnown) productionOrders.update(shop, id, { cost: { ...order.cost, inStock: made * article.cost } });
  // In the stock the seconds bear their share, so that all pairs together stand there at what the order cost.
  const cost = isKnown ? perPair(spentOn(order), made) : article.cost;
  const changes = order.result.flatMap(({ colour, size, good, seconds }): StockChange[] => {
    // A cell whose pairs were all rejected moves nothing, so its variant isn't looked up either.
    if (good + seconds === 0) return [];
    const variant = variants.first(shop, { where: { articleId, colour, size } });
    if (!variant) throw refusal('CELL_NOT_IN_ARTICLE', { colour, size });
    const change = { ...stockItemOf({ article, variant }), type: 'PRODUCTION', locationId, cost } as const;
    return [
      { ...change, qty: good },
      { ...change, qty: seconds, bucket: 'SECONDS' },
    ];
  });
  moveStock(shop, { refType: 'production', refId: id, refNo: number, date }, changes);
  shop.emit('article.changed');
}

/** Some work turned out not to have been done, or was made good: the cost of a finished order follows. */
export function correctCost(shop: ShopContext, orderId: string | null): void {
  const order = productionOrders.find(shop, orderId);
  // An order still in work has nothing to correct, as its cost is added up when it is finished.
  if (!order?.cost.actual || !order.finishedOn) return;
  const { id, articleId, goodPairs, secondsPairs } = order;
  // Parts that costSoFar works out anew replace the stored ones; the rest stay as finishing left
  // them.
  const actual = { ...order.cost.actual, ...costSoFar(shop, id) };
  // The order still holds the old cost here, so this is the difference, negative when the cost
  // fell.
  const more = totalCost(actual) - spentOn(order);
  const made = goodPairs + secondsPairs;
  if (made > 0 && order.cost.inStock === undefined) {
    // The article's cost moved by each pair's share of the difference, but at least 1: with a cost
    // of 400, a difference of -6000 over 10 pairs would come to -200 and is held at 1.
    const limit = Math.max(1, articles.get(shop, articleId).cost + perPair(more, made));
    shareValue(shop, { articleId, qty: 0, value: more }, limit);
  }
  productionOrders.update(shop, id, {
    cost: { ...order.cost, actual },
    costPerPair: perPair(totalCost(actual), goodPairs || secondsPairs),
  });
}

/** Closes the order's cost, which the good pairs bear, and takes them and the seconds into the shop's stock. */
export function finishOrder(shop: ShopContext, id: string, request: FinishOrderRequest): StoredOrder {
  const date = postingDate(shop, request.date);
  requireBegun(openOrder(shop, id), date);
  const order = workedOrder(shop, id, date);
  const cells = countedCells(request.lines);
  const counted = sumOf(cells, (cell) => cell.qty);
  // Rejected pairs count too, so an order whose pairs all failed can still be finished.
  if (counted === 0) throw refusal('FINISH_EMPTY');
  requireDistinctCells(cells);
  for (const { colour, size, qty } of cells) {
    const ordered = orderedPairs(order, { colour, size });
    if (qty > ordered) throw refusal('FINISH_EXCEEDS', { colour, size, ordered });
  }
  const jobs = jobWorks.list(shop, { where: { orderId: id } });
  // Pairs or material still with a worker could change the result or the cost after it is fixed.
  // Closing a job clears both, since nothing counts as outside after that.
  if (jobs.some((job) => pairsOutside(job) > 0)) throw refusal('ORDER_JOBS_OPEN');
  if (jobs.some((job) => jobMaterials(shop, job).some(({ outsideMilli }) => outsideMilli > 0)))
    throw refusal('ORDER_MATERIAL_OUTSIDE');

  const good = sumOf(request.lines, (line) => line.good);
  const seconds = sumOf(request.lines, (line) => line.seconds);
  const rejected = counted - good - seconds;
  // A named overhead is for the whole order, and 0 is kept as named. Otherwise the BOM's rate
  // applies to every counted pair, rejected ones included: 500 for 8 good, 2 seconds and 1
  // rejected is 5500.
  const overhead = namedMoney(shop, request.overheadPaise) ?? (order.bom?.overheadPaise ?? 0) * counted;
  const actual = { ...costSoFar(shop, id), overhead };
  // The good pairs bear it all, and the seconds only when there are no good ones. With 90000 spent
  // on 8 good and 2 seconds this is 11250, while the stock takes all ten at 9000.
  const costPerPair = perPair(totalCost(actual), good || seconds);

  const finished = productionOrders.update(shop, id, {
    status: 'DONE',
    finishedOn: date,
    result: request.lines,
    goodPairs: good,
    secondsPairs: seconds,
    rejectedPairs: rejected,
    cost: { ...order.cost, actual },
    costPerPair,
    note: [order.note, request.note].filter(Boolean).join(' · ') || null,
  });
  // Needs the updated order, as it reads the result, the pair counts and the actual cost from it.
  takeIntoStock(shop, finished, date);
  const { number, articleNo } = order;
  audit(shop, 'PRODUCTION_FINISH', { number, articleNo, good, seconds, rejected, costPerPair }, { entityId: id });
  return finished;
}
