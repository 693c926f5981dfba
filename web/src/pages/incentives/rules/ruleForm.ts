/*
 * Converts an incentive rule into editable form state and back into a save request, and decides
 * whether the form can be saved. The form holds both amounts and the ids for the different scopes
 * side by side; `ruleRequestOf` picks those that fit the chosen scope and kind. `isCompleteRule`
 * tests that request rather than the form, so a leftover choice can't count.
 */
import type { IncentiveRule, SaveIncentiveRuleRequest } from '@mirvo/domain/api/incentives.ts';

export interface RuleForm extends Omit<IncentiveRule, 'id' | 'value' | 'priority'> {
  id?: string;
  /** Held apart, so that trying the other kind loses nothing. */
  perPair: number | null;
  percent: number | null;
  priority: number | null;
}

/**
 * The 90 days are filled in from the start, so a switch to the AGED scope is complete at once.
 */
const NEW_RULE: RuleForm = {
  name: '',
  scope: 'ALL',
  brandId: null,
  categoryId: null,
  articleId: null,
  agedDays: 90,
  kind: 'PER_PAIR',
  perPair: null,
  percent: null,
  fromDate: null,
  toDate: null,
  priority: 0,
  stackable: false,
  active: true,
};

export function ruleFormOf(rule?: IncentiveRule): RuleForm {
  // This hands out the shared object itself, so callers must copy it rather than change it.
  if (!rule) return NEW_RULE;
  const { value, agedDays, ...fields } = rule;
  // A PERCENT rule with value 150 gives `percent` 150, and `perPair` stays null from `NEW_RULE`.
  const amount = rule.kind === 'PERCENT' ? { percent: value } : { perPair: value };
  return { ...NEW_RULE, ...fields, ...amount, agedDays: agedDays ?? NEW_RULE.agedDays };
}

/** What was chosen for another scope or kind stays behind. */
export function ruleRequestOf({ perPair, percent, ...form }: RuleForm): SaveIncentiveRuleRequest {
  const { scope } = form;
  return {
    ...form,
    name: form.name.trim(),
    brandId: scope === 'BRAND' ? form.brandId : null,
    categoryId: scope === 'CATEGORY' ? form.categoryId : null,
    articleId: scope === 'ARTICLE' ? form.articleId : null,
    agedDays: scope === 'AGED' ? form.agedDays : null,
    value: (form.kind === 'PERCENT' ? percent : perPair) ?? 0,
    fromDate: form.fromDate || null,
    toDate: form.toDate || null,
    priority: form.priority ?? 0,
  };
}

export function isCompleteRule(form: RuleForm): boolean {
  // A blank amount arrives here as 0, so it blocks saving just as a typed 0 does.
  const { name, value, brandId, categoryId, articleId, agedDays } = ruleRequestOf(form);
  // The request has already nulled the ids of the other scopes, so whichever one is left belongs
  // to the chosen scope.
  const needsSubject = ['BRAND', 'CATEGORY', 'ARTICLE', 'AGED'].includes(form.scope);
  return Boolean(name && value && (!needsSubject || brandId || categoryId || articleId || agedDays));
}
