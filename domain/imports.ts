/** A kind is written in lower case in addresses and message keys, and in capitals in answers. */
export const IMPORT_KINDS = ['articles', 'customers', 'suppliers'] as const;
export type ImportKindKey = (typeof IMPORT_KINDS)[number];
export type ImportKind = Uppercase<ImportKindKey>;

export function importKindKey(kind: string): ImportKindKey {
  return IMPORT_KINDS.find((key) => key.toUpperCase() === kind) ?? 'suppliers';
}

/** Whoever imports records must be allowed to add them by hand. */
export const IMPORT_KIND_MODULES = { articles: 'stock', customers: 'customers', suppliers: 'purchases' } as const;

export const ARTICLE_IMPORT_LAYOUTS = ['articles', 'variants', 'wide'] as const;
export type ArticleImportLayout = (typeof ARTICLE_IMPORT_LAYOUTS)[number];

export const IMPORT_MAX_FILE_BYTES = 15 * 1024 * 1024;

/** How long an unfinished import can be taken up again. */
export const IMPORT_PREVIEW_LIFE_MS = 48 * 3_600_000;

/** The column of a field that the file does not have. */
export const NOT_IN_FILE = -1;

/** Begins the field key of a column that holds the pairs of one size. */
export const SIZE_FIELD_PREFIX = 'size:';

export function importTemplateName(kind: ImportKindKey, layout: ArticleImportLayout, language: string): string {
  const style = kind === 'articles' && layout !== 'articles' ? `-${layout}` : '';
  return `mirvo-${kind}${style}-template-${language}.xlsx`;
}

/** A spreadsheet's name for a column: A for the first, then on to Z, AA and beyond. */
export function columnLetters(index: number): string {
  const before = index < 26 ? '' : columnLetters(Math.floor(index / 26) - 1);
  return before + String.fromCharCode(65 + (index % 26));
}
