/*
 * Derives what the screens say about a gift voucher: its state and its holder.
 */
import type { GiftVoucher } from '@mirvo/domain/api/offers.ts';
import type { Translate } from '#platform/messages.ts';
import { formatDate, joinParts } from '#ui/format.ts';

/**
 * The order decides: an expired voucher with balance 0 reads EXPIRED, not ENDED, and a cancelled
 * one stays CANCELLED.
 */
export function giftVoucherState({ status, expired, balance }: GiftVoucher) {
  if (status === 'CANCELLED') return status;
  if (expired) return 'EXPIRED';
  return balance <= 0 ? 'ENDED' : 'ACTIVE';
}

/** Whom the voucher is for, and until when. */
export function voucherHolderText(t: Translate, { customerName, customerPhone, validTill }: GiftVoucher): string {
  return joinParts(customerName, customerPhone, validTill && t('offers.coupon.till', { date: formatDate(validTill) }));
}
