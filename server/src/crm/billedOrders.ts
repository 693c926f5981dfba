import type { ShopContext } from '#core/shopContext.ts';
import { invoiceLines, invoices, type StoredInvoiceLine } from '#sales/records.ts';
import { specialOrders, type StoredSpecialOrder } from './records.ts';

const billedFrom = ({ takenAt, arrivedAt }: StoredSpecialOrder) => takenAt ?? arrivedAt;

/** Delivered orders have their pairs already, and an exact pair is looked for before one that was ordered in words. */
const turnOf = ({ status, variantId }: StoredSpecialOrder) => (status === 'DELIVERED' ? 0 : 2) + (variantId ? 0 : 1);

/**
 * How many pairs of each special order are on a bill of the customer. An order is billed first and marked as delivered
 * later, and in between nobody owes anything for these.
 */
export function billedPairs(shop: ShopContext, customerId: string): Map<string, number> {
  const orders = specialOrders
    .list(shop, { where: { customerId, status: { not: 'CANCELLED' } }, orderBy: 'date' })
    .toSorted((a, b) => turnOf(a) - turnOf(b));
  const [firstBilledFrom] = orders.flatMap((order) => billedFrom(order) ?? []).toSorted();
  if (firstBilledFrom === undefined) return new Map();
  const since = { customerId, status: 'ACTIVE', createdAt: { from: firstBilledFrom } } as const;
  const bills = new Map(invoices.list(shop, { where: since }).map((bill) => [bill.id, bill]));
  if (bills.size === 0) return new Map();
  const lines = invoiceLines
    .list(shop, { where: { invoiceId: { in: [...bills.keys()] } } })
    .map((line) => ({ line, left: line.qty - line.returnedQty }));

  function isFor(order: StoredSpecialOrder, line: StoredInvoiceLine): boolean {
    const { createdAt = '', payments = [] } = bills.get(line.invoiceId) ?? {};
    const from = billedFrom(order);
    if (from === undefined || createdAt < from) return false;
    if (order.variantId) return line.variantId === order.variantId;
    // A pair that was ordered in words is known by its price, and once it has come by the advance that its bill spends.
    const spendsAdvance = payments.some(({ mode }) => mode === 'ADVANCE');
    if (order.advanceTotal > 0 && !spendsAdvance) return false;
    const isAgreed = order.price > 0 && [line.unitPrice, line.total / line.qty].includes(order.price);
    return isAgreed || (spendsAdvance && order.arrivedAt !== undefined && createdAt >= order.arrivedAt);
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
