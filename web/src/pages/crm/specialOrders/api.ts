/*
 * Holds the server calls for special orders: query options for reading and plain functions for
 * posting. The keys of the three queries begin with 'special-orders', so invalidating that one
 * prefix refreshes lists, single orders and a customer's orders together. Most of the posting
 * calls answer with a SpecialOrderView, the same shape orderQuery caches, which lets a caller put
 * the answer straight into the cache.
 */
import type { MoneyInRequest } from '@mirvo/domain/api/customerMoney.ts';
import type {
  CancelWithRefundRequest,
  CustomerOrder,
  EditSpecialOrderRequest,
  NewSpecialOrderRequest,
  SpecialOrderList,
  SpecialOrderView,
} from '@mirvo/domain/api/specialOrders.ts';
import type { SpecialOrderStatus } from '@mirvo/domain/crm.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/** What an order and its advance show in. */
export const ORDER_QUERIES = [['special-orders'], ['customers'], ['daybook']];

/**
 * The whole query object is in the key and is compared by content, so an equal object built on the
 * next render finds the same cache entry. Fields that are undefined don't count towards the key.
 */
export const orderListQuery = (query: { status?: SpecialOrderStatus | 'ALL'; q?: string; pageSize: number }) =>
  queryOptions({
    queryKey: ['special-orders', 'list', query],
    queryFn: () => apiGet<SpecialOrderList>('/special-orders', query),
  });

export const orderQuery = (id: string) =>
  queryOptions({
    queryKey: ['special-orders', 'one', id],
    queryFn: () => apiGet<SpecialOrderView>(path`/special-orders/${id}`),
  });

export const customerOrdersQuery = (customerId: string) =>
  queryOptions({
    queryKey: ['special-orders', 'customer', customerId],
    queryFn: () => apiGet<{ orders: CustomerOrder[] }>(path`/special-orders/for-customer/${customerId}`),
  });

export const createOrder = (request: NewSpecialOrderRequest) => apiPost<SpecialOrderView>('/special-orders', request);

export const editOrder = (id: string, request: EditSpecialOrderRequest) =>
  apiPut<SpecialOrderView>(path`/special-orders/${id}`, request);

/**
 * Takes just the supplier and the expected date; quantity, price and note go through editOrder.
 */
export const markOrdered = (id: string, request: Pick<EditSpecialOrderRequest, 'supplierId' | 'expectedDate'>) =>
  apiPost<SpecialOrderView>(path`/special-orders/${id}/ordered`, request);

export const markArrived = (id: string) => apiPost<SpecialOrderView>(path`/special-orders/${id}/arrived`);

/**
 * Answers with the message parameters alone, so there is no order in it to put into the cache and
 * the caller has to refresh.
 */
export const markInformed = (id: string) =>
  apiPost<Pick<SpecialOrderView, 'messageParams'>>(path`/special-orders/${id}/informed`);

export const deliverOrder = (id: string, invoiceNo: string | undefined) =>
  apiPost<SpecialOrderView>(path`/special-orders/${id}/deliver`, { invoiceNo });

export const addOrderAdvance = (id: string, request: MoneyInRequest) =>
  apiPost<SpecialOrderView>(path`/special-orders/${id}/advances`, request);

export const cancelOrder = (id: string, request: CancelWithRefundRequest) =>
  apiPost<SpecialOrderView>(path`/special-orders/${id}/cancel`, request);
