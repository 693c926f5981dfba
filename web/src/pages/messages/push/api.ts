/*
 * Holds the queries and the test call for push alerts, on top of the HTTP helpers and push.ts. The
 * key prefix 'push' is common to its queries.
 */
import type { ListedPushSubscription, OwnerNotification } from '@mirvo/domain/api/push.ts';
import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { fetchPushTopics, getPushSubscription, PUSH_PAGE_SIZE } from './push.ts';

/**
 * Never goes stale, so the offered topics are not fetched again merely because a component mounts.
 */
export const pushTopicsQuery = queryOptions({
  queryKey: ['push', 'topics'],
  queryFn: fetchPushTopics,
  staleTime: Infinity,
});

export const subscriptionsQuery = queryOptions({
  queryKey: ['push', 'mine'],
  queryFn: () => apiGet<ListedPushSubscription[]>('/push/subscriptions'),
});

/** The endpoint of this browser's own subscription, or null. */
export const deviceEndpointQuery = queryOptions({
  queryKey: ['push', 'device'],
  // A failed read counts as no subscription. Null is needed because a query may not answer
  // undefined.
  queryFn: async () => (await getPushSubscription().catch(() => null))?.endpoint ?? null,
  staleTime: 0,
});

export const sendTestPush = () => apiPost<{ sent: number }>('/push/test');

export const notificationsQuery = infiniteQueryOptions({
  queryKey: ['push', 'notifications'],
  queryFn: ({ pageParam }) =>
    apiGet<OwnerNotification[]>('/push/notifications', { limit: PUSH_PAGE_SIZE, before: pageParam || undefined }),
  initialPageParam: '',
  // A short page is the last: 12 rows end the list, while a full 30 lead to another request from
  // the last row's time.
  getNextPageParam: (page) => (page.length < PUSH_PAGE_SIZE ? undefined : page.at(-1)?.createdAt),
});
