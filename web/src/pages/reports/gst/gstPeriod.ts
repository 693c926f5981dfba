/*
 * Works out which return periods can be chosen, which one the address picks, and its dates. Months
 * are handled as "YYYY-MM" text and days as "YYYY-MM-DD", so comparing strings compares dates. The
 * label functions turn a chosen month or quarter into readable text.
 */
import { addMonths, financialYearOf, monthEnd, type DateRange } from '@mirvo/domain/dates.ts';
import { currentLanguage } from '#platform/messages.ts';

const OFFERED_MONTHS = 15;

/** The return period that the address names: a month (`m`), or a quarter (`q`) by its first month. */
export function gstPeriodState(address: URLSearchParams, today: string) {
  const thisMonth = today.slice(0, 7);
  const months = Array.from({ length: OFFERED_MONTHS }, (_, back) => addMonths(today, -back));
  const lastQuarter = addMonths(financialYearOf(today).start, 9);
  // Counts back from the last quarter of the financial year and drops those not yet begun. On
  // 2026-05-10 the eight run from 2027-01 back to 2025-04, and five remain.
  const quarters = Array.from({ length: 8 }, (_, back) => addMonths(lastQuarter, -3 * back)).filter(
    (first) => first <= thisMonth,
  );

  const mode: 'm' | 'q' = address.get('q') ? 'q' : 'm';
  const offered = mode === 'q' ? quarters : months;
  // Only an offered value is accepted, so an unknown, malformed or too old one gives the newest
  // period.
  const chosen = offered.find((month) => month === address.get(mode)) ?? offered[0] ?? thisMonth;
  const lastDay = monthEnd(addMonths(chosen, mode === 'q' ? 2 : 0));
  // A period still running ends today: May 2026 seen on the 10th runs from 2026-05-01 to
  // 2026-05-10.
  const period: DateRange = { from: `${chosen}-01`, to: lastDay < today ? lastDay : today };
  return { mode, offered, chosen, period, newest: { m: thisMonth, q: quarters[0] ?? thisMonth } };
}

export function gstMonthLabel(month: string): string {
  // The time part makes the date parse as local time. A bare date is read as UTC, which west of
  // Greenwich would show the month before.
  return new Date(`${month}-01T00:00:00`).toLocaleDateString(`${currentLanguage()}-IN`, {
    month: 'long',
    year: 'numeric',
  });
}

export const gstQuarterLabel = (first: string) => `${gstMonthLabel(first)} – ${gstMonthLabel(addMonths(first, 2))}`;
