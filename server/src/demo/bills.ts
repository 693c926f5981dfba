import { randomUUID } from 'node:crypto';
import { saveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import type { z } from 'zod';
import type { ShopContext } from '#core/shopContext.ts';
import { postSale } from '#sales/postSale.ts';
import { quoteSale } from '#sales/quote.ts';

/** No device's: a device would not hear of these bills, and would print their numbers again. */
export const SAMPLE_SERIES = 'SB';

type Cart = Omit<z.input<typeof saveInvoiceRequest>, 'id' | 'payments'>;

/** A counter bill, paid whole in one way. */
export function sell(shop: ShopContext, cart: Cart, mode: 'CASH' | 'UPI' | 'CARD' | 'UDHAAR') {
  const sale = saveInvoiceRequest.parse({ ...cart, id: randomUUID(), dueDate: addDays(shop.today, 15) });
  const quote = quoteSale(shop, sale);
  const payments = [{ mode, amount: quote.totals.total }];
  return postSale(shop, { ...sale, payments }, { quote, series: SAMPLE_SERIES });
}
