import type { ChallanRow } from '@mirvo/domain/api/wholesale/documents.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { CHALLAN_KINDS, CHALLAN_STATUSES, OPEN_CHALLAN_STATUSES } from '@mirvo/domain/wholesale.ts';
import Chip from '@mui/material/Chip';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useAddressFilter } from '#ui/address.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { countColumn, dateColumn, numberColumn, partyColumn, rupeesColumn } from '../kit/columns.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';
import { outsideColumns } from './outsideColumns.ts';

const VIEWS = ['open', 'all', 'outside'] as const;
type View = (typeof VIEWS)[number];

export function WholesaleChallansPage() {
  const t = useT();
  // Links from elsewhere choose the first view through `status` and `open`.
  const [address, setAddress] = useAddressFilter({ kind: '', status: '', open: '' }, { kind: CHALLAN_KINDS });
  const statuses = CHALLAN_STATUSES.filter((status) => address.status.split(',').includes(status));
  const [chosenView, setChosenView] = useState<View>('open');
  const view = statuses.length > 0 || address.open === '0' ? 'all' : chosenView;
  const kinds = toOptions(CHALLAN_KINDS, (kind) => t(`wholesale.challan.${kind}`));

  function choose(chosen: View) {
    setChosenView(chosen);
    setAddress({ status: '', open: '' });
  }

  return (
    <WholesaleFrame>
      <PageHeader
        title={t('wholesale.challan.title')}
        actions={<CreateButton label={t('wholesale.challan.new')} to="/wholesale/challans/new" />}
      />
      <FilterBar>
        <FilterChips
          dense
          options={toOptions(VIEWS, (name) => t(`wholesale.challan.view.${name}`))}
          value={statuses.length > 0 ? null : view}
          onChange={choose}
        />
        {statuses.length > 0 && (
          <Chip
            color="primary"
            label={statuses.map((status) => t(`wholesale.status.challan.${status}`)).join(', ')}
            onDelete={() => choose('all')}
          />
        )}
        <ToggleChoice<string>
          aria-label={t('wholesale.challan.kind')}
          options={withEmpty(t('common.all'), kinds)}
          value={address.kind}
          onChange={(kind) => setAddress({ kind })}
          onRelease={() => setAddress({ kind: '' })}
        />
      </FilterBar>
      {view === 'outside' ? (
        <GoodsOutside kind={address.kind} />
      ) : (
        <ChallanList open={view === 'open'} kind={address.kind} status={statuses.join(',')} />
      )}
    </WholesaleFrame>
  );
}

function ChallanList(filter: { open: boolean; kind: string; status: string }) {
  const t = useT();
  const challans = useQuery(wholesaleQueries.challans(filter));
  const age = ({ status, ageDays: count }: ChallanRow) =>
    OPEN_CHALLAN_STATUSES.includes(status) ? t('wholesale.daysN', { count }) : '';
  return (
    <WholesaleLoaded query={challans}>
      {(rows) => (
        <WholesaleTable<ChallanRow>
          rows={rows}
          rowLink={(challan) => path`/wholesale/challans/${challan.id}`}
          empty={t(filter.open ? 'wholesale.challan.noneOpen' : 'wholesale.challan.none')}
          columns={[
            numberColumn(t('wholesale.challan.no'), (challan) => challan.number, 'challan'),
            countColumn(t('wholesale.challan.withParty'), (challan) => challan.openPairs ?? 0, { bold: true }),
            partyColumn((challan) => challan.customer),
            { label: t('wholesale.challan.kind'), text: (challan) => t(`wholesale.challan.${challan.kind}`) },
            dateColumn(t('common.date'), (challan) => challan.date),
            { label: t('wholesale.challan.age'), text: age, num: true },
            rupeesColumn(t('wholesale.challan.openValue'), (challan) => challan.openValue, { blank: true }),
          ]}
        />
      )}
    </WholesaleLoaded>
  );
}

function GoodsOutside({ kind }: { kind: string }) {
  const t = useT();
  const outside = useQuery(wholesaleQueries.outside(kind));
  return (
    <WholesaleLoaded query={outside}>
      {({ totals, parties }) => (
        <>
          <StatGrid>
            <StatCard label={t('wholesale.challan.pairsOutside')} value={formatCount(totals.pairs)} />
            <StatCard label={t('wholesale.col.value')} value={formatRupees(totals.value, 0)} />
          </StatGrid>
          <WholesaleTable
            rows={parties}
            columns={outsideColumns({ total: false })}
            rowLink={(party) => path`/wholesale/parties/${party.customerId}?tab=challans`}
            empty={t('wholesale.challan.nothingOutside')}
          />
        </>
      )}
    </WholesaleLoaded>
  );
}
