import type { OrderWip, Stage, Wip } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { findCell, isLateOrder, OPEN_ORDER_STATUSES, orderCells, type PairCell } from '@mirvo/domain/production.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { requireDistinctCells, requireStage } from './checks.ts';
import { productionOrders, type StoredOrder } from './records.ts';

/** The pairs that the order has in a cell; refuses a cell that it lacks. */
export function orderedPairs(order: StoredOrder, { colour, size }: Omit<PairCell, 'qty'>): number {
  const cell = findCell(orderCells(order.grid), { colour, size });
  if (!cell) throw refusal('CELL_NOT_IN_ORDER', { colour, size });
  return cell.qty;
}

/**
 * Adds pairs to a stage, or takes them back when below 0. With `lenient`, for what merely follows from another
 * document, the count stops at 0 and at the pairs ordered instead of refusing that document.
 */
export function moveStage(
  shop: ShopContext,
  order: StoredOrder,
  stage: string,
  cells: readonly PairCell[],
  { lenient = false } = {},
): void {
  requireStage(order.stages, stage);
  requireDistinctCells(cells);
  const before = order.progress[stage] ?? [];
  const changed = cells.map(({ colour, size, qty }) => {
    const ordered = orderedPairs(order, { colour, size });
    const done = findCell(before, { colour, size })?.qty ?? 0;
    const within = Math.max(0, Math.min(ordered, done + qty));
    if (within !== done + qty && !lenient) throw refusal('STAGE_EXCEEDS', { colour, size, ordered, done });
    return { colour, size, qty: within };
  });
  const after = [...before.filter((cell) => !findCell(changed, cell)), ...changed];
  productionOrders.update(shop, order.id, { progress: { ...order.progress, [stage]: after } });
  shop.emit('production.changed');
}

/** A pair entered at one stage has passed those before it, and a finished pair all of them, entered or not. */
export function orderWip(order: StoredOrder): OrderWip {
  const { stages } = order;
  const cells = orderCells(order.grid).map(({ colour, size }) => {
    const counted = findCell(order.result, { colour, size });
    const finished = counted ? counted.good + counted.seconds + counted.rejected : 0;
    const done = stages.map(({ code }) => findCell(order.progress[code] ?? [], { colour, size })?.qty ?? 0);
    const passed = (index: number) => (index < stages.length ? Math.max(finished, ...done.slice(index)) : 0);
    const byStage = (pairs: (index: number) => number) =>
      Object.fromEntries(stages.map(({ code }, index) => [code, pairs(index)]));
    return {
      colour,
      size,
      done: byStage((index) => done[index] ?? 0),
      at: byStage((index) => passed(index) - passed(index + 1)),
    };
  });
  const totals = stages.map(({ code, name }) => ({
    code,
    name,
    at: sumOf(cells, (cell) => cell.at[code] ?? 0),
    done: sumOf(cells, (cell) => cell.done[code] ?? 0),
  }));
  const notStarted = order.status === 'DONE' ? 0 : order.totalPairs - sumOf(totals, (stage) => stage.at);
  return { notStarted, stages: totals, cells };
}

/** The shop's stages, and between them those that it no longer uses while pairs still lie there. */
function boardStages(inUse: readonly Stage[], orders: readonly Pick<OrderWip, 'stages'>[]): Stage[] {
  const board = [...inUse];
  for (const { stages } of orders)
    for (const [index, { code, name, at }] of stages.entries()) {
      if (at === 0 || board.some((stage) => stage.code === code)) continue;
      const earlier = stages.slice(0, index).map((stage) => stage.code);
      board.splice(board.findLastIndex((stage) => earlier.includes(stage.code)) + 1, 0, { code, name });
    }
  return board;
}

export function workInProgress(shop: ShopContext): Wip {
  const orders = productionOrders.list(shop, { where: { status: { in: OPEN_ORDER_STATUSES } } }).map((order) => {
    const { id: orderId, number, articleNo, articleName, plannedEnd, totalPairs } = order;
    const { notStarted, stages } = orderWip(order);
    return {
      orderId,
      number,
      articleNo,
      articleName,
      plannedEnd,
      totalPairs,
      late: isLateOrder(order, shop.today),
      notStarted,
      stages,
    };
  });
  return {
    totalPairs: sumOf(orders, (order) => order.totalPairs),
    notStarted: sumOf(orders, (order) => order.notStarted),
    stages: boardStages(shop.settings.productionStages, orders).map(({ code, name }) => ({
      code,
      name,
      at: sumOf(orders, ({ stages }) => stages.find((stage) => stage.code === code)?.at ?? 0),
    })),
    orders,
  };
}
