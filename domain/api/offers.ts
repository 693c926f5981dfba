/*
 * Checks the requests for offers, coupons, loyalty points and gift vouchers, and types the records
 * that answer them. The offer and coupon schemas give two types: the input, where members with a
 * default may be left out, is for the sender, and the output, with defaults filled in, is what
 * `Offer` and `Coupon` build on. A coupon can refer to an offer by `offerId`. Vouchers take their
 * payments in the same shape as other money handed over.
 */
import { z } from 'zod';
import { OFFER_KINDS, OFFER_SCOPES, type OfferState } from '../offerTerms.ts';
import {
  basisPoints,
  bookDate,
  clockTime,
  id,
  optionalText,
  orNull,
  paise,
  queryFlag,
  requiredText,
} from './fields.ts';
import { payment } from './payments.ts';
import type { Sent } from './sent.ts';

const ids = z.array(id).max(2000).nullish();
/**
 * The included ids and the three lists of exclusions share one limit of 2000 ids per list.
 */
const offerScope = z.object({
  type: z.enum(OFFER_SCOPES),
  ids,
  excludeArticleIds: ids,
  excludeBrandIds: ids,
  excludeCategoryIds: ids,
});

/**
 * Offline bills carry their offers in this schema with an `id` added. There the list is read as a
 * whole, so a rule tightened here can make one older offer fail and drop all the offers of that
 * bill. `kind` does not narrow the other members: terms of any kind pass together.
 */
export const saveOfferRequest = z.object({
  name: requiredText(80),
  kind: z.enum(OFFER_KINDS),
  scope: offerScope.default({ type: 'ALL' }),
  comboScope: orNull(offerScope),
  valueBp: orNull(basisPoints),
  amount: orNull(paise),
  buyQty: orNull(z.int().min(1).max(99)),
  getQty: orNull(z.int().min(1).max(99)),
  minQty: orNull(z.int().min(1).max(999)),
  minBillValue: orNull(paise),
  maxDiscount: orNull(paise),
  startDate: orNull(bookDate),
  endDate: orNull(bookDate),
  days: orNull(z.array(z.int().min(0).max(6)).max(7)),
  fromTime: orNull(clockTime),
  toTime: orNull(clockTime),
  priority: z.int().min(0).max(999).default(0),
  stackable: z.boolean().default(false),
  active: z.boolean().default(true),
  couponOnly: z.boolean().default(false),
  notes: optionalText(300),
});
/**
 * `priority`, `scope` and the switches may be left out here, but are present in `OfferFields`.
 */
export type SaveOfferRequest = z.input<typeof saveOfferRequest>;
export type OfferFields = z.output<typeof saveOfferRequest>;

export interface Offer extends Sent<OfferFields> {
  id: string;
  /** OFF without one. */
  state?: OfferState | null;
  createdAt?: string | null;
  updatedAt?: string | null;
}

/** A coupon switches on an offer, or takes a percentage or an amount off the bill. */
export const saveCouponRequest = z.object({
  code: z.string().trim().toUpperCase().max(100),
  name: optionalText(80),
  offerId: orNull(id),
  valueBp: orNull(basisPoints),
  amount: orNull(paise),
  minBillValue: orNull(paise),
  maxDiscount: orNull(paise),
  usageLimit: orNull(z.int().min(1)),
  perCustomerLimit: orNull(z.int().min(1).max(1000)),
  validFrom: orNull(bookDate),
  validTo: orNull(bookDate),
  stackable: z.boolean().default(false),
  active: z.boolean().default(true),
});
export type SaveCouponRequest = z.input<typeof saveCouponRequest>;
export type CouponFields = z.output<typeof saveCouponRequest>;

export interface Coupon extends Sent<CouponFields> {
  id: string;
  usedCount: number;
}

export interface LoyaltyEntry {
  id: string;
  date: string;
  type: 'EARN' | 'REDEEM' | 'EXPIRE' | 'ADJUST' | 'REVERSAL';
  /** Below 0 takes points away. */
  points: number;
  refNo?: string | null;
  note?: string | null;
}

export interface LoyaltyAccount {
  balance: number;
  value: number;
  nextExpiryOn?: string | null;
  /** Newest first. */
  entries: LoyaltyEntry[];
}

/**
 * The sign gives the direction, as in `LoyaltyEntry`: -50 takes 50 points away. The note is
 * required either way.
 */
export const adjustPointsRequest = z.object({
  id: id.optional(),
  points: z.int().min(-1_000_000).max(1_000_000),
  note: requiredText(200),
});
export type AdjustPointsRequest = z.infer<typeof adjustPointsRequest>;

/**
 * The rows use `payment`, not `tender`, so modes found only in `ALL_PAYMENT_MODES` fail. The
 * amount is in paise and at least 1: 50000 stands for 500 rupees.
 */
export const issueVoucherRequest = z.object({
  id,
  amount: paise.min(1),
  code: optionalText(100),
  /** Empty for a voucher given free. */
  payments: z.array(payment).max(10).default([]),
  customerName: optionalText(120),
  customerPhone: optionalText(15),
  validTill: orNull(bookDate),
  note: optionalText(200),
});
export type IssueVoucherRequest = z.input<typeof issueVoucherRequest>;

export const voucherListQuery = z.object({ q: optionalText(200), open: queryFlag });

export interface GiftVoucher {
  id: string;
  number: string;
  code: string;
  date: string;
  amount: number;
  balance: number;
  validTill?: string | null;
  /**
   * Expiry is not a status, so a voucher has to be checked for both this and `status`.
   */
  expired: boolean;
  status: 'ACTIVE' | 'CANCELLED';
  customerName?: string | null;
  customerPhone?: string | null;
  note?: string | null;
}

export interface GiftVoucherTxn {
  id: string;
  date: string;
  type: 'ISSUE' | 'REDEEM' | 'REVERSAL' | 'CANCEL';
  amount: number;
  refNo?: string | null;
}

export interface GiftVoucherView {
  voucher: GiftVoucher;
  txns: GiftVoucherTxn[];
}
