/*
 * Lets the owner, and staff who may approve, subscribe phones and read the alert history.
 * Subscriptions belong to the staff member who is signed in, while the history is one list for the
 * whole shop. No route here sends anything to a phone.
 */
import { createECDH } from 'node:crypto';
import {
  notificationListQuery,
  pushSubscribeRequest,
  pushUnsubscribeQuery,
  type ListedPushSubscription,
  type PushServerKey,
} from '@mirvo/domain/api/push.ts';
import { PUSH_TOPICS } from '@mirvo/domain/push.ts';
import { refusal } from '#core/refusal.ts';
import type { Right } from '#core/rights.ts';
import { del, get, post } from '#core/route.ts';
import { notifications } from './notify.ts';
import { serverKeys, subscriptions } from './records.ts';

const GETS_ALERTS: Right = { any: ['owner', ['approvals', 'approve']] };

/** A shop has no setting here that says when a sale is big. */
const OFFERED_TOPICS = PUSH_TOPICS.filter((topic) => topic !== 'BIG_SALE');

// This server reaches no push service, so it keeps neither the private key nor a subscription's secrets.
get('/push/public-key', { right: GETS_ALERTS }, ({ shop }): PushServerKey => {
  // Made on the first request and then found by the shop's id, so later requests get the same key.
  const { publicKey } =
    serverKeys.find(shop, shop.id) ??
    serverKeys.insert(shop, { id: shop.id, publicKey: createECDH('prime256v1').generateKeys('base64url') });
  return { publicKey, topics: OFFERED_TOPICS };
});

post('/push/subscribe', { right: GETS_ALERTS, body: pushSubscribeRequest }, ({ shop, body: { endpoint, topics } }) => {
  // The endpoint is the id, so a phone has one record, held by whoever subscribed it last.
  subscriptions.put(shop, { id: endpoint, endpoint, topics, staffId: shop.staff.id });
});

del('/push/subscribe', { right: GETS_ALERTS, query: pushUnsubscribeQuery }, ({ shop, query: { endpoint } }) => {
  if (!endpoint) throw refusal('ENDPOINT_REQUIRED');
  // The staff id keeps one person from dropping another's phone.
  subscriptions.removeWhere(shop, { endpoint, staffId: shop.staff.id });
});

get('/push/subscriptions', { right: GETS_ALERTS }, ({ shop }): ListedPushSubscription[] =>
  subscriptions.list(shop, { where: { staffId: shop.staff.id } }).map(({ endpoint, topics }) => ({ endpoint, topics })),
);

post('/push/test', { right: GETS_ALERTS }, () => ({ sent: 0 }));

// `before` is the `createdAt` of the last alert already shown, which is itself left out.
get('/push/notifications', { right: GETS_ALERTS, query: notificationListQuery }, ({ shop, query: { before, limit } }) =>
  notifications.list(shop, { where: { createdAt: { below: before } }, orderBy: '-createdAt', limit }),
);
