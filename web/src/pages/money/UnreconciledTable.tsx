/*
 * Shows day-book rows with a tick box on each and one in the header for all of them. The set of
 * ticked ids belongs to the parent: a click builds a new set and hands it to onTick, and the table
 * draws whichever set it is given next. On a narrow screen the date moves into the details cell,
 * and one signed amount takes the place of the In and Out columns.
 */
import type { DayBookRow } from '@mirvo/domain/api/accounts.ts';
import Checkbox from '@mui/material/Checkbox';
import { useT } from '#platform/messages.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useStable } from '#ui/useStable.ts';
import { categoryLabel, dayBookNarration, modeLabel } from './entries.ts';
import { flowColumns, SignedAmount } from './flowColumns.tsx';

interface Props {
  rows: readonly DayBookRow[];
  /**
   * The ids of the ticked entries. It may hold ids that are not among the rows.
   */
  ticks: ReadonlySet<string>;
  /** Left out for staff who may only look. */
  onTick?: (ticks: ReadonlySet<string>) => void;
}

/**
 * Used twice: as the second line of the details cell and as the spoken label of the row's tick
 * box.
 */
const details = (entry: DayBookRow) =>
  joinParts(modeLabel(entry.mode), entry.txnRef, entry.refNo, dayBookNarration(entry));

export function UnreconciledTable({ rows, ticks, onTick }: Props) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  // Counted over the rows instead of taken from the size of ticks, as ids outside the rows would
  // spoil the comparison below. With 2 of 3 rows ticked, the header box is indeterminate.
  const ticked = rows.filter(({ id }) => ticks.has(id)).length;
  const allTicked = ticked === rows.length;

  const toggle = useStable(({ id }: DayBookRow) => {
    // The parent's set is read-only and may be held in state, so the change is made on a copy.
    const next = new Set(ticks);
    // Set.delete answers false when the id was not there, so one call both unticks a ticked row
    // and tells that another has to be ticked.
    if (!next.delete(id)) next.add(id);
    onTick?.(next);
  });

  const tickAll = (
    <Checkbox
      checked={allTicked}
      indeterminate={ticked > 0 && !allTicked}
      disabled={!onTick}
      onChange={() => onTick?.(new Set(allTicked ? [] : rows.map(({ id }) => id)))}
      slotProps={{ input: { 'aria-label': t('money.reco.selectAll') } }}
    />
  );
  const tick = (entry: DayBookRow) => (
    <Checkbox
      checked={ticks.has(entry.id)}
      disabled={!onTick}
      onChange={() => toggle(entry)}
      slotProps={{ input: { 'aria-label': details(entry) } }}
    />
  );

  return (
    <DataTable
      label={t('money.reco.title')}
      rows={rows}
      rowKey={({ id }) => id}
      rowTone={({ id }) => ticks.has(id) && 'success'}
      rowState={({ id }) => ticks.has(id)}
      onRowToggle={onTick && toggle}
      empty={t('money.reco.empty')}
      columns={[
        { header: tickAll, width: 48, cell: tick },
        { header: t('common.date'), width: 120, noWrap: true, wideOnly: true, cell: (entry) => formatDate(entry.date) },
        {
          header: t('common.details'),
          cell: (entry) => (
            <TwoLines
              main={<b>{categoryLabel(entry.category)}</b>}
              sub={joinParts(narrow && formatDate(entry.date), details(entry))}
            />
          ),
        },
        narrow && { header: t('common.amount'), align: 'right', cell: (entry) => <SignedAmount entry={entry} /> },
        ...(narrow ? [] : flowColumns()),
      ]}
    />
  );
}
