import type { StockBucket, StockMoveType } from '@mirvo/domain/journals.ts';
import { replacementsAmong, requirePairsAtHand } from '#claims/heldPairs.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, reverseStock, stockMoves } from '#core/stockJournal.ts';
import { invoiceLines, type StoredInvoiceLine } from '#sales/records.ts';
import { countStickersBack } from '#stock/marks.ts';
import { creditNoteLines, creditNotes, creditNoteSource, type StoredCreditNote, type ReturnedLine } from './records.ts';

const moveType = ({ kind }: StoredCreditNote): StockMoveType => (kind === 'EXCHANGE' ? 'EXCHANGE_IN' : 'SALE_RETURN');

/** A pair that was sold as seconds is no better for having come back unworn. */
function bucketOf(shop: ShopContext, { condition, invoiceLineId }: ReturnedLine): StockBucket {
  return condition === 'RESALEABLE' ? (invoiceLines.find(shop, invoiceLineId)?.bucket ?? 'GOOD') : condition;
}

export interface StockPlace {
  bucket: StockBucket;
  locationId: string;
}

/** Where each pair of a bill's line went that came back, at the desk or with its whole bill. A claim's own is left out. */
export function placesOfReturned(shop: ShopContext, line: StoredInvoiceLine): StockPlace[] {
  const { id: invoiceLineId, invoiceId, bucket } = line;
  const each = (qty: number, place: StockPlace) => Array.from({ length: qty }, () => place);
  if (line.status === 'CANCELLED') {
    const back = stockMoves.first(shop, { where: { refId: invoiceId, type: 'SALE_CANCEL' } });
    return back ? each(line.qty, { bucket, locationId: back.locationId }) : [];
  }
  return creditNoteLines.list(shop, { where: { invoiceId, invoiceLineId, status: 'ACTIVE' } }).flatMap((returned) => {
    const { claimId, locationId } = creditNotes.get(shop, returned.creditNoteId);
    return claimId ? [] : each(returned.qty, { bucket: bucketOf(shop, returned), locationId });
  });
}

/** Keeps the bill's count of pairs that are back, and the size's count of pairs with an old sticker. */
export function countAsBack(shop: ShopContext, line: ReturnedLine, qty = line.qty): void {
  const sold = invoiceLines.find(shop, line.invoiceLineId);
  if (!sold) return;
  invoiceLines.put(shop, { ...sold, returnedQty: sold.returnedQty + qty });
  if (bucketOf(shop, line) === 'GOOD') countStickersBack(shop, sold.variantId, sold.mrp, qty);
}

export function takePairsBack(shop: ShopContext, note: StoredCreditNote, lines: readonly ReturnedLine[]): void {
  for (const line of lines) {
    const noteParams = { returnReason: line.reason, invoiceNo: note.invoiceNo };
    const move = {
      ...line,
      type: moveType(note),
      locationId: note.locationId,
      bucket: bucketOf(shop, line),
      cost: line.cost ? Math.round(line.cost / line.qty) : null,
    };
    const sold = invoiceLines.find(shop, line.invoiceLineId);
    const replacements = sold ? replacementsAmong(shop, sold, line.qty) : [];
    moveStock(shop, { ...creditNoteSource(note), noteCode: 'RETURN_IN', noteParams }, [
      { ...move, qty: line.qty - replacements.length },
      ...replacements.map((pair) => ({ ...move, ...pair, qty: 1 })),
    ]);
    countAsBack(shop, line);
  }
}

export function handPairsOutAgain(shop: ShopContext, note: StoredCreditNote, lines: readonly ReturnedLine[]): void {
  // An open claim may have sent a pair to the supplier after it came back here. A claim's own note leaves that to the claim.
  for (const line of lines) {
    const sold = invoiceLines.find(shop, line.invoiceLineId);
    if (sold && !note.claimId) requirePairsAtHand(shop, { ...sold, returnedQty: 0 }, line.qty);
  }
  const noteParams = { number: note.number, reason: note.cancelReason };
  reverseStock(shop, { ...creditNoteSource(note), noteCode: 'CN_CANCELLED', noteParams }, moveType(note), {
    allowNegative: shop.settings.allowNegativeStock,
  });
  for (const line of lines) countAsBack(shop, line, -line.qty);
}
