/*
 * Checks the requests that start and end push messages to a device and page through notifications,
 * and types the answers.
 */
import { z } from 'zod';
import { PUSH_TOPICS } from '../push.ts';
import { optionalText, orNull, queryCount, requiredText } from './fields.ts';

export const pushSubscribeRequest = z.object({
  endpoint: z.url().max(2000),
  keys: z.object({ p256dh: requiredText(200), auth: requiredText(200) }),
  /** Null is every topic. */
  topics: orNull(z.array(z.enum(PUSH_TOPICS)).max(PUSH_TOPICS.length)),
});
export type OwnerPushSubscription = z.infer<typeof pushSubscribeRequest>;

export const pushUnsubscribeQuery = z.object({ endpoint: optionalText(2000) });

export interface ListedPushSubscription {
  endpoint: string;
  topics?: string[] | null;
}

export interface PushServerKey {
  /** The uncompressed P-256 point, in base64url. */
  publicKey: string;
  topics?: string[] | null;
}

/**
 * By default Zod's `datetime` takes a UTC time that ends in Z, such as 2024-01-31T10:00:00Z, and
 * refuses an offset such as +05:30.
 */
export const notificationListQuery = z.object({ limit: queryCount(30, 100), before: z.iso.datetime().optional() });

export interface OwnerNotification {
  id: string;
  topic: string;
  title: string;
  body: string;
  createdAt: string;
}
