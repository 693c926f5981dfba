import type { PurchasePreview } from '@mirvo/domain/api/purchases.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { purchaseRowKey } from '@mirvo/domain/purchasing.ts';
import type { PricingByArticle } from './entryBlocks.ts';

/** What the preview says of one colour row. */
export interface PurchaseRowInfo {
  landing: number | null;
  taxable: number | null;
  gstRates: number[];
}

/** What the entry grid is told when it takes a supplier's bill, and not just pairs. */
export interface BillTerms {
  /** By `purchaseRowKey`. */
  rowInfos: ReadonlyMap<string, PurchaseRowInfo>;
  pricing: PricingByArticle;
  /** A save was tried, so what is missing is marked. */
  tried: boolean;
}

function rowInfoOf(lines: PurchasePreview['lines'], withGst: boolean): PurchaseRowInfo {
  const costed = lines.filter((line) => line.landingCost != null);
  const pairs = sumOf(costed, (line) => line.pairs);
  return {
    landing: pairs > 0 ? roundHalfAway(sumOf(costed, (line) => (line.landingCost ?? 0) * line.pairs) / pairs) : null,
    taxable: lines.some((line) => line.taxable != null) ? sumOf(lines, (line) => line.taxable ?? 0) : null,
    gstRates: withGst ? [...new Set(lines.map((line) => line.gstRateBp))] : [],
  };
}

export function billTermsOf(
  preview: Pick<PurchasePreview, 'lines' | 'pricing' | 'taxMode'> | undefined,
  tried: boolean,
): BillTerms {
  const rows = Map.groupBy(preview?.lines ?? [], (line) => purchaseRowKey(line.articleId, line.colour));
  return {
    rowInfos: new Map(Array.from(rows, ([key, lines]) => [key, rowInfoOf(lines, preview?.taxMode === 'GST')])),
    pricing: new Map(preview?.pricing?.map((row) => [row.articleId, row])),
    tried,
  };
}
