import type { ImportColumn, ImportJobEntry, ImportMapping } from '@mirvo/domain/api/imports.ts';
import { collection } from '#core/collection.ts';
import type { JournalSource } from '#core/journal.ts';
import type { FileRow } from './files/readWorkbook.ts';

export type StoredImportJob = Omit<ImportJobEntry, 'canUndo'>;

export const importJobs = collection<StoredImportJob>('importJobs', { what: 'import' });

export interface UploadedSheet {
  sheet: string;
  sheets: string[];
  headerRow: number;
  columns: ImportColumn[];
  mapping: ImportMapping;
  /** Those under the headings. */
  rows: FileRow[];
}

/** Under its job's id, until the job is committed or has lapsed. */
export const importSheets = collection<UploadedSheet & { id: string }>('importSheets', { what: 'import' });

export interface Additions {
  /** Of the articles, customers or suppliers. */
  ids: string[];
  /** Of the brands and categories that came with the articles. */
  masterIds: string[];
}

/** Under its job's id: what an undo has to remove. */
export const importAdditions = collection<Additions & { id: string }>('importAdditions', { what: 'import' });

export const IMPORT_REF = 'import';

export const importSource = ({ id }: StoredImportJob): JournalSource => ({ refType: IMPORT_REF, refId: id });
