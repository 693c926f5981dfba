export const LANGUAGE_CODES = ['en', 'hi', 'bn', 'ta', 'ml'] as const;
export type LanguageCode = (typeof LANGUAGE_CODES)[number];

/** Each language is named in its own script, whatever the interface language. */
export const LANGUAGES: readonly { code: LanguageCode; label: string }[] = [
  { code: 'en', label: 'English' },
  { code: 'hi', label: 'हिन्दी' },
  { code: 'bn', label: 'বাংলা' },
  { code: 'ta', label: 'தமிழ்' },
  { code: 'ml', label: 'മലയാളം' },
];

export function isSupportedLanguage(code: unknown): code is LanguageCode {
  return LANGUAGE_CODES.some((known) => known === code);
}
