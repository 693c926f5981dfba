/*
 * Draws a report's rows as a table that is sorted by clicks on its headings, with an optional
 * totals row. `ReportTable` deals with the empty case and hands the rest to `SortableTable`, which
 * picks the columns, sorts all rows and draws the first part of them, with `ShowMore` below. The
 * sort is local state; headings, cell texts and links come from the shared helpers, which the
 * printed table uses for its texts as well.
 */
import type { ReportColumn, ReportRow } from '@mirvo/domain/api/reports.ts';
import { isNumericColumn } from '@mirvo/domain/reports.ts';
import Table from '@mui/material/Table';
import TableCell from '@mui/material/TableCell';
import TableContainer from '@mui/material/TableContainer';
import TableHead from '@mui/material/TableHead';
import TableSortLabel from '@mui/material/TableSortLabel';
import { useMemo, useState, type CSSProperties } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { plainText } from '#platform/plainText.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { ShowMore } from '#ui/ShowMore.tsx';
import { useShownPart } from '#ui/shownPart.ts';
import { CELL_PADDING, TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { formatReportCell, reportRowLink } from './cells.ts';
import { reportColumnLabel, type TableContext } from './labels.ts';
import { SizeCountChips } from './SizeCountChips.tsx';
import { hideEmptyNumericColumns, nextSort, sortRows, totalsRow, type ReportSort } from './tables.ts';

/**
 * Besides the data it takes `at` and `groupBy`, which here affect nothing but the headings' texts.
 */
interface Props extends TableContext {
  columns: readonly ReportColumn[];
  rows: readonly ReportRow[];
  totals?: ReportRow | null;
  empty?: string;
  /** Keeps the numeric columns that no row fills. */
  keepEmpty?: boolean;
}

const REPORT_TABLE_FIRST_ROWS = 100;
const MORE_ROWS = 200;

const { border, brown, tableHead, success, alert, muted } = THEME_COLOURS;
/**
 * A verdict outside these three has no tone; `Cell` then sets no colour, and the text keeps the
 * one it inherits.
 */
const VERDICT_TONES: Partial<Record<string, string>> = { BUY_MORE: success, BUY_FEWER: alert, NO_SALES: muted };
const sellThroughVerdictTone = (verdict: unknown) => VERDICT_TONES[plainText(verdict)];

// The body is plain cells styled from here: thousands of styled components would take seconds to draw.
const TABLE = {
  ...TABULAR,
  '& th': { minWidth: { sm: 48 }, lineHeight: 1.3, verticalAlign: 'bottom' },
  '& td': {
    ...CELL_PADDING,
    fontSize: { xs: 13, sm: 13.5 },
    whiteSpace: 'nowrap',
    borderBottom: `1px solid ${border}`,
  },
  // Set this close, a dozen columns fit the counter's screen.
  '& tr > :not(:first-of-type)': { pl: { sm: 0.5 } },
  '& td.figure': { textAlign: 'right' },
  '& td.text': { maxWidth: 260, overflow: 'hidden', textOverflow: 'ellipsis' },
  '& tbody tr:hover': { bgcolor: 'action.hover' },
  '& tbody tr:last-child td': { borderBottom: 0 },
  '& a': { color: brown, fontWeight: 600, textDecoration: 'none', '&:hover': { textDecoration: 'underline' } },
  '& tfoot td': {
    position: 'sticky',
    bottom: 0,
    fontWeight: 700,
    bgcolor: tableHead,
    borderBottom: 0,
    borderTop: `1px solid ${border}`,
  },
};

/**
 * Numeric columns share the class `figure`, which aligns right. The others use their type as the
 * class, and of those `text` has a style above: a width limit with an ellipsis.
 */
const cellClass = (column: ReportColumn) => (isNumericColumn(column) ? 'figure' : column.type);

function Cell({ column, row }: { column: ReportColumn; row: ReportRow }) {
  const link = reportRowLink(column, row);
  // On screen, sizes become chips; the printed table writes the same value as text through
  // `formatReportCell`.
  const content = column.type === 'sizes' ? <SizeCountChips sizes={row[column.key]} /> : formatReportCell(column, row);
  const style: CSSProperties | undefined =
    column.key === 'verdict' ? { fontWeight: 700, color: sellThroughVerdictTone(row.verdict) } : undefined;
  return (
    <td className={cellClass(column)} style={style}>
      {link ? <Link to={link}>{content}</Link> : content}
    </td>
  );
}

export function ReportTable({ empty, ...table }: Props) {
  const t = useT();
  // `SortableTable` is mounted only while there are rows, so a report that comes back empty also
  // forgets the chosen sort.
  return table.rows.length === 0 ? <EmptyState title={empty ?? t('reports.noRows')} /> : <SortableTable {...table} />;
}

function SortableTable({ columns, rows, totals, keepEmpty, at, groupBy }: Props) {
  const [sort, setSort] = useState<ReportSort | null>(null);
  // Limits what is drawn, not what is sorted: the slice is taken after sorting, so with 500 rows
  // sorted by highest pairs, the first rows drawn are the highest of all 500.
  const part = useShownPart(rows.length, REPORT_TABLE_FIRST_ROWS, MORE_ROWS);
  // Depends on the data and `keepEmpty` alone, so sorting never changes which columns are shown.
  const visible = useMemo(
    () => (keepEmpty ? columns : hideEmptyNumericColumns(columns, rows)),
    [keepEmpty, columns, rows],
  );
  // With no sort, or with a key that new columns no longer have, this is `rows` itself in the
  // server's order.
  const sorted = useMemo(() => sortRows(rows, columns, sort), [rows, columns, sort]);
  // Built from the visible columns, so that each text lines up with its column by index. It is
  // null when none of them has a total, and then no footer is drawn.
  const footer = totalsRow(visible, totals);

  return (
    <>
      <TableContainer tabIndex={0} sx={{ maxHeight: '70vh', outlineOffset: -2 }}>
        <Table size="small" stickyHeader sx={TABLE}>
          <TableHead>
            <tr>
              {visible.map((column) => {
                // False for a column that is not sorted, which `sortDirection` takes as unsorted.
                // The label needs a real direction, hence its fallback to 'asc'.
                const direction = sort?.key === column.key && sort.direction;
                return (
                  <TableCell
                    key={column.key}
                    align={isNumericColumn(column) ? 'right' : 'left'}
                    sortDirection={direction}
                  >
                    <TableSortLabel
                      hideSortIcon
                      active={Boolean(direction)}
                      direction={direction || 'asc'}
                      onClick={() => setSort(nextSort(sort, column))}
                    >
                      {reportColumnLabel(column, { at, groupBy })}
                    </TableSortLabel>
                  </TableCell>
                );
              })}
            </tr>
          </TableHead>
          <tbody>
            {sorted.slice(0, part.shown).map((row, index) => (
              <tr key={index}>
                {visible.map((column) => (
                  <Cell key={column.key} column={column} row={row} />
                ))}
              </tr>
            ))}
          </tbody>
          {footer && (
            <tfoot>
              <tr>
                {visible.map((column, index) => (
                  <td key={column.key} className={cellClass(column)}>
                    {footer[index]}
                  </td>
                ))}
              </tr>
            </tfoot>
          )}
        </Table>
      </TableContainer>
      <ShowMore part={part} />
    </>
  );
}
