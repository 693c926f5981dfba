/*
 * Shows purchase orders as a table, or as list rows on a narrow screen, and supplies the status
 * chip and received text that the order's own page uses too. The two layouts are built from the
 * same rows and link, and both follow the same two switches: whether the list belongs to one
 * supplier, and whether the staff member may see cost. A change to what one layout shows usually
 * needs its match in the other.
 */
import type { PurchaseOrder } from '@mirvo/domain/api/purchaseOrders.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { isOrderOpen } from '@mirvo/domain/purchasing.ts';
import type { ReactNode } from 'react';
import { t, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { useCanSeeCost } from '../purchasing.ts';

/**
 * Indexed by order.status in the chip below, so a status without an entry here is a type error
 * there.
 */
const STATUS_TONES = { OPEN: 'info', PARTLY_RECEIVED: 'warning', RECEIVED: 'success', CANCELLED: 'default' } as const;

export function PurchaseOrderStatusChip({ order }: { order: PurchaseOrder }) {
  const t = useT();
  // The order of these checks decides the chip. Closed short wins over everything, then late, and
  // only then the plain status. An overdue order that is no longer open falls through to its
  // status, so a received order is not marked late.
  if (order.shortClosed) return <ToneChip label={t('purchases.orders.status.SHORT')} />;
  if (order.overdue && isOrderOpen(order)) return <ToneChip tone="error" label={t('purchases.orders.late')} />;
  return <ToneChip tone={STATUS_TONES[order.status]} label={t(`purchases.orders.status.${order.status}`)} />;
}

/**
 * Uses the imported t, not the hook, because it is a plain function that table cells call outside
 * a component's own render.
 */
export const receivedText = (order: PurchaseOrder): string =>
  t('purchases.orders.gotOf', { got: order.receivedPairs, of: order.pairs });

const orderLink = ({ id }: PurchaseOrder) => path`/purchase-orders/${id}`;

interface Props {
  rows: readonly PurchaseOrder[];
  empty: ReactNode;
  /** On a supplier's own page, which shows neither the name nor amounts. */
  ofSupplier?: boolean;
}

export function OrdersTable({ rows, empty, ofSupplier }: Props) {
  const t = useT();
  // The hook stands first so that it runs on every render; after the && it would be skipped
  // whenever ofSupplier is set, which breaks React's rule on hooks. An amount of 0 still shows in
  // the narrow row, since only null and undefined are left out there.
  const showsAmount = useCanSeeCost() && !ofSupplier;
  return (
    <DataTable
      label={t('purchases.orders.title')}
      rows={rows}
      empty={empty}
      rowLink={orderLink}
      narrowRow={(order) => (
        <ListRow
          to={orderLink(order)}
          title={ofSupplier ? order.number : order.supplierName}
          sub={joinParts(
            !ofSupplier && order.number,
            formatDate(order.date),
            order.expectedDate && t('purchases.orders.neededBy', { date: formatDate(order.expectedDate) }),
            receivedText(order),
          )}
          right={showsAmount && order.amount != null && formatRupees(order.amount)}
          rightSub={<PurchaseOrderStatusChip order={order} />}
        />
      )}
      columns={[
        { header: t('purchases.orders.number'), cell: (order) => order.number, noWrap: true },
        { header: t('common.date'), cell: (order) => formatDate(order.date), noWrap: true },
        !ofSupplier && { header: t('purchases.supplier'), cell: (order) => order.supplierName },
        { header: t('purchases.orders.expected'), cell: (order) => formatDate(order.expectedDate), noWrap: true },
        { header: t('purchases.orders.received'), cell: receivedText },
        showsAmount && { header: t('common.amount'), money: (order) => order.amount },
        { header: t('common.status'), cell: (order) => <PurchaseOrderStatusChip order={order} /> },
      ]}
    />
  );
}
