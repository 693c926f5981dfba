import type { FinishOrderRequest } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { stockItemOf } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, type StockChange } from '#core/stockJournal.ts';
import { cameLater } from '#purchases/costs.ts';
import { perPair, totalCost } from './boms.ts';
import { namedMoney, postingDate, requireDistinctCells } from './checks.ts';
import { pairsOutside } from './jobViews.ts';
import { workedOrder } from './orders.ts';
import { costSoFar, countedCells } from './orderView.ts';
import { jobWorks, productionOrders, type StoredOrder } from './records.ts';
import { orderedPairs } from './stages.ts';

function takeIntoStock(shop: ShopContext, order: StoredOrder, date: string): void {
  const { id, number, articleId, locationId, goodPairs, secondsPairs, cost } = order;
  // In the stock the seconds bear their share, so that all pairs together stand there at what the order cost.
  const unitCost = perPair(cost.actual ? totalCost(cost.actual) : 0, goodPairs + secondsPairs);
  const article = articles.get(shop, articleId);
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
  moveStock(shop, { refType: 'production', refId: id, refNo: number, date }, changes);

  // As with a purchase, an article costs what its latest pairs did, though seconds alone are no measure of it.
  if (unitCost && (goodPairs > 0 || article.cost === 0) && !cameLater(shop, articleId, date))
    articles.update(shop, articleId, { cost: unitCost });
  shop.emit('article.changed');
}

/** Closes the order's cost, which the good pairs bear, and takes them and the seconds into the shop's stock. */
export function finishOrder(shop: ShopContext, id: string, request: FinishOrderRequest): StoredOrder {
  const date = postingDate(shop, request.date);
  const order = workedOrder(shop, id, date);
  const cells = countedCells(request.lines);
  const counted = sumOf(cells, (cell) => cell.qty);
  if (counted === 0) throw refusal('FINISH_EMPTY');
  requireDistinctCells(cells);
  for (const { colour, size, qty } of cells) {
    const ordered = orderedPairs(order, { colour, size });
    if (qty > ordered) throw refusal('FINISH_EXCEEDS', { colour, size, ordered });
  }
  if (jobWorks.list(shop, { where: { orderId: id } }).some((job) => pairsOutside(job) > 0))
    throw refusal('ORDER_JOBS_OPEN');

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
