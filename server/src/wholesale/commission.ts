import type { WholesaleAgent } from '@mirvo/domain/api/wholesale/money.ts';
import { applyBp, sumOf } from '@mirvo/domain/gst.ts';

export type CommissionRates = Pick<WholesaleAgent, 'commissionBp' | 'brandCommission'>;

/** What the lines of a bill earn, or those of a credit note take back: each at its brand's rate, else the usual one. */
export function commissionOn(
  { commissionBp, brandCommission }: CommissionRates,
  lines: readonly { brandId: string | null; taxable: number }[],
): number {
  const byRate = Map.groupBy(lines, ({ brandId }) => brandCommission[brandId ?? ''] ?? commissionBp);
  const shares = [...byRate].map(([rateBp, same]) => ({ rateBp, taxable: sumOf(same, (line) => line.taxable) }));
  return sumOf(shares, ({ taxable, rateBp }) => applyBp(taxable, rateBp));
}
