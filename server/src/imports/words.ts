import { existsSync, readFileSync } from 'node:fs';
import { LANGUAGE_CODES, type LanguageCode } from '@mirvo/domain/languages.ts';
import { toLatinDigits } from '@mirvo/domain/text.ts';

export interface Texts {
  approvals: typeof import('../../../locales/en/approvals.json');
  common: typeof import('../../../locales/en/common.json');
  footwear: typeof import('../../../locales/en/footwear.json');
  imports: typeof import('../../../locales/en/imports.json');
}

function readNamespace(language: LanguageCode, namespace: keyof Texts): string {
  const file = new URL(`../../../locales/${language}/${namespace}.json`, import.meta.url);
  return language === 'en' || existsSync(file) ? readFileSync(file, 'utf8') : readNamespace('en', namespace);
}

/** Templates are written in the screens' own words, and sheets are understood in any of their languages. */
export const textsIn = (language: LanguageCode): Texts => ({
  approvals: JSON.parse(readNamespace(language, 'approvals')),
  common: JSON.parse(readNamespace(language, 'common')),
  footwear: JSON.parse(readNamespace(language, 'footwear')),
  imports: JSON.parse(readNamespace(language, 'imports')),
});

export const ALL_TEXTS = LANGUAGE_CODES.map(textsIn);

/** Without its case, its script's digits, and the dot below Hindi and Bengali letters, which many leave out. */
export const plain = (text: string): string =>
  toLatinDigits(text)
    .normalize('NFD')
    .replace(/[\u093c\u09bc]/g, '')
    .normalize()
    .toLowerCase();

/** A heading or a name without its case, spaces and punctuation: "Art. No *" is "artno". */
export const bare = (text: string): string => plain(text).replace(/[^\p{L}\p{M}\p{N}]/gu, '');

/**
 * Reads a word as the code that it names: by the code itself, its label in any language, or one of `others`. Two words
 * are the same if `keyOf` says so.
 */
export function wordReader<Code extends string>(
  codes: readonly Code[],
  labelsOf: (texts: Texts) => Partial<Record<string, string>>,
  others: Partial<Record<Code, string>> = {},
  keyOf = bare,
): (word: string) => Code | undefined {
  const known = new Map<string, Code>();
  for (const code of codes) {
    const words = [
      code,
      ...ALL_TEXTS.map((texts) => labelsOf(texts)[code] ?? code),
      ...(others[code]?.split(',') ?? []),
    ];
    for (const word of words) if (!known.has(keyOf(word))) known.set(keyOf(word), code);
  }
  return (word) => known.get(keyOf(word));
}
