/*
 * Checks that the date follows the server's time when its header arrives, and again after a
 * restart that has only the stored correction.
 */
import { correctClock, todayIst } from '@mirvo/domain/dates.ts';
import { afterEach, expect, it, vi } from 'vitest';
import { followShopClock, restoreShopClock } from './shopClock.ts';

afterEach(() => {
  correctClock(0);
  vi.useRealTimers();
});

it.each([
  ['three days slow', '2026-07-07', '2026-07-07', '2026-07-10'],
  ['three days fast', '2026-07-13', '2026-07-13', '2026-07-10'],
  ['right, until a power cut reset it', '2026-07-10', '2002-01-01', '2026-07-10'],
])('a device whose clock is %s bills under the right date, also after a start without the server', (...clocks) => {
  const [, first, later, date] = clocks;
  vi.useFakeTimers({ now: new Date(`${first}T12:00+05:30`) });
  followShopClock('Fri, 10 Jul 2026 06:30:00 GMT');
  expect(todayIst()).toBe(date);
  correctClock(0);
  // Five minutes later the slow clock gets its stored lag of three days again. For the reset clock
  // the lag is 0, so the larger distance to the time last seen wins.
  vi.setSystemTime(new Date(`${later}T12:05+05:30`));
  restoreShopClock();
  expect(todayIst()).toBe(date);
});
