/*
 * Registers the HTTP routes for purchases, purchase returns, purchase orders, supplier schemes and
 * consignment stock, and makes purchases findable in search. It all happens as the module loads,
 * so it must be imported for its side effects. Handlers hold almost no logic: they pass the shop,
 * the path id and the body or query on to the neighbouring modules and answer with what those
 * return. Purchases, returns and orders take their right from `allowed`, which also names the cost
 * members to hide, while schemes and consignment ask for a `supplierMoney` right. Setting prices
 * after a purchase has a combined right of its own.
 */
import { returnConsignmentRequest, settleConsignmentRequest, settlementQuery } from '@mirvo/domain/api/consignment.ts';
import { debitNotePreviewRequest, saveDebitNoteRequest } from '@mirvo/domain/api/debitNotes.ts';
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import { expectedDateRequest, purchaseOrderListQuery, purchaseOrderRequest } from '@mirvo/domain/api/purchaseOrders.ts';
import {
  documentListQuery,
  purchaseListQuery,
  purchasePreviewRequest,
  purchasePricesRequest,
  savePurchaseRequest,
} from '@mirvo/domain/api/purchases.ts';
import { oneSupplierQuery } from '@mirvo/domain/api/suppliers.ts';
import { saveSchemeRequest, schemeCredit, schemeListQuery } from '@mirvo/domain/api/supplierSchemes.ts';
import type { PermissionAction } from '@mirvo/domain/permissions.ts';
import type { Right } from '#core/rights.ts';
import { del, get, post, put } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { supplierMoney } from '#suppliers/rights.ts';
import { consignmentReport, previewSettlement, returnConsignment, settleConsignment } from './consignment.ts';
import { debitNoteRow, debitNoteView, postDebitNote, previewDebitNote } from './debitNotes.ts';
import {
  cancelPurchaseOrder,
  createPurchaseOrder,
  listOrders,
  orderView,
  receiveDraft,
  setExpectedDate,
} from './orders.ts';
import { cancelPurchase, postPurchase } from './postPurchase.ts';
import { previewPurchase } from './priceBill.ts';
import { applyPurchasePrices } from './prices.ts';
import { listPurchases, purchaseLabels, purchaseView } from './purchaseViews.ts';
import { debitNotes, purchases } from './records.ts';
import { bookSchemeCredit, deleteScheme, listSchemes, saveScheme, setSchemeStatus } from './schemes.ts';

/** Every member of a purchasing document from which a cost could be worked out. Totals and balances are sent as null. */
const MONEY =
  'rate sizeRates amount gross discount taxable cgst sgst igst gst slabs freight otherCharges chargesGst roundOff returnedAmount payments ledger inputGst gstReversal pricing'.split(
    ' ',
  );

/**
 * Made to be spread into a route's options, so that right and hidden members stay together:
 * `allowed('view')` gives the right `['purchases', 'view']` plus the `MONEY` list. Hiding goes by
 * member name, so a new cost member in one of these answers has to be added to `MONEY` too.
 */
const allowed = (action: PermissionAction) => ({ right: ['purchases', action], hide: { cost: MONEY } }) as const;

get('/purchases', { ...allowed('view'), query: purchaseListQuery }, ({ shop, query }) => listPurchases(shop, query));
// A POST although it only previews, because the draft bill travels in the body. It asks for the
// same right as saving.
post('/purchases/preview', { ...allowed('create'), body: purchasePreviewRequest }, ({ shop, body }) =>
  previewPurchase(shop, body),
);
// "Save anyway" whose answer was lost may come again as a plain save.
post(
  '/purchases',
  { ...allowed('create'), body: savePurchaseRequest, once: ({ allowDuplicateBill, ...bill }) => bill },
  ({ shop, body }) => postPurchase(shop, body),
);
get('/purchases/:id', allowed('view'), ({ shop, params }) => purchaseView(shop, params.id));
get('/purchases/:id/labels', allowed('view'), ({ shop, params }) => ({ labels: purchaseLabels(shop, params.id) }));
post('/purchases/:id/cancel', { ...allowed('edit'), body: reasonRequest }, ({ shop, params, body }) =>
  cancelPurchase(shop, params.id, body.reason),
);

/**
 * Both parts are needed: editing stock, and either creating or editing supplier money. Somebody
 * with the stock right alone does not pass.
 */
const setsPrices: Right = { all: [['stock', 'edit'], { any: [supplierMoney('create'), supplierMoney('edit')] }] };
post('/purchases/:id/prices', { right: setsPrices, body: purchasePricesRequest }, ({ shop, params, body }) => {
  // The purchase is read again afterwards, so the answer shows it as it stands once the prices are
  // applied.
  applyPurchasePrices(shop, purchases.get(shop, params.id), body.prices);
  return purchaseView(shop, params.id);
});

// Purchase returns are stored as debit notes, hence the other name in the code.
get(
  '/purchase-returns',
  { ...allowed('view'), query: documentListQuery },
  ({ shop, query: { supplierId, limit } }) => ({
    rows: debitNotes
      .list(shop, { where: { supplierId }, orderBy: '-date', newestFirst: true, limit })
      .map((note) => debitNoteRow(shop, note)),
  }),
);
post('/purchase-returns/preview', { ...allowed('create'), body: debitNotePreviewRequest }, ({ shop, body }) =>
  previewDebitNote(shop, body),
);
post('/purchase-returns', { ...allowed('create'), body: saveDebitNoteRequest, once: true }, ({ shop, body }) =>
  postDebitNote(shop, body),
);
get('/purchase-returns/:id', allowed('view'), ({ shop, params }) => debitNoteView(shop, params.id));

get('/purchase-orders', { ...allowed('view'), query: purchaseOrderListQuery }, ({ shop, query }) =>
  listOrders(shop, query),
);
post('/purchase-orders', { ...allowed('create'), body: purchaseOrderRequest, once: true }, ({ shop, body }) =>
  createPurchaseOrder(shop, body),
);
get('/purchase-orders/:id', allowed('view'), ({ shop, params }) => orderView(shop, params.id));
// Only reads, yet asks for the create right: the draft is of use to somebody who can go on to save
// the purchase.
get('/purchase-orders/:id/receive-draft', allowed('create'), ({ shop, params }) => receiveDraft(shop, params.id));
// The expected date is all that can be changed here; the body carries no other part of the order.
put('/purchase-orders/:id', { ...allowed('edit'), body: expectedDateRequest }, ({ shop, params, body }) =>
  setExpectedDate(shop, params.id, body.expectedDate),
);
post('/purchase-orders/:id/cancel', { ...allowed('edit'), body: reasonRequest }, ({ shop, params, body }) =>
  cancelPurchaseOrder(shop, params.id, body.reason),
);

get('/supplier-schemes', { right: supplierMoney('view'), query: schemeListQuery }, ({ shop, query }) =>
  listSchemes(shop, query),
);
// Also edits: a body with an `id` changes that scheme, one without makes a new one. There is no
// separate PUT.
post(
  '/supplier-schemes',
  { right: supplierMoney('create'), body: saveSchemeRequest, once: 'contents' },
  ({ shop, body }) => saveScheme(shop, body),
);
post(
  '/supplier-schemes/:id/credits',
  { right: supplierMoney('create'), body: schemeCredit, once: true },
  ({ shop, params, body }) => bookSchemeCredit(shop, params.id, body),
);
post('/supplier-schemes/:id/close', { right: supplierMoney('edit') }, ({ shop, params }) =>
  setSchemeStatus(shop, params.id, 'CLOSED'),
);
// Reopening is the way back for a closed scheme, which can neither be edited nor take a credit.
post('/supplier-schemes/:id/reopen', { right: supplierMoney('edit') }, ({ shop, params }) =>
  setSchemeStatus(shop, params.id, 'ACTIVE'),
);
// Refused once a credit has been booked on the scheme; closing it remains possible then.
del('/supplier-schemes/:id', { right: supplierMoney('delete') }, ({ shop, params }) => deleteScheme(shop, params.id));

get('/consignment/report', { right: supplierMoney('view'), query: oneSupplierQuery }, ({ shop, query }) =>
  consignmentReport(shop, query.supplierId),
);
get('/consignment/settlement', { right: supplierMoney('view'), query: settlementQuery }, ({ shop, query }) =>
  previewSettlement(shop, query.supplierId),
);
post(
  '/consignment/settlements',
  { right: supplierMoney('create'), body: settleConsignmentRequest, once: true },
  ({ shop, body }) => settleConsignment(shop, body),
);
post(
  '/consignment/returns',
  { right: supplierMoney('create'), body: returnConsignmentRequest, once: true },
  ({ shop, body }) => returnConsignment(shop, body),
);

searchSource({
  type: 'PURCHASE',
  right: ['purchases', 'view'],
  // The text is looked up in the purchase number and the bill number, not in the supplier's name.
  // `matchOf` gets the same two members, so change both places together. `filter(Boolean)` drops a
  // missing bill number, which leaves the supplier's name alone in the subtitle without a trailing
  // dot.
  find: (shop, text, limit) =>
    purchases
      .list(shop, { search: { text, in: ['number', 'billNo'] }, newestFirst: true, limit })
      .map(({ id, number, billNo, supplierName, status }) => ({
        id,
        title: number,
        subtitle: [supplierName, billNo].filter(Boolean).join(' · '),
        status,
        match: matchOf(text, number, billNo),
      })),
});
