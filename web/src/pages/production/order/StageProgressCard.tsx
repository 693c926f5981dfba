/*
 * Lets a user enter how many pairs of an open order have passed a stage, size by size, or take
 * back pairs entered before. The card picks the stage and shows its done total; a separate entry
 * form per stage holds the typed numbers and posts them. Typed numbers are changes to the done
 * count, not new totals, and their sign is set when they are sent. Users without the right to
 * create see the done counts in a read-only grid.
 */
import type { ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { stageName, stageNameIn } from '#topics/print/production/texts.ts';
import { FilterChips } from '#ui/FilterChips.tsx';
import { Hint } from '#ui/Hint.tsx';
import { KeptTab } from '#ui/KeptTab.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { usePosting } from '#ui/usePosting.ts';
import { enterProgress, orderQuery } from '../api.ts';
import { cellsToGrid, gridToCells, gridTotal, stageCells } from '../kit/grid.ts';
import { PairsGrid } from '../kit/PairsGrid.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { SaveRow, SAVING } from '../kit/saving.tsx';

export function StageProgressCard({ view }: { view: ProductionOrderView }) {
  const t = useT();
  const { canCreate } = useProductionRights();
  const { order, sizes, wip } = view;
  const narrow = useIsNarrowScreen();
  // Stays undefined until the user picks a stage, which keeps the default stage apart from a real
  // choice: the first stage is shown at once, but focus moves into the grid only after a pick, and
  // not on a narrow screen.
  const [chosen, setStage] = useState<string>();
  // The empty string covers an order with no stages; the page shows this card only when there is
  // at least one.
  const stage = chosen ?? order.stages[0]?.code ?? '';
  const cells = stageCells(view, stage);
  // Every stage gets its own StageEntry under its own key, so numbers typed for one stage cannot
  // turn up under another when the chips are switched.
  return (
    <SectionCard title={t('production.stageEntry.title')}>
      <Stack spacing={1.5}>
        <FilterChips
          dense
          value={stage}
          onChange={setStage}
          options={wip.stages.map(({ code, name, done }) => ({
            value: code,
            label: stageName(code, name),
            count: done,
          }))}
        />
        <Hint>
          {t('production.stageEntry.doneOf', { done: sumOf(cells, (cell) => cell.done), total: order.totalPairs })}
        </Hint>
        {canCreate ? (
          wip.stages.map(({ code }) => (
            <KeptTab key={code} shown={code === stage}>
              <StageEntry view={view} stage={code} autoFocus={chosen !== undefined && !narrow} />
            </KeptTab>
          ))
        ) : (
          <PairsGrid cells={cells} sizes={sizes} value={cellsToGrid(cells, (cell) => cell.done)} />
        )}
      </Stack>
    </SectionCard>
  );
}

interface EntryProps {
  view: ProductionOrderView;
  stage: string;
  autoFocus: boolean;
}

/**
 * One form serves both directions. The mode decides the caps, the sign of what is sent, the texts
 * and the colour of the save button.
 */
function StageEntry({ view, stage, autoFocus }: EntryProps) {
  const t = useT();
  const { order, sizes } = view;
  const [reducing, setReducing] = useState(false);
  const [entry, setEntry] = useState<GridValue>({});
  const cells = stageCells(view, stage);
  // A cell with 12 done and 8 left takes up to 8 when adding and up to 12 when reducing, so a
  // stage is not filled past what is left nor taken below zero. The grid shows the same numbers as
  // hints.
  const caps = cellsToGrid(cells, (cell) => (reducing ? cell.done : cell.left));
  // Typed pairs are positive in both modes, so above zero means there is something to save.
  const count = gridTotal(entry);

  // Picks the done counts of this stage out of the order query, with the last argument true only
  // while something is typed. The result goes to the posting as its source.
  const source = useShownFigures(
    orderQuery(order.id),
    (now) => stageCells(now, stage).map((cell) => cell.done),
    count > 0,
  );
  // Typing 3 sends 3 when adding and -3 when reducing; the sign is applied here, so the entry
  // state and the grid never hold negative numbers for a reduction.
  const saving = usePosting(
    (_: void, id) =>
      enterProgress(order.id, {
        id,
        stage,
        cells: gridToCells(entry).map((cell) => ({ ...cell, qty: reducing ? -cell.qty : cell.qty })),
      }),
    {
      ...SAVING,
      inline: true,
      endsForm: true,
      source,
      success: t('production.stageEntry.saved', { stage: stageNameIn(order.stages, stage), count }),
      // Emptying the entry brings the count to zero and so disables saving; left in place, the
      // same pairs could be added a second time.
      onSuccess: () => setEntry({}),
    },
  );

  // Numbers typed in one mode mean something else in the other: 8 pairs to add may be more than
  // the 5 that are done and could be taken back. So the entry is emptied and the last posting's
  // state is reset. The button is disabled while a save is running.
  function switchMode() {
    setReducing(!reducing);
    setEntry({});
    saving.reset();
  }

  // The key changes with the mode, so the grid is mounted afresh and its autofocus applies again;
  // reducing asks for focus even on a narrow screen.
  return (
    <div>
      <PairsGrid
        key={String(reducing)}
        autoFocus={autoFocus || reducing}
        cells={cells}
        sizes={sizes}
        value={entry}
        onChange={setEntry}
        max={caps}
        hints={caps}
        hintLabel={t(reducing ? 'production.stageEntry.hintDone' : 'production.stageEntry.hintLeft')}
      />
      <SaveRow
        label={t(reducing ? 'production.stageEntry.saveReduce' : 'production.stageEntry.save', { count })}
        color={reducing ? 'error' : 'primary'}
        posting={saving}
        canSave={count > 0}
      >
        <Button disabled={saving.busy} onClick={switchMode}>
          {t(reducing ? 'production.stageEntry.toAdd' : 'production.stageEntry.toReduce')}
        </Button>
      </SaveRow>
    </div>
  );
}
