import { randomUUID } from 'node:crypto';
import type {
  CreateCustomerRequest,
  CustomerFields,
  DocumentCustomer,
  UpdateCustomerRequest,
} from '@mirvo/domain/api/customers.ts';
import { mobileDigits, withoutMobilePrefix } from '@mirvo/domain/identifiers.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import { audit } from '#core/audit.ts';
import { withChanges } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers, type StoredCustomer } from './records.ts';
import { setOff } from './setOff.ts';

const BLANK_CUSTOMER: CustomerFields = {
  name: '',
  phone: null,
  altPhone: null,
  address: null,
  city: null,
  stateCode: null,
  gstin: null,
  dob: null,
  whatsappOptIn: true,
  notes: null,
  kind: 'RETAIL',
  referredById: null,
  language: null,
  creditLimit: null,
  creditDays: null,
  discountBp: 0,
  rateBasis: 'MRP',
};

/** Whoever gives this number: it may be the second one on their record, unless somebody else has it as the first. */
export function customerByPhone(shop: ShopContext, phone: string | null | undefined): StoredCustomer | undefined {
  const mobile = mobileDigits(phone ?? '');
  if (!mobile) return undefined;
  return customers.first(shop, { where: { mobile } }) ?? customers.first(shop, { where: { altPhone: mobile } });
}

/**
 * One mobile is one customer: a second record would split their udhaar and their points. A second number may be that of
 * somebody else in the family, who can have a record too.
 */
function store(shop: ShopContext, customer: Omit<StoredCustomer, 'mobile'>): StoredCustomer {
  const mobile = mobileDigits(customer.phone ?? '') || null;
  const holder = mobile && customers.first(shop, { where: { mobile } });
  if (holder && holder.id !== customer.id) {
    const { id: customerId, name, kind } = holder;
    throw refusal('DUPLICATE', { name, ...(kind === 'RETAIL' && { customerId }) });
  }
  if (customer.referredById === customer.id) throw refusal('VALIDATION');
  if (customer.referredById) customers.get(shop, customer.referredById);
  return customers.put(shop, {
    ...customer,
    // A GSTIN begins with the code of the state it is registered in.
    stateCode: customer.gstin?.slice(0, 2) ?? customer.stateCode,
    mobile,
    altPhone: customer.altPhone && withoutMobilePrefix(customer.altPhone),
  });
}

const TRADE_TERMS = ['kind', 'creditLimit', 'creditDays', 'discountBp', 'rateBasis'] as const;

type Terms = Pick<StoredCustomer, (typeof TRADE_TERMS)[number]>;

/**
 * A party's discount and an agent's commission come off every bill, so whoever may give little away on one may not promise
 * more for all of them.
 */
export function requireRateWithinLimit(
  shop: ShopContext,
  about: { customer: string } | { articleNo: string },
  rateBp: number,
  before = 0,
): void {
  const { maxDiscountPercentBp: limit } = shop.staff.permissions;
  if (limit !== null && rateBp > Math.max(limit, before))
    shop.requireApproval('DISCOUNT', { number: formatPercent(rateBp), ...about });
}

/** For what comes off the rate of pairs, a party's or a lot's. Who may type any rate on a bill gains nothing by it. */
export const requireDiscountWithinLimit: typeof requireRateWithinLimit = (shop, ...discount) => {
  if (!shop.special('changePrice')) requireRateWithinLimit(shop, ...discount);
};

/** Whatever form they come from, the terms of trade are for those who may add a party, or change one that has terms. */
function requireTermsRight(shop: ShopContext, before: Terms, after: StoredCustomer): void {
  if (TRADE_TERMS.every((term) => before[term] === after[term])) return;
  const hasTerms = before.kind === 'WHOLESALE' || before.creditLimit !== null;
  requireRight(shop, ['wholesale', hasTerms ? 'edit' : 'create']);
  requireDiscountWithinLimit(shop, { customer: after.name }, after.discountBp, before.discountBp);
}

/** Leaves the activity log to the caller: an import writes one line for all its customers. */
export function storeNewCustomer(shop: ShopContext, request: CreateCustomerRequest): StoredCustomer {
  const rateBasis = request.kind === 'WHOLESALE' ? 'WSP' : 'MRP';
  return store(shop, withChanges({ ...BLANK_CUSTOMER, rateBasis, id: randomUUID(), createdAt: shop.now }, request));
}

/** For somebody whom a late bill names and the shop has lost since. */
export const putCustomerBack = (shop: ShopContext, customer: DocumentCustomer): StoredCustomer =>
  store(shop, { ...BLANK_CUSTOMER, ...customer, createdAt: shop.now });

export function createCustomer(shop: ShopContext, request: CreateCustomerRequest): StoredCustomer {
  const customer = storeNewCustomer(shop, request);
  requireTermsRight(shop, BLANK_CUSTOMER, customer);
  audit(shop, 'CUSTOMER_CREATE', { name: customer.name, phone: customer.phone }, { entityId: customer.id });
  return customer;
}

/** Told of every change of a record. */
export const afterCustomerEdited: ((shop: ShopContext, before: StoredCustomer, after: StoredCustomer) => void)[] = [];

export function updateCustomer(shop: ShopContext, id: string, request: UpdateCustomerRequest): StoredCustomer {
  const before = customers.get(shop, id);
  const becomesParty = before.kind === 'RETAIL' && request.kind === 'WHOLESALE';
  const known: StoredCustomer = becomesParty ? { ...before, rateBasis: 'WSP' } : before;
  const after = store(shop, withChanges(known, request));
  requireTermsRight(shop, before, after);
  if (becomesParty) setOff(shop, { refType: 'customer', refId: id }, id);
  for (const tell of afterCustomerEdited) tell(shop, before, after);
  audit(shop, 'CUSTOMER_EDIT', { name: after.name }, { entityId: id, before, after });
  return after;
}

/** For a name and mobile typed on a document: whoever has that mobile, else a new customer. */
export function findOrCreateCustomer(shop: ShopContext, typed: { name: string; phone: string | null }): StoredCustomer {
  return customerByPhone(shop, typed.phone) ?? createCustomer(shop, typed);
}
