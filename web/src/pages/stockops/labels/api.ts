/*
 * Wraps the label endpoints for the tabs and the print step, as plain calls or as query options.
 */
import type {
  LabelHistoryEntry,
  LabelJob,
  LabelJobAnswer,
  PrintedJobRequest,
  TsplRequest,
} from '@mirvo/domain/api/labels.ts';
import { queryOptions } from '@tanstack/react-query';
import { isApiErrorCode } from '#platform/apiError.ts';
import { apiGet, apiPost } from '#platform/http.ts';
import { chosenTarget, type Target } from '../kit/filters.ts';

export const fetchLabelEntries = async (job: LabelJob) => (await apiPost<LabelJobAnswer>('/labels/job', job)).entries;

/**
 * Brand and category are part of the key, so each filter has its own cached list.
 */
export const relabelQuery = (target: Target) =>
  queryOptions({
    queryKey: ['labels', 'relabel', target.brandId, target.categoryId],
    queryFn: () =>
      fetchLabelEntries({ kind: 'RELABEL', ...chosenTarget(target) }).catch((error: unknown) => {
        // Having nothing to relabel is a normal result here: it becomes an empty list and the tab
        // shows its empty state. Other errors are thrown on and reach the query.
        if (isApiErrorCode(error, 'LABELS_EMPTY')) return [];
        throw error;
      }),
    retry: false,
  });

export const labelHistoryQuery = queryOptions({
  queryKey: ['labels', 'history'],
  queryFn: () => apiGet<{ rows: LabelHistoryEntry[] }>('/labels/history', { limit: 100 }),
});

export const fetchLabelCommands = (request: TsplRequest) => apiPost<{ tspl: string }>('/labels/tspl', request);
export const markPrinted = (job: PrintedJobRequest) => apiPost('/labels/printed', job);
