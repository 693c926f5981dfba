/*
 * Carries a stock count from its start to its end: an audit is opened for a scope, scans or typed
 * grids add counted pairs, unknown barcodes are resolved to a variant, and a review precedes the
 * finish. Scans travel in batches, and the answer gives results together with the count of all
 * devices. The audit's own record holds the summary figures, while progress and review break them
 * down by article, rack and size.
 */
import { z } from 'zod';
import { AUDIT_SCAN_OUTCOMES, AUDIT_SCOPES, MISSING_TREATMENTS } from '../stockops.ts';
import { id, optionalText, queryCount, requiredText } from './fields.ts';
import type { Sent } from './sent.ts';
import type { ArticleTitle } from './stock.ts';

const ids = z.array(id).max(1000);
/**
 * Nothing here ties `kind` to its list: a scope may arrive without the racks or ids that its kind
 * suggests, so code that reads one has to handle their absence.
 */
const auditScope = z.object({
  kind: z.enum(AUDIT_SCOPES),
  racks: z.array(requiredText(100)).max(200).optional(),
  brandIds: ids.optional(),
  categoryIds: ids.optional(),
  articleIds: ids.optional(),
});
export type AuditScope = z.infer<typeof auditScope>;

export const startAuditRequest = z.object({
  id,
  locationId: id.optional(),
  scope: auditScope,
  note: optionalText(300),
});
export type StartAuditRequest = z.input<typeof startAuditRequest>;

export const stockAuditListQuery = z.object({ limit: queryCount(50, 200) });

interface AuditFields {
  id: string;
  number: string;
  locationId: string;
  locationName: string;
  scope: AuditScope;
  note?: string | null;
  date: string;
  status: 'OPEN' | 'FINISHED' | 'CANCELLED';
  countedPairs: number;
  expectedPairs: number;
  shortPairs: number;
  excessPairs: number;
  shortValue?: number | null;
  shrinkBp: number;
  staffName: string;
  startedAt: string;
  finishedAt?: string | null;
  finishedByName?: string | null;
  counters: { staffName: string; pairs: number }[];
  cancelReason?: string | null;
}

export type StockAudit = Sent<AuditFields, 'note' | 'shortValue' | 'finishedAt' | 'finishedByName' | 'cancelReason'>;

export interface StockAuditList {
  rows: StockAudit[];
  byStaff: { staffId: string; staffName: string; audits: number; pairs: number; shrinkBp: number }[];
}

export interface ArticleProgress extends ArticleTitle {
  rack?: string | null;
  counted: number;
  expected: number;
  done: boolean;
  inScope: boolean;
}

export interface AuditProgress {
  countedPairs: number;
  expectedPairs: number;
  articles: number;
  articlesDone: number;
  sizes: number;
  sizesCounted: number;
  /**
   * The rack may be null, so it needs a fallback before it serves as a key or heading.
   */
  byRack: { rack?: string | null; counted: number; expected: number }[];
  byArticle: ArticleProgress[];
}

export interface UnknownAuditScan {
  id: string;
  barcode: string;
  at: string;
  staffName: string;
}

export interface StockAuditDetail {
  audit: StockAudit;
  progress: AuditProgress;
  unknown: UnknownAuditScan[];
}

/**
 * Trimming comes before the cut, so spaces in front do not use up the 64 characters, and upper
 * case comes before it too, as it can lengthen a text. " ab12 " becomes "AB12". Barcode and
 * variant are both optional, so a scan with neither passes this check. The time must be in UTC
 * with a closing Z.
 */
const scan = z.object({
  id,
  // A camera may read any code, and one that is refused would hold up every scan queued behind it.
  barcode: z
    .string()
    .transform((code) => code.trim().toUpperCase().slice(0, 64))
    .optional(),
  variantId: id.optional(),
  outcome: z.enum(AUDIT_SCAN_OUTCOMES).default('OK'),
  boxFine: z.boolean().default(false),
  at: z.iso.datetime(),
});
/**
 * Outcome and `boxFine` are always set here, their defaults having been filled in.
 */
export type SentScan = z.output<typeof scan>;

/**
 * One invalid scan fails the whole batch. A queue of 450 has to go as 200, 200 and 50.
 */
export const auditScansRequest = z.object({ scans: z.array(scan).max(200) });

export interface AuditScanResult {
  id: string;
  status: 'COUNTED' | 'UNKNOWN';
  articleId?: string | null;
  colour?: string | null;
  size?: string | null;
  /** Pairs of this size found so far, and in the books. */
  counted?: number | null;
  expected?: number | null;
  inScope?: boolean | null;
}

/** The pairs counted so far, by all devices. */
export interface AuditCounted {
  countedPairs: number;
}

export interface AuditScansAnswer extends AuditCounted {
  results: AuditScanResult[];
}

/**
 * A quantity of 0 is valid and says that a size was counted and none found, unlike a size left
 * out. At least one cell is required, and a variant named twice is not refused here.
 */
export const auditGridRequest = z.object({
  cells: z
    .array(z.object({ variantId: id, qty: z.int().min(0).max(99_999) }))
    .min(1)
    .max(3600),
});
export type AuditGridRequest = z.infer<typeof auditGridRequest>;

/**
 * `saveBarcode` has no default, so the sender must decide whether the code is kept.
 */
export const resolveScanRequest = z.object({ variantId: id, saveBarcode: z.boolean() });
export type ResolveScanRequest = z.infer<typeof resolveScanRequest>;

export const finishAuditRequest = z.object({ missing: z.enum(MISSING_TREATMENTS) });

/**
 * Falls back to SHORT when no treatment is given, but finishing has no such default. To finish
 * with what was reviewed, pass the same treatment explicitly.
 */
export const auditReviewQuery = z.object({
  missing: z.enum(MISSING_TREATMENTS).default('SHORT'),
  articleId: id.optional(),
});

export interface AuditReviewCell {
  size: string;
  expectedNow: number;
  /**
   * Null or absent differs from 0, which is a count that found nothing; do not merge them when
   * summing.
   */
  counted?: number | null;
  /** The good pairs among those counted, those on display included. */
  ok: number;
  diff?: number | null;
  damaged: number;
  seconds: number;
  value?: number | null;
}

export interface AuditReviewRow extends ArticleTitle {
  colour: string;
  rack?: string | null;
  short: number;
  excess: number;
  value?: number | null;
  sizes: string[];
  /**
   * Each cell carries its own size, so match it to `sizes` by that, as the type promises no common
   * order.
   */
  cells: AuditReviewCell[];
}

export interface AuditReview {
  totals: {
    countedPairs: number;
    expectedNowPairs: number;
    shortPairs: number;
    shortValue?: number | null;
    excessPairs: number;
    excessValue?: number | null;
    shrinkBp: number;
    damagedPairs: number;
    secondsPairs: number;
    displayPairs: number;
    soldDuring: number;
    uncountedSizes: number;
    adjustPairs: number;
  };
  rows: AuditReviewRow[];
}
