import { messageSendRequest } from '@mirvo/domain/api/messages.ts';
import type { Right } from '#core/rights.ts';
import { post } from '#core/route.ts';
import { messageLog, sendMessage } from './sendMessage.ts';

/** Whoever deals with customers may write to them. */
const WRITES_TO_CUSTOMERS: Right = {
  any: (['billing', 'estimates', 'returns', 'wholesale', 'customers', 'udhaar', 'claims', 'repair'] as const).map(
    (module) => [module, 'view'],
  ),
};

post('/messaging/send', { right: WRITES_TO_CUSTOMERS, body: messageSendRequest }, ({ shop, body }) =>
  sendMessage(shop, body),
);

post('/messaging/logs/:id/shared', { right: WRITES_TO_CUSTOMERS }, ({ shop, params }) => {
  if (messageLog.get(shop, params.id).status === 'SHARE_LINK') messageLog.update(shop, params.id, { status: 'SHARED' });
});
