/*
 * Lists the wholesale parties with their outstanding and overdue totals, and lets the user search,
 * filter, open and add them. Search text, agent and the dues switch form one filter, which is both
 * what the controls show and what the parties query is made from. Totals and rows come from that
 * same query, so they belong to the same filter. A party added through the dialog is opened at
 * once on its own page.
 */
import type { PartyRow } from '@mirvo/domain/api/wholesale/parties.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useAddressFilter } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDateOrBlank, joinParts } from '#ui/format.ts';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { Outdated } from '#ui/Outdated.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SearchBox } from '#ui/SearchBox.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { countColumn, overdueColumn, rupeesColumn } from '../kit/columns.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { CreditLimitBar } from '../kit/CreditLimitBar.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';
import { PartyFormDialog } from './PartyFormDialog.tsx';

export function WholesalePartiesPage() {
  const t = useT();
  const navigate = useNavigate();
  const narrow = useIsNarrowScreen();
  // Each control sets just its own part. The defaults must stay falsy, because the empty list's
  // text takes any truthy value to mean that a filter is on.
  const [filter, setFilter] = useAddressFilter<{ q: string; agentId: string; onlyDue: boolean }>({
    q: '',
    agentId: '',
    onlyDue: false,
  });
  // The dialog is mounted only while this is true, so adding starts with a fresh form each time.
  const [adding, setAdding] = useState(false);
  const parties = useQuery(wholesaleQueries.parties(filter));
  // Empty until loaded, and the agent filter stays hidden while it is. A list under a minute old
  // is not fetched again.
  const agents = useQuery({ ...wholesaleQueries.agents(), staleTime: 60_000 }).data ?? [];
  // Undefined before the first answer, when no cards are shown.
  const totals = parties.data?.totals;
  const addButton = <CreateButton label={t('wholesale.party.add')} onClick={() => setAdding(true)} />;
  // Tells "no party matches" from "no party yet": with an empty search but the dues switch on, it
  // is the former.
  const nothing = t(Object.values(filter).some(Boolean) ? 'wholesale.party.noMatch' : 'wholesale.party.none');

  // While placeholder data stands in for a new filter's answer, the cards are marked as outdated.
  // The search box takes the cursor except on narrow screens. The empty list offers the add button
  // unless there is search text; an agent or the dues switch alone does not hide it.
  return (
    <WholesaleFrame>
      <PageHeader title={t('wholesale.party.title')} actions={addButton} />
      {totals && (
        <Outdated when={parties.isPlaceholderData}>
          <StatGrid>
            <StatCard
              label={t('wholesale.outstanding')}
              value={formatRupees(totals.outstanding, 0)}
              sub={t('wholesale.party.count', { count: totals.parties })}
            />
            <StatCard
              label={t('wholesale.overdue')}
              value={formatRupees(totals.overdue, 0)}
              tone={totals.overdue > 0 ? 'error' : 'default'}
            />
          </StatGrid>
        </Outdated>
      )}
      <FilterBar>
        <SearchBox
          autoFocus={!narrow}
          placeholder={t('wholesale.party.searchHint')}
          value={filter.q}
          onChange={(q) => setFilter({ q })}
        />
        {agents.length > 0 && (
          <OptionSelect
            label={t('wholesale.agent.one')}
            options={withEmpty(t('common.all'), namedOptions(agents))}
            value={filter.agentId}
            onChange={(agentId) => setFilter({ agentId })}
          />
        )}
        <SwitchField
          label={t('wholesale.party.onlyDue')}
          value={filter.onlyDue}
          onChange={(onlyDue) => setFilter({ onlyDue })}
        />
      </FilterBar>
      <WholesaleLoaded query={parties}>
        {({ rows }) => (
          <PartiesTable rows={rows} empty={<EmptyState title={nothing} action={!filter.q && addButton} />} />
        )}
      </WholesaleLoaded>
      {adding && (
        <PartyFormDialog
          onSaved={(party) => navigate(path`/wholesale/parties/${party.id}`)}
          onClose={() => setAdding(false)}
        />
      )}
    </WholesaleFrame>
  );
}

/**
 * Two separate warnings can show on a party: the row is alerted when something is overdue, and the
 * outstanding amount when the party is over its credit limit. A party can have either without the
 * other.
 */
function PartiesTable({ rows, empty }: { rows: PartyRow[]; empty: ReactNode }) {
  const t = useT();
  return (
    <WholesaleTable<PartyRow>
      rows={rows}
      empty={empty}
      rowLink={(party) => path`/wholesale/parties/${party.id}`}
      alert={(party) => party.overdue > 0}
      columns={[
        {
          label: t('wholesale.party.one'),
          text: (party) => party.name,
          // City and phone are joined into the second line.
          node: (party) => <TwoLines main={party.name} sub={joinParts(party.city, party.phone)} />,
        },
        rupeesColumn(t('wholesale.outstanding'), (party) => party.outstanding, {
          bold: true,
          // Taken from the row as it comes, not worked out here from the outstanding amount and
          // the limit.
          alarm: (party) => party.overLimit,
          total: true,
        }),
        {
          label: t('wholesale.limitUsed'),
          // The text form of this column is the limit alone; the share used appears only in the
          // bar.
          text: (party) => formatRupees(party.creditLimit, 0),
          node: (party) => <CreditLimitBar outstanding={party.outstanding} limit={party.creditLimit} />,
        },
        {
          ...overdueColumn<PartyRow>(),
          // Replaces the node of the shared overdue column, so it must follow the spread. Nothing
          // shows unless the amount is above zero: 1200 overdue by 8 days gives the amount with
          // the days late below it, and 0 gives an empty cell. The days are renamed to count
          // because the message takes them under that name.
          node: ({ overdue, daysOverdue: count }) =>
            overdue > 0 && (
              <TwoLines
                main={<Verdict bad>{formatRupees(overdue, 0)}</Verdict>}
                sub={t('wholesale.daysLate', { count })}
              />
            ),
        },
        countColumn(t('wholesale.openBills'), (party) => party.openBills, { blank: true }),
        { label: t('wholesale.agent.one'), text: (party) => party.agentName },
        {
          label: t('wholesale.lastBill'),
          // The blank form serves parties that have no bill yet.
          text: (party) => formatDateOrBlank(party.lastBillDate),
          noWrap: true,
          wideOnly: true,
        },
      ]}
    />
  );
}
