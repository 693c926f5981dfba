/*
 * Reads one claim through the query cache and settles it.
 */
import type { ClaimView, ResolveClaimRequest } from '@mirvo/domain/api/claims.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

export const claimQuery = (id: string) =>
  queryOptions({ queryKey: ['claims', 'one', id], queryFn: () => apiGet<ClaimView>(path`/claims/${id}`) });

/**
 * Only posts: the claim cached under claimQuery's key stays as it was until the caller updates it.
 */
export const resolveClaim = (id: string, request: ResolveClaimRequest) =>
  apiPost<ClaimView>(path`/claims/${id}/resolve`, request);
