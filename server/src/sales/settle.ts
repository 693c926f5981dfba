/*
 * Takes the tenders offered for a bill, books each one where its mode belongs and returns the
 * figures the invoice keeps. settleBill works out the change and checks the amounts before
 * anything is booked. lessChange then takes the change off the cash, and book sends what remains
 * of each tender to the day book, the voucher, the loyalty points or the customer ledger. The
 * details that book answers are merged by paymentRow into the stored payment, and the totals are
 * summed from those rows.
 */
import { randomUUID } from 'node:crypto';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import { isMoneyMode, type TenderMode } from '@mirvo/domain/paymentModes.ts';
import { bookPayments, requireCashWithinLimit, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { StoredCustomer } from '#customers/records.ts';
import { redeemPoints } from '#offers/loyalty.ts';
import { redeemVoucher } from '#offers/vouchers.ts';
import type { StoredInvoice, StoredPayment } from './records.ts';

/**
 * The keys serve as both tender mode and ledger account, so they must match the modes that reach
 * the last branch of book.
 */
const BALANCES = {
  ADVANCE: { type: 'ADVANCE_USED', tooLow: 'ADVANCE_INSUFFICIENT' },
  CREDIT_NOTE: { type: 'CN_USED', tooLow: 'CREDIT_NOTE_INSUFFICIENT' },
} as const;

interface Bill {
  total: number;
  /** The part of the total that pairs coming back in an exchange have paid already. */
  credit?: number;
  /**
   * With null here, only money and voucher tenders can be booked; the other modes are refused.
   */
  customer: StoredCustomer | null;
  tenders: readonly Tender[];
  dueDate: string | null;
}

type Settlement = Pick<
  StoredInvoice,
  'paid' | 'moneyPaid' | 'cashReceived' | 'changeReturned' | 'udhaarAmount' | 'dueDate'
> & { payments: StoredPayment[] };

const inMode = (rows: readonly Pick<Tender, 'mode' | 'amount'>[], mode: TenderMode) =>
  totalOf(rows.filter((row) => row.mode === mode));

/** The tenders as they are kept: the change comes off the cash, first row first. */
function lessChange(tenders: readonly Tender[], change: number): Tender[] {
  // With change of 150 and cash rows of 100 and 200, the first row gives 100 and is dropped, and
  // the second gives 50 and stays as 150.
  let toGive = change;
  return tenders.flatMap((tender) => {
    const given = tender.mode === 'CASH' ? Math.min(toGive, tender.amount) : 0;
    toGive -= given;
    return given < tender.amount ? { ...tender, amount: tender.amount - given } : [];
  });
}

/** Books one tender where it belongs, and answers what the bill keeps about it besides the amount. */
function book(
  shop: ShopContext,
  source: JournalSource,
  { customer, dueDate }: Bill,
  tender: Tender,
): Partial<StoredPayment> {
  const { mode, amount, txnRef = null, bankAccountId = null } = tender;
  if (isMoneyMode(mode)) {
    const party = { partyName: customer?.name, customerId: customer?.id };
    bookPayments(shop, source, {
      direction: 'IN',
      category: 'SALE',
      payments: [{ mode, amount, txnRef, bankAccountId }],
      ...party,
    });
    // For cash, a reference sent along reaches the day book but not the stored payment, which
    // keeps its nulls.
    return mode === 'CASH' ? {} : { txnRef, bankAccountId };
  }
  if (mode === 'VOUCHER') return { voucherCode: redeemVoucher(shop, source, tender.code, amount) };
  if (!customer) throw refusal('CUSTOMER_REQUIRED');
  if (mode === 'LOYALTY') return { points: redeemPoints(shop, source, customer.id, amount) };

  // Read again for each tender, after the ones before it have been posted.
  const balance = customerLedger.balances(shop, customer.id)[mode];
  const line = { partyId: customer.id, account: mode };
  if (mode === 'UDHAAR') {
    // Without the right a sale is refused here, but one entered after the fact goes on and needs
    // an approval below.
    if (!shop.afterTheFact) requireRight(shop, ['udhaar', 'create']);
    const { kind, creditLimit } = customer;
    // Reaching the limit is allowed: with a limit of 10000 and a balance of 8000, 2000 passes and
    // 2001 is over. A null limit means none.
    const isOver = kind === 'WHOLESALE' && creditLimit !== null && balance + amount > creditLimit;
    if (!shop.can('udhaar', 'create') || isOver)
      shop.requireApproval('CREDIT_LIMIT', { amount, customer: customer.name });
    customerLedger.post(shop, source, { ...line, type: 'SALE_CREDIT', amount, dueDate });
  } else {
    if (amount > balance) throw refusal(BALANCES[mode].tooLow, { available: Math.max(0, balance) });
    // Should the advance turn out not to be theirs, the bill is owed after all, and then no sooner than any other.
    customerLedger.post(shop, source, { ...line, type: BALANCES[mode].type, amount: -amount, dueDate });
  }
  return {};
}

function paymentRow({ mode, amount }: Tender, more: Partial<StoredPayment> = {}): StoredPayment {
  return {
    id: randomUUID(),
    mode,
    amount,
    txnRef: null,
    bankAccountId: null,
    voucherCode: null,
    points: null,
    ...more,
  };
}

/** Takes the payment of a bill. It must come to the total exactly; only cash may be more, and gets change. */
export function settleBill(shop: ShopContext, source: JournalSource, bill: Bill): Settlement {
  // A credit of 800 on a total of 500 counts as 500, so nothing is due and the stored row never
  // exceeds the bill.
  const credit = Math.min(bill.credit ?? 0, bill.total);
  const due = bill.total - credit;
  const offered = totalOf(bill.tenders);
  const cashReceived = inMode(bill.tenders, 'CASH');
  // With 750 due, 500 in cash and 300 by another money mode give 50 change. The same 800 without
  // cash is refused, since 50 is more than the cash received.
  const changeReturned = offered - due;
  if (changeReturned < 0 || changeReturned > cashReceived)
    throw refusal('PAYMENT_MISMATCH', { total: due, paid: offered });
  requireCashWithinLimit(shop, source.date ?? shop.today, bill.customer?.id, cashReceived - changeReturned);

  // The exchange credit only gets a row and is not passed to book. The tenders are booked after
  // the change is off, so the day book sees the cash that stays.
  const payments = [
    ...(credit > 0 ? [paymentRow({ mode: 'CREDIT_NOTE', amount: credit })] : []),
    ...lessChange(bill.tenders, changeReturned).map((tender) => paymentRow(tender, book(shop, source, bill, tender))),
  ];
  const udhaarAmount = inMode(payments, 'UDHAAR');
  return {
    payments,
    paid: Object.fromEntries(payments.map(({ mode }) => [mode, inMode(payments, mode)])),
    moneyPaid: totalOf(payments.filter(({ mode }) => isMoneyMode(mode))),
    cashReceived,
    changeReturned,
    udhaarAmount,
    dueDate: udhaarAmount > 0 ? bill.dueDate : null,
  };
}
