/*
 * Wraps the day-close endpoints as cached queries and plain requests. The query keys here all
 * begin with 'dayclose', so invalidating that prefix reaches previews, lists and single days
 * together. Closing and reopening do not touch the cache themselves and leave that to the caller.
 */
import type {
  CloseDayRequest,
  CloseDayResult,
  ClosedDayList,
  DayClose,
  DayClosePrint,
  DayCloseSummary,
} from '@mirvo/domain/api/dayClose.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/** What closing or reopening a day makes stale. */
export const DAY_CLOSE_KEYS = [['dayclose'], ['dashboard'], ['shop']];

export const dayPreviewQuery = (date: string) =>
  queryOptions({
    queryKey: ['dayclose', 'preview', date],
    queryFn: () => apiGet<DayCloseSummary>('/day-close/preview', { date }),
  });

export const closedDaysQuery = (period: DateRange) =>
  queryOptions({
    queryKey: ['dayclose', 'list', period],
    queryFn: async () => (await apiGet<ClosedDayList>('/day-close', period)).rows ?? [],
  });

/**
 * Retries are off so that a NOT_FOUND answer, which the page reads as a day not closed, arrives at
 * once.
 */
export const closedDayQuery = (date: string) =>
  queryOptions({
    queryKey: ['dayclose', 'one', date],
    queryFn: () => apiGet<DayClose>(path`/day-close/${date}`),
    retry: false,
  });

export const fetchDayClosePrint = (date: string) => apiGet<DayClosePrint>(path`/day-close/${date}/print`);
/**
 * If the answer lacks a closing time, the browser's current time in UTC fills in. The other fields
 * pass through unchanged.
 */
export async function closeDay(request: CloseDayRequest) {
  const { dayClose, ...answer } = await apiPost<CloseDayResult>('/day-close', request);
  return { ...answer, dayClose: { ...dayClose, closedAt: dayClose.closedAt ?? new Date().toISOString() } };
}
export const reopenDay = (date: string) => apiPost(path`/day-close/${date}/reopen`);
