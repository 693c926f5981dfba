import type { ActivityParams } from '@mirvo/domain/api/journals.ts';
import { namespaceTexts } from '#platform/catalogue.ts';
import { t, tOr, useLanguage } from '#platform/messages.ts';
import { formatActivityParam } from './formatParam.ts';

type ActivityKind = 'audit' | 'customerLedger' | 'stockMove' | 'supplierLedger';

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

function templateValues(kind: ActivityKind, code: string, params: ActivityParams): Record<string, string> {
  const values: Record<string, string> = {};
  for (const [name, value] of Object.entries(params)) {
    const text = formatActivityParam(kind, code, name, value);
    values[name] = text;
    values[`${name}Part`] = value ? tOr(`text.part.${name}`, '', { v: text }) : '';
    if (name === 'qtyMilli') values.qty = text;
  }
  return { ...values, customerOrWalkIn: values.customer || t('text.walkIn') };
}

/**
 * An event as one sentence in the interface language. The server's own text stands in when there is no template or
 * nothing to fill it with, so that a newer server never leaves a blank line on an older client.
 */
export function composeActivityText(
  kind: ActivityKind,
  eventCode: string | null | undefined,
  params: ActivityParams | null | undefined,
  fallback?: string | null,
): string {
  const withoutBill = kind === 'customerLedger' && eventCode === 'CN_ISSUED' && !params?.invoiceNo;
  const code = withoutBill ? 'CN_ISSUED_NOBILL' : (eventCode ?? '');
  const key = `text.${kind}.${code}`;
  const english = namespaceTexts('en', 'text').get(key);
  if (typeof english !== 'string' || (!params && english.includes('{{'))) return fallback ?? '';
  return tidy(tOr(key, '', templateValues(kind, code, params ?? {})));
}

/** `composeActivityText` for a screen, which is then drawn again when the language changes. */
export function useActivityText(): typeof composeActivityText {
  useLanguage();
  return composeActivityText;
}
