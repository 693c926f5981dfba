import type { MessageSendRequest, MessageSendResult, MessagingSettings } from '@mirvo/domain/api/messages.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { postUnderOneId } from '#platform/idempotency.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';

export const messagingSettingsQuery = queryOptions({
  queryKey: ['shop', 'messaging'],
  queryFn: () => apiGet<MessagingSettings>('/messaging/settings'),
  staleTime: 60_000,
});

/** Whether messages are only recorded, since the server has nobody to deliver them. */
export const isTestMode = (mode: MessagingSettings['whatsappMode'], provider: string | undefined) =>
  mode === 'API' && provider === 'MOCK';

/** Every shop's server has texts in these. */
const TEMPLATE_LANGUAGES = ['en', 'hi', 'bn'] as const;

/** Nothing for any other language, which leaves the choice to the server. */
export const whatsAppTemplateLanguage = (code: string | null | undefined) =>
  TEMPLATE_LANGUAGES.find((language) => language === code);

export const sendMessage = (request: MessageSendRequest) =>
  postUnderOneId(request, (id) => apiPost<MessageSendResult>('/messaging/send', { id, ...request }, WITH_OWN_ID));

export const markMessageShared = async (logId: string) => apiPost<unknown>(path`/messaging/logs/${logId}/shared`);
