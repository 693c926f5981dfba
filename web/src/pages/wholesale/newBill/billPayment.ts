import type { CustomerBalances } from '@mirvo/domain/api/customers.ts';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import { sumPayments } from '#topics/payments/paymentRows.ts';
import { cleanWholesalePaymentRows, type WholesalePaymentRow } from '../kit/paymentRows.ts';

export interface PaymentChoice {
  terms: 'credit' | 'now';
  rows: WholesalePaymentRow[];
  /** The one row holds all that is to pay, whatever that becomes, until another amount is typed. */
  paidWhole?: boolean;
  useAdvance: boolean;
}

/**
 * How a bill's total falls to money, to what the shop holds of the party, and to credit. The server takes what it holds
 * before it gives credit, so a bill that is not paid now names no payments.
 */
export function splitBillPayment(
  { terms, rows: typed, paidWhole, useAdvance }: PaymentChoice,
  total: number,
  { ADVANCE: advance, CREDIT_NOTE: credit }: Pick<CustomerBalances, 'ADVANCE' | 'CREDIT_NOTE'>,
) {
  const paidNow = terms === 'now';
  const advanceUsed = paidNow && useAdvance ? Math.min(advance, total) : 0;
  const held = Math.max(0, advance - advanceUsed + credit);
  const whole = Math.max(0, total - advanceUsed - held) || null;
  const rows = paidWhole ? typed.map((row) => ({ ...row, amount: whole })) : typed;
  const paid = paidNow ? sumPayments(rows) + advanceUsed : 0;
  const unpaid = Math.max(0, total - paid);
  const setOff = Math.min(unpaid, held);
  const tenders: Tender[] = [
    ...cleanWholesalePaymentRows(rows),
    { mode: 'ADVANCE', amount: advanceUsed },
    { mode: 'UDHAAR', amount: unpaid },
  ];
  const payments = paid > 0 ? tenders.filter((tender) => tender.amount > 0) : undefined;
  return { total, rows, advance, advanceUsed, paid, setOff, onCredit: unpaid - setOff, payments };
}
