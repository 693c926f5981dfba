import type { DateRange } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { totalCost } from './boms.ts';
import { costSoFar } from './orderView.ts';
import { jobReceipts, jobWorks, materialMoves, productionOrders, workEntries } from './records.ts';
import { materialsOut } from './store.ts';

/** The orders that ended without a pair to sell, on the day on which they did. */
function fruitlessOrders(shop: ShopContext, date: DateRange) {
  const rejected = productionOrders.list(shop, { where: { finishedOn: date, goodPairs: 0, secondsPairs: 0 } });
  const cancelled = productionOrders.list(shop, { where: { cancelledOn: date } });
  return [...rejected, ...cancelled].map(({ id, finishedOn, cancelledOn = date.to }) => ({
    date: finishedOn ?? cancelledOn,
    ...costSoFar(shop, id),
  }));
}

const closedWithoutOrder = (shop: ShopContext, closedOn: DateRange) =>
  jobWorks
    .list(shop, { where: { closedOn, orderId: null } })
    .map((job) => ({ ...job, date: job.closedOn ?? job.date }));

/** Wages and job charges that are in the cost of no pair, less what workers paid for what they lost. */
export const workInNoPair = (shop: ShopContext, date: DateRange) => [
  ...workEntries.list(shop, { where: { date, orderId: null, status: 'ACTIVE' } }),
  ...jobReceipts.list(shop, { where: { date, orderNo: null } }).map((job) => ({ date: job.date, amount: job.charges })),
  ...closedWithoutOrder(shop, date).map((job) => ({ date: job.date, amount: 0 - job.deducted })),
  ...fruitlessOrders(shop, date).map((order) => ({ date: order.date, amount: order.labour })),
];

/** Material likewise. */
export const materialInNoPair = (shop: ShopContext, date: DateRange) => [
  ...closedWithoutOrder(shop, date).map((job) => ({
    date: job.date,
    amount: sumOf(materialsOut(shop, { refId: job.id }).values(), (out) => out.value),
  })),
  ...fruitlessOrders(shop, date).map((order) => ({ date: order.date, amount: order.material })),
];

/** What corrections took out of the store, less what they found. */
export const missingMaterial = (shop: ShopContext, date: DateRange) =>
  materialMoves
    .list(shop, { where: { date, type: 'ADJUST' } })
    .map((move) => ({ date: move.date, amount: 0 - move.value }));

/**
 * What the pairs made are worth beyond the material and work of their orders. That is their share of the shop's own
 * expenses, and material that was never issued to them.
 */
export const overheadInPairs = (shop: ShopContext, date: DateRange) =>
  productionOrders
    .list(shop, { where: { finishedOn: date } })
    .filter((order) => order.goodPairs + order.secondsPairs > 0)
    .flatMap(({ finishedOn, cost: { actual, inStock } }) =>
      actual && finishedOn
        ? { date: finishedOn, amount: (inStock ?? totalCost(actual)) - actual.material - actual.labour }
        : [],
    );
