/*
 * Dialog for choosing how many pairs of each size to take from a document's lines. The lines come
 * in flat, one per size, and are turned into a grid with a row per article and colour; on submit
 * the grid is read back into lines. The limits, blocked cells and rows are worked out again from
 * the props on each render, while the typed quantities live in state. The caller supplies the
 * action, and its children appear below the grid.
 */
import type { PickRequest } from '@mirvo/domain/api/wholesale/documents.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useRef, useState, type ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import type { FormSource } from '#ui/useForm.ts';
import { WHOLESALE_AND_STOCK } from '../api.ts';
import { WholesaleDialog } from '../kit/dialogs.tsx';
import { articleAndColour, Wrap } from '../kit/text.tsx';
import { gridOf, proposedPairs, readPicks, rowKeyOf, type PickLine } from './pickGrid.ts';

interface Props {
  title: string;
  confirmLabel: string;
  lines: readonly PickLine[];
  sizeColumns: readonly string[];
  /**
   * Opens the grid blank instead of with the proposed pairs.
   */
  startEmpty?: boolean;
  /** The pairs that were still open when they were picked. */
  source: FormSource;
  /** Gets the dialog's idempotency id with the picked lines. */
  onConfirm: (request: PickRequest) => Promise<unknown>;
  onClose: () => void;
  children: ReactNode;
}

/** Picks pairs by size out of an order or a challan. */
export function PickQuantitiesDialog(props: Props) {
  const { title, confirmLabel, sizeColumns, startEmpty, source, onConfirm, onClose, children } = props;
  const t = useT();
  // Lines with nothing left are dropped first, so they add neither a row nor a size column.
  const lines = props.lines.filter((line) => line.max > 0);
  // Worked out once, on opening. Later changes to the lines move the limits but don't overwrite
  // what the user has typed.
  const [grid, setGrid] = useState<GridValue>(() => (startEmpty ? {} : gridOf(lines, proposedPairs)));
  // Also the value that the "all" button puts into the grid. A cell with no entry here is blocked.
  const max = gridOf(lines, (line) => line.max);
  // Filtering the given columns keeps their order: columns 6, 7, 8 with open lines for 8 and 6
  // give 6, 8.
  const sizes = sizeColumns.filter((size) => lines.some((line) => line.size === size));
  // The map merges lines with the same key, so three sizes of one article and colour make one row.
  const rows = [...new Map(lines.map((line) => [rowKeyOf(line), articleAndColour(line)]))];
  // False when no line has a hint, and spreading false adds no props. Once one line has a hint,
  // those without count as 0.
  const stock = lines.some((line) => line.hint !== undefined) && {
    hints: gridOf(lines, (line) => line.hint ?? 0),
    hintLabel: t('wholesale.entry.stockHint'),
  };
  const picked = readPicks(lines, grid);
  // When the grid reports its end, focus moves to the first input among the children. Without such
  // an input, it stays where it is.
  const further = useRef<HTMLDivElement>(null);

  return (
    <WholesaleDialog
      maxWidth="md"
      title={title}
      submitLabel={confirmLabel}
      canSubmit={picked.pairs > 0}
      onSubmit={(id) => onConfirm({ id, lines: picked.lines })}
      source={source}
      refresh={WHOLESALE_AND_STOCK}
      onClose={onClose}
    >
      <SizeColourGrid
        autoFocus
        fillRow={false}
        dots={false}
        sizes={sizes}
        rows={rows.map(([key, label]) => ({ key, label }))}
        max={max}
        blocked={Object.fromEntries(rows.map(([key]) => [key, sizes.filter((size) => !max[key]?.[size])]))}
        value={grid}
        onChange={setGrid}
        onEnd={() => further.current?.querySelector('input')?.focus()}
        {...stock}
      />
      <Wrap>
        <Button size="small" variant="outlined" onClick={() => setGrid(max)}>
          {t('wholesale.pick.all')}
        </Button>
        <Button size="small" onClick={() => setGrid({})}>
          {t('wholesale.pick.clear')}
        </Button>
        <Box sx={{ ml: 'auto', fontWeight: 700 }}>{pairsText(picked.pairs)}</Box>
      </Wrap>
      <Box ref={further} sx={{ display: 'contents' }}>
        {children}
      </Box>
    </WholesaleDialog>
  );
}
