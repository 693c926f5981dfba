/*
 * Holds the queries and calls through which the audit screens reach the server. Every query key
 * starts with AUDITS, and those of one audit go on with its id, so invalidating a prefix refreshes
 * either everything or just that audit. The calls that change something leave the cache alone;
 * whoever calls them must refresh it.
 */
import type {
  AuditCounted,
  AuditGridRequest,
  AuditReview,
  AuditReviewCell,
  AuditScansAnswer,
  ResolveScanRequest,
  SentScan,
  StartAuditRequest,
  StockAuditDetail,
  StockAuditList,
} from '@mirvo/domain/api/stockAudits.ts';
import type { MissingTreatment } from '@mirvo/domain/stockops.ts';
import { queryOptions } from '@tanstack/react-query';
import { isNetworkError } from '#platform/apiError.ts';
import { apiDelete, apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

export const AUDITS = ['stockAudits'];

export const auditsQuery = queryOptions({
  queryKey: [...AUDITS, 'list'],
  queryFn: () => apiGet<StockAuditList>('/stock-audits', { limit: 50 }),
});

/**
 * The interval is false unless the last error was a network one, so polling every 4 seconds runs
 * just while offline and stops after a successful answer.
 */
export const auditQuery = (id: string) =>
  queryOptions({
    queryKey: [...AUDITS, id, 'detail'],
    queryFn: () => apiGet<StockAuditDetail>(path`/stock-audits/${id}`),
    // A count that was opened without a network must come back by itself, or its scans would go on waiting.
    refetchInterval: ({ state }) => isNetworkError(state.error) && 4000,
  });

const fetchReview = (id: string, params?: object) => apiGet<AuditReview>(path`/stock-audits/${id}/review`, params);

/** `result` is the review of a finished count. None is kept, since stock must never be corrected from an old one. */
export const reviewQuery = (id: string, missing: MissingTreatment | 'result') =>
  queryOptions({
    queryKey: [...AUDITS, id, 'review', missing],
    // KEEP is the one value that is sent. The others pass undefined but still have their own cache
    // keys.
    queryFn: () => fetchReview(id, { missing: missing === 'KEEP' ? missing : undefined }),
    select: keepChangedAuditRows,
    gcTime: 0,
  });

/**
 * Has no select, unlike reviewQuery: the grid needs the unchanged sizes too, to know what is
 * already recorded.
 */
export const articleReviewQuery = (id: string, articleId: string) =>
  queryOptions({
    queryKey: [...AUDITS, id, 'review', 'article', articleId],
    queryFn: () => fetchReview(id, { articleId }),
    gcTime: 0,
  });

/**
 * A diff of -2 or 2 counts as changed; 0 does so only with damaged pairs or seconds.
 */
export const isChangedCell = (cell: AuditReviewCell): boolean => Boolean(cell.diff || cell.damaged || cell.seconds);

/**
 * Drops a row only if none of its cells changed; a row that stays keeps all its cells. The cached
 * answer is copied, not altered.
 */
function keepChangedAuditRows(review: AuditReview): AuditReview {
  return { ...review, rows: review.rows.filter((row) => row.cells.some(isChangedCell)) };
}

export const startAudit = (request: StartAuditRequest) => apiPost<{ audit: { id: string } }>('/stock-audits', request);
export const sendScans = (id: string, scans: SentScan[]) =>
  apiPost<AuditScansAnswer>(path`/stock-audits/${id}/scans`, { scans });
export const deleteScan = (id: string, scanId: string) =>
  apiDelete<AuditCounted>(path`/stock-audits/${id}/scans/${scanId}`);
export const saveGrid = (id: string, request: AuditGridRequest) =>
  apiPost<AuditCounted>(path`/stock-audits/${id}/grid`, request);
export const resolveScan = (id: string, scanId: string, request: ResolveScanRequest) =>
  apiPost<{ resolved: number }>(path`/stock-audits/${id}/unknown/${scanId}/resolve`, request);
export const finishAudit = (id: string, missing: MissingTreatment) =>
  apiPost(path`/stock-audits/${id}/finish`, { missing });
export const cancelAudit = (id: string, reason: string) => apiPost(path`/stock-audits/${id}/cancel`, { reason });
