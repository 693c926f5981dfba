import { randomUUID } from 'node:crypto';
import { isMoneyMode } from '@mirvo/domain/paymentModes.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoices, type StoredInvoice } from '#sales/records.ts';
import { storeChallan } from './challans.ts';
import { receive } from './cheques.ts';
import { withoutBill } from './documents.ts';
import { storeOrder } from './orders.ts';
import { bookReceipt } from './receipts.ts';
import { cartons, challans, cheques, lots, salesOrders, wholesaleBills } from './records.ts';

/** What a party paid at once stays in its account, as receipts that are cancelled when the money is handed back. */
function keepMoney(shop: ShopContext, { id: invoiceId, number, customerId, payments }: StoredInvoice): void {
  if (!customerId) return;
  const taken = cheques.list(shop, { where: { invoiceId } });
  for (const { invoiceId: _bill, ...cheque } of taken)
    if (cheque.status !== 'BOUNCED') receive(shop, cheques.put(shop, cheque), shop.today);
  // Nothing can be booked in a bank account that the shop has given up since.
  const accountNow = (account: string | null) =>
    shop.settings.bankAccounts.some(({ id }) => id === account) ? account : null;
  const money = payments.flatMap(({ id, mode, amount, txnRef, bankAccountId }) =>
    isMoneyMode(mode) && !taken.some((cheque) => cheque.id === id)
      ? { mode, amount, txnRef, bankAccountId: accountNow(bankAccountId) }
      : [],
  );
  const why = { noteCode: 'BILL_CANCELLED', noteParams: { number } } as const;
  if (money.length > 0) bookReceipt(shop, { id: randomUUID(), customerId, payments: money, ...why });
}

/**
 * What a cancelled bill gives back besides stock and money: its cartons and lots, and the pairs it took off an
 * order or a challan. The agent's commission needs nothing, as it is read from the bills.
 */
export function releaseBill(shop: ShopContext, invoiceId: string): void {
  const bill = wholesaleBills.find(shop, invoiceId);
  if (!bill) return;
  keepMoney(shop, invoices.get(shop, invoiceId));
  for (const id of bill.goods.cartonIds) cartons.update(shop, id, { status: 'IN_STOCK', invoiceNo: null });
  for (const id of bill.goods.lotIds) {
    const { articleId, colour } = lots.get(shop, id);
    const replaced = lots.count(shop, { where: { articleId, colour, status: 'OPEN' } }) > 0;
    lots.update(shop, id, { status: replaced ? 'CANCELLED' : 'OPEN' });
  }
  if (bill.order) storeOrder(shop, withoutBill(salesOrders.get(shop, bill.order.id), invoiceId));
  if (bill.challan) storeChallan(shop, withoutBill(challans.get(shop, bill.challan.id), invoiceId));
}
