/*
 * Holds the table logic that needs no screen: which columns to show, the totals row and the sort
 * order. The screen table calls these steps one by one, while `buildReportTable` joins columns,
 * cell texts and totals for print and leaves out the sort. The rows and columns passed in are
 * never changed.
 */
import type { ReportColumn, ReportRow, ReportTableData } from '@mirvo/domain/api/reports.ts';
import { isNumericColumn, numberOrZero } from '@mirvo/domain/reports.ts';
import { t } from '#platform/messages.ts';
import { plainText } from '#platform/plainText.ts';
import type { ReportTableBlock } from '#topics/print/tableReport.ts';
import { formatReportCell, isEmptyCell } from './cells.ts';
import { reportColumnLabel, type TableContext } from './labels.ts';

export function hideEmptyNumericColumns(
  columns: readonly ReportColumn[],
  rows: readonly ReportRow[],
): readonly ReportColumn[] {
  // Without rows every numeric column would count as empty, and its heading would vanish.
  if (rows.length === 0) return columns;
  const hasFigure = ({ key }: ReportColumn) => rows.some((row) => !isEmptyCell(row[key]) && row[key] !== 0);
  return columns.filter((column) => !isNumericColumn(column) || hasFigure(column));
}

/** The texts of the totals row, or null when none of these columns has a total. */
export function totalsRow(columns: readonly ReportColumn[], totals: ReportRow | null | undefined): string[] | null {
  // `== null` lets a total of 0 through, so it is written as a figure.
  if (!totals || columns.every(({ key }) => totals[key] == null)) return null;
  return columns.map((column, index) => {
    if (totals[column.key] != null) return formatReportCell(column, totals);
    // The word stands in the first cell, and only when that column has no total of its own.
    return index === 0 ? t('common.total') : '';
  });
}

export interface ReportSort {
  key: string;
  direction: 'asc' | 'desc';
}

/** What a click on a heading leads to: figures start with the highest, and after that comes the server's order. */
export function nextSort(sort: ReportSort | null, column: ReportColumn): ReportSort | null {
  if (sort?.key !== column.key) return { key: column.key, direction: isNumericColumn(column) ? 'desc' : 'asc' };
  // Text goes from 'asc' to 'desc' and then to no sort; figures begin at 'desc', so their second
  // click already clears it.
  return sort.direction === 'asc' ? { ...sort, direction: 'desc' } : null;
}

/**
 * Compares runs of digits as numbers, so 'Size 9' comes before 'Size 10'.
 */
const NATURAL_ORDER = new Intl.Collator(undefined, { numeric: true });

export function sortRows(
  rows: readonly ReportRow[],
  columns: readonly ReportColumn[],
  sort: ReportSort | null,
): readonly ReportRow[] {
  const column = columns.find(({ key }) => key === sort?.key);
  if (!sort || !column) return rows;
  const { key, direction } = sort;
  const compare = isNumericColumn(column)
    ? (a: unknown, b: unknown) => numberOrZero(a) - numberOrZero(b)
    : (a: unknown, b: unknown) => NATURAL_ORDER.compare(plainText(a), plainText(b));
  // Descending swaps the arguments instead of reversing the result. As the sort is stable, rows
  // with equal values keep the server's order in both directions.
  return rows.toSorted((a, b) => (direction === 'asc' ? compare(a[key], b[key]) : compare(b[key], a[key])));
}

/** The table for paper: every row, in the server's order. */
export function buildReportTable(
  { columns, rows, totals }: ReportTableData,
  title: string | null,
  context?: TableContext,
): ReportTableBlock {
  // Headings, cells and totals are all built from this one list, which keeps them aligned by
  // index.
  const kept = hideEmptyNumericColumns(columns, rows);
  return {
    title,
    headers: kept.map((column) => reportColumnLabel(column, context)),
    numeric: kept.map(isNumericColumn),
    rows: rows.map((row) => kept.map((column) => formatReportCell(column, row))),
    totals: totalsRow(kept, totals),
  };
}
