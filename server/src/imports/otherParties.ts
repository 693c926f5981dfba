import { IMPORT_KINDS, type ImportKindKey } from '@mirvo/domain/imports.ts';
import type { FileRow } from './files/readWorkbook.ts';
import { holdsMostly } from './sides.ts';
import { wordReader } from './words.ts';

/** What a sheet, a title or a heading says of the parties that it lists. */
export const readKind = wordReader(IMPORT_KINDS, ({ imports }) => imports.kinds, {
  customers: 'customer, customer name, debtors, sundry debtors',
  suppliers: 'supplier, supplier name, vendors, creditors, sundry creditors',
});

/**
 * Accountants keep customers and suppliers in one sheet: one below the other, side by side, or with the kind in a column of
 * its own. What the shop owes must not come in as udhaar.
 */
export function withoutOtherParties(kind: ImportKindKey, rows: FileRow[]): FileRow[] {
  if (kind === 'articles') return rows;
  const width = Math.max(0, ...rows.map(({ cells }) => cells.length));
  const kindColumns = Array.from({ length: width }, (_, column) => holdsMostly(rows, column, readKind));
  let titles: { column: number; of: ImportKindKey }[] = [];
  return rows.flatMap(({ row, cells }) => {
    const named = cells.flatMap((text, column) => {
      const of = readKind(text);
      return of ? { column, of } : [];
    });
    const beginsWithKind = named[0]?.column === cells.findIndex(Boolean);
    const isDivided = new Set(named.map(({ of }) => of)).size > 1;
    if (beginsWithKind || isDivided || named.some(({ column }) => kindColumns[column])) titles = named;
    const kindAt = (at: number) => (titles.findLast(({ column }) => column <= at) ?? titles[0])?.of ?? kind;
    const own = cells.map((text, at) => (kindAt(at) === kind ? text : ''));
    return own.some(Boolean) ? { row, cells: own } : [];
  });
}
