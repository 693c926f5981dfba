import type { Tender } from '@mirvo/domain/api/payments.ts';
import { sumPayments } from '#topics/payments/paymentRows.ts';
import { cleanWholesalePaymentRows, type WholesalePaymentRow } from '../kit/paymentRows.ts';

export interface PaymentChoice {
  terms: 'credit' | 'now';
  rows: WholesalePaymentRow[];
  useAdvance: boolean;
}

/** How a bill's total falls to money, the party's advance and credit. A bill wholly on credit names no payments. */
export function splitBillPayment({ terms, rows, useAdvance }: PaymentChoice, total: number, advance: number) {
  const paidNow = terms === 'now';
  const advanceUsed = paidNow && useAdvance ? Math.min(advance, total) : 0;
  const paid = paidNow ? sumPayments(rows) + advanceUsed : 0;
  const onCredit = Math.max(0, total - paid);
  const tenders: Tender[] = [
    ...cleanWholesalePaymentRows(rows),
    { mode: 'ADVANCE', amount: advanceUsed },
    { mode: 'UDHAAR', amount: onCredit },
  ];
  const payments = paid > 0 ? tenders.filter((tender) => tender.amount > 0) : undefined;
  return { total, advance, advanceUsed, paid, onCredit, payments };
}
