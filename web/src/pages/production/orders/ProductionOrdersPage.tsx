import type { ProductionOrderRow } from '@mirvo/domain/api/production/orders.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { isLateOrder } from '@mirvo/domain/production.ts';
import ViewColumnOutlinedIcon from '@mui/icons-material/ViewColumnOutlined';
import ViewListOutlinedIcon from '@mui/icons-material/ViewListOutlined';
import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { articleTitle } from '#topics/print/production/texts.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice, useAddressFilter } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { ORDER_FILTERS, orderListQuery } from '../api.ts';
import { OrderStatusChip } from '../kit/chips.tsx';
import { ProductionLoaded } from '../kit/failures.tsx';
import { orderLink } from '../kit/links.ts';
import { useProductionRights } from '../kit/rights.ts';
import { WipBoard } from './WipBoard.tsx';

const ICON = { fontSize: 20, mr: 0.75 };

export function ProductionOrdersPage() {
  const t = useT();
  const { canCreate } = useProductionRights();
  const [view, setView] = useAddressChoice('view', ['list', 'board'], 'list');
  const newOrder = canCreate && (
    <AddButton variant="contained" label={t('production.orders.new')} to="/production/orders/new" />
  );
  const views = [
    {
      value: 'list',
      label: (
        <>
          <ViewListOutlinedIcon sx={ICON} />
          {t('production.orders.viewList')}
        </>
      ),
    },
    {
      value: 'board',
      label: (
        <>
          <ViewColumnOutlinedIcon sx={ICON} />
          {t('production.orders.viewBoard')}
        </>
      ),
    },
  ] as const;
  return (
    <>
      <PageHeader
        title={t('production.orders.title')}
        subtitle={t('production.orders.subtitle')}
        actions={
          <>
            {newOrder}
            <ToggleChoice options={views} value={view} onChange={setView} />
          </>
        }
      />
      {view === 'board' ? <WipBoard /> : <OrderList newOrder={newOrder} />}
    </>
  );
}

function OrderList({ newOrder }: { newOrder: ReactNode }) {
  const t = useT();
  const [status, setStatus] = useAddressChoice('status', ORDER_FILTERS, 'OPEN');
  const [{ q }, setFilter] = useAddressFilter({ q: '' });
  const list = useQuery(orderListQuery(status, q));
  const labels = {
    OPEN: t('production.orders.filterOpen'),
    DONE: t('production.orderStatus.DONE'),
    CANCELLED: t('production.orderStatus.CANCELLED'),
    ALL: t('common.all'),
  };
  const firstUse = (
    <EmptyState title={t('production.orders.empty')} sub={t('production.orders.emptyHelp')} action={newOrder} />
  );
  return (
    <>
      <FilterBar>
        <SearchBox placeholder={t('production.orders.search')} value={q} onChange={(text) => setFilter({ q: text })} />
        <FilterChips
          dense
          options={toOptions(ORDER_FILTERS, (filter) => labels[filter])}
          value={status}
          onChange={setStatus}
        />
      </FilterBar>
      <ProductionLoaded query={list}>
        {(orders) => (
          <ListCard empty={q || status !== 'OPEN' ? t('production.noMatch') : firstUse}>
            {orders.map((order) => (
              <OrderRow key={order.id} order={order} />
            ))}
          </ListCard>
        )}
      </ProductionLoaded>
    </>
  );
}

function OrderRow({ order }: { order: ProductionOrderRow }) {
  const t = useT();
  const { id, number, date, plannedEnd, status } = order;
  return (
    <ListRow
      to={orderLink(id)}
      title={articleTitle(order)}
      sub={joinParts(number, formatDate(date), plannedEnd && t('production.wip.due', { date: formatDate(plannedEnd) }))}
      chips={
        <>
          <OrderStatusChip status={status} />
          {isLateOrder(order, todayIst()) && <ToneChip tone="error" label={t('production.orders.late')} />}
        </>
      }
      right={pairsText(order.totalPairs)}
      rightSub={status === 'DONE' && t('production.orders.madeShort', { count: order.goodPairs })}
    />
  );
}
