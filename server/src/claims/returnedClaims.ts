import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import type { StoredCreditNote } from '#exchange/records.ts';
import { lineToTakeBack } from '#exchange/returnableBills.ts';
import { invoices, type StoredInvoiceLine } from '#sales/records.ts';
import { claims, type StoredClaim } from './records.ts';

type Return = Required<Pick<StoredClaim, 'cameBackWith' | 'resolution' | 'resolutionNote' | 'settledAmount'>> & {
  qty: number;
  isDefective: boolean;
  pairInStock: boolean;
};

/**
 * Whoever brings a claimed pair back to the exchange desk, or has its bill cancelled, has been paid for it. Only its
 * supplier is still to be asked. Of several pairs on a line it is the defective one that comes back, if any does. The
 * `line` does not count them as back yet.
 */
export function settleWithReturn(shop: ShopContext, line: StoredInvoiceLine, back: Return): void {
  const { qty, isDefective, ...outcome } = back;
  const open = claims.list(shop, { where: { invoiceLineId: line.id, customerStatus: 'OPEN' } });
  const here = open.filter((claim) => claim.supplierStatus === 'NOT_SENT');
  const pairsLeft = line.qty - line.returnedQty - qty;
  const settled = isDefective ? qty : Math.min(qty, Math.max(0, open.length - pairsLeft));
  for (const { id } of here.slice(0, settled)) {
    claims.update(shop, id, { ...outcome, customerStatus: 'RESOLVED', resolvedDate: shop.today });
    shop.emit('claim.changed', { id });
  }
}

/**
 * Claims whose credit note is cancelled are to be settled again. Their pairs must still be here to go back to the customer,
 * or still with them if they kept it: one that came back since was worth less by that credit.
 */
export function reopenClaims(shop: ShopContext, note: StoredCreditNote): void {
  const { id: creditNoteId, claimId, invoiceId, pairs } = note;
  const own = claims.find(shop, claimId);
  if (own && invoiceId && pairs === 0) lineToTakeBack(shop, invoices.get(shop, invoiceId), own.invoiceLineId, 1);
  const cameIn = stockMoves.count(shop, { where: { refId: creditNoteId } }) > 0;
  for (const claim of own ? [own] : claims.list(shop, { where: { cameBackWith: creditNoteId } })) {
    const isWithCustomer = claim.supplierStatus === 'NA';
    if (cameIn && !isWithCustomer && claim.supplierStatus !== 'NOT_SENT')
      throw refusal('CLAIM_SUPPLIER_STATUS_INVALID');
    claims.update(shop, claim.id, {
      customerStatus: 'OPEN',
      resolution: null,
      resolutionNote: null,
      resolvedDate: null,
      settledAmount: null,
      pairInStock: false,
      cameBackWith: null,
      supplierStatus: isWithCustomer ? 'NOT_SENT' : claim.supplierStatus,
    });
    shop.emit('claim.changed', { id: claim.id });
  }
}
