/*
 * Holds the cache keys, read queries and write calls for stock transfers. The query keys all begin
 * with TRANSFERS, so invalidating that prefix reaches lists, transit, suggestions and single
 * transfers together. The write functions only send their request; they invalidate nothing in
 * their own bodies.
 */
import type {
  InTransitPair,
  ReceiveTransferRequest,
  TransferDetail,
  TransferListRow,
  TransferRequest,
  TransferSuggestions,
} from '@mirvo/domain/api/transfers.ts';
import type { TransferStatus } from '@mirvo/domain/stockops.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { chosenTarget, type Target } from '../kit/filters.ts';

export const TRANSFERS = ['transfers'];
/** What sending, receiving or cancelling makes stale. */
export const TRANSFERS_AND_STOCK = [TRANSFERS, ['article'], ['articles'], ['stock']];

export const transferLink = (id: string) => path`/transfers/${id}`;

export const transfersQuery = (status: TransferStatus | '') =>
  queryOptions({
    queryKey: [...TRANSFERS, 'list', status],
    // An empty status becomes undefined in the request, while the key keeps the empty string as
    // the entry for all statuses. At most 100 rows are asked for.
    queryFn: () => apiGet<{ rows: TransferListRow[] }>('/transfers', { status: status || undefined, limit: 100 }),
  });

export const inTransitQuery = queryOptions({
  queryKey: [...TRANSFERS, 'transit'],
  queryFn: () => apiGet<InTransitPair[]>('/transfers/in-transit'),
});

export const suggestionsQuery = (target: Target) =>
  queryOptions({
    queryKey: [...TRANSFERS, 'suggestions', target],
    async queryFn() {
      const { suggestions, days } = await apiGet<TransferSuggestions>('/transfers/suggestions', chosenTarget(target));
      // `??` steps in only for null or undefined: a missing `days` becomes 30, but a 0 stays 0.
      return { suggestions, days: days ?? 30 };
    },
  });

export const transferQuery = (id: string) =>
  queryOptions({ queryKey: [...TRANSFERS, id], queryFn: () => apiGet<TransferDetail>(path`/transfers/${id}`) });

export const sendTransfer = (request: TransferRequest) => apiPost<{ transfer: { id: string } }>('/transfers', request);
export const receiveTransfer = (id: string, request: ReceiveTransferRequest) =>
  apiPost(path`/transfers/${id}/receive`, request);
export const cancelTransfer = (id: string, reason: string) => apiPost(path`/transfers/${id}/cancel`, { reason });
