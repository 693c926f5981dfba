import { BP_SCALE } from '@mirvo/domain/gst.ts';
import type { ShopContext } from '#core/shopContext.ts';

/** Whether giving away `discount` out of `gross` is more than this person may do unasked. */
export function overDiscountLimit(shop: ShopContext, discount: number, gross: number): boolean {
  if (discount === 0) return false;
  const { maxDiscountAmount, maxDiscountPercentBp } = shop.staff.permissions;
  return (
    !shop.special('giveDiscount') ||
    (maxDiscountAmount !== null && discount > maxDiscountAmount) ||
    (maxDiscountPercentBp !== null && discount * BP_SCALE > gross * maxDiscountPercentBp)
  );
}
