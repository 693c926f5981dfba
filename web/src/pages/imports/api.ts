/*
 * Holds the requests and query definitions behind the imports pages. An upload answers with an
 * ImportJob, and fetching, matching anew, committing and undoing then address a job by its id.
 * Both queries here have keys that start with 'imports', so the first entry of IMPORTED_QUERIES
 * covers them by prefix.
 */
import type {
  ImportCommitResult,
  ImportField,
  ImportJob,
  ImportJobEntry,
  ImportMapping,
} from '@mirvo/domain/api/imports.ts';
import { importTemplateName, type ArticleImportLayout, type ImportKindKey } from '@mirvo/domain/imports.ts';
import { queryOptions } from '@tanstack/react-query';
import { downloadFile } from '#platform/files.ts';
import { apiGet, apiPost } from '#platform/http.ts';
import { mastersQuery } from '#platform/masters.ts';
import { path } from '#platform/path.ts';

/** A large sheet keeps the server busy for longer than any other request. */
const IMPORT_REQUEST_OPTIONS = { timeout: 600_000 };

/** What a commit or an undo may have changed. */
export const IMPORTED_QUERIES = [
  ['imports'],
  ['stock'],
  ['articles'],
  ['customers'],
  ['suppliers'],
  mastersQuery.queryKey,
];

/**
 * With an infinite staleTime the fields of a kind are not fetched again just because a select is
 * mounted anew. Invalidating the 'imports' prefix still marks them as stale.
 */
export const importFieldsQuery = (kind: ImportKindKey) =>
  queryOptions({
    queryKey: ['imports', 'fields', kind],
    queryFn: () => apiGet<{ fields: ImportField[] }>(path`/imports/fields/${kind}`),
    staleTime: Infinity,
  });

export const importJobsQuery = queryOptions({
  queryKey: ['imports', 'jobs'],
  queryFn: () => apiGet<ImportJobEntry[]>('/imports/jobs'),
});

export function downloadTemplate(kind: ImportKindKey, layout: ArticleImportLayout, lang: string): Promise<void> {
  // The layout counts for articles alone, so a customers template goes out with layout null
  // whatever the form holds.
  const params = { lang, layout: kind === 'articles' ? layout : null };
  return downloadFile(path`/imports/templates/${kind}`, importTemplateName(kind, layout, lang), params);
}

export interface ImportUpload {
  kind: ImportKindKey;
  file: File;
  /** The server's choice unless given. */
  sheet?: string;
}

/**
 * The file travels as multipart form data, with its name given explicitly. A missing or empty
 * sheet is left out of the form, which leaves the choice to the server.
 */
export function uploadImport({ kind, file, sheet }: ImportUpload): Promise<ImportJob> {
  const form = new FormData();
  form.append('file', file, file.name);
  if (sheet) form.append('sheet', sheet);
  return apiPost(path`/imports/${kind}/preview`, form, IMPORT_REQUEST_OPTIONS);
}

export const fetchImportJob = (id: string) => apiGet<ImportJob>(path`/imports/jobs/${id}`);

/**
 * Sends the mapping without the file, as the id stands for what was uploaded. The answer is a full
 * job that can replace the one on screen.
 */
export const rematchImport = (id: string, mapping: ImportMapping) =>
  apiPost<ImportJob>(path`/imports/jobs/${id}/preview`, { mapping }, IMPORT_REQUEST_OPTIONS);

export const commitImport = (id: string, skipErrors: boolean) =>
  apiPost<ImportCommitResult>(path`/imports/jobs/${id}/commit`, { skipErrors }, IMPORT_REQUEST_OPTIONS);

export const undoImport = (id: string) => apiPost(path`/imports/jobs/${id}/undo`, {}, IMPORT_REQUEST_OPTIONS);
