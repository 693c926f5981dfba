import type { ShopContext } from '#core/shopContext.ts';
import { invoiceLines, invoices, type StoredInvoiceLine } from '#sales/records.ts';
import { specialOrders, type StoredSpecialOrder } from './records.ts';

/**
 * How many pairs of each special order are on a bill of the customer. An order is billed first and marked as delivered
 * later, and in between nobody owes anything for these.
 */
export function billedPairs(shop: ShopContext, customerId: string): Map<string, number> {
  const orders = specialOrders
    .list(shop, { where: { customerId, status: { not: 'CANCELLED' } }, orderBy: 'date' })
    .toSorted((a, b) => Number(b.status === 'DELIVERED') - Number(a.status === 'DELIVERED'));
  const since = orders.map(({ date }) => date).toSorted()[0];
  if (!since) return new Map();
  const bills = invoices.list(shop, { where: { customerId, status: 'ACTIVE', date: { from: since } } });
  const withAdvance = new Set(
    bills.filter(({ payments }) => payments.some(({ mode }) => mode === 'ADVANCE')).map(({ id }) => id),
  );
  const lines = invoiceLines
    .list(shop, { where: { invoiceId: { in: bills.map(({ id }) => id) } } })
    .map((line) => ({ line, left: line.qty - line.returnedQty }));

  function isFor({ variantId, date, arrivedOn }: StoredSpecialOrder, line: StoredInvoiceLine): boolean {
    const hasArrived = arrivedOn !== null && line.date >= arrivedOn;
    // A pair that was ordered in words is known by the advance that its bill has spent.
    return variantId
      ? line.variantId === variantId && (hasArrived || line.date > date)
      : hasArrived && withAdvance.has(line.invoiceId);
  }

  return new Map(
    orders.map((order) => {
      let open = order.qty;
      for (const billed of lines.filter(({ line }) => isFor(order, line))) {
        const taken = Math.min(open, billed.left);
        billed.left -= taken;
        open -= taken;
      }
      return [order.id, order.qty - open];
    }),
  );
}
