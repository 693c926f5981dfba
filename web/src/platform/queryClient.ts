import { QueryClient, type InvalidateOptions, type InvalidateQueryFilters } from '@tanstack/react-query';
import { ApiError } from './apiError.ts';

const MAX_RETRIES = 2;

/** After a time-out somebody has waited long enough, and is better asked whether to try again. */
const isFinalAnswer = (error: unknown) =>
  error instanceof ApiError && (error.status === 403 || error.status === 404 || error.code === 'TIMEOUT');

/**
 * The library restarts a reload when its query is invalidated, but lets a first load run on and counts its answer as
 * fresh. That answer may be older than the change, so such a query is asked once more when it has arrived.
 */
class RefreshingQueryClient extends QueryClient {
  override async invalidateQueries(filters?: InvalidateQueryFilters, options?: InvalidateOptions): Promise<void> {
    const firstLoads = this.getQueryCache()
      .findAll({ ...filters, fetchStatus: 'fetching' })
      .filter(({ state }) => state.data === undefined);
    await super.invalidateQueries(filters, options);
    if (firstLoads.length === 0) return;
    await super.invalidateQueries(
      { ...filters, predicate: (query) => firstLoads.includes(query) && query.state.status === 'success' },
      options,
    );
  }
}

// The network mode is "always" because a shop's server is often on the same computer or Wi-Fi: when the browser
// believes it is offline, a request must still be tried, and fail with a message instead of waiting unseen.
export const queryClient = new RefreshingQueryClient({
  defaultOptions: {
    queries: {
      retry: (retries, error) => retries < MAX_RETRIES && !isFinalAnswer(error),
      refetchOnWindowFocus: false,
      refetchOnReconnect: true,
      networkMode: 'always',
    },
    mutations: { networkMode: 'always' },
  },
});
