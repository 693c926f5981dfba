import type { ExchangeSettlement } from '@mirvo/domain/api/exchange.ts';
import { totalOf } from '#core/dayBook.ts';
import { standing } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoices } from '#sales/records.ts';
import { payOtherDues, udhaarToSetOff } from './quoteExchange.ts';
import { creditNotes, creditNoteSource, type StoredCreditNote } from './records.ts';

/** What the customer's account says of a note. */
export const aboutReturn = ({ noBill, invoiceNo }: Pick<StoredCreditNote, 'noBill' | 'invoiceNo'>) =>
  ({ noteCode: noBill ? 'CN_ISSUED_NOBILL' : 'CN_ISSUED', noteParams: { invoiceNo } }) as const;

/** Credit that pays for no new pair sets off udhaar. Any later bill can spend the rest from the customer's account. */
export function bookCredit(
  shop: ShopContext,
  note: StoredCreditNote,
  customerId: string,
  { udhaarAdjusted, balance }: Pick<ExchangeSettlement, 'udhaarAdjusted' | 'balance'>,
): void {
  const { number, invoiceNo } = note;
  const source = creditNoteSource(note);
  customerLedger.post(
    shop,
    { ...source, noteCode: 'CN_ADJUST', noteParams: { number, invoiceNo } },
    { partyId: customerId, account: 'UDHAAR', type: 'RETURN_ADJUST', amount: -udhaarAdjusted },
  );
  customerLedger.post(
    shop,
    { ...source, ...aboutReturn(note) },
    { partyId: customerId, account: 'CREDIT_NOTE', type: 'CN_ISSUED', amount: balance },
  );
}

/** When the new bill of an exchange is cancelled, its credit returns to the note, as if no new pair had been taken. */
export function giveCreditBack(shop: ShopContext, exchangeInvoiceId: string): void {
  const note = creditNotes.first(shop, { where: { exchangeInvoiceId } });
  if (!note) return;
  const { id, customerId, usedOnExchange: amount, moneyOnExchange: money = amount } = note;
  const spent = { usedOnExchange: 0, moneyOnExchange: 0 };
  if (customerId) {
    const owed = udhaarToSetOff(shop, invoices.find(shop, note.invoiceId), money);
    const freed = payOtherDues(shop, customerId, { udhaarAdjusted: owed, balance: amount - owed }, money - owed);
    bookCredit(shop, note, customerId, freed);
    const udhaarAdjusted = note.udhaarAdjusted + freed.udhaarAdjusted;
    creditNotes.update(shop, id, { ...spent, udhaarAdjusted, balanceAmount: note.balanceAmount + freed.balance });
  } else creditNotes.update(shop, id, { ...spent, unsettled: amount });
  shop.emit('creditNote.changed', { id });
}

/** Bills spend a customer's credit as one sum. The oldest goes first, so what is left belongs to the latest notes. */
export function balanceLeft(shop: ShopContext, { id, customerId, balanceAmount, status }: StoredCreditNote): number {
  if (!customerId || balanceAmount === 0 || status === 'CANCELLED') return 0;
  const account = customerLedger.entries.list(shop, { where: { partyId: customerId, account: 'CREDIT_NOTE' } });
  const issued = standing(account).filter((entry) => entry.type === 'CN_ISSUED');
  const later = issued.slice(issued.findLastIndex((entry) => entry.refId === id)).filter((entry) => entry.refId !== id);
  return Math.max(0, Math.min(balanceAmount, totalOf(account) - totalOf(later)));
}
