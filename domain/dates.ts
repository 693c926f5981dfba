/** A date is `yyyy-mm-dd` in India time, a clock time is `HH:MM` in India time, an instant is ISO 8601. */

const DAY_MS = 86_400_000;
const IST_OFFSET_MS = 330 * 60_000;

type Instant = Date | string | number;

let clockLag = 0;

/** Has `now`, and with it every date that falls back on today, follow a clock that is so many milliseconds ahead. */
export function correctClock(lag: number): void {
  clockLag = lag;
}

export const now = (): number => Date.now() + clockLag;

function istFields(instant: Instant): string {
  return new Date(new Date(instant).getTime() + IST_OFFSET_MS).toISOString();
}

export function toIstDate(instant: Instant = now()): string {
  return istFields(instant).slice(0, 10);
}

export function toIstTime(instant: Instant = now()): string {
  return istFields(instant).slice(11, 16);
}

/** The instant at which the day begins in India. */
export const startOfIstDay = (date: string): string => new Date(`${date}T00:00+05:30`).toISOString();

export function todayIst(): string {
  return toIstDate();
}

export function addDays(date: string, days: number): string {
  return new Date(Date.parse(date) + days * DAY_MS).toISOString().slice(0, 10);
}

export function istDatePlusDays(days: number): string {
  return addDays(todayIst(), days);
}

export function daysAgoIst(days: number): string {
  return addDays(todayIst(), -days);
}

/** Weeks start on Monday. */
export function weekStartIst(date = todayIst()): string {
  return addDays(date, -((new Date(date).getUTCDay() + 6) % 7));
}

export function monthStartIst(date = todayIst()): string {
  return `${date.slice(0, 8)}01`;
}

/** The `yyyy-mm` month so many months after that of a date or a month. */
export function addMonths(date: string, months: number): string {
  return new Date(Date.UTC(Number(date.slice(0, 4)), Number(date.slice(5, 7)) - 1 + months)).toISOString().slice(0, 7);
}

/** The last day of the month of a date or a `yyyy-mm` month. */
export function monthEnd(date: string): string {
  return addDays(`${addMonths(date, 1)}-01`, -1);
}

export interface DateRange {
  from: string;
  to: string;
}

/** 29 February becomes the 28th. */
export function sameRangeLastYear({ from, to }: DateRange): DateRange {
  const yearBefore = (date: string) => `${Number(date.slice(0, 4)) - 1}${date.slice(4).replace('-02-29', '-02-28')}`;
  return { from: yearBefore(from), to: yearBefore(to) };
}

export function daysBetween(from: string, to: string): number {
  return Math.round((Date.parse(to) - Date.parse(from)) / DAY_MS);
}

const MONTHS = 'janfebmaraprmayjunjulaugsepoctnovdec';
const monthNumber = (name: string) => String(MONTHS.indexOf(name.slice(0, 3).toLowerCase()) / 3 + 1);

/** `5-12-26`, `5 Dec 2026`, `05122026`, or `2026-12-05`: its day, month and year. */
function partsOfDate(typed: string): string[] {
  const text = typed.trim().replace(/[a-z]+/i, monthNumber);
  const parts = /^(\d\d)(\d\d)(\d\d|\d{4})?$/.exec(text)?.slice(1) ?? text.split(/[-/., ]+/);
  return /^\d{4}$/.test(parts[0] ?? '') ? parts.toReversed() : parts;
}

const isDate = (date: string) =>
  /^[12]\d{3}-\d\d-\d\d$/.test(date) && !Number.isNaN(Date.parse(date)) && addDays(date, 0) === date;

/**
 * Where a day lies that is typed without its year: `back` if it has been, as that of a bill, `ahead` if it is to come, as the
 * end of an offer, and `around` if it may be either, as that of a cheque, which is good for three months.
 */
export type Look = 'back' | 'around' | 'ahead';

/** It is the first such day from this one on. `start` is the date that it follows, if it follows one. */
function firstMeant(look: Look, start: string): string {
  const today = todayIst();
  if (start > today) return start;
  if (look === 'ahead') return today;
  // In June, 1/12 to 31/12 is last December. But whoever types the end first means a day before the start that still stands.
  const recent = `${addMonths(today, -2)}-01`;
  if (start) return start < recent ? start : recent;
  if (look === 'around') return addDays(today, -92);
  // The rest of this month is not last year's: what is dated a day too late by mistake must not be booked a year too early.
  return `${addMonths(today, -11)}-01`;
}

/** Nobody who leaves out the century means a year so far ahead. */
const FAR_YEARS = 10;

/** Reads a date in any of the ways that people in India write one, the day first. */
export function readDate(typed: string, look: Look, start = ''): string | undefined {
  const [day = '', month = '', year = '', ...more] = partsOfDate(typed);
  if (more.length > 0 || !/^(\d\d){0,2}$/.test(year)) return undefined;
  const first = firstMeant(look, start);
  const firstYear = Number(first.slice(0, 4));
  const lastOfCentury = Number(todayIst().slice(0, 4)) + FAR_YEARS;
  const inCentury = (2000 + Number(year) > lastOfCentury ? 1900 : 2000) + Number(year);
  const years = { 0: [firstYear, firstYear + 1], 2: [inCentury], 4: [Number(year)] }[year.length] ?? [];
  return years
    .map((each) => `${each}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`)
    .find((date) => isDate(date) && (year !== '' || date >= first));
}

/** Reads a time of day as people write one, `9`, `930`, `21:30` or `9.30 pm`, as HH:MM. */
export function readTime(typed: string): string | undefined {
  const [, hour, minute = '00', half] = /^(\d{1,2})[:. ]?([0-5]\d)?\s*(?:([ap])\.?m?\.?)?$/i.exec(typed.trim()) ?? [];
  if (!hour || Number(hour) > 23 || (half && (Number(hour) > 12 || Number(hour) === 0))) return undefined;
  const hours = half ? (Number(hour) % 12) + (/p/i.test(half) ? 12 : 0) : Number(hour);
  return `${String(hours).padStart(2, '0')}:${minute}`;
}

export interface FinancialYear {
  start: string;
  /** As printed in document numbers: 26-27. */
  code: string;
}

/** The year from 1 April to 31 March that holds a date or a `yyyy-mm` month. */
export function financialYearOf(date: string): FinancialYear {
  const year = Number(date.slice(0, 4));
  const first = Number(date.slice(5, 7)) >= 4 ? year : year - 1;
  return { start: `${first}-04-01`, code: `${String(first).slice(-2)}-${String(first + 1).slice(-2)}` };
}

export function financialYearStart(): string {
  return financialYearOf(todayIst()).start;
}

type Shown = string | null | undefined;

function formatter(options: Intl.DateTimeFormatOptions): (value: Shown, language?: string) => string {
  // Building an Intl formatter costs far more than using one, and lists format hundreds of dates.
  const byLanguage = new Map<string, Intl.DateTimeFormat>();
  return (value, language = 'en') => {
    if (!value) return '—';
    // A bare date is read as local midnight, so that no time zone shifts it to the day before.
    const instant = new Date(value.length === 10 ? `${value}T00:00:00` : value);
    if (Number.isNaN(instant.getTime())) return '—';
    const format =
      byLanguage.get(language) ??
      new Intl.DateTimeFormat(language === 'en' ? 'en-IN' : `${language}-IN-u-nu-latn`, options);
    byLanguage.set(language, format);
    return format.format(instant);
  };
}

export const formatDate = formatter({ day: '2-digit', month: 'short', year: 'numeric' });
export const formatDayMonth = formatter({ day: 'numeric', month: 'short' });
export const formatMonthYear = formatter({ month: 'long', year: 'numeric' });
export const formatTime = formatter({ hour: '2-digit', minute: '2-digit' });
export const formatDateTime = formatter({ day: '2-digit', month: 'short', hour: '2-digit', minute: '2-digit' });

export function formatDateOrBlank(date: Shown, language = 'en'): string {
  return date ? formatDate(date, language) : '';
}
