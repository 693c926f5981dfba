import type { IncentiveRule } from '@mirvo/domain/api/incentives.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { collection } from '#core/collection.ts';
import type { ShopContext } from '#core/shopContext.ts';

/** A rule, or a person's own rate, as a change found it. It stays so for sales up to that day. */
interface EarlierTerms {
  id: string;
  /** The rule or the person. */
  of: string;
  until: string;
  /** The day of the change. Older ones lack it. */
  changedOn?: string;
  /** `null` where the rule was new. */
  rule?: IncentiveRule | null;
  incentiveBp?: Staff['incentiveBp'];
}

const earlierTerms = collection<EarlierTerms>('incentiveEarlierTerms');

/** New terms count from a day on. What was sold before keeps those that it was sold under, as it may have been paid. */
export function keepTerms(
  shop: ShopContext,
  of: string,
  before: Pick<EarlierTerms, 'rule' | 'incentiveBp'>,
  from: string,
): void {
  earlierTerms.add(shop, { ...before, of, until: addDays(from, -1), changedOn: shop.today });
}

/** Undoes today's changes, which the next one corrects, and answers what the first of them had found. */
export function undoToday(shop: ShopContext, of: string): EarlierTerms | undefined {
  const today = { of, changedOn: shop.today };
  const first = earlierTerms.first(shop, { where: today });
  earlierTerms.removeWhere(shop, today);
  return first;
}

/** The day before the present terms began, or will begin, to count. */
export const lastDayOfEarlier = (shop: ShopContext, of: string): string =>
  earlierTerms.list(shop, { where: { of } }).at(-1)?.until ?? '';

/** Finds the terms that a rule or a person had on a day, unless they are today's. */
export function termsThen(shop: ShopContext): (of: string, date: string) => EarlierTerms | undefined {
  const changes = Map.groupBy(earlierTerms.list(shop), (terms) => terms.of);
  return (of, date) => {
    const all = changes.get(of) ?? [];
    // What the last change that counts by then has made, the one after it found.
    return all[all.findLastIndex(({ until }) => until < date) + 1];
  };
}
