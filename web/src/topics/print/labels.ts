import { PRINT_LANGUAGES, type PrintLanguage } from '@mirvo/domain/print.ts';

/** One label in every print language, side by side so that none can be forgotten. */
type Translations = readonly [en: string, hi: string, bn: string, ta: string, ml: string];

/** Papers follow the shop's print language, not the screen's, so their words are not in the message catalogue. */
export type LabelTable<Key extends string = string> = Readonly<Record<Key, Translations>>;

export type Labels<Key extends string> = (key: Key) => string;

export function translated(translations: Translations, lang: PrintLanguage): string {
  return translations[PRINT_LANGUAGES.indexOf(lang)] ?? translations[0];
}

export function labelsIn<Key extends string>(table: LabelTable<Key>, lang: PrintLanguage): Labels<Key> {
  return (key) => translated(table[key], lang);
}

/** The name of a code that comes from a record, which the table may not know. */
export function findLabel(table: LabelTable, code: string | null | undefined, lang: PrintLanguage): string | null {
  const translations = code && Object.hasOwn(table, code) && table[code];
  return translations ? translated(translations, lang) : null;
}
