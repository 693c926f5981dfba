import type { ImportColumn, ImportMapping, ImportSkippedRow } from '@mirvo/domain/api/imports.ts';
import { NOT_IN_FILE, SIZE_FIELD_PREFIX } from '@mirvo/domain/imports.ts';
import { isRunningFigure, type FieldKey } from './fields.ts';
import type { FileRow } from './files/readWorkbook.ts';
import { readSidedAmount } from './sides.ts';
import { isExample } from './templates.ts';
import { ALL_TEXTS, bare } from './words.ts';

const TOTAL_WORDS = new Set(['total', 'totals', 'योग', 'जोड़', ...ALL_TEXTS.map(({ common }) => bare(common.total))]);
/** What may stand beside "total" where it is nobody's name. "Total Footwear" is somebody. */
const FIGURE_WORDS = new Set(
  `grand sub net page list of the all no nos number rs inr rupees amount amt outstanding balance bal due dues payable
  receivable udhaar debit credit dr cr opening closing pairs pair qty quantity stock value customers customer parties party
  suppliers supplier debtors creditors items item articles article`.split(/\s+/),
);

const wordsOf = (text: string) =>
  text
    .normalize()
    .toLowerCase()
    .match(/[\p{L}\p{M}]+/gu) ?? [];
const isTotalWord = (word: string) => TOTAL_WORDS.has(word);
const namesTotal = (label: string) => wordsOf(label).some(isTotalWord);
const namesOnlyTotal = (label: string) =>
  /^[bc]\/[fdo]\b|\b(brought|carried) (forward|down|over)\b/i.test(label) ||
  (namesTotal(label) && wordsOf(label).every((word) => isTotalWord(word) || FIGURE_WORDS.has(word)));

const filled = ({ cells }: FileRow) => cells.filter(Boolean).length;

interface SheetLines {
  data: FileRow[];
  skipped: ImportSkippedRow[];
  /** The numbers of those that name somebody, and yet add up all the others. */
  doubtful: ReadonlySet<number>;
}

/** More lines than these are no notes. */
const MOST_NOTES = 3;

function signed(text = ''): number {
  const { amount = 0, side } = readSidedAmount(text) ?? {};
  return side === 'cr' ? -amount : amount;
}

/** Tells a sheet's entries from the lines that only add them up, and from what is written around them. */
export function sortLines(
  rows: readonly FileRow[],
  columns: readonly ImportColumn[],
  mapping: ImportMapping,
): SheetLines {
  const figureColumns = Object.entries(mapping)
    .filter(([key, column]) => column !== NOT_IN_FILE && (key.startsWith(SIZE_FIELD_PREFIX) || isRunningFigure(key)))
    .map(([, column]) => column);
  const figures = new Map(rows.map((row) => [row, figureColumns.map((column) => signed(row.cells[column]))]));
  const figuresOf = (row: FileRow) => figures.get(row) ?? [];
  const plus = (sums: readonly number[], row: FileRow) => figuresOf(row).map((figure, at) => (sums[at] ?? 0) + figure);

  const mapped = new Set(Object.values(mapping));
  /** What a row says beside its figures, and beside those of columns that nothing is read from. */
  const wordsIn = ({ cells }: FileRow) =>
    cells.filter(
      (text, at) => text && !figureColumns.includes(at) && (mapped.has(at) || readSidedAmount(text) === undefined),
    );

  /** A sum may leave out some of the columns, but says nothing else. */
  function isSum(row: FileRow, sums: readonly number[]): boolean {
    const own = figuresOf(row);
    const count = own.filter(Boolean).length;
    const fits = own.every((figure, at) => figure === 0 || Math.abs(figure) === Math.abs(sums[at] ?? 0));
    return count > 0 && fits && (filled(row) <= count + 1 || wordsIn(row).every(namesTotal));
  }

  /** Some reports name every group with its sum, and its members below. Two people may just owe the same. */
  function groupHeads(data: readonly FileRow[]): FileRow[] {
    const counted = data.filter((row) => figuresOf(row).some(Boolean));
    const heads: FileRow[] = [];
    let head: FileRow | undefined;
    let members: number[] = [];
    for (const row of counted) {
      if (head) {
        members = plus(members, row);
        if (isSum(head, members)) head = undefined;
      } else {
        heads.push(row);
        [head, members] = [row, []];
      }
    }
    return !head && heads.length * 2 < counted.length ? heads : [];
  }

  const skipped = new Map<FileRow, ImportSkippedRow['code']>();
  const isHeadingAgain = ({ cells }: FileRow) => cells.every((text, at) => !text || text === columns[at]?.header);
  const numbersColumns = ({ cells }: FileRow) => cells.length > 2 && cells.every((text, at) => text === `${at + 1}`);
  const numbersPage = (row: FileRow) =>
    filled(row) === 1 && /^page\W*(no\W*)?\d+(\W*(of)?\W*\d+)?$/i.test(row.cells.join(''));
  const hasOwn = rows.some((row) => filled(row) > 0 && !isExample(row));
  let sums: number[] = [];
  let sumsOfPart = sums;
  for (const row of rows) {
    const [label = ''] = wordsIn(row);
    const mayBeTotal = !label || namesTotal(label);
    if (isHeadingAgain(row) || numbersColumns(row) || numbersPage(row) || (hasOwn && isExample(row)))
      skipped.set(row, 'OTHER');
    else if (namesOnlyTotal(label) || (mayBeTotal && (isSum(row, sums) || isSum(row, sumsOfPart)))) {
      skipped.set(row, 'TOTAL_ROW');
      sumsOfPart = [];
    } else if (row.cells.every((text, at) => !text || !mapped.has(at))) {
      // Many forms number their lines beforehand.
      skipped.set(row, 'OTHER');
    } else {
      sums = plus(sums, row);
      sumsOfPart = plus(sumsOfPart, row);
    }
  }

  // Notes stand apart from the table: below its total, or below a gap.
  const last = rows.findLastIndex((row) => !skipped.has(row) && filled(row) > 1);
  const notes = rows.slice(last + 1).filter((row) => !skipped.has(row));
  const isApart = notes.length < rows.length - last - 1 || notes[0]?.row !== (rows[last]?.row ?? 0) + 1;
  if (last >= 0 && isApart && notes.length <= MOST_NOTES) for (const row of notes) skipped.set(row, 'OTHER');

  const data = rows.filter((row) => !skipped.has(row));
  const others = (row: FileRow) => sums.map((sum, at) => sum - (figuresOf(row)[at] ?? 0));
  const sumsBelow = data.length > 2 ? data.slice(-1).filter((row) => isSum(row, others(row))) : [];
  return {
    data,
    skipped: [...skipped].map(([{ row }, code]) => ({ row, code })),
    doubtful: new Set([...groupHeads(data), ...sumsBelow].map(({ row }) => row)),
  };
}

/** Of a merged cell only the first row has the text. So each text stands once, over blanks, from the top. */
function isMerged(rows: readonly FileRow[], column: number): boolean {
  const texts = rows.flatMap(({ cells }) => cells[column] || []);
  return Boolean(rows[0]?.cells[column]) && new Set(texts).size === texts.length && texts.length * 2 <= rows.length;
}

/**
 * A register names an article once, beside the first of its sizes or colours, and a colour beside the first of its sizes.
 * A brand may be named once for all its articles, and a city for all the people behind it.
 */
export function withNamesAbove(rows: readonly FileRow[], mapping: ImportMapping): FileRow[] {
  const columnsOf = (...keys: FieldKey[]) => keys.map((key) => mapping[key] ?? NOT_IN_FILE);
  const [names, parts] = [columnsOf('articleNo', 'name'), columnsOf('colour', 'size')];
  // A city behind the names is the person's own.
  const cities = columnsOf('city').filter((column) => column < (mapping.name ?? NOT_IN_FILE));
  const groups = [...columnsOf('brand', 'category', 'gender'), ...cities];
  const inherited = new Set([...names, ...columnsOf('colour'), ...groups]);
  const merged = new Set(groups.filter((column) => isMerged(rows, column)));
  let above: FileRow | undefined;
  return rows.map((row) => {
    const isSame = names.every((column) => !row.cells[column] || row.cells[column] === above?.cells[column]);
    const isPart = isSame && parts.some((column) => row.cells[column]);
    const fromAbove = isPart ? inherited : merged;
    const filledIn = (text: string, column: number) => text || (fromAbove.has(column) && above?.cells[column]) || '';
    above = { ...row, cells: row.cells.map(filledIn) };
    return above;
  });
}
