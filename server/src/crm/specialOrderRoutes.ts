/*
 * Connects the HTTP routes for special orders to the functions that carry them out, and registers
 * the orders with the shop-wide search. Both happen when the module is loaded. The routes that
 * answer several orders look up stock and balances once per request and hand them to every row.
 * Rules about an order's status are left to the called functions.
 */
import { moneyInRequest } from '@mirvo/domain/api/customerMoney.ts';
import {
  cancelWithRefundRequest,
  deliverOrderRequest,
  editSpecialOrderRequest,
  markOrderedRequest,
  newSpecialOrderRequest,
  specialOrderListQuery,
  type SpecialOrderList,
} from '@mirvo/domain/api/specialOrders.ts';
import { OPEN_ORDER_STATUSES } from '@mirvo/domain/crm.ts';
import { get, post, put } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { customers } from '#customers/records.ts';
import { specialOrders } from './records.ts';
import {
  addOrderAdvance,
  cancelSpecialOrder,
  createSpecialOrder,
  customerOrder,
  deliverSpecialOrder,
  editSpecialOrder,
  listedOrder,
  orderBalances,
  markArrived,
  markInformed,
  markOrdered,
  specialOrderView,
} from './specialOrders.ts';
import { wantedStock } from './wantedStock.ts';

const SEES = ['billing', 'view'] as const;
/**
 * Bringing in an order or money needs the create right. Moving an order on, delivering or
 * cancelling it needs edit, even when a cancellation refunds money.
 */
const TAKES = ['billing', 'create'] as const;
const EDITS = ['billing', 'edit'] as const;

/**
 * Shared by the list and the shop-wide search, so a text is looked for in the same fields in both.
 */
const SEARCHED = ['number', 'customerName', 'customerPhone', 'item'] as const;

get(
  '/special-orders',
  { right: SEES, query: specialOrderListQuery },
  ({ shop, query: { status, q, pageSize } }): SpecialOrderList => {
    // ALL sets no filter, a named status filters by it, and no status means the open orders. The
    // page stays at 1, so older orders are reached by asking for a larger pageSize.
    const { rows, total } = specialOrders.page(shop, {
      where: status === 'ALL' ? {} : { status: status ?? { in: OPEN_ORDER_STATUSES } },
      search: { text: q ?? undefined, in: SEARCHED },
      newestFirst: true,
      page: 1,
      limit: pageSize,
    });
    // Built once for all rows: the stock lookup keeps the catalogue and the pairs it has read,
    // which a lookup per row would read again.
    const [stock, balanceOf] = [wantedStock(shop), orderBalances(shop, rows)];
    return { rows: rows.map((order) => listedOrder(shop, order, stock, balanceOf)), total };
  },
);

get('/special-orders/for-customer/:customerId', { right: SEES }, ({ shop, params }) => {
  const customerId = customers.get(shop, params.customerId).id;
  // Closed orders count towards these 20 as well. Their balance comes out as 0.
  const orders = specialOrders.list(shop, { where: { customerId }, newestFirst: true, limit: 20 });
  const [stock, balanceOf] = [wantedStock(shop), orderBalances(shop, orders)];
  return { orders: orders.map((order) => customerOrder(shop, order, stock, balanceOf)) };
});

get('/special-orders/:id', { right: SEES }, ({ shop, params }) =>
  specialOrderView(shop, specialOrders.get(shop, params.id)),
);
post('/special-orders', { right: TAKES, body: newSpecialOrderRequest, once: true }, ({ shop, body }) =>
  createSpecialOrder(shop, body),
);
put('/special-orders/:id', { right: EDITS, body: editSpecialOrderRequest }, ({ shop, params, body }) =>
  editSpecialOrder(shop, params.id, body),
);
post('/special-orders/:id/ordered', { right: EDITS, body: markOrderedRequest }, ({ shop, params, body }) =>
  markOrdered(shop, params.id, body),
);
post('/special-orders/:id/arrived', { right: EDITS }, ({ shop, params }) => markArrived(shop, params.id));
post('/special-orders/:id/informed', { right: EDITS }, ({ shop, params }) => markInformed(shop, params.id));
post('/special-orders/:id/deliver', { right: EDITS, body: deliverOrderRequest }, ({ shop, params, body }) =>
  deliverSpecialOrder(shop, params.id, body.invoiceNo),
);
// Marked once, like the creation of an order, because both take money. A repeated cancellation is
// stopped by the order's closed status instead.
post('/special-orders/:id/advances', { right: TAKES, body: moneyInRequest, once: true }, ({ shop, params, body }) =>
  addOrderAdvance(shop, params.id, body),
);
post('/special-orders/:id/cancel', { right: EDITS, body: cancelWithRefundRequest }, ({ shop, params, body }) =>
  cancelSpecialOrder(shop, params.id, body),
);

searchSource({
  type: 'SPECIAL_ORDER',
  right: SEES,
  // Finds closed orders too. The match is judged by the order number alone, even if the text was
  // found in the customer's name or the item.
  find: (shop, text, limit) =>
    specialOrders
      .list(shop, { search: { text, in: SEARCHED }, newestFirst: true, limit })
      .map(({ id, number, customerName, item, status }) => ({
        id,
        title: number,
        subtitle: `${customerName} · ${item}`,
        status,
        match: matchOf(text, number),
      })),
});
