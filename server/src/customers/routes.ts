/*
 * Maps the customer requests to the code that does the work: each route names the right it needs
 * and the shape of its input, then reads the records and the khata or hands over to the voucher
 * and customer functions. Further checks, on trade terms, balances or approval, are made in those
 * functions. The bare import of setOff.ts matters, since loading it registers the set-off that
 * follows customer bookings. Customers are also offered to the shop's general search here.
 */
import { moneyVoucherRequest, type CustomerLedger, type MoneyVoucher } from '@mirvo/domain/api/customerMoney.ts';
import {
  addCustomerRequest,
  customerListQuery,
  updateCustomerRequest,
  type CustomerView,
} from '@mirvo/domain/api/customers.ts';
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import { customerLedger, sentLine } from '#core/ledgers.ts';
import { viewOfAny } from '#core/rights.ts';
import { get, post, put } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { cancelMoneyVoucher, postMoneyVoucher } from './money.ts';
import { customers, customerView, moneyVouchers } from './records.ts';
import { createCustomer, updateCustomer } from './saveCustomer.ts';
import './setOff.ts';
import { udhaarRows } from './udhaar.ts';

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

/**
 * The list and the general search share these fields, so both find the same customers. A null text
 * becomes undefined, which stands for no search text.
 */
const searchFor = (text: string | null) =>
  ({ text: text ?? undefined, in: ['name', 'mobile', 'altPhone', 'city', 'gstin'] }) as const;

get('/customers', { right: picksCustomers, query: customerListQuery }, ({ shop, query: { q, kind, limit } }) =>
  customers.list(shop, { where: { kind }, search: searchFor(q), orderBy: 'name', limit }).map(customerView),
);

get('/customers/:id', { right: picksCustomers }, ({ shop, params }): CustomerView => ({
  customer: customerView(customers.get(shop, params.id)),
  balances: customerLedger.balances(shop, params.id),
}));

// The id in the body does not become the customer's: it is split off here, and storeNewCustomer
// makes a new one.
post(
  '/customers',
  { right: ['customers', 'create'], body: addCustomerRequest, once: true },
  ({ shop, body: { id, ...fields } }) => customerView(createCustomer(shop, fields)),
);

// This right covers the ordinary fields. If the trade terms change, updateCustomer asks for a
// wholesale right as well.
put('/customers/:id', { right: ['customers', 'edit'], body: updateCustomerRequest }, ({ shop, params, body }) =>
  customerView(updateCustomer(shop, params.id, body)),
);

const readsKhata = viewOfAny('customers', 'udhaar', 'wholesale');

get('/customers/udhaar', { right: ['udhaar', 'view'] }, ({ shop }) => udhaarRows(shop));

get('/customers/:id/ledger', { right: readsKhata }, ({ shop, params }): CustomerLedger => {
  // Looking the customer up first means that the khata is read only for an id taken from a record.
  const { id } = customers.get(shop, params.id);
  return { entries: customerLedger.statement(shop, id).map(sentLine), balances: customerLedger.balances(shop, id) };
});

/**
 * `once` goes with the id in the body: a voucher sent again under the same id is answered as
 * before and not booked a second time.
 */
const voucherBody = { body: moneyVoucherRequest, once: true };

post('/customers/receipts', { right: ['udhaar', 'create'], ...voucherBody }, ({ shop, body }) =>
  postMoneyVoucher(shop, 'RECEIPT', body),
);

post('/customers/advances', { right: ['udhaar', 'create'], ...voucherBody }, ({ shop, body }) =>
  postMoneyVoucher(shop, 'ADVANCE', body),
);

// Paying money out needs the right to approve, where taking it in needs only the right to create.
post('/customers/refunds', { right: ['udhaar', 'approve'], ...voucherBody }, ({ shop, body }) =>
  postMoneyVoucher(shop, 'REFUND', body),
);

// Finds advances and refunds too, as all kinds are kept in one collection. The fields named first
// are taken out of the answer.
get('/customers/receipts/:id', { right: readsKhata }, ({ shop, params }): MoneyVoucher => {
  const { id, customerId, account, status, ...voucher } = moneyVouchers.get(shop, params.id);
  return voucher;
});

// Also cancels any kind of voucher. The right only lets the request in; cancelMoneyVoucher may
// still ask for approval.
post(
  '/customers/receipts/:id/cancel',
  { right: { any: ['owner', ['udhaar', 'create']] }, body: reasonRequest },
  ({ shop, params, body }) => cancelMoneyVoucher(shop, params.id, body.reason),
);

searchSource({
  type: 'CUSTOMER',
  right: ['customers', 'view'],
  // `limit` is applied after sorting by name, so a short list holds the first names and not the
  // closest matches.
  find(shop, text, limit) {
    const search = searchFor(text);
    return customers
      .list(shop, { search, orderBy: 'name', limit })
      .map(({ id, name, phone, mobile, altPhone, city, gstin }) => ({
        id,
        title: name,
        subtitle: [phone, city].filter(Boolean).join(' · '),
        match: matchOf(search.text ?? text, name, mobile, altPhone, gstin),
      }));
  },
});
