/*
 * Lists purchase orders a page at a time, with a search box, a supplier filter and a status
 * filter. The filter lives in the address through useAddressFilter; every control writes to it
 * with set, and the query parameters are worked out from it on each render. A changed filter
 * therefore gives a new query key and a new read, with no separate step to start the search.
 */
import { ORDER_FILTERS } from '@mirvo/domain/purchasing.ts';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { useAddressFilter } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { StartButton } from '../documents/links.tsx';
import { PurchasingTabs } from '../documents/PurchasingTabs.tsx';
import { SupplierFilter } from '../entry/fields.tsx';
import { orderListQuery, PURCHASE_ORDER_PAGE_SIZE } from './api.ts';
import { OrdersTable } from './OrdersTable.tsx';

/**
 * In the three text fields an empty string means no restriction; for status it is the choice
 * labelled as all.
 */
interface Filter {
  q: string;
  supplierId: string;
  status: (typeof ORDER_FILTERS)[number] | '';
  page: number;
}

export function PurchaseOrdersListPage() {
  const t = useT();
  // Without a status in the address the list starts at PENDING, not at all orders. ORDER_FILTERS
  // gives the permitted status values.
  const [{ q, supplierId, status, page }, set] = useAddressFilter<Filter>(
    { q: '', supplierId: '', status: 'PENDING', page: 1 },
    { status: ORDER_FILTERS },
  );
  // Empty choices become undefined. TanStack Query leaves undefined properties out when it hashes
  // a key, so a cleared filter shares the cache entry of one that was never set.
  const params = {
    q: q || undefined,
    supplierId: supplierId || undefined,
    status: status || undefined,
    page,
    limit: PURCHASE_ORDER_PAGE_SIZE,
  };
  // The rows of the last filter or page stay on screen while the next ones load, so the table
  // doesn't vanish between pages.
  const list = useQuery({ ...orderListQuery(params), placeholderData: keepPreviousData });
  // The key is a prefix: it matches the list under every filter and page, and single orders too.
  useInvalidateOnSocketEvents({ 'purchaseOrder.changed': [['purchase-orders']] });
  // Used in the header and again in the empty state. There it is held back while there is search
  // text, since finding nothing then doesn't mean that there are no orders.
  const newOrder = (
    <StartButton adds to="/purchase-orders/new">
      {t('purchases.orders.new')}
    </StartButton>
  );

  return (
    <>
      <PageHeader title={t('purchases.orders.title')} actions={newOrder} />
      <PurchasingTabs current="/purchase-orders" />
      <FilterBar>
        <SearchBox
          label={t('common.search')}
          placeholder={t('purchases.orders.searchHint')}
          value={q}
          onChange={(q) => set({ q })}
        />
        <SupplierFilter value={supplierId} onChange={(supplierId) => set({ supplierId })} />
        <OptionSelect
          label={t('common.status')}
          options={withEmpty(
            t('common.all'),
            toOptions(ORDER_FILTERS, (one) => t(`purchases.orders.status.${one}`)),
          )}
          value={status}
          onChange={(status) => set({ status })}
        />
      </FilterBar>
      <Loaded query={list}>
        {({ rows, total }) => (
          <>
            <OrdersTable
              rows={rows}
              empty={
                <EmptyState
                  title={t('purchases.orders.empty')}
                  sub={t('purchases.orders.emptyHelp')}
                  action={!q && newOrder}
                />
              }
            />
            <Pager page={page} total={total} pageSize={PURCHASE_ORDER_PAGE_SIZE} onChange={(page) => set({ page })} />
          </>
        )}
      </Loaded>
    </>
  );
}
