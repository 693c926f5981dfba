/*
 * Ties the stock operations to their HTTP routes and to the stock journal, as an effect of being
 * loaded. Each route names the right it needs and the shape of its input, then hands the shop and
 * the parsed input to one function. The listeners at the end run when pairs arrive or leave,
 * whichever operation moved them.
 */
import { stockAdjustment } from '@mirvo/domain/api/articles.ts';
import {
  articleMovesQuery,
  displayRequest,
  rebucketRequest,
  stockAlertsQuery,
  stockSearchQuery,
  writeOffRequest,
} from '@mirvo/domain/api/stock.ts';
import type { PermissionAction } from '@mirvo/domain/permissions.ts';
import { joinStock, leaveStock } from '#articles/costs.ts';
import { setStock } from '#articles/setStock.ts';
import { bringSizeBack } from '#articles/variantEdits.ts';
import type { Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import { arrivalListeners, departureListeners } from '#core/stockJournal.ts';
import { ageingStock, brokenRuns, lowStockRuns } from './alerts.ts';
import { rebucket, setDisplayPairs, writeOff } from './buckets.ts';
import { findPairs } from './findPairs.ts';
import { articleMoves } from './history.ts';
import { dropStaleMarks } from './marks.ts';

/**
 * Changing the stock takes two rights at once: the action on stock and the separate adjustStock.
 */
const adjusts = (action: PermissionAction): Right => ({ all: [['stock', action], 'adjustStock'] });

post('/stock/set', { right: adjusts('create'), body: stockAdjustment }, ({ shop, body }) => setStock(shop, body));

// A request sent again with the same id must not move the pairs twice. Setting the stock names a
// final quantity instead of a difference, and goes without this.
post('/stock/rebucket', { right: adjusts('edit'), body: rebucketRequest, once: true }, ({ shop, body }) =>
  rebucket(shop, body),
);

post('/stock/write-off', { right: adjusts('delete'), body: writeOffRequest, once: true }, ({ shop, body }) =>
  writeOff(shop, body),
);

// Nothing moves in the journal here, so adjustStock is not asked for.
post('/stock/display', { right: ['stock', 'edit'], body: displayRequest }, ({ shop, body }) =>
  setDisplayPairs(shop, body),
);

get('/articles/:id/moves', { right: ['stock', 'view'], query: articleMovesQuery }, ({ shop, params, query }) =>
  articleMoves(shop, params.id, query.from),
);

get('/stock/search', { right: ['stock', 'view'], query: stockSearchQuery }, ({ shop, query }) =>
  findPairs(shop, query),
);

const alert = { right: ['stock', 'view'], query: stockAlertsQuery } as const;

get('/stock/broken-runs', alert, ({ shop, query }) => brokenRuns(shop, query));
get('/stock/low', alert, ({ shop, query }) => lowStockRuns(shop, query));
get('/stock/ageing', { ...alert, hide: { cost: ['valueAtCost'] } }, ({ shop, query }) => ageingStock(shop, query));

// dropStaleMarks compares its counts with the pairs still there, so it has to run before the
// arriving ones are booked.
arrivalListeners.push(dropStaleMarks, bringSizeBack, joinStock);
departureListeners.push(leaveStock);
