import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { BankAccount } from '@mirvo/domain/api/shop.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { PAYMENT_MODES, type PaymentMode } from '@mirvo/domain/paymentModes.ts';

/** A payment while it is being typed. */
export interface PaymentRow {
  mode: PaymentMode;
  amount: number | null;
  txnRef: string;
  bankAccountId: string;
}

export function newPaymentRow(amount: number | null = null, mode: PaymentMode = 'CASH'): PaymentRow {
  return { mode, amount, txnRef: '', bankAccountId: '' };
}

/** What a form starts with: one row of cash, holding the amount when there is one to propose. */
export function openingPaymentRows(amount?: number | null): PaymentRow[] {
  return [newPaymentRow(amount != null && amount > 0 ? amount : null)];
}

/** Adds an empty row in the first mode that no row uses yet. */
export function splitPayment(rows: readonly PaymentRow[]): PaymentRow[] {
  const unused = PAYMENT_MODES.find((mode) => rows.every((row) => row.mode !== mode));
  return [...rows, newPaymentRow(null, unused)];
}

export function sumPayments(rows: readonly { amount: number | null }[]): number {
  return sumOf(rows, (row) => row.amount ?? 0);
}

/** The rows that hold money. A row switched to cash keeps its hidden reference and account, but never sends them. */
export function cleanPaymentRows(rows: readonly PaymentRow[]): Payment[] {
  return rows
    .map(({ mode, amount, txnRef, bankAccountId }) => ({
      mode,
      amount: amount ?? 0,
      txnRef: mode === 'CASH' ? null : txnRef.trim() || null,
      bankAccountId: mode === 'CASH' ? null : bankAccountId || null,
    }))
    .filter((payment) => payment.amount > 0);
}

export function bankAccountLabel({ name, accountLast4 }: Pick<BankAccount, 'name' | 'accountLast4'>): string {
  return accountLast4 ? `${name} ··${accountLast4}` : name;
}
