import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import type { StoredCreditNote } from '#exchange/records.ts';
import { claims } from './records.ts';

/** A claim whose credit note is cancelled is to be settled again. Its pair must still be here to go back to the customer. */
export function reopenClaim(shop: ShopContext, { id: creditNoteId, claimId }: StoredCreditNote): void {
  const claim = claims.find(shop, claimId);
  if (!claim) return;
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
