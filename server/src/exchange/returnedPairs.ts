/*
 * Carries the goods side of a credit note: returned pairs go into stock, the bill's line counts
 * them as back, and open claims on them are settled. Cancelling the note reverses the stock moves
 * and takes the same pairs off the count again.
 */
import type { StockBucket, StockMoveType } from '@mirvo/domain/journals.ts';
import { replacementsAmong } from '#claims/heldPairs.ts';
import { settleWithReturn } from '#claims/returnedClaims.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, reverseStock } from '#core/stockJournal.ts';
import { invoiceLines } from '#sales/records.ts';
import { countStickersBack } from '#stock/marks.ts';
import { creditNoteSource, type StoredCreditNote, type ReturnedLine } from './records.ts';

/**
 * Taking back and cancelling both use this, so a reversal asks for the same type that the note's
 * moves were posted with.
 */
const moveType = ({ kind }: StoredCreditNote): StockMoveType => (kind === 'EXCHANGE' ? 'EXCHANGE_IN' : 'SALE_RETURN');

/** A pair that was sold as seconds is no better for having come back unworn. */
function bucketOf(shop: ShopContext, { condition, invoiceLineId }: ReturnedLine): StockBucket {
  // A resaleable pair returns to the bucket it was sold from, or to GOOD without a bill line. Any
  // other condition is itself the bucket.
  return condition === 'RESALEABLE' ? (invoiceLines.find(shop, invoiceLineId)?.bucket ?? 'GOOD') : condition;
}

/** Keeps the bill's count of pairs that are back, and the size's count of pairs with an old sticker. */
export function countAsBack(shop: ShopContext, line: ReturnedLine, qty = line.qty): void {
  const sold = invoiceLines.find(shop, line.invoiceLineId);
  // Pairs credited without a bill have no line to count on.
  if (!sold) return;
  invoiceLines.put(shop, { ...sold, returnedQty: sold.returnedQty + qty });
  if (bucketOf(shop, line) === 'GOOD') countStickersBack(shop, sold.variantId, sold.mrp, qty);
}

export function takePairsBack(shop: ShopContext, note: StoredCreditNote, lines: readonly ReturnedLine[]): void {
  for (const line of lines) {
    const noteParams = { returnReason: line.reason, invoiceNo: note.invoiceNo };
    // The line's cost covers all its pairs: 1700 for 2 becomes 850 each. A line without pairs has
    // a cost of 0 and gets null, which also avoids dividing by zero.
    const move = {
      ...line,
      type: moveType(note),
      locationId: note.locationId,
      bucket: bucketOf(shop, line),
      cost: line.cost ? Math.round(line.cost / line.qty) : null,
    };
    const sold = invoiceLines.find(shop, line.invoiceLineId);
    const replacements = sold ? replacementsAmong(shop, sold, line.qty) : [];
    // Of 3 pairs with 1 replacement, 2 move as the variant that was sold and 1 as the pair the
    // claim gave.
    moveStock(shop, { ...creditNoteSource(note), noteCode: 'RETURN_IN', noteParams }, [
      { ...move, qty: line.qty - replacements.length },
      ...replacements.map((pair) => ({ ...move, ...pair, qty: 1 })),
    ]);
    countAsBack(shop, line);
    if (sold)
      settleWithReturn(shop, sold, {
        qty: line.qty,
        isDefective: line.reason === 'DEFECT' || line.condition === 'DAMAGED',
        cameBackWith: note.id,
        resolution: note.refundAmount > 0 ? 'REFUND' : 'CREDIT',
        resolutionNote: note.number,
        settledAmount: line.paidPerPair,
        pairInStock: move.bucket === 'DAMAGED',
      });
  }
}

export function handPairsOutAgain(shop: ShopContext, note: StoredCreditNote, lines: readonly ReturnedLine[]): void {
  const noteParams = { number: note.number, reason: note.cancelReason };
  reverseStock(shop, { ...creditNoteSource(note), noteCode: 'CN_CANCELLED', noteParams }, moveType(note), {
    allowNegative: shop.settings.allowNegativeStock,
  });
  // The negative quantity lowers the count: 5 back becomes 2 when a line of 3 is cancelled.
  for (const line of lines) countAsBack(shop, line, -line.qty);
}
