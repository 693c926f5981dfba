/*
 * Gathers the requests about schools, their shoes and their bookings, together with the cache keys
 * for reading them. Reads shown on screen are wrapped as query options whose keys begin with
 * 'schools', and writes are plain functions that leave refreshing to the caller. The two key lists
 * name what a caller should refresh after a write.
 */
import type {
  BookingRequest,
  ClassBookingRequest,
  School,
  SchoolBooking,
  SchoolDemand,
  SchoolFields,
  SchoolOrderSheet,
  SchoolShoeFields,
  SchoolSummary,
  SchoolView,
} from '@mirvo/domain/api/schools.ts';
import type { CancelWithRefundRequest } from '@mirvo/domain/api/specialOrders.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';
import { unlessBlank } from '#ui/typedText.ts';

/**
 * TanStack Query matches keys by their beginning, so this one entry covers the list, single
 * schools, bookings, plan and demand. A new query must start its key the same way to be refreshed
 * with them.
 */
export const SCHOOL_QUERIES = [['schools']];

/** For a write that may move an advance too. */
export const BOOKING_QUERIES = [['schools'], ['daybook'], ['customers']];

export const schoolListQuery = queryOptions({
  queryKey: ['schools', 'list'],
  // The list endpoint returns summaries, so a school's shoes and full details need schoolQuery.
  queryFn: () => apiGet<SchoolSummary[]>('/schools'),
});

export const schoolQuery = (id: string) =>
  queryOptions({ queryKey: ['schools', 'one', id], queryFn: () => apiGet<SchoolView>(path`/schools/${id}`) });

/**
 * With an id it replaces the existing record, without one it creates a new one. Both replies have
 * the same shape, so the caller need not know which happened.
 */
export const saveSchool = (id: string | undefined, fields: SchoolFields) =>
  id ? apiPut<{ school: School }>(path`/schools/${id}`, fields) : apiPost<{ school: School }>('/schools', fields);

export const addSchoolShoe = (id: string, fields: SchoolShoeFields) => apiPost(path`/schools/${id}/shoes`, fields);

export const removeSchoolShoe = (shoeId: string) => apiDelete(path`/schools/shoes/${shoeId}`);

export interface BookingFilter extends Record<'className' | 'season' | 'q', string> {
  status: 'BOOKED' | 'DELIVERED' | 'ALL';
}

/**
 * The status is sent as it is, ALL included, while the three text filters pass through
 * unlessBlank.
 */
export const fetchBookings = (id: string, { status, className, season, q }: BookingFilter) =>
  apiGet<SchoolBooking[]>(path`/schools/${id}/bookings`, {
    status,
    className: unlessBlank(className),
    season: unlessBlank(season),
    q: unlessBlank(q),
  });

/**
 * The filter is part of the key and is compared by content, so a new object with equal fields
 * finds the same cache entry.
 */
export const bookingsQuery = (id: string, filter: BookingFilter) =>
  queryOptions({ queryKey: ['schools', 'bookings', id, filter], queryFn: () => fetchBookings(id, filter) });

export const bookPupil = (id: string, request: BookingRequest) => apiPost(path`/schools/${id}/bookings`, request);

export const bookClass = (id: string, request: ClassBookingRequest) =>
  apiPost<{ pairs: number }>(path`/schools/${id}/bookings/class`, request, WITH_OWN_ID);

export const deliverBooking = (bookingId: string) => apiPost(path`/schools/bookings/${bookingId}/deliver`);

export const cancelBooking = (bookingId: string, request: CancelWithRefundRequest) =>
  apiPost(path`/schools/bookings/${bookingId}/cancel`, request);

/**
 * The season is in the key as well as in the request; without it one season's figures would be
 * shown for another.
 */
export const seasonPlanQuery = (season: string) =>
  queryOptions({
    queryKey: ['schools', 'plan', season],
    queryFn: () => apiGet<SchoolDemand>('/schools/season-plan', { season: unlessBlank(season) }),
  });

export const schoolDemandQuery = (id: string, season: string) =>
  queryOptions({
    queryKey: ['schools', 'demand', id, season],
    queryFn: () => apiGet<SchoolDemand>(path`/schools/${id}/demand`, { season: unlessBlank(season) }),
  });

/**
 * A plain request without a cache key, so each call asks the server again. The printed sheet
 * therefore does not come from the demand already on screen.
 */
export const fetchOrderSheet = (id: string, season: string) =>
  apiGet<SchoolOrderSheet>(path`/schools/${id}/order-sheet`, { season: unlessBlank(season) });
