/*
 * Stores a shop's public key under the shop's id, and the subscribed endpoints by staff member.
 */
import type { ListedPushSubscription } from '@mirvo/domain/api/push.ts';
import { collection } from '#core/collection.ts';

export const serverKeys = collection<{ id: string; publicKey: string }>('pushKeys');
export const subscriptions = collection<ListedPushSubscription & { id: string; staffId: string }>('pushSubscriptions');
