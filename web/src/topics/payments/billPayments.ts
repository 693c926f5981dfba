import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { PreviewCustomer } from '@mirvo/domain/api/sales.ts';
import { PAYMENT_MODES, type TenderMode } from '@mirvo/domain/paymentModes.ts';
import { randomUuid } from '#platform/uuid.ts';

export interface BillPaymentRow {
  key: string;
  mode: TenderMode;
  amount: number | null;
  /** Nobody has typed the amount, so it is whatever the other rows leave. */
  proposed?: boolean;
  txnRef: string;
  /** The gift voucher's code. */
  code: string;
  bankAccountId: string;
}

type ModeAmount = Pick<BillPaymentRow, 'mode' | 'amount'>;

export type PaymentWarning =
  | { kind: 'short' | 'excess' | 'overAdvance' | 'overCreditNote'; amount: number }
  | { kind: 'pointsBad'; max: number }
  | { kind: 'voucherCode' };

export function newBillPaymentRow(mode: TenderMode, amount: number | null = null): BillPaymentRow {
  return { key: randomUuid(), mode, amount, txnRef: '', code: '', bankAccountId: '' };
}

export const proposePayment = (mode: TenderMode): BillPaymentRow[] => [{ ...newBillPaymentRow(mode), proposed: true }];

/** What the rows hold, in all or in one mode. */
export function tendered(rows: readonly ModeAmount[], mode?: TenderMode): number {
  return rows.reduce((sum, row) => (mode === undefined || row.mode === mode ? sum + (row.amount ?? 0) : sum), 0);
}

const typedRows = (rows: readonly BillPaymentRow[]) => rows.filter((row) => !row.proposed);

export function withProposal(rows: BillPaymentRow[], total: number): BillPaymentRow[] {
  const amount = Math.max(0, total - tendered(typedRows(rows)));
  return rows.map((row) => (row.proposed ? { ...row, amount } : row));
}

/** Change comes out of cash only: what other modes pay beyond the total is an excess. */
export function paymentBalance(rows: readonly ModeAmount[], total: number) {
  const paid = tendered(rows);
  const over = Math.max(0, paid - total);
  const change = Math.min(over, tendered(rows, 'CASH'));
  return { change, excess: over - change, short: Math.max(0, total - paid) };
}

/** Paise per loyalty point. */
export function pointValue(customer: PreviewCustomer | null): number {
  return customer?.loyalty.redeemPaisePerPoint || 100;
}

/** Balances, points and vouchers are kept by the server, so they can be spent only while it is in reach. */
export function allowedModes(customer: PreviewCustomer | null, online: boolean, udhaar: boolean): TenderMode[] {
  const modes: TenderMode[] = [...PAYMENT_MODES];
  if (udhaar) modes.push('UDHAAR');
  if (!online) return modes;
  if (customer && customer.balances.ADVANCE > 0) modes.push('ADVANCE');
  if (customer && customer.balances.CREDIT_NOTE > 0) modes.push('CREDIT_NOTE');
  if (customer?.loyalty.enabled && customer.loyalty.maxRedeemable > 0) modes.push('LOYALTY');
  return [...modes, 'VOUCHER'];
}

/** Pays what is left with udhaar, or with what the customer has with the shop. What these leave of the bill stays proposed. */
export function fillRest(rows: BillPaymentRow[], total: number, mode: TenderMode, limit = Infinity) {
  const typed = typedRows(rows).filter((row) => row.mode !== mode && (row.amount ?? 0) > 0);
  const left = total - tendered(typed);
  const amount = Math.min(limit, left);
  if (amount <= 0) return rows;
  if (mode === 'UDHAAR') return [...typed, ...proposePayment(mode)];
  const filled = [...typed, newBillPaymentRow(mode, amount)];
  if (amount === left) return filled;
  const proposal = rows.find((row) => row.proposed && row.mode !== mode);
  // Cash that has been counted is all that was given.
  if (!proposal && typed.some((row) => row.mode === 'CASH')) return filled;
  const rest = proposal ?? newBillPaymentRow('CASH');
  // The last of the new rows gets the cursor.
  return [...filled, { ...rest, key: randomUuid(), proposed: true }];
}

export function addSplitRow(rows: BillPaymentRow[], total: number): BillPaymentRow[] {
  const mode = rows.some((row) => row.mode === 'UPI') ? 'CARD' : 'UPI';
  return [...rows, newBillPaymentRow(mode, paymentBalance(rows, total).short || null)];
}

/**
 * Lets a checked voucher pay what has been typed into no other row, as far as its balance goes. `asked` is its row as it
 * was when it was checked: one whose code has been changed since stays as it is.
 */
export function applyVoucher(
  rows: BillPaymentRow[],
  total: number,
  asked: BillPaymentRow,
  voucher: { code: string; balance: number },
): BillPaymentRow[] {
  const { key } = asked;
  if (rows.find((row) => row.key === key)?.code !== asked.code) return rows;
  const rest = Math.max(0, total - tendered(typedRows(rows).filter((row) => row.key !== key)));
  const amount = Math.min(voucher.balance, rest);
  return rows.map((row) => (row.key === key ? { ...row, code: voucher.code, amount, proposed: false } : row));
}

/** A voucher whose code stands there, but that pays nothing yet: nobody has looked at what is left on it. */
export const isUnchecked = ({ mode, code, amount }: BillPaymentRow): boolean =>
  mode === 'VOUCHER' && amount === null && code.trim() !== '';

/** What plainly does not add up. The server has the last word on balances, points and vouchers. */
export function paymentWarnings(rows: BillPaymentRow[], total: number, customer: PreviewCustomer | null) {
  const { short, excess } = paymentBalance(rows, total);
  const warnings: PaymentWarning[] = [];
  if (short > 0) warnings.push({ kind: 'short', amount: short });
  if (excess > 0) warnings.push({ kind: 'excess', amount: excess });

  if (customer && tendered(rows, 'ADVANCE') > Math.max(0, customer.balances.ADVANCE)) {
    warnings.push({ kind: 'overAdvance', amount: customer.balances.ADVANCE });
  }
  if (customer && tendered(rows, 'CREDIT_NOTE') > Math.max(0, customer.balances.CREDIT_NOTE)) {
    warnings.push({ kind: 'overCreditNote', amount: customer.balances.CREDIT_NOTE });
  }

  const points = tendered(rows, 'LOYALTY') / pointValue(customer);
  const max = customer?.loyalty.maxRedeemable ?? 0;
  if (!Number.isInteger(points) || (customer && points > max)) warnings.push({ kind: 'pointsBad', max });

  if (rows.some((row) => row.mode === 'VOUCHER' && (row.amount ?? 0) > 0 && !row.code.trim())) {
    warnings.push({ kind: 'voucherCode' });
  }
  return warnings;
}

export const takesReference = (mode: TenderMode) => ['UPI', 'CARD', 'BANK', 'CHEQUE'].includes(mode);
export const takesBankAccount = (mode: TenderMode) => takesReference(mode) && mode !== 'CARD';

/** The rows that hold money. What was typed for an earlier mode of a row, and is now hidden, is not sent. */
export function toPayments(rows: BillPaymentRow[]): Tender[] {
  return rows
    .map(({ mode, amount, txnRef, bankAccountId, code }) => ({
      mode,
      amount: amount ?? 0,
      txnRef: (takesReference(mode) && txnRef.trim()) || null,
      bankAccountId: (takesBankAccount(mode) && bankAccountId) || null,
      code: mode === 'VOUCHER' ? code.trim().toUpperCase() : null,
    }))
    .filter((payment) => payment.amount > 0);
}
