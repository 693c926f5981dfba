import type { AuditScanResult } from '@mirvo/domain/api/stockAudits.ts';
import type { AuditScanOutcome } from '@mirvo/domain/stockops.ts';
import { isRecord } from '#platform/record.ts';
import { deviceStorage } from '#platform/storage.ts';

export interface NewScan {
  barcode?: string;
  /** Sent in place of the barcode. */
  variantId?: string;
  outcome?: AuditScanOutcome;
  boxFine?: boolean;
  /** Shown for the scan when nothing better is known. */
  hint?: string;
  articleNo?: string;
}

/** A scan, and once it is `sent`, what the server said of it. */
export interface AuditScan extends NewScan, Partial<Omit<AuditScanResult, 'id'>> {
  id: string;
  outcome: AuditScanOutcome;
  at: string;
  sent: boolean;
  /** It has been in a request, so the server may have it although no answer came. */
  posted?: boolean;
  /** It was taken back, and waits to be deleted on the server. */
  undone?: boolean;
}

const AUDIT_SENT_SCANS_KEPT = 12;

export const auditScanQueueKey = (auditId: string) => `mirvo.audit.scans.${auditId}`;

const isScan = (entry: unknown): entry is AuditScan => isRecord(entry) && typeof entry.id === 'string';

export function readAuditScanQueue(auditId: string): AuditScan[] {
  const stored = deviceStorage.getJson(auditScanQueueKey(auditId));
  return Array.isArray(stored) ? stored.filter(isScan) : [];
}

/** Answers whether the list was stored. An empty list leaves no key behind. */
export function writeAuditScanQueue(auditId: string, scans: readonly AuditScan[]): boolean {
  const key = auditScanQueueKey(auditId);
  return scans.length > 0 ? deviceStorage.setJson(key, scans) : deviceStorage.remove(key);
}

/** The server knows all there is to know of it. */
export const isSettled = (scan: AuditScan): boolean => scan.sent && !scan.undone;

export function withoutOldScans(scans: readonly AuditScan[]): AuditScan[] {
  const old = new Set(scans.filter(isSettled).slice(0, -AUDIT_SENT_SCANS_KEPT));
  return scans.filter((scan) => !old.has(scan));
}
