/*
 * Checks how codes are made from names, including clashes and names without Latin letters, and
 * when a list of names counts as unique.
 */
import { expect, it } from 'vitest';
import { fillCodesFromNames, namesAreUnique } from './names.ts';

it('gives new rows codes that no other row has, and never changes a saved code', () => {
  // The saved CUTTING pushes ' cutting ' to CUTTING_2. Names of 25 and 26 letters are both cut to
  // 20, so the second gets _2.
  const added = [' cutting ', 'Sole & heel', 'Sole-Heel', 'a'.repeat(25), 'a'.repeat(26), 'सिलाई', 'कटाई'];
  const rows = fillCodesFromNames([
    ...added.map((name) => ({ code: '', name })),
    { code: 'CUTTING', name: 'Clicking' },
  ]);
  // Both names may fall in the same millisecond and then differ by a suffix such as _2, hence the
  // underscore in the pattern.
  const fromClock = expect.stringMatching(/^X[0-9A-Z_]+$/);
  const codes = rows.map(({ code }) => code);
  const long = 'A'.repeat(20);
  expect(codes).toEqual(['CUTTING_2', 'SOLE_HEEL', 'SOLE_HEEL_2', long, `${long}_2`, fromClock, fromClock, 'CUTTING']);
  expect(new Set(codes).size).toBe(codes.length);
  expect(rows[0]?.name).toBe('cutting');
});

it.each([
  [[], true],
  [['Rent', 'Tea'], true],
  [['Rent', ' rent '], false],
  [['Rent', ' '], false],
])('namesAreUnique(%j) is %s', (names, unique) => {
  expect(namesAreUnique(names.map((name) => ({ name })))).toBe(unique);
});
