/*
 * The server calls for purchase orders: two query descriptions for reading and three functions for
 * writing. Both query keys begin with 'purchase-orders', so invalidating that one prefix reaches
 * the lists and the single orders alike.
 */
import type {
  PurchaseOrderList,
  PurchaseOrderListQuery,
  PurchaseOrderRequest,
  PurchaseOrderView,
} from '@mirvo/domain/api/purchaseOrders.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/**
 * Serves as the request's limit and the pager's page size, which must agree for the page count to
 * fit.
 */
export const PURCHASE_ORDER_PAGE_SIZE = 50;

export const orderListQuery = (params: Partial<PurchaseOrderListQuery>) =>
  queryOptions({
    queryKey: ['purchase-orders', 'list', params],
    queryFn: () => apiGet<PurchaseOrderList>('/purchase-orders', params),
  });

export const orderQuery = (id: string) =>
  queryOptions({
    queryKey: ['purchase-orders', id],
    queryFn: () => apiGet<PurchaseOrderView>(path`/purchase-orders/${id}`),
  });

export const saveOrder = (request: PurchaseOrderRequest) =>
  apiPost<{ order: { id: string } }>('/purchase-orders', request);

/**
 * Passing null sends an order without an expected date. Like cancelOrder, it answers with the full
 * view, ready for orderQuery's cache entry.
 */
export const setExpectedDate = (id: string, expectedDate: string | null) =>
  apiPut<PurchaseOrderView>(path`/purchase-orders/${id}`, { expectedDate });

export const cancelOrder = (id: string, reason: string) =>
  apiPost<PurchaseOrderView>(path`/purchase-orders/${id}/cancel`, { reason });
