/*
 * Defines the reads and writes of the production section against the server. Reads are query
 * options built by one helper, which puts them under a common root key, so invalidating that root
 * reaches them all. Writes are plain functions that return the request's promise and leave the
 * cache alone; the caller has to invalidate after a write. Ids go into addresses through the path
 * template, and filters travel as parameters.
 */
import type { ArticleList } from '@mirvo/domain/api/articles.ts';
import type { BomEditorRecord, BomListRow, SaveBomRequest } from '@mirvo/domain/api/production/boms.ts';
import type {
  CloseJobRequest,
  JobIssueRequest,
  JobWorkReceipt,
  JobWorkRow,
  JobWorkView,
  NewJobRequest,
  WorkerHolding,
} from '@mirvo/domain/api/production/jobWork.ts';
import type {
  Karigar,
  KarigarDetail,
  KarigarListRow,
  KarigarPayment,
  KarigarStatement,
  KarigarWorkEntry,
  SaveKarigarRequest,
  WorkEntry,
} from '@mirvo/domain/api/production/karigars.ts';
import type {
  MaterialAdjustRequest,
  MaterialFields,
  MaterialOpeningRequest,
  MaterialPurchase,
  MaterialPurchaseRow,
  MaterialView,
  NewMaterialRequest,
  RawMaterial,
  SavedMaterialPurchase,
} from '@mirvo/domain/api/production/materials.ts';
import type {
  FinishOrderRequest,
  NewOrderRequest,
  OrderMaterialRequest,
  ProductionOrder,
  ProductionOrderRow,
  ProductionOrderView,
  StageProgressRequest,
  Wip,
} from '@mirvo/domain/api/production/orders.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { OPEN_JOB_STATUSES, OPEN_ORDER_STATUSES } from '@mirvo/domain/production.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';

/**
 * TanStack Query matches keys by prefix, so this one element is enough to address each query built
 * by read. A query keyed outside it would stay stale after a production change.
 */
export const PRODUCTION_QUERY_ROOT = ['production'] as const;

/**
 * For lists that feed pickers: within 30 seconds of a read, opening another form reuses the cached
 * list. Invalidating still marks it stale at once.
 */
const PICKER_FRESH_MS = 30_000;

/**
 * The parameters do not enter the key by themselves. A value that changes the answer must also be
 * put in the key by the caller, or two different answers would share one cache entry. Answer only
 * types the result; nothing is checked at run time.
 */
const read = <Answer>(key: readonly unknown[], address: string, params?: object) =>
  queryOptions({ queryKey: [...PRODUCTION_QUERY_ROOT, ...key], queryFn: () => apiGet<Answer>(address, params) });

/**
 * Reads the same address as materialListQuery(false) but is cached apart from it, because only
 * this one may stay fresh for a while.
 */
export const productionMaterialsQuery = {
  ...read<RawMaterial[]>(['materials', 'all'], '/production/materials'),
  staleTime: PICKER_FRESH_MS,
};
/**
 * True asks for the materials with active '0'. False sends no parameter at all, so the server's
 * default list comes back.
 */
export const materialListQuery = (notInUse: boolean) =>
  read<RawMaterial[]>(['materials', 'list', notInUse], '/production/materials', notInUse ? { active: '0' } : undefined);
export const materialsValueQuery = read<{ stockValue: number }>(['materials', 'value'], '/production/materials/value');
export const materialQuery = (id: string) => read<MaterialView>(['material', id], path`/production/materials/${id}`);
export const createMaterial = (request: NewMaterialRequest) => apiPost<RawMaterial>('/production/materials', request);
export const updateMaterial = (id: string, fields: MaterialFields) =>
  apiPut<RawMaterial>(path`/production/materials/${id}`, fields);
export const adjustMaterial = (id: string, request: MaterialAdjustRequest) =>
  apiPost(path`/production/materials/${id}/adjust`, request, WITH_OWN_ID);
export const openMaterialStock = (id: string, request: MaterialOpeningRequest) =>
  apiPost(path`/production/materials/${id}/opening`, request);

export const materialPurchasesQuery = read<MaterialPurchaseRow[]>(['purchases'], '/production/purchases');
export const saveMaterialPurchase = (request: MaterialPurchase) =>
  apiPost<SavedMaterialPurchase>('/production/purchases', request);
/**
 * The reason goes in the body, as with the other cancel calls here.
 */
export const cancelMaterialPurchase = (id: string, reason: string) =>
  apiPost(path`/production/purchases/${id}/cancel`, { reason });

export const bomListQuery = read<BomListRow[]>(['boms'], '/production/boms');
/**
 * Keyed below 'boms' although it reads the general article list, so that invalidating the BOM keys
 * or the production root refreshes it too.
 */
export const footwearArticlesQuery = read<ArticleList>(['boms', 'articles'], '/articles', {
  kind: 'FOOTWEAR',
  limit: 200,
});
/**
 * Keyed by the article's id, as a BOM is read, saved and deleted through its article.
 */
export const bomQuery = (articleId: string) =>
  read<BomEditorRecord>(['bom', articleId], path`/production/boms/${articleId}`);
export const saveBom = (articleId: string, request: SaveBomRequest) =>
  apiPut(path`/production/boms/${articleId}`, request);
export const deleteBom = (articleId: string) => apiDelete(path`/production/boms/${articleId}`);

export const ORDER_FILTERS = ['OPEN', 'DONE', 'CANCELLED', 'ALL'] as const;
/**
 * The statuses go out as one comma-separated parameter, shared by the order list and the picker so
 * that both mean the same by "open".
 */
const OPEN_ORDERS = OPEN_ORDER_STATUSES.join(',');
/**
 * Undefined for ALL means that no status filter is sent. A filter added to ORDER_FILTERS needs an
 * entry here, or the lookup in orderListQuery does not compile.
 */
const ORDER_FILTER_STATUSES = { OPEN: OPEN_ORDERS, DONE: 'DONE', CANCELLED: 'CANCELLED', ALL: undefined };

/**
 * Filter and search text are both in the key, so each new letter is a new query. keepPreviousData
 * leaves the former rows on screen while the next ones load, where the list would otherwise go
 * blank. An empty search is sent as no parameter.
 */
export const orderListQuery = (filter: (typeof ORDER_FILTERS)[number], q: string) =>
  queryOptions({
    ...read<ProductionOrderRow[]>(['orders', 'list', filter, q], '/production/orders', {
      status: ORDER_FILTER_STATUSES[filter],
      q: q || undefined,
    }),
    placeholderData: keepPreviousData,
  });
/**
 * Stands apart from the OPEN list above: no search, its own key, and the longer freshness of a
 * picker.
 */
export const openOrdersQuery = {
  ...read<ProductionOrderRow[]>(['orders', 'open'], '/production/orders', { status: OPEN_ORDERS }),
  staleTime: PICKER_FRESH_MS,
};
export const wipQuery = read<Wip>(['wip'], '/production/wip');
export const orderQuery = (id: string) => read<ProductionOrderView>(['order', id], path`/production/orders/${id}`);
/**
 * The answer is typed with no more than the new order's id, so callers that need the full order
 * have to read it through orderQuery.
 */
export const createOrder = (request: NewOrderRequest) =>
  apiPost<{ order: { id: string } }>('/production/orders', request);
/**
 * Needs no input, but still posts an empty object as the body.
 */
export const startOrder = (id: string) => apiPost(path`/production/orders/${id}/start`, {});
export const enterProgress = (id: string, request: StageProgressRequest) =>
  apiPost(path`/production/orders/${id}/progress`, request, WITH_OWN_ID);
export const issueMaterial = (id: string, request: OrderMaterialRequest) =>
  apiPost(path`/production/orders/${id}/issue`, request, WITH_OWN_ID);
export const returnMaterial = (id: string, request: OrderMaterialRequest) =>
  apiPost(path`/production/orders/${id}/return`, request, WITH_OWN_ID);
export const finishOrder = (id: string, request: FinishOrderRequest) =>
  apiPost<{ order: ProductionOrder }>(path`/production/orders/${id}/finish`, request);
export const cancelOrder = (id: string, reason: string) => apiPost(path`/production/orders/${id}/cancel`, { reason });

export const karigarsQuery = {
  ...read<KarigarListRow[]>(['karigars'], '/production/karigars'),
  staleTime: PICKER_FRESH_MS,
};
export const karigarQuery = (id: string) => read<KarigarDetail>(['karigar', id], path`/production/karigars/${id}`);
/**
 * The key extends that of karigarQuery, so invalidating one karigar covers the statements as well.
 * Keys are compared by content, so a new period object with the same dates finds the cached
 * statement.
 */
export const statementQuery = (id: string, period: DateRange) =>
  read<KarigarStatement>(['karigar', id, 'statement', period], path`/production/karigars/${id}/statement`, period);
export const saveKarigar = (request: SaveKarigarRequest) =>
  apiPost<{ karigar: Karigar }>('/production/karigars', request);
export const payKarigar = (id: string, request: KarigarPayment) =>
  apiPost(path`/production/karigars/${id}/payments`, request);
/**
 * Takes the id of the payment, not of the karigar, unlike payKarigar.
 */
export const cancelKarigarPayment = (id: string, reason: string) =>
  apiPost(path`/production/karigars/payments/${id}/cancel`, { reason });

/**
 * The address takes a range, so a single day is asked for with the same date at both ends.
 */
export const dayWorkQuery = (date: string) =>
  read<WorkEntry[]>(['work', date], '/production/work', { from: date, to: date });
export const postWork = (request: KarigarWorkEntry) => apiPost('/production/work', request, WITH_OWN_ID);
export const cancelWork = (id: string, reason: string) => apiPost(path`/production/work/${id}/cancel`, { reason });

/**
 * The closed tab includes cancelled jobs, so a job leaves the open tab without vanishing from the
 * list.
 */
export const jobListQuery = (tab: 'open' | 'closed') =>
  read<JobWorkRow[]>(['jobs', tab], '/production/job-work', {
    status: tab === 'open' ? OPEN_JOB_STATUSES.join(',') : 'CLOSED,CANCELLED',
  });
/**
 * 'outside' sits beside the tab names 'open' and 'closed' under 'jobs', so a tab must not be given
 * that name.
 */
export const holdingsQuery = read<WorkerHolding[]>(['jobs', 'outside'], '/production/job-work/outside');
export const jobQuery = (id: string) => read<JobWorkView>(['job', id], path`/production/job-work/${id}`);
export const createJob = (request: NewJobRequest) => apiPost<{ job: { id: string } }>('/production/job-work', request);
export const sendMore = (id: string, request: JobIssueRequest) =>
  apiPost(path`/production/job-work/${id}/issue`, request, WITH_OWN_ID);
export const receiveJob = (id: string, request: JobWorkReceipt) =>
  apiPost(path`/production/job-work/${id}/receive`, request);
export const closeJob = (id: string, request: CloseJobRequest) =>
  apiPost(path`/production/job-work/${id}/close`, request);
export const cancelJob = (id: string, reason: string) => apiPost(path`/production/job-work/${id}/cancel`, { reason });

/**
 * The address is not part of the key, so each report needs a key of its own. With a null period no
 * parameters are sent. The answer is unknown, and the caller has to narrow it before use.
 */
export const reportQuery = (key: string, address: string, period: DateRange | null) =>
  read<unknown>(['report', key, period], address, period ?? undefined);
