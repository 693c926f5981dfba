/*
 * Saves and removes the rules and targets that decide incentive pay. Each change is checked,
 * written to the audit trail and announced to the shop. Saving a rule also keeps its earlier terms
 * up to the day from which the new ones count, so that pairs already sold keep their rate. Targets
 * have no such history: a change counts for their whole month.
 */
import { randomUUID } from 'node:crypto';
import {
  saveIncentiveRuleRequest,
  saveIncentiveTargetRequest,
  type IncentiveRule,
  type IncentiveTarget,
  type SaveIncentiveRuleRequest,
  type SaveIncentiveTargetRequest,
} from '@mirvo/domain/api/incentives.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { formatBp, formatRupees } from '@mirvo/domain/money.ts';
import { articles } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { brands, categories } from '#masters/records.ts';
import { keepTerms, lastDayOfEarlier, termsThen, undoToday } from './earlierTerms.ts';
import { incentiveRules, incentiveTargets } from './records.ts';

/**
 * A rule for a brand, category or article must point at one that exists, and an aged rule must say
 * how many days. Other scopes need nothing more.
 */
function hasSubject(shop: ShopContext, rule: IncentiveRule): boolean {
  if (rule.scope === 'BRAND') return Boolean(brands.find(shop, rule.brandId));
  if (rule.scope === 'CATEGORY') return Boolean(categories.find(shop, rule.categoryId));
  if (rule.scope === 'ARTICLE') return Boolean(articles.find(shop, rule.articleId));
  return rule.scope !== 'AGED' || rule.agedDays !== null;
}

/**
 * A rule counts as it is saved now from today, or from the day that the owner names. A new one counts from this month on,
 * and one that is switched off until tonight.
 */
function keepEarlierTerms(shop: ShopContext, saved: IncentiveRule, found: IncentiveRule | null): void {
  const { id, active, fromDate, kind, value } = saved;
  // The old terms last until tomorrow, so a pair sold today is still paid after the rule is
  // switched off.
  if (!active) return keepTerms(shop, id, { rule: found }, addDays(shop.today, 1));
  if (fromDate && fromDate > shop.today) {
    // A later day is when a new rate begins. If it is put off, what it followed, or was to follow, counts until then.
    const ends = !found?.active || (found.toDate && found.toDate <= shop.today);
    // The same rate with a later start is a delay, and a different one is a new rate. If ₹30
    // followed ₹20 on the 4th and is moved on the 8th to the 9th, the 4th to the 7th keep ₹30 and
    // the 8th goes back to ₹20.
    const isPutOff = !ends && kind === found.kind && value === found.value;
    const dayBefore = lastDayOfEarlier(shop, id);
    const followed = isPutOff ? (termsThen(shop)(id, dayBefore)?.rule ?? null) : found;
    // If the earlier terms reach today or beyond, the stored rate has not begun and has no days of
    // its own to keep.
    if (dayBefore < shop.today) keepTerms(shop, id, { rule: found }, shop.today);
    return keepTerms(shop, id, { rule: followed }, fromDate);
  }

  const morning = undoToday(shop, id);
  // A rule that was created today had no terms this morning, so `morning.rule` is null and must
  // not give way to `found`. A rule saved at ₹200 and put right to ₹20 the same day then still
  // counts as new, from the first of the month.
  const before = morning ? morning.rule : found;
  // A start day that comes back unchanged with an edit is not a new choice. Otherwise a new value
  // would reach back to the rule's old start.
  const isNamed = fromDate && fromDate <= shop.today && fromDate !== before?.fromDate;
  const usual = before ? shop.today : `${shop.today.slice(0, 7)}-01`;
  return keepTerms(shop, id, { rule: before }, isNamed ? fromDate : usual);
}

export function saveIncentiveRule(shop: ShopContext, request: SaveIncentiveRuleRequest): IncentiveRule {
  const { id, ...fields } = saveIncentiveRuleRequest.parse(request);
  const before = id ? incentiveRules.get(shop, id) : undefined;
  const after = { ...fields, id: id ?? randomUUID() };
  const { name, scope, kind, value, fromDate, toDate } = after;
  if (value === 0 || !hasSubject(shop, after)) throw refusal('INCENTIVE_RULE_INVALID');
  if (fromDate && toDate && toDate < fromDate) throw refusal('PERIOD_INVALID');
  audit(
    shop,
    before ? 'INCENTIVE_RULE_EDIT' : 'INCENTIVE_RULE_CREATE',
    { name, scope, value: kind === 'PERCENT' ? formatBp(value) : formatRupees(value) },
    { entityId: after.id, before, after },
  );
  keepEarlierTerms(shop, after, before ?? null);
  shop.emit('incentive.changed');
  return incentiveRules.put(shop, after);
}

export function removeIncentiveRule(shop: ShopContext, id: string): void {
  // Read before the removal, as the audit entry needs the name.
  const before = incentiveRules.get(shop, id);
  incentiveRules.remove(shop, id);
  audit(shop, 'INCENTIVE_RULE_DELETE', { name: before.name }, { entityId: id, before });
  shop.emit('incentive.changed');
}

export function saveIncentiveTarget(shop: ShopContext, request: SaveIncentiveTargetRequest): IncentiveTarget {
  const { id, ...fields } = saveIncentiveTargetRequest.parse(request);
  const before = id ? incentiveTargets.get(shop, id) : undefined;
  const after = { ...fields, id: id ?? randomUUID() };
  const { staffId, month, slabs } = after;
  if (slabs.length === 0 || slabs.some(({ reach, bonus }) => !reach || !bonus)) throw refusal('TARGET_SLABS_INVALID');
  if (staffId) staffMembers.get(shop, staffId);
  // One target for each person and month, with the one for everyone counted apart. Leaving out its
  // own id lets a target be edited without clashing with itself.
  if (incentiveTargets.first(shop, { where: { staffId, month, id: { not: after.id } } }))
    throw refusal('TARGET_EXISTS');
  audit(
    shop,
    before ? 'INCENTIVE_TARGET_EDIT' : 'INCENTIVE_TARGET_CREATE',
    { month, slabs: slabs.length },
    { entityId: after.id, before, after },
  );
  shop.emit('incentive.changed');
  return incentiveTargets.put(shop, after);
}

export function removeIncentiveTarget(shop: ShopContext, id: string): void {
  const before = incentiveTargets.get(shop, id);
  incentiveTargets.remove(shop, id);
  audit(shop, 'INCENTIVE_TARGET_DELETE', { month: before.month }, { entityId: id, before });
  shop.emit('incentive.changed');
}
