import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import type { ReactNode } from 'react';

type Figure = number | null | undefined;

interface ColumnFrame {
  header: ReactNode;
  width?: number | string;
  bold?: boolean;
  noWrap?: boolean;
  /** Left out on a phone. */
  wideOnly?: boolean;
}

interface ContentColumn<Row> extends ColumnFrame {
  cell: (row: Row, index: number) => ReactNode;
  align?: 'left' | 'center' | 'right';
  footer?: ReactNode;
}

interface FigureFrame extends ColumnFrame {
  /** `true` adds up the rows shown; a figure is shown as given (the server's total of all pages). */
  total?: true | Figure;
}

interface MoneyColumn<Row> extends FigureFrame {
  money: (row: Row) => Figure;
  decimals?: 0 | 2;
}

interface CountColumn<Row> extends FigureFrame {
  count: (row: Row) => Figure;
}

export type Column<Row> = ContentColumn<Row> | MoneyColumn<Row> | CountColumn<Row>;

/** A column that does not apply may be left in the list as `condition && { … }`. */
export type Columns<Row> = readonly (Column<Row> | false | null | undefined)[];

/** Turns a money or count column into the plain column that shows it. */
export function toContentColumn<Row>(column: Column<Row>, rows: readonly Row[]): ContentColumn<Row> {
  if ('cell' in column) return column;
  const read = 'money' in column ? column.money : column.count;
  const format = (figure: Figure) => ('money' in column ? formatRupees(figure, column.decimals) : formatCount(figure));
  const total = column.total === true ? sumOf(rows, (row) => read(row) ?? 0) : column.total;
  return {
    ...column,
    align: 'right',
    noWrap: true,
    cell: (row) => format(read(row)),
    footer: total == null ? undefined : format(total),
  };
}
