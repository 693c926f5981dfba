import { z } from 'zod';
import { CUSTOMER_KINDS, RATE_BASES } from '../customers.ts';
import { isValidGstin } from '../identifiers.ts';
import type { CustomerAccount } from '../journals.ts';
import { LANGUAGE_CODES } from '../languages.ts';
import { basisPoints, id, isoDate, optionalText, paise, queryCount, requiredText } from './fields.ts';
import type { Sent } from './sent.ts';

const phone = z
  .string()
  .trim()
  .regex(/^\+?[\d +]{10,20}$/);

/** None has a default here, because a field left out of an edit keeps its value. */
const customerFields = z.object({
  name: requiredText(120),
  phone: phone.nullable(),
  altPhone: phone.nullable(),
  address: requiredText(300).nullable(),
  city: requiredText(80).nullable(),
  stateCode: z
    .string()
    .regex(/^\d\d$/)
    .nullable(),
  gstin: z.string().trim().toUpperCase().refine(isValidGstin).nullable(),
  dob: isoDate.nullable(),
  whatsappOptIn: z.boolean(),
  notes: requiredText(300).nullable(),
  kind: z.enum(CUSTOMER_KINDS),
  referredById: id.nullable(),
  language: z.enum(LANGUAGE_CODES).nullable(),
  /** Null is no limit. */
  creditLimit: paise.nullable(),
  /** Null is the shop's usual days. */
  creditDays: z.int().min(0).max(365).nullable(),
  discountBp: basisPoints,
  rateBasis: z.enum(RATE_BASES),
});
export type CustomerFields = z.infer<typeof customerFields>;

export const updateCustomerRequest = customerFields.partial();
export type UpdateCustomerRequest = z.infer<typeof updateCustomerRequest>;

export const createCustomerRequest = updateCustomerRequest.required({ name: true });
export type CreateCustomerRequest = z.infer<typeof createCustomerRequest>;

/** The `id` tells a retry from a second customer of the same name. It does not become the customer's own. */
export const addCustomerRequest = createCustomerRequest.extend({ id: id.optional() });
export type AddCustomerRequest = z.infer<typeof addCustomerRequest>;

/** A retail customer's terms need not be told. */
type Terms = 'kind' | 'discountBp' | 'rateBasis';

export interface Customer extends Sent<Omit<CustomerFields, Terms>>, Partial<Pick<CustomerFields, Terms>> {
  id: string;
}

/** A customer as a document keeps them: later edits of the customer leave it as it was printed. */
export type DocumentCustomer = Pick<Customer, 'id' | 'name' | 'phone' | 'address' | 'city' | 'gstin' | 'stateCode'>;

export const customerListQuery = z.object({
  q: optionalText(200),
  kind: z.enum(CUSTOMER_KINDS).optional(),
  limit: queryCount(60, 1000),
});

export type CustomerBalances = Record<CustomerAccount, number>;

export interface CustomerView {
  customer: Customer;
  balances?: CustomerBalances | null;
}
