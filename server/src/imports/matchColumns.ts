import type { ImportColumn, ImportMapping, ImportSheetLayout } from '@mirvo/domain/api/imports.ts';
import { NOT_IN_FILE, SIZE_FIELD_PREFIX, type ImportKindKey } from '@mirvo/domain/imports.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { sizeScales } from '#masters/records.ts';
import { sizeReader, type SizeReader } from './articles/sizes.ts';
import { type FieldKey, headingReader, importFields, proposedColumn, soldOnCredit } from './fields.ts';
import { MAX_ROWS, type FileRow, type FileSheet } from './files/readWorkbook.ts';
import { findHeading, underOneHeading } from './headings.ts';
import { readKind, withoutOtherParties } from './otherParties.ts';
import type { UploadedSheet } from './records.ts';
import { BARCODE } from './sheetRow.ts';
import { BALANCE_FIELDS, holdsSides } from './sides.ts';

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

/** Some programs give each size of an article a code of its own, which is then no article number. */
function withCodesOfSizes(
  fields: readonly (FieldKey | undefined)[],
  headings: readonly string[],
  rows: readonly FileRow[],
  readSize: SizeReader,
): readonly (FieldKey | undefined)[] {
  const columnOf = (key: FieldKey) => proposedColumn(fields, headings, key);
  const [code, size, name] = [columnOf('articleNo'), columnOf('size'), columnOf('name')];
  const names = [columnOf('brand'), name];
  const sizes = rows.filter(({ cells }) => cells[code] && readSize(cells[size] ?? ''));
  const count = (columns: number[]) =>
    new Set(sizes.map(({ cells }) => columns.map((column) => cells[column]).join('\n'))).size;
  const areOfSizes =
    name >= 0 &&
    !fields.includes('barcode') &&
    count([code]) === sizes.length &&
    count([...names, columnOf('colour'), size]) === sizes.length &&
    count(names) * 2 <= sizes.length;
  if (!areOfSizes || sizes.length === 0) return fields;
  const areBarcodes = sizes.every(({ cells }) => BARCODE.test(cells[code]?.toUpperCase() ?? ''));
  return fields.with(code, areBarcodes ? 'barcode' : undefined);
}

/** Finds the headings, in the named sheet or in any, and proposes a column for each field. */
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
  const reading = { fieldOf, readSize };
  const sheets = offered.map((sheet) => ({ ...sheet, rows: withoutOtherParties(kind, sheet.rows) }));
  const best = findHeading(sheets, reading);
  const { headings, rows } = best
    ? underOneHeading(best.sheet.rows, best.heading, reading)
    : { headings: [], rows: [] };
  if (!best || rows.length === 0) {
    const isOfOthers = sheets.some((sheet, at) => sheet.rows.length < (offered[at]?.rows.length ?? 0));
    throw refusal(isOfOthers ? 'IMPORT_OTHER_KIND' : 'IMPORT_NO_ROWS');
  }
  const count = rows.length + best.sheet.further;
  if (count > MAX_ROWS) throw refusal('IMPORT_TOO_MANY_ROWS', { rows: count, max: MAX_ROWS });

  const { sheet, heading } = best;
  const named = soldOnCredit(headings.map(fieldOf), headings);
  const columns = markSizes(
    headings.map((header, index) => ({ index, header })),
    readSize,
  );
  const known = withoutTurnover(named.map((key, column) => (holdsSides(rows, column) ? undefined : key)));
  const fields = withCodesOfSizes(known, headings, rows, readSize);
  const proposed = fields.flatMap((key) => (key ? [[key, proposedColumn(fields, headings, key)] as const] : []));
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

/** Whether most rows have words in a column that nothing is read from. Those of a supplier are no names of articles. */
function mayHoldNames({ columns, mapping, rows }: UploadedSheet): boolean {
  const used = new Set(Object.values(mapping));
  const ofSupplier = headingReader('suppliers');
  return columns
    .filter(({ index, header }) => !used.has(index) && !ofSupplier(header))
    .some(
      ({ index }) => rows.filter(({ cells }) => /[\p{L}\p{M}]{3}/u.test(cells[index] ?? '')).length * 2 > rows.length,
    );
}

/**
 * Many shops know an article by its number alone. A stock sheet may name those that the shop has; its new articles are
 * asked row by row.
 */
export function missingFields(shop: ShopContext, kind: ImportKindKey, sheet: UploadedSheet): string[] {
  const isNumbered = isMatched(sheet.mapping, 'articleNo');
  if (isNumbered && articleLayoutOf(sheet) === 'WIDE_STOCK') return [];
  return importFields(shop, kind)
    .filter(({ key, required }) => required && !isMatched(sheet.mapping, key))
    .filter(({ key }) => key !== 'name' || !isNumbered || mayHoldNames(sheet))
    .map(({ key }) => key);
}
