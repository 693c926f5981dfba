import type { UdhaarRow } from '@mirvo/domain/api/customerMoney.ts';
import type { CustomerLedgerLine } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { KEPT_TYPES, SET_OFF_TYPES } from '@mirvo/domain/journals.ts';
import { OPENING_BILL } from '@mirvo/domain/wholesale.ts';
import { accountItems, type AccountItem } from '#core/accountItems.ts';
import { totalOf } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { creditNotes } from '#exchange/records.ts';
import { invoices } from '#sales/records.ts';
import { partyReceipts } from '#wholesale/records.ts';
import { customers, isParty } from './records.ts';

/** Every line of what a customer owes, in the order of booking. */
const udhaarLines = (shop: ShopContext, customerId: string) =>
  customerLedger.entries.list(shop, { where: { partyId: customerId, account: 'UDHAAR' } });

/**
 * A party's bills against all that it has given, kept as advance or not. So when money turns out not to have come, the
 * bills that it paid are open again, whatever it had been in between.
 */
export function runningAccount(shop: ShopContext, partyId: string): CustomerLedgerLine[] {
  const lines = customerLedger.entries.list(shop, { where: { partyId } });
  // The first of a bill is its own. A cheque for it that bounced later was due on that day.
  const dueDates = new Map(lines.toReversed().flatMap(({ refId, dueDate }) => (dueDate ? [[refId, dueDate]] : [])));
  return lines
    .filter(({ type }) => !SET_OFF_TYPES.includes(type))
    .map((line) =>
      line.account === 'UDHAAR' ? line : { ...line, amount: -line.amount, dueDate: dueDates.get(line.refId) ?? null },
    );
}

/** A bill and, if its pairs were swapped for those of others, these too: whoever owes for them owes for the new ones. */
export function billsOfPairs(shop: ShopContext, invoiceId: string | null | undefined): string[] {
  const invoice = invoices.find(shop, invoiceId);
  return invoice ? [invoice.id, ...billsOfPairs(shop, invoice.originalInvoiceId)] : [];
}

/** A party's receipt may name its bills. A return belongs to its own, and a lost advance to what it was made from. */
export function udhaarItems(shop: ShopContext, customerId: string, asOf = shop.today) {
  const receipts = new Map(partyReceipts.list(shop, { where: { customerId } }).map((receipt) => [receipt.id, receipt]));
  const account = isParty(shop, customerId) ? runningAccount(shop, customerId) : udhaarLines(shop, customerId);
  const lines = account.filter(({ date }) => date <= asOf);
  const returned = new Map(
    lines
      .filter(({ type }) => type === 'RETURN_ADJUST')
      .map(({ refId }) => [refId, billsOfPairs(shop, creditNotes.find(shop, refId)?.invoiceId)]),
  );
  const billOf = ({ type, refId }: CustomerLedgerLine) => (type === 'OPENING' ? OPENING_BILL : refId);
  return accountItems<CustomerLedgerLine>(lines, ({ type, refId }, debt, paid) => {
    if (type === 'RETURN_ADJUST') return debt.refId && returned.get(refId)?.includes(debt.refId) ? Infinity : 0;
    if (type === 'SET_OFF') return KEPT_TYPES.includes(debt.type) ? Infinity : 0;
    const meant = (receipts.get(refId ?? '')?.allocations ?? []).filter(({ invoiceId }) => invoiceId === billOf(debt));
    // A bill may be owed in parts, and what was meant for it is less by what the others got.
    return totalOf(meant) - sumOf([...paid], ([{ entry }, share]) => (billOf(entry) === billOf(debt) ? share : 0));
  });
}

const isOwed = ({ open }: AccountItem<CustomerLedgerLine>) => open > 0;

/** The debts that make up a customer's udhaar at the end of a day. */
export const unpaidUdhaar = (shop: ShopContext, customerId: string, asOf?: string) =>
  udhaarItems(shop, customerId, asOf)
    .filter(isOwed)
    .map(({ entry: { type, refId, date, dueDate }, open: amount }) => ({ type, refId, date, dueDate, amount }));

/** The earliest among the amounts that a customer still owes. What has no date is due at once, so no later day is the first. */
export function nextDueDate(shop: ShopContext, customerId: string): string | null {
  const dates = unpaidUdhaar(shop, customerId).map(({ dueDate }) => dueDate ?? '');
  const first = dates.filter(Boolean).toSorted()[0] ?? null;
  return first && first > shop.today && dates.includes('') ? null : first;
}

/** Everybody who owes the shop money, the largest amount first. */
export function udhaarRows(shop: ShopContext): UdhaarRow[] {
  const owing = [...customerLedger.balancesByParty(shop)].filter(([, balances]) => balances.UDHAAR > 0);
  return owing
    .map(([id, { UDHAAR: balance }]) => {
      const { name, phone, altPhone, city, language } = customers.get(shop, id);
      return {
        customer: { id, name, phone, altPhone, city, language },
        balance,
        dueDate: nextDueDate(shop, id),
        lastDate: customerLedger.statement(shop, id).at(-1)?.date ?? shop.today,
      };
    })
    .toSorted((a, b) => b.balance - a.balance);
}
