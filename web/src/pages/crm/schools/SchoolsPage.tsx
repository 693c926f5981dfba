/*
 * The entry page for schools, switching between cards of all listed schools and a plan of the
 * demand for a season. The chosen view lives in the address, and each view runs its own query only
 * while it is shown. Adding a school opens the shared form dialog and then leads to the new
 * school's setup tab.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CardGrid, RecordCard } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { schoolListQuery, seasonPlanQuery } from './api.ts';
import { DemandView } from './DemandView.tsx';
import { SeasonField, useSeason } from './schoolFields.tsx';
import { SchoolFormDialog } from './SchoolFormDialog.tsx';

/**
 * Used both as the tab values in the address and as the endings of the message keys, so the two
 * must change together.
 */
const VIEWS = ['schools', 'plan'] as const;

/**
 * After a save the user lands on setup rather than bookings, because a school without a shoe
 * cannot take bookings yet. The id in that address comes from the saved record.
 */
export function SchoolsPage() {
  const t = useT();
  const navigate = useNavigate();
  const { can } = useCurrentStaffRights();
  const [view, setView] = useAddressChoice('tab', VIEWS, 'schools');
  // Kept out of the address, unlike the view, so a reload closes the dialog.
  const [adding, setAdding] = useState(false);
  return (
    <>
      <PageHeader
        title={t('crm.schools.title')}
        actions={
          can('customers', 'create') && (
            <AddButton label={t('crm.schools.add')} variant="contained" onClick={() => setAdding(true)} />
          )
        }
      />
      <FilterChips value={view} onChange={setView} options={toOptions(VIEWS, (each) => t(`crm.schools.tab.${each}`))} />
      {view === 'schools' ? <SchoolCards /> : <SeasonPlan />}
      {adding && (
        <SchoolFormDialog
          onSaved={({ id }) => navigate(path`/schools/${id}?tab=setup`)}
          onClose={() => setAdding(false)}
        />
      )}
    </>
  );
}

/**
 * In this summary shoes is a number, not the list that a single school's view carries. A school
 * with booked pairs above 0 gets the warning tone, and an inactive one is still listed, marked by
 * a chip.
 */
function SchoolCards() {
  const t = useT();
  const list = useQuery(schoolListQuery);
  return (
    <Loaded query={list}>
      {(schools) => (
        <CardGrid empty={<EmptyState title={t('crm.schools.empty')} sub={t('crm.schools.emptyHelp')} />}>
          {schools.map(({ id, name, contactName, phone, shoes, bookedPairs, active }) => (
            <RecordCard key={id} title={name} to={path`/schools/${id}`}>
              <Hint>{joinParts(contactName, phone)}</Hint>
              <ButtonRow>
                <ToneChip label={t('crm.schools.shoesN', { count: shoes })} />
                <ToneChip
                  label={t('crm.schools.bookedN', { count: bookedPairs })}
                  tone={bookedPairs > 0 ? 'warning' : 'default'}
                />
                {!active && <ToneChip label={t('crm.schools.inactive')} />}
              </ButtonRow>
            </RecordCard>
          ))}
        </CardGrid>
      )}
    </Loaded>
  );
}

/**
 * Has a season state of its own, separate from the one on a school's page. Switching to the cards
 * unmounts this component, so the typed season is gone on return.
 */
function SeasonPlan() {
  const t = useT();
  const season = useSeason();
  // Follows the settled season, so typing a name of several letters without a pause leads to one
  // new query instead of one per letter. A blank season is a valid state with its own cache entry.
  const plan = useQuery(seasonPlanQuery(season.settled));
  return (
    <>
      <FilterBar>
        <SeasonField {...season.field} />
        <Hint>{t('crm.schools.planHelp')}</Hint>
      </FilterBar>
      <Loaded query={plan}>{(demand) => <DemandView demand={demand} />}</Loaded>
    </>
  );
}
