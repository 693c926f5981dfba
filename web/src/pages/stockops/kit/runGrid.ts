import type { StockCell, StockRow } from '@mirvo/domain/api/articles.ts';
import type { ColourLine } from '@mirvo/domain/api/transfers.ts';
import { totalPairs } from '@mirvo/domain/stockops.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { colourLabel } from '#topics/footwear/labels.ts';

/** The colours of an article's run as a `SizeColourGrid` takes them, with a hint for the stock of each open cell. */
export function runGrid(sizes: string[], rows: readonly StockRow[], isOpen = (cell: StockCell) => cell.made) {
  return {
    sizes,
    rows: rows.map(({ colour, hex }) => ({ key: colour, label: colourLabel(colour), hex })),
    blocked: Object.fromEntries(
      rows.map(({ colour, cells }) => [colour, cells.filter((cell) => !isOpen(cell)).map((cell) => cell.size)]),
    ),
    hints: gridOf(rows, (cell) => cell.qty),
  };
}

export function gridOf(rows: readonly StockRow[], pairsOf: (cell: StockCell, colour: string) => number): GridValue {
  return Object.fromEntries(
    rows.map(({ colour, cells }) => [
      colour,
      Object.fromEntries(cells.filter((cell) => cell.made).map((cell) => [cell.size, pairsOf(cell, colour)])),
    ]),
  );
}

export const positiveSizes = (bySize: Readonly<Record<string, number>> = {}): Record<string, number> =>
  Object.fromEntries(Object.entries(bySize).filter(([, pairs]) => pairs > 0));

/** One line for each colour of the grid that has pairs. */
export function linesOfGrid(articleId: string, grid: GridValue = {}): ColourLine[] {
  return Object.entries(grid)
    .map(([colour, sizes]) => ({ articleId, colour, sizes: positiveSizes(sizes) }))
    .filter((line) => totalPairs(line.sizes) > 0);
}
