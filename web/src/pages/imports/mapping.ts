/*
 * Labels the fields of an import and rebuilds the field-to-column mapping when one field is given
 * another column.
 */
import type { ImportField, ImportMapping } from '@mirvo/domain/api/imports.ts';
import { NOT_IN_FILE, SIZE_FIELD_PREFIX } from '@mirvo/domain/imports.ts';
import { t } from '#platform/messages.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';

export function importFieldLabel(key: string | null | undefined): string {
  if (!key) return t('imports.wholeRow');
  // The size is whatever follows the prefix, so `size:8` reads "Size 8".
  if (key.startsWith(SIZE_FIELD_PREFIX)) return t('imports.sizeCol', { size: key.slice(SIZE_FIELD_PREFIX.length) });
  return translateCodeOrUnknown('imports.fields', key, 'imports.fields.other');
}

/** A column feeds one field at most, so the field that had it loses it. */
export function withColumn(
  fields: readonly ImportField[],
  mapping: ImportMapping,
  key: string,
  column: number,
): ImportMapping {
  // Later entries win: blanks for the known fields, then the old mapping without the taken column,
  // then the new choice. It must come last, or picking a field's present column again would clear
  // it.
  return Object.fromEntries([
    ...fields.map((field) => [field.key, NOT_IN_FILE] as const),
    ...Object.entries(mapping).map(([other, index]) => [other, index === column ? NOT_IN_FILE : index] as const),
    [key, column],
  ]);
}
