/*
 * Loads one purchase order by the id in the route and lays out its header, banners, article
 * groups, receipts and facts. The query's cache entry is the single source for the page: the view
 * flows down from it, and the buttons and date editor send changed views back up through onChange,
 * which writes them into the same entry. A socket event about purchase orders marks that entry
 * stale, so changes made elsewhere arrive as well.
 */
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { isOrderOpen } from '@mirvo/domain/purchasing.ts';
import Alert from '@mui/material/Alert';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ArticleGroupsCard, GroupValue, SizeRowsTable } from '../documents/ArticleGroups.tsx';
import { supplierRow } from '../documents/links.tsx';
import { billNoText, useCanSeeCost } from '../purchasing.ts';
import { orderQuery } from './api.ts';
import { EditExpectedDate, OrderActions, type OrderProps } from './OrderActions.tsx';
import { PurchaseOrderStatusChip, receivedText } from './OrdersTable.tsx';

export function PurchaseOrderDetailPage() {
  const t = useT();
  // One query object serves the read, the socket subscription and the cache write. All three must
  // use the same key, or a changed order would land in an entry this page doesn't watch.
  const query = orderQuery(useRouteId());
  const view = useQuery(query);
  const queryClient = useQueryClient();
  // The subscription names this order's key alone, so the event leaves the cached lists untouched
  // from here.
  useInvalidateOnSocketEvents({ 'purchaseOrder.changed': [query.queryKey] });
  return (
    <Loaded query={view} errorHeader={<PageHeader title={t('purchases.orders.one')} back="/purchase-orders" />}>
      {(loaded) => (
        <OrderDetail view={loaded} onChange={(changed) => queryClient.setQueryData(query.queryKey, changed)} />
      )}
    </Loaded>
  );
}

/**
 * Keeps no state of its own. After a cancel or a new date, the view written to the cache comes
 * back in as a prop and the banners, chip and buttons follow from it together.
 */
function OrderDetail({ view, onChange }: OrderProps) {
  const t = useT();
  const { order, groups, purchases } = view;
  // The same field explains both endings: the cancelled banner and the closed-short banner each
  // put it in their text. In the size table, the pending row gets an empty object once the order
  // is no longer open, so an order closed with 7 pairs outstanding doesn't show them as still to
  // come.
  const reason = order.cancelReason;
  return (
    <>
      <PageHeader
        back="/purchase-orders"
        title={order.number}
        subtitle={joinParts(order.supplierName, formatDate(order.date))}
        actions={<OrderActions view={view} onChange={onChange} />}
      />
      {order.status === 'CANCELLED' && (
        <Alert severity="error" sx={{ mb: 2 }}>
          {t('purchases.orders.cancelled', { reason })}
        </Alert>
      )}
      {order.shortClosed && (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('purchases.orders.shortClosed', { reason })}
        </Alert>
      )}
      <DetailColumns aside={<OrderFacts view={view} onChange={onChange} />}>
        <ArticleGroupsCard
          title={t('purchases.orders.items')}
          summary={receivedText(order)}
          groups={groups}
          value={(group) => <GroupValue value={group.amount} rate={group.rate} />}
        >
          {({ sizes, qty, received, pending }) => (
            <SizeRowsTable
              sizes={sizes}
              rows={[
                { label: t('purchases.orders.ordered'), qty },
                { label: t('purchases.orders.received'), qty: received, tone: 'good' },
                { label: t('purchases.orders.pending'), qty: isOrderOpen(order) ? pending : {}, tone: 'alert' },
              ]}
            />
          )}
        </ArticleGroupsCard>
        {purchases.length > 0 && (
          <SectionCard flush title={t('purchases.orders.receipts')}>
            {purchases.map(({ id, number, date, billNo, status, pairs }) => (
              <ListRow
                key={id}
                to={path`/purchases/${id}`}
                title={number}
                sub={joinParts(
                  formatDate(date),
                  billNoText(billNo),
                  status === 'CANCELLED' && t('purchases.status.CANCELLED'),
                )}
                right={pairsText(pairs)}
              />
            ))}
          </SectionCard>
        )}
      </DetailColumns>
    </>
  );
}

/**
 * Builds the side card. Rows that don't apply become falsy values in the list in place of a label
 * and value pair: no location, no staff name, or empty notes give no pair.
 */
function OrderFacts({ view, onChange }: OrderProps) {
  const t = useT();
  // The amount row needs both this right and an amount that isn't null; testing against null
  // rather than for truth keeps a row for an amount of 0.
  const seeCost = useCanSeeCost();
  const { order, location } = view;
  const status = <PurchaseOrderStatusChip order={order} />;
  // The edit button sits beside the date and decides for itself whether to appear, so this row
  // needs no check of status or rights.
  const neededBy = (
    <>
      {formatDate(order.expectedDate)} <EditExpectedDate view={view} onChange={onChange} />
    </>
  );
  return (
    <SectionCard>
      <DefinitionList
        rows={[
          [t('common.status'), status],
          supplierRow(order),
          [t('purchases.orders.date'), formatDate(order.date)],
          [t('purchases.orders.expected'), neededBy],
          location && [t('purchases.orders.deliverTo'), location.name],
          [t('common.pairs'), formatCount(order.pairs)],
          seeCost && order.amount != null && [t('common.amount'), formatRupees(order.amount)],
          order.staffName && [t('purchases.detail.by'), order.staffName],
          order.notes && [t('common.notes'), order.notes],
        ]}
      />
    </SectionCard>
  );
}
