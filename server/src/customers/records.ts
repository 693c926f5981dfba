import type { MoneyVoucher } from '@mirvo/domain/api/customerMoney.ts';
import type { Customer, DocumentCustomer } from '@mirvo/domain/api/customers.ts';
import { pick } from '#core/answers.ts';
import { collection } from '#core/collection.ts';

export interface StoredCustomer extends Customer {
  /** The last ten digits of `phone`, by which the counter knows a customer however the number was typed. */
  mobile: string | null;
}

export const customers = collection<StoredCustomer>('customers', { what: 'customer', indexes: ['mobile'] });

export function documentCustomer({ id, name, phone, address, city, gstin, stateCode }: Customer): DocumentCustomer {
  return { id, name, phone, address, city, gstin, stateCode };
}

/** As lists and receipts name the buyer. */
export const contactOf = (customer: DocumentCustomer | null) => customer && pick(customer, ['name', 'phone']);

export const moneyVouchers = collection<MoneyVoucher>('moneyVouchers', {
  what: 'receipt',
  indexes: ['customerId', 'date'],
});
