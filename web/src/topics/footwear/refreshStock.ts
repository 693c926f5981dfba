import { useQueryClient } from '@tanstack/react-query';

/** Answers the function that reloads what a stock write touches: one article, or every one, and all stock lists. */
export function useRefreshStock(): (articleId?: string) => Promise<unknown> {
  const queryClient = useQueryClient();
  return (articleId) => {
    const keys = [articleId ? ['article', articleId] : ['article'], ['articles'], ['stock']];
    return Promise.all(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey })));
  };
}
