import type { ArticleStock, StockCell, StockRow } from '@mirvo/domain/api/articles.ts';
import type { StaffRights } from '#platform/rights.ts';

/** One colour and size of the grid. */
export interface SizeCell {
  variantId: string;
  row: StockRow;
  cell: StockCell;
}

export function findCell({ rows }: ArticleStock, variantId: string): SizeCell | undefined {
  for (const row of rows) {
    const cell = row.cells.find((candidate) => candidate.variantId === variantId);
    if (cell) return { variantId, row, cell };
  }
  return undefined;
}

/** The actions that ask something before they run. */
export type CellForm = 'markDamaged' | 'backToGood' | 'writeOff' | 'display' | 'addBarcode';
export type CellAction = CellForm | 'retire' | 'restore';

/** What the state of a size and the person's rights allow, in the order of the menu. */
export function cellActions(
  { made, qty, damaged, seconds }: Pick<StockCell, 'made' | 'qty' | 'damaged' | 'seconds'>,
  { can, special }: Pick<StaffRights, 'can' | 'special'>,
): CellAction[] {
  const edits = can('stock', 'edit');
  if (!made) return edits ? ['restore'] : [];
  const adjusts = special('adjustStock');
  const apart = damaged + seconds > 0;
  const offered: [CellAction, boolean][] = [
    ['markDamaged', adjusts && edits && qty > 0],
    ['backToGood', adjusts && edits && apart],
    ['writeOff', adjusts && can('stock', 'delete') && apart],
    ['display', edits && qty > 0],
    ['addBarcode', edits],
    ['retire', edits && qty === 0 && !apart],
  ];
  return offered.filter(([, allowed]) => allowed).map(([action]) => action);
}
