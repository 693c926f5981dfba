import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { CommitExchangeRequest, ExchangePreview, ExchangeSettlement } from '@mirvo/domain/api/exchange.ts';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { SettleChoice } from '@mirvo/domain/exchange.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';

export const EXCHANGE_PAY_MODES = ['CASH', 'UPI', 'CARD', 'UDHAAR'] as const;

/** How the cashier means to settle the difference. */
export interface SettlementChoices {
  customer: Customer | null;
  settle: SettleChoice | null;
  payMode: (typeof EXCHANGE_PAY_MODES)[number];
  split: boolean;
  dueDate: string;
  refundMode: PaymentMode;
  notes: string;
}

export const FIRST_CHOICES: SettlementChoices = {
  customer: null,
  settle: null,
  payMode: 'CASH',
  split: false,
  dueDate: '',
  refundMode: 'CASH',
  notes: '',
};

/** Until the cashier chooses, credit is kept for a customer who is known and refunded to one who is not. */
export function settleChoice(
  chosen: SettleChoice | null,
  refundAllowed: boolean,
  customerKnown: boolean,
): SettleChoice {
  if (!refundAllowed) return 'CREDIT';
  return chosen ?? (customerKnown ? 'CREDIT' : 'REFUND');
}

export interface Outcome {
  kind: 'pay' | 'refund' | 'credit' | 'even';
  amount: number;
}

export function exchangeOutcome({ toPay, refund, balance }: ExchangeSettlement): Outcome {
  if (toPay > 0) return { kind: 'pay', amount: toPay };
  if (refund > 0) return { kind: 'refund', amount: refund };
  return balance > 0 ? { kind: 'credit', amount: balance } : { kind: 'even', amount: 0 };
}

/** What the payment dialog took. */
export interface SplitPayment {
  payments: Tender[];
  dueDate: string | null;
}

/** The money of the posting, as the cashier was shown it. */
export function moneyFields(
  { settlement: { toPay, refund }, exchange }: ExchangePreview,
  { payMode, dueDate, refundMode }: SettlementChoices,
  split?: SplitPayment,
): Pick<CommitExchangeRequest, 'payments' | 'dueDate' | 'refund' | 'expectTotal'> {
  const quick = { payments: [{ mode: payMode, amount: toPay }], dueDate: payMode === 'UDHAAR' ? dueDate : null };
  return {
    ...(toPay > 0 && (split ?? quick)),
    ...(refund > 0 && { refund: [{ mode: refundMode, amount: refund }] }),
    ...(exchange && { expectTotal: exchange.totals.total }),
  };
}
