import type { FinishOrderRequest } from '@mirvo/domain/api/production/orders.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { setCost } from '#articles/costs.ts';
import { stockItemOf } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, pairsOfArticle, type StockChange } from '#core/stockJournal.ts';
import { cameLater } from '#purchases/costs.ts';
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
  // Without the material that went into them, an order doesn't know what its pairs cost.
  const knowsCost = article.cost === 0 || Boolean(order.cost.actual?.material);
  // In the stock the seconds bear their share, so that all pairs together stand there at what the order cost.
  const unitCost = knowsCost ? perPair(spentOn(order), goodPairs + secondsPairs) : 0;
  const changes = order.result.flatMap(({ colour, size, good, seconds }): StockChange[] => {
    if (good + seconds === 0) return [];
    const variant = variants.first(shop, { where: { articleId, colour, size } });
    if (!variant) throw refusal('CELL_NOT_IN_ARTICLE', { colour, size });
    const change = {
      ...stockItemOf({ article, variant }),
      type: 'PRODUCTION',
      locationId,
      cost: unitCost || null,
    } as const;
    return [
      { ...change, qty: good },
      { ...change, qty: seconds, bucket: 'SECONDS' },
    ];
  });
  const before = Math.max(0, pairsOfArticle(shop, articleId));
  moveStock(shop, { refType: 'production', refId: id, refNo: number, date }, changes);

  // No two orders cost the same, so all pairs in stock share what they cost. Seconds alone are no measure of it.
  const made = goodPairs + secondsPairs;
  const tellsCost = unitCost > 0 && (goodPairs > 0 || article.cost === 0) && !cameLater(shop, articleId, date);
  if (tellsCost) {
    const shared = { pairs: before + made, value: before * (article.cost || unitCost) + spentOn(order) };
    productionOrders.update(shop, id, { cost: { ...order.cost, shared } });
    setCost(shop, articleId, perPair(shared.value, shared.pairs));
  } else {
    productionOrders.update(shop, id, { cost: { ...order.cost, inStock: made * article.cost } });
  }
  shop.emit('article.changed');
}

/** Some work turned out not to have been done, or was made good: the cost of a finished order follows. */
export function correctCost(shop: ShopContext, orderId: string | null): void {
  const order = productionOrders.find(shop, orderId);
  if (!order?.cost.actual || !order.finishedOn) return;
  const { id, articleId, goodPairs, secondsPairs, finishedOn } = order;
  const actual = { ...order.cost.actual, ...costSoFar(shop, id) };
  const more = totalCost(actual) - spentOn(order);
  const { inStock = spentOn(order), shared = { pairs: goodPairs + secondsPairs, value: spentOn(order) } } = order.cost;
  const cost = { ...order.cost, actual };

  // A cost that something later has set is left alone, and pairs that have left the stock keep theirs.
  const isLatest = articles.get(shop, articleId).cost === perPair(shared.value, shared.pairs);
  if (shared.pairs > 0 && isLatest && !cameLater(shop, articleId, finishedOn)) {
    const value = shared.value + more;
    const left = Math.min(shared.pairs, Math.max(0, pairsOfArticle(shop, articleId)));
    cost.shared = { ...shared, value };
    cost.inStock = inStock + roundHalfAway((more * left) / shared.pairs);
    setCost(shop, articleId, perPair(value, shared.pairs));
  }
  productionOrders.update(shop, id, { cost, costPerPair: perPair(totalCost(actual), goodPairs || secondsPairs) });
}

/** Closes the order's cost, which the good pairs bear, and takes them and the seconds into the shop's stock. */
export function finishOrder(shop: ShopContext, id: string, request: FinishOrderRequest): StoredOrder {
  const date = postingDate(shop, request.date);
  requireBegun(openOrder(shop, id), date);
  const order = workedOrder(shop, id, date);
  const cells = countedCells(request.lines);
  const counted = sumOf(cells, (cell) => cell.qty);
  if (counted === 0) throw refusal('FINISH_EMPTY');
  requireDistinctCells(cells);
  for (const { colour, size, qty } of cells) {
    const ordered = orderedPairs(order, { colour, size });
    if (qty > ordered) throw refusal('FINISH_EXCEEDS', { colour, size, ordered });
  }
  const jobs = jobWorks.list(shop, { where: { orderId: id } });
  if (jobs.some((job) => pairsOutside(job) > 0)) throw refusal('ORDER_JOBS_OPEN');
  if (jobs.some((job) => jobMaterials(shop, job).some(({ outsideMilli }) => outsideMilli > 0)))
    throw refusal('ORDER_MATERIAL_OUTSIDE');

  const good = sumOf(request.lines, (line) => line.good);
  const seconds = sumOf(request.lines, (line) => line.seconds);
  const rejected = counted - good - seconds;
  const overhead = namedMoney(shop, request.overheadPaise) ?? (order.bom?.overheadPaise ?? 0) * counted;
  const actual = { ...costSoFar(shop, id), overhead };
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
  takeIntoStock(shop, finished, date);
  const { number, articleNo } = order;
  audit(shop, 'PRODUCTION_FINISH', { number, articleNo, good, seconds, rejected, costPerPair }, { entityId: id });
  return finished;
}
