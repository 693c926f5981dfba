import { z } from 'zod';
import { LANGUAGE_CODES } from '../languages.ts';
import { MESSAGE_TEMPLATE_KINDS, type MessageTemplateKind } from '../messageTemplate.ts';
import { id } from './fields.ts';

/** Needs `to` or `customerId`. */
export const messageSendRequest = z.object({
  template: z.enum(MESSAGE_TEMPLATE_KINDS),
  params: z.record(z.string(), z.string().max(1000)),
  refType: z.string().max(40).nullish(),
  refId: id.nullish(),
  customerId: id.nullish(),
  to: z.string().max(20).nullish(),
  language: z.enum(LANGUAGE_CODES).nullish(),
});
export type MessageSendRequest = z.infer<typeof messageSendRequest>;

export interface MessageSendResult {
  mode: 'API' | 'SHARE' | 'SKIPPED';
  waLink: string | null;
  text: string;
  logId: string | null;
  reason: string | null;
}

export interface MessageLogEntry {
  id: string;
  template: MessageTemplateKind;
  status: 'PENDING' | 'SENT' | 'MOCK_SENT' | 'SHARE_LINK' | 'SHARED' | 'SKIPPED' | 'FAILED';
  date: string;
  createdAt: string;
  customerId: string | null;
  customerName: string | null;
  phone: string | null;
  refType: string | null;
  refId: string | null;
  reason: string | null;
  waLink: string | null;
  text: string;
}
