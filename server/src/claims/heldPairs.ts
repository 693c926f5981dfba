import { getPair, stockItemOf } from '#articles/pairs.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { StoredInvoiceLine } from '#sales/records.ts';
import { claims } from './records.ts';

// Claims change what a customer holds of a bill's line: a pair may be replaced, or away with the supplier.

/**
 * Those of the next `qty` pairs to come back that a claim gave in another size or article. Nobody says which pair
 * of a line it is that comes back, so the ones as billed are taken to come first.
 */
export function replacementsAmong(shop: ShopContext, line: StoredInvoiceLine, qty: number) {
  const given = claims
    .list(shop, { where: { invoiceLineId: line.id, resolution: 'REPLACE' } })
    .map((claim) => claim.replacementVariantId ?? line.variantId);
  return [...Array.from({ length: line.qty }, () => line.variantId), ...given]
    .slice(given.length + line.returnedQty)
    .slice(0, qty)
    .filter((variantId) => variantId !== line.variantId)
    .map((variantId) => getPair(shop, variantId))
    .map((pair) => ({ ...stockItemOf(pair), name: pair.article.name }));
}

/** A pair that went to the supplier cannot come into stock from its customer: its claim must be settled first. */
export function requirePairsAtHand(shop: ShopContext, line: StoredInvoiceLine, qty: number): void {
  const away = claims.count(shop, {
    where: { invoiceLineId: line.id, customerStatus: 'OPEN', supplierStatus: { not: 'NOT_SENT' } },
  });
  if (qty > line.qty - line.returnedQty - away) throw refusal('CLAIM_SUPPLIER_STATUS_INVALID');
}
