import { randomUUID } from 'node:crypto';
import { arrangePurchasing } from '#purchases/testPurchases.ts';
import { addClaim, bookExchange, returnOf } from './afterSales.ts';
import type { ApiClient } from './apiClient.ts';
import { addArticle, addCustomer, addVoucher, sell } from './arrange.ts';

/**
 * A day with something of everything, in a Kerala shop. It buys 4 pairs at ₹500 + 5 % and sells, with GST in the price:
 * 2 pairs at ₹1,050 to a firm, one of which comes back; 1 at ₹1,050 over the counter; 1 at ₹5,900 (18 %) to Tamil Nadu on udhaar.
 */
export async function arrangeTradingDay(shop: ApiClient) {
  const purchasing = await arrangePurchasing(shop, { gstin: '32AAAAA0000A1Z5' });
  await purchasing.buy();
  const derby = await addArticle(shop, { name: 'Derby', mrp: 1050_00, cost: 600_00 });
  const boot = await addArticle(shop, { name: '=HYPERLINK("x")', mrp: 5900_00, cost: 3000_00, hsn: null, stock: 1 });
  const firm = await addCustomer(shop, { name: 'Kochi Traders & Co', gstin: '32BBBBB1111B1Z5', stateCode: '32' });
  const visitor = await addCustomer(shop, { name: 'Selvam', gstin: '33CCCCC2222C1Z5', stateCode: '33' });

  const b2b = await sell(shop, [{ ...derby.pair('8'), qty: 2 }], { customerId: firm.id });
  const b2c = await sell(shop, [derby.pair('9')], { payments: [{ mode: 'UPI', amount: 1050_00 }] });
  await sell(shop, [boot.pair('8')], { customerId: visitor.id, payments: [{ mode: 'UDHAAR', amount: 5900_00 }] });
  await bookExchange(shop, returnOf(b2b));
  await addClaim(shop, b2c);
  await addVoucher(shop);
  await shop.post('/accounts/expenses', { id: randomUUID(), category: 'Rent', amount: 300_00, mode: 'CASH' });
  await shop.post('/accounts/transfer', { id: randomUUID(), from: 'CASH', to: 'BANK', amount: 500_00 });
  await shop.post('/lost-sales', { reason: 'NO_SIZE', articleId: derby.id, size: '11' });
  return { ...purchasing, derby, boot };
}
