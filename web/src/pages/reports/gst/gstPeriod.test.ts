/*
 * Checks how an address query and a date become a period and a list of offered periods.
 */
import { expect, it } from 'vitest';
import { gstPeriodState } from './gstPeriod.ts';

// The third case asks for the month just before the fifteen offered, and the fourth names a
// quarter by its second month; both fall back to the newest period.
it.each([
  ['', '2026-05-10', '2026-05-01', '2026-05-10', 15, '2025-03'],
  ['m=2025-03', '2026-05-10', '2025-03-01', '2025-03-31', 15, '2025-03'],
  ['m=2025-02', '2026-05-10', '2026-05-01', '2026-05-10', 15, '2025-03'],
  ['q=2026-05', '2026-05-10', '2026-04-01', '2026-05-10', 5, '2025-04'],
  ['q=2025-10', '2026-01-15', '2025-10-01', '2025-12-31', 8, '2024-04'],
])('reads "%s" on %s as %s to %s, one of %i periods back to %s', (query, today, from, to, count, oldest) => {
  const { period, offered } = gstPeriodState(new URLSearchParams(query), today);
  expect([period, offered.length, offered.at(-1)]).toEqual([{ from, to }, count, oldest]);
});
