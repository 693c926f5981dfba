/*
 * Holds the list query for supplier schemes, the cache keys to refresh after a change, and the
 * requests that save, credit, close, reopen or delete a scheme.
 */
import type {
  SaveSchemeRequest,
  SchemeCredit,
  SchemeListQuery,
  SupplierSchemeView,
} from '@mirvo/domain/api/supplierSchemes.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/** A credit changes the supplier's account too. */
export const refreshSchemes = [['supplier-schemes'], ['suppliers']];

/**
 * Each filter gets its own cache entry, while the first part of the key alone matches all of them
 * for a refresh.
 */
export const schemesQuery = (filter: SchemeListQuery) =>
  queryOptions({
    queryKey: ['supplier-schemes', filter],
    queryFn: () => apiGet<SupplierSchemeView[]>('/supplier-schemes', filter),
  });

export const saveScheme = (request: SaveSchemeRequest) => apiPost('/supplier-schemes', request);

export const bookSchemeCredit = (id: string, credit: SchemeCredit) =>
  apiPost(path`/supplier-schemes/${id}/credits`, credit);

export const closeScheme = (id: string) => apiPost(path`/supplier-schemes/${id}/close`);

export const reopenScheme = (id: string) => apiPost(path`/supplier-schemes/${id}/reopen`);

export const deleteScheme = (id: string) => apiDelete(path`/supplier-schemes/${id}`);
