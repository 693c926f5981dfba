import type { ActivityParams } from '../api/journals.ts';
import { LANGUAGES } from '../languages.ts';
import { formatPercent, formatRupees, groupIndian } from '../money.ts';
import {
  ACTIVITY_DATE_PARAMS,
  ACTIVITY_ENTITY_TABS,
  ACTIVITY_ENUM_OVERRIDES,
  ACTIVITY_ENUM_SOURCES,
  ACTIVITY_MONEY_PARAMS,
  ACTIVITY_SIGNED_PARAMS,
  ACTIVITY_VERBATIM_PARAMS,
} from './paramClasses.ts';

/** The catalogue that a sentence takes its words from. */
export interface ActivityWords {
  /** The English text of a key, with its placeholders; nothing for one that the catalogue lacks. */
  template: (key: string) => string | undefined;
  text: (key: string, values?: Record<string, string>) => string | undefined;
  date: (date: string) => string;
}

function sentenceCase(words: string): string {
  return words.charAt(0).toUpperCase() + words.slice(1).toLowerCase();
}

/** The name of a record's field; one that the catalogue lacks is spelt out. */
function fieldLabel(words: ActivityWords, field: string): string {
  const spelt = field.replace(/([a-z])([A-Z])/g, '$1 $2').replace(/[._]/g, ' ');
  return words.text(`audit.fields.${field}`) ?? sentenceCase(spelt);
}

function translateCode(words: ActivityWords, code: string, prefixes: readonly string[] | undefined): string {
  if (!prefixes) return code;
  for (const prefix of prefixes) {
    const text = words.text(`${prefix}.${code}`);
    if (text !== undefined) return text;
  }
  return /^[A-Z][A-Z0-9_]*$/.test(code) ? sentenceCase(code.replaceAll('_', ' ')) : code;
}

function formatNumber(name: string, value: number): string {
  if (ACTIVITY_MONEY_PARAMS.has(name)) return formatRupees(value);
  if (ACTIVITY_SIGNED_PARAMS.has(name)) return (value > 0 ? '+' : '') + groupIndian(value, 0);
  if (name === 'shrinkBp') return formatPercent(value);
  if (name === 'qtyMilli') return groupIndian(value / 1000, 3).replace(/\.?0{1,3}$/, '');
  if (name === 'value') return String(value);
  return groupIndian(value, Number.isInteger(value) ? 0 : 2);
}

function formatText(
  words: ActivityWords,
  name: string,
  value: string,
  prefixes: readonly string[] | undefined,
): string {
  if (ACTIVITY_DATE_PARAMS.has(name) && /^\d{4}-\d{2}-\d{2}/.test(value)) return words.date(value);
  if (name === 'summary') return value.replace(/^[A-Z][A-Z_]+:\s*/, '');
  if (name === 'language') return LANGUAGES.find(({ code }) => code === value)?.label ?? value;
  if (name === 'entity') {
    const tab = ACTIVITY_ENTITY_TABS.get(value);
    return (tab && words.text(`masters.tabs.${tab}`)) ?? fieldLabel(words, value);
  }
  return ACTIVITY_VERBATIM_PARAMS.has(name) ? value : translateCode(words, value, prefixes);
}

/** A parameter as text, by what its name says it is. A flag has no text of its own: it only switches a phrase on. */
export function formatActivityParam(
  words: ActivityWords,
  kind: string,
  code: string,
  name: string,
  value: ActivityParams[string],
): string {
  if (value == null || typeof value === 'boolean') return '';
  if (typeof value === 'number') return formatNumber(name, value);
  const prefixes = ACTIVITY_ENUM_OVERRIDES[`${kind}.${code}`]?.[name] ?? ACTIVITY_ENUM_SOURCES[name];
  if (typeof value === 'string') return formatText(words, name, value, prefixes);
  // A newer server may add parameters of another shape, which no sentence of this version names.
  if (!Array.isArray(value)) return '';
  return value
    .map((item) => (name === 'keys' ? fieldLabel(words, item) : translateCode(words, item, prefixes)))
    .join(', ');
}
