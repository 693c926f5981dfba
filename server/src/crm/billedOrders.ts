import { getPair } from '#articles/pairs.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoiceLines, invoices } from '#sales/records.ts';
import type { StoredSpecialOrder } from './records.ts';

/**
 * Whether an open order's pair may be on a bill: it is billed first, and the order is marked as delivered later. Nobody
 * can be sure of it, so nothing is said any more of what is left to pay for the order.
 */
export function mayBeBilled(shop: ShopContext, order: StoredSpecialOrder): boolean {
  const { customerId, variantId, date, arrivedAt, takenAt = arrivedAt } = order;
  if (!takenAt) return false;
  const articleId = variantId && getPair(shop, variantId).article.id;
  const bills = invoices.list(shop, { where: { customerId, status: 'ACTIVE', createdAt: { from: takenAt } } });
  return bills.some((bill) => {
    const hadCome = arrivedAt !== undefined && bill.createdAt >= arrivedAt;
    // What else is bought on the visit of the order is not what was ordered.
    const mayHaveCome = hadCome || bill.date > date || bill.payments.some(({ mode }) => mode === 'ADVANCE');
    return invoiceLines.list(shop, { where: { invoiceId: bill.id } }).some(
      (line) =>
        line.variantId === variantId ||
        // Another size may fit better.
        (mayHaveCome && (articleId ? line.articleId === articleId : line.articleKind !== 'ACCESSORY')),
    );
  });
}
