/*
 * Pins how paise, counts and basis points are written, and what typed text is read as. A missing
 * value is written as a dash, and unreadable text is read as null.
 */
import { expect, test } from 'vitest';
import { formatCount, formatPaise, formatPercent, formatRupees, parsePercentBp, parseRupees } from './money.ts';

// With no decimals the rupees are rounded, not cut: 99,950 paise are 999.50 and become ₹1,000.
test.each([
  [formatRupees(null), '—'],
  [formatRupees(0), '₹0.00'],
  [formatRupees(-250), '-₹2.50'],
  [formatRupees(99_900), '₹999.00'],
  [formatRupees(99_950, 0), '₹1,000'],
  [formatRupees(1_234_567_850), '₹1,23,45,678.50'],
  [formatPaise(-10_000_050, { symbol: false }), '-1,00,000.50'],
  [formatCount(10_000_000), '1,00,00,000'],
  [formatCount(-1000), '-1,000'],
  [formatPercent(1000), '10%'],
  [formatPercent(1250), '12.5%'],
  [formatPercent(-5), '-0.05%'],
  [formatPercent(undefined), '—'],
])('%s is written %s', (text, expected) => expect(text).toBe(expected));

// `toBe` tells -0 from 0, so '-0' passes only because the parser adds 0 to its result. `Number`
// would read '0x10' as 16 and '1e999' as Infinity.
test.each([
  [' ₹ 1,000 ', 100_000],
  ['19.99', 1999],
  ['.5', 50],
  ['-20', -2000],
  ['-0', 0],
  ['₹', null],
  ['12abc', null],
  ['0x10', null],
  ['1e999', null],
])('typed rupees %j are %s paise', (text, paise) => expect(parseRupees(text)).toBe(paise));

test('a typed percentage may carry its sign but no comma', () => {
  expect(['12.5 %', '18', '1,5', ''].map(parsePercentBp)).toEqual([1250, 1800, null, null]);
});
