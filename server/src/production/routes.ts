/*
 * Registers the HTTP routes of the production section and its karigar search as soon as the module
 * is loaded. A route states the right it needs, the schema of its query or body and, for many
 * writes, a `once` setting; its handler then hands the shop and the parsed input to a function of
 * the section. The shared option sets below carry the rights, so changing one of them changes each
 * route built on it. Some handlers also reshape the result, because stored records and shop-wide
 * reports hold more than these answers should.
 */
import { dateRange, reasonRequest } from '@mirvo/domain/api/fields.ts';
import { saveBomRequest } from '@mirvo/domain/api/production/boms.ts';
import {
  closeJobRequest,
  jobIssueRequest,
  jobListQuery,
  jobWorkReceipt,
  newJobRequest,
} from '@mirvo/domain/api/production/jobWork.ts';
import { karigarPayment, karigarWorkEntry, saveKarigarRequest } from '@mirvo/domain/api/production/karigars.ts';
import {
  materialAdjustRequest,
  materialFields,
  materialListQuery,
  materialOpeningRequest,
  materialPurchase,
  newMaterialRequest,
} from '@mirvo/domain/api/production/materials.ts';
import {
  finishOrderRequest,
  newOrderRequest,
  orderListQuery,
  orderMaterialRequest,
  stageProgressRequest,
} from '@mirvo/domain/api/production/orders.ts';
import type { CostReport, RegisterReport, WagesReport } from '@mirvo/domain/api/production/reports.ts';
import type { PermissionAction } from '@mirvo/domain/permissions.ts';
import { WORKER_KINDS } from '@mirvo/domain/production.ts';
import type { Right } from '#core/rights.ts';
import { del, get, post, put } from '#core/route.ts';
import { searchSource } from '#core/searchSources.ts';
import { findSuppliers } from '#suppliers/records.ts';
import { cancelKarigarPayment, karigarStatement, payKarigar } from './accounts.ts';
import { bomEditorRecord, deleteBom, listBoms, saveBom } from './boms.ts';
import { finishOrder } from './finishOrder.ts';
import { holdingsByWorker, jobRows, jobView } from './jobViews.ts';
import { cancelJob, closeJob, createJob, receiveJob, sendMore } from './jobWork.ts';
import { karigarDetail, listKarigars, saveKarigar } from './karigars.ts';
import {
  adjustMaterial,
  createMaterial,
  listMaterials,
  materialView,
  openMaterialStock,
  updateMaterial,
} from './materials.ts';
import { cancelOrder, createOrder, enterProgress, issueToOrder, returnFromOrder, startOrder } from './orders.ts';
import { orderView } from './orderView.ts';
import { cancelMaterialPurchase, listMaterialPurchases, postMaterialPurchase } from './purchases.ts';
import { materials, productionOrders, workEntries } from './records.ts';
import { consumptionReport, costReport, lowMaterials, registerReport, wagesReport } from './reports.ts';
import { workInProgress } from './stages.ts';
import { orderAnswer, orderRow, registerRow, workRow } from './views.ts';
import { cancelWork, postWork } from './work.ts';

/** Every member of an answer that holds a cost, a wage or a balance. */
const MONEY = [
  'avgCost',
  'stockValue',
  'unitCost',
  'value',
  'estimate',
  'labour',
  'overheadPaise',
  'marginWspBp',
  'estCostPerPair',
  'actualCost',
  'rates',
  'ratePaise',
  'amount',
  'balance',
  'charges',
  'deducted',
  'outsideValue',
  'materialValue',
];

/**
 * Caps both the order list and the job work list.
 */
const LIST_LENGTH = 500;

/**
 * Every route here takes its options from this, directly or through the sets below, and so carries
 * the `MONEY` names. A new answer member that holds money must be added to that list, unless its
 * route asks for `seeCost` outright.
 */
const access = (right: Right) => ({ right, line: 'production', hide: { cost: MONEY } }) as const;
/**
 * For answers or requests that are about money as a whole. The wages report, for one, has `wages`,
 * `advances` and `paid`, which `MONEY` does not name, so its route has to demand `seeCost` itself.
 */
const withCost = (action: PermissionAction) => access({ all: [['production', action], 'seeCost'] });
const views = access(['production', 'view']);
const creates = access(['production', 'create']);
const edits = access(['production', 'edit']);
const deletes = access(['production', 'delete']);
/**
 * Cancelling takes the delete right and a reason, though the record is marked or reversed rather
 * than removed, as with a material purchase.
 */
const cancels = { ...deletes, body: reasonRequest };
/**
 * For entries that book something new each time, where carrying out the same request twice would
 * count it double.
 */
const books = { ...creates, once: true };

// Only the text '1' turns the filter on; a missing value or any other one passes false.
get('/production/materials', { ...views, query: materialListQuery }, ({ shop, query }) =>
  listMaterials(shop, query.active === '1'),
);
// The path `/production/materials/:id` would also fit this one, with `value` as the id, so keep
// the fixed path ahead of it. The answer is a single sum of money, which is why it asks for
// `seeCost`.
get('/production/materials/value', withCost('view'), ({ shop }) => ({ stockValue: materials.sum(shop, 'stockValue') }));
get('/production/materials/:id', views, ({ shop, params }) => materialView(shop, params.id));
post('/production/materials', { ...creates, body: newMaterialRequest, once: 'contents' }, ({ shop, body }) =>
  createMaterial(shop, body),
);
put('/production/materials/:id', { ...edits, body: materialFields }, ({ shop, params, body }) =>
  updateMaterial(shop, params.id, body),
);
post('/production/materials/:id/opening', { ...creates, body: materialOpeningRequest }, ({ shop, params, body }) =>
  openMaterialStock(shop, params.id, body),
);
// Uses the edit right, so `once` is written out here instead of coming from `books`.
post(
  '/production/materials/:id/adjust',
  { ...edits, body: materialAdjustRequest, once: true },
  ({ shop, params, body }) => adjustMaterial(shop, params.id, body),
);

get('/production/purchases', withCost('view'), ({ shop }) => listMaterialPurchases(shop));
// `allowDuplicateBill` is left out of what `once` compares. A bill sent again with that flag set
// therefore gives the same value as the first attempt, since the flag is an answer to a question
// and not part of the bill.
post(
  '/production/purchases',
  { ...withCost('create'), body: materialPurchase, once: ({ allowDuplicateBill, ...bill }) => bill },
  ({ shop, body }) => postMaterialPurchase(shop, body),
);
post('/production/purchases/:id/cancel', cancels, ({ shop, params, body }) =>
  cancelMaterialPurchase(shop, params.id, body.reason),
);

get('/production/boms', views, ({ shop }) => listBoms(shop));
get('/production/boms/:articleId', views, ({ shop, params }) => bomEditorRecord(shop, params.articleId));
// Reading a BOM takes the view right alone, while saving one also takes `seeCost`.
put('/production/boms/:articleId', { ...withCost('edit'), body: saveBomRequest }, ({ shop, params, body }) =>
  saveBom(shop, params.articleId, body),
);
del('/production/boms/:articleId', deletes, ({ shop, params }) => deleteBom(shop, params.articleId));

// The status filter and the search text apply together, and the newest 500 matches are returned. A
// null `q` is turned into undefined, which leaves the search without a text.
get('/production/orders', { ...views, query: orderListQuery }, ({ shop, query }) =>
  productionOrders
    .list(shop, {
      where: { status: { in: query.status } },
      search: { text: query.q ?? undefined, in: ['number', 'articleNo', 'articleName'] },
      newestFirst: true,
      limit: LIST_LENGTH,
    })
    .map(orderRow),
);
get('/production/wip', views, ({ shop }) => workInProgress(shop));
get('/production/orders/:id', views, ({ shop, params }) => orderView(shop, params.id));
// The stored order goes through `orderAnswer` before it leaves, here and on finishing, so both
// answers have the same shape.
post('/production/orders', { ...books, body: newOrderRequest }, ({ shop, body }) => ({
  order: orderAnswer(createOrder(shop, body)),
}));
post('/production/orders/:id/start', edits, ({ shop, params }) => startOrder(shop, params.id));
post('/production/orders/:id/progress', { ...books, body: stageProgressRequest }, ({ shop, params, body }) =>
  enterProgress(shop, params.id, body),
);
post('/production/orders/:id/issue', { ...books, body: orderMaterialRequest }, ({ shop, params, body }) =>
  issueToOrder(shop, params.id, body),
);
post('/production/orders/:id/return', { ...books, body: orderMaterialRequest }, ({ shop, params, body }) =>
  returnFromOrder(shop, params.id, body),
);
// Finishing changes an existing order, so it takes the edit right, while progress and material
// entries above count as new bookings and take the create right.
post('/production/orders/:id/finish', { ...edits, body: finishOrderRequest }, ({ shop, params, body }) => ({
  order: orderAnswer(finishOrder(shop, params.id, body)),
}));
post('/production/orders/:id/cancel', cancels, ({ shop, params, body }) => cancelOrder(shop, params.id, body.reason));

get('/production/karigars', views, ({ shop }) => listKarigars(shop));
get('/production/karigars/:id', views, ({ shop, params }) => karigarDetail(shop, params.id));
// One request serves both for adding a karigar and for changing one, so either right opens the
// route. The rights are taken from `creates` and `edits` to stay in step with them.
post(
  '/production/karigars',
  { ...access({ any: [creates.right, edits.right] }), body: saveKarigarRequest, once: 'contents' },
  ({ shop, body }) => ({ karigar: saveKarigar(shop, body) }),
);
get('/production/karigars/:id/statement', { ...withCost('view'), query: dateRange }, ({ shop, params, query }) =>
  karigarStatement(shop, params.id, query),
);
post(
  '/production/karigars/:id/payments',
  { ...withCost('create'), body: karigarPayment, once: true },
  ({ shop, params, body }) => payKarigar(shop, params.id, body),
);
// The id is that of the payment, not of the karigar as in the paths above.
post('/production/karigars/payments/:id/cancel', cancels, ({ shop, params, body }) =>
  cancelKarigarPayment(shop, params.id, body.reason),
);

// The parsed query has just the `from` and `to` that the date filter takes, so it is passed on as
// it is.
get('/production/work', { ...views, query: dateRange }, ({ shop, query }) =>
  workEntries.list(shop, { where: { date: query }, newestFirst: true }).map(workRow),
);
post('/production/work', { ...books, body: karigarWorkEntry }, ({ shop, body }) => postWork(shop, body));
post('/production/work/:id/cancel', cancels, ({ shop, params, body }) => cancelWork(shop, params.id, body.reason));

get('/production/job-work', { ...views, query: jobListQuery }, ({ shop, query }) =>
  jobRows(shop, { status: { in: query.status } }, LIST_LENGTH),
);
// Another fixed path that the `:id` pattern below would fit, with `outside` as the id; it belongs
// ahead of that route.
get('/production/job-work/outside', views, ({ shop }) => holdingsByWorker(shop));
get('/production/job-work/:id', views, ({ shop, params }) => jobView(shop, params.id));
// The new job is read back through `jobView`, so the caller gets the same answer as from opening
// the job by its id.
post('/production/job-work', { ...books, body: newJobRequest }, ({ shop, body }) =>
  jobView(shop, createJob(shop, body).id),
);
post('/production/job-work/:id/issue', { ...books, body: jobIssueRequest }, ({ shop, params, body }) =>
  sendMore(shop, params.id, body),
);
post('/production/job-work/:id/receive', { ...books, body: jobWorkReceipt }, ({ shop, params, body }) =>
  receiveJob(shop, params.id, body),
);
post('/production/job-work/:id/close', { ...edits, body: closeJobRequest }, ({ shop, params, body }) =>
  closeJob(shop, params.id, body),
);
post('/production/job-work/:id/cancel', cancels, ({ shop, params, body }) => cancelJob(shop, params.id, body.reason));

// The report returns whole stored orders, and `registerRow` cuts them down for this answer. The
// view right is enough, because the one cost in the totals is `actualCost`, which `MONEY` names.
get('/production/reports/register', { ...views, query: dateRange }, ({ shop, query }): RegisterReport => {
  const { rows, totals } = registerReport(shop, query);
  return { rows: rows.map(registerRow), totals };
});
get('/production/reports/consumption', { ...views, query: dateRange }, ({ shop, query }) =>
  consumptionReport(shop, query),
);
// The rows carry `karigarId` for the reports of the whole shop. Taking it out by name leaves the
// rest of the row as it was, and the totals pass through unchanged.
get('/production/reports/wages', { ...withCost('view'), query: dateRange }, ({ shop, query }): WagesReport => {
  const { rows, totals } = wagesReport(shop, query);
  return { rows: rows.map(({ karigarId: _karigarId, ...row }) => row), totals };
});
// Drops `articleId` in the same way. The per-pair costs have names that `MONEY` mostly lacks, so
// the route asks for `seeCost` as a whole.
get('/production/reports/cost-per-pair', { ...withCost('view'), query: dateRange }, ({ shop, query }): CostReport => {
  const { rows, totals } = costReport(shop, query);
  return { rows: rows.map(({ articleId: _articleId, ...row }) => row), totals };
});
// Gives the same answer as `/production/wip`, under the path of the reports.
get('/production/reports/wip', views, ({ shop }) => workInProgress(shop));
get('/production/reports/low-materials', views, ({ shop }) => lowMaterials(shop));

searchSource({
  type: 'KARIGAR',
  right: ['production', 'view'],
  line: 'production',
  // Karigars are kept among the suppliers, so the search is narrowed to the worker kinds; without
  // that, ordinary suppliers would turn up with a karigar's path. The path is built from the hit's
  // id.
  find: (shop, text, limit) =>
    findSuppliers(shop, text, limit, WORKER_KINDS).map((hit) => ({ ...hit, path: `/production/karigars/${hit.id}` })),
});
