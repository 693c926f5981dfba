/*
 * Shows a supplier's ledger and the bills still open. The ledger table gets its entries from the
 * caller and works out the balance after each one itself, while the dues tab runs its own query
 * and passes the bills down to a table. Both tables use the same link and type label helpers, so
 * an entry and a bill of the same document lead to the same page. Each gives DataTable a narrow
 * row and a set of columns, which have to be kept in step when a field changes.
 */
import type { DueBill, SupplierAccountEntry } from '@mirvo/domain/api/suppliers.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { SUPPLIER_DUES_BUCKETS, SUPPLIER_LEDGER_TYPES } from '@mirvo/domain/suppliers.ts';
import { useQuery } from '@tanstack/react-query';
import { t, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useActivityText } from '#topics/activity/activityText.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { supplierBalanceText } from '../purchasing.ts';
import { duesQuery } from './api.ts';
import { balanceColour } from './supplierList.ts';

/**
 * A type that is not in SUPPLIER_LEDGER_TYPES gets the OTHER text, so no message key is built from
 * an unknown type. It uses the imported t because it is a plain function and cannot call the hook.
 */
const typeLabel = (type: string) =>
  t(`purchases.ledger.${SUPPLIER_LEDGER_TYPES.find((known) => known === type) ?? 'OTHER'}`);

/**
 * Only purchases and purchase returns that carry an id have a page to open. Any other entry gives
 * undefined, and its row has no link.
 */
function documentLink({ refType, refId }: Pick<SupplierAccountEntry, 'refType' | 'refId'>): string | undefined {
  if (refId && refType === 'purchase') return path`/purchases/${refId}`;
  return refId && refType === 'purchase_return' ? path`/purchases/returns/${refId}` : undefined;
}

/** Newest first, each with the balance after it. */
function withRunningBalance(entries: readonly SupplierAccountEntry[]) {
  // The sum runs in the order given, so the entries must come oldest first. Amounts of 500, -200
  // and 100 get balances of 500, 300 and 400, and are then shown as 400, 300, 500.
  let balance = 0;
  // Both the entries and the list are copied here, so the caller's data keeps its order and its
  // fields.
  return entries.map((entry) => ({ ...entry, balance: (balance += entry.amount) })).toReversed();
}

export function LedgerTable({ entries }: { entries: readonly SupplierAccountEntry[] }) {
  const t = useT();
  const activityText = useActivityText();
  // One helper serves the narrow row and the notes column, so both word a note alike.
  const noteOf = (entry: SupplierAccountEntry) =>
    activityText('supplierLedger', entry.noteCode, entry.noteParams, entry.note);
  // The minus sign is dropped and the colour tells the direction instead: -200 reads as 200 in the
  // success colour, and 200 reads as 200 in the alert colour.
  const coloured = (amount: number) => <MoneyText value={Math.abs(amount)} color={balanceColour(amount)} />;
  return (
    <DataTable
      label={t('purchases.suppliers.tabs.ledger')}
      rows={withRunningBalance(entries)}
      empty={t('purchases.suppliers.noLedger')}
      rowLink={documentLink}
      narrowRow={(entry) => (
        <ListRow
          to={documentLink(entry)}
          title={typeLabel(entry.type)}
          sub={<TwoLines main={joinParts(formatDate(entry.date), entry.refNo)} sub={noteOf(entry)} />}
          right={coloured(entry.amount)}
          rightSub={supplierBalanceText(entry.balance)}
        />
      )}
      columns={[
        { header: t('common.date'), cell: (entry) => formatDate(entry.date), noWrap: true },
        { header: t('purchases.ledger.entry'), cell: (entry) => typeLabel(entry.type), bold: true },
        { header: t('purchases.ledger.ref'), cell: (entry) => entry.refNo ?? '—', noWrap: true },
        { header: t('common.notes'), cell: noteOf },
        {
          header: t('purchases.ledger.added'),
          // The sign picks the column, so an entry shows in either "added" or "less". An amount of
          // 0 fails both tests and leaves both cells empty.
          cell: ({ amount }) => amount > 0 && <MoneyText value={amount} />,
          align: 'right',
        },
        { header: t('purchases.ledger.less'), cell: ({ amount }) => amount < 0 && coloured(amount), align: 'right' },
        { header: t('purchases.suppliers.balance'), money: (entry) => entry.balance, bold: true },
      ]}
    />
  );
}

/**
 * The report is asked for one supplier, so only its first row is used. With no row the cards are
 * left out and the table gets an empty list, which brings up its own message. A bucket with money
 * in it turns red, except notDue, which is not late yet.
 */
export function DuesTab({ supplierId }: { supplierId: string }) {
  const t = useT();
  const report = useQuery(duesQuery(supplierId));
  return (
    <Loaded query={report}>
      {({ rows: [dues] }) => (
        <>
          {dues && (
            <StatGrid>
              {SUPPLIER_DUES_BUCKETS.map((bucket) => (
                <StatCard
                  key={bucket}
                  label={t(`purchases.dues.${bucket}`)}
                  value={formatRupees(dues[bucket], 0)}
                  tone={bucket !== 'notDue' && dues[bucket] > 0 ? 'error' : 'default'}
                />
              ))}
            </StatGrid>
          )}
          <DueBillsTable bills={dues?.bills ?? []} />
        </>
      )}
    </Loaded>
  );
}

function DueBillsTable({ bills }: { bills: readonly DueBill[] }) {
  const t = useT();
  // A bill without a reference number goes by the label of its type, so its row still has a name.
  const nameOf = (bill: DueBill) => bill.refNo ?? typeLabel(bill.type);
  // Gives false for a bill that is not late. The narrow row then shows nothing in that place,
  // while the table column falls back to a dash.
  const lateChip = ({ overdueDays: count }: DueBill) =>
    count > 0 && <ToneChip tone="error" label={t('purchases.dues.lateBy', { count })} />;
  return (
    <DataTable
      label={t('purchases.suppliers.tabs.dues')}
      rows={bills}
      empty={t('purchases.suppliers.noDues')}
      rowLink={documentLink}
      narrowRow={(bill) => (
        <ListRow
          to={documentLink(bill)}
          title={nameOf(bill)}
          sub={joinParts(
            formatDate(bill.date),
            bill.dueDate && t('purchases.detail.due', { date: formatDate(bill.dueDate) }),
          )}
          right={formatRupees(bill.open)}
          rightSub={lateChip(bill)}
        />
      )}
      columns={[
        { header: t('purchases.ledger.ref'), cell: nameOf, noWrap: true },
        { header: t('common.date'), cell: (bill) => formatDate(bill.date), noWrap: true },
        { header: t('purchases.pay.dueDate'), cell: (bill) => formatDate(bill.dueDate), noWrap: true },
        { header: t('purchases.dues.billAmount'), money: (bill) => bill.amount },
        { header: t('purchases.dues.open'), money: (bill) => bill.open, bold: true },
        { header: t('purchases.dues.late'), cell: (bill) => lateChip(bill) || '—' },
      ]}
    />
  );
}
