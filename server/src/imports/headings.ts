import { refusal } from '#core/refusal.ts';
import type { SizeReader } from './articles/sizes.ts';
import type { FieldKey } from './fields.ts';
import { MAX_COLUMNS, type FileRow, type FileSheet } from './files/readWorkbook.ts';

export interface Reading {
  fieldOf: (text: string) => FieldKey | undefined;
  /** Only a list of articles has sizes. */
  readSize: SizeReader;
}

/** What a list lists. */
const ENTRY_FIELDS: readonly (FieldKey | undefined)[] = ['name', 'articleNo'];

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

/** No list spreads its headings over more. */
const HEADING_ROWS = 5;

/** Some lists spread their headings over several rows, with "Debit" and "Credit" below "Closing balance". */
function withHeadingsBelow(heading: FileRow, below: readonly FileRow[], reading: Reading): FileRow {
  const [next, ...further] = below;
  if (!next || !isMoreHeadings(heading, next, reading)) return heading;
  const width = Math.max(heading.cells.length, next.cells.length);
  const hasSizes = heading.cells.filter((text) => reading.readSize(text)).length > 1;
  const cells = Array.from({ length: width }, (_, column) => {
    const [above = '', text = ''] = [heading.cells[column], next.cells[column]];
    return text && !(hasSizes && reading.readSize(above) && !reading.readSize(text)) ? text : above;
  });
  return withHeadingsBelow({ row: next.row, cells }, further, reading);
}

const lineText = ({ cells }: FileRow) => cells.join('\n');
const filled = ({ cells }: FileRow) => cells.filter(Boolean).length;

/** How many fields a row names, all its sizes counting as one. */
function fieldsNamed({ cells }: FileRow, { fieldOf, readSize }: Reading): number {
  const fields = new Set(cells.flatMap((text) => fieldOf(text) ?? []));
  return fields.size + Number(cells.filter((text) => readSize(text)).length > 1);
}

/** A heading row names what it lists and something else, and holds no figures. */
function isHeading(row: FileRow, reading: Reading): boolean {
  return (
    row.cells.some((text) => ENTRY_FIELDS.includes(reading.fieldOf(text))) &&
    !row.cells.some((text) => /^\d[\d,.]*$/.test(text) && !reading.readSize(text)) &&
    fieldsNamed(row, reading) > 1
  );
}

/** Lists from other software begin with a few lines of shop name, title and period. */
const HEADING_SEARCH_ROWS = 20;

/**
 * The row that names the most fields, in any of the sheets. A later block may name more than the first, whose entries must
 * not be lost, so an earlier heading counts that names more than half as many.
 */
export function findHeading(sheets: readonly FileSheet[], reading: Reading) {
  const candidates = sheets.flatMap((sheet) =>
    sheet.rows.slice(0, HEADING_SEARCH_ROWS).map((row, index) => {
      const heading = withHeadingsBelow(row, sheet.rows.slice(index + 1, index + HEADING_ROWS), reading);
      return { sheet, heading, score: fieldsNamed(heading, reading) };
    }),
  );
  const [richest] = candidates.toSorted((a, b) => b.score - a.score);
  const isEarlier = ({ sheet, heading, score }: (typeof candidates)[number]) =>
    sheet === richest?.sheet && score * 2 > richest.score && isHeading(heading, reading);
  return candidates.find(isEarlier) ?? richest;
}

/** Sizes with their pairs by turns need the most blocks. */
const MOST_BESIDE = 20;

/**
 * Small lists are often typed in blocks side by side: "Name, Udhaar, Name, Udhaar". Here each follows the one before it,
 * behind whatever columns they share.
 */
function oneBelowAnother(heading: FileRow, rows: readonly FileRow[], { fieldOf }: Reading): FileRow[] {
  const lines = [heading, ...rows];
  const first = heading.cells.find((text, column) => text && heading.cells.includes(text, column + 1));
  const starts = heading.cells.flatMap((text, column) => (first && text === first ? column : []));
  const partsOf = ({ cells }: FileRow) => starts.map((start, index) => cells.slice(start, starts[index + 1]));
  const [fields = [], ...others] = partsOf(heading).map((own) => own.filter(fieldOf));
  const areAlike = others.every((own) => String(own) === String(fields));
  // A debit and a credit, twice over, are the same person's.
  const hasOwn = fields.length > 1 && fields.some((text) => [...ENTRY_FIELDS, 'size'].includes(fieldOf(text)));
  if (!areAlike || !hasOwn || starts.length > MOST_BESIDE) return lines;
  return starts.flatMap((_, block) =>
    lines.flatMap((line) => {
      const own = partsOf(line)[block] ?? [];
      const isBlank = block > 0 && !own.some(Boolean);
      return isBlank ? [] : { row: line.row, cells: [...line.cells.slice(0, starts[0]), ...own] };
    }),
  );
}

/**
 * Below a later heading row, a column may mean something else: the ladies' sizes below the gents'. Such cells move to the
 * columns of the same headings, or to new ones, and nothing is left of the heading row itself.
 */
export function underOneHeading(sheetRows: readonly FileRow[], heading: FileRow, reading: Reading) {
  const { fieldOf, readSize } = reading;
  // A printed report repeats its titles on every page.
  const titles = new Set(sheetRows.filter(({ row }) => row < heading.row).map(lineText));
  const below = sheetRows.filter(({ row }) => row > heading.row);
  const [first = heading, ...rows] = oneBelowAnother(heading, below, reading);

  const width = rows.reduce((most, { cells }) => Math.max(most, cells.length), first.cells.length);
  const padded = ({ cells }: FileRow) => Array.from({ length: width }, (_, column) => cells[column] ?? '');
  const headings = padded(first);
  const keyOf = (text: string) => readSize(text) ?? fieldOf(text) ?? text;
  const keys = headings.map(keyOf);

  /** Where the cells below this heading belong. */
  function placesBelow(later: FileRow): number[] {
    const free = new Set(headings.keys());
    const found = padded(later).map((text) => {
      const key = keyOf(text);
      const alike = [...free].filter((column) => keys[column] === key);
      const place = alike.find((column) => headings[column] === text) ?? alike[0] ?? headings.push(text) - 1;
      keys[place] = key;
      free.delete(place);
      return place;
    });
    if (headings.length > MAX_COLUMNS) throw refusal('IMPORT_FILE_TOO_LARGE');
    return found;
  }

  let places = [...headings.keys()];
  let lastHeading = first.row;
  const placed = rows.flatMap((row, index): FileRow[] => {
    const next = rows[index + 1];
    if (isHeading(row, reading)) {
      const later = withHeadingsBelow(row, rows.slice(index + 1, index + HEADING_ROWS), reading);
      places = placesBelow(later);
      lastHeading = later.row;
      // The heading of a block beside the first.
      if (row.row === first.row) return [];
    } else if (titles.has(lineText(row))) return [];
    const isTitle = filled(row) === 1 && next && isHeading(next, reading);
    if (isTitle || row.row <= lastHeading) return [{ ...row, cells: [] }];
    const cells = headings.map(() => '');
    for (const [column, text] of row.cells.entries()) cells[places[column] ?? column] = text;
    return [{ ...row, cells }];
  });
  return { headings, rows: placed };
}
