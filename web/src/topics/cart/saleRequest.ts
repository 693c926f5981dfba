/*
 * Turns a cart into the body that the server prices and saves. Discounts go as paise for the whole
 * line, so a percentage is worked out here first.
 */
import type { SaleRequest } from '@mirvo/domain/api/sales.ts';
import { type BillCart, isNamed, lineManualDiscount } from './cart.ts';

/** The cart as the server prices and saves it. Fields left `undefined` stay out of the JSON body. */
export function buildSaleRequest(cart: BillCart, secondsDiscountBp: number, staffId: string | null): SaleRequest {
  const { customer, newCustomer } = cart;
  // A customer on file goes by id alone, and a typed one only with a name. Zero discounts are left
  // out, while a blank coupon or note goes as null. The cart's `estimate` flag is not part of the
  // body.
  return {
    id: cart.id,
    customerId: customer?.id ?? null,
    customer:
      !customer && isNamed(newCustomer) ? { name: newCustomer.name.trim(), phone: newCustomer.phone || null } : null,
    lines: cart.items.map((item) => ({
      variantId: item.v.variantId,
      qty: item.qty,
      oldMrp: item.oldMrp || undefined,
      bucket: item.seconds ? 'SECONDS' : undefined,
      discount: lineManualDiscount(item, secondsDiscountBp) || undefined,
      salesmanId: item.salesmanId ?? staffId,
      familyMemberId: item.familyMemberId ?? undefined,
    })),
    billDiscount: cart.billDiscount || undefined,
    couponCode: cart.couponCode.trim() || null,
    notes: cart.notes.trim() || null,
    estimateId: cart.estimateId,
  };
}
