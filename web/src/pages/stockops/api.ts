/*
 * Gathers the requests of the stock operations pages: size curves, reorders, seasons, dead stock,
 * clearance, bulk edits and ISI details. Reads are query options whose keys start with an exported
 * constant; writes are plain functions that send a request and touch no cached query. After a
 * write, the caller therefore has to refresh the keys it affects. Curves and bulk edits go in two
 * steps, a preview and an apply, which share one path and differ in the `preview` flag.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import type {
  ApplyCurveRequest,
  BisMissingList,
  BulkEditPreview,
  BulkEditRequest,
  ClearanceRequest,
  CurveApplyPreview,
  CurveLearnResult,
  DeadStockList,
  LearnCurveRequest,
  ModelStock,
  ReorderRequest,
  ReorderResult,
  ReorderSuggestion,
  SaveCurveRequest,
  SaveSeasonRequest,
  Season,
  SeasonLeftover,
  SizeCurve,
} from '@mirvo/domain/api/stockops.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';
import { chosenArticles, chosenTarget, type ArticleChoice, type Target } from './kit/filters.ts';

/**
 * Each key is the common start of its queries' keys. TanStack Query matches by prefix, so
 * invalidating REORDER reaches every target, location and rounding that was loaded. Two equal
 * constants would refresh each other's data.
 */
export const CURVES = ['stockops', 'curves'];
export const REORDER = ['stockops', 'reorder'];
export const SEASONS = ['stockops', 'seasons'];
export const DEAD_STOCK = ['stockops', 'dead'];
export const LEFTOVER = ['stockops', 'leftover'];
export const BIS_MISSING = ['stockops', 'bis'];

export const saveModelStock = (articleId: string, modelStock: ModelStock | null) =>
  apiPut(path`/stockops/model-stock/${articleId}`, { modelStock });

export const curvesQuery = queryOptions({
  queryKey: CURVES,
  queryFn: () => apiGet<SizeCurve[]>('/stockops/size-curves'),
});
export const saveCurve = (request: SaveCurveRequest) => apiPost('/stockops/size-curves', request);
export const deleteCurve = (id: string) => apiDelete(path`/stockops/size-curves/${id}`);
export const learnCurve = (request: LearnCurveRequest) =>
  apiPost<CurveLearnResult>('/stockops/size-curves/learn', request);

/**
 * Leaves out `preview`, so that callers cannot choose it: previewCurve and applyCurve set it
 * themselves, after the spread.
 */
type CurveApplication = Omit<ApplyCurveRequest, 'preview'>;
export async function previewCurve(request: CurveApplication) {
  const { skipped, ...answer } = await apiPost<CurveApplyPreview>('/stockops/model-stock/apply-curve', {
    ...request,
    preview: true,
  });
  // The answer may bring `skipped` as a list, a number or not at all, and callers get a count in
  // each case: a list of two gives 2, the number 3 stays 3, a missing value gives 0.
  return { ...answer, skipped: Array.isArray(skipped) ? skipped.length : (skipped ?? 0) };
}
export const applyCurve = (request: CurveApplication) =>
  apiPost<{ count: number }>('/stockops/model-stock/apply-curve', { ...request, preview: false });

/**
 * All three arguments are part of the key, so each combination is cached apart and a change of one
 * loads anew.
 */
export const reorderQuery = (target: Target, locationId: string, roundToSets: boolean) =>
  queryOptions({
    queryKey: [...REORDER, target, locationId, roundToSets],
    async queryFn() {
      const { days, ...groups } = await apiGet<ReorderSuggestion>('/stockops/reorder', {
        ...chosenTarget(target),
        locationId: locationId || undefined,
        roundToSets: roundToSets ? 1 : undefined,
      });
      // Pages can rely on a number here: a missing `days` is read as 60, while a 0 from the server
      // stays 0.
      return { ...groups, days: days ?? 60 };
    },
  });
export const placeOrders = (request: ReorderRequest) =>
  apiPost<ReorderResult>('/stockops/reorder/orders', request, WITH_OWN_ID);

export const seasonsQuery = queryOptions({ queryKey: SEASONS, queryFn: () => apiGet<Season[]>('/stockops/seasons') });
export const saveSeason = (request: SaveSeasonRequest) => apiPost('/stockops/seasons', request);
export const deleteSeason = (id: string) => apiDelete(path`/stockops/seasons/${id}`);

/**
 * `status` and `season` have fixed places in the key, after the rest of the choice. The order of
 * properties inside `target` does not matter, as TanStack Query sorts object keys when it hashes.
 */
export const deadStockQuery = ({ status, season, ...target }: ArticleChoice) =>
  queryOptions({
    queryKey: [...DEAD_STOCK, target, status, season],
    queryFn: () => apiGet<DeadStockList>('/stockops/dead-stock', chosenArticles({ ...target, status, season })),
  });
/**
 * Its key does not begin with SEASONS although its path lies under the seasons, so a refresh meant
 * for both must name both.
 */
export const leftoverQuery = queryOptions({
  queryKey: LEFTOVER,
  queryFn: () => apiGet<{ seasons: SeasonLeftover[] }>('/stockops/seasons/leftover'),
});
export const moveToClearance = (request: ClearanceRequest) =>
  apiPost<{ changed: number }>('/stockops/clearance', request);
export const restoreToActive = (articleIds: string[]) =>
  apiPost<{ changed: number }>('/stockops/clearance/restore', { articleIds });

export type BulkEdit = Pick<BulkEditRequest, 'filter' | 'change'>;
export const previewBulkEdit = (edit: BulkEdit) =>
  apiPost<BulkEditPreview>('/stockops/bulk-edit', { ...edit, preview: true });
/**
 * Takes the same `edit` as previewBulkEdit, so passing on the previewed object unchanged applies
 * just what was shown. `id` and `preview` come after the spread and cannot be overridden by it.
 */
export const applyBulkEdit = (edit: BulkEdit, id: string | undefined) =>
  apiPost<{ count: number }>('/stockops/bulk-edit', { ...edit, id, preview: false }, WITH_OWN_ID);

export const bisMissingQuery = (target: Target, inStock: boolean) =>
  queryOptions({
    queryKey: [...BIS_MISSING, target, inStock],
    queryFn: () =>
      apiGet<BisMissingList>('/stockops/bis-missing', { ...chosenTarget(target), inStock: inStock ? 1 : undefined }),
  });
/**
 * Writes to the article itself, outside `/stockops`, and sends just these two fields.
 */
export const saveIsiDetails = (articleId: string, details: Pick<Article, 'isi' | 'isiLicence'>) =>
  apiPut(path`/articles/${articleId}`, details);
