/*
 * Builds the cached queries for the invoice list and for one invoice, and sends a cancellation.
 * The keys share the prefix 'sales' but differ after it, so lists can be refreshed apart from
 * single invoices or together with them.
 */
import type { InvoiceCancellation, InvoiceList, InvoiceStatus, InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { CustomerKind } from '@mirvo/domain/customers.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { pageParams } from '#platform/paging.ts';
import { path } from '#platform/path.ts';

/** An empty text means "any". */
export interface InvoiceFilter {
  from: string;
  to: string;
  q: string;
  article: string;
  salesmanId: string;
  status: InvoiceStatus | '';
  kind: CustomerKind | '';
  page: number;
}

export const INVOICE_LISTS = ['sales', 'invoices'] as const;

export const invoiceListQuery = (filter: InvoiceFilter) =>
  queryOptions({
    queryKey: [...INVOICE_LISTS, filter],
    queryFn: () => apiGet<InvoiceList>('/sales/invoices', pageParams(filter)),
    placeholderData: keepPreviousData,
  });

export const invoiceQuery = (id: string) =>
  queryOptions({
    queryKey: ['sales', 'invoice', id],
    queryFn: () => apiGet<InvoiceView>(path`/sales/invoices/${id}`),
  });

/**
 * Answers with the outcome of the cancellation and not with the changed invoice, so a page showing
 * the bill has to fetch it again to see the new status.
 */
export const cancelInvoice = (id: string, reason: string) =>
  apiPost<InvoiceCancellation>(path`/sales/invoices/${id}/cancel`, { reason });
