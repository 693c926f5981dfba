import writeXlsxFile, { type Cell, type CellObject } from 'write-excel-file/node';
import { afterCommit, fileAnswer } from './answers.ts';

/** How a column's numbers are stored (paise, basis points, thousandths) and how the sheet shows them. */
const FIGURES: Partial<Record<string, { scale: number; format?: string }>> = {
  money: { scale: 100, format: '#,##0.00' },
  bp: { scale: 10_000, format: '0.00%' },
  qty: { scale: 1000 },
};

export type SheetValue = string | number | null | undefined;

export interface Sheet {
  name: string;
  /** Lines above the table: the shop, the period. */
  heading?: readonly string[];
  /** `type` is a report's column type; `money`, `bp`, `qty` and `date` convert their values, any other leaves them. */
  columns: readonly { label: string; type?: string }[];
  rows: readonly (readonly SheetValue[])[];
  totals?: readonly SheetValue[];
}

// oxlint-disable-next-line no-control-regex -- XML cannot hold these, and one of them makes the whole file unreadable.
export const NOT_IN_XML = /[\0-\x08\v\f\x0e-\x1f\ufffe\uffff]/g;

/** A text is stored as a text, whatever it begins with: a name typed as "=1+1" never becomes a formula. */
function cellOf(value: SheetValue, type = 'text', style: CellObject = {}): Cell {
  if (value == null || value === '') return null;
  if (typeof value === 'number') {
    const { scale = 1, format } = FIGURES[type] ?? {};
    return { ...style, type: Number, value: value / scale, format };
  }
  if (type === 'date' && /^\d{4}-\d\d-\d\d$/.test(value))
    return { ...style, type: Date, value: new Date(value), format: 'dd-mm-yyyy', align: 'left' };
  return { ...style, type: String, value: value.replace(NOT_IN_XML, ''), format: '@' };
}

const BOLD: CellObject = { fontWeight: 'bold' };
const HEAD: CellObject = { ...BOLD, backgroundColor: '#F6EEE6' };

function sheetOf({ name, heading = [], columns, rows, totals }: Sheet) {
  const rowOf = (values: readonly SheetValue[], style?: CellObject) =>
    columns.map(({ type }, index) => cellOf(values[index], type, style));
  const top = heading.length > 0 ? [...heading.map((line) => [cellOf(line, 'text', BOLD)]), []] : [];
  const widthOf = (label: string, index: number) =>
    Math.min(40, 2 + Math.max(10, label.length, ...rows.slice(0, 200).map((row) => String(row[index] ?? '').length)));
  return {
    sheet: name.replace(/[[\]\\/:*?]/g, ' ').slice(0, 31),
    columns: columns.map(({ label }, index) => ({ width: widthOf(label, index) })),
    stickyRowsCount: top.length + 1,
    data: [
      ...top,
      columns.map(({ label }) => cellOf(label, 'text', HEAD)),
      ...rows.map((row) => rowOf(row)),
      ...(totals ? [rowOf(totals, BOLD)] : []),
    ],
  };
}

/** A route's answer: an Excel file of these sheets, written once the transaction is over. */
export function spreadsheetAnswer(fileName: string, sheets: readonly Sheet[]) {
  return afterCommit(async () =>
    fileAnswer({
      name: fileName,
      type: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
      body: await writeXlsxFile(sheets.map(sheetOf)).toBuffer(),
    }),
  );
}
