/*
 * Registers the wholesale HTTP routes as a side effect of being imported, and also a hook on
 * cancelled invoices and a source for the search. Each route names its right, the schema of its
 * query or body and a handler, which mostly passes the shop and the checked input to one function
 * of a neighbouring module. Shared option objects carry the right, the business line and the
 * fields to hide, so routes differ only in what they spread over them. Handlers keep no state;
 * rules about parties, bills, cheques and stock live in the functions they call.
 */
import { dateRange, reasonRequest } from '@mirvo/domain/api/fields.ts';
import { invoiceListQuery, invoicePrintQuery } from '@mirvo/domain/api/invoices.ts';
import * as billApi from '@mirvo/domain/api/wholesale/bills.ts';
import * as cartonApi from '@mirvo/domain/api/wholesale/cartons.ts';
import * as documentApi from '@mirvo/domain/api/wholesale/documents.ts';
import * as moneyApi from '@mirvo/domain/api/wholesale/money.ts';
import * as partyApi from '@mirvo/domain/api/wholesale/parties.ts';
import { del, get, post, put } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { afterInvoiceCancelled, cancelInvoice } from '#sales/cancelInvoice.ts';
import { findInvoices } from '#sales/invoiceViews.ts';
import { agentStatement, listAgents, payAgent, saveAgent } from './agents.ts';
import { billPrintView, billRow, billView, getBill, setTransport } from './billViews.ts';
import { releaseBill } from './cancelBill.ts';
import { breakCarton, cartonView, makeCartons, scanCarton } from './cartons.ts';
import { billChallan, cancelChallan, postChallan, takeBack } from './challans.ts';
import { challanRow, challanView, findChallans, outsideGoods } from './challanViews.ts';
import { addCheque, bounceCheque, clearCheque, depositCheque, listCheques, removeCheque } from './cheques.ts';
import { cutSizes, makeLot, removeLot } from './cutSizes.ts';
import { ewayExport } from './eway.ts';
import { cancelOrder, dispatchOrder, postOrder } from './orders.ts';
import { findOrders, orderRow, orderView, pickList } from './orderViews.ts';
import { findParties, getParty, saveParty, setOpeningBalance, setPartyRates } from './parties.ts';
import { listParties, partyAccount, partyOverview } from './partyViews.ts';
import { postWholesaleBill } from './postBill.ts';
import { previewBill } from './pricing.ts';
import { rateCells } from './rates.ts';
import { listReceipts, postReceipt } from './receipts.ts';
import { cartons, lots } from './records.ts';
import * as reports from './reports.ts';
import { partyStatement } from './statement.ts';

/**
 * The base that the other option sets spread. A route built without it would lose the business
 * line and the list of cost fields to hide.
 */
const view = { right: ['wholesale', 'view'], line: 'wholesale', hide: { cost: ['profit', 'marginBp'] } } as const;
/**
 * The right comes after the spread and so replaces the one from view, while line and hide are
 * carried over.
 */
const create = { ...view, right: ['wholesale', 'create'] } as const;
const edit = { ...view, right: ['wholesale', 'edit'] } as const;
/**
 * The spread is shallow: this hide takes the place of the one in view and is not merged with it.
 */
const viewWithTotals = { ...view, hide: { totals: ['totals'] } };
/**
 * For reports and statements over a range; the handlers hand the checked query on as the period.
 */
const viewPeriod = { ...view, query: dateRange };

get('/wholesale/parties', { ...viewWithTotals, query: partyApi.partyListQuery }, ({ shop, query }) =>
  listParties(shop, query),
);
post('/wholesale/parties', { ...create, body: partyApi.savePartyRequest, once: 'contents' }, ({ shop, body }) =>
  saveParty(shop, body),
);
// getParty turns the id into the party's record first, since the functions behind these pages take
// a party and not an id.
get('/wholesale/parties/:id', view, ({ shop, params }) => partyOverview(shop, getParty(shop, params.id)));
// The same saveParty serves both routes: without an id it is called for a new party, with one for
// the party in the path.
put('/wholesale/parties/:id', { ...edit, body: partyApi.savePartyRequest }, ({ shop, params, body }) =>
  saveParty(shop, body, params.id),
);
post('/wholesale/parties/:id/opening', { ...edit, body: partyApi.openingRequest }, ({ shop, params, body }) =>
  setOpeningBalance(shop, params.id, body),
);
// partyAccount works out more than this answer needs; only the bills and balances are passed on.
get('/wholesale/parties/:id/outstanding', view, ({ shop, params }): partyApi.PartyOutstanding => {
  const { bills, balances } = partyAccount(shop, getParty(shop, params.id));
  return { bills, balances };
});
get('/wholesale/parties/:id/statement', viewPeriod, ({ shop, params, query }) =>
  partyStatement(shop, getParty(shop, params.id), query),
);
put('/wholesale/parties/:id/rates', { ...edit, body: partyApi.partyRatesRequest }, ({ shop, params, body }) =>
  setPartyRates(shop, params.id, body.rates),
);
// The article ids arrive as one text parted by commas, and flatMap joins the cells of all articles
// into one flat list, in the order asked for.
get('/wholesale/rate', { ...view, query: partyApi.partyRateQuery }, ({ shop, query }) => {
  const party = getParty(shop, query.customerId);
  return { rates: query.articleIds.split(',').flatMap((articleId) => rateCells(shop, party, articleId)) };
});

// Asks for the create right although it is only a preview, as it serves those who may go on to
// post the bill.
post('/wholesale/preview', { ...create, body: billApi.previewRequest }, ({ shop, body }) => previewBill(shop, body));
post('/wholesale/invoices', { ...create, body: billApi.wholesaleBillRequest, once: true }, ({ shop, body }) =>
  postWholesaleBill(shop, body),
);
// The kind is set after the query is spread, so nothing in the query can widen the list to other
// invoices. Of the sums, only total and pairs go out.
get('/wholesale/invoices', { ...view, query: invoiceListQuery }, ({ shop, query }): billApi.WholesaleBillList => {
  const { rows, total, sums } = findInvoices(shop, { ...query, kind: 'WHOLESALE' });
  return { rows: rows.map(billRow), total, sums: { total: sums.total, pairs: sums.pairs } };
});
get('/wholesale/invoices/:id', view, ({ shop, params }) => billView(shop, params.id));
get('/wholesale/invoices/:id/print', { ...view, query: invoicePrintQuery }, ({ shop, params, query }) =>
  billPrintView(shop, params.id, query.record),
);
// The id passes through getBill before the sales module's cancelInvoice gets it, so a failed
// lookup stops the request before anything is cancelled. The wholesale side is released by the
// hook registered below, not by this handler, which is why a cancellation from elsewhere has the
// same effect.
post('/wholesale/invoices/:id/cancel', { ...edit, body: reasonRequest }, ({ shop, params, body }) =>
  cancelInvoice(shop, getBill(shop, params.id).id, body.reason),
);
// The counter's list of bills can cancel a wholesale bill too.
afterInvoiceCancelled.push((shop, invoice) => releaseBill(shop, invoice.id));
put('/wholesale/invoices/:id/transport', { ...edit, body: billApi.transportDetails }, ({ shop, params, body }) =>
  setTransport(shop, params.id, body),
);
// A POST that needs only the view right: the bill ids travel in the body.
post('/wholesale/eway/export', { ...view, body: billApi.ewayRequest }, ({ shop, body }) => ewayExport(shop, body.ids));

// Reads the records directly. The search wants undefined for no text, so a null q is converted,
// and the text is looked for in the barcode, article number and name.
get('/wholesale/cartons', { ...view, query: cartonApi.cartonListQuery }, ({ shop, query: { status, q } }) =>
  cartons
    .list(shop, { where: { status }, search: { text: q ?? undefined, in: ['barcode', 'articleNo', 'name'] } })
    .map(cartonView),
);
post('/wholesale/cartons', { ...create, body: cartonApi.cartonRequest, once: true }, ({ shop, body }) =>
  makeCartons(shop, body),
);
// A scan is made for a party, so the party is looked up before the code is.
get('/wholesale/cartons/scan', { ...view, query: cartonApi.cartonScanQuery }, ({ shop, query }) =>
  scanCarton(shop, getParty(shop, query.customerId), query.code),
);
post('/wholesale/cartons/:id/break', edit, ({ shop, params }) => breakCarton(shop, params.id));
get('/wholesale/cut-sizes', { ...view, query: cartonApi.cutSizesQuery }, ({ shop, query }) =>
  cutSizes(shop, query.all),
);
// The whole checked query serves as the filter, so a field added to lotListQuery must also be a
// field of the stored lots.
get('/wholesale/lots', { ...view, query: cartonApi.lotListQuery }, ({ shop, query }) =>
  lots.list(shop, { where: query }),
);
post('/wholesale/lots', { ...create, body: cartonApi.lotRequest }, ({ shop, body }) => makeLot(shop, body));
del('/wholesale/lots/:id', edit, ({ shop, params }) => removeLot(shop, params.id));

post('/wholesale/receipts', { ...create, body: moneyApi.receiptRequest, once: true }, ({ shop, body }) =>
  postReceipt(shop, body),
);
get('/wholesale/receipts', { ...view, query: moneyApi.receiptListQuery }, ({ shop, query }) =>
  listReceipts(shop, query.customerId),
);
get('/wholesale/cheques', { ...viewWithTotals, query: moneyApi.chequeListQuery }, ({ shop, query }) =>
  listCheques(shop, query),
);
post('/wholesale/cheques', { ...create, body: moneyApi.chequeRequest, once: true }, ({ shop, body }) =>
  addCheque(shop, body),
);
// Each step of a cheque has its own route with the edit right. Deposit and clearing need just a
// date, whereas a bounce passes on its whole body.
post('/wholesale/cheques/:id/deposit', { ...edit, body: moneyApi.chequeStepRequest }, ({ shop, params, body }) =>
  depositCheque(shop, params.id, body.date),
);
post('/wholesale/cheques/:id/clear', { ...edit, body: moneyApi.chequeStepRequest }, ({ shop, params, body }) =>
  clearCheque(shop, params.id, body.date),
);
post('/wholesale/cheques/:id/bounce', { ...edit, body: moneyApi.bounceRequest }, ({ shop, params, body }) =>
  bounceCheque(shop, params.id, body),
);
// Called cancel in the path, it runs removeCheque with the reason given.
post('/wholesale/cheques/:id/cancel', { ...edit, body: reasonRequest }, ({ shop, params, body }) =>
  removeCheque(shop, params.id, body.reason),
);

// The pending orders report uses the same findOrders and orderRow, so a change to either shows in
// both places.
get('/wholesale/orders', { ...view, query: documentApi.orderListQuery }, ({ shop, query }) =>
  findOrders(shop, query).map((order) => orderRow(shop, order)),
);
post('/wholesale/orders', { ...create, body: documentApi.orderRequest, once: true }, ({ shop, body }) =>
  postOrder(shop, body),
);
get('/wholesale/orders/:id', view, ({ shop, params }) => orderView(shop, params.id));
get('/wholesale/orders/:id/pick-list', view, ({ shop, params }) => pickList(shop, params.id));
// Dispatch makes new papers and asks for the create right, while cancelling an order asks for
// edit. Someone with only one of the two can do only that step.
post(
  '/wholesale/orders/:id/dispatch',
  { ...create, body: documentApi.dispatchRequest, once: true },
  ({ shop, params, body }) => dispatchOrder(shop, params.id, body),
);
post('/wholesale/orders/:id/cancel', { ...edit, body: reasonRequest }, ({ shop, params, body }) =>
  cancelOrder(shop, params.id, body.reason),
);

get('/wholesale/challans', { ...view, query: documentApi.challanListQuery }, ({ shop, query }) =>
  findChallans(shop, query).map((challan) => challanRow(shop, challan)),
);
post('/wholesale/challans', { ...create, body: documentApi.challanRequest, once: true }, ({ shop, body }) =>
  postChallan(shop, body),
);
// Stands ahead of the route with :id. Where routes are tried in order, "outside" would otherwise
// be read as the id of a challan.
get('/wholesale/challans/outside', { ...view, query: documentApi.outsideQuery }, ({ shop, query }) =>
  outsideGoods(shop, query.kind),
);
get('/wholesale/challans/:id', view, ({ shop, params }) => challanView(shop, params.id));
// Converting and taking back both carry a body that says what is meant, and both ask for the
// create right, unlike cancelling the challan.
post(
  '/wholesale/challans/:id/convert',
  { ...create, body: documentApi.pickRequest, once: true },
  ({ shop, params, body }) => billChallan(shop, params.id, body),
);
post(
  '/wholesale/challans/:id/return',
  { ...create, body: documentApi.takeBackRequest, once: true },
  ({ shop, params, body }) => takeBack(shop, params.id, body),
);
post('/wholesale/challans/:id/cancel', { ...edit, body: reasonRequest }, ({ shop, params, body }) =>
  cancelChallan(shop, params.id, body.reason),
);

get('/wholesale/agents', view, ({ shop }) => listAgents(shop));
post('/wholesale/agents', { ...create, body: moneyApi.saveAgentRequest, once: 'contents' }, ({ shop, body }) =>
  saveAgent(shop, body),
);
// As with parties, the id as last argument is what tells a change from a new agent.
put('/wholesale/agents/:id', { ...edit, body: moneyApi.saveAgentRequest }, ({ shop, params, body }) =>
  saveAgent(shop, body, params.id),
);
get('/wholesale/agents/:id/statement', viewPeriod, ({ shop, params, query }) => agentStatement(shop, params.id, query));
post(
  '/wholesale/agents/:id/payouts',
  { ...create, body: moneyApi.payoutRequest, once: true },
  ({ shop, params, body }) => payAgent(shop, params.id, body),
);

// Reports run under the view options, so profit stays on the list of fields to hide. Those with a
// period take it from the query.
get('/wholesale/reports/party-sales', viewPeriod, ({ shop, query }) => reports.partySales(shop, query));
// Takes no period, because dues are reported as they stand now.
get('/wholesale/reports/outstanding', view, ({ shop }) => reports.outstandingReport(shop));
get('/wholesale/reports/agent-sales', viewPeriod, ({ shop, query }) => reports.agentSales(shop, query));
get('/wholesale/reports/dispatch-register', viewPeriod, ({ shop, query }) => reports.dispatchRegister(shop, query));
get('/wholesale/reports/pending-orders', view, ({ shop }) => reports.pendingOrders(shop));
// The same list as the challans' outside route gives, with the kind fixed to APPROVAL.
get('/wholesale/reports/on-approval', view, ({ shop }) => outsideGoods(shop, 'APPROVAL'));
get('/wholesale/reports/top-articles', viewPeriod, ({ shop, query }) => reports.topArticles(shop, query));
get('/wholesale/reports/set-loose-mix', viewPeriod, ({ shop, query }) => reports.setLooseMix(shop, query));

// Runs once on import and adds parties to the common search, under the same right and business
// line as the pages here.
searchSource({
  type: 'PARTY',
  right: view.right,
  line: 'wholesale',
  // Empty parts are dropped before joining, so a party without a city shows its phone alone, with
  // no stray separator. The match is sought in the name, mobile and GSTIN, while the subtitle
  // shows phone and city.
  find: (shop, text, limit) =>
    findParties(shop, text, limit).map(({ id, name, phone, mobile, city, gstin }) => ({
      id,
      title: name,
      subtitle: [phone, city].filter(Boolean).join(' · '),
      match: matchOf(text, name, mobile, gstin),
    })),
});
