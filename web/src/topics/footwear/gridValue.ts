import { sumOf } from '@mirvo/domain/gst.ts';
import { toLatinDigits } from '@mirvo/domain/text.ts';
import { digitsOnly } from '#hands/digits.ts';

/** Something for each cell of a grid, by row key and then by size. */
export type CellMap<Value> = Readonly<Record<string, Readonly<Record<string, Value | undefined>> | undefined>>;

/** Pairs by row key (as a rule the colour) and size. A missing row or size counts as 0. */
export type GridValue = Record<string, Record<string, number>>;

export interface GridRow {
  key: string;
  label: string;
  hex?: string | null;
}

export interface GridShape {
  rows: readonly GridRow[];
  sizes: readonly string[];
  /** The most pairs that a cell takes. */
  max?: CellMap<number>;
  /** The sizes that a row does not come in: never entered, counted or written. */
  blocked?: Readonly<Record<string, readonly string[] | undefined>>;
}

export interface CellPlace {
  row: number;
  column: number;
}

export interface CellWrite extends CellPlace {
  pairs: number;
}

const MAX_PAIRS = 99_999;

export const parseCellPairs = (text: string): number => Number(digitsOnly(text, 5));

export const isBlocked = ({ blocked }: GridShape, rowKey: string, size: string): boolean =>
  blocked?.[rowKey]?.includes(size) ?? false;

/** The shape while pairs stand in a size that was blocked after they were typed: it stays open until they are taken out. */
export function keepFilledOpen(shape: GridShape, value: GridValue): GridShape {
  const blocked = Object.entries(shape.blocked ?? {}).map(([rowKey, sizes]) => [
    rowKey,
    sizes?.filter((size) => !value[rowKey]?.[size]),
  ]);
  return { ...shape, blocked: Object.fromEntries(blocked) };
}

/** The cell's row key and size, or null when it is blocked or lies outside the grid. */
function openCell(shape: GridShape, { row, column }: CellPlace) {
  const rowKey = shape.rows[row]?.key;
  const size = shape.sizes[column];
  return rowKey === undefined || size === undefined || isBlocked(shape, rowKey, size) ? null : { rowKey, size };
}

export function writeCells(shape: GridShape, value: GridValue, writes: readonly CellWrite[]): GridValue {
  const next = { ...value };
  for (const write of writes) {
    const cell = openCell(shape, write);
    if (!cell) continue;
    const cap = Math.min(MAX_PAIRS, shape.max?.[cell.rowKey]?.[cell.size] ?? MAX_PAIRS);
    next[cell.rowKey] = { ...next[cell.rowKey], [cell.size]: Math.max(0, Math.min(cap, Math.floor(write.pairs) || 0)) };
  }
  return next;
}

const isNumber = (text: string) => /^\d+(\.0+)?$/.test(text);

/**
 * In a spreadsheet an empty cell is a cell, as is a dash for none, and its column may be the only one. Words in front name
 * the row.
 */
function sheetRows(text: string): string[][] {
  const lines = text.replace(/\r?\n$/, '').split(/\r?\n/);
  return lines.map((line) => {
    const cells = line.split('\t').map((cell) => cell.trim().replace(/(?<=\d),(?=\d)/g, ''));
    return cells.slice(
      Math.max(
        0,
        cells.findIndex((cell) => !/\p{L}/u.test(cell)),
      ),
    );
  });
}

const listRows = (text: string) =>
  text
    .split('\n')
    .filter((line) => line.trim() !== '')
    .map((line) => line.split(/[\s,;]+/).filter(isNumber));

/** A block of numbers from a spreadsheet or a supplier's list, laid out from the cell that it was pasted into. */
export function pastedCells(pasted: string, from: CellPlace): CellWrite[] {
  const text = toLatinDigits(pasted);
  // "1,200" is one figure, but "12,10,8" are three.
  const isSheet = text.includes('\t') || /^(\d,\d{3}\b|[\d.\r\n])+$/.test(text);
  const rows = isSheet ? sheetRows(text) : listRows(text);
  if (!rows.flat().some(isNumber)) return [];
  return rows.flatMap((cells, down) =>
    cells.map((cell, across) => ({
      row: from.row + down,
      column: from.column + across,
      pairs: isNumber(cell) ? Number(cell) : 0,
    })),
  );
}

export interface Move {
  down: number;
  across: number;
  /** Carries on in the next or previous row at the end of this one. */
  wraps?: boolean;
}

/** The first open cell in the direction of the move, or null when the grid ends before one. */
export function nextCell(shape: GridShape, from: CellPlace, move: Move): CellPlace | null {
  const width = shape.sizes.length;
  let { row, column } = from;
  for (;;) {
    row += move.down;
    column += move.across;
    if (move.wraps) {
      row += Math.floor(column / width);
      column = (column + width) % width;
    }
    if (row < 0 || row >= shape.rows.length || column < 0 || column >= width) return null;
    if (openCell(shape, { row, column })) return { row, column };
  }
}

export function gridTotals(shape: GridShape, value: GridValue) {
  const pairs = ({ key }: GridRow, size: string) => (isBlocked(shape, key, size) ? 0 : (value[key]?.[size] ?? 0));
  const byRow = shape.rows.map((row) => sumOf(shape.sizes, (size) => pairs(row, size)));
  const bySize = shape.sizes.map((size) => sumOf(shape.rows, (row) => pairs(row, size)));
  return { byRow, bySize, all: sumOf(byRow, (total) => total) };
}
