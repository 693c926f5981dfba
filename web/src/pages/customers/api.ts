/*
 * Holds the server calls of the customer pages: React Query options for reading lists and ledgers,
 * and plain functions for writes. Keys for customer data begin with 'customers', so a refresh of
 * that prefix reaches both the list and the ledgers.
 */
import type {
  CustomerLedger,
  MoneyVoucher,
  MoneyVoucherRequest,
  PostedMoneyVoucher,
  UdhaarRow,
} from '@mirvo/domain/api/customerMoney.ts';
import type { Customer, UpdateCustomerRequest } from '@mirvo/domain/api/customers.ts';
import type { CustomerKind, MoneyVoucherKind } from '@mirvo/domain/customers.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/** What a customer's money shows in. */
export const MONEY_QUERIES = [['customers'], ['udhaar'], ['special-orders'], ['daybook']];

/**
 * The search text and the kind are part of the key, so each pair is cached apart. The previous
 * rows stay on screen while a new search loads.
 */
export const customerListQuery = (q: string, kind: CustomerKind | '') =>
  queryOptions({
    queryKey: ['customers', 'list', q, kind],
    // An empty kind means no filter and is sent as undefined.
    queryFn: () => apiGet<Customer[]>('/customers', { q, limit: 60, kind: kind || undefined }),
    placeholderData: keepPreviousData,
  });

export const updateCustomer = (id: string, request: UpdateCustomerRequest) =>
  apiPut<Customer>(path`/customers/${id}`, request);

export const ledgerQuery = (id: string) =>
  queryOptions({
    queryKey: ['customers', id, 'ledger'],
    queryFn: () => apiGet<CustomerLedger>(path`/customers/${id}/ledger`),
  });

export const udhaarListQuery = queryOptions({
  queryKey: ['udhaar', 'list'],
  queryFn: () => apiGet<UdhaarRow[]>('/customers/udhaar'),
});

const VOUCHER_PATHS = { RECEIPT: '/customers/receipts', ADVANCE: '/customers/advances', REFUND: '/customers/refunds' };

/**
 * Only posting depends on the kind. Reading and cancelling go through the receipts path with the
 * id alone.
 */
export const postMoneyVoucher = (kind: MoneyVoucherKind, request: MoneyVoucherRequest) =>
  apiPost<PostedMoneyVoucher>(VOUCHER_PATHS[kind], request);

export const fetchMoneyVoucher = (id: string) => apiGet<MoneyVoucher>(path`/customers/receipts/${id}`);

export const cancelMoneyVoucher = (id: string, reason: string) =>
  apiPost<MoneyVoucher>(path`/customers/receipts/${id}/cancel`, { reason });
