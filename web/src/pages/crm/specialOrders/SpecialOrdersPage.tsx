/*
 * Lists special orders by status tab or by search text, both kept in the page address. Tab and
 * text together form the query, and the query object is part of the cache key, so changing either
 * one loads its own list. Each row then works out its amount, chips and dates from the order's
 * status.
 */
import type { SpecialOrderRow } from '@mirvo/domain/api/specialOrders.ts';
import { isSpecialOrderOpen, SPECIAL_ORDER_STATUSES } from '@mirvo/domain/crm.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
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
import { orderListQuery } from './api.ts';
import { isAwaited, OrderStatusChip } from './OrderStatus.tsx';

/**
 * ACTIVE is a tab of this page and not an order status, so it needs its own label and its own
 * mapping in the query. CANCELLED is added by hand because the stepper's list of statuses runs
 * without it.
 */
const SPECIAL_ORDER_TABS = ['ACTIVE', ...SPECIAL_ORDER_STATUSES, 'CANCELLED'] as const;

export function SpecialOrdersPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [tab, setTab] = useAddressChoice('tab', SPECIAL_ORDER_TABS, 'ACTIVE');
  const [{ q }, setFilter] = useAddressFilter({ q: '' });
  const tabStatus = tab === 'ACTIVE' ? undefined : tab;
  // A search looks through orders of every status: with text in q the chosen tab is ignored and
  // 'ALL' is sent. Tab ARRIVED with no text sends ARRIVED; the same tab with "9" typed sends 'ALL'
  // and "9". The tab chips are hidden during a search for the same reason, and the tab applies
  // again once the box is cleared.
  const list = useQuery(orderListQuery({ status: q ? 'ALL' : tabStatus, q: q || undefined, pageSize: 100 }));
  // Stock changes refresh the list too, because the in-stock chip on a row depends on stock and
  // not only on the order.
  useInvalidateOnSocketEvents({ 'specialOrder.changed': [['special-orders']], 'stock.changed': [['special-orders']] });

  // Only the chosen tab can show a count, since the total comes with the list that was loaded for
  // it. The others get null.
  const tabs = SPECIAL_ORDER_TABS.map((value) => ({
    value,
    label: t(value === 'ACTIVE' ? 'crm.orders.active' : `crm.orderStatus.${value}`),
    count: value === tab ? list.data?.total : null,
  }));
  return (
    <>
      <PageHeader
        title={t('crm.orders.title')}
        actions={
          can('billing', 'create') && (
            <AddButton label={t('crm.orders.new')} variant="contained" to="/special-orders/new" />
          )
        }
      />
      <FilterBar>
        <SearchBox
          label={t('common.search')}
          placeholder={t('crm.orders.searchPh')}
          value={q}
          onChange={(text) => setFilter({ q: text })}
        />
        {!q && <FilterChips dense value={tab} onChange={setTab} options={tabs} />}
      </FilterBar>
      <Loaded query={list}>
        {({ rows }) => (
          <ListCard empty={t('crm.orders.empty')}>
            {rows.map((order) => (
              <OrderRow key={order.id} order={order} />
            ))}
          </ListCard>
        )}
      </Loaded>
    </>
  );
}

function OrderRow({ order }: { order: SpecialOrderRow }) {
  const t = useT();
  const { item, qty, status, expectedDate, total } = order;
  const isOpen = isSpecialOrderOpen(status);
  // An open order shows what is still to pay, a closed one its full total. The balance can fall
  // below zero, so it is held at 0 for display: a total of 2000 with a balance of -100 shows 0.
  // When the total is 0, no amount is shown at all.
  const amount = isOpen ? order.balance : total;
  // Still awaited, yet in stock now: this tones the whole row and adds the in-stock chip.
  const canBeFilled = isAwaited(order) && order.inStockNow;
  return (
    <ListRow
      to={path`/special-orders/${order.id}`}
      tone={canBeFilled ? 'warning' : undefined}
      title={joinParts(order.number, order.customerName)}
      sub={qty > 1 ? `${item} × ${qty}` : item}
      chips={
        <>
          <OrderStatusChip status={status} />
          {canBeFilled && <ToneChip label={t('crm.orders.inStockNow')} tone="success" />}
          {isAwaited(order) && expectedDate && (
            <ToneChip label={t('crm.orders.by', { date: formatDate(expectedDate) })} />
          )}
        </>
      }
      right={total > 0 && formatRupees(Math.max(0, amount), 0)}
      rightSub={isOpen ? total > 0 && t('crm.orders.balance') : formatDate(order.deliveredOn ?? order.cancelledOn)}
    />
  );
}
