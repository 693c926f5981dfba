/*
 * Describes the search request to TanStack Query, with a cache entry per text that stays fresh for
 * 15 seconds.
 */
import type { SearchAnswer } from '@mirvo/domain/api/search.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet } from '#platform/http.ts';

export const searchQuery = (q: string) =>
  queryOptions({ queryKey: ['search', q], queryFn: () => apiGet<SearchAnswer>('/search', { q }), staleTime: 15_000 });
