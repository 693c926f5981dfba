import type { AdjustPointsRequest, LoyaltyAccount, LoyaltyEntry } from '@mirvo/domain/api/offers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { audit } from '#core/audit.ts';
import { standing, type JournalSource } from '#core/journal.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { loyaltyEntries } from './records.ts';

type PointsSource = Partial<Pick<JournalSource, 'refId' | 'refNo' | 'date' | 'note'>>;

/** An entry of 0 points is left out. */
export function postPoints(
  shop: ShopContext,
  source: PointsSource,
  customerId: string,
  type: LoyaltyEntry['type'],
  points: number,
): void {
  if (points === 0) return;
  const { refId = null, refNo = null, date = shop.today, note = null } = source;
  loyaltyEntries.add(shop, { customerId, type, points, date, refId, refNo, note, reversalOf: null });
}

/** Undoes all that the source's document earned and used, for whichever customers. */
export function reversePoints(shop: ShopContext, { refId }: JournalSource): void {
  for (const entry of standing(loyaltyEntries.list(shop, { where: { refId } }))) {
    loyaltyEntries.add(shop, {
      ...entry,
      type: 'REVERSAL',
      points: -entry.points,
      date: shop.today,
      reversalOf: entry.id,
    });
  }
}

/** Writes off the points whose time has run out, the oldest being used first, and says when the next will. */
function lapsePoints(shop: ShopContext, customerId: string): string | null {
  const { expiryDays } = shop.settings.loyalty;
  if (expiryDays === 0) return null;
  const entries = standing(loyaltyEntries.list(shop, { where: { customerId }, orderBy: 'date' }));
  let gone = sumOf(entries, ({ points }) => Math.max(0, -points));
  for (const lot of entries.filter(({ points }) => points > 0)) {
    const left = Math.max(0, lot.points - gone);
    gone -= lot.points - left;
    if (left === 0) continue;
    const lapsesOn = addDays(lot.date, expiryDays);
    if (lapsesOn > shop.today) return lapsesOn;
    // Under the bill that earned them, so that cancelling it does not take the same points twice.
    postPoints(shop, { date: lapsesOn, refId: lot.refId ?? undefined }, customerId, 'EXPIRE', -left);
  }
  return null;
}

/** How many of the points that the customer earned by this bill have lapsed. */
export const lapsedPoints = (shop: ShopContext, refId: string, customerId: string): number =>
  -loyaltyEntries.sum(shop, 'points', { where: { refId, customerId, type: 'EXPIRE' } });

export function pointsBalance(shop: ShopContext, customerId: string): number {
  lapsePoints(shop, customerId);
  return loyaltyEntries.sum(shop, 'points', { where: { customerId } });
}

export function loyaltyAccount(shop: ShopContext, customerId: string): LoyaltyAccount {
  customers.get(shop, customerId);
  const nextExpiryOn = lapsePoints(shop, customerId);
  const entries = loyaltyEntries.list(shop, { where: { customerId }, orderBy: '-date', newestFirst: true });
  const balance = sumOf(entries, ({ points }) => points);
  return {
    balance,
    value: balance * shop.settings.loyalty.redeemPaisePerPoint,
    nextExpiryOn,
    entries: entries.map(({ customerId: _, refId, reversalOf, ...entry }) => entry),
  };
}

/** Pays `amount` with points, and answers how many it took. */
export function redeemPoints(shop: ShopContext, source: JournalSource, customerId: string, amount: number): number {
  const { enabled, redeemPaisePerPoint, minRedeemPoints } = shop.settings.loyalty;
  if (!enabled) throw refusal('LOYALTY_OFF');
  const points = amount / redeemPaisePerPoint;
  if (!Number.isInteger(points)) throw refusal('LOYALTY_AMOUNT_INVALID');
  const balance = pointsBalance(shop, customerId);
  if (points > balance) throw refusal('LOYALTY_BALANCE_LOW', { balance });
  if (balance < minRedeemPoints) throw refusal('LOYALTY_MIN_POINTS', { minRedeemPoints });
  postPoints(shop, source, customerId, 'REDEEM', -points);
  return points;
}

export function adjustPoints(
  shop: ShopContext,
  customerId: string,
  { points, note }: AdjustPointsRequest,
): LoyaltyAccount {
  if (points === 0) throw refusal('LOYALTY_POINTS_INVALID');
  const { balance } = loyaltyAccount(shop, customerId);
  if (points < 0 && balance + points < 0) throw refusal('LOYALTY_BALANCE_LOW', { balance });
  postPoints(shop, { note }, customerId, 'ADJUST', points);
  audit(shop, 'LOYALTY_ADJUST', { points, note }, { entity: 'customer', entityId: customerId });
  return loyaltyAccount(shop, customerId);
}
