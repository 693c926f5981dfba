/*
 * Drives one filter with hand-set times instead of the clock, so each call builds on the state
 * that the one before it left.
 */
import { expect, test } from 'vitest';
import { createRepeatFilter } from './repeatFilter.ts';

test('the camera takes a box again only after a pause, a gap or another box', () => {
  const filter = createRepeatFilter();
  const afterBlanks = (frames: number, now: number) => {
    for (let frame = 0; frame < frames; frame++) filter.blankFrame();
    return filter.takes('A', now);
  };
  expect([filter.takes('A', 0), filter.takes('A', 1500), filter.takes('A', 1501)]).toEqual([true, false, true]);
  // A refused call also resets the blanks, so 12 and 12 do not add up; 13 is over the limit.
  expect([afterBlanks(12, 1600), afterBlanks(12, 1700), afterBlanks(13, 1800)]).toEqual([false, false, true]);
  expect([filter.takes('B', 1900), filter.takes('A', 2000)]).toEqual([true, true]);
});
