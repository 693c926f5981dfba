/*
 * Lists the people who do production work and, on a second tab, takes in the day's work. The tab
 * lives in the address, so a link can open either side. The work sheet sits in a KeptTab that is
 * told whether it is shown, while the list is mounted just for its own tab. The page owns the
 * dialog for adding somebody, and one button opens it from the header or from the empty list.
 */
import { sumOf } from '@mirvo/domain/gst.ts';
import { WORKER_KINDS, type WorkerKind } from '@mirvo/domain/production.ts';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { joinParts } from '#ui/format.ts';
import { useKeepTyped } from '#ui/keptPage.ts';
import { KeptTab } from '#ui/KeptTab.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { karigarsQuery } from '../api.ts';
import { KarigarBalanceChip } from '../kit/chips.tsx';
import { ProductionLoaded } from '../kit/failures.tsx';
import { karigarLink } from '../kit/links.ts';
import { useProductionRights } from '../kit/rights.ts';
import { DailyWorkEntry } from './DailyWorkEntry.tsx';
import { KarigarDialog } from './KarigarDialog.tsx';

export function KarigarsPage() {
  const t = useT();
  const navigate = useNavigate();
  const { canCreate } = useProductionRights();
  // The link for adding work on a karigar's own page uses `?tab=work`, so these values are part of
  // addresses and cannot be renamed here alone.
  const [tab, setTab] = useAddressChoice('tab', ['people', 'work'], 'people');
  const [adding, setAdding] = useState(false);
  // DailyWorkEntry reports through onBegun whether work has been begun. The flag is held up here
  // because useKeepTyped is called for the page as a whole, not for the tab.
  const [workBegun, setWorkBegun] = useState(false);
  useKeepTyped(workBegun);
  // False without the right to create. The same element goes to the header and to the empty list,
  // so both open the one dialog below.
  const addButton = canCreate && (
    <AddButton variant="contained" label={t('production.karigars.add')} onClick={() => setAdding(true)} />
  );
  return (
    <>
      <PageHeader
        title={t('production.karigars.title')}
        subtitle={t('production.karigars.subtitle')}
        actions={addButton}
      />
      <FilterChips
        value={tab}
        onChange={setTab}
        options={[
          { value: 'people', label: t('production.karigars.tabPeople') },
          { value: 'work', label: t('production.karigars.tabWork') },
        ]}
      />
      <KeptTab shown={tab === 'work'}>
        <DailyWorkEntry onBegun={setWorkBegun} />
      </KeptTab>
      {tab === 'people' && <KarigarList addButton={addButton} />}
      {adding && (
        <KarigarDialog
          // Whoever adds a name that the day's work needs goes on there.
          onSaved={({ id }) => tab === 'people' && navigate(karigarLink(id))}
          onClose={() => setAdding(false)}
        />
      )}
    </>
  );
}

function KarigarList({ addButton }: { addButton: ReactNode }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  // The empty string stands for all kinds, and the filter below relies on its being falsy. Leaving
  // the people tab unmounts the list, so the choice starts again at all.
  const [kind, setKind] = useState<WorkerKind | ''>('');
  const list = useQuery(karigarsQuery);
  // Adds up what is owed to people and leaves out negative balances, so that one person's advance
  // does not lower what others are due: 50000, -20000 and a missing balance give 50000, not 30000.
  // It covers the whole list, whatever kind is chosen, and is 0 until the list has loaded, which
  // keeps the total hidden.
  const payable = sumOf(list.data ?? [], ({ balance }) => Math.max(0, balance ?? 0));
  return (
    <ProductionLoaded query={list}>
      {(rows) => (
        <>
          <FilterBar>
            <FilterChips
              dense
              value={kind}
              onChange={setKind}
              options={withEmpty(
                t('common.all'),
                toOptions(WORKER_KINDS, (one) => t(`production.workerKind.${one}`)),
              )}
            />
            {canSeeProductionCost && payable > 0 && (
              <Typography sx={{ ml: 'auto' }}>
                {t('production.karigars.totalPayable')}: <MoneyText bold decimals={0} value={payable} />
              </Typography>
            )}
          </FilterBar>
          <ListCard
            empty={
              <EmptyState
                title={t('production.karigars.empty')}
                sub={t('production.karigars.emptyHelp')}
                action={addButton}
              />
            }
          >
            {rows
              .filter(({ karigar }) => !kind || karigar.kind === kind)
              .map(({ karigar, weekPairs, pairsOutside, balance }) => (
                <ListRow
                  key={karigar.id}
                  to={karigarLink(karigar.id)}
                  title={karigar.name}
                  sub={joinParts(
                    karigar.phone,
                    weekPairs !== 0 && t('production.karigars.weekPairs', { count: weekPairs }),
                    pairsOutside !== 0 && t('production.karigars.outsidePairs', { count: pairsOutside }),
                  )}
                  chips={
                    karigar.kind === 'JOBWORKER' && (
                      <ToneChip tone="accent" label={t('production.workerKind.JOBWORKER')} />
                    )
                  }
                  right={canSeeProductionCost && <KarigarBalanceChip balance={balance} />}
                />
              ))}
          </ListCard>
        </>
      )}
    </ProductionLoaded>
  );
}
