/*
 * Checks the barcode encoder from symbol values through modules to the SVG image, including texts
 * that it refuses.
 */
import { expect, test } from 'vitest';
import { barcodeSvg, code128Symbols, encodeCode128 } from './code128.ts';

// Five digits stay in set B, as their count is odd. In "AB1234567" the 1 is written in B, leaving
// six digits for C after the switch, 99.
test.each([
  ['123456', [105, 12, 34, 56]],
  ['12345', [104, 17, 18, 19, 20, 21]],
  ['AB1234567', [104, 33, 34, 17, 99, 23, 45, 67]],
  ['1234AB', [105, 12, 34, 100, 33, 34]],
  ['A1234', [104, 33, 17, 18, 19, 20]],
  ['\x7f', [104, 95]],
  ['A\tB', null],
  ['जूता', null],
])('%j chooses its code sets', (text, symbols) => {
  expect(code128Symbols(text)).toEqual(symbols);
});

test('a barcode is its trimmed text, a check symbol and the stop pattern', () => {
  // Start, three digit pairs and check symbol take 11 modules each; the stop takes 13.
  expect(encodeCode128(' 123456 ')).toHaveLength(11 * 5 + 13);
  expect(encodeCode128('  ')).toBeNull();
});

test('the image escapes its text line, and is empty when nothing can be encoded', () => {
  // The height is 48 for the bars, 11 for the font and 4 more.
  expect(barcodeSvg('A&<B', 230, 48)).toMatch(/height="63".*>A&amp;&lt;B<\/text>/);
  expect(barcodeSvg('AB', 220, 40, false)).not.toContain('<text');
  expect(barcodeSvg('é', 230, 48)).toBe('');
});
