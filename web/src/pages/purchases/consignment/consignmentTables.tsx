/*
 * Draws the consignment tables: a list of suppliers, a card of lots and a card of past documents.
 * The rows come in ready as props, and nothing is fetched or changed here. Each table states its
 * rows twice, as `columns` and as a `narrowRow` built on `ListRow`, so a figure added to one has
 * to be considered in the other. Suppliers and lots share the same count columns and count texts,
 * because both row types carry the `ConsignmentCounts` fields.
 */
import type {
  ConsignmentCounts,
  ConsignmentDocument,
  ConsignmentLot,
  ConsignmentSupplier,
} from '@mirvo/domain/api/consignment.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { t, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import type { Columns } from '#ui/columns.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';

/**
 * Built by a call, so the headers are looked up while a table renders and not once when the module
 * loads. Suppliers and lots both spread these in, so a change here shows in both tables.
 */
const countColumns = (): Columns<ConsignmentCounts> => [
  { header: t('purchases.consignment.received'), count: (row) => row.received },
  { header: t('purchases.consignment.sold'), count: (row) => row.sold },
  { header: t('purchases.consignment.returned'), count: (row) => row.returned },
  { header: t('purchases.consignment.inHand'), count: (row) => row.inHand },
  { header: t('purchases.consignment.unsettled'), count: (row) => row.toSettle, bold: true },
];

const countsLine = ({ received, sold, returned }: ConsignmentCounts) =>
  t('purchases.consignment.line', { received, sold, returned });

export const inHandText = ({ inHand }: ConsignmentCounts): string =>
  t('purchases.consignment.inHandPairs', { count: inHand });

/**
 * False when nothing is left to settle. The supplier list relies on that: its `||` then puts the
 * green chip in place, while a lot passes the false on and gets no chip.
 */
const toPayChip = ({ toSettle }: ConsignmentCounts) =>
  toSettle > 0 && <ToneChip tone="warning" label={t('purchases.consignment.toSettlePairs', { count: toSettle })} />;

/**
 * Serves the wide row and the narrow one alike, so both open the same supplier.
 */
const stockLink = ({ supplier }: ConsignmentSupplier) => path`/suppliers/consignment?supplier=${supplier.id}`;

export function ConsignorsTable({ rows }: { rows: readonly ConsignmentSupplier[] }) {
  const t = useT();
  return (
    <DataTable
      label={t('purchases.consignment.title')}
      rows={rows}
      rowLink={stockLink}
      narrowRow={(row) => (
        <ListRow
          to={stockLink(row)}
          title={row.supplier.name}
          sub={<TwoLines main={countsLine(row)} sub={inHandText(row)} />}
          chips={toPayChip(row) || <ToneChip tone="success" label={t('purchases.consignment.upToDate')} />}
          right={row.toSettle > 0 && formatRupees(row.toSettleValue)}
        />
      )}
      columns={[
        { header: t('purchases.supplier'), cell: (row) => row.supplier.name },
        ...countColumns(),
        { header: t('purchases.consignment.toPay'), money: (row) => row.toSettleValue, bold: true },
      ]}
    />
  );
}

/**
 * The narrow row leaves out the rate and the lot's own name; those stand only among the columns.
 */
export function LotsCard({ lots }: { lots: readonly ConsignmentLot[] }) {
  const t = useT();
  return (
    <SectionCard flush title={t('purchases.consignment.lots')}>
      <DataTable
        bare
        rows={lots}
        narrowRow={(lot) => (
          <ListRow
            title={describePair(lot)}
            sub={<TwoLines main={joinParts(lot.purchaseNumber, formatDate(lot.date))} sub={countsLine(lot)} />}
            chips={toPayChip(lot)}
            rightSub={inHandText(lot)}
          />
        )}
        columns={[
          { header: t('common.article'), cell: (lot) => <TwoLines main={<b>{describePair(lot)}</b>} sub={lot.name} /> },
          { header: t('purchases.number'), cell: (lot) => lot.purchaseNumber, noWrap: true },
          ...countColumns(),
          { header: t('purchases.entry.rate'), money: (lot) => lot.rate },
        ]}
      />
    </SectionCard>
  );
}

export function HistoryCard({ docs }: { docs: readonly ConsignmentDocument[] }) {
  const t = useT();
  // The message key is built from the kind, so a new kind of document needs its own text under
  // `purchases.consignment.kind`.
  const kindOf = (doc: ConsignmentDocument) => t(`purchases.consignment.kind.${doc.kind}`);
  // Only a settlement shows its total. For another kind the narrow row gets false and the column
  // gets null, even if the document carries an amount.
  return (
    <SectionCard flush title={t('purchases.consignment.history')}>
      <DataTable
        bare
        rows={docs}
        narrowRow={(doc) => (
          <ListRow
            title={doc.number}
            sub={joinParts(kindOf(doc), formatDate(doc.date), doc.note)}
            right={doc.kind === 'SETTLEMENT' && formatRupees(doc.total)}
            rightSub={pairsText(doc.pairs)}
          />
        )}
        columns={[
          { header: t('purchases.ledger.ref'), cell: (doc) => doc.number, bold: true, noWrap: true },
          { header: t('common.date'), cell: (doc) => formatDate(doc.date), noWrap: true },
          { header: t('purchases.ledger.entry'), cell: kindOf },
          { header: t('common.pairs'), count: (doc) => doc.pairs },
          { header: t('common.total'), money: (doc) => (doc.kind === 'SETTLEMENT' ? doc.total : null) },
          { header: t('purchases.consignment.paidNow'), money: (doc) => doc.paidNow },
        ]}
      />
    </SectionCard>
  );
}
