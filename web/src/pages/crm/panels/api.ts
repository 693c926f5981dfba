/*
 * Describes the two reads behind the claims and repairs panels, each keyed by customer so that one
 * customer's cached rows never appear for another.
 */
import type { ClaimList } from '@mirvo/domain/api/claims.ts';
import type { RepairJobList } from '@mirvo/domain/api/repair.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet } from '#platform/http.ts';

/**
 * Both panels ask for a single page of 20 rows and have no way to ask for more.
 */
const LATEST = { pageSize: 20 };

export const customerClaimsQuery = (customerId: string) =>
  queryOptions({
    queryKey: ['claims', 'customer', customerId],
    queryFn: () => apiGet<ClaimList>('/claims', { customerId, ...LATEST }),
  });

export const customerRepairsQuery = (customerId: string) =>
  queryOptions({
    queryKey: ['repair', 'customer', customerId],
    queryFn: () => apiGet<RepairJobList>('/repair', { customerId, ...LATEST }),
  });
