import type { SaveSupplierRequest, SentSupplier, Supplier, SupplierListEntry } from '@mirvo/domain/api/suppliers.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/** What a server leaves out of a supplier is what an empty field of its form says. */
const completeSupplier = (sent: SentSupplier): Supplier => ({
  phone: null,
  gstin: null,
  address: null,
  city: null,
  stateCode: null,
  notes: null,
  ...sent,
  gstType: sent.gstType ?? 'REGULAR',
  creditDays: sent.creditDays ?? 0,
  brandIds: sent.brandIds ?? [],
});

/** A supplier with its balance, which is null for staff who may not see cost. */
export const supplierAccount = ({ supplier, balances }: SupplierListEntry) => ({
  supplier: completeSupplier(supplier),
  balance: balances?.MONEY ?? null,
});
export type SupplierAccount = ReturnType<typeof supplierAccount>;

export const purchaseSuppliersQuery = queryOptions({
  queryKey: ['suppliers', 'list', 'SUPPLIER'],
  queryFn: async () => (await apiGet<SupplierListEntry[]>('/suppliers', { kind: 'SUPPLIER' })).map(supplierAccount),
  staleTime: 30_000,
});

export const saveSupplier = (request: SaveSupplierRequest) =>
  apiPost<SentSupplier>('/suppliers', request).then(completeSupplier);

export const setSupplierOpening = (id: string, amount: number) => apiPost(path`/suppliers/${id}/opening`, { amount });
