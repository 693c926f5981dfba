import { isSupportedLanguage, type LanguageCode } from '@mirvo/domain/languages.ts';
import { useMemo } from 'react';
import { create } from 'zustand';
import { ApiError } from './apiError.ts';
import { fileTexts, namespaceTexts } from './catalogue.ts';
import { codeInWords } from './codeInWords.ts';
import type { ErrorFile, MessageKey, MessageListKey } from './messageKeys.ts';
import { plainText } from './plainText.ts';
import { isRecord } from './record.ts';
import { deviceStorage } from './storage.ts';

export type { MessageKey };
/** Inserted as they are: callers format numbers, money and dates. `count` also chooses the plural form. */
export type MessageValues = Record<string, string | number | null | undefined>;
export type Translate = (key: MessageKey, values?: MessageValues) => string;

const LANGUAGE_KEY = 'mirvo.lang';
const FALLBACK: LanguageCode = 'en';

function storedLanguage(): LanguageCode {
  const code = deviceStorage.get(LANGUAGE_KEY);
  return code !== null && isSupportedLanguage(code) ? code : FALLBACK;
}

const languageStore = create(storedLanguage);
document.documentElement.lang = languageStore.getState();

export const currentLanguage = (): LanguageCode => languageStore.getState();
export const useLanguage = (): LanguageCode => languageStore();

export function setLanguage(code: LanguageCode): void {
  deviceStorage.set(LANGUAGE_KEY, code);
  document.documentElement.lang = code;
  languageStore.setState(code, true);
}

/** Switches to the shop's language, unless somebody has chosen one on this device. */
export function adoptLanguage(code: string): void {
  if (isSupportedLanguage(code) && !deviceStorage.get(LANGUAGE_KEY)) setLanguage(code);
}

function pluralForm(language: LanguageCode, count: number): 'one' | 'other' {
  const size = Math.abs(count);
  const belowOneIsSingular = language === 'hi' || language === 'bn';
  return size === 1 || (belowOneIsSingular && size < 1) ? 'one' : 'other';
}

function entryOf(language: LanguageCode, key: string, count?: unknown): string | string[] | undefined {
  const texts = namespaceTexts(language, key.slice(0, key.indexOf('.')));
  const form = count == null ? 'other' : pluralForm(language, Number(count));
  const entry =
    (count == null ? undefined : texts.get(`${key}_${form}`)) ?? texts.get(key) ?? texts.get(`${key}_other`);
  return entry ?? (language === FALLBACK ? undefined : entryOf(FALLBACK, key, count));
}

const NOUNS = [
  'article|balance|bill|booking|carton|count|customer|day|entrie|file|label|material|message|minute|month',
  'pair|photo|point|rate|record|row|set|size|slab|supplier|table|time',
].join('|');
const COUNTED = new RegExp(`(\\{\\{(\\w+)\\}\\}(?: [\\w-]+)? (?:${NOUNS}))s\\b([^.,:;]* (?:are|were)\\b)?`, 'g');

/** A sentence has plural forms for its `count` alone, if any. Its other figures would read "1 pairs" in English. */
function withSingulars(text: string, values: Record<string, unknown>): string {
  return text.replace(COUNTED, (plural, singular: string, name: string, clause = '') =>
    plainText(values[name]) === '1'
      ? singular.replace('entrie', 'entry') + clause.replace(/are$/, 'is').replace(/were$/, 'was')
      : plural,
  );
}

// One pass, so that braces inside an inserted value stay as typed.
function complete(language: LanguageCode, text: string, values: Record<string, unknown> = {}): string {
  const template = language === FALLBACK ? withSingulars(text, values) : text;
  return template.replace(/\{\{(\w+)\}\}|\$t\(([\w.]+)\)/g, (_match, name: string | undefined, reference: string) =>
    name === undefined ? (lookUp(language, reference) ?? reference) : plainText(values[name]),
  );
}

function lookUp(language: LanguageCode, key: string, values?: Record<string, unknown>): string | undefined {
  const entry = entryOf(language, key, values?.count);
  return typeof entry === 'string' ? complete(language, entry, values) : undefined;
}

/** A server may send a code that is newer than the catalogue. It reads as words; any other unknown key shows itself. */
function unknownText(key: string): string {
  const code = /[A-Z][A-Z\d_]*$/.exec(key)?.[0];
  return code ? codeInWords(code) : key;
}

/** For code outside components. A component takes `useT()`, which also redraws it when the language changes. */
export const t: Translate = (key, values) => lookUp(currentLanguage(), key, values) ?? unknownText(key);

export function useT(): Translate {
  const language = useLanguage();
  return useMemo(() => (key, values) => lookUp(language, key, values) ?? unknownText(key), [language]);
}

/** For a key built from a value that the catalogue may not know, such as a kind sent by the server. */
export function tOr(key: string, fallback: string, values?: Record<string, unknown>): string {
  return lookUp(currentLanguage(), key, values) ?? fallback;
}

/** A name that the shop never changed is still the English one of the catalogue's `group`. Any other stays as typed. */
export function tStandard(group: string, name: string): string {
  const english = namespaceTexts(FALLBACK, group.slice(0, group.indexOf('.')));
  const key = [...english].find(([each, text]) => text === name && each.startsWith(`${group}.`))?.[0];
  return key ? tOr(key, name) : name;
}

export function tList(key: MessageListKey): string[] {
  const language = currentLanguage();
  const entry = entryOf(language, key);
  return Array.isArray(entry) ? entry.map((text) => complete(language, text)) : [];
}

export function hasMessage(key: string): key is MessageKey {
  return typeof entryOf(currentLanguage(), key) === 'string';
}

const errorValues = (error: unknown) => (error instanceof ApiError ? error.details : undefined);

/** As a person reads them. */
function shownValues(error: unknown): Record<string, unknown> {
  const colour = plainText(errorValues(error)?.colour);
  return { ...errorValues(error), colour: tOr(`footwear.colourName.${colour}`, colour) };
}

function errorKey(error: unknown): string {
  const code = isRecord(error) ? plainText(error.code) : '';
  const { bucket } = errorValues(error) ?? {};
  // There may be any number of good pairs.
  if (code === 'STOCK_SHORT' && (bucket === 'DAMAGED' || bucket === 'SECONDS')) return `errors.${bucket}_NOT_AVAILABLE`;
  if (code !== 'ID_CONFLICT') return `errors.${code}`;
  // Ids are random, so the only other entry that can hold this one's is an earlier attempt to save it.
  const { saved, maybeSaved } = errorValues(error) ?? {};
  if (maybeSaved) return 'errors.MAYBE_SAVED_EARLIER';
  return saved ? 'errors.SAVED_AFTER_ALL' : 'errors.SAVED_EARLIER';
}

/** Names what is taken already, which a form of many lines does not show by itself. */
function takenBy(error: unknown): string {
  if (!(error instanceof ApiError) || !['DUPLICATE', 'BARCODE_TAKEN'].includes(error.code)) return '';
  const { name, barcode, articleNo, colour, size } = shownValues(error);
  return [name, barcode, articleNo, colour, size === 'FREE' ? null : size]
    .map(plainText)
    .filter(Boolean)
    .map((part) => ` · ${part}`)
    .join('');
}

/** The text for any failure. A code without a text never shows as a raw key. */
export function errorMessage(error: unknown): string {
  const text = lookUp(currentLanguage(), errorKey(error), shownValues(error));
  return text === undefined ? t('errors.UNKNOWN') : text + takenBy(error);
}

/** As `errorMessage`, preferring one file's wording for a code that several error files hold. */
export function errorMessageFrom(file: ErrorFile, error: unknown): string {
  const language = currentLanguage();
  const key = errorKey(error);
  const text = fileTexts(language, file).get(key) ?? fileTexts(FALLBACK, file).get(key);
  return typeof text === 'string' ? complete(language, text, shownValues(error)) : errorMessage(error);
}
