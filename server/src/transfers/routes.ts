import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import { stockAlertsQuery } from '@mirvo/domain/api/stock.ts';
import {
  type InTransitPair,
  receiveTransferRequest,
  transferListQuery,
  transferRequest,
} from '@mirvo/domain/api/transfers.ts';
import { get, post } from '#core/route.ts';
import { suggestTransfers } from './suggestions.ts';
import {
  cancelTransfer,
  listTransfers,
  pairsInTransit,
  receiveTransfer,
  sendTransfer,
  transferDetail,
} from './transfers.ts';

const hide = { cost: ['value'] };
const views = { right: ['transfers', 'view'], hide } as const;
const edits = { right: ['transfers', 'edit'], hide } as const;

get('/transfers', { ...views, query: transferListQuery }, ({ shop, query }) => ({
  rows: listTransfers(shop, query.status, query.limit),
}));
get('/transfers/in-transit', views, ({ shop }): InTransitPair[] =>
  pairsInTransit(shop).map(({ toLocationId, ...pair }) => pair),
);
get('/transfers/suggestions', { ...views, query: stockAlertsQuery }, ({ shop, query }) =>
  suggestTransfers(shop, query),
);
get('/transfers/:id', views, ({ shop, params }) => transferDetail(shop, params.id));

post('/transfers', { right: ['transfers', 'create'], hide, body: transferRequest, once: true }, ({ shop, body }) =>
  sendTransfer(shop, body),
);
post('/transfers/:id/receive', { ...edits, body: receiveTransferRequest }, ({ shop, params, body }) =>
  receiveTransfer(shop, params.id, body),
);
post('/transfers/:id/cancel', { ...edits, body: reasonRequest }, ({ shop, params, body }) =>
  cancelTransfer(shop, params.id, body.reason),
);
