import type { IncentiveRule } from '@mirvo/domain/api/incentives.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { collection } from '#core/collection.ts';
import type { ShopContext } from '#core/shopContext.ts';

/** A rule, or a person's own rate, as it was for sales up to that day. */
interface EarlierTerms {
  id: string;
  /** The rule or the person. */
  of: string;
  until: string;
  rule?: IncentiveRule;
  incentiveBp?: Staff['incentiveBp'];
}

export const firstOfMonth = (shop: ShopContext): string => `${shop.today.slice(0, 7)}-01`;

const earlierTerms = collection<EarlierTerms>('incentiveEarlierTerms');

/**
 * New terms count from this month on, or from the day that the owner names for them. What was sold before keeps those that
 * it was sold under, as it may have been paid.
 */
export function keepTerms(
  shop: ShopContext,
  of: string,
  before: Pick<EarlierTerms, 'rule' | 'incentiveBp'>,
  from = firstOfMonth(shop),
): void {
  const until = addDays(from, -1);
  const held = earlierTerms.first(shop, { where: { of, until: { from: until } }, orderBy: 'until' }) ?? before;
  earlierTerms.removeWhere(shop, { of, until: { from: until } });
  earlierTerms.add(shop, { rule: held.rule, incentiveBp: held.incentiveBp, of, until });
}

/** Finds the terms that a rule or a person had on a day, unless they are today's. */
export function termsThen(shop: ShopContext): (of: string, date: string) => EarlierTerms | undefined {
  const all = Map.groupBy(earlierTerms.list(shop, { orderBy: 'until' }), (terms) => terms.of);
  return (of, date) => all.get(of)?.find(({ until }) => date <= until);
}
