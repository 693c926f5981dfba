/*
 * Shows stock transfers under three tabs: the transfers themselves, the pairs now in transit, and
 * suggestions. The page component holds the chosen tab and renders one body at a time, so a tab's
 * component exists only while its tab is chosen. Both lists here run a query from api.ts and hand
 * it to Loaded, which calls back with the data. Cards and rows lead on to a single transfer
 * through transferLink.
 */
import type { TransferListRow } from '@mirvo/domain/api/transfers.ts';
import { TRANSFER_STATUSES, type TransferStatus } from '@mirvo/domain/stockops.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice } from '#ui/address.ts';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { ItemCard, ItemHead, Toned } from '../kit/cards.tsx';
import { inTransitQuery, transferLink, TRANSFERS, transfersQuery } from './api.ts';
import { NeedsTwoLocations } from './NeedsTwoLocations.tsx';
import { TransferStatusChip } from './TransferStatusChip.tsx';
import { TransferSuggestionsTab } from './TransferSuggestionsTab.tsx';

export function TransfersPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // `as const` keeps the three names as literal types, so the compiler can check the comparisons
  // with `tab` below. A further tab needs its name here, an option in TabBar and a line that
  // renders its body.
  const [tab, setTab] = useAddressChoice('tab', ['list', 'transit', 'suggest'] as const, 'list');
  // React Query matches keys by prefix, so the single key ['transfers'] covers ['transfers',
  // 'transit'] as well as ['transfers', 'list', status]. Subscribing here rather than in a tab
  // keeps it in place while the user switches between them.
  useInvalidateOnSocketEvents({ 'transfer.changed': [TRANSFERS] });
  return (
    <NeedsTwoLocations>
      <PageHeader
        title={t('stockops.transfer.title')}
        subtitle={t('stockops.transfer.subtitle')}
        actions={
          can('transfers', 'create') && (
            <AddButton label={t('stockops.transfer.new')} variant="contained" to="/transfers/new" />
          )
        }
      />
      <TabBar
        value={tab}
        onChange={setTab}
        options={[
          { value: 'list', label: t('stockops.transfer.tabList') },
          { value: 'transit', label: t('stockops.transfer.tabTransit') },
          { value: 'suggest', label: t('stockops.transfer.tabSuggest') },
        ]}
      />
      {tab === 'list' && <TransferList />}
      {tab === 'transit' && <InTransitList />}
      {tab === 'suggest' && <TransferSuggestionsTab />}
    </NeedsTwoLocations>
  );
}

function TransferList() {
  const t = useT();
  // The empty string stands for every status. The choice is local state, so it returns to "all"
  // when this tab is left and opened again.
  const [status, setStatus] = useState<TransferStatus | ''>('');
  // The status is part of the query key: each choice has a cache entry of its own, and going back
  // to an earlier one can show its cached rows.
  const list = useQuery(transfersQuery(status));
  return (
    <>
      <FilterBar>
        <OptionSelect
          label={t('common.status')}
          value={status}
          onChange={setStatus}
          options={withEmpty(
            t('common.all'),
            toOptions(TRANSFER_STATUSES, (one) => t(`stockops.transfer.status.${one}`)),
          )}
        />
      </FilterBar>
      <Loaded query={list}>
        {({ rows }) =>
          rows.length === 0 ? (
            <EmptyState title={t('stockops.transfer.none')} sub={t('stockops.transfer.noneHelp')} />
          ) : (
            <CardGrid columns={{ md: 2 }}>
              {rows.map((transfer) => (
                <TransferCard key={transfer.id} transfer={transfer} />
              ))}
            </CardGrid>
          )
        }
      </Loaded>
    </>
  );
}

/**
 * The number of lost pairs passes through Boolean before `&&`, because React would print a bare 0
 * on the card. With lossPairs 0 nothing appears, with 2 the short-count text does.
 */
function TransferCard({ transfer }: { transfer: TransferListRow }) {
  const t = useT();
  return (
    <ItemCard to={transferLink(transfer.id)}>
      <ItemHead
        title={transfer.number}
        sub={
          <>
            <div>
              {transfer.fromName} → {transfer.toName}
            </div>
            {joinParts(formatDate(transfer.date), pairsText(transfer.pairs))}
          </>
        }
        right={
          <>
            <TransferStatusChip status={transfer.status} />
            {Boolean(transfer.lossPairs) && (
              <Toned>{t('stockops.transfer.shortN', { count: transfer.lossPairs })}</Toned>
            )}
          </>
        }
      />
    </ItemCard>
  );
}

/**
 * An entry is one variant on its way to one location, so the key needs both: variant v1 going to
 * North and to South gives "v1|North" and "v1|South". The row lists the numbers of all its
 * transfers but links only to the first; with an empty transfers array `to` is undefined.
 */
function InTransitList() {
  const t = useT();
  const list = useQuery(inTransitQuery);
  return (
    <Loaded query={list}>
      {(pairs) => (
        <ListCard empty={t('stockops.transfer.noTransit')}>
          {pairs.map(({ transfers, ...pair }) => (
            <ListRow
              key={`${pair.variantId}|${pair.toName}`}
              to={transfers[0] && transferLink(transfers[0].id)}
              title={describePair(pair)}
              sub={joinParts(
                t('stockops.transfer.goingTo', { to: pair.toName }),
                transfers.map(({ number }) => number).join(', '),
              )}
              right={pairsText(pair.qty)}
            />
          ))}
        </ListCard>
      )}
    </Loaded>
  );
}
