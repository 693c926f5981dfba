import type { SupplierClaimsPending } from '@mirvo/domain/api/claims.ts';
import type {
  SupplierDuesReport,
  SupplierLedgerView,
  SupplierPayment,
  SupplierVoucher,
} from '@mirvo/domain/api/suppliers.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

export const supplierLedgerQuery = (id: string) =>
  queryOptions({
    queryKey: ['suppliers', id, 'ledger'],
    queryFn: () => apiGet<SupplierLedgerView>(path`/suppliers/${id}/ledger`),
  });

/** Of one supplier, or of all. */
export const duesQuery = (supplierId?: string) =>
  queryOptions({
    queryKey: ['purchases', 'dues', supplierId],
    queryFn: () => apiGet<SupplierDuesReport>('/purchases/dues', { supplierId }),
  });

export const pendingClaimsQuery = (supplierId: string) =>
  queryOptions({
    queryKey: ['claims', 'supplier-pending', supplierId],
    queryFn: () => apiGet<SupplierClaimsPending>('/claims/supplier-pending', { supplierId }),
    retry: false,
  });

export const paySupplier = (id: string, payment: SupplierPayment) =>
  apiPost<SupplierVoucher>(path`/suppliers/${id}/payments`, payment);
