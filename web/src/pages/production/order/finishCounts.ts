import type { FinishCount, ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { FINISH_OUTCOMES, type FinishOutcome, orderCells, type PairCell } from '@mirvo/domain/production.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { cellsToGrid, gridTotal, pairsAt, pairsGrid } from '../kit/grid.ts';

export type FinishCounts = Record<FinishOutcome, GridValue>;

/** The pairs that passed the last stage start as good; when none were entered there, all that were ordered. */
export function startingCounts({ order, wip }: ProductionOrderView): FinishCounts {
  const lastStage = order.stages.at(-1)?.code ?? '';
  const passed = cellsToGrid(wip.cells, (cell) => cell.at[lastStage] ?? 0);
  return { good: gridTotal(passed) > 0 ? passed : pairsGrid(orderCells(order.grid)), seconds: {}, rejected: {} };
}

/** What each cell has left for one outcome beside the other two. */
export function outcomeCaps(ordered: readonly PairCell[], counts: FinishCounts, outcome: FinishOutcome): GridValue {
  const others = FINISH_OUTCOMES.filter((other) => other !== outcome);
  return cellsToGrid(ordered, (cell) => cell.qty - sumOf(others, (other) => pairsAt(counts[other], cell)));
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
