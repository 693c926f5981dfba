import { afterEach, expect, test, vi } from 'vitest';
import {
  addDays,
  daysBetween,
  financialYearOf,
  financialYearStart,
  formatDate,
  todayIst,
  toIstTime,
  weekStartIst,
} from './dates.ts';

afterEach(() => vi.useRealTimers());

test.each([
  ['2026-03-31T18:29:00Z', '2026-03-31', '23:59', '2025-04-01'],
  ['2026-03-31T18:30:00Z', '2026-04-01', '00:00', '2026-04-01'],
])('the day and the financial year turn at midnight in India (%s)', (now, date, time, yearStart) => {
  vi.setSystemTime(now);
  expect([todayIst(), toIstTime(), financialYearStart()]).toEqual([date, time, yearStart]);
});

test('calendar arithmetic rolls over weeks, months and centuries', () => {
  expect(addDays('2024-03-01', -1)).toBe('2024-02-29');
  expect(daysBetween('2026-03-01', '2026-01-01')).toBe(-59);
  expect([weekStartIst('2026-03-01'), weekStartIst('2026-03-02')]).toEqual(['2026-02-23', '2026-03-02']);
  expect(financialYearOf('2099-12')).toEqual({ start: '2099-04-01', code: '99-00' });
});

test('dates keep Latin digits in every language', () => {
  expect(formatDate('2026-04-01')).toBe('01 Apr 2026');
  expect(formatDate('2026-04-01', 'bn')).toMatch(/^01 .+ 2026$/);
  expect(formatDate(null)).toBe('—');
});
