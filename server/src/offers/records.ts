import type { Coupon, GiftVoucher, GiftVoucherTxn, LoyaltyEntry, Offer } from '@mirvo/domain/api/offers.ts';
import { collection } from '#core/collection.ts';

export interface StoredOffer extends Omit<Offer, 'state'> {
  createdAt: string;
  updatedAt: string;
}

export const offers = collection<StoredOffer>('offers', { what: 'offer' });

export const coupons = collection<Omit<Coupon, 'usedCount'>>('coupons', { what: 'coupon', indexes: ['code'] });

/** One for each standing bill that a coupon took something off, under the bill's id. */
export const couponUses = collection<{ id: string; couponId: string; customerId: string | null }>('couponUses', {
  indexes: ['couponId'],
});

/** For points and vouchers that a cancelled bill gives back, even if their time has run out meanwhile. */
export const DAYS_TO_SPEND_AGAIN = 15;

export interface StoredLoyaltyEntry extends Required<LoyaltyEntry> {
  customerId: string;
  refId: string | null;
  reversalOf: string | null;
}

export const loyaltyEntries = collection<StoredLoyaltyEntry>('loyaltyEntries', { indexes: ['customerId', 'refId'] });

export type StoredVoucher = Required<Omit<GiftVoucher, 'expired'>>;

export const vouchers = collection<StoredVoucher>('vouchers', { what: 'voucher', indexes: ['code'] });

export const voucherTxns = collection<GiftVoucherTxn & { voucherId: string; refId: string }>('voucherTxns', {
  indexes: ['voucherId', 'refId'],
});
