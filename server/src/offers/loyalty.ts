import type { AdjustPointsRequest, LoyaltyAccount, LoyaltyEntry } from '@mirvo/domain/api/offers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { standing, type JournalSource } from '#core/journal.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { DAYS_TO_SPEND_AGAIN, loyaltyEntries, type StoredLoyaltyEntry } from './records.ts';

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

interface Lot {
  /** The bill that earned these points. */
  refId: string | null;
  lapsesOn: string;
  left: number;
}

/** Takes points from the lots, the oldest first, and answers from which. What has lapsed by today's rule may have been good then. */
function spend(lots: readonly Lot[], points: number, date: string): Lot[] {
  const hasLapsed = (lot: Lot) => Number(lot.lapsesOn <= date);
  let wanted = points;
  return lots
    .toSorted((a, b) => hasLapsed(a) - hasLapsed(b) || a.lapsesOn.localeCompare(b.lapsesOn))
    .map((lot) => {
      const taken = Math.min(wanted, lot.left);
      wanted -= taken;
      lot.left -= taken;
      return { ...lot, left: taken };
    });
}

/** What remains of the points that each entry brought. */
function lotsOf(entries: readonly StoredLoyaltyEntry[], expiryDays: number): Lot[] {
  const undone = new Set(entries.map((entry) => entry.reversalOf));
  const lots: Lot[] = [];
  const spentBy = new Map<string | null, Lot[]>();
  for (const { id, points, date, refId, reversalOf } of entries) {
    if (reversalOf) {
      const spendableTill = addDays(date, DAYS_TO_SPEND_AGAIN);
      for (const lot of spentBy.get(reversalOf) ?? [])
        lots.push({ ...lot, lapsesOn: lot.lapsesOn > spendableTill ? lot.lapsesOn : spendableTill });
    } else if (points < 0) spentBy.set(id, spend(lots, -points, date));
    else if (!undone.has(id)) lots.push({ refId, lapsesOn: addDays(date, expiryDays), left: points });
  }
  return lots.filter((lot) => lot.left > 0);
}

/**
 * The customer's points, oldest first, with the lapses that follow from today's rule. None is stored: a rule that was mistyped for a
 * moment would take points for good. Older books hold some, which no longer count.
 */
function readPoints(shop: ShopContext, customerId: string) {
  const { expiryDays } = shop.settings.loyalty;
  const stored = loyaltyEntries.list(shop, { where: { customerId }, orderBy: 'date' });
  const lapsedBefore = new Set(stored.flatMap(({ id, type }) => (type === 'EXPIRE' ? id : [])));
  const entries = stored.filter(({ id, reversalOf }) => !lapsedBefore.has(id) && !lapsedBefore.has(reversalOf ?? ''));
  const lots = expiryDays > 0 ? lotsOf(entries, expiryDays) : [];
  const lapses = lots
    .filter(({ lapsesOn }) => lapsesOn <= shop.today)
    .map(({ refId, lapsesOn, left }, index) => ({
      id: `lapse-${index}`,
      date: lapsesOn,
      type: 'EXPIRE' as const,
      points: -left,
      refId,
      refNo: null,
      note: null,
    }));
  const toCome = lots.flatMap(({ lapsesOn }) => (lapsesOn > shop.today ? lapsesOn : []));
  return {
    balance: sumOf([...entries, ...lapses], ({ points }) => points),
    entries,
    lapses,
    nextExpiryOn: toCome.toSorted()[0] ?? null,
  };
}

/** How many of the points that the customer earned by this bill have lapsed. */
export const lapsedPoints = (shop: ShopContext, refId: string, customerId: string): number =>
  -sumOf(readPoints(shop, customerId).lapses, (lapse) => (lapse.refId === refId ? lapse.points : 0));

export const pointsBalance = (shop: ShopContext, customerId: string): number => readPoints(shop, customerId).balance;

export function loyaltyAccount(shop: ShopContext, customerId: string): LoyaltyAccount {
  customers.get(shop, customerId);
  const { balance, nextExpiryOn, entries, lapses } = readPoints(shop, customerId);
  return {
    balance,
    value: balance * shop.settings.loyalty.redeemPaisePerPoint,
    nextExpiryOn,
    entries: [...entries, ...lapses]
      .toSorted((a, b) => a.date.localeCompare(b.date))
      .toReversed()
      .map((entry) => pick(entry, ['id', 'date', 'type', 'points', 'refNo', 'note'])),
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
