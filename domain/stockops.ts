/*
 * Fixes the values that audits, transfers and price changes may use, and adds up pairs over sizes.
 * Where a type is exported, it is drawn from its list, so a value added to the list widens the
 * type as well.
 */
import { sumOf } from './gst.ts';

export const AUDIT_SCOPES = ['ALL', 'RACK', 'BRAND', 'CATEGORY', 'ARTICLES'] as const;
export type AuditScopeKind = (typeof AUDIT_SCOPES)[number];

export const AUDIT_SCAN_OUTCOMES = ['OK', 'SINGLE_SHOE', 'MISMATCHED_PAIR', 'BOX_DAMAGED', 'DISPLAY_PIECE'] as const;
export type AuditScanOutcome = (typeof AUDIT_SCAN_OUTCOMES)[number];

/** What a finish does with the sizes that nobody counted: makes their stock zero, or leaves it. */
export const MISSING_TREATMENTS = ['SHORT', 'KEEP'] as const;
export type MissingTreatment = (typeof MISSING_TREATMENTS)[number];

export const TRANSFER_STATUSES = ['IN_TRANSIT', 'RECEIVED', 'CANCELLED'] as const;
export type TransferStatus = (typeof TRANSFER_STATUSES)[number];

export const PRICE_ENDINGS = ['RUPEE', 'NINE', 'NINETY_NINE', 'TEN'] as const;
export type PriceEnding = (typeof PRICE_ENDINGS)[number];

export const BIS_MISSING_REASONS = ['ISI_FLAG', 'LICENCE'] as const;

/**
 * A missing record is summed as an empty one; { 7: 2, 8: 3 } gives 5.
 */
export const totalPairs = (bySize?: Readonly<Record<string, number>> | null): number =>
  sumOf(Object.values(bySize ?? {}), (pairs) => pairs);
