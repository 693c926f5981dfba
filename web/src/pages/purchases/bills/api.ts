import type {
  PriceChange,
  PurchaseDetailView,
  PurchaseLabelRow,
  PurchaseList,
  PurchaseListQuery,
} from '@mirvo/domain/api/purchases.ts';
import { queryOptions, skipToken } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

export const PURCHASES_PAGE_SIZE = 50;

export const purchaseListQuery = (params: Partial<PurchaseListQuery>) =>
  queryOptions({ queryKey: ['purchases', 'list', params], queryFn: () => apiGet<PurchaseList>('/purchases', params) });

/** Idle without an id. */
export const purchaseQuery = (id: string) =>
  queryOptions({
    queryKey: ['purchases', id],
    queryFn: id ? () => apiGet<PurchaseDetailView>(path`/purchases/${id}`) : skipToken,
  });

/** Not kept once its dialog closes, since the prices on the tags may change at any time. */
export const purchaseLabelsQuery = (id: string) =>
  queryOptions({
    queryKey: ['purchases', id, 'labels'],
    queryFn: () => apiGet<{ labels: PurchaseLabelRow[] }>(path`/purchases/${id}/labels`),
    gcTime: 0,
  });

export const cancelPurchase = (id: string, reason: string) =>
  apiPost<PurchaseDetailView>(path`/purchases/${id}/cancel`, { reason });

export const updatePurchasePrices = (id: string, prices: PriceChange[]) =>
  apiPost<PurchaseDetailView>(path`/purchases/${id}/prices`, { prices });
