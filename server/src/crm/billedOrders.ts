import type { ShopContext } from '#core/shopContext.ts';
import { invoiceLines, invoices, type StoredInvoice, type StoredInvoiceLine } from '#sales/records.ts';
import { specialOrders, type StoredSpecialOrder } from './records.ts';

/** Later than any moment. */
const NOT_YET = '9999';

const billedFrom = ({ takenAt, arrivedAt }: StoredSpecialOrder) => takenAt ?? arrivedAt;

/** How well a bill's line fits an order: 0 if it is another pair. */
function likeness(order: StoredSpecialOrder, line: StoredInvoiceLine, bill: StoredInvoice): number {
  const isSince = (moment: string | undefined) => moment !== undefined && bill.createdAt >= moment;
  const isOver = order.deliveredOn !== null && bill.date > order.deliveredOn;
  if (isOver || !isSince(billedFrom(order))) return 0;
  if (order.variantId) return line.variantId === order.variantId ? 3 : 0;
  // A pair that was ordered in words is known by its price or its size: a discount at the counter may have changed the price.
  const isAgreed = order.price > 0 && [line.unitPrice, line.total / line.qty].includes(order.price);
  const isOfSize = line.articleKind !== 'ACCESSORY' && (!order.size || line.size === order.size);
  // Before it is marked as come, it takes both its price and an advance to tell it from what else the customer buys.
  const mayBeIt = isSince(order.arrivedAt) || (isAgreed && bill.payments.some(({ mode }) => mode === 'ADVANCE'));
  return mayBeIt ? Number(isAgreed) + Number(isOfSize) : 0;
}

/**
 * How many pairs of each special order are on a bill of the customer. An order is billed first and marked as delivered
 * later, and in between nobody owes anything for these.
 */
export function billedPairs(shop: ShopContext, customerId: string): Map<string, number> {
  const orders = specialOrders.list(shop, { where: { customerId, status: { not: 'CANCELLED' } }, orderBy: 'date' });
  const [firstBilledFrom] = orders.flatMap((order) => billedFrom(order) ?? []).toSorted();
  if (firstBilledFrom === undefined) return new Map();
  const bills = invoices.list(shop, { where: { customerId, status: 'ACTIVE', createdAt: { from: firstBilledFrom } } });
  const lines = Map.groupBy(
    invoiceLines.list(shop, { where: { invoiceId: { in: bills.map(({ id }) => id) } } }),
    (line) => line.invoiceId,
  );

  const matches = bills
    .flatMap((bill) => (lines.get(bill.id) ?? []).map((line) => ({ bill, line })))
    .flatMap(({ bill, line }) => orders.map((order) => ({ order, line, fit: likeness(order, line, bill) })))
    .filter(({ fit }) => fit > 0)
    // Of two orders alike, the one that was delivered has its pair already, and else the one that came first.
    .toSorted(
      (a, b) =>
        b.fit - a.fit ||
        Number(b.order.status === 'DELIVERED') - Number(a.order.status === 'DELIVERED') ||
        (a.order.arrivedAt ?? NOT_YET).localeCompare(b.order.arrivedAt ?? NOT_YET),
    );
  const billed = new Map<string, number>();
  const taken = new Map<string, number>();
  for (const { order, line } of matches) {
    const [ofOrder, ofLine] = [billed.get(order.id) ?? 0, taken.get(line.id) ?? 0];
    const pairs = Math.min(order.qty - ofOrder, line.qty - line.returnedQty - ofLine);
    billed.set(order.id, ofOrder + pairs);
    taken.set(line.id, ofLine + pairs);
  }
  return billed;
}
