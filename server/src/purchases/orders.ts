import type {
  PurchaseOrder,
  PurchaseOrderList,
  PurchaseOrderListQuery,
  PurchaseOrderRequest,
  PurchaseOrderView,
  ReceiveDraft,
} from '@mirvo/domain/api/purchaseOrders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { isOrderOpen } from '@mirvo/domain/purchasing.ts';
import { audit } from '#core/audit.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { locations } from '#masters/records.ts';
import { suppliers, supplierView } from '#suppliers/records.ts';
import { bySize, goodsRows, groupLines, isSamePair, sharedRate } from './goodsRows.ts';
import { pairsOf } from './priceBill.ts';
import { type OrderLine, purchaseOrders, purchases, type StoredOrder } from './records.ts';

const stillDue = (line: OrderLine) => Math.max(0, line.qty - line.received);

function valueOf(lines: readonly OrderLine[]): number | null {
  return lines.some((line) => line.rate !== null) ? sumOf(lines, (line) => line.qty * (line.rate ?? 0)) : null;
}

function orderRow(shop: ShopContext, { lines, locationId, ...order }: StoredOrder): PurchaseOrder {
  return { ...order, overdue: isOrderOpen(order) && Boolean(order.expectedDate && order.expectedDate < shop.today) };
}

export function openOrder(shop: ShopContext, id: string): StoredOrder {
  const order = purchaseOrders.get(shop, id);
  if (!isOrderOpen(order)) throw refusal('ORDER_CLOSED');
  return order;
}

export function orderView(shop: ShopContext, id: string): PurchaseOrderView {
  const order = purchaseOrders.get(shop, id);
  const location = locations.find(shop, order.locationId);
  return {
    order: orderRow(shop, order),
    supplier: supplierView(suppliers.get(shop, order.supplierId)),
    location: location ? { name: location.name } : null,
    groups: groupLines(shop, order.lines, (lines) => ({
      rate: sharedRate(lines),
      amount: valueOf(lines),
      received: bySize(lines, (line) => line.received),
      pending: isOrderOpen(order) ? bySize(lines, stillDue) : {},
    })),
    purchases: purchases
      .list(shop, { where: { orderId: id } })
      .map(({ id, number, date, billNo, status, pairs }) => ({ id, number, date, billNo, status, pairs })),
  };
}

export function listOrders(
  shop: ShopContext,
  { q, supplierId, status, page, limit }: PurchaseOrderListQuery,
): PurchaseOrderList {
  const { rows, total } = purchaseOrders.page(shop, {
    where: { supplierId, status: status === 'PENDING' ? { in: ['OPEN', 'PARTLY_RECEIVED'] } : status },
    search: { text: q, in: ['number', 'supplierName'] },
    orderBy: '-date',
    newestFirst: true,
    page,
    limit,
  });
  return { rows: rows.map((order) => orderRow(shop, order)), total };
}

export function receiveDraft(shop: ShopContext, id: string): ReceiveDraft {
  const { supplierId, locationId, lines } = openOrder(shop, id);
  const due = lines.map((line) => ({ ...line, qty: stillDue(line) })).filter((line) => line.qty > 0);
  const groups = groupLines(shop, due, (group, { articleId }) => ({
    articleId,
    rate: sharedRate(group),
    rates: bySize(group, (line) => line.rate ?? 0),
  }));
  return {
    supplierId,
    // It may have gone out of use since the order.
    locationId: locations.find(shop, locationId)?.active ? locationId : null,
    lines: groups.map(({ articleId, colour, qty: sizes, rate, rates }) => {
      const usual = rate ?? Object.values(rates)[0];
      const others = Object.entries(rates).filter(([, sizeRate]) => sizeRate !== usual);
      return { articleId, colour, sizes, rate: usual, sizeRates: Object.fromEntries(others) };
    }),
  };
}

function save(shop: ShopContext, order: StoredOrder): PurchaseOrderView {
  if (order.expectedDate && order.expectedDate < order.date) throw refusal('EXPECTED_DATE_INVALID');
  purchaseOrders.put(shop, order);
  shop.emit('purchaseOrder.changed');
  return orderView(shop, order.id);
}

const auditOf = (id: string) => ({ entity: 'purchaseOrder', entityId: id });

export function createPurchaseOrder(shop: ShopContext, request: PurchaseOrderRequest): PurchaseOrderView {
  const { id, supplierId, date = shop.today, expectedDate = null, locationId = null, notes = null } = request;
  const supplier = suppliers.get(shop, supplierId);
  if (locationId) locations.get(shop, locationId);
  if (purchaseOrders.find(shop, id)) throw refusal('ID_CONFLICT');
  const lines = goodsRows(shop, request.lines).flatMap((row) =>
    row.cells.map(({ free, ...line }) => ({ ...line, received: 0 })),
  );
  if (lines.length === 0) throw refusal('ORDER_EMPTY');

  const { number } = takeNumber(shop, 'PO', { date });
  const pairs = sumOf(lines, (line) => line.qty);
  audit(shop, 'PURCHASE_ORDER_CREATE', { number, supplier: supplier.name, pairs }, auditOf(id));
  return save(shop, {
    id,
    number,
    date,
    expectedDate,
    supplierId,
    supplierName: supplier.name,
    locationId,
    status: 'OPEN',
    shortClosed: false,
    cancelReason: null,
    pairs,
    receivedPairs: 0,
    pendingPairs: pairs,
    amount: valueOf(lines),
    staffName: shop.staff.name,
    notes,
    lines,
  });
}

export function setExpectedDate(shop: ShopContext, id: string, expectedDate: string | null): PurchaseOrderView {
  const order = openOrder(shop, id);
  if (order.receivedPairs > 0) throw refusal('ORDER_NOT_EDITABLE');
  audit(shop, 'PURCHASE_ORDER_EDIT', { number: order.number, pairs: order.pairs }, auditOf(id));
  return save(shop, { ...order, expectedDate });
}

/** An order of which something has come is closed short instead. */
export function cancelPurchaseOrder(shop: ShopContext, id: string, reason: string): PurchaseOrderView {
  const order = openOrder(shop, id);
  const shortClosed = order.receivedPairs > 0;
  audit(
    shop,
    shortClosed ? 'PURCHASE_ORDER_CLOSE' : 'PURCHASE_ORDER_CANCEL',
    { number: order.number, reason },
    auditOf(id),
  );
  return save(shop, {
    ...order,
    status: shortClosed ? 'RECEIVED' : 'CANCELLED',
    shortClosed,
    cancelReason: reason,
    pendingPairs: 0,
  });
}

/** Of two people who enter one delivery, each saw its pairs still due. */
export function refuseSecondReceipt(
  shop: ShopContext,
  id: string,
  came: readonly Parameters<typeof isSamePair>[1][],
): void {
  const { lines } = purchaseOrders.get(shop, id);
  const isIn = (pair: (typeof came)[number]) => lines.some((line) => isSamePair(line, pair) && stillDue(line) === 0);
  if (came.every(isIn)) throw refusal('NOTHING_DUE');
}

/** Counts the order's progress afresh from its standing receipts. An order that was given up stays so. */
export function countReceipts(shop: ShopContext, id: string): void {
  const order = purchaseOrders.get(shop, id);
  const came = purchases.list(shop, { where: { orderId: id, status: 'ACTIVE' } }).flatMap((purchase) => purchase.lines);
  const lines = order.lines.map((line) => ({
    ...line,
    received: sumOf(
      came.filter((other) => isSamePair(line, other)),
      pairsOf,
    ),
  }));
  const receivedPairs = sumOf(lines, (line) => line.received);
  const pendingPairs = sumOf(lines, stillDue);
  const status = pendingPairs === 0 ? 'RECEIVED' : receivedPairs > 0 ? 'PARTLY_RECEIVED' : 'OPEN';
  const givenUp = order.cancelReason !== null;
  save(shop, { ...order, lines, receivedPairs, ...(!givenUp && { status, pendingPairs }) });
}
