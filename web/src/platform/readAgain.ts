import { QueryClient, type FetchQueryOptions, type QueryKey } from '@tanstack/react-query';
import { ApiError } from './apiError.ts';
import { queryClient } from './queryClient.ts';

const reader = new QueryClient({ defaultOptions: { queries: { networkMode: 'always', gcTime: 0 } } });

/**
 * What the server says now, which the page then shows too. A load that is under way may be older than the call, and a
 * failure says nothing about the page.
 */
export async function readAgain<Data, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Error, Data, Key>,
): Promise<Data> {
  const answer = await reader.fetchQuery({ ...query, staleTime: 0, gcTime: 0, retry: false });
  queryClient.setQueryData(query.queryKey, answer);
  return answer;
}

/** One row of a list that was read again. That it has gone is said as it would be of a record by itself. */
export function stillThere<Row>(rows: readonly Row[], isIt: (row: Row) => boolean): Row {
  const row = rows.find(isIt);
  if (row === undefined) throw new ApiError('NOT_FOUND', 404);
  return row;
}
