import { type Content, html, type Html, isBlank } from './html.ts';

export interface Column<Row> {
  head: Content;
  cell: (row: Row, index: number) => Content;
  /** `r` for figures (right-aligned, never wrapped), `c` to centre, `b` for bold, `whole` to keep on one line. */
  className?: string;
  /** What the closing row shows under this column. */
  total?: Content;
}

interface GridTable<Row> {
  /** A column that does not apply may be given as `false`. */
  columns: readonly (Column<Row> | false)[];
  rows: readonly Row[];
  /** Stands in the closing row, across the columns before the first total. */
  totalLabel?: Content;
  /** A row before the others, with its value in the last column: a balance brought forward. */
  openingRow?: readonly [label: Content, value: Content];
  className?: string;
  /** What stands below on the same sheet as the last row, which browsers see to only within a table. */
  under?: Content;
}

/** Neighbouring columns without a total share one cell. */
function closingRow<Row>(columns: Column<Row>[], label: Content): Content {
  if (isBlank(label) && columns.every((column) => column.total === undefined)) return null;
  const cells = columns.map((column, index) => {
    if (column.total !== undefined) return html`<td class="${column.className}">${column.total}</td>`;
    if (index > 0 && columns[index - 1]?.total === undefined) return null;
    const span = columns.slice(index).findIndex((later) => later.total !== undefined);
    return html`<td class="label" colspan="${span < 0 ? columns.length - index : span}">${index === 0 && label}</td>`;
  });
  return html`<tr class="closing b">
    ${cells}
  </tr>`;
}

/** A ruled table. Its head repeats on every page; the closing row is no `tfoot`, so it prints only once. */
export function gridTable<Row>({ columns, rows, totalLabel, openingRow, className, under }: GridTable<Row>): Html {
  const shown = columns.filter((column) => column !== false);
  const head = shown.map((column) => html`<th class="${column.className}">${column.head}</th>`);
  const opening =
    openingRow &&
    html`<tr class="closing b">
      <td class="label" colspan="${shown.length - 1}">${openingRow[0]}</td>
      <td class="r">${openingRow[1]}</td>
    </tr>`;
  const body = rows.map((row, index) => {
    const cells = shown.map((column) => html`<td class="${column.className}">${column.cell(row, index)}</td>`);
    return html`<tr>
      ${cells}
    </tr>`;
  });
  const last =
    !isBlank(under) &&
    html`<tr class="under">
      <td colspan="${shown.length}">${under}</td>
    </tr>`;
  return html`<table class="grid ${className}">
    <thead>
      <tr>
        ${head}
      </tr>
    </thead>
    <tbody>
      ${opening}${body}${closingRow(shown, totalLabel)}${last}
    </tbody>
  </table>`;
}

/** The "#" column, counting from 1. */
export const SERIAL_COLUMN: Column<unknown> = { head: '#', className: 'c whole', cell: (_, index) => index + 1 };

/** A label, its value and perhaps a class for the row. A row that does not apply may be given as `false`. */
export type ValueRow = readonly [label: Content, value: Content, className?: string] | false;

/** The rows that have a value. */
export function filledRows(rows: readonly ValueRow[]): Exclude<ValueRow, false>[] {
  return rows.filter((row) => row !== false).filter(([, value]) => !isBlank(value));
}

/** Labels at the left and values at the right; rows without a value are left out, and so is a table without rows. */
export function valueTable(
  rows: readonly ValueRow[],
  classes: { table: string; label?: string; value: string },
): Content {
  const body = filledRows(rows).map(
    ([label, value, className]) =>
      html`<tr class="${className}">
        <td class="${classes.label}">${label}</td>
        <td class="${classes.value}">${value}</td>
      </tr>`,
  );
  return (
    body.length > 0 &&
    html`<table class="${classes.table}">
      ${body}
    </table>`
  );
}
