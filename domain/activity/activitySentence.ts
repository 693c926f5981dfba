import type { ActivityParams } from '../api/journals.ts';
import { formatActivityParam, type ActivityWords } from './formatParam.ts';

export type ActivityKind = 'audit' | 'customerLedger' | 'stockMove' | 'supplierLedger';

/** Clears away the brackets and separators that missing parameters have left empty. */
function tidy(sentence: string): string {
  return sentence
    .replace(/\(\s*\)/g, '')
    .replace(/\(\s+/g, '(')
    .replace(/\s+([),:])/g, '$1')
    .replace(/[,:](?=[,:])/g, '')
    .replace(/\s{2,}/g, ' ')
    .replace(/^[·,:→\s]+|[·,:→@\s]+$/g, '');
}

function templateValues(words: ActivityWords, kind: ActivityKind, code: string, params: ActivityParams) {
  const values: Record<string, string> = {};
  for (const [name, value] of Object.entries(params)) {
    const text = formatActivityParam(words, kind, code, name, value);
    values[name] = text;
    values[`${name}Part`] = (value && words.text(`text.part.${name}`, { v: text })) || '';
    if (name === 'qtyMilli') values.qty = text;
  }
  return { ...values, customerOrWalkIn: values.customer || words.text('text.walkIn') || '' };
}

/**
 * An event as one sentence. The server's own text stands in when there is no template or nothing to fill it with, so
 * that a newer server never leaves a blank line on an older client.
 */
export function activitySentence(
  words: ActivityWords,
  kind: ActivityKind,
  eventCode: string | null | undefined,
  params: ActivityParams | null | undefined,
  fallback?: string | null,
): string {
  const withoutBill = kind === 'customerLedger' && eventCode === 'CN_ISSUED' && !params?.invoiceNo;
  const code = withoutBill ? 'CN_ISSUED_NOBILL' : (eventCode ?? '');
  const key = `text.${kind}.${code}`;
  const template = words.template(key);
  if (template === undefined) return fallback ?? '';
  const values: Record<string, string> = templateValues(words, kind, code, params ?? {});
  const placeholders = Array.from(template.matchAll(/\{\{(\w+)\}\}/g), ([, name = '']) => name);
  // "Walk-in" stands in for a missing customer, and says nothing by itself.
  const isFilled = placeholders.some((name) => name !== 'customerOrWalkIn' && values[name]);
  if (placeholders.length > 0 && !isFilled) return fallback ?? '';
  return tidy(words.text(key, values) ?? '');
}
