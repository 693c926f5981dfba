/*
 * Turns one set of rows and column definitions into both a table for the screen and a block of
 * plain text for printing. The report builders go through it, so a column is defined once for
 * both.
 */
import type { ReactNode } from 'react';
import { t } from '#platform/messages.ts';
import type { ReportTableBlock } from '#topics/print/tableReport.ts';
import { columnTotal, WholesaleTable, type WholesaleTableProps } from '../kit/WholesaleTable.tsx';

/** One table of a report, for the screen and for the paper. */
export interface WholesaleReportTable {
  onScreen: ReactNode;
  printed: ReportTableBlock;
}

export function reportTable<Row>(
  rows: readonly Row[],
  table: Omit<WholesaleTableProps<Row>, 'rows'> & { title?: string },
): WholesaleReportTable {
  const { title, alert } = table;
  // Callers can write a condition in front of a column, which leaves false in the list. It has to
  // go before the steps below, which match headers, cells and totals by position.
  const columns = table.columns.filter((column) => column !== false);
  // A column without a total gives an empty string. If all are empty, no totals row is printed;
  // otherwise the word for total replaces the first cell, so a sum in the first column would be
  // lost on paper.
  const totals = columns.map((column) => columnTotal(column, rows) ?? '');
  return {
    onScreen: <WholesaleTable rows={rows} columns={columns} alert={alert} />,
    printed: {
      title,
      headers: columns.map((column) => column.label),
      numeric: columns.map((column) => column.num ?? false),
      rows: rows.map((row) => columns.map((column) => column.text(row) ?? '')),
      totals: totals.some(Boolean) ? totals.with(0, t('common.total')) : null,
    },
  };
}
