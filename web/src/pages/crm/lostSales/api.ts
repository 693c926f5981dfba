/*
 * Holds the requests for lost sales: three reads described as query options, and three posts. Each
 * query key begins with 'lost-sales', so invalidating that one prefix after a post reaches the
 * log, the summary and the size-back list together.
 */
import type { LostSaleSummary, SizeBackEntry } from '@mirvo/domain/api/lostSales.ts';
import type { LostSale, LostSaleRequest } from '@mirvo/domain/api/sales.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import type { LostSaleReason, LostSaleStatus } from '@mirvo/domain/lostSales.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/**
 * An empty string means no filter on that field, which lets the state sit directly in a form.
 */
export interface LostSaleState {
  status: LostSaleStatus | '';
  reason: LostSaleReason | '';
}

export const lostSaleLogQuery = (filter: DateRange & LostSaleState) =>
  queryOptions({
    queryKey: ['lost-sales', 'log', filter],
    // The key keeps the filter as it stands, '' included, while the request turns '' into
    // undefined so that no empty status or reason is passed on.
    queryFn: () =>
      apiGet<LostSale[]>('/lost-sales', {
        ...filter,
        status: filter.status || undefined,
        reason: filter.reason || undefined,
      }),
  });

export const lostSaleSummaryQuery = (range: DateRange) =>
  queryOptions({
    queryKey: ['lost-sales', 'summary', range],
    queryFn: () => apiGet<LostSaleSummary>('/lost-sales/summary', range),
  });

/**
 * A constant rather than a function, as it takes no arguments; callers can read its `queryKey`
 * directly to invalidate it.
 */
export const sizeBackQuery = queryOptions({
  queryKey: ['lost-sales', 'back'],
  queryFn: () => apiGet<SizeBackEntry[]>('/lost-sales/size-back'),
});

export const noteLostSale = (request: LostSaleRequest) => apiPost('/lost-sales', request);

export const markLostSaleInformed = (id: string) => apiPost(path`/lost-sales/${id}/informed`);

export const closeLostSale = (id: string) => apiPost(path`/lost-sales/${id}/close`, {});
