import { readFileSync } from 'node:fs';
import { sumOf } from '@mirvo/domain/gst.ts';
import { oneForm, toLatinDigits } from '@mirvo/domain/text.ts';
import { unzipSync, zipSync } from 'fflate';
import readXlsxFile from 'read-excel-file/node';
import { Refusal, refusal } from '#core/refusal.ts';
import type { UploadedFile } from '#core/route.ts';
import { readCsv } from './readCsv.ts';
import { withShownSides } from './shownSides.ts';

/** A row that is not empty, with its number in the spreadsheet. */
export interface FileRow {
  row: number;
  cells: string[];
}

export interface FileSheet {
  name: string;
  rows: FileRow[];
  /** Rows beyond those kept, which are more than can be imported: only their number is told. */
  further: number;
}

export const MAX_ROWS = 20_000;
const KEPT_ROWS = MAX_ROWS + 100;

export const MAX_COLUMNS = 200;
const MAX_UNPACKED_BYTES = 120 * 1024 * 1024;
const MAX_CELLS = 30_000_000;
/** Above what any file that may be uploaded holds, unless its cells share their texts. */
const MAX_CHARACTERS = 30_000_000;

const ZIP_SIGNATURE = '504b0304';
const XLS_SIGNATURE = 'd0cf11e0';

function cellText(value: unknown): string {
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? '?' : value.toISOString().slice(0, 10);
  // Fifteen digits are what Excel shows: a formula's 499.99999999999994 is 500.
  if (typeof value === 'number') return String(Number(value.toPrecision(15)));
  if (typeof value === 'boolean') return String(value);
  return typeof value === 'string'
    ? toLatinDigits(oneForm(value))
        .replace(/[\s\p{Cc}]+/gu, ' ')
        .trim()
    : '';
}

const isFilled = (value: unknown) => (typeof value === 'string' ? /[^\s\p{Cc}]/u.test(value) : cellText(value) !== '');

function sheetOf(name: string, lines: Iterable<readonly unknown[]>): FileSheet {
  const rows: FileRow[] = [];
  let [row, further, characters] = [0, 0, 0];
  for (const line of lines) {
    row++;
    const values = line.slice(0, MAX_COLUMNS);
    if (rows.length === KEPT_ROWS) {
      if (values.some(isFilled)) further++;
      continue;
    }
    characters += sumOf(values, (value) => (typeof value === 'string' ? value.length : 0));
    if (characters > MAX_CHARACTERS) throw refusal('IMPORT_FILE_TOO_LARGE');
    const cells = values.map(cellText);
    const width = cells.findLastIndex(Boolean) + 1;
    if (width > 0) rows.push({ row, cells: cells.slice(0, width) });
  }
  return { name, rows, further };
}

/** The reader fills the whole rectangle up to a sheet's farthest cell, however few cells the file holds. */
function cellsSpanned(xml: string): number {
  let [rows, columns] = [0, 1];
  for (const [, letters = '', row] of xml.matchAll(/\sr\s*=\s*["']([A-Z]*)(\d+)/g)) {
    const column = letters.split('').reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0);
    [rows, columns] = [Math.max(rows, Number(row)), Math.max(columns, column)];
  }
  return rows * columns;
}

/** The reader takes a failed formula for an empty cell, which would import a balance of #REF! as none. */
const withErrorsAsText = (xml: string) => xml.replaceAll(' t="e"', ' t="str"');

/**
 * A small workbook can unpack to more than the server's memory. Its parts are unpacked here, no further than their
 * stated sizes, and packed anew, so that the reader gets exactly what was measured.
 */
function measured(bytes: Buffer): Buffer {
  let unpacked = 0;
  const parts = unzipSync(bytes, {
    filter({ name, size, originalSize }) {
      if (!/\.(xml|rels)$/.test(name)) return false;
      unpacked += Math.max(size, originalSize);
      if (unpacked > MAX_UNPACKED_BYTES) throw refusal('IMPORT_FILE_TOO_LARGE');
      return true;
    },
  });
  const texts = Object.entries(parts).map(([name, part]) => ({ name, xml: new TextDecoder().decode(part) }));
  if (sumOf(texts, ({ xml }) => cellsSpanned(xml)) > MAX_CELLS) throw refusal('IMPORT_FILE_TOO_LARGE');
  const repacked = withShownSides(texts).map(({ name, xml }) => [name, Buffer.from(withErrorsAsText(xml))] as const);
  return Buffer.from(zipSync(Object.fromEntries(repacked), { level: 0 }));
}

async function readXlsx(bytes: Buffer): Promise<FileSheet[]> {
  try {
    const sheets = await readXlsxFile(measured(bytes));
    return sheets.map(({ sheet, data }) => sheetOf(sheet, data));
  } catch (error) {
    throw error instanceof Refusal ? error : refusal('IMPORT_FILE_UNREADABLE');
  }
}

/** Every cell as trimmed text; a date reads yyyy-mm-dd. */
export async function readWorkbook({ name, path }: UploadedFile): Promise<FileSheet[]> {
  const bytes = readFileSync(path);
  const signature = bytes.toString('hex', 0, 4);
  if (signature === XLS_SIGNATURE || /\.xls$/i.test(name)) throw refusal('IMPORT_XLS_NOT_SUPPORTED');
  if (!/\.(xlsx|csv)$/i.test(name)) throw refusal('IMPORT_FILE_TYPE');
  if (signature === ZIP_SIGNATURE || /\.xlsx$/i.test(name)) return readXlsx(bytes);
  return [sheetOf('CSV', readCsv(bytes))];
}
