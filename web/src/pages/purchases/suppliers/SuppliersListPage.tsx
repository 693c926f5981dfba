/*
 * Lists the suppliers with their balances and overdue amounts, below the totals and a search box.
 * supplierRows takes the supplier list, the dues report's rows and the filter, and gives the rows
 * that SuppliersTable draws, as columns or as compact list rows. A click on the overdue total
 * switches the filter between all suppliers and the overdue ones. The dues report is fetched just
 * for staff who may see cost, and the list works without it.
 */
import type { Supplier, SupplierDuesReport } from '@mirvo/domain/api/suppliers.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { useNavigate } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { purchaseSuppliersQuery } from '#topics/suppliers/api.ts';
import { SupplierDialog } from '#topics/suppliers/SupplierDialog.tsx';
import { useAddressFilter } from '#ui/address.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { StartButton } from '../documents/links.tsx';
import { PurchasingTabs } from '../documents/PurchasingTabs.tsx';
import { supplierBalanceText, useCanSeeCost } from '../purchasing.ts';
import { duesQuery } from './api.ts';
import { balanceColour, brandNamesOf, type SupplierFilter, type SupplierRow, supplierRows } from './supplierList.ts';

/**
 * A purchase, its cancellation or a return can change balances and dues. The second key names the
 * dues alone, so other queries under purchases are left as they are.
 */
const ACCOUNTS = [['suppliers'], ['purchases', 'dues']];

/**
 * The one place for a supplier's address, used by both row layouts and by the step to a newly
 * saved supplier.
 */
const supplierLink = ({ id }: Supplier) => path`/suppliers/${id}`;

export function SuppliersListPage() {
  const t = useT();
  const navigate = useNavigate();
  const list = useQuery(purchaseSuppliersQuery);
  // This is undefined without the right to see cost, while loading and after a failure. The totals
  // are then left out and the rows are built with an empty dues list, so the supplier list does
  // not wait for the report.
  const dues = useQuery({ ...duesQuery(), enabled: useCanSeeCost() }).data;
  const [filter, setFilter] = useAddressFilter<SupplierFilter>({ search: '', overdueOnly: false });
  // Once the new supplier is saved, the page moves on to that supplier's own page.
  const [adding, setAdding] = useState(false);
  useInvalidateOnSocketEvents({
    'purchase.created': ACCOUNTS,
    'purchase.cancelled': ACCOUNTS,
    'purchase.returned': ACCOUNTS,
  });

  const { search, overdueOnly } = filter;
  const add = (
    <StartButton adds to={() => setAdding(true)}>
      {t('purchases.suppliers.add')}
    </StartButton>
  );
  // With a search text or the overdue filter on, no rows means no match, and a plain message is
  // enough. An empty list without a filter offers the button to add a supplier instead.
  const empty =
    search || overdueOnly ? (
      t('purchases.suppliers.noMatch')
    ) : (
      <EmptyState title={t('purchases.suppliers.empty')} sub={t('purchases.suppliers.emptyHelp')} action={add} />
    );

  return (
    <>
      <PageHeader title={t('purchases.suppliers.title')} actions={add} />
      <PurchasingTabs current="/suppliers" />
      {dues && (
        <DuesFigures
          totals={dues.totals}
          overdueOnly={overdueOnly}
          onToggle={() => setFilter({ overdueOnly: !overdueOnly })}
        />
      )}
      <FilterBar>
        <SearchBox
          delay={0}
          label={t('common.search')}
          placeholder={t('purchases.suppliers.searchHint')}
          value={search}
          onChange={(text) => setFilter({ search: text })}
        />
      </FilterBar>
      <Loaded query={list}>
        {(entries) => <SuppliersTable rows={supplierRows(entries, dues?.rows ?? [], filter)} empty={empty} />}
      </Loaded>
      {adding && (
        <SupplierDialog
          withOpening
          onSaved={(supplier) => navigate(supplierLink(supplier))}
          onClose={() => setAdding(false)}
        />
      )}
    </>
  );
}

/**
 * The overdue card is the one that can be clicked, and it works as a switch. Its subtitle names
 * what a click would bring: all suppliers while the filter is on, the overdue ones while it is
 * off. With nothing overdue and the filter off there is no subtitle, though a click still toggles.
 */
function DuesFigures({
  totals,
  overdueOnly,
  onToggle,
}: {
  /**
   * Taken from the report as they come, not summed from the rows in the table, so a search does
   * not change them.
   */
  totals: SupplierDuesReport['totals'];
  overdueOnly: boolean;
  onToggle: () => void;
}) {
  const t = useT();
  const { balance, overdue, notDue, advance } = totals;
  return (
    <StatGrid>
      <StatCard label={t('purchases.suppliers.payable')} value={formatRupees(balance, 0)} tone="accent" />
      <StatCard
        label={t('purchases.suppliers.overdue')}
        value={formatRupees(overdue, 0)}
        tone={overdue > 0 ? 'error' : 'default'}
        sub={overdueOnly ? t('purchases.suppliers.showAll') : overdue > 0 && t('purchases.suppliers.showOverdue')}
        onClick={onToggle}
      />
      <StatCard label={t('purchases.suppliers.dueSoon')} value={formatRupees(notDue, 0)} />
      <StatCard
        label={t('purchases.suppliers.advances')}
        value={formatRupees(advance, 0)}
        tone={advance > 0 ? 'success' : 'default'}
      />
    </StatGrid>
  );
}

/**
 * Describes the same rows twice, as columns and as narrowRow, so a change to what a supplier shows
 * has to be made in both. Without the right to see cost the two money columns become false entries
 * in the list of columns.
 */
function SuppliersTable({ rows, empty }: { rows: SupplierRow[]; empty: ReactNode }) {
  const t = useT();
  const seeCost = useCanSeeCost();
  const masters = useLookupMasters();
  // The narrow layout uses this for any balance it shows, the table just for negative ones.
  const inWords = (balance: number) => (
    <span style={{ color: balanceColour(balance) }}>{supplierBalanceText(balance)}</span>
  );
  return (
    <DataTable
      label={t('purchases.suppliers.title')}
      rows={rows}
      empty={empty}
      rowLink={supplierLink}
      narrowRow={(row) => (
        <ListRow
          to={supplierLink(row)}
          title={row.name}
          sub={<TwoLines main={joinParts(row.city, row.phone)} sub={brandNamesOf(row, masters)} />}
          right={seeCost && row.balance !== null && inWords(row.balance)}
          rightSub={
            row.overdue > 0 && (
              <ToneChip
                tone="error"
                label={t('purchases.suppliers.overdueBy', { amount: formatRupees(row.overdue, 0) })}
              />
            )
          }
        />
      )}
      columns={[
        { header: t('common.name'), cell: (row) => row.name },
        { header: t('purchases.suppliers.city'), cell: (row) => row.city ?? '—' },
        { header: t('common.phone'), cell: (row) => row.phone ?? '—' },
        { header: t('purchases.suppliers.brands'), cell: (row) => brandNamesOf(row, masters) || '—' },
        seeCost && {
          header: t('purchases.suppliers.balance'),
          align: 'right',
          // A null balance gives false, which React draws as nothing, while 0 is a real balance
          // and is shown. For example, 500 appears as a bold amount, and -500 goes through
          // inWords.
          cell: ({ balance }) =>
            balance !== null &&
            (balance < 0 ? inWords(balance) : <MoneyText value={balance} bold color={balanceColour(balance)} />),
        },
        seeCost && {
          header: t('purchases.suppliers.overdue'),
          align: 'right',
          // The date is read just when something is overdue, so formatDate is not called for a
          // supplier with nothing overdue, whose cell shows a dash.
          cell: ({ overdue, overdueSince }) =>
            overdue > 0 ? (
              <TwoLines
                main={<MoneyText value={overdue} color={THEME_COLOURS.alert} />}
                sub={t('purchases.suppliers.since', { date: formatDate(overdueSince) })}
              />
            ) : (
              '—'
            ),
        },
      ]}
    />
  );
}
