import type { AuditReview, AuditReviewCell, AuditReviewRow, StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import { collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';

export interface StoredScan {
  /** The count's id and the scan's, so that a scan belongs to one count only. */
  id: string;
  auditId: string;
  scanId: string;
  /** A scan that was taken back stays, so that a late or repeated batch cannot count it again. */
  status: 'COUNTED' | 'UNKNOWN' | 'REMOVED';
  barcode: string;
  articleId: string | null;
  variantId: string | null;
  /** Where the pair belongs once the count is finished. */
  found: 'GOOD' | 'DISPLAY' | 'DAMAGED' | 'SECONDS';
  /** 1 for a scan, 0 for one that is part of a typed count, any number for the typed count. */
  qty: number;
  isTyped?: boolean;
  at: string;
  staffId: string;
  staffName: string;
}

export interface StoredAudit extends StockAudit {
  counters: { staffId: string; staffName: string; pairs: number }[];
}

/** What a finish needs to know of a size beyond what the review shows. */
export interface CountedCell extends AuditReviewCell {
  variantId: string;
  display: number;
}

export interface CountReview extends AuditReview {
  rows: (Omit<AuditReviewRow, 'cells'> & { cells: CountedCell[] })[];
}

export const stockAudits = collection<StoredAudit>('stockAudits', { what: 'stockAudit', indexes: ['status'] });
export const auditScans = collection<StoredScan>('stockAuditScans', {
  what: 'scan',
  indexes: [['auditId', 'status', 'variantId']],
});
/** The review of a finished count, as it stood when the stock was corrected. */
export const auditResults = collection<CountReview & { id: string }>('stockAuditResults', { what: 'stockAudit' });

export const auditView = ({ counters, ...count }: StoredAudit): StockAudit => ({
  ...count,
  counters: counters.map(({ staffName, pairs }) => ({ staffName, pairs })),
});

export const reviewView = ({ totals, rows }: CountReview): AuditReview => ({
  totals,
  rows: rows.map((row) => ({ ...row, cells: row.cells.map(({ variantId, display, ...cell }) => cell) })),
});

export function openAudit(shop: ShopContext, id: string): StoredAudit {
  const count = stockAudits.get(shop, id);
  if (count.status !== 'OPEN') throw refusal('AUDIT_NOT_OPEN');
  return count;
}
