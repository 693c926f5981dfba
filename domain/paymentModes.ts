/** The modes in which money really changes hands; only these reach the day book. */
export const PAYMENT_MODES = ['CASH', 'UPI', 'CARD', 'BANK', 'CHEQUE'] as const;
export type PaymentMode = (typeof PAYMENT_MODES)[number];

/** The modes that move the bank book. */
export const BANK_MODES = ['UPI', 'CARD', 'BANK', 'CHEQUE'] as const;

/** Everything that can settle a bill. */
export const ALL_PAYMENT_MODES = [...PAYMENT_MODES, 'UDHAAR', 'ADVANCE', 'CREDIT_NOTE', 'LOYALTY', 'VOUCHER'] as const;
export type TenderMode = (typeof ALL_PAYMENT_MODES)[number];

/** The rest spend a balance, which only the server can vouch for. */
export const OFFLINE_PAYMENT_MODES: readonly TenderMode[] = [...PAYMENT_MODES, 'UDHAAR'];

export function isMoneyMode(mode: string): mode is PaymentMode {
  return PAYMENT_MODES.some((known) => known === mode);
}
