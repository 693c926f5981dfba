/*
 * Checks how typed size lists are read, including ranges, child sizes and dates made by Excel, and
 * which ones are refused as undefined.
 */
import { expect, it } from 'vitest';
import { readSizeList, sizeReader } from './sizes.ts';

it.each<[text: string, sizes: string | undefined, chart?: string[]]>([
  ['6-8', '6 7 8'],
  ['UK 06 to 08, 10', '6 7 8 10'],
  ['UK-6', '6'],
  ['4 5', '4 5'],
  ['6x8', '6 7 8'],
  ['12c-2', '12C 13C 1 2'],
  ['7-8', '7 7.5 8', ['6.5', '7', '7.5', '8']],
  ['S/M/XL', 'S M XL'],
  ['Free size', 'FREE'],
  ['2026-08-06', '6 7 8'],
  ['2026-06-08', '6 7 8'],
  ['10-6', undefined],
  ['678', undefined],
  ['6/2 7/3', undefined],
  ['6-7-9', undefined],
  ['big', undefined],
])('reads "%s" as the sizes %s', (text, sizes, chart = []) => {
  // The reader knows no charted sizes here; a case's chart only steers its ranges.
  expect(readSizeList(text, sizeReader([]), chart)?.join(' ')).toBe(sizes);
});
