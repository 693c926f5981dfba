import { getPair, stockItemOf } from '#articles/pairs.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { StoredInvoiceLine } from '#sales/records.ts';
import { claims, PAID_OUT } from './records.ts';

// Claims change what a customer holds of a bill's line: a pair may be paid out, replaced, or away with the supplier.

/** A pair whose price was given back on a claim has come back as surely as one on a credit note. */
export function pairsBack(shop: ShopContext, line: StoredInvoiceLine): number {
  return line.returnedQty + claims.count(shop, { where: { invoiceLineId: line.id, ...PAID_OUT } });
}

/**
 * Those of the next `qty` pairs to come back that a claim gave in another size or article. Nobody says which pair
 * of a line it is that comes back, so the ones as billed are taken to come first.
 */
export function replacementsAmong(shop: ShopContext, line: StoredInvoiceLine, qty: number) {
  const given = claims
    .list(shop, { where: { invoiceLineId: line.id, resolution: 'REPLACE' } })
    .map((claim) => claim.replacementVariantId ?? line.variantId);
  return [...Array.from({ length: line.qty }, () => line.variantId), ...given]
    .slice(given.length + pairsBack(shop, line))
    .slice(0, qty)
    .filter((variantId) => variantId !== line.variantId)
    .map((variantId) => stockItemOf(getPair(shop, variantId)));
}

/** A pair that went to the supplier cannot come into stock from its customer: its claim must be settled first. */
export function requirePairsAtHand(shop: ShopContext, line: StoredInvoiceLine, qty: number): void {
  const away = claims.count(shop, {
    where: { invoiceLineId: line.id, customerStatus: 'OPEN', supplierStatus: { not: 'NOT_SENT' } },
  });
  if (qty > line.qty - pairsBack(shop, line) - away) throw refusal('CLAIM_SUPPLIER_STATUS_INVALID');
}
