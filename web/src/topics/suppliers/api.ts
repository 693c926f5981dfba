import type { SaveSupplierRequest, Supplier, SupplierListEntry } from '@mirvo/domain/api/suppliers.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

export const purchaseSuppliersQuery = queryOptions({
  queryKey: ['suppliers', 'list', 'SUPPLIER'],
  queryFn: () => apiGet<SupplierListEntry[]>('/suppliers', { kind: 'SUPPLIER' }),
  staleTime: 30_000,
});

export const saveSupplier = (request: SaveSupplierRequest) => apiPost<Supplier>('/suppliers', request);

export const setSupplierOpening = (id: string, amount: number) => apiPost(path`/suppliers/${id}/opening`, { amount });
