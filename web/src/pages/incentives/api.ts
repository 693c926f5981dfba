/*
 * Holds the requests behind the incentive pages: query options for reading, plain functions for
 * writing. Every incentive query key starts with `incentives`, so the single key in
 * `INCENTIVE_QUERIES` matches them all by prefix. The write functions refresh nothing themselves;
 * the dialogs that call them are handed those keys.
 */
import type {
  IncentiveBoard,
  IncentivePayout,
  IncentivePayoutRequest,
  IncentiveRule,
  IncentiveStatement,
  IncentiveTarget,
  SaveIncentiveRuleRequest,
  SaveIncentiveTargetRequest,
} from '@mirvo/domain/api/incentives.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';

/** Every write may change the statement, the leaderboard and the lists alike. */
export const INCENTIVE_QUERIES = [['incentives']];

/** Empty while loading, and for those who may not see the staff. */
export function useActiveStaff(): Staff[] {
  // The default covers a failed request too. The list counts as fresh for five minutes, and its
  // key lies outside `incentives`, so incentive writes do not reload it.
  const { data = [] } = useQuery({
    queryKey: ['staff', 'list', 'names'],
    queryFn: () => apiGet<Staff[]>('/staff'),
    staleTime: 300_000,
    enabled: useCurrentStaffRights().can('staff'),
  });
  // Filtered after the cache, which therefore still holds the inactive members.
  return data.filter((member) => member.active);
}

/** Without a `staffId` it is one's own. */
export const statementQuery = (staffId: string, month: string) =>
  queryOptions({
    queryKey: ['incentives', 'statement', staffId, month],
    // An empty id is sent as null but stays empty in the key, so one's own statement and the same
    // person's statement by id are cached apart.
    queryFn: () => apiGet<IncentiveStatement>('/incentives/statement', { staffId: staffId || null, month }),
  });

export const leaderboardQuery = (month: string) =>
  queryOptions({
    queryKey: ['incentives', 'board', month],
    queryFn: () => apiGet<IncentiveBoard>('/incentives/leaderboard', { month }),
  });

export const rulesQuery = queryOptions({
  queryKey: ['incentives', 'rules'],
  queryFn: () => apiGet<IncentiveRule[]>('/incentives/rules'),
});
/**
 * Serves both new and changed rules.
 */
export const saveRule = (rule: SaveIncentiveRuleRequest) => apiPost('/incentives/rules', rule);
export const deleteRule = (id: string) => apiDelete(path`/incentives/rules/${id}`);

export const targetsQuery = (month: string) =>
  queryOptions({
    queryKey: ['incentives', 'targets', month],
    queryFn: () => apiGet<IncentiveTarget[]>('/incentives/targets', { month }),
  });
export const saveTarget = (target: SaveIncentiveTargetRequest) => apiPost('/incentives/targets', target);
export const deleteTarget = (id: string) => apiDelete(path`/incentives/targets/${id}`);

export const payoutsQuery = (staffId: string) =>
  queryOptions({
    queryKey: ['incentives', 'payouts', staffId],
    // Here an empty id asks for the payouts of all staff, unlike in `statementQuery`.
    queryFn: () => apiGet<IncentivePayout[]>('/incentives/payouts', { staffId: staffId || null }),
  });
export const payIncentive = (payout: IncentivePayoutRequest) => apiPost('/incentives/payouts', payout);
/**
 * A cancelled payout is not deleted: it can still be listed, with its status and reason.
 */
export const cancelPayout = (id: string, reason: string) => apiPost(path`/incentives/payouts/${id}/cancel`, { reason });
