import type { OwnerNotification } from '@mirvo/domain/api/push.ts';
import type { PushTopic } from '@mirvo/domain/push.ts';
import { collection } from '#core/collection.ts';
import type { Scope } from '#core/database.ts';
import { ShopContext } from '#core/shopContext.ts';

export const notifications = collection<OwnerNotification>('notifications', { indexes: ['createdAt'] });

/** A `ShopContext`, or as much of one as is known while signing in. */
type Notifier = Scope & Pick<ShopContext, 'now' | 'emit'>;

/**
 * Adds an alert to the owner's history. The screen names its topic, so `title` and `body` need only the facts. A late bill
 * is booked already and waits for nobody, so it is none of the topics that lead on to a page.
 */
export function notifyOwner(
  shop: Notifier,
  topic: PushTopic | 'LATE_BILL',
  text: Pick<OwnerNotification, 'title' | 'body'>,
): void {
  // The history is paged by time, so two alerts must never share an instant.
  let instant = Date.parse(shop.now);
  while (notifications.first(shop, { where: { createdAt: new Date(instant).toISOString() } })) instant++;
  notifications.add(shop, { topic, ...text, createdAt: new Date(instant).toISOString() });
  shop.emit('owner.notify');
}
