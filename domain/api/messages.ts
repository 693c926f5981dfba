/*
 * Covers messages to customers from the request to the log, together with the shop's templates,
 * messaging settings and reminders. A send request names a template and its values, and the result
 * tells which way it went. Reminders have a preview, with counts and items, and a run, whose
 * results reuse members of the send result and of the reminder item. The settings request and the
 * settings answer differ: the answer allows for reminder settings that are incomplete.
 */
import { z } from 'zod';
import { LANGUAGE_CODES, type LanguageCode } from '../languages.ts';
import { MESSAGE_TEMPLATE_KINDS, TEMPLATE_MAX_LENGTH, type MessageTemplateKind } from '../messageTemplate.ts';
import { MESSAGE_STATUSES, type MessageStatus, type ReminderKind } from '../messaging.ts';
import { WHATSAPP_MODES } from '../shopSettings.ts';
import { id, isoDate, optionalText, queryCount, requiredText } from './fields.ts';

/** Needs `to` or `customerId`. */
export const messageSendRequest = z.object({
  id: id.optional(),
  template: z.enum(MESSAGE_TEMPLATE_KINDS),
  params: z.record(z.string(), z.string().max(1000)),
  refType: z.string().max(40).nullish(),
  refId: id.nullish(),
  customerId: id.nullish(),
  to: z.string().max(20).nullish(),
  language: z.enum(LANGUAGE_CODES).nullish(),
});
export type MessageSendRequest = z.infer<typeof messageSendRequest>;

/**
 * `mode` tells what became of this one message, unlike the shop-wide `whatsappMode`.
 */
export interface MessageSendResult {
  mode: 'API' | 'SHARE' | 'SKIPPED';
  waLink?: string | null;
  text?: string | null;
  logId?: string | null;
  reason?: string | null;
}

export interface MessageLogEntry {
  id: string;
  template: MessageTemplateKind;
  status: MessageStatus;
  createdAt: string;
  customerName?: string | null;
  phone?: string | null;
  reason?: string | null;
  waLink?: string | null;
  text: string;
}

/**
 * The status text is split before it is checked, so one unknown part fails the whole query. Parts
 * are not trimmed: a space after a comma belongs to the next status and makes it unknown.
 */
export const messageLogQuery = z.object({
  from: isoDate.optional(),
  to: isoDate.optional(),
  template: z.enum(MESSAGE_TEMPLATE_KINDS).optional(),
  /** One status, or several joined by commas. */
  status: z
    .string()
    .transform((text) => text.split(','))
    .pipe(z.array(z.enum(MESSAGE_STATUSES)))
    .optional(),
  q: optionalText(40),
  page: queryCount(1, 100_000),
  limit: queryCount(30, 200),
});

export interface MessageLogPage {
  rows: MessageLogEntry[];
  total: number;
}

export interface TemplateText {
  default: string;
  /** The shop's own text, which is used in place of the standard one. */
  override?: string | null;
  updatedAt?: string | null;
  updatedByName?: string | null;
}

export interface MessageTemplate {
  template: MessageTemplateKind;
  /** The placeholders that a text of this kind may use. */
  params: string[];
  /**
   * A language may be missing or null, so test for both before reading its `default`.
   */
  languages: Partial<Record<LanguageCode, TemplateText | null>>;
}

export const saveTemplateRequest = z.object({ text: requiredText(TEMPLATE_MAX_LENGTH) });

const reminderSettings = z.object({
  udhaar: z.boolean(),
  birthday: z.boolean(),
  udhaarRepeatDays: z.int().min(1).max(60),
});
export type ReminderSettings = z.infer<typeof reminderSettings>;

/**
 * `partial` reaches the outer members only. Either may be left out, but `reminders` must be
 * complete when sent: `{ reminders: { udhaar: true } }` fails for want of the other two.
 */
export const saveMessagingSettingsRequest = z
  .object({ whatsappMode: z.enum(WHATSAPP_MODES), reminders: reminderSettings })
  .partial();
export type SaveMessagingSettingsRequest = z.infer<typeof saveMessagingSettingsRequest>;

export type WhatsAppMode = (typeof WHATSAPP_MODES)[number];

export interface MessagingSettings {
  whatsappMode: WhatsAppMode;
  /** MOCK records messages as sent without delivering them. */
  provider: string;
  /**
   * May be missing, null or only partly filled, so a reader has to cope without any of its values.
   */
  reminders?: Partial<ReminderSettings> | null;
}

export interface ReminderItem {
  customerId: string;
  kind: ReminderKind;
  name: string;
  /**
   * The index signature has to admit the types of `balance` and `dueDate` too, hence the number in
   * its union.
   */
  phone?: string | null;
  /** What is owed, or for another kind its one date, under whatever name. */
  detail: { balance?: number | null; dueDate?: string | null; [date: string]: string | number | null | undefined };
  alreadySent: boolean;
  skipReason?: string | null;
}

export interface ReminderPreview {
  mode: WhatsAppMode;
  counts: { toSend: number; alreadySent: number; skipped: number };
  items: ReminderItem[];
}

export interface ReminderRun {
  api: number;
  share: number;
  skipped: number;
  results: (Pick<MessageSendResult, 'mode' | 'logId' | 'waLink'> & Pick<ReminderItem, 'customerId' | 'name'>)[];
}
