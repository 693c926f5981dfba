import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { unlessBlank } from '#ui/typedText.ts';

export interface WholesalePaymentRow {
  /** Tells the rows apart on screen, and is never sent. */
  key: number;
  mode: PaymentMode;
  amount: number | null;
  txnRef: string;
}

/** Above the keys of rows that were typed before a reload. */
let lastKey = Date.now();

export function newWholesalePaymentRow(mode: PaymentMode = 'CASH', amount: number | null = null): WholesalePaymentRow {
  return { key: ++lastKey, mode, amount, txnRef: '' };
}

export function cleanWholesalePaymentRows(rows: readonly WholesalePaymentRow[]): Payment[] {
  return rows.flatMap(({ mode, amount, txnRef }) => (amount ? { mode, amount, txnRef: unlessBlank(txnRef) } : []));
}
