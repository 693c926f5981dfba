/*
 * Checks whole sentences, from the raw details of a refusal to the words on screen.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { billingErrorText } from './billingError.ts';

// `limit` is money by name, yet the coupon's 5 stays a count, while a balance of 12550 paise
// becomes ₹125.50.
it.each([
  ['VOUCHER_BALANCE_LOW', { code: 'GV01', balance: 12550 }, 'Gift voucher GV01 has only ₹125.50 left.'],
  [
    'OLD_MRP_NOT_AVAILABLE',
    { available: 2, articleNo: 'S1', size: 'FREE' },
    'Only 2 old-MRP pairs of S1 size Free are left.',
  ],
  ['COUPON_LIMIT_REACHED', { code: 'EID', limit: 5 }, 'Coupon EID has been used the full 5 times.'],
  ['COUPON_EXPIRED', { code: 'EID', validTo: '2026-03-31' }, 'Coupon EID ended on 31-03-2026.'],
  ['ESTIMATE_NOT_OPEN', { status: 'CONVERTED' }, 'This estimate is no longer open (Billed).'],
  ['NOT_FOUND', { what: 'voucher' }, 'No gift voucher with this code.'],
  ['FORBIDDEN', { perm: 'udhaar:create' }, 'You are not allowed to give udhaar.'],
])('words %s for the cashier', (code, details, text) => {
  // Every row has status 400, so the differences come from code and details alone.
  expect(billingErrorText(new ApiError(code, 400, details))).toBe(text);
});
