import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import type { StoredCreditNote } from '#exchange/records.ts';
import { lineToTakeBack } from '#exchange/returnableBills.ts';
import { invoices } from '#sales/records.ts';
import { claims } from './records.ts';

/**
 * A claim whose credit note is cancelled is to be settled again. Its pair must still be here to go back to the customer,
 * or still with them if they kept it: one that came back since was worth less by that credit.
 */
export function reopenClaim(shop: ShopContext, note: StoredCreditNote): void {
  const { id: creditNoteId, claimId, invoiceId, pairs } = note;
  const claim = claims.find(shop, claimId);
  if (!claim) return;
  if (invoiceId && pairs === 0) lineToTakeBack(shop, invoices.get(shop, invoiceId), claim.invoiceLineId, 1);
  if (!claim.pairInStock && stockMoves.count(shop, { where: { refId: creditNoteId } }) > 0)
    throw refusal('CLAIM_SUPPLIER_STATUS_INVALID');
  claims.update(shop, claim.id, {
    customerStatus: 'OPEN',
    resolution: null,
    resolutionNote: null,
    resolvedDate: null,
    settledAmount: null,
    pairInStock: false,
    supplierStatus: claim.supplierStatus === 'NA' ? 'NOT_SENT' : claim.supplierStatus,
  });
  shop.emit('claim.changed', { id: claim.id });
}
