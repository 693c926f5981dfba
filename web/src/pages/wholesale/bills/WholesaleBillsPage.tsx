/*
 * Lists wholesale bills with a date range, search, status filter and paging. The filter is held by
 * useAddressFilter, and its values together with an optional customer id from the address form the
 * query, so changing a control changes the query and with it the rows, totals and pager. The table
 * below is purely presentational and links each row to its bill.
 */
import type { WholesaleBillRow } from '@mirvo/domain/api/wholesale/bills.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { INVOICE_STATUSES } from '@mirvo/domain/saleStatuses.ts';
import { useQuery } from '@tanstack/react-query';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useAddressFilter } from '#ui/address.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDateOrBlank } from '#ui/format.ts';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { countColumn, dateColumn, numberColumn, paiseColumn, partyColumn } from '../kit/columns.tsx';
import { CreateButton } from '../kit/CreateButton.tsx';
import { lastDays, WholesaleDateRange } from '../kit/WholesaleDateRange.tsx';
import { WholesaleTable } from '../kit/WholesaleTable.tsx';

export function WholesaleBillsPage() {
  const t = useT();
  // The customer comes only from the address and has no control on this page. It stays outside
  // `filter`, so none of the setFilter calls here touch it.
  const customerId = useSearchParams()[0].get('customerId') ?? '';
  // The default period depends on how the page was reached: lastDays gets 365 when the address
  // names a customer and 30 otherwise. The search box, status select and pager each pass setFilter
  // only the key they change.
  const [filter, setFilter] = useAddressFilter(
    { ...lastDays(customerId ? 365 : 30), q: '', status: '', page: 1 },
    { status: INVOICE_STATUSES },
  );
  // The whole filter goes into the query, page included, so each page of results is a request of
  // its own. An empty customerId stands for no particular customer.
  const bills = useQuery(wholesaleQueries.bills({ ...filter, customerId }));
  // The message key is built from the status, so each entry in INVOICE_STATUSES needs a matching
  // `wholesale.status.bill.` message.
  const statuses = toOptions(INVOICE_STATUSES, (status) => t(`wholesale.status.bill.${status}`));

  // The figures above the table need both a total from the server and at least one row. The test
  // is against null and not for truth, so a total of 0 is still shown; missing pairs count as 0.
  // They come from `sums` in the answer and are not added up from the rows on this page.
  return (
    <WholesaleFrame>
      <PageHeader
        title={t('wholesale.bill.listTitle')}
        actions={<CreateButton label={t('wholesale.bill.new')} to="/wholesale/invoices/new" />}
      />
      <FilterBar>
        <WholesaleDateRange value={filter} onChange={setFilter} />
        <SearchBox
          label={t('common.search')}
          placeholder={t('wholesale.bill.searchHint')}
          value={filter.q}
          onChange={(q) => setFilter({ q })}
        />
        <OptionSelect<string>
          label={t('common.status')}
          options={withEmpty(t('common.all'), statuses)}
          value={filter.status}
          onChange={(status) => setFilter({ status })}
        />
      </FilterBar>
      <WholesaleLoaded query={bills}>
        {({ rows, total, sums }) => (
          <>
            {sums?.total != null && rows.length > 0 && (
              <StatGrid>
                <StatCard label={t('wholesale.bill.salesTotal')} value={formatRupees(sums.total, 0)} tone="accent" />
                <StatCard label={t('common.pairs')} value={formatCount(sums.pairs ?? 0)} />
              </StatGrid>
            )}
            <BillsTable rows={rows} />
            <Pager page={filter.page} total={total} onChange={(page) => setFilter({ page })} />
          </>
        )}
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}

/**
 * The columns describe how to read each bill, and the table kit does the drawing. Credit is given
 * the `blank` option, and the due date column is marked as wide only.
 */
function BillsTable({ rows }: { rows: WholesaleBillRow[] }) {
  const t = useT();
  return (
    <WholesaleTable<WholesaleBillRow>
      rows={rows}
      rowLink={(bill) => path`/wholesale/invoices/${bill.id}`}
      empty={t('wholesale.bill.none')}
      columns={[
        numberColumn(t('wholesale.bill.no'), (bill) => bill.number, 'bill', 'ACTIVE'),
        paiseColumn(t('common.total'), (bill) => bill.total, {
          bold: true,
          // A bill with any status other than ACTIVE keeps its amount in the list but has it
          // struck through.
          struck: (bill) => bill.status !== 'ACTIVE',
        }),
        partyColumn((bill) => bill.customer),
        dateColumn(t('common.date'), (bill) => bill.date),
        countColumn(t('common.pairs'), (bill) => bill.pairs),
        paiseColumn(t('wholesale.pay.onCredit'), (bill) => bill.udhaarAmount, { blank: true }),
        {
          label: t('wholesale.dueDate'),
          // The due date matters only where something was sold on credit. With a udhaarAmount of
          // 0, null is passed and the cell stays blank, even if the bill carries a due date.
          text: (bill) => formatDateOrBlank(bill.udhaarAmount > 0 ? bill.dueDate : null),
          noWrap: true,
          wideOnly: true,
        },
      ]}
    />
  );
}
