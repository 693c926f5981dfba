import type { FinishCount, ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { FINISH_OUTCOMES, type FinishOutcome, orderCells, type PairCell } from '@mirvo/domain/production.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { cellsToGrid, gridTotal, pairsAt, pairsGrid } from '../kit/grid.ts';

export type FinishCounts = Record<FinishOutcome, GridValue>;

/** The pairs that passed the last stage start as good; when none were entered there, all that were ordered. */
export function startingPairs({ order, wip }: ProductionOrderView): GridValue {
  const lastStage = order.stages.at(-1)?.code ?? '';
  const passed = cellsToGrid(wip.cells, (cell) => cell.at[lastStage] ?? 0);
  return gridTotal(passed) > 0 ? passed : pairsGrid(orderCells(order.grid));
}

/** Where nobody has typed how many are good, those that start so give way to the seconds and rejects. */
export function countsShown(ordered: readonly PairCell[], starting: GridValue, typed: FinishCounts): FinishCounts {
  const notGood = (cell: PairCell) => pairsAt(typed.seconds, cell) + pairsAt(typed.rejected, cell);
  const good = cellsToGrid(
    ordered,
    (cell) => typed.good[cell.colour]?.[cell.size] ?? Math.min(pairsAt(starting, cell), cell.qty - notGood(cell)),
  );
  return { ...typed, good };
}

export function withEntered(grid: GridValue, entered: GridValue): GridValue {
  const rows = Object.entries(entered).map(([colour, sizes]) => [colour, { ...grid[colour], ...sizes }]);
  return { ...grid, ...Object.fromEntries(rows) };
}

/** What each cell has left for one outcome beside what was typed for the other two. */
export function outcomeCaps(ordered: readonly PairCell[], typed: FinishCounts, outcome: FinishOutcome): GridValue {
  const others = FINISH_OUTCOMES.filter((other) => other !== outcome);
  return cellsToGrid(ordered, (cell) => cell.qty - sumOf(others, (other) => pairsAt(typed[other], cell)));
}

export function finishLines(ordered: readonly PairCell[], { good, seconds, rejected }: FinishCounts): FinishCount[] {
  return ordered
    .map(({ qty: _, ...cell }) => ({
      ...cell,
      good: pairsAt(good, cell),
      seconds: pairsAt(seconds, cell),
      rejected: pairsAt(rejected, cell),
    }))
    .filter((line) => line.good + line.seconds + line.rejected > 0);
}
