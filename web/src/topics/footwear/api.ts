import type {
  ArticleList,
  ArticleStock,
  CatalogueScan,
  SizeGuideFit,
  SizeGuideRow,
} from '@mirvo/domain/api/articles.ts';
import type { ArticleKind } from '@mirvo/domain/masters.ts';
import { queryOptions, skipToken } from '@tanstack/react-query';
import { apiGet } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { PAIR_IN_HAND } from '#platform/transport.ts';

export const fetchArticleRun = (id: string, locationId?: string | null) =>
  apiGet<ArticleStock>(path`/articles/${id}`, { locationId: locationId || undefined }, PAIR_IN_HAND);

/** One article with its colour-by-size stock, at one location or all. Idle without an id. */
export const articleRunQuery = (id: string | null | undefined, locationId?: string | null) =>
  queryOptions({
    queryKey: ['article', id, 'run', locationId ?? ''],
    queryFn: id ? () => fetchArticleRun(id, locationId) : skipToken,
  });

/** Fails with status 404 when the code is neither a barcode nor an article number. */
export const scanCatalogue = (code: string) => apiGet<CatalogueScan>('/catalog/scan', { code }, PAIR_IN_HAND);

/** The articles that match `q`: the first of them, if they are many. */
export type Suggestions = ArticleList & { q: string };

export const articleSuggestionsQuery = (q: string, kind: ArticleKind | undefined, inStockOnly: boolean) =>
  queryOptions({
    queryKey: ['articles', 'pick', q, kind ?? '', inStockOnly],
    queryFn: async (): Promise<Suggestions> => {
      const filter = { q: q || undefined, kind, inStock: inStockOnly ? '1' : undefined, limit: 20 };
      return { ...(await apiGet<ArticleList>('/articles', filter)), q };
    },
    staleTime: 15_000,
  });

export const sizeGuideQuery = (fit: SizeGuideFit) =>
  queryOptions({
    queryKey: ['catalog', 'size-guide', fit],
    queryFn: () => apiGet<SizeGuideRow[]>('/catalog/size-guide', { fit }),
    staleTime: Infinity,
  });
