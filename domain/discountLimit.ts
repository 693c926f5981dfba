import { BP_SCALE } from './gst.ts';
import { hasSpecialRight, type StaffPermissions } from './permissions.ts';

/** Whether giving away `discount` out of `gross` is more than this person may do unasked. */
export function overDiscountLimit(permissions: StaffPermissions, discount: number, gross: number): boolean {
  if (discount === 0) return false;
  const { maxDiscountAmount, maxDiscountPercentBp } = permissions;
  return (
    !hasSpecialRight(permissions, 'giveDiscount') ||
    (maxDiscountAmount !== null && discount > maxDiscountAmount) ||
    (maxDiscountPercentBp !== null && discount * BP_SCALE > gross * maxDiscountPercentBp)
  );
}
