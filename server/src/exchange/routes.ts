/*
 * Connects the after-sales endpoints to the functions that do the work, naming for each the right
 * it needs and the schema of its query or body. Loading the module also has two effects beyond the
 * routes: it adds a step that runs after an invoice is cancelled, and it makes credit notes a
 * source for the search.
 */
import { creditNoteListQuery, returnRegisterQuery } from '@mirvo/domain/api/creditNotes.ts';
import { commitExchangeRequest, exchangeRequest, findBillQuery } from '@mirvo/domain/api/exchange.ts';
import { dateRange, reasonRequest } from '@mirvo/domain/api/fields.ts';
import { invoicePrintQuery } from '@mirvo/domain/api/invoices.ts';
import type { Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import { documentHit, searchSource } from '#core/searchSources.ts';
import { afterInvoiceCancelled } from '#sales/cancelInvoice.ts';
import { cancelCreditNote } from './cancelCreditNote.ts';
import { giveCreditBack } from './creditBalance.ts';
import { CREDIT_NOTE_SEARCH_FIELDS, creditNotePrintView, creditNoteView, listCreditNotes } from './creditNoteViews.ts';
import { postExchange } from './postExchange.ts';
import { previewExchange } from './quoteExchange.ts';
import { creditNotes } from './records.ts';
import { findBills, returnableBill } from './returnableBills.ts';
import { articleReturns, creditSettlement, returnRegister, salesmanReturns } from './returnReports.ts';

const views: Right = ['returns', 'view'];
const takesBack: Right = ['returns', 'create'];
/**
 * Either right is enough. Finding a bill and opening or printing a single note use it, while the
 * list, the reports and the search need the view right.
 */
const atTheDesk: Right = { any: [views, takesBack] };

get('/aftersales/find', { right: atTheDesk, query: findBillQuery }, ({ shop, query }) => ({
  bills: findBills(shop, query),
}));
get('/aftersales/bills/:id', { right: atTheDesk }, ({ shop, params }) => returnableBill(shop, params.id));
post('/aftersales/preview', { right: takesBack, body: exchangeRequest }, ({ shop, body }) =>
  previewExchange(shop, body),
);
post('/aftersales/exchange', { right: takesBack, body: commitExchangeRequest, once: true }, ({ shop, body }) =>
  postExchange(shop, body),
);

// The `hide` option ties the answer's `sums` to `totals`, so a renamed member must be renamed here
// too.
get(
  '/aftersales/credit-notes',
  { right: views, query: creditNoteListQuery, hide: { totals: ['sums'] } },
  ({ shop, query }) => listCreditNotes(shop, query),
);
get('/aftersales/credit-notes/:id', { right: atTheDesk }, ({ shop, params }) => creditNoteView(shop, params.id));
get('/aftersales/credit-notes/:id/print', { right: atTheDesk, query: invoicePrintQuery }, ({ shop, params, query }) =>
  creditNotePrintView(shop, params.id, query.record),
);
// The braces matter: the handler returns nothing, so a client that wants the cancelled note has to
// fetch it again.
post('/aftersales/credit-notes/:id/cancel', { right: takesBack, body: reasonRequest }, ({ shop, params, body }) => {
  cancelCreditNote(shop, params.id, body.reason);
});

/**
 * Shared by all four reports. Two of them spread it first and then add to it or replace its query.
 */
const report = { right: views, query: dateRange };
get('/aftersales/reports/articles', report, ({ shop, query }) => articleReturns(shop, query));
// Its own query schema replaces the plain date range, because the register also filters by kind
// and reason.
get('/aftersales/reports/register', { ...report, query: returnRegisterQuery }, ({ shop, query }) =>
  returnRegister(shop, query),
);
// The hidden names are the money members of each row; pair counts and the return rate are not
// among them.
get(
  '/aftersales/reports/salesmen',
  { ...report, hide: { totals: ['soldValue', 'returnedValue', 'netValue'] } },
  ({ shop, query }) => ({
    rows: salesmanReturns(shop, query),
  }),
);
get('/aftersales/reports/settlement', report, ({ shop, query }) => creditSettlement(shop, query));

// The hook passes on only the invoice's id, so `giveCreditBack` must find the credit concerned by
// itself.
afterInvoiceCancelled.push((shop, invoice) => giveCreditBack(shop, invoice.id));

searchSource({
  type: 'CREDIT_NOTE',
  right: views,
  // The limit applies in the store's query, so no more notes are loaded than the search asked for.
  find: (shop, text, limit) =>
    creditNotes
      .list(shop, { search: { text, in: CREDIT_NOTE_SEARCH_FIELDS }, newestFirst: true, limit })
      .map((found) => documentHit(text, found)),
});
