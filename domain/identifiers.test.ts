/*
 * Pins which typed texts count as Indian mobiles or well-formed GSTINs, and what is left of a
 * number once its prefix is stripped.
 */
import { expect, test } from 'vitest';
import { isValidGstin, isValidMobile, withoutMobilePrefix } from './identifiers.ts';

test.each([
  ['+91 98765-43210', true],
  ['987654321', false],
  ['5876543210', false],
  ['99876543210', false],
  ['+65 9123 4567', false],
])('that %s is an Indian mobile is %s', (typed, valid) => {
  expect(isValidMobile(typed)).toBe(valid);
});

// '9198470555' has ten digits in all, so its 91 belongs to the number. '+91 98470' is still
// incomplete and loses only its blank.
test.each([
  ['+91 98470 55555', '9847055555'],
  ['09847055555', '9847055555'],
  ['0091-98470-55555', '9847055555'],
  ['919847055555', '9847055555'],
  ['9198470555', '9198470555'],
  ['+91 98470', '+9198470'],
  ['0471 2345678', '04712345678'],
  ['+971 50 123 4567', '+971501234567'],
])('the number typed as %s is %s', (typed, phone) => {
  expect(withoutMobilePrefix(typed)).toBe(phone);
});

test('a GSTIN is judged by its form, in any case', () => {
  // The second has X where the form needs Z, and the third has 0 where only 1 to 9 or a letter may
  // stand.
  expect([' 27aapfu0939f1zv ', '27AAPFU0939F1XV', '27AAPFU0939F0ZV'].map(isValidGstin)).toEqual([true, false, false]);
});
