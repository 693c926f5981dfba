import type { JournalSource } from '#core/journal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, stockMoves } from '#core/stockJournal.ts';
import { invoiceSource } from '#sales/invoiceViews.ts';
import { invoiceLines, type StoredInvoice } from '#sales/records.ts';
import { replacementsAmong, requirePairsAtHand } from './heldPairs.ts';
import { settleWithReturn } from './returnedClaims.ts';

/**
 * Cancelling a bill restocks its pairs as billed, which is the wrong size for one that a claim replaced. It settles the
 * claims on those that have come back; a challan's stay with the party.
 */
export function allowForClaims(shop: ShopContext, invoice: StoredInvoice): void {
  const { id: invoiceId, number, cancelReason: reason } = invoice;
  const source: JournalSource = {
    ...invoiceSource(invoice),
    noteCode: 'BILL_CANCELLED',
    noteParams: { number, reason },
  };
  const isBack = stockMoves.count(shop, { where: { refId: invoiceId, type: 'SALE_CANCEL' } }) > 0;
  for (const line of invoiceLines.list(shop, { where: { invoiceId } })) {
    requirePairsAtHand(shop, line, line.qty);
    const cost = line.cost ? Math.round(line.cost / line.qty) : null;
    const move = { type: 'SALE_CANCEL', cost } as const;
    const swaps = replacementsAmong(shop, line, line.qty).flatMap((given) => [
      { ...line, ...move, qty: -1 },
      { ...given, ...move, qty: 1 },
    ]);
    moveStock(shop, source, swaps, { allowNegative: true });
    if (isBack)
      settleWithReturn(shop, line, {
        qty: line.qty,
        isDefective: false,
        cameBackWith: invoiceId,
        resolution: 'REFUND',
        resolutionNote: reason,
        settledAmount: null,
        pairInStock: false,
      });
  }
}
