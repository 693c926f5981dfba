/*
 * Lets staff tick off bank entries of the day book that have not yet been matched with a
 * statement. The date goes into the query, while the mode is filtered in the browser. The page
 * owns the ticked ids: the table changes them, and the card below receives the matching rows and
 * reports back which were marked.
 */
import type { DayBookRow } from '@mirvo/domain/api/accounts.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { flowOf } from '@mirvo/domain/moneyFlow.ts';
import { BANK_MODES } from '@mirvo/domain/paymentModes.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { DateField } from '#ui/DateField.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { unreconciledQuery, type ModeChoice } from './api.ts';
import { modeOptions } from './entries.ts';
import { MarkClearedCard } from './MarkClearedCard.tsx';
import { UnreconciledTable } from './UnreconciledTable.tsx';

/**
 * Typed read-only because the first state and each reset share this one set; a change has to put a
 * new set in its place.
 */
const NO_TICKS: ReadonlySet<string> = new Set();

export function BankReconciliationPage() {
  const t = useT();
  const mayMark = useCurrentStaffRights().can('daybook', 'edit');
  const [upTo, setUpTo] = useState(todayIst);
  const [mode, setMode] = useState<ModeChoice>('ALL');
  // Ids are kept rather than rows, so they outlast a refetch. After marking, only the marked ids
  // are taken out of the newest set: with a and b marked and c ticked meanwhile, c stays ticked.
  const [ticks, setTicks] = useState(NO_TICKS);
  const unreconciled = useQuery(unreconciledQuery(upTo));
  // Without data this is an empty list, which also keeps the marking card hidden. The two pending
  // sums follow the chosen mode, but the book balance adds up the whole of BANK_MODES, a missing
  // mode counting as 0.
  const rows: DayBookRow[] = unreconciled.data?.rows.filter((entry) => mode === 'ALL' || entry.mode === mode) ?? [];
  const pending = flowOf(rows);

  // Ticks go with the mode they were made in; otherwise they would come back unnoticed on
  // returning to it. A new date clears nothing, but ticked ids that are no longer among the rows
  // are not handed to the card.
  function chooseMode(chosen: ModeChoice) {
    setMode(chosen);
    setTicks(NO_TICKS);
  }

  return (
    <>
      <PageHeader back="/daybook" title={t('money.reco.title')} subtitle={t('money.reco.subtitle')} />
      <FilterBar>
        <DateField look="back" orToday label={t('money.reco.upTo')} value={upTo} onChange={setUpTo} />
        <FilterChips<ModeChoice>
          dense
          value={mode}
          onChange={chooseMode}
          options={[{ value: 'ALL', label: t('money.allModes') }, ...modeOptions(BANK_MODES)]}
        />
      </FilterBar>
      <Loaded query={unreconciled}>
        {({ bookBalance }) => (
          <>
            <StatGrid>
              <StatCard
                label={t('money.reco.book', { date: formatDate(upTo) })}
                value={formatRupees(sumOf(BANK_MODES, (one) => bookBalance[one] ?? 0))}
              />
              <StatCard tone="success" label={t('money.reco.pendingIn')} value={formatRupees(pending.in)} />
              <StatCard tone="error" label={t('money.reco.pendingOut')} value={formatRupees(pending.out)} />
            </StatGrid>
            <UnreconciledTable rows={rows} ticks={ticks} onTick={mayMark ? setTicks : undefined} />
          </>
        )}
      </Loaded>
      <MarkClearedCard
        shown={mayMark && rows.length > 0}
        entries={rows.filter(({ id }) => ticks.has(id))}
        onMarked={(marked) =>
          setTicks((now) => new Set([...now].filter((id) => !marked.some((entry) => entry.id === id))))
        }
      />
    </>
  );
}
