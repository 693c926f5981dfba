/*
 * Turns the composer's draft into the request the server takes, and names and colours broadcasts
 * for display. A new arrival is the special kind: it travels as a template with a subject, while
 * the others travel as an occasion.
 */
import type { Broadcast, BroadcastRequest, FestivalText, TextByLanguage } from '@mirvo/domain/api/broadcasts.ts';
import { LANGUAGE_CODES, type LanguageCode } from '@mirvo/domain/languages.ts';
import { BROADCAST_OCCASIONS, type BroadcastKind } from '@mirvo/domain/messaging.ts';
import type { Translate } from '#platform/messages.ts';
import { blankToNull } from '#ui/typedText.ts';

export const BROADCAST_STATUS_TONE = { SENDING: 'info', DONE: 'success', FAILED: 'error' } as const;

/**
 * The template wins, because a new arrival is sent with the occasion OTHER. An occasion that is
 * not in the list also becomes OTHER, so there is a label for it.
 */
function broadcastOccasionKey({ template, occasion }: Broadcast): BroadcastKind {
  return template ?? BROADCAST_OCCASIONS.find((known) => known === occasion) ?? 'OTHER';
}

export function broadcastTitle(t: Translate, broadcast: Broadcast): string {
  const { title, occasion } = broadcast;
  // A title that merely repeats the occasion code counts as none, and the translated label is
  // shown.
  return title && title !== occasion ? title : t(`messages.bc.occasions.${broadcastOccasionKey(broadcast)}`);
}

/** Everything that a preview depends on. An empty text is no filter. */
export interface BroadcastDraft extends Record<'subject' | 'city' | 'brandId' | 'categoryId', string> {
  kind: BroadcastKind;
  message: TextByLanguage;
  boughtWithinDays: number | '';
  language: LanguageCode | '';
}

export function festivalMessage(festivals: readonly FestivalText[], kind: BroadcastKind): TextByLanguage {
  const ready = festivals.find(({ occasion }) => occasion === kind)?.message;
  // Each language gets a string, '' where no text is ready, so the inputs and trim() never meet
  // undefined.
  return Object.fromEntries(LANGUAGE_CODES.map((code) => [code, ready?.[code] ?? '']));
}

/**
 * A new arrival needs only its subject, as its message is optional. The other kinds need text in
 * at least one language.
 */
export function hasSomethingToSend({ kind, subject, message }: BroadcastDraft): boolean {
  return (kind === 'NEW_ARRIVAL' ? [subject] : Object.values(message)).some((text) => text.trim() !== '');
}

/**
 * Unset filters go out as null, not as ''.
 */
export function broadcastBody({ kind, subject, message, ...filters }: BroadcastDraft, title: string): BroadcastRequest {
  return {
    ...(kind === 'NEW_ARRIVAL' ? { occasion: 'OTHER', template: kind, subject: subject.trim() } : { occasion: kind }),
    title,
    message,
    filters: {
      city: blankToNull(filters.city),
      boughtWithinDays: filters.boughtWithinDays || null,
      language: filters.language || null,
      brandId: filters.brandId || null,
      categoryId: filters.categoryId || null,
    },
  };
}
