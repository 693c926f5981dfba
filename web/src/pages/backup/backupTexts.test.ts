/*
 * Checks formatBytes at zero, around the unit borders and beyond the largest unit.
 */
import { expect, it } from 'vitest';
import { formatBytes } from './backupTexts.ts';

it.each([
  [0, '—'],
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [10_239, '10.0 KB'],
  [10_240, '10 KB'],
  [2 * 1024 ** 4, '2048 GB'],
])('%d bytes read as %s', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text);
});
