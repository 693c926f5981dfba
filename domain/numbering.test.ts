/*
 * Pins the 16-character limit: MF with a four-digit serial just fits, while a longer prefix or
 * serial forces the short form.
 */
import { expect, test } from 'vitest';
import { composeBillNumber } from './numbering.ts';

test.each([
  ['mf', 1, 'MF/C2/26-27/0001'],
  ['METRO', 1, 'C2/26-27/1'],
  ['MF', 12_345, 'C2/26-27/12345'],
  ['', 1234, 'C2/26-27/1234'],
  ['M.F', 7, 'MF/C2/26-27/0007'],
])('prefix %j and serial %i give %s', (prefix, serial, number) => {
  expect(composeBillNumber({ prefix, series: 'C2', fyCode: '26-27', serial })).toBe(number);
});
