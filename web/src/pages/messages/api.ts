/*
 * Holds the requests behind the message pages: query options for reading, and plain functions for
 * writing. Most of the query keys begin with 'messaging', so invalidating ['messaging'] reaches
 * the log, the templates, the festivals and the broadcasts together. The writing functions touch
 * no cached query, so whoever calls them has to refresh what they changed.
 */
import type {
  Broadcast,
  BroadcastDetail,
  BroadcastPreview,
  BroadcastRequest,
  FestivalText,
} from '@mirvo/domain/api/broadcasts.ts';
import type {
  MessageLogPage,
  MessageTemplate,
  ReminderPreview,
  ReminderRun,
  SaveMessagingSettingsRequest,
} from '@mirvo/domain/api/messages.ts';
import type { LanguageCode } from '@mirvo/domain/languages.ts';
import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';
import type { ReminderKind } from '@mirvo/domain/messaging.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';

/**
 * Log queries put their filters after this key, so invalidating it covers each page and filter at
 * once.
 */
export const MESSAGE_LOG = ['messaging', 'logs'];
export const MESSAGE_LOG_PAGE_SIZE = 30;

/** Writing to hundreds of customers can take the server minutes. */
const LONG_WORK = { timeout: 600_000 };

export const saveMessagingSettings = (request: SaveMessagingSettingsRequest) => apiPut('/messaging/settings', request);

/**
 * Blank filters are dropped from both the request and the key, so an untouched field and a cleared
 * one share a cache entry. With q 'ring', page 2 and the rest '', the query is { q: 'ring', page:
 * 2, limit: 30 }. The previous rows stay up as placeholder data while another page or filter
 * loads.
 */
export function messageLogQuery({
  page,
  ...filter
}: Record<'from' | 'to' | 'template' | 'status' | 'q', string> & { page: number }) {
  const given = Object.entries(filter).filter(([, value]) => value !== '');
  const query = { ...Object.fromEntries(given), page, limit: MESSAGE_LOG_PAGE_SIZE };
  return queryOptions({
    queryKey: [...MESSAGE_LOG, query],
    queryFn: () => apiGet<MessageLogPage>('/messaging/logs', query),
    placeholderData: keepPreviousData,
  });
}

export const templatesQuery = queryOptions({
  queryKey: ['messaging', 'templates'],
  queryFn: () => apiGet<MessageTemplate[]>('/messaging/templates'),
});

export const saveTemplate = (kind: MessageTemplateKind, language: LanguageCode, text: string) =>
  apiPut(path`/messaging/templates/${kind}/${language}`, { text });

export const resetTemplate = (kind: MessageTemplateKind, language: LanguageCode) =>
  apiDelete(path`/messaging/templates/${kind}/${language}`);

/** Read afresh for each opening of its dialog, and kept apart from what a run refreshes. */
export const reminderPreviewQuery = (kind: ReminderKind) =>
  queryOptions({
    queryKey: ['reminder-preview', kind],
    // The endless staleTime prevents a refetch on window focus while the dialog is open. The
    // gcTime of 0 drops the entry once nothing uses it, which forces the next opening to fetch.
    queryFn: () => apiGet<ReminderPreview>(path`/messaging/reminders/${kind}/preview`),
    staleTime: Infinity,
    gcTime: 0,
  });

export const runReminders = (kind: ReminderKind) =>
  apiPost<ReminderRun>(path`/messaging/reminders/${kind}/run`, {}, LONG_WORK);

export const festivalsQuery = queryOptions({
  queryKey: ['messaging', 'festivals'],
  queryFn: () => apiGet<FestivalText[]>('/messaging/festivals'),
  staleTime: Infinity,
});

export const broadcastListQuery = queryOptions({
  queryKey: ['messaging', 'broadcasts'],
  queryFn: () => apiGet<Broadcast[]>('/messaging/broadcasts'),
});

export const broadcastQuery = (id: string) =>
  queryOptions({
    queryKey: ['messaging', 'broadcast', id],
    queryFn: () => apiGet<BroadcastDetail>(path`/messaging/broadcasts/${id}`),
  });

export const previewBroadcast = (request: BroadcastRequest) =>
  apiPost<BroadcastPreview>('/messaging/broadcasts/preview', request);

/**
 * The id comes from the caller and travels in the body with the rest of the request.
 */
export const sendBroadcast = (request: BroadcastRequest & { id: string }) =>
  apiPost<{ broadcast: Broadcast }>('/messaging/broadcasts', request, { ...LONG_WORK, ...WITH_OWN_ID });
