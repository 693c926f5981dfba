import { z } from 'zod';
import type { CustomerKind } from '../customers.ts';
import type { ImportKind } from '../imports.ts';
import { LANGUAGE_CODES } from '../languages.ts';

export const importTemplateQuery = z.object({
  lang: z.enum(LANGUAGE_CODES).default('en'),
  layout: z.string().default('articles'),
});

export const importUploadRequest = z.object({ sheet: z.string().optional() });

/** From a field's key to the index of its column. */
export type ImportMapping = Record<string, number>;
export const importMappingRequest = z.object({ mapping: z.record(z.string(), z.int()) });

export const importCommitRequest = z.object({ skipErrors: z.boolean().default(false) });

export interface ImportField {
  key: string;
  required: boolean;
}

export interface ImportColumn {
  index: number;
  header: string;
  /** The column holds the pairs of this size. */
  size?: string | null;
}

export type ImportSheetLayout = 'ARTICLE_ROWS' | 'VARIANT_ROWS' | 'WIDE_STOCK' | 'CUSTOMERS' | 'SUPPLIERS' | 'OTHER';
export type ImportJobStatus = 'PREVIEW' | 'COMMITTED' | 'UNDONE';

export interface ImportRowError {
  /** As the spreadsheet numbers it. */
  row: number;
  /** Empty for the whole row. */
  field?: string | null;
  code: string;
  value?: string | number | null;
  /** What the text of the code names. */
  details?: { brand?: string; name?: string; articleNo?: string; size?: string };
}

export interface ImportSkippedRow {
  row: number;
  /** OTHER: a note under the table, or its headings once more. */
  code: 'TOTAL_ROW' | 'OTHER';
}

export type ImportTotalKey =
  | ('articles' | 'existingArticles' | 'variants' | 'pairs' | 'stockValue')
  | ('customers' | 'wholesale' | 'udhaar' | 'advance')
  | ('suppliers' | 'payable' | 'advancePaid');
export interface ImportTotals extends Partial<Record<ImportTotalKey, number>> {
  /** Counted for an article as a whole, and therefore not imported. */
  pairsOfNoSize?: number;
  /** New articles that come in as footwear since neither their category nor their HSN is known. */
  asFootwear?: number;
}

export interface ArticlePreviewRow {
  row: number;
  /** Empty when the article is still to be numbered. */
  articleNo: string;
  name: string;
  brand?: string | null;
  category?: string | null;
  colours?: string[] | string | null;
  /** None for all sizes of the category's chart. */
  sizes?: string[] | string | null;
  mrp: number;
  wsp: number;
  cost?: number | null;
  pairs?: number | null;
  /** The row adds stock to an article that the shop has. */
  existing: boolean;
}

interface PartyPreviewRow {
  row: number;
  name: string;
  phone?: string | null;
  city?: string | null;
  gstin?: string | null;
}

export interface CustomerPreviewRow extends PartyPreviewRow {
  /** Retail unless it is WHOLESALE. */
  kind?: CustomerKind | null;
  udhaar: number;
  advance: number;
}

export interface SupplierPreviewRow extends PartyPreviewRow {
  /** Below 0 the shop has paid in advance. */
  payable: number;
}

export type ImportPreview =
  | { kind: 'ARTICLES'; preview: ArticlePreviewRow[] }
  | { kind: 'CUSTOMERS'; preview: CustomerPreviewRow[] }
  | { kind: 'SUPPLIERS'; preview: SupplierPreviewRow[] };

export type ImportJob = ImportPreview & {
  jobId: string;
  layout: ImportSheetLayout;
  fileName: string;
  sheet: string;
  sheets?: string[] | null;
  headerRow: number;
  dataRows: number;
  columns: ImportColumn[];
  mapping: ImportMapping;
  /** The headings of the columns that nothing is read from. */
  unusedColumns?: string[];
  missingRequired: string[];
  /** Every needed field has its column, and every row has been checked. */
  ready: boolean;
  totalRows: number;
  validRows: number;
  errorRows: number;
  skippedRows: number;
  /** Of the rows without problems. */
  totals: ImportTotals;
  newBrands: string[];
  newCategories: string[];
  errors: ImportRowError[];
  errorsTruncated: boolean;
  skipped: ImportSkippedRow[];
};

export interface ImportJobEntry {
  id: string;
  kind: ImportKind;
  status: ImportJobStatus;
  fileName: string;
  createdAt: string;
  committedAt?: string | null;
  undoneAt?: string | null;
  createdByName?: string | null;
  summary?: { created?: number | null } | null;
  canUndo: boolean;
}

export interface ImportCommitResult {
  kind: ImportKind;
  created?: number | null;
  pairs?: number | null;
  totals?: ImportTotals | null;
  skippedErrorRows?: number | null;
}
