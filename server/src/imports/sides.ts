import type { ImportMapping } from '@mirvo/domain/api/imports.ts';
import { NOT_IN_FILE } from '@mirvo/domain/imports.ts';
import type { FileRow } from './files/readWorkbook.ts';
import { readRupees } from './sheetRow.ts';
import { wordReader } from './words.ts';

export const BALANCE_FIELDS: readonly string[] = ['balance', 'udhaar', 'payable', 'advance'];

const readSide = wordReader(['dr', 'cr'], () => ({}), {
  dr: 'd, debit, receivable, to receive',
  cr: 'c, credit, payable, to pay',
});

/** An amount with the side of the account that is written before or behind it: "1,200 Dr", "Cr. 300". */
export function readSidedAmount(text: string): { amount: number; side?: 'dr' | 'cr' } | undefined {
  const words = text.match(/\p{L}+/gu) ?? [];
  const word = words.find((one) => readSide(one));
  const figure = word ? text.replace(new RegExp(`${word}\\.?`), '').trim() : text;
  const amount = readRupees(figure);
  return amount === undefined ? undefined : { amount, side: readSide(word ?? '') };
}

/** Many lists have "Dr" or "Cr" in a column of its own, under any heading. */
export function holdsSides(rows: readonly FileRow[], column: number): boolean {
  const texts = rows.flatMap(({ cells }) => cells[column] || []);
  return texts.length > 0 && texts.every(readSide);
}

/** Writes such sides behind the amounts that they stand beside. */
export function withSides(rows: readonly FileRow[], mapping: ImportMapping): readonly FileRow[] {
  const amounts = BALANCE_FIELDS.map((key) => mapping[key] ?? NOT_IN_FILE).filter((column) => column !== NOT_IN_FILE);
  if (amounts.length === 0) return rows;
  const mapped = new Set(Object.values(mapping));
  const width = Math.max(...rows.map(({ cells }) => cells.length));
  const besides = Array.from({ length: width }, (_, column) => column).filter(
    (column) => !mapped.has(column) && holdsSides(rows, column),
  );
  return besides.reduce((sided, column) => {
    // Of two amounts as near, a side belongs to the one before it.
    const distance = (amount: number) => Math.abs(column - amount + 0.1);
    const [beside = 0] = amounts.toSorted((a, b) => distance(a) - distance(b));
    // A blank can stand for the usual side, but says nothing where both are named.
    const named = new Set(rows.flatMap(({ cells }) => readSide(cells[column] ?? '') ?? []));
    const blank = named.size === 2 ? '?' : '';
    return sided.map((row) => {
      const amount = row.cells[beside];
      if (!amount || !readRupees(amount)) return row;
      return { ...row, cells: row.cells.with(beside, `${amount} ${row.cells[column] || blank}`.trim()) };
    });
  }, rows);
}
