import type { PickedLine, SizeLine } from '@mirvo/domain/api/wholesale/documents.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';

/** One size of one line of an order or a challan, with the most pairs that may be picked. */
export interface PickLine extends Pick<SizeLine, 'lineNo' | 'articleId' | 'articleNo' | 'colour' | 'size' | 'rate'> {
  max: number;
  /** The pairs in stock, where that matters. */
  hint?: number;
}

/** Lines of one article, colour and rate share a row. */
export const rowKeyOf = ({ articleId, colour, rate }: Pick<SizeLine, 'articleId' | 'colour' | 'rate'>) =>
  `${articleId} ${rate} ${colour}`;

export function gridOf(lines: readonly PickLine[], pairs: (line: PickLine) => number): GridValue {
  const cells = (row: PickLine[]) => Object.fromEntries(row.map((line) => [line.size, pairs(line)]));
  return Object.fromEntries([...Map.groupBy(lines, rowKeyOf)].map(([key, row]) => [key, cells(row)]));
}

/** As many as may be picked and are there to pick. */
export const proposedPairs = ({ max, hint = max }: PickLine) => Math.min(max, Math.max(0, hint));

/** `lines` is left out when everything is taken, so that the server takes whatever is still open. */
export function readPicks(lines: readonly PickLine[], grid: GridValue): { pairs: number; lines?: PickedLine[] } {
  const picks = lines.map((line) => ({
    lineNo: line.lineNo,
    qty: Math.min(line.max, grid[rowKeyOf(line)]?.[line.size] ?? 0),
  }));
  const pairs = sumOf(picks, (pick) => pick.qty);
  return pairs === sumOf(lines, (line) => line.max)
    ? { pairs }
    : { pairs, lines: picks.filter((pick) => pick.qty > 0) };
}
