/*
 * Turns a preset into a date range, and a report's own dates into the text of its period. Ranges
 * include both ends and, except for `lastMonth`, run up to today.
 */
import type { ReportResult } from '@mirvo/domain/api/reports.ts';
import {
  addMonths,
  financialYearOf,
  monthEnd,
  monthStartIst,
  todayIst,
  weekStartIst,
  type DateRange,
} from '@mirvo/domain/dates.ts';
import { t } from '#platform/messages.ts';
import { formatDate } from '#ui/format.ts';

export const REPORT_DATE_PRESETS = ['today', 'thisWeek', 'thisMonth', 'lastMonth', 'thisFy'] as const;
export type DatePreset = (typeof REPORT_DATE_PRESETS)[number];

export function reportPresetRange(preset: DatePreset, today = todayIst()): DateRange {
  // A month without a day: 2026-01-15 gives 2025-12, and so the range 2025-12-01 to 2025-12-31.
  const lastMonth = addMonths(today, -1);
  const ranges: Record<DatePreset, DateRange> = {
    today: { from: today, to: today },
    thisWeek: { from: weekStartIst(today), to: today },
    thisMonth: { from: monthStartIst(today), to: today },
    lastMonth: { from: `${lastMonth}-01`, to: monthEnd(lastMonth) },
    thisFy: { from: financialYearOf(today).start, to: today },
  };
  return ranges[preset];
}

export function reportPeriodLabel({ from, to, asOf }: Pick<ReportResult, 'from' | 'to' | 'asOf'>): string {
  // A full range goes before `asOf`, and a result with neither gets an empty text.
  if (from && to) return from === to ? formatDate(from) : `${formatDate(from)} – ${formatDate(to)}`;
  return asOf ? t('reports.asOn', { date: formatDate(asOf) }) : '';
}
