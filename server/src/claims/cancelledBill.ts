import type { Invoice } from '@mirvo/domain/api/invoices.ts';
import type { JournalSource } from '#core/journal.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock } from '#core/stockJournal.ts';
import { invoiceSource } from '#sales/invoiceViews.ts';
import { invoiceLines } from '#sales/records.ts';
import { replacementsAmong, requirePairsAtHand } from './heldPairs.ts';
import { claims, PAID_OUT } from './records.ts';

/**
 * Cancelling a bill gives back all that was paid on it and restocks its pairs as billed. That would pay a second time
 * for a pair that a claim paid out, and restock the wrong size for one that a claim replaced.
 */
export function allowForClaims(shop: ShopContext, invoice: Invoice): void {
  const { id: invoiceId, number, cancelReason: reason, locationId } = invoice;
  const paid = claims.first(shop, { where: { invoiceId, ...PAID_OUT } });
  if (paid) throw refusal('BILL_HAS_PAID_CLAIM', { number: paid.number });

  const source: JournalSource = {
    ...invoiceSource(invoice),
    noteCode: 'BILL_CANCELLED',
    noteParams: { number, reason },
  };
  for (const line of invoiceLines.list(shop, { where: { invoiceId } })) {
    requirePairsAtHand(shop, line, line.qty);
    const cost = line.cost ? Math.round(line.cost / line.qty) : null;
    const move = { type: 'SALE_CANCEL', locationId, cost } as const;
    const swaps = replacementsAmong(shop, line, line.qty).flatMap((given) => [
      { ...line, ...move, qty: -1 },
      { ...given, ...move, qty: 1 },
    ]);
    moveStock(shop, source, swaps, { allowNegative: true });
  }
}
