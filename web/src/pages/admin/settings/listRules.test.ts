/*
 * Checks the next rule and step a settings list offers, and which lists count as valid.
 */
import { expect, it } from 'vitest';
import { areGstRulesValid, isRising, nextGstRule, nextMarkdownStep } from './listRules.ts';

it('starts a GST rule today, and a second one of the same day without a date, which cannot be saved', () => {
  const first = nextGstRule([], '2026-04-01');
  expect(first).toEqual({ from: '2026-04-01', thresholdPaise: 2500_00, lowBp: 500, highBp: 1800 });
  // The date is taken, so `from` comes back empty, while 1200 is copied from the last rule.
  const second = nextGstRule([{ ...first, lowBp: 1200 }], '2026-04-01');
  expect(second).toMatchObject({ from: '', lowBp: 1200 });

  // The dates run backwards and still pass: order is no part of validity.
  expect(areGstRulesValid([first, { ...second, from: '2022-01-01' }])).toBe(true);
  for (const rules of [[], [first, second], [first, first], [{ ...first, thresholdPaise: 0 }]])
    expect(areGstRulesValid(rules)).toBe(false);
});

it('climbs the discount ladder by 90 days and 10 %, within what can be saved', () => {
  expect(nextMarkdownStep([])).toEqual({ days: 90, percentBp: 1000 });
  // 3690 days and 10500 are cut back to the two caps.
  expect(nextMarkdownStep([{ days: 3600, percentBp: 9500 }])).toEqual({ days: 3650, percentBp: 10_000 });
  expect([[], [0, 90], [90, 90], [180, 90]].map(isRising)).toEqual([true, true, false, false]);
});
