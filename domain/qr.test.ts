/*
 * Pins the payment link's trimming, encoding and rupee amount, and the null for nothing to pay.
 */
import { expect, test } from 'vitest';
import { upiPayLink } from './qr.ts';

// The emoji is the fortieth character, so it stays whole and " Mart" is cut.
test.each([
  [' shop@upi ', 'A&B Shoes', 123450, 'MF/1', 'upi://pay?pa=shop%40upi&pn=A%26B%20Shoes&am=1234.50&cu=INR&tn=MF%2F1'],
  ['s@u', `${'a'.repeat(39)}👟 Mart`, 100, null, `upi://pay?pa=s%40u&pn=${'a'.repeat(39)}%F0%9F%91%9F&am=1.00&cu=INR`],
  [' ', 'Shop', 100, null, null],
  ['s@u', 'Shop', 0, null, null],
])('the UPI link of %j for %j', (upiId, payee, paise, note, link) => {
  expect(upiPayLink(upiId, payee, paise, note)).toBe(link);
});
