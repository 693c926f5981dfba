/*
 * Offers four ready-made date ranges, each ending today, as chips beside the caller's chosen
 * range. The helpers that build them are exported, so a screen can start from the same ranges.
 */
import { daysAgoIst, financialYearStart, todayIst, type DateRange } from '@mirvo/domain/dates.ts';
import { useT } from '#platform/messages.ts';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';

/** Today is one of them. */
export const lastDays = (days: number): DateRange => ({ from: daysAgoIst(days - 1), to: todayIst() });
export const thisYear = (): DateRange => ({ from: financialYearStart(), to: todayIst() });

export function WholesaleDateRange(props: { value: DateRange; onChange: (range: DateRange) => void }) {
  const t = useT();
  // Worked out afresh at each render, so the ranges move on with the date. `lastDays(7)` starts 6
  // days ago.
  const ranges = [
    { label: t('wholesale.range.d7'), ...lastDays(7) },
    { label: t('wholesale.range.d30'), ...lastDays(30) },
    { label: t('wholesale.range.d90'), ...lastDays(90) },
    { label: t('wholesale.range.fy'), ...thisYear() },
  ];
  return <DateRangeChips {...props} ranges={ranges} />;
}
