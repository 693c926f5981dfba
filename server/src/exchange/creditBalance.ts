import { totalOf } from '#core/dayBook.ts';
import { standing, type JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { creditNotes, creditNoteSource, type StoredCreditNote } from './records.ts';

/** What the customer's account says of a note. */
export const aboutReturn = ({ noBill, invoiceNo }: Pick<StoredCreditNote, 'noBill' | 'invoiceNo'>) =>
  ({ noteCode: noBill ? 'CN_ISSUED_NOBILL' : 'CN_ISSUED', noteParams: { invoiceNo } }) as const;

/** Puts credit into the customer's account, from which any later bill can spend it. */
export function keepAsBalance(shop: ShopContext, note: StoredCreditNote, customerId: string, amount: number): void {
  const source: JournalSource = { ...creditNoteSource(note), ...aboutReturn(note) };
  customerLedger.post(shop, source, { partyId: customerId, account: 'CREDIT_NOTE', type: 'CN_ISSUED', amount });
}

/** When the new bill of an exchange is cancelled, the credit that paid for it returns to its note. */
export function giveCreditBack(shop: ShopContext, exchangeInvoiceId: string): void {
  const note = creditNotes.first(shop, { where: { exchangeInvoiceId } });
  if (!note) return;
  const { id, customerId, usedOnExchange: amount } = note;
  if (customerId) keepAsBalance(shop, note, customerId, amount);
  const freed = customerId ? { balanceAmount: note.balanceAmount + amount } : { unsettled: amount };
  creditNotes.update(shop, id, { usedOnExchange: 0, moneyOnExchange: 0, ...freed });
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
