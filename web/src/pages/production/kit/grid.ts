import type { ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { findCell, orderCells, type PairCell } from '@mirvo/domain/production.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';

type Cell = Omit<PairCell, 'qty'>;

/** A figure for each of the cells, 0 included: as a cap, a missing cell would mean no cap. */
export function cellsToGrid<T extends Cell>(cells: readonly T[], figure: (cell: T) => number): GridValue {
  const grid: GridValue = {};
  for (const cell of cells) grid[cell.colour] = { ...grid[cell.colour], [cell.size]: figure(cell) };
  return grid;
}

export const pairsGrid = (cells: readonly PairCell[]) => cellsToGrid(cells, (cell) => cell.qty);

/** The cells that hold pairs. */
export const gridToCells = (grid: GridValue): PairCell[] =>
  orderCells(Object.entries(grid).map(([colour, sizes]) => ({ colour, sizes })));

export const gridTotal = (grid: GridValue) => sumOf(gridToCells(grid), (cell) => cell.qty);

export const pairsAt = (grid: GridValue, { colour, size }: Cell) => grid[colour]?.[size] ?? 0;

/** For each cell of an order, its pairs, those entered at a stage and those left to do there. */
export function stageCells({ order, wip }: Pick<ProductionOrderView, 'order' | 'wip'>, stage: string) {
  return orderCells(order.grid).map((cell) => {
    const done = findCell(wip.cells, cell)?.done[stage] ?? 0;
    return { ...cell, done, left: Math.max(0, cell.qty - done) };
  });
}
