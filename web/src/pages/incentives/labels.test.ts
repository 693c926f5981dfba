/*
 * Checks how rates stored in paise or hundredths of a percent are written out.
 */
import { expect, it } from 'vitest';
import { rateText } from './labels.ts';

it.each([
  ['PER_PAIR', 2000, '₹20 a pair'],
  ['PER_PAIR', 250, '₹2.50 a pair'],
  ['PERCENT', 150, '1.5%'],
] as const)('reads a %s rate of %i as "%s"', (kind, value, text) => {
  expect(rateText({ kind, value })).toBe(text);
});
