/*
 * Lists estimates by date range, search text and status, a page at a time. One filter object
 * drives everything: the fields write their part into it, the query is built from it, and the
 * pager reads its page number. A socket event refreshes the lists when an estimate changes. The
 * button for a new estimate leads to the same page as a new bill, and needs both a retail shop and
 * the right to create estimates.
 */
import { ESTIMATE_STATUSES } from '@mirvo/domain/saleStatuses.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressFilter } from '#ui/address.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { SaleFilterCard } from '../documents/SaleFilterCard.tsx';
import { presetRange } from '../documents/SalesDateRange.tsx';
import { ESTIMATE_LISTS, estimateListQuery, type EstimateFilter } from './api.ts';
import { EstimateTable } from './EstimateTable.tsx';

export function EstimateListPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Taken as retail while the shop's lines are unknown, so the button for a new estimate depends
  // on the staff right alone until then.
  const retail = useCurrentShopLines()?.retail ?? true;
  // Starts with the last 30 days, from 29 days ago to today, with no search text and on page 1. An
  // empty status stands for all of them; besides it, the known statuses are handed over as the
  // values the filter may take. Each setter call below names just the fields it changes.
  const [filter, setFilter] = useAddressFilter<EstimateFilter>(
    { ...presetRange('d30'), q: '', status: '', page: 1 },
    { status: ESTIMATE_STATUSES },
  );
  // Built anew from the filter on each render, so changing a field or the page is enough to ask
  // for other rows.
  const list = useQuery(estimateListQuery(filter));
  // Passes the lists' key and not the one of the query above, so the refresh isn't tied to the
  // filter in force.
  useInvalidateOnSocketEvents({ 'estimate.changed': [ESTIMATE_LISTS] });
  const statuses = toOptions(ESTIMATE_STATUSES, (status) => t(`billing.status.${status}`));

  return (
    <>
      <PageHeader
        title={t('billing.estimates.title')}
        subtitle={t('billing.estimates.sub')}
        actions={
          retail &&
          can('estimates', 'create') && (
            <AddButton label={t('billing.estimates.new')} variant="contained" to="/billing/new" />
          )
        }
      />
      <SaleFilterCard from={filter.from} to={filter.to} onChange={setFilter}>
        <SearchBox
          label={t('billing.invoices.search')}
          placeholder={t('billing.estimates.searchHint')}
          value={filter.q}
          onChange={(q) => setFilter({ q })}
        />
        <OptionSelect
          label={t('common.status')}
          options={withEmpty(t('common.all'), statuses)}
          value={filter.status}
          onChange={(status) => setFilter({ status })}
        />
      </SaleFilterCard>
      <Loaded query={list} errorText={billingErrorText}>
        {({ rows, total }) => (
          <>
            <EstimateTable estimates={rows} />
            <Pager page={filter.page} total={total} onChange={(page) => setFilter({ page })} />
          </>
        )}
      </Loaded>
    </>
  );
}
