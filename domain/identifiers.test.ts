import { expect, test } from 'vitest';
import { isValidGstin, isValidMobile } from './identifiers.ts';

test('a mobile number is its last ten digits, starting with 6 to 9', () => {
  expect(['+91 98765-43210', '987654321', '5876543210'].map(isValidMobile)).toEqual([true, false, false]);
});

test('a GSTIN is judged by its form, in any case', () => {
  expect([' 27aapfu0939f1zv ', '27AAPFU0939F1XV', '27AAPFU0939F0ZV'].map(isValidGstin)).toEqual([true, false, false]);
});
