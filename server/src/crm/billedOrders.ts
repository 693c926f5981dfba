import type { ShopContext } from '#core/shopContext.ts';
import { invoiceLines, invoices } from '#sales/records.ts';
import type { StoredSpecialOrder } from './records.ts';

/**
 * Whether an open order's pair may be on a bill: it is billed first, and the order is marked as delivered later. Of a
 * pair that was ordered in words nobody can be sure, so nothing is said any more of what is left to pay for it.
 */
export function mayBeBilled(shop: ShopContext, order: StoredSpecialOrder): boolean {
  const { customerId, variantId, size, price, arrivedAt, takenAt = arrivedAt } = order;
  if (!takenAt) return false;
  const bills = invoices.list(shop, { where: { customerId, status: 'ACTIVE', createdAt: { from: takenAt } } });
  return bills.some((bill) => {
    const hadCome = arrivedAt !== undefined && bill.createdAt >= arrivedAt;
    const tookAdvance = bill.payments.some(({ mode }) => mode === 'ADVANCE');
    return invoiceLines.list(shop, { where: { invoiceId: bill.id } }).some((line) => {
      if (line.qty === line.returnedQty) return false;
      if (variantId) return line.variantId === variantId;
      const isOfSize = line.articleKind !== 'ACCESSORY' && (!size || line.size === size);
      // Until it is marked as come, only an advance and its price tell it from what else the customer buys.
      return isOfSize && (hadCome || (tookAdvance && [line.unitPrice, line.total / line.qty].includes(price)));
    });
  });
}
