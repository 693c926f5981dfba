/*
 * Takes an uploaded sheet from preview to committed import for articles, customers and suppliers.
 * Starting an import stores a job and its sheet under one shared id; starting, continuing and
 * rematching then answer with a view worked out afresh from both. That view and the commit go
 * through the same check, which completes the column mapping, sorts the lines, wraps them as rows
 * and lets the kind's planner work on them. Committing saves the plan, marks the job COMMITTED and
 * drops the sheet, so a job can be continued, rematched or committed only while its status is
 * PREVIEW.
 */
import type { ImportCommitResult, ImportJob, ImportJobEntry, ImportMapping } from '@mirvo/domain/api/imports.ts';
import {
  IMPORT_KIND_MODULES,
  IMPORT_PREVIEW_LIFE_MS,
  importKindKey,
  type ImportKind,
  type ImportKindKey,
} from '@mirvo/domain/imports.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { planArticles } from './articles/planArticles.ts';
import { completeMapping, missingFields } from './matchColumns.ts';
import { planCustomers, planSuppliers } from './parties.ts';
import type { Planner } from './plan.ts';
import {
  importAdditions,
  importJobs,
  importSheets,
  importSource,
  type StoredImportJob,
  type UploadedSheet,
} from './records.ts';
import { sortLines, withNamesAbove } from './sheetLines.ts';
import { SheetRow } from './sheetRow.ts';
import { holdsSides, withSides } from './sides.ts';

/**
 * Ties each key to the code stored on a job and to its planner. As a Record over ImportKindKey, it
 * won't compile if a kind is left out.
 */
const KINDS: Record<ImportKindKey, { code: ImportKind; plan: Planner }> = {
  articles: { code: 'ARTICLES', plan: planArticles },
  customers: { code: 'CUSTOMERS', plan: planCustomers },
  suppliers: { code: 'SUPPLIERS', plan: planSuppliers },
};

const LISTED_JOBS = 50;
/**
 * These two limits shorten only the lists sent back, not the counts: 250 errors give 200 entries
 * with errorsTruncated set, while errorRows still counts every faulty row.
 */
const TOLD_ERRORS = 200;
const TOLD_SKIPS = 50;

export function requireKindRight(shop: ShopContext, kind: ImportKindKey): void {
  requireRight(shop, [IMPORT_KIND_MODULES[kind], 'create']);
}

/**
 * The right depends on the kind, which is known only from the stored job, so the job is loaded
 * first and checked before it is handed on.
 */
export function jobOf(shop: ShopContext, id: string): StoredImportJob {
  const job = importJobs.get(shop, id);
  requireKindRight(shop, importKindKey(job.kind));
  return job;
}

function unfinished(shop: ShopContext, id: string): [StoredImportJob, UploadedSheet] {
  const job = jobOf(shop, id);
  // Must come before the sheet is fetched, because a commit removes the sheet and keeps the job.
  if (job.status !== 'PREVIEW') throw refusal('IMPORT_ALREADY_COMMITTED');
  return [job, importSheets.get(shop, id)];
}

/** Nothing of a check is stored: the shop's records may have changed by the next one. */
function check(shop: ShopContext, job: StoredImportJob, stored: UploadedSheet) {
  const kind = importKindKey(job.kind);
  const sheet = { ...stored, mapping: completeMapping(shop, kind, stored) };
  const missingRequired = missingFields(shop, kind, sheet);
  const ready = missingRequired.length === 0;
  const { columns, mapping } = sheet;
  // With a required column missing there are no lines to read, so the planner runs on an empty
  // list and the view reports missingRequired instead of row errors.
  const lines = ready ? withSides(sheet.rows, mapping) : [];
  const { data, skipped, doubtful } = sortLines(lines, columns, mapping);
  const rows = withNamesAbove(data, mapping).map((row) => {
    const entry = new SheetRow(row, mapping);
    // A line that may be a sum is kept as a faulty row rather than dropped, so the user gets to
    // decide about it.
    if (doubtful.has(row.row)) entry.fail('name', 'LOOKS_LIKE_TOTAL');
    return entry;
  });
  const plan = KINDS[kind].plan(shop, rows, sheet);
  // Filtered after planning, so that errors a planner puts on these same row objects count as
  // well.
  const faulty = rows.filter((row) => !row.isSound);
  return { sheet, missingRequired, ready, plan, skipped, faulty, validRows: rows.length - faulty.length };
}

function jobView(shop: ShopContext, job: StoredImportJob, stored: UploadedSheet): ImportJob {
  const { sheet, missingRequired, ready, plan, skipped, faulty, validRows } = check(shop, job, stored);
  const { rows, columns, mapping, headerRow, sheets } = sheet;
  const errors = faulty.flatMap((row) => row.errors);
  const mapped = new Set(Object.values(mapping));
  // Columns without a header, and those that hold sides, are not reported as unused.
  const unused = columns.filter(({ index, header }) => header && !mapped.has(index) && !holdsSides(rows, index));
  return {
    ...plan.firstRows,
    jobId: job.id,
    layout: ready ? plan.layout : 'OTHER',
    fileName: job.fileName,
    sheet: sheet.sheet,
    sheets,
    headerRow,
    dataRows: rows.length,
    columns,
    mapping,
    unusedColumns: unused.map(({ header }) => header),
    missingRequired,
    ready,
    totalRows: rows.length,
    validRows,
    errorRows: faulty.length,
    skippedRows: skipped.length,
    totals: plan.totals,
    newBrands: plan.newBrands ?? [],
    newCategories: plan.newCategories ?? [],
    errors: errors.slice(0, TOLD_ERRORS),
    errorsTruncated: errors.length > TOLD_ERRORS,
    skipped: skipped.slice(0, TOLD_SKIPS),
  };
}

function forgetLapsedJobs(shop: ShopContext): void {
  const before = new Date(Date.parse(shop.now) - IMPORT_PREVIEW_LIFE_MS).toISOString();
  for (const { id } of importJobs.list(shop, { where: { status: 'PREVIEW', createdAt: { below: before } } })) {
    importJobs.remove(shop, id);
    // The sheet has the job's id, so both go together; committed jobs don't match the status and
    // stay.
    importSheets.remove(shop, id);
  }
}

export function startImport(shop: ShopContext, kind: ImportKindKey, fileName: string, sheet: UploadedSheet): ImportJob {
  forgetLapsedJobs(shop);
  // A long file name loses its start, not its extension: of 230 characters the last 200 are kept.
  const job = importJobs.add(shop, {
    kind: KINDS[kind].code,
    status: 'PREVIEW',
    fileName: fileName.slice(-200),
    createdAt: shop.now,
    committedAt: null,
    undoneAt: null,
    createdByName: shop.staff.name,
    summary: {},
  });
  return jobView(shop, job, importSheets.put(shop, { ...sheet, id: job.id }));
}

export const continueImport = (shop: ShopContext, id: string): ImportJob => jobView(shop, ...unfinished(shop, id));

export function rematchImport(shop: ShopContext, id: string, chosen: ImportMapping): ImportJob {
  const [job, sheet] = unfinished(shop, id);
  // The chosen mapping replaces the stored one before it is completed, and the result is stored,
  // so a later continue or commit goes by it.
  const mapping = completeMapping(shop, importKindKey(job.kind), { ...sheet, mapping: chosen });
  return jobView(shop, job, importSheets.put(shop, { ...sheet, mapping, id }));
}

export function commitImport(shop: ShopContext, id: string, skipErrors: boolean): ImportCommitResult {
  const [job, sheet] = unfinished(shop, id);
  const { ready, plan, faulty, validRows } = check(shop, job, sheet);
  if (!ready) throw refusal('IMPORT_REQUIRED_COLUMN_MISSING');
  // Refused even with skipErrors. Of 10 rows with 2 faulty, skipErrors lets the commit go on and
  // reports 2 skipped; with all 10 faulty nothing is saved.
  if (validRows === 0) throw refusal('IMPORT_NOTHING_TO_IMPORT');
  if (faulty.length > 0 && !skipErrors) throw refusal('IMPORT_HAS_ERRORS');

  // Additions are kept under the job's id, and the number of their ids becomes the created count.
  const created = importAdditions.put(shop, { ...plan.save(importSource(job)), id }).ids.length;
  importJobs.update(shop, id, { status: 'COMMITTED', committedAt: shop.now, summary: { created } });
  importSheets.remove(shop, id);
  const { kind, fileName } = job;
  const { totals } = plan;
  audit(shop, `IMPORT_${kind}`, { fileName, ...totals, errorRows: faulty.length }, { entityId: id });
  return { kind, created, pairs: totals.pairs ?? 0, totals, skippedErrorRows: faulty.length };
}

/**
 * Compares with the first committed job of the same kind; if there is none, the answer is false.
 */
export function isLatestOfKind(shop: ShopContext, { id, kind }: StoredImportJob): boolean {
  const where = { kind, status: 'COMMITTED' } as const;
  return importJobs.first(shop, { where, orderBy: '-committedAt', newestFirst: true })?.id === id;
}

/** Whether what an import added is in use takes long to find out, so only the undo itself asks. */
export function listImports(shop: ShopContext): ImportJobEntry[] {
  return importJobs
    .list(shop, { newestFirst: true, limit: LISTED_JOBS })
    .map((job) => ({ ...job, canUndo: isLatestOfKind(shop, job) }));
}
