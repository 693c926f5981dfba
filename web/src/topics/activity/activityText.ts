/*
 * Gives the domain's sentence builder the words of this app, so that a journal entry reads in the
 * interface language. `activitySentence` asks `activityWords` for templates, labels and dates, and
 * puts the sentence together itself.
 */
import { activitySentence, type ActivityKind } from '@mirvo/domain/activity/activitySentence.ts';
import type { ActivityWords } from '@mirvo/domain/activity/formatParam.ts';
import type { ActivityParams } from '@mirvo/domain/api/journals.ts';
import { namespaceTexts } from '#platform/catalogue.ts';
import { hasMessage, t, useLanguage } from '#platform/messages.ts';
import { formatDate } from '#ui/format.ts';

/** In the interface language. */
export const activityWords: ActivityWords = {
  template(key) {
    // The template is the English one whatever the language; an entry that is not a plain string
    // counts as none.
    const english = namespaceTexts('en', 'text').get(key);
    return typeof english === 'string' ? english : undefined;
  },
  // Undefined tells the builder that there is no such message.
  text: (key, values) => (hasMessage(key) ? t(key, values) : undefined),
  date: formatDate,
};

export const composeActivityText = (
  kind: ActivityKind,
  code: string | null | undefined,
  params: ActivityParams | null | undefined,
  fallback?: string | null,
): string => activitySentence(activityWords, kind, code, params, fallback);

/** `composeActivityText` for a screen, which is then drawn again when the language changes. */
export function useActivityText(): typeof composeActivityText {
  // The returned function stays the same one in every language, so a memo that depends on it alone
  // would keep the old words.
  useLanguage();
  return composeActivityText;
}
