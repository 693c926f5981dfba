/*
 * Checks that a rule form becomes a save request without leftovers from another scope or kind, and
 * that the save check judges that same request.
 */
import { expect, it } from 'vitest';
import { isCompleteRule, ruleFormOf, ruleRequestOf, type RuleForm } from './ruleForm.ts';

const filled = (fields: Partial<RuleForm>): RuleForm => ({
  ...ruleFormOf(),
  name: ' Push ',
  perPair: 20_00,
  ...fields,
});

it('sends only what belongs to the chosen scope and kind', () => {
  // The scope is still ALL, so the brand and the default 90 days must drop out, and 150 must be
  // sent instead of the 2000 held in `perPair`.
  const form = filled({ brandId: 'stride', kind: 'PERCENT', percent: 150, stackable: true, priority: 7, toDate: '' });
  expect(ruleRequestOf(form)).toMatchObject({
    name: 'Push',
    brandId: null,
    agedDays: null,
    value: 150,
    priority: 7,
    toDate: null,
  });
});

// PERCENT alone fails although `perPair` is 2000, because `percent` is still null.
it.each<[Partial<RuleForm>, boolean]>([
  [{}, true],
  [{ name: ' ' }, false],
  [{ perPair: 0 }, false],
  [{ kind: 'PERCENT' }, false],
  [{ scope: 'AGED' }, true],
  [{ scope: 'AGED', agedDays: null }, false],
  [{ scope: 'CATEGORY', brandId: 'stride' }, false],
])('a rule with %j can be saved: %s', (fields, complete) => {
  expect(isCompleteRule(filled(fields))).toBe(complete);
});
