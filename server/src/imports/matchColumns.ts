import type { ImportColumn, ImportMapping, ImportSheetLayout } from '@mirvo/domain/api/imports.ts';
import { IMPORT_KINDS, NOT_IN_FILE, SIZE_FIELD_PREFIX, type ImportKindKey } from '@mirvo/domain/imports.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { sizeScales } from '#masters/records.ts';
import { sizeReader, type SizeReader } from './articles/sizes.ts';
import { type FieldKey, headingReader, importFields, proposedColumn, soldOnCredit } from './fields.ts';
import { MAX_ROWS, type FileRow, type FileSheet } from './files/readWorkbook.ts';
import type { UploadedSheet } from './records.ts';
import { BALANCE_FIELDS, holdsSides } from './sides.ts';
import { wordReader } from './words.ts';

/** Lists from other software begin with a few lines of shop name, title and period. */
const HEADING_SEARCH_ROWS = 20;

export type Matching = Pick<UploadedSheet, 'columns' | 'mapping'>;

export const isMatched = (mapping: ImportMapping, key: string) => (mapping[key] ?? NOT_IN_FILE) !== NOT_IN_FILE;

/** The fields' columns as chosen, and the size columns, which nobody chooses. */
export function completeMapping(shop: ShopContext, kind: ImportKindKey, { columns, mapping }: Matching): ImportMapping {
  const fields = importFields(shop, kind).map(({ key }) => [key, mapping[key] ?? NOT_IN_FILE] as const);
  const chosen = fields.map(([, index]) => index).filter((index) => index !== NOT_IN_FILE);
  if (new Set(chosen).size < chosen.length || chosen.some((index) => !columns[index] || columns[index].size))
    throw refusal('IMPORT_MAPPING_INVALID');
  const sizes = columns.flatMap(({ index, size }) => (size ? [[SIZE_FIELD_PREFIX + size, index] as const] : []));
  return Object.fromEntries([...fields, ...sizes]);
}

/** One heading that looks like a size may be anything; two make a stock sheet. */
function markSizes(columns: ImportColumn[], readSize: SizeReader): ImportColumn[] {
  const marked = columns.map((column) => ({ ...column, size: readSize(column.header) }));
  const sizes = marked.flatMap(({ size }) => size ?? []);
  if (sizes.length < 2) return columns;
  // Two columns of one size: the pairs of one of them would be lost.
  if (new Set(sizes).size < sizes.length) throw refusal('SIZE_SCALE_DUPLICATE');
  return marked;
}

interface Reading {
  fieldOf: (text: string) => FieldKey | undefined;
  /** Only a list of articles has sizes. */
  readSize: SizeReader;
}

/** What sizes may stand below: one heading for all of them, or none. */
const OVER_SIZES: readonly (FieldKey | undefined)[] = [undefined, 'size', 'sizes', 'qty'];

/** A line of headings names fields, beside words that are unknown here, or the sizes below one heading. */
function isMoreHeadings(heading: FileRow, next: FileRow, { fieldOf, readSize }: Reading): boolean {
  const hasSizes = heading.cells.some((text) => readSize(text));
  const found = { fields: 0, sizes: 0, words: 0, figures: 0 };
  for (const [column, text] of next.cells.entries()) {
    const above = heading.cells[column] ?? '';
    const isBelow = OVER_SIZES.includes(fieldOf(above));
    if (fieldOf(text)) found.fields++;
    else if (readSize(text) && isBelow && !hasSizes) found.sizes++;
    else if (/\d/.test(text)) found.figures++;
    // Beside "Quantity" below "Closing balance", "Rate" and "Value" stand below nothing.
    else if (text && above) found.words++;
  }
  const { fields, sizes, words, figures } = found;
  return figures === 0 && (fields > words || (words === 0 && sizes > 1));
}

/** Some lists spread their headings over several rows, with "Debit" and "Credit" below "Closing balance". */
function withHeadingsBelow(heading: FileRow, below: readonly FileRow[], reading: Reading): FileRow {
  const [next, ...further] = below;
  if (!next || !isMoreHeadings(heading, next, reading)) return heading;
  const width = Math.max(heading.cells.length, next.cells.length);
  const cells = Array.from({ length: width }, (_, column) => {
    const [above = '', text = ''] = [heading.cells[column], next.cells[column]];
    return text && !(reading.readSize(above) && !reading.readSize(text)) ? text : above;
  });
  return withHeadingsBelow({ row: next.row, cells }, further, reading);
}

/**
 * Of several figures of one account, the last is what remains of the others: "Udhaar, Jama, Baki", "Total, Paid, Due",
 * "Debit, Credit, Closing balance". Only debits beside credits count together.
 */
function withoutTurnover(fields: readonly (FieldKey | undefined)[]): readonly (FieldKey | undefined)[] {
  const isFigure = (key?: FieldKey) => key !== undefined && BALANCE_FIELDS.includes(key);
  const at = fields.findLastIndex(isFigure);
  const last = fields[at];
  const before = fields.slice(0, at).filter(isFigure);
  const sides = before.filter((key) => key !== 'balance');
  const isPaired = last === 'advance' || (sides.some((key) => key === last) && sides.length % 2 === 1);
  if (isPaired || before.every((key) => key === 'advance')) return fields;
  return fields.map((key, column) => (isFigure(key) && column !== at ? undefined : key));
}

const lineText = ({ cells }: FileRow) => cells.join('\n');

/** Customers and suppliers may stand on two sheets of one file, under the same headings. */
const readKind = wordReader(IMPORT_KINDS, ({ imports }) => imports.kinds, {
  customers: 'customer, debtors, sundry debtors',
  suppliers: 'supplier, vendors, creditors, sundry creditors',
});

/** Finds the row, in the named sheet or in any, that names the most fields, and proposes a column for each. */
export function matchSheet(
  shop: ShopContext,
  kind: ImportKindKey,
  workbook: readonly FileSheet[],
  sheetName?: string,
): UploadedSheet {
  const own = workbook.filter(({ name, rows }) => readKind(name) === kind && rows.length > 1);
  const offered =
    sheetName === undefined && own.length > 0 ? own : workbook.filter(({ name }) => name === (sheetName ?? name));
  if (offered.length === 0) throw refusal('IMPORT_SHEET_NOT_FOUND');
  const fieldOf = headingReader(kind);
  const readSize = kind === 'articles' ? sizeReader(sizeScales.list(shop)) : () => undefined;
  const [best] = offered
    .flatMap((sheet) =>
      sheet.rows.slice(0, HEADING_SEARCH_ROWS).map((row, index) => {
        const heading = withHeadingsBelow(row, sheet.rows.slice(index + 1), { fieldOf, readSize });
        const named = soldOnCredit(heading.cells.map(fieldOf), heading.cells);
        const hasSizes = heading.cells.filter((text) => readSize(text)).length > 1;
        return { sheet, heading, named, score: new Set(named.filter(Boolean)).size + Number(hasSizes) };
      }),
    )
    .toSorted((a, b) => b.score - a.score);

  // A printed report repeats its titles on every page.
  const titles = new Set(best?.sheet.rows.filter(({ row }) => row < best.heading.row).map(lineText));
  const rows = best?.sheet.rows.filter((row) => row.row > best.heading.row && !titles.has(lineText(row))) ?? [];
  if (!best || rows.length === 0) throw refusal('IMPORT_NO_ROWS');
  const count = rows.length + best.sheet.further;
  if (count > MAX_ROWS) throw refusal('IMPORT_TOO_MANY_ROWS', { rows: count, max: MAX_ROWS });

  const { sheet, heading, named } = best;
  const width = Math.max(heading.cells.length, ...rows.map(({ cells }) => cells.length));
  const plain = Array.from({ length: width }, (_, index) => ({ index, header: heading.cells[index] ?? '' }));
  const columns = markSizes(plain, readSize);
  const fields = withoutTurnover(named.map((key, column) => (holdsSides(rows, column) ? undefined : key)));
  const proposed = fields.flatMap((key) => (key ? [[key, proposedColumn(fields, key)] as const] : []));
  return {
    sheet: sheet.name,
    sheets: workbook.map(({ name }) => name),
    headerRow: heading.row,
    columns,
    mapping: completeMapping(shop, kind, { columns, mapping: Object.fromEntries(proposed) }),
    rows,
  };
}

export function articleLayoutOf({ columns, mapping }: Matching): ImportSheetLayout {
  if (columns.some(({ size }) => size)) return 'WIDE_STOCK';
  return isMatched(mapping, 'size') ? 'VARIANT_ROWS' : 'ARTICLE_ROWS';
}

/** A stock sheet may name articles that the shop has by their number alone; its new articles are asked row by row. */
export function missingFields(shop: ShopContext, kind: ImportKindKey, sheet: Matching): string[] {
  if (articleLayoutOf(sheet) === 'WIDE_STOCK' && isMatched(sheet.mapping, 'articleNo')) return [];
  return importFields(shop, kind)
    .filter(({ key, required }) => required && !isMatched(sheet.mapping, key))
    .map(({ key }) => key);
}
