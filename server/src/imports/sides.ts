import type { ImportMapping } from '@mirvo/domain/api/imports.ts';
import { NOT_IN_FILE } from '@mirvo/domain/imports.ts';
import type { FileRow } from './files/readWorkbook.ts';
import { readRupees } from './sheetRow.ts';
import { wordReader } from './words.ts';

export const BALANCE_FIELDS: readonly string[] = ['balance', 'udhaar', 'payable', 'advance'];

/** The two sides of an account, as other software names them. */
export const SIDES = {
  dr: "debit, receivable, to receive, to collect, you'll get, lena, लेना, পাওনা",
  cr: "credit, payable, to pay, you'll give, dena, देना, দেনা",
};
const readSide = wordReader(['dr', 'cr'], () => ({}), { dr: `d, ${SIDES.dr}`, cr: `c, ${SIDES.cr}` });

/** An amount with the side of the account that is written before or behind it: "1,200 Dr", "300 (Cr.)". */
export function readSidedAmount(text: string): { amount: number; side?: 'dr' | 'cr' } | undefined {
  const words = [...(text.match(/\p{L}[\p{L}\p{M}' ]+/gu) ?? []), ...(text.match(/[\p{L}\p{M}]+/gu) ?? [])];
  const word = words.find((one) => readSide(one));
  const figure = word ? text.replace(new RegExp(`\\(?${word}\\.?\\)?`), '').trim() : text;
  const amount = readRupees(figure);
  return amount === undefined ? undefined : { amount, side: readSide(word ?? '') };
}

export function holdsMostly(rows: readonly FileRow[], column: number, read: (text: string) => unknown): boolean {
  const texts = rows.flatMap(({ cells }) => cells[column] || []);
  return texts.filter(read).length > texts.length / 2;
}

/** Many lists have "Dr" or "Cr" in a column of its own, under any heading, which a printed report repeats. */
export const holdsSides = (rows: readonly FileRow[], column: number) => holdsMostly(rows, column, readSide);

/** Writes such sides behind the amounts that they stand beside. */
export function withSides(rows: readonly FileRow[], mapping: ImportMapping): readonly FileRow[] {
  const amounts = BALANCE_FIELDS.map((key) => mapping[key] ?? NOT_IN_FILE).filter((column) => column !== NOT_IN_FILE);
  if (amounts.length === 0) return rows;
  const mapped = new Set(Object.values(mapping));
  const width = Math.max(...rows.map(({ cells }) => cells.length));
  const besides = Array.from({ length: width }, (_, column) => column).filter(
    (column) => !mapped.has(column) && holdsSides(rows, column),
  );
  const withoutSides = rows.map((row) => ({
    ...row,
    cells: row.cells.map((text, column) => (besides.includes(column) ? '' : text)),
  }));
  // Of two amounts as near, a side belongs to the one before it.
  const distance = (side: number, amount: number) => Math.abs(side - amount - 0.1);
  return besides.reduce((sided, column) => {
    const [beside = 0] = amounts.toSorted((a, b) => distance(column, a) - distance(column, b));
    const [own] = besides.toSorted((a, b) => distance(a, beside) - distance(b, beside));
    // It stands beside a figure that nothing is read from, such as the opening balance.
    if (own !== column) return sided;
    // A blank can stand for the usual side, but says nothing where both are named.
    const named = new Set(rows.flatMap(({ cells }) => readSide(cells[column] ?? '') ?? []));
    const blank = named.size === 2 ? '?' : '';
    return sided.map((row, at) => {
      const amount = row.cells[beside];
      if (!amount || !readRupees(amount)) return row;
      return { ...row, cells: row.cells.with(beside, `${amount} ${rows[at]?.cells[column] || blank}`.trim()) };
    });
  }, withoutSides);
}
