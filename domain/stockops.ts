import type { Article } from './api/articles.ts';
import type { AuditScope } from './api/stockAudits.ts';
import { sumOf } from './gst.ts';
import { toLatinDigits } from './text.ts';

export const AUDIT_SCOPES = ['ALL', 'RACK', 'BRAND', 'CATEGORY', 'ARTICLES'] as const;
export type AuditScopeKind = (typeof AUDIT_SCOPES)[number];

export const AUDIT_SCAN_OUTCOMES = ['OK', 'SINGLE_SHOE', 'MISMATCHED_PAIR', 'BOX_DAMAGED', 'DISPLAY_PIECE'] as const;
export type AuditScanOutcome = (typeof AUDIT_SCAN_OUTCOMES)[number];

/** What a finish does with the sizes that nobody counted: makes their stock zero, or leaves it. */
export const MISSING_TREATMENTS = ['SHORT', 'KEEP'] as const;
export type MissingTreatment = (typeof MISSING_TREATMENTS)[number];

/** Whether a stock count with this scope looks for the article's pairs. */
export function isInScope(
  { kind, racks, brandIds, categoryIds, articleIds }: AuditScope,
  article: Pick<Article, 'id' | 'rack' | 'brandId' | 'categoryId'>,
): boolean {
  const has = (ids: string[] = [], id?: string | null) => id != null && ids.includes(id);
  const spelt = (rack: string) => toLatinDigits(rack).toLowerCase();
  if (kind === 'RACK') return has(racks?.map(spelt), spelt(article.rack ?? ''));
  if (kind === 'BRAND') return has(brandIds, article.brandId);
  if (kind === 'CATEGORY') return has(categoryIds, article.categoryId);
  return kind === 'ALL' || has(articleIds, article.id);
}

export const TRANSFER_STATUSES = ['IN_TRANSIT', 'RECEIVED', 'CANCELLED'] as const;
export type TransferStatus = (typeof TRANSFER_STATUSES)[number];

export const PRICE_ENDINGS = ['RUPEE', 'NINE', 'NINETY_NINE', 'TEN'] as const;
export type PriceEnding = (typeof PRICE_ENDINGS)[number];

export const BIS_MISSING_REASONS = ['ISI_FLAG', 'LICENCE'] as const;

export const totalPairs = (bySize?: Readonly<Record<string, number>> | null): number =>
  sumOf(Object.values(bySize ?? {}), (pairs) => pairs);
