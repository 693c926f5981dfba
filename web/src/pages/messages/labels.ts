/*
 * Labels template kinds, spaces phone numbers and settles on a language that is listed.
 */
import { LANGUAGES, type LanguageCode } from '@mirvo/domain/languages.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';

export const templateKindLabel = (kind: string) =>
  translateCodeOrUnknown('messages.templates', kind, 'messages.templates.OTHER');

/**
 * '1234567890' becomes '12345 67890'; other lengths stay unchanged, and null becomes ''.
 */
export function formatMobile(phone: string | null | undefined): string {
  return phone?.length === 10 ? `${phone.slice(0, 5)} ${phone.slice(5)}` : (phone ?? '');
}

/**
 * An unlisted code gives the first language.
 */
export function pickListedLanguage(code: string, languages: typeof LANGUAGES): LanguageCode {
  return (languages.find((language) => language.code === code) ?? languages[0])?.code ?? 'en';
}
