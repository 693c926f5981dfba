import type { ReportColumn } from '@mirvo/domain/api/reports.ts';
import { codeInWords } from '#platform/codeInWords.ts';
import { hasMessage, t, tOr } from '#platform/messages.ts';

// The server may know more reports, columns and codes than the catalogue does, so every label has a fallback.

export function reportEnumLabel(kind: string, value: string | null | undefined): string {
  return value ? tOr(`reports.enum.${kind}.${value}`, codeInWords(value)) : '—';
}

export const reportModeLabel = (mode: string) => reportEnumLabel('mode', mode);
export const reportCategoryLabel = (category: string) => reportEnumLabel('category', category);

export const reportSizeLabel = (size: string) => (size === 'FREE' ? t('reports.freeSize') : size);

export const reportName = (code: string, title?: string) => tOr(`reports.name.${code}`, title || codeInWords(code));

export function reportSectionTitle(code: string, key: string, title: string): string {
  return tOr(`reports.section.${code === 'gst-hsn' ? 'hsn_' : ''}${key}`, title);
}

/** Where a table stands: `at` is a report's code, followed by "_" and its key for a section. */
export interface TableContext {
  at?: string;
  groupBy?: string | null;
}

export function reportColumnLabel(
  { key, label }: Pick<ReportColumn, 'key' | 'label'>,
  { at, groupBy }: TableContext = {},
): string {
  if (key.startsWith('s:')) return reportSizeLabel(key.slice(2));
  const known = [
    at ? `reports.colIn.${at}.${key}` : '',
    groupBy && key === 'name' ? `reports.groupBy.${groupBy}` : '',
    `reports.col.${key}`,
  ]
    .filter(Boolean)
    .find(hasMessage);
  return known ? t(known) : label;
}
