import type { ActivityParams } from '@mirvo/domain/api/journals.ts';
import type { StockBucket, StockMoveType } from '@mirvo/domain/journals.ts';
import { getPair, stockItemOf } from '#articles/pairs.ts';
import type { NoteCode } from '#core/journal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, stockMoves } from '#core/stockJournal.ts';
import { creditNotes, creditNoteSource, type StoredCreditNote } from '#exchange/records.ts';
import { claimSource, costOf, type StoredClaim } from './records.ts';

const CLAIM_MOVES = {
  defectiveIn: { type: 'CLAIM_IN', qty: 1, bucket: 'DAMAGED', noteCode: 'CLAIM_DEFECTIVE_IN' },
  returnIn: { type: 'SALE_RETURN', qty: 1, bucket: 'DAMAGED', noteCode: 'CLAIM_DEFECTIVE_IN' },
  replacementOut: { type: 'CLAIM_OUT', qty: -1, bucket: 'GOOD', noteCode: 'CLAIM_REPLACEMENT_OUT' },
  toSupplier: { type: 'CLAIM_OUT', qty: -1, bucket: 'DAMAGED', noteCode: 'CLAIM_TO_SUPPLIER' },
  replacementIn: { type: 'CLAIM_IN', qty: 1, bucket: 'GOOD', noteCode: 'CLAIM_REPLACEMENT_IN' },
  backToCustomer: { type: 'CLAIM_OUT', qty: -1, bucket: 'SECONDS', noteCode: 'CLAIM_BACK_TO_CUSTOMER' },
  backAsSeconds: { type: 'CLAIM_IN', qty: 1, bucket: 'SECONDS', noteCode: 'CLAIM_DEFECTIVE_IN' },
} satisfies Record<string, { type: StockMoveType; qty: number; bucket: StockBucket; noteCode: NoteCode }>;

export interface StockPlace {
  bucket: StockBucket;
  locationId: string;
}

/** Where the claim has put a pair into this bucket: the main location of that day. */
export function placeOfPair(shop: ShopContext, { id }: StoredClaim, bucket: StockBucket): StockPlace | null {
  const notes = creditNotes.list(shop, { where: { claimId: id } });
  const refId = { in: [id, ...notes.map((note) => note.id)] };
  const move = stockMoves.first(shop, { where: { refId, bucket, qty: { above: 0 } }, newestFirst: true });
  return move ? { bucket, locationId: move.locationId } : null;
}

/** Moves one pair, at the main location unless told otherwise. A pair that is not in the catalogue has no stock to move. */
export function moveClaimPair(
  shop: ShopContext,
  claim: StoredClaim,
  move: keyof typeof CLAIM_MOVES,
  /** Another pair or place than the claim's own, or the credit note that the pair came back on. */
  {
    variantId = claim.variantId,
    creditNote,
    ...place
  }: Partial<StockPlace> & {
    variantId?: string | null;
    creditNote?: StoredCreditNote;
  } = {},
): void {
  if (!variantId) return;
  const { qty, bucket, noteCode, type } = CLAIM_MOVES[move];
  const pair = getPair(shop, variantId);
  const cost = (move !== 'replacementOut' && costOf(shop, claim)) || pair.article.cost;
  const noteParams: ActivityParams = { number: claim.number, defect: claim.defectType, supplier: claim.supplierName };
  const source = creditNote ? creditNoteSource(creditNote) : claimSource(claim);
  moveStock(shop, { ...source, noteCode, noteParams }, [{ ...stockItemOf(pair), type, qty, bucket, cost, ...place }], {
    allowNegative: shop.settings.allowNegativeStock,
  });
}
