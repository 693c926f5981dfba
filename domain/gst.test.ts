import { expect, test } from 'vitest';
import { expandSetRatio, pairsPerSet } from './footwear.ts';
import {
  applyBp,
  footwearGstRate,
  footwearGstRuleAt,
  roundToRupeeStep,
  splitExclusiveGst,
  splitInclusiveGst,
  splitProportionally,
} from './gst.ts';

test('halves round away from zero', () => {
  expect([applyBp(1, 5000), applyBp(-1, 5000), applyBp(-1, 4999)]).toEqual([1, -1, 0]);
  expect([
    roundToRupeeStep(149, 1),
    roundToRupeeStep(150, 1),
    roundToRupeeStep(500, 10),
    roundToRupeeStep(149, 0),
  ]).toEqual([100, 200, 1000, 149]);
});

test('each half of the tax is rounded by itself, and the taxable value takes the odd paisa', () => {
  expect(splitExclusiveGst(50, 500, false)).toEqual({ cgst: 1, sgst: 1, igst: 0, gst: 2 });
  expect(splitExclusiveGst(50, 500, true)).toEqual({ cgst: 0, sgst: 0, igst: 3, gst: 3 });
  expect(splitInclusiveGst(21, 500, false)).toEqual({ taxable: 19, cgst: 1, sgst: 1, igst: 0, gst: 2 });
  expect(splitInclusiveGst(21, 500, true)).toEqual({ taxable: 20, cgst: 0, sgst: 0, igst: 1, gst: 1 });
  expect(splitInclusiveGst(211, 500, false)).toMatchObject({ taxable: 201, gst: 10 });
});

test.each([
  [100, [100, 100, 100], [33, 33, 34]],
  [2, [100, 100, 100], [1, 1, 0]],
  [1, [100, 100, 100, 0], [0, 0, 1, 0]],
  [5, [2, 0, 2], [2, 0, 2]],
  [44, [10, 10, 10, 10, 1], [10, 10, 10, 10, 0]],
  [-5, [10], [0]],
  [5, [10, -10], [0, 0]],
])('%i over %j is %j', (amount, weights, shares) => expect(splitProportionally(amount, weights)).toEqual(shares));

test.each([
  ['2025-09-22', false, 250_000, 500, null],
  ['2025-09-22', false, 250_001, 1800, null],
  ['2025-09-22', true, 262_500, 500, null],
  ['2025-09-22', true, 262_501, 1800, 262_500],
  ['2025-09-21', true, 118_000, 1800, 112_000],
  ['2025-09-21', true, 118_001, 1800, null],
  ['2019-01-01', true, 112_000, 1200, null],
])('on %s (inclusive %s) a pair at %i takes %i', (date, inclusive, price, rateBp, gapEdge) => {
  expect(footwearGstRate(price, inclusive, footwearGstRuleAt(date))).toEqual({ rateBp, gapEdge });
});

test('of two rules from one day the later in the list holds, in whatever order the days are listed', () => {
  const rules = ['2026-01-01', '2026-01-01', '2024-01-01'].map((from, lowBp) => ({
    from,
    thresholdPaise: 1,
    lowBp,
    highBp: 9,
  }));
  expect(['2026-01-01', '2025-12-31'].map((date) => footwearGstRuleAt(date, rules).lowBp)).toEqual([1, 2]);
});

test('a size listed twice in a set adds up', () => {
  const ratio = { sizes: ['6', '7', '6', '8'], pairs: [1, 2, 1] };
  expect([pairsPerSet(ratio), expandSetRatio(ratio, 3)]).toEqual([4, { 6: 6, 7: 6, 8: 0 }]);
});
