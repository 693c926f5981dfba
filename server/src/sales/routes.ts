/*
 * Registers the HTTP routes of the sales counter, from looking up a pair to billing, holding,
 * estimating and noting a lost sale, and adds bills to the search. Importing the module is what
 * registers them, as it exports nothing. Each route names the right it needs and, where it takes
 * input, the schema for it; the handler then passes the shop and that input on to a function of
 * another module. Pricing, stock and numbering rules therefore belong there, while this is the
 * place to change who may call what.
 */
import { scanQuery } from '@mirvo/domain/api/articles.ts';
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import {
  billsByPairQuery,
  type BillsByPair,
  estimateListQuery,
  invoiceListQuery,
  invoicePrintQuery,
} from '@mirvo/domain/api/invoices.ts';
import { voidNumberRequest } from '@mirvo/domain/api/offline.ts';
import {
  addOnQuery,
  holdListQuery,
  holdRequest,
  leftInvoiceRequest,
  lostSaleRequest,
  saleRequest,
  saveInvoiceRequest,
} from '@mirvo/domain/api/sales.ts';
import { pick } from '#core/answers.ts';
import { requireRight, viewOfAny, type Right } from '#core/rights.ts';
import { del, get, post } from '#core/route.ts';
import { documentHit, searchSource } from '#core/searchSources.ts';
import { nextBillNumber, voidNumber } from './billNumbers.ts';
import { cancelInvoice } from './cancelInvoice.ts';
import { saveCounterBill } from './counterBill.ts';
import { addOnsFor, lookUp, offlineCatalogue } from './counterCatalogue.ts';
import { estimateView, cancelEstimate, convertEstimate, listEstimates, saveEstimate } from './estimates.ts';
import { holdBill, listHolds, openHold, removeHold } from './holds.ts';
import { DOCUMENT_SEARCH_FIELDS, invoicePrintView, invoiceView, listInvoices, salesOfPair } from './invoiceViews.ts';
import { saveLeftBill } from './leftBill.ts';
import { noteLostSale } from './lostSales.ts';
import { previewOf } from './preview.ts';
import { quoteSale } from './quote.ts';
import { estimates, invoices } from './records.ts';

const bills: Right = ['billing', 'create'];
/**
 * Carts are priced for bills, estimates and returns alike, so any one of these rights is enough.
 */
const makesCarts: Right = { any: [bills, ['estimates', 'create'], ['returns', 'create']] };
const readsBills = viewOfAny('billing', 'returns', 'wholesale');
/**
 * Wider than viewing bills, since claims staff must find the bill that a pair was sold on. Routes
 * that use it have to limit what such staff get to see.
 */
const findsBills: Right = {
  any: [
    ['billing', 'view'],
    ['claims', 'create'],
  ],
};

get('/sales/lookup', { right: makesCarts, query: scanQuery }, ({ shop, query }) => lookUp(shop, query.code));
// The ids come as one string with commas: `a,b` asks for add-ons to two variants.
get('/sales/addons', { right: makesCarts, query: addOnQuery }, ({ shop, query }) =>
  addOnsFor(shop, query.variantIds.split(',')),
);
// A preview stores nothing, so repeats need no guard, and each one is priced afresh. The last
// argument lets a customer who was only typed in see the points to earn, though nobody is on file
// yet.
post('/sales/preview', { right: makesCarts, body: saleRequest, once: false }, ({ shop, body }) =>
  previewOf(shop, quoteSale(shop, body), body.customer !== null),
);

// A device keeps its offline data fresh for whoever bills on it next, no matter who is signed in now.
get('/catalog/offline', { right: 'anyStaff' }, offlineCatalogue);
get('/sales/next-number', { right: 'anyStaff' }, ({ shop }) => nextBillNumber(shop));
post('/sales/void-number', { right: bills, body: voidNumberRequest }, ({ shop, body }) => voidNumber(shop, body));

// `saveCounterBill` books once by itself, as it has work to do on a repeat.
post('/sales/invoices', { right: bills, body: saveInvoiceRequest, once: false }, ({ shop, body }) =>
  saveCounterBill(shop, body),
);
post('/sales/invoices/left', { right: bills, body: leftInvoiceRequest, once: false }, ({ shop, body }) =>
  saveLeftBill(shop, body),
);
// The right on the route is only the first gate. The handler asks for more when no mobile is
// given, and an empty one counts as none.
get('/sales/invoices', { right: findsBills, query: invoiceListQuery }, ({ shop, query }) => {
  // Whoever only takes claims may look up one customer's bills, but not leaf through all of them.
  if (!query.mobile) requireRight(shop, ['billing', 'view']);
  return listInvoices(shop, query);
});
// Answers by line, not by bill: a bill found through two of its lines is listed twice, told apart
// by the line's id.
get('/sales/invoices/by-pair', { right: findsBills, query: billsByPairQuery }, ({ shop, query }): BillsByPair => ({
  bills: salesOfPair(shop, query.code, query.limit).map(({ id, invoiceId }) => {
    const bill = invoices.get(shop, invoiceId);
    // Only the name goes out, as claims staff may call this too. A bill without a customer keeps
    // its null.
    const customer = bill.customer && pick(bill.customer, ['name']);
    return { invoice: { ...pick(bill, ['id', 'number', 'date', 'total']), customer }, line: { id } };
  }),
}));
// Opening a whole bill takes the right to view billing, returns or wholesale; the right to make
// claims, which is enough to find one, is not among them.
get('/sales/invoices/:id', { right: readsBills }, ({ shop, params }) => invoiceView(shop, params.id));
get('/sales/invoices/:id/print', { right: readsBills, query: invoicePrintQuery }, ({ shop, params, query }) =>
  invoicePrintView(shop, params.id, query.record),
);
// Asks for the right to edit, so being allowed to make bills is not enough to cancel them.
post('/sales/invoices/:id/cancel', { right: ['billing', 'edit'], body: reasonRequest }, ({ shop, params, body }) =>
  cancelInvoice(shop, params.id, body.reason),
);

get('/sales/holds', { right: bills, query: holdListQuery }, ({ shop, query }) => listHolds(shop, query.mine));
post('/sales/holds', { right: bills, line: 'retail', body: holdRequest, once: false }, ({ shop, body }) =>
  holdBill(shop, body),
);
post('/sales/holds/:id/resume', { right: bills }, ({ shop, params }) => openHold(shop, params.id));
del('/sales/holds/:id', { right: bills }, ({ shop, params }) => removeHold(shop, params.id));

get('/sales/estimates', { right: ['estimates', 'view'], query: estimateListQuery }, ({ shop, query }) =>
  listEstimates(shop, query),
);
get('/sales/estimates/:id', { right: ['estimates', 'view'] }, ({ shop, params }) =>
  estimateView(estimates.get(shop, params.id)),
);
// Repeats are left to the route here, unlike for bills, where `saveCounterBill` deals with them
// itself.
post(
  '/sales/estimates',
  { right: ['estimates', 'create'], line: 'retail', body: saleRequest, once: true },
  ({ shop, body }) => estimateView(saveEstimate(shop, body)),
);
// The outcome is a bill, so this takes the right to make bills; someone who may only write
// estimates cannot convert them.
post('/sales/estimates/:id/convert', { right: bills, line: 'retail' }, ({ shop, params }) =>
  convertEstimate(shop, params.id),
);
post('/sales/estimates/:id/cancel', { right: ['estimates', 'edit'], body: reasonRequest }, ({ shop, params, body }) =>
  cancelEstimate(shop, params.id, body.reason),
);

post('/lost-sales', { right: bills, body: lostSaleRequest, once: true }, ({ shop, body }) => noteLostSale(shop, body));

// Bills turn up in the search only for those who may view billing, which is narrower than
// `findsBills`. With the newest first, the limit cuts off the oldest matches.
searchSource({
  type: 'INVOICE',
  right: ['billing', 'view'],
  find: (shop, text, limit) =>
    invoices
      .list(shop, { search: { text, in: DOCUMENT_SEARCH_FIELDS }, newestFirst: true, limit })
      .map((found) => documentHit(text, found)),
});
