/*
 * Shows the invoice list with its filter, sums, table and pager. The filter drives everything: a
 * change to it or to the page gives a new query key and so a new request, whose answer carries the
 * rows, the total count and the sums together. Socket events for created and cancelled invoices
 * mark the lists as outdated.
 */
import type { InvoiceList } from '@mirvo/domain/api/invoices.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { INVOICE_LISTS, invoiceListQuery } from './api.ts';
import { InvoiceFilters, useInvoiceFilter } from './InvoiceFilters.tsx';
import { InvoiceTable } from './InvoiceTable.tsx';

export function InvoiceListPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // While the shop's lines are unknown it is taken to sell at retail, so the button for a new bill
  // does not wait for them. It still needs the right to create bills.
  const retail = useCurrentShopLines()?.retail ?? true;
  const [filter, setFilter] = useInvoiceFilter();
  const list = useQuery(invoiceListQuery(filter));
  // INVOICE_LISTS is a key prefix, so lists under other filters and pages that are still cached
  // are covered as well. Single invoices have a different key and are not touched.
  useInvalidateOnSocketEvents({ 'invoice.created': [INVOICE_LISTS], 'invoice.cancelled': [INVOICE_LISTS] });

  return (
    <>
      <PageHeader
        title={t('billing.invoices.title')}
        actions={
          retail &&
          can('billing', 'create') && (
            <AddButton label={t('billing.invoices.new')} variant="contained" to="/billing/new" />
          )
        }
      />
      <InvoiceFilters filter={filter} onChange={setFilter} />
      <Loaded query={list} errorText={billingErrorText}>
        {({ rows, total, sums }) => (
          <>
            <InvoiceSums {...sums} />
            <InvoiceTable invoices={rows} />
            <Pager page={filter.page} total={total} onChange={(page) => setFilter({ page })} />
          </>
        )}
      </Loaded>
    </>
  );
}

/** The server leaves the pairs and the total out for staff who may not see totals. */
function InvoiceSums({ activeCount, pairs, total }: InvoiceList['sums']) {
  // The checks are against null and not for truth, so a sum of 0 is still shown as a card, while a
  // sum that was left out gives no card at all.
  const t = useT();
  return (
    <StatGrid oneRow>
      <StatCard label={t('billing.invoices.count')} value={formatCount(activeCount)} />
      {pairs != null && <StatCard label={t('common.pairs')} value={formatCount(pairs)} />}
      {total != null && <StatCard label={t('common.total')} value={formatRupees(total, 0)} tone="accent" />}
    </StatGrid>
  );
}
