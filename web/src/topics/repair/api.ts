/*
 * Fetches the repair summary through react-query, which treats a fetched result as fresh for 30
 * seconds.
 */
import type { RepairSummary } from '@mirvo/domain/api/repair.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet } from '#platform/http.ts';

export const repairSummaryQuery = queryOptions({
  queryKey: ['repair', 'summary'],
  queryFn: () => apiGet<RepairSummary>('/repair/summary'),
  staleTime: 30_000,
});
