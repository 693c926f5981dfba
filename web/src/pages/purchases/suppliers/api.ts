/*
 * Server calls for a supplier's account: its ledger, dues, pending claims and payments. The reads
 * are query options that hold the supplier id in their key, so each supplier is cached apart. The
 * payment is a plain post, and its caller has to refresh the reads.
 */
import type { SupplierClaimsPending } from '@mirvo/domain/api/claims.ts';
import type {
  SupplierAccountEntry,
  SupplierDuesReport,
  SupplierLedgerView,
  SupplierPayment,
  SupplierVoucher,
} from '@mirvo/domain/api/suppliers.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { type SupplierAccount, supplierAccount } from '#topics/suppliers/api.ts';

export type SupplierStatement = SupplierAccount & { entries: SupplierAccountEntry[] };

export const supplierLedgerQuery = (id: string) =>
  queryOptions({
    queryKey: ['suppliers', id, 'ledger'],
    // The server's view is reshaped before it is cached, so readers get the account fields and the
    // entries side by side.
    async queryFn(): Promise<SupplierStatement> {
      const view = await apiGet<SupplierLedgerView>(path`/suppliers/${id}/ledger`);
      return { ...supplierAccount(view), entries: view.entries };
    },
  });

/** Of one supplier, or of all. */
export const duesQuery = (supplierId?: string) =>
  queryOptions({
    queryKey: ['purchases', 'dues', supplierId],
    // Without an id the key ends in undefined, which keeps the report on all suppliers apart from
    // that on one.
    queryFn: () => apiGet<SupplierDuesReport>('/purchases/dues', { supplierId }),
  });

export const pendingClaimsQuery = (supplierId: string) =>
  queryOptions({
    queryKey: ['claims', 'supplier-pending', supplierId],
    // With retry off, a failed read is reported at once.
    queryFn: () => apiGet<SupplierClaimsPending>('/claims/supplier-pending', { supplierId }),
    retry: false,
  });

/**
 * The first id is the supplier's. The one inside the payment is what the pay dialog got from its
 * form.
 */
export const paySupplier = (id: string, payment: SupplierPayment) =>
  apiPost<SupplierVoucher>(path`/suppliers/${id}/payments`, payment);
