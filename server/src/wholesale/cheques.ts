/*
 * Keeps the register of parties' cheques and books the money behind them. A cheque that is due
 * gets its receipt when it is entered, a post-dated one when it is deposited, and one that paid a
 * bill at once counts as received under that bill. `receiptNo` tells whether the money is booked
 * already. Later steps pass through `takeStep`, which checks status and date before any money is
 * touched.
 */
import type { BounceRequest, ChequeList, chequeListQuery, ChequeRequest } from '@mirvo/domain/api/wholesale/money.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { CHEQUE_STEPS, type ChequeStatus, type ChequeStep } from '@mirvo/domain/wholesale.ts';
import type { z } from 'zod';
import { audit } from '#core/audit.ts';
import { bookPayments, reversePayments, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { reverseMoneyVoucher } from '#customers/money.ts';
import { customers, moneyVouchers } from '#customers/records.ts';
import { invoiceSource } from '#sales/invoiceViews.ts';
import { invoices, type StoredInvoice } from '#sales/records.ts';
import { getParty } from './parties.ts';
import { bookReceipt } from './receipts.ts';
import { cheques, type StoredCheque } from './records.ts';

const noteOf = ({ chequeNo, bank }: StoredCheque) => ({
  noteCode: 'CHEQUE_RECEIPT' as const,
  noteParams: { chequeNo, bank },
});

/** A cheque is money in hand whatever the party owes, so one above the dues leaves an advance. */
export function receive(shop: ShopContext, cheque: StoredCheque, date: string): StoredCheque {
  // The receipt is booked under the cheque's own id, by which `bounceCheque` finds the voucher to
  // reverse.
  const { id, customerId, amount, chequeNo } = cheque;
  const payments = [{ mode: 'CHEQUE' as const, amount, txnRef: chequeNo }];
  const { number } = bookReceipt(shop, { id, customerId, date, payments, ...noteOf(cheque) });
  return cheques.update(shop, id, { receiptNo: number });
}

/**
 * A bank missing on either side counts as the same, so leaving it out does not get a cheque
 * entered twice.
 */
const sameBank = (one: string | null | undefined, other: string | null | undefined) =>
  !one || !other || one.toLowerCase() === other.toLowerCase();

/** Two people may have the same cheque before them. One that bounced may come again. */
function requireNew(shop: ShopContext, { customerId, chequeNo, amount, bank }: ChequeRequest): void {
  const known = cheques
    .list(shop, { where: { customerId, chequeNo, amount } })
    .some((cheque) => !['BOUNCED', 'CANCELLED'].includes(cheque.status) && sameBank(cheque.bank, bank));
  // A cheque without a number cannot be told from another of the same amount, so it is let
  // through. Those read from a bill may have none.
  if (known && chequeNo) throw refusal('CHEQUE_ALREADY_ENTERED', { chequeNo });
}

function register(shop: ShopContext, request: ChequeRequest, ofBill: Partial<StoredCheque> = {}): StoredCheque {
  const { id, customerId, chequeNo, chequeDate, amount } = request;
  const party = getParty(shop, customerId);
  requireNew(shop, request);
  audit(shop, 'CHEQUE_ADD', { customer: party.name, chequeNo, amount, chequeDate }, { entityId: id });
  // A cheque dated tomorrow is `PDC`, one dated today or earlier `RECEIVED`. `ofBill` comes last,
  // so that its receipt number replaces the null.
  return cheques.insert(shop, {
    ...request,
    bank: request.bank || null,
    note: request.note || null,
    status: chequeDate > shop.today ? 'PDC' : 'RECEIVED',
    statusDate: shop.today,
    bounceCharge: 0,
    receiptNo: null,
    ...ofBill,
  });
}

export function addCheque(shop: ShopContext, request: ChequeRequest): StoredCheque {
  const cheque = register(shop, request);
  // A post-dated cheque is not money yet; `depositCheque` books its receipt.
  return cheque.status === 'PDC' ? cheque : receive(shop, cheque, shop.today);
}

/** A cheque that pays a bill at once may bounce like any other. */
export function registerChequesOf(
  shop: ShopContext,
  { id: invoiceId, number, payments, customerId }: StoredInvoice,
): void {
  for (const { id, mode, amount, txnRef } of payments) {
    // The register is kept by party, so a bill without a customer has no place in it.
    if (mode !== 'CHEQUE' || !customerId) continue;
    // Only letters and digits are kept: "12-34 56" becomes "123456", and a missing reference
    // becomes an empty number.
    const chequeNo = (txnRef ?? '').replace(/[^A-Za-z0-9]/g, '');
    // The cheque takes the id of the payment. When the bill is cancelled, `keepMoney` relies on
    // this to leave the payment out of the money it books besides the cheques.
    const cheque = { id, customerId, chequeNo, chequeDate: shop.today, amount };
    // The bill's number stands as the receipt, which keeps `depositCheque` from booking the same
    // money again.
    register(shop, cheque, { invoiceId, receiptNo: number });
  }
}

function takeStep(shop: ShopContext, id: string, step: ChequeStep, date: string, remark?: string): StoredCheque {
  const before = cheques.get(shop, id);
  const { from, to } = CHEQUE_STEPS[step];
  if (!from.includes(before.status)) throw refusal('CHEQUE_STATUS_INVALID');
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  // Money cannot go back before the day it came in.
  if (step === 'bounce' && date < before.statusDate) throw refusal('DATE_INVALID');
  // A remark is added behind the earlier note and does not replace it.
  const note = [before.note, remark].filter(Boolean).join(' · ') || null;
  // A step noted under an earlier date must not open the days before the receipt to a bounce.
  const statusDate = before.receiptNo && date < before.statusDate ? before.statusDate : date;
  // With a receipt and a status date of the 10th, a deposit noted for the 8th keeps the 10th.
  // Without a receipt it takes the 8th.
  const after = cheques.update(shop, id, { status: to, statusDate, note });
  const { customerId, chequeNo, amount, chequeDate } = after;
  const customer = customers.get(shop, customerId).name;
  const details = { action: `CHEQUE_${step.toUpperCase()}`, entityId: id, before, after };
  audit(shop, 'CHEQUE_ADD', { customer, chequeNo, amount, chequeDate }, details);
  return after;
}

export function depositCheque(shop: ShopContext, id: string, date: string): StoredCheque {
  const cheque = takeStep(shop, id, 'deposit', date);
  // For a post-dated cheque the money comes in on the day of deposit, not on the day it was
  // entered.
  return cheque.receiptNo ? cheque : receive(shop, cheque, date);
}

/**
 * Nothing is booked on clearing, as the money was counted with the receipt.
 */
export const clearCheque = (shop: ShopContext, id: string, date: string) => takeStep(shop, id, 'clear', date);

export const removeCheque = (shop: ShopContext, id: string, reason: string) =>
  takeStep(shop, id, 'cancel', shop.today, reason);

/** The bill that the cheque had paid at once is owed from now on. */
function leaveUnpaid(shop: ShopContext, source: JournalSource, { customerId, chequeNo, amount }: StoredCheque): void {
  const payments = [{ mode: 'CHEQUE' as const, amount, txnRef: chequeNo }];
  const partyName = customers.get(shop, customerId).name;
  // Two entries are needed: this one takes the money out of the day's sales again, and the ledger
  // entry below makes the party owe it.
  bookPayments(shop, source, { direction: 'OUT', category: 'SALE', payments, customerId, partyName });
  // The amount falls due on the day of the bounce, as the caller puts that date in the source.
  const dueDate = source.date ?? shop.today;
  customerLedger.post(shop, source, {
    partyId: customerId,
    account: 'UDHAAR',
    type: 'VOUCHER_CANCEL',
    amount,
    dueDate,
  });
}

/** Undoes the cheque's receipt, which opens its bills again, and adds the bank's charge to the party's dues. */
export function bounceCheque(shop: ShopContext, id: string, { date, charge, note }: BounceRequest): StoredCheque {
  // This comes first, so that a wrong status or date is refused before anything is reversed.
  const cheque = takeStep(shop, id, 'bounce', date, note);
  const told = { ...noteOf(cheque), date, note: note ?? null };
  const source = { ...told, refType: 'cheque', refId: id, refNo: cheque.receiptNo };
  // A cheque that paid a bill at once is undone through the bill, one with its own receipt through
  // the voucher. After its bill is cancelled, a cheque has lost its `invoiceId` and goes the
  // second way.
  const bill = invoices.find(shop, cheque.invoiceId);
  const voucher = moneyVouchers.find(shop, id);
  // `told` is spread last, so the entry bears the date and note of the bounce instead of the
  // bill's.
  if (bill) leaveUnpaid(shop, { ...invoiceSource(bill), ...told }, cheque);
  if (voucher) reverseMoneyVoucher(shop, voucher, told);
  // Once, a cheque's receipt had no voucher and stood under the cheque itself.
  reversePayments(shop, source);
  customerLedger.reverse(shop, source, 'VOUCHER_CANCEL');
  const line = { partyId: cheque.customerId, amount: charge };
  // The charge is posted after the reversal because both use the same source. A cheque of 5000
  // with a charge of 200 leaves the party owing 5200 more.
  customerLedger.post(shop, source, { ...line, account: 'UDHAAR', type: 'BOUNCE_CHARGE' });
  return cheques.update(shop, id, { bounceCharge: charge });
}

export function listCheques(shop: ShopContext, query: z.output<typeof chequeListQuery>): ChequeList {
  const { customerId, status, from, to } = query;
  // The status is left out of this search on purpose: the totals need the cheques of every status,
  // and only the rows are narrowed to the one asked for.
  const all = cheques.list(shop, {
    where: { customerId, chequeDate: { from, to } },
    orderBy: '-chequeDate',
    newestFirst: true,
  });
  const parties = customers.byId(
    shop,
    all.map((cheque) => cheque.customerId),
  );
  const sum = (of: ChequeStatus) => totalOf(all.filter((cheque) => cheque.status === of));
  // A cheque is due for deposit once its date is reached while it is still `PDC`. One dated three
  // days ahead has 3 days to go. Cancelled cheques appear among the rows but in none of the
  // totals.
  return {
    rows: all
      .filter((cheque) => !status || cheque.status === status)
      .map(({ statusDate: _statusDate, ...cheque }) => ({
        ...cheque,
        customerName: parties.get(cheque.customerId)?.name ?? '',
        dueForDeposit: cheque.status === 'PDC' && cheque.chequeDate <= shop.today,
        daysToDate: daysBetween(shop.today, cheque.chequeDate),
      })),
    totals: {
      pdc: sum('PDC'),
      inHand: sum('RECEIVED'),
      deposited: sum('DEPOSITED'),
      cleared: sum('CLEARED'),
      bounced: sum('BOUNCED'),
    },
  };
}
