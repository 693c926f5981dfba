import type { ActivityParams } from '@mirvo/domain/api/journals.ts';
import type { StockBucket } from '@mirvo/domain/journals.ts';
import { getPair, stockItemOf } from '#articles/pairs.ts';
import type { NoteCode } from '#core/journal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock } from '#core/stockJournal.ts';
import { claimSource, type StoredClaim } from './records.ts';

const CLAIM_MOVES = {
  defectiveIn: { qty: 1, bucket: 'DAMAGED', noteCode: 'CLAIM_DEFECTIVE_IN' },
  replacementOut: { qty: -1, bucket: 'GOOD', noteCode: 'CLAIM_REPLACEMENT_OUT' },
  toSupplier: { qty: -1, bucket: 'DAMAGED', noteCode: 'CLAIM_TO_SUPPLIER' },
  replacementIn: { qty: 1, bucket: 'GOOD', noteCode: 'CLAIM_REPLACEMENT_IN' },
  backAsSeconds: { qty: 1, bucket: 'SECONDS', noteCode: 'CLAIM_DEFECTIVE_IN' },
} satisfies Record<string, { qty: number; bucket: StockBucket; noteCode: NoteCode }>;

/** Moves one pair at the main location. A pair that is not in the catalogue has no stock to move. */
export function moveClaimPair(
  shop: ShopContext,
  claim: StoredClaim,
  move: keyof typeof CLAIM_MOVES,
  variantId = claim.variantId,
): void {
  if (!variantId) return;
  const { qty, bucket, noteCode } = CLAIM_MOVES[move];
  const pair = getPair(shop, variantId);
  const noteParams: ActivityParams = { number: claim.number, defect: claim.defectType, supplier: claim.supplierName };
  moveStock(
    shop,
    { ...claimSource(claim), noteCode, noteParams },
    [{ ...stockItemOf(pair), type: qty > 0 ? 'CLAIM_IN' : 'CLAIM_OUT', qty, bucket, cost: pair.article.cost }],
    { allowNegative: shop.settings.allowNegativeStock },
  );
}
