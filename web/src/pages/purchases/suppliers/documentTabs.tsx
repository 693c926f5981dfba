/*
 * The document tabs of one supplier: purchases, orders and returns. Each runs its own query by
 * supplier id and draws its table only through Loaded. Purchases and orders reuse the tables of
 * their own pages with ofSupplier set, while returns build their table here. The right to see cost
 * adds a notice under the purchases and takes the money out of the returns.
 */
import type { DebitNote } from '@mirvo/domain/api/debitNotes.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { purchaseListQuery } from '../bills/api.ts';
import { PurchasesTable } from '../bills/PurchasesTable.tsx';
import { StartButton } from '../documents/links.tsx';
import { orderListQuery } from '../orders/api.ts';
import { OrdersTable } from '../orders/OrdersTable.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { debitNotesQuery } from '../returns/api.ts';

interface Props {
  supplierId: string;
}

/** The tabs show the latest documents and have no pages. */
const limit = 100;

/**
 * The notice stands outside Loaded, so a user without the cost right sees it whatever state the
 * list is in.
 */
export function PurchasesTab({ supplierId }: Props) {
  const t = useT();
  // Here the right decides the notice alone; PurchasesTable is not told of it.
  const seeCost = useCanSeeCost();
  const list = useQuery(purchaseListQuery({ supplierId, limit }));
  return (
    <>
      <Loaded query={list}>
        {({ rows }) => <PurchasesTable ofSupplier rows={rows} empty={t('purchases.empty')} />}
      </Loaded>
      {!seeCost && <Alert severity="info">{t('purchases.suppliers.noCost')}</Alert>}
    </>
  );
}

/**
 * Takes no account of the cost right, unlike the other two tabs.
 */
export function OrdersTab({ supplierId }: Props) {
  const t = useT();
  const list = useQuery(orderListQuery({ supplierId, limit }));
  return (
    <Loaded query={list}>
      {({ rows }) => <OrdersTable ofSupplier rows={rows} empty={t('purchases.orders.empty')} />}
    </Loaded>
  );
}

/**
 * Shared by the table row and the narrow row, so both open the same return.
 */
const noteLink = ({ id }: DebitNote) => path`/purchases/returns/${id}`;

/**
 * The shared limit is not passed to this query. Without the cost right, the total is missing from
 * both layouts: the narrow row gets false on its right side, and the column list holds false in
 * place of the total column.
 */
export function ReturnsTab({ supplierId }: Props) {
  const t = useT();
  const seeCost = useCanSeeCost();
  const list = useQuery(debitNotesQuery(supplierId));
  // Handed only to the empty state, so the button goes once the supplier has a return. The address
  // carries the supplier id to the new return page.
  const newReturn = (
    <StartButton to={path`/purchases/returns/new?supplier=${supplierId}`}>{t('purchases.returns.new')}</StartButton>
  );
  return (
    <Loaded query={list}>
      {({ rows }) => (
        <DataTable
          label={t('purchases.returns.title')}
          rows={rows}
          empty={<EmptyState title={t('purchases.returns.empty')} action={newReturn} />}
          rowLink={noteLink}
          narrowRow={(note) => (
            <ListRow
              to={noteLink(note)}
              title={note.number}
              sub={joinParts(formatDate(note.date), note.purchaseNumber, note.reason)}
              right={seeCost && formatRupees(note.total)}
              rightSub={pairsText(note.pairs)}
            />
          )}
          columns={[
            { header: t('purchases.returns.number'), cell: (note) => note.number, noWrap: true },
            { header: t('common.date'), cell: (note) => formatDate(note.date), noWrap: true },
            { header: t('purchases.returns.against'), cell: (note) => note.purchaseNumber ?? '—' },
            { header: t('common.reason'), cell: (note) => note.reason },
            { header: t('common.pairs'), count: (note) => note.pairs },
            seeCost && { header: t('common.total'), money: (note) => note.total, bold: true },
          ]}
        />
      )}
    </Loaded>
  );
}
