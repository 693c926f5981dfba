import type { PurchaseListRow } from '@mirvo/domain/api/purchases.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { billNoText, useCanSeeCost } from '../purchasing.ts';

interface Props {
  rows: readonly PurchaseListRow[];
  empty: ReactNode;
  /** On a supplier's own page, whose account tells what is paid. */
  ofSupplier?: boolean;
}

const PAID_TONES = { PAID: 'success', PARTLY: 'info', UNPAID: 'warning' } as const;

const purchaseLink = ({ id }: PurchaseListRow) => path`/purchases/${id}`;

export function PurchasesTable({ rows, empty, ofSupplier }: Props) {
  const t = useT();
  const seeCost = useCanSeeCost();

  const chips = ({ status, consignment, paidStatus, returnedPairs }: PurchaseListRow) => (
    <>
      {status === 'CANCELLED' && <ToneChip tone="error" label={t('purchases.status.CANCELLED')} />}
      {consignment && <ToneChip tone="info" label={t('purchases.consignment.tag')} />}
      {!ofSupplier && seeCost && paidStatus && (
        <ToneChip tone={PAID_TONES[paidStatus]} label={t(`purchases.status.${paidStatus}`)} />
      )}
      {!ofSupplier && returnedPairs > 0 && (
        <ToneChip label={t('purchases.status.returned', { count: returnedPairs })} />
      )}
    </>
  );

  return (
    <DataTable
      label={t('purchases.title')}
      rows={rows}
      empty={empty}
      rowLink={purchaseLink}
      rowTone={(row) => row.status === 'CANCELLED' && 'muted'}
      narrowRow={(row) => (
        <ListRow
          to={purchaseLink(row)}
          title={ofSupplier ? row.number : row.supplierName}
          sub={joinParts(!ofSupplier && row.number, formatDate(row.date), billNoText(row.billNo), pairsText(row.pairs))}
          chips={chips(row)}
          right={seeCost && row.total != null && formatRupees(row.total)}
        />
      )}
      columns={[
        { header: t('purchases.number'), cell: (row) => row.number, noWrap: true },
        { header: t('common.date'), cell: (row) => formatDate(row.date), noWrap: true },
        !ofSupplier && { header: t('purchases.supplier'), cell: (row) => row.supplierName },
        { header: t('purchases.billNo'), cell: (row) => row.billNo ?? '—' },
        { header: t('common.pairs'), count: (row) => row.pairs },
        seeCost && { header: t('common.total'), money: (row) => row.total, bold: true },
        {
          header: t('common.status'),
          cell: (row) => <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5 }}>{chips(row)}</Box>,
        },
      ]}
    />
  );
}
