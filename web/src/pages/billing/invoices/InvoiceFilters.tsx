/*
 * Keeps the invoice list's filter through useAddressFilter and draws the controls that change it.
 * The list page calls useInvoiceFilter, passes the filter in and receives patches back; the
 * controls keep no copy of it here. An empty text in a field means no restriction, which is also
 * what the "all" choice of each select stands for.
 */
import { CUSTOMER_KINDS } from '@mirvo/domain/customers.ts';
import { INVOICE_STATUSES } from '@mirvo/domain/saleStatuses.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { useSalesmen } from '#topics/billing/salesmen.ts';
import { useAddressFilter } from '#ui/address.ts';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { SaleFilterCard } from '../documents/SaleFilterCard.tsx';
import { presetRange } from '../documents/SalesDateRange.tsx';
import type { InvoiceFilter } from './api.ts';

/**
 * The first argument holds the starting values: the 'd7' range, no other restriction, page 1. The
 * second lists the values that status and kind may take, so a new status or kind comes in through
 * the domain constants.
 */
export const useInvoiceFilter = () =>
  useAddressFilter<InvoiceFilter>(
    { ...presetRange('d7'), q: '', article: '', salesmanId: '', status: '', kind: '', page: 1 },
    { status: INVOICE_STATUSES, kind: CUSTOMER_KINDS },
  );

interface Props {
  /**
   * The whole filter, while onChange below takes just the changed fields: picking a salesman sends
   * { salesmanId } and leaves merging to the owner.
   */
  filter: InvoiceFilter;
  onChange: (patch: Partial<InvoiceFilter>) => void;
}

export function InvoiceFilters({ filter, onChange }: Props) {
  const t = useT();
  // May be undefined; the customer kind select then stays hidden, as it does for a shop without
  // wholesale.
  const lines = useCurrentShopLines();
  const salesmen = namedOptions(useSalesmen());
  const statuses = toOptions(INVOICE_STATUSES, (status) => t(`billing.status.${status}`));
  const kinds = toOptions(CUSTOMER_KINDS, (kind) => t(`billing.kind.${kind}`));
  return (
    <SaleFilterCard from={filter.from} to={filter.to} onChange={onChange}>
      <SearchBox
        label={t('billing.invoices.search')}
        placeholder={t('billing.invoices.searchHint')}
        value={filter.q}
        onChange={(q) => onChange({ q })}
      />
      <SearchBox
        label={t('common.article')}
        placeholder={t('billing.invoices.articleHint')}
        value={filter.article}
        onChange={(article) => onChange({ article })}
      />
      <OptionSelect
        label={t('billing.invoices.salesman')}
        options={withEmpty(t('common.all'), salesmen)}
        value={filter.salesmanId}
        onChange={(salesmanId) => onChange({ salesmanId })}
      />
      <OptionSelect
        label={t('common.status')}
        options={withEmpty(t('common.all'), statuses)}
        value={filter.status}
        onChange={(status) => onChange({ status })}
      />
      {lines?.wholesale && (
        <OptionSelect
          label={t('billing.invoices.kind')}
          options={withEmpty(t('common.all'), kinds)}
          value={filter.kind}
          onChange={(kind) => onChange({ kind })}
        />
      )}
    </SaleFilterCard>
  );
}
