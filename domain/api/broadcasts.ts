/*
 * Checks a message meant for many customers and types what is told about it before, during and
 * after sending. One set of fields serves throughout: `broadcastRequest` parses it,
 * `sendBroadcastRequest` adds an id, and `Broadcast` gives it back with the progress counts.
 */
import { z } from 'zod';
import { LANGUAGE_CODES, type LanguageCode } from '../languages.ts';
import { BROADCAST_OCCASIONS, type BroadcastKind } from '../messaging.ts';
import { id, optionalText, orNull, ownId } from './fields.ts';
import type { MessageLogEntry, MessageSendResult, WhatsAppMode } from './messages.ts';
import type { Sent } from './sent.ts';

export type TextByLanguage = Partial<Record<LanguageCode, string>>;

/**
 * A request without `filters` is parsed as if it had sent `{}`, so each filter still passes
 * through its own schema; `default` would skip that step. In `message` a language may be missing,
 * but a key outside LANGUAGE_CODES is refused.
 */
export const broadcastRequest = z.object({
  occasion: z.enum(BROADCAST_OCCASIONS),
  /** Without one, the FESTIVAL text frames the message. */
  template: orNull(z.literal('NEW_ARRIVAL')),
  /** What has arrived. */
  subject: optionalText(80),
  title: optionalText(120),
  message: z.partialRecord(z.enum(LANGUAGE_CODES), z.string().trim().max(700)),
  filters: z
    .object({
      city: optionalText(80),
      boughtWithinDays: orNull(z.int().min(1).max(3650)),
      language: orNull(z.enum(LANGUAGE_CODES)),
      brandId: orNull(id),
      categoryId: orNull(id),
    })
    .prefault({}),
});
/**
 * What a caller writes, before defaults and transforms; `BroadcastFields` is the same data after
 * parsing.
 */
export type BroadcastRequest = z.input<typeof broadcastRequest>;
export type BroadcastFields = z.output<typeof broadcastRequest>;

export const sendBroadcastRequest = broadcastRequest.extend({ id: ownId });

export interface BroadcastPreview {
  count: number;
  /**
   * A language may be absent, so read a missing entry as undefined, not as a number.
   */
  byLanguage: Partial<Record<LanguageCode, number>>;
  texts: TextByLanguage;
  sample: { name: string }[];
  tooMany: boolean;
  max: number;
  mode: WhatsAppMode;
}

export interface BroadcastProgress {
  id: string;
  total: number;
  apiSent: number;
  shareLinks: number;
  skipped: number;
  failed: number;
}

export interface Broadcast extends Sent<Omit<BroadcastFields, 'filters'>>, BroadcastProgress {
  filters: Sent<BroadcastFields['filters']>;
  mode: WhatsAppMode;
  status: 'SENDING' | 'DONE' | 'FAILED';
  createdAt: string;
  createdByName: string;
}

export interface BroadcastDetail {
  broadcast: Broadcast;
  messages: (Pick<MessageLogEntry, 'id' | 'phone' | 'waLink' | 'status'> & {
    mode: MessageSendResult['mode'];
    name?: string | null;
  })[];
}

export interface FestivalText {
  occasion: BroadcastKind;
  message: TextByLanguage;
}
