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

const earlierTerms = collection<EarlierTerms>('incentiveEarlierTerms');

/** New terms count from a day on. What was sold before keeps those that it was sold under, as it may have been paid. */
export function keepTerms(
  shop: ShopContext,
  of: string,
  before: Pick<EarlierTerms, 'rule' | 'incentiveBp'>,
  from: string,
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

/** A rule as the day found it on which it was last changed. */
interface Morning {
  id: string;
  date: string;
  rule: IncentiveRule | null;
  earlier: EarlierTerms[];
}

const mornings = collection<Morning>('incentiveMornings');

/** Call it before each change of a rule, and `undoToday` if the change corrects what was saved earlier on the same day. */
export function noteMorning(shop: ShopContext, id: string, rule: IncentiveRule | null): void {
  if (mornings.find(shop, id)?.date === shop.today) return;
  mornings.put(shop, { id, date: shop.today, rule, earlier: earlierTerms.list(shop, { where: { of: id } }) });
}

/** Answers the rule of this morning, if there was one. */
export function undoToday(shop: ShopContext, id: string): IncentiveRule | null {
  const { rule, earlier } = mornings.get(shop, id);
  earlierTerms.removeWhere(shop, { of: id });
  for (const terms of earlier) earlierTerms.put(shop, terms);
  return rule;
}
