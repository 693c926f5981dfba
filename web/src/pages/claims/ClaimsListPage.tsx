import type { Claim } from '@mirvo/domain/api/claims.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ClaimStatusChip, SupplierClaimChip } from '#topics/claims/ClaimChips.tsx';
import { CLAIM_LIST_TABS } from '#topics/claims/claimStatus.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice, useAddressFilter } from '#ui/address.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { claimListQuery, useFollowClaimChanges } from './api.ts';

export function ClaimsListPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [tab, setTab] = useAddressChoice('tab', CLAIM_LIST_TABS, 'OPEN');
  const [{ q }, setFilter] = useAddressFilter({ q: '' });
  const list = useQuery(claimListQuery(q ? { q } : { customerStatus: tab === 'ALL' ? undefined : tab }));
  useFollowClaimChanges();
  const tabs = CLAIM_LIST_TABS.map((value) => ({
    value,
    label: t(`claims.tab.${value}`),
    count: value === tab ? list.data?.total : null,
  }));

  return (
    <>
      <PageHeader
        title={t('claims.title')}
        actions={
          <>
            <Button variant="outlined" component={Link} to="/claims/suppliers">
              {t('claims.supplierSide')}
            </Button>
            {can('claims', 'create') && <AddButton label={t('claims.new')} variant="contained" to="/claims/new" />}
          </>
        }
      />
      <FilterBar>
        <SearchBox
          label={t('claims.search')}
          placeholder={t('claims.searchPh')}
          value={q}
          onChange={(text) => setFilter({ q: text })}
        />
      </FilterBar>
      {!q && <FilterChips value={tab} onChange={setTab} options={tabs} />}
      <Loaded query={list}>
        {({ rows }) => (
          <ListCard empty={t(q ? 'claims.noMatch' : 'claims.empty')}>
            {rows.map((claim) => (
              <ClaimRow key={claim.id} claim={claim} />
            ))}
          </ListCard>
        )}
      </Loaded>
    </>
  );
}

function ClaimRow({ claim }: { claim: Claim }) {
  const t = useT();
  return (
    <ListRow
      to={path`/claims/${claim.id}`}
      title={joinParts(claim.number, claim.customerName ?? t('claims.noCustomer'))}
      sub={`${describePair(claim)} — ${t(`claims.defect.${claim.defectType}`)}`}
      chips={
        <>
          <ClaimStatusChip status={claim.customerStatus} resolution={claim.resolution} />
          <SupplierClaimChip status={claim.supplierStatus} />
          {claim.outOfWarranty && <ToneChip tone="error" label={t('claims.outOfWarranty')} />}
        </>
      }
      rightSub={
        <TwoLines
          main={formatDate(claim.date)}
          sub={claim.customerStatus === 'OPEN' && t('claims.ageDays', { count: claim.ageDays })}
        />
      }
    />
  );
}
