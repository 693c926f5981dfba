import type { MoneyVoucher } from '@mirvo/domain/api/customerMoney.ts';
import type { Customer, CustomerFields, DocumentCustomer } from '@mirvo/domain/api/customers.ts';
import type { CustomerAccount } from '@mirvo/domain/journals.ts';
import { pick } from '#core/answers.ts';
import { collection } from '#core/collection.ts';
import type { ShopContext } from '#core/shopContext.ts';

export interface StoredCustomer extends CustomerFields {
  id: string;
  createdAt: string;
  /** The last ten digits of `phone`, by which the counter knows a customer however the number was typed. */
  mobile: string | null;
}

export const customers = collection<StoredCustomer>('customers', { what: 'customer', indexes: ['mobile', 'altPhone'] });

/** A party has one running account. In retail an advance is meant for something, so it is spent only by a bill. */
export const isParty = (shop: ShopContext, customerId: string) => customers.get(shop, customerId).kind === 'WHOLESALE';

export function customerView({ createdAt, mobile, ...customer }: StoredCustomer): Customer {
  return customer;
}

export function documentCustomer(customer: StoredCustomer): DocumentCustomer {
  const { id, name, phone, address, city, gstin, stateCode } = customer;
  return { id, name, phone, address, city, gstin, stateCode };
}

/** As lists and receipts name the buyer. */
export const contactOf = (customer: DocumentCustomer | null) => customer && pick(customer, ['name', 'phone']);

export interface StoredMoneyVoucher extends MoneyVoucher {
  id: string;
  customerId: string;
  account: CustomerAccount;
  status: 'ACTIVE' | 'CANCELLED';
}

export const moneyVouchers = collection<StoredMoneyVoucher>('moneyVouchers', {
  what: 'receipt',
  indexes: ['customerId', 'date'],
});
