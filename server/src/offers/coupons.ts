/*
 * Keeps a shop's coupons and turns a code into offer terms for a bill. Saving and deleting check
 * first, then write, audit and emit `offers.changed`. Saving throws its refusals, while the check
 * for a bill returns them, so its caller can still go on with the bill. How often a coupon was
 * used is never stored on it but counted from `couponUses` whenever it is needed.
 */
import type { Coupon, CouponFields } from '@mirvo/domain/api/offers.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { audit } from '#core/audit.ts';
import { refusal, type Refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { coupons, couponUses, offers } from './records.ts';

/**
 * Without a customer this counts the uses by all customers together, which is what `usedCount` and
 * `usageLimit` need.
 */
const timesUsed = (shop: ShopContext, couponId: string, customerId?: string) =>
  couponUses.count(shop, { where: { couponId, customerId } });

export function listCoupons(shop: ShopContext): Coupon[] {
  return coupons
    .list(shop, { newestFirst: true })
    .map((coupon) => ({ ...coupon, usedCount: timesUsed(shop, coupon.id) }));
}

/** Changes the coupon with this id, but never its code, or adds one. */
export function saveCoupon(shop: ShopContext, fields: CouponFields, id?: string): Coupon {
  const before = id ? coupons.get(shop, id) : undefined;
  const code = before?.code ?? fields.code;
  if (!/^[A-Z0-9_-]{3,30}$/.test(code)) throw refusal('COUPON_CODE_INVALID');
  if (!before && coupons.first(shop, { where: { code } })) throw refusal('COUPON_CODE_TAKEN');
  // Exactly one source of value must be set. Null and 0 both count as unset, so 500 in `valueBp`
  // with 0 in `amount` passes.
  if ([fields.offerId, fields.valueBp, fields.amount].filter(Boolean).length !== 1)
    throw refusal('COUPON_VALUE_INVALID');
  if (fields.validFrom && fields.validTo && fields.validTo < fields.validFrom) throw refusal('OFFER_DATES_INVALID');
  if (fields.offerId) offers.get(shop, fields.offerId);

  // `code` goes last so that a different code in `fields` cannot replace the stored one.
  const after = before ? coupons.put(shop, { ...before, ...fields, code }) : coupons.add(shop, fields);
  audit(shop, before ? 'COUPON_EDIT' : 'COUPON_CREATE', { code }, { entityId: after.id, before, after });
  shop.emit('offers.changed');
  return { ...after, usedCount: timesUsed(shop, after.id) };
}

export function deleteCoupon(shop: ShopContext, id: string): void {
  const before = coupons.get(shop, id);
  coupons.remove(shop, id);
  audit(shop, 'COUPON_DELETE', { code: before.code }, { entityId: id, before });
  shop.emit('offers.changed');
}

function offerOf(shop: ShopContext, coupon: Omit<Coupon, 'usedCount'>): OfferTerms {
  const { id, code, name, valueBp, amount, minBillValue, maxDiscount, stackable } = coupon;
  if (!coupon.offerId)
    return {
      id,
      name: name ?? code,
      kind: 'BILL_VALUE',
      scope: { type: 'ALL' },
      valueBp,
      amount,
      minBillValue,
      maxDiscount,
      stackable,
    };
  const offer = offers.get(shop, coupon.offerId);
  // Null and 0 mean no cap and drop out, and the lower of the rest wins: 300_00 and 250_00 give
  // 250_00. With none left, `Math.min` would answer Infinity, hence the null.
  const caps = [offer.maxDiscount, maxDiscount].flatMap((cap) => cap || []);
  return { ...offer, maxDiscount: caps.length > 0 ? Math.min(...caps) : null, stackable: offer.stackable || stackable };
}

interface CouponBill {
  date: string;
  /** After the cashier's line discounts, before any offer. */
  value: number;
  /** No `id` yet for someone who is added with the bill. */
  customer: { id?: string } | null;
}

/** The offer that a code brings to a bill, or why it brings none. */
export function checkCoupon(
  shop: ShopContext,
  code: string,
  bill: CouponBill,
): { couponId: string; offer: OfferTerms } | Refusal {
  const coupon = coupons.first(shop, { where: { code } });
  if (!coupon?.active) return refusal('COUPON_INVALID', { code });
  const { id, validFrom, validTo, usageLimit, perCustomerLimit } = coupon;
  // Validity goes by the bill's date, not today's, and both end days are included.
  if (validFrom && bill.date < validFrom) return refusal('COUPON_NOT_STARTED', { code, validFrom });
  if (validTo && bill.date > validTo) return refusal('COUPON_EXPIRED', { code, validTo });
  if (usageLimit && timesUsed(shop, id) >= usageLimit)
    return refusal('COUPON_LIMIT_REACHED', { code, limit: usageLimit });
  if (perCustomerLimit) {
    if (!bill.customer) return refusal('COUPON_CUSTOMER_REQUIRED', { code });
    // A customer without an id cannot have used the coupon yet. Passing the missing id on would
    // count everyone's uses instead.
    const used = bill.customer.id ? timesUsed(shop, id, bill.customer.id) : 0;
    if (used >= perCustomerLimit) return refusal('COUPON_CUSTOMER_LIMIT', { code, limit: perCustomerLimit });
  }
  if (bill.value < (coupon.minBillValue ?? 0)) return refusal('COUPON_NOT_APPLICABLE', { code });
  return { couponId: id, offer: offerOf(shop, coupon) };
}
