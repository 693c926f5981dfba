/*
 * Breaks a report answer into period labels, extra totals and a list of tables, with the main
 * table first and the sections after it.
 */
import type { ReportResult } from '@mirvo/domain/api/reports.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import { reportColumnLabel, reportSectionTitle } from '#topics/reports/labels.ts';
import { reportPeriodLabel } from '#topics/reports/periods.ts';

function extraReportTotals({ columns, totals }: ReportResult) {
  // Keeps numeric totals that have no column of their own, since the others can be shown under
  // their column in the table.
  return Object.entries(totals ?? {}).flatMap(([key, value]) =>
    typeof value === 'number' && !columns.some((column) => column.key === key) ? [{ key, value }] : [],
  );
}

/** What the screen and the paper both show of an answer. Tables without rows are left out. */
export function reportParts(answer: ReportResult) {
  const { code, columns, rows, totals, sections, meta } = answer;
  // Sections are reshaped to match the main table, so both can be drawn alike. The code and key
  // together give each section its own "at", and only the main table is grouped.
  const tables = [
    { title: null, at: code, groupBy: meta.groupBy, columns, rows, totals },
    ...sections.map(({ key, title, ...table }) => ({
      ...table,
      title: reportSectionTitle(code, key, title),
      at: `${code}_${key}`,
      groupBy: undefined,
    })),
  ];
  return {
    period: reportPeriodLabel(answer),
    comparison: reportPeriodLabel({ from: meta.from2, to: meta.to2 }),
    extras: extraReportTotals(answer).map(({ key, value }) => ({
      label: reportColumnLabel({ key, label: key }),
      value: formatCount(value),
    })),
    tables: tables.filter((table) => table.rows.length > 0),
  };
}

export type ReportParts = ReturnType<typeof reportParts>;
