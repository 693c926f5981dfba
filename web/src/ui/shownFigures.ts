import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query';
import { queryClient } from '#platform/queryClient.ts';
import { readAgain } from '#platform/readAgain.ts';
import { isSame } from './merge.ts';
import type { FormSource } from './useForm.ts';

/**
 * For a step that goes by figures which its page shows as they load. `figuresOf` names those that matter to it, in what
 * was shown and in what the server says now.
 */
export const shownFigures = <Data, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Error, Data, Key>,
  figuresOf: (data: Data, shown: Data) => unknown,
): FormSource => ({
  async look(retrying) {
    if (retrying) return true;
    const shown = queryClient.getQueryData<Data>(query.queryKey);
    return shown !== undefined && isSame(figuresOf(shown, shown), figuresOf(await readAgain(query), shown));
  },
  saved: () => undefined,
});
