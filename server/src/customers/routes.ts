import {
  createCustomerRequest,
  customerListQuery,
  familyQuery,
  updateCustomerRequest,
  type CustomerView,
} from '@mirvo/domain/api/customers.ts';
import { mobileDigits } from '@mirvo/domain/identifiers.ts';
import { customerLedger } from '#core/ledgers.ts';
import { viewOfAny } from '#core/rights.ts';
import { get, post, put } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { customers, familyMembers } from './records.ts';
import { createCustomer, updateCustomer } from './saveCustomer.ts';

/** Every desk that takes a customer's name can look one up. */
const picksCustomers = viewOfAny(
  'customers',
  'billing',
  'estimates',
  'returns',
  'wholesale',
  'udhaar',
  'offers',
  'claims',
  'repair',
);

/** A typed number may carry a country code and blanks that the stored one lacks. */
function searchFor(typed: string | null) {
  const text = typed && /^[\d +]+$/.test(typed) ? mobileDigits(typed) : typed;
  return { text: text ?? undefined, in: ['name', 'mobile', 'altPhone', 'city', 'gstin'] } as const;
}

get('/customers', { right: picksCustomers, query: customerListQuery }, ({ shop, query: { q, kind, limit } }) =>
  customers.list(shop, { where: { kind }, search: searchFor(q), orderBy: 'name', limit }),
);

get('/customers/:id', { right: picksCustomers }, ({ shop, params }): CustomerView => ({
  customer: customers.get(shop, params.id),
  balances: customerLedger.balances(shop, params.id),
}));

post('/customers', { right: ['customers', 'create'], body: createCustomerRequest }, ({ shop, body }) =>
  createCustomer(shop, body),
);

put('/customers/:id', { right: ['customers', 'edit'], body: updateCustomerRequest }, ({ shop, params, body }) =>
  updateCustomer(shop, params.id, body),
);

get('/crm/family', { right: picksCustomers, query: familyQuery }, ({ shop, query }) =>
  familyMembers.list(shop, { where: query }),
);

searchSource({
  type: 'CUSTOMER',
  right: ['customers', 'view'],
  find(shop, text, limit) {
    const search = searchFor(text);
    return customers.list(shop, { search, orderBy: 'name', limit }).map(({ id, name, phone, mobile, city, gstin }) => ({
      id,
      title: name,
      subtitle: [phone, city].filter(Boolean).join(' · '),
      match: matchOf(search.text ?? text, name, mobile, gstin),
    }));
  },
});
