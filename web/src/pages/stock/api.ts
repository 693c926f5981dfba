/*
 * Gathers the requests of the stock pages: query options for what is read and cached, and plain
 * functions for what is changed. The functions that change something only post or put and leave
 * the cache alone, so the caller has to refresh what it shows. The first parts of the query keys
 * matter, because pages invalidate by prefix, such as ['stock'] or ['article', id].
 */
import type {
  ArticleList,
  ArticleSaveResult,
  MrpChangeRequest,
  StockAdjustment,
  StockAdjustmentResult,
  ArticleSaveRequest,
} from '@mirvo/domain/api/articles.ts';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import type {
  ArticleMove,
  AgeingItem,
  BrokenRun,
  DisplayRequest,
  LowStockRun,
  RebucketRequest,
  StockAlertsQuery,
  StockSearchHit,
  StockSearchQuery,
  VariantBarcode,
  WriteOffRequest,
} from '@mirvo/domain/api/stock.ts';
import type { ArticleStatus } from '@mirvo/domain/footwear.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';

export const ARTICLES_PAGE_SIZE = 30;

/** Named as in the page's address. An empty text means "any". */
export interface StockListFilters {
  q: string;
  brand: string;
  cat: string;
  season: string;
  status: ArticleStatus | '';
  /**
   * False means no restriction, not "out of stock only", since a false value is never sent.
   */
  stock: boolean;
  page: number;
}

/** Leaves out the filters that are not in use. */
const inUse = (filters: object) => Object.fromEntries(Object.entries(filters).filter(([, value]) => value));

/**
 * Translates the address names into those of the server. With brand 'b1', stock true and the rest
 * empty, it sends brandId=b1, inStock=1 and the limit of 30, plus the page unless that is 0. The
 * previous page stays visible while the next one loads.
 */
export function articleListQuery(filters: StockListFilters) {
  const { brand, cat, stock, ...others } = filters;
  const params = { ...others, brandId: brand, categoryId: cat, inStock: stock && '1', limit: ARTICLES_PAGE_SIZE };
  return queryOptions({
    queryKey: ['articles', 'list', filters],
    queryFn: () => apiGet<ArticleList>('/articles', inUse(params)),
    placeholderData: keepPreviousData,
  });
}

/**
 * A constant rather than a function, as it takes no filters. It asks for at most 200 accessories
 * in one go and counts as fresh for a minute.
 */
export const accessoriesQuery = queryOptions({
  queryKey: ['articles', 'accessories'],
  queryFn: () => apiGet<ArticleList>('/articles', { kind: 'ACCESSORY', limit: 200 }),
  staleTime: 60_000,
});

export const createArticle = (request: ArticleSaveRequest) => apiPost<ArticleSaveResult>('/articles', request);

/** A field that the request leaves out keeps its value. */
export const updateArticle = (id: string, request: ArticleSaveRequest) =>
  apiPut<ArticleSaveResult>(path`/articles/${id}`, request);

export const addBrand = (name: string) => apiPost<Brand>('/catalog/brands', { name });

export const changeMrp = (id: string, request: MrpChangeRequest) => apiPost(path`/articles/${id}/mrp`, request);

export const declareRelabelled = (id: string) => apiPost(path`/articles/${id}/relabelled`, {});

export const articleMovesQuery = (id: string, from: string) =>
  queryOptions({
    queryKey: ['article', id, 'moves'],
    queryFn: () => apiGet<ArticleMove[]>(path`/articles/${id}/moves`, { from }),
  });

export const setStock = (request: StockAdjustment) => apiPost<StockAdjustmentResult>('/stock/set', request);

export const rebucket = (request: RebucketRequest) => apiPost('/stock/rebucket', request, WITH_OWN_ID);

export const writeOff = (request: WriteOffRequest) => apiPost('/stock/write-off', request, WITH_OWN_ID);

export const setDisplayPairs = (request: DisplayRequest) => apiPost('/stock/display', request);

export const setVariantActive = (variantId: string, active: boolean) =>
  apiPut(path`/articles/variants/${variantId}`, { active });

/**
 * The second part of the key is 'barcodes' and not an article's id, so invalidating ['article',
 * id] does not reach this list.
 */
export const variantBarcodesQuery = (variantId: string) =>
  queryOptions({
    queryKey: ['article', 'barcodes', variantId],
    queryFn: () => apiGet<VariantBarcode[]>(path`/articles/variants/${variantId}/barcodes`),
    staleTime: 30_000,
  });

export const addVariantBarcode = (variantId: string, barcode: string) =>
  apiPost(path`/articles/variants/${variantId}/barcodes`, { barcode });

/**
 * Takes the id of the barcode entry, whereas adding one takes the id of the variant.
 */
export const removeVariantBarcode = (barcodeId: string) =>
  apiPost(path`/articles/variants/barcodes/${barcodeId}/remove`, {});

export const stockSearchQuery = (search: StockSearchQuery) =>
  queryOptions({
    queryKey: ['stock', 'search', inUse(search)],
    queryFn: () => apiGet<StockSearchHit[]>('/stock/search', inUse(search)),
  });

/**
 * Makes a query builder for one alert list. The name keeps the lists apart in the cache and has to
 * differ for each, as the filter alone can be the same for all three.
 */
function alertQuery<Entry>(name: string, address: string) {
  return (filter: StockAlertsQuery) =>
    queryOptions({ queryKey: ['stock', name, filter], queryFn: () => apiGet<Entry[]>(address, inUse(filter)) });
}

export const brokenRunsQuery = alertQuery<BrokenRun>('broken', '/stock/broken-runs');
export const lowStockQuery = alertQuery<LowStockRun>('low', '/stock/low');
export const ageingQuery = alertQuery<AgeingItem>('ageing', '/stock/ageing');
