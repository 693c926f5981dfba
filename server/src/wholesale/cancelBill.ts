import type { ShopContext } from '#core/shopContext.ts';
import { storeChallan } from './challans.ts';
import { withoutBill } from './documents.ts';
import { storeOrder } from './orders.ts';
import { cartons, challans, cheques, lots, salesOrders, wholesaleBills } from './records.ts';

/**
 * What a cancelled bill gives back besides stock and money: its cartons, lots and cheques, and the pairs it took off
 * an order or a challan. The agent's commission needs nothing, as it is read from the bills.
 */
export function releaseBill(shop: ShopContext, invoiceId: string): void {
  const bill = wholesaleBills.find(shop, invoiceId);
  if (!bill) return;
  for (const { id, status } of cheques.list(shop, { where: { invoiceId } }))
    if (status !== 'BOUNCED') cheques.update(shop, id, { status: 'CANCELLED', statusDate: shop.today });
  for (const id of bill.goods.cartonIds) cartons.update(shop, id, { status: 'IN_STOCK', invoiceNo: null });
  for (const id of bill.goods.lotIds) {
    const { articleId, colour } = lots.get(shop, id);
    const replaced = lots.count(shop, { where: { articleId, colour, status: 'OPEN' } }) > 0;
    lots.update(shop, id, { status: replaced ? 'CANCELLED' : 'OPEN' });
  }
  if (bill.order) storeOrder(shop, withoutBill(salesOrders.get(shop, bill.order.id), invoiceId));
  if (bill.challan) storeChallan(shop, withoutBill(challans.get(shop, bill.challan.id), invoiceId));
}
