/*
 * Turns stored orders into what the order list, the order page and the pick list show, without
 * changing anything. The figures are worked out afresh from the order's goods, its bills and the
 * present stock. The order page takes its totals from the same row as the list, and the pick list
 * is built from the page, so the three cannot disagree on what is pending.
 */
import type { OrderRow, OrderView, PickList, WholesaleOrder } from '@mirvo/domain/api/wholesale/documents.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPEN_ORDER_STATUSES, type OrderStatus } from '@mirvo/domain/wholesale.ts';
import { articles } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { groupsOf } from '#core/groups.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { billedPicks, billsMade, partyOf, sizeLine, tally } from './documents.ts';
import { bySize, groupLines, valueOf } from './goods.ts';
import { advanceLeft, orderLines } from './orders.ts';
import { stockReader } from './rates.ts';
import { salesOrders, type StoredOrder } from './records.ts';

function headerOf(stored: StoredOrder): WholesaleOrder {
  // Goods, advance and customer name are taken out here so that the spread does not carry them
  // into the header; the stored invoices are replaced by the list of bills made.
  const { goods, advance, customerName, customer, ...order } = stored;
  return { ...order, customer: partyOf(customer), invoices: billsMade(stored) };
}

export function orderRow(shop: ShopContext, order: StoredOrder) {
  // An order is late from the day after its expected date, and only while it is open. Pending
  // pairs come from the order lines and not from a subtraction, since a cancelled order for 10
  // with 4 dispatched has 0 pending and not 6.
  const { status, expectedDate, goods, customer } = order;
  return {
    ...pick(order, ['id', 'number', 'status', 'date', 'expectedDate']),
    customer: pick(customer, ['name', 'city']),
    late: OPEN_ORDER_STATUSES.includes(status) && expectedDate !== null && expectedDate < shop.today,
    pairs: pairsIn(goods.items),
    dispatchedPairs: pairsIn(billedPicks(order)),
    pendingPairs: sumOf(orderLines(order), (line) => line.open),
    value: valueOf(goods.items),
  } satisfies OrderRow;
}

/**
 * An empty search may come as null, which is turned into undefined before it reaches the search.
 */
interface OrderFilter {
  customerId?: string;
  status?: readonly OrderStatus[];
  q?: string | null;
}

export const findOrders = (shop: ShopContext, { customerId, status, q }: OrderFilter) =>
  salesOrders.list(shop, {
    where: { customerId, status: { in: status } },
    search: { text: q ?? undefined, in: ['number', 'customerName'] },
    orderBy: '-date',
    newestFirst: true,
  });

export function orderView(shop: ShopContext, id: string): OrderView {
  const order = salesOrders.get(shop, id);
  const stockOf = stockReader(shop);
  const dispatched = tally(billedPicks(order));
  const lines = orderLines(order).map(({ open: pending, ...line }) => {
    const available = stockOf(line.variantId);
    // Held at zero for each line, so plenty of one size cannot hide the lack of another. With 6
    // pending and 4 in stock the line is 2 short; with 9 in stock it is 0 short.
    const shortfall = Math.max(0, pending - available);
    return { ...sizeLine(line), dispatchedQty: dispatched(line.lineNo), pending, available, shortfall };
  });
  const { pairs, value, dispatchedPairs, pendingPairs: pending, late } = orderRow(shop, order);
  const shortfall = sumOf(lines, (line) => line.shortfall);
  // A shop that allows negative stock can send all that is pending, whatever the shelves hold.
  const canDispatch = shop.settings.allowNegativeStock ? pending : pending - shortfall;
  return {
    order: headerOf(order),
    lines,
    ...groupLines(order.goods.items),
    totals: { pairs, value, dispatched: dispatchedPairs, pending, shortfall, canDispatch },
    advance: { taken: order.advance, used: order.advance - advanceLeft(shop, order) },
    overdue: late,
  };
}

/** The pending pairs in the order of the racks, those without a rack last. */
export function pickList(shop: ShopContext, id: string): PickList {
  const { order, lines, totals } = orderView(shop, id);
  // Sizes that are fully dispatched are dropped. Those out of stock stay, with the available count
  // beside the quantity.
  const pending = lines.filter((line) => line.pending > 0);
  const items = groupsOf(pending, (line) => `${line.articleId} ${line.colour}`).map(
    ([{ articleId, articleNo, colour, name }, same]) => ({
      rack: articles.get(shop, articleId).rack ?? '',
      articleNo,
      colour,
      name,
      pairs: sumOf(same, (line) => line.pending),
      sizes: same.toSorted(bySize).map(({ size, pending: qty, available }) => ({ size, qty, available })),
    }),
  );
  // An empty rack gives 1 in the first comparison and so sorts last. The numeric option puts A2
  // before A10.
  const racks = groupsOf(items, (item) => item.rack)
    .map(([{ rack }, same]) => ({ rack, pairs: sumOf(same, (item) => item.pairs), items: same }))
    .sort((a, b) => Number(!a.rack) - Number(!b.rack) || a.rack.localeCompare(b.rack, 'en', { numeric: true }));
  return {
    order: pick(order, ['number', 'date', 'expectedDate', 'customer', 'notes']),
    pairs: totals.pending,
    racks,
  };
}
