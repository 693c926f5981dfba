/*
 * Looks up the English words for reports and stock moves in the locale files. Codes and keys that
 * come in as plain strings fall back to themselves when no text is found, so a new one still shows
 * something readable. Sentences take another path: a dotted key leads through the catalogue to a
 * template, whose blanks are then filled.
 */
import type { ActivityWords } from '@mirvo/domain/activity/formatParam.ts';
import { formatDate } from '@mirvo/domain/dates.ts';
import claims from '../../../locales/en/claims.json' with { type: 'json' };
import exchange from '../../../locales/en/exchange.json' with { type: 'json' };
import texts from '../../../locales/en/reports.json' with { type: 'json' };
import stock from '../../../locales/en/stock.json' with { type: 'json' };
import text from '../../../locales/en/text.json' with { type: 'json' };

// Spreadsheets go to the accountant in English, under the headings that the English screen shows.

export type ReportCode = keyof typeof texts.name;
export type ColumnKey = keyof typeof texts.col;

export interface TablePlace {
  /** A report's code, followed by "_" and its key for a section. */
  at: string;
  groupBy?: string;
}

type Words = Partial<Record<string, string>>;

const headings: Words = texts.col;
const groupings: Words = texts.groupBy;
const sections: Words = texts.section;
const ownHeadings: Partial<Record<string, Words>> = texts.colIn;
const codes: Partial<Record<string, Words>> = texts.enum;

export const reportTitle = (code: ReportCode): string => texts.name[code];
export const codeLabel = (kind: string, code: string): string => codes[kind]?.[code] ?? code;
/**
 * For gst-hsn a key x is looked up as hsn_x, but a miss still returns the bare x.
 */
export const sectionTitle = (code: string, key: string): string =>
  sections[code === 'gst-hsn' ? `hsn_${key}` : key] ?? key;

/**
 * The first match wins: a heading kept for this very place, then for "name" the label of the
 * grouping, then the shared heading, then the key without its "s:".
 */
export function columnLabel(key: string, { at, groupBy = '' }: TablePlace): string {
  return (
    ownHeadings[at]?.[key] ??
    (key === 'name' ? groupings[groupBy] : undefined) ??
    headings[key] ??
    key.replace(/^s:/, '')
  );
}

const CATALOGUE = { claims, exchange, reports: texts, stock, text };

function template(key: string): string | undefined {
  // Object() turns a missing step into an empty object, so a wrong key ends as undefined instead
  // of throwing.
  const found = key.split('.').reduce<unknown>((entry, name) => Object(entry)[name], CATALOGUE);
  return typeof found === 'string' ? found : undefined;
}

/** For the sentences that a stock move carries as a code. */
export const englishWords: ActivityWords = {
  template,
  // A blank without a value becomes empty text, while a missing template gives undefined.
  text: (key, values = {}) => template(key)?.replace(/\{\{(\w+)\}\}/g, (_blank, name: string) => values[name] ?? ''),
  date: formatDate,
};
