import { afterEach, expect, test, vi } from 'vitest';
import {
  addDays,
  daysBetween,
  financialYearOf,
  financialYearStart,
  formatDate,
  readDate,
  readTime,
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

test.each([
  ['5/12', '2026-12-05'],
  ['05122026', '2026-12-05'],
  ['051226', '2026-12-05'],
  ['5-12-26', '2026-12-05'],
  [' 5.12.2026 ', '2026-12-05'],
  ['2026-12-05', '2026-12-05'],
  ['05 Dec 2026', '2026-12-05'],
  ['31/1', '2027-01-31'],
  ['1/1', '2026-01-01', '2026-12-27'],
  ['1/4', '2026-04-01'],
  ['29/12', '2026-12-29', '2026-12-27'],
  ['7/8/45', '1945-08-07'],
  ['5/12/28', '2028-12-05', '2026-12-27'],
  ['29/2/2026', undefined],
  ['12/27/2026', undefined],
  ['5/12/202', undefined],
  ['5', undefined],
  ['soon', undefined],
])('on 27 December 2026, "%s" is %s', (typed, date, max?: string) => {
  vi.setSystemTime('2026-12-27T12:00:00+05:30');
  expect(readDate(typed, undefined, max)).toBe(date);
});

test.each([
  ['2026-11-01', '31/1', '2027-01-31'],
  ['2027-03-10', '30/11', '2026-11-30'],
  ['2027-03-10', '1/4', '2027-04-01'],
  ['2027-03-10', '1/4', '2026-04-01', '2027-03-10'],
  ['2026-12-28', '15/3', '2026-03-15', '2027-02-28'],
  ['2026-12-28', '30/6', '2024-06-30', '2025-03-31'],
])('on %s, "%s" is %s', (today, typed, date, until?: string) => {
  vi.setSystemTime(`${today}T12:00:00+05:30`);
  expect(readDate(typed, undefined, undefined, until)).toBe(date);
});

test.each([
  ['9', '09:00'],
  ['930', '09:30'],
  ['21:30', '21:30'],
  ['0930pm', '21:30'],
  ['9.30 p.m.', '21:30'],
  ['12 am', '00:00'],
  ['12:15 PM', '12:15'],
  ['24:00', undefined],
  ['9:60', undefined],
  ['13 pm', undefined],
  ['9:3', undefined],
  ['noon', undefined],
])('the time "%s" is %s', (typed, time) => expect(readTime(typed)).toBe(time));
