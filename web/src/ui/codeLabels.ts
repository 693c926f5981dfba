import { codeInWords } from '#platform/codeInWords.ts';
import { t, tOr, type MessageKey } from '#platform/messages.ts';

// Labels of codes that come from the server, which may know more of them than the catalogue does.

/** The text of `<prefix>.<code>`, else the code in words. */
export function translateCodeOrWords(prefix: string, code: string | null | undefined): string {
  return code ? tOr(`${prefix}.${code}`, codeInWords(code)) : '';
}

/** The text of `<prefix>.<code>`, else "Other". */
export function translateCodeOrUnknown(
  prefix: string,
  code: string | null | undefined,
  fallback: MessageKey = 'money.unknown',
): string {
  return code ? tOr(`${prefix}.${code}`, t(fallback)) : '—';
}
