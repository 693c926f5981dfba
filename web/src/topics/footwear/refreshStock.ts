import { type QueryKey, useQueryClient } from '@tanstack/react-query';

/** What a stock write touches: one article, or every one, and all stock lists. Give it to a posting's `refresh`. */
export const stockKeys = (articleId?: string): QueryKey[] => [
  articleId ? ['article', articleId] : ['article'],
  ['articles'],
  ['stock'],
];

/** For a write that must wait for the new figures. */
export function useRefreshStock(): (articleId?: string) => Promise<unknown> {
  const queryClient = useQueryClient();
  return (articleId) =>
    Promise.all(stockKeys(articleId).map((queryKey) => queryClient.invalidateQueries({ queryKey })));
}
