/*
 * Builds the cached queries for the estimate list and for one estimate, and sends the cancellation
 * of an estimate. Every key starts with 'sales', so invalidating ['sales'] reaches both queries,
 * while ESTIMATE_LISTS matches the lists under whatever filter.
 */
import type { Estimate, EstimateList, EstimateStatus } from '@mirvo/domain/api/invoices.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { pageParams } from '#platform/paging.ts';
import { path } from '#platform/path.ts';

/** An empty text means "any". */
export interface EstimateFilter {
  from: string;
  to: string;
  q: string;
  status: EstimateStatus | '';
  page: number;
}

export const ESTIMATE_LISTS = ['sales', 'estimates'] as const;

/**
 * The filter is part of the key; keepPreviousData shows the old rows until a changed filter has
 * its own.
 */
export const estimateListQuery = (filter: EstimateFilter) =>
  queryOptions({
    queryKey: [...ESTIMATE_LISTS, filter],
    queryFn: () => apiGet<EstimateList>('/sales/estimates', pageParams(filter)),
    placeholderData: keepPreviousData,
  });

export const estimateQuery = (id: string) =>
  queryOptions({
    queryKey: ['sales', 'estimate', id],
    queryFn: () => apiGet<Estimate>(path`/sales/estimates/${id}`),
  });

export const cancelEstimate = (id: string, reason: string) =>
  apiPost<Estimate>(path`/sales/estimates/${id}/cancel`, { reason });
