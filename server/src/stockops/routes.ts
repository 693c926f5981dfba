import {
  applyCurveRequest,
  articleFilter,
  bisMissingQuery,
  bulkEditRequest,
  clearanceRequest,
  learnCurveRequest,
  modelStockRequest,
  reorderQuery,
  reorderRequest,
  restoreRequest,
  saveCurveRequest,
  saveSeasonRequest,
} from '@mirvo/domain/api/stockops.ts';
import { bookOnce } from '#core/once.ts';
import { viewOfAny } from '#core/rights.ts';
import { del, get, post, put } from '#core/route.ts';
import { seasonSources } from '#masters/records.ts';
import { bisMissing, bulkEdit } from './bulkEdit.ts';
import { deadStock, moveToClearance, restoreFromClearance, seasonLeftovers } from './deadStock.ts';
import { applyCurve, deleteCurve, learnCurve, saveCurve, setModelStock, sizeCurves } from './modelStock.ts';
import { orderSuggested, suggestReorder } from './reorder.ts';
import { deleteSeason, saveSeason, seasons } from './seasons.ts';

const views = { right: ['stock', 'view'], hide: { cost: ['valueAtCost'] } } as const;
const edits = { right: ['stock', 'edit'] } as const;
const deletes = { right: ['stock', 'delete'] } as const;

put('/stockops/model-stock/:id', { ...edits, body: modelStockRequest }, ({ shop, params, body }) =>
  setModelStock(shop, params.id, body.modelStock),
);
post('/stockops/model-stock/apply-curve', { ...edits, body: applyCurveRequest }, ({ shop, body }) =>
  applyCurve(shop, body),
);
get('/stockops/size-curves', views, ({ shop }) => sizeCurves.list(shop, { orderBy: 'name' }));
post('/stockops/size-curves', { ...edits, body: saveCurveRequest, once: 'contents' }, ({ shop, body }) =>
  saveCurve(shop, body),
);
post('/stockops/size-curves/learn', { ...edits, body: learnCurveRequest }, ({ shop, body }) => learnCurve(shop, body));
del('/stockops/size-curves/:id', deletes, ({ shop, params }) => deleteCurve(shop, params.id));

get(
  '/stockops/reorder',
  { right: viewOfAny('stock', 'purchases'), query: reorderQuery, hide: { cost: ['rate', 'value'] } },
  ({ shop, query }) => suggestReorder(shop, query),
);
post(
  '/stockops/reorder/orders',
  { right: ['purchases', 'create'], body: reorderRequest, once: true },
  ({ shop, body }) => orderSuggested(shop, body),
);

get('/stockops/seasons', views, ({ shop }) => seasons.list(shop, { orderBy: 'startDate' }));
post('/stockops/seasons', { ...edits, body: saveSeasonRequest, once: 'contents' }, ({ shop, body }) =>
  saveSeason(shop, body),
);
del('/stockops/seasons/:id', deletes, ({ shop, params }) => deleteSeason(shop, params.id));
get('/stockops/seasons/leftover', views, ({ shop }) => ({ seasons: seasonLeftovers(shop) }));
seasonSources.push((shop) => seasons.distinct(shop, 'name', { where: { active: true } }));

get('/stockops/dead-stock', { ...views, query: articleFilter }, ({ shop, query }) => deadStock(shop, query));
post('/stockops/clearance', { ...edits, body: clearanceRequest }, ({ shop, body }) => moveToClearance(shop, body));
post('/stockops/clearance/restore', { ...edits, body: restoreRequest }, ({ shop, body }) =>
  restoreFromClearance(shop, body.articleIds),
);

// Only an apply is booked once; a preview must always be worked out afresh.
post('/stockops/bulk-edit', { ...edits, body: bulkEditRequest, once: false }, ({ shop, body }) =>
  body.id && !body.preview ? bookOnce(shop, body.id, body, () => bulkEdit(shop, body)) : bulkEdit(shop, body),
);
get('/stockops/bis-missing', { ...views, query: bisMissingQuery }, ({ shop, query }) => bisMissing(shop, query));
