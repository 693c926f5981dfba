import type { CreditNote } from '@mirvo/domain/api/creditNotes.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { creditNotes, creditNoteSource } from './records.ts';

/** Puts credit into the customer's account, from which any later bill can spend it. */
export function keepAsBalance(shop: ShopContext, note: CreditNote, customerId: string, amount: number): void {
  const noteCode = note.noBill ? 'CN_ISSUED_NOBILL' : 'CN_ISSUED';
  const source: JournalSource = { ...creditNoteSource(note), noteCode, noteParams: { invoiceNo: note.invoiceNo } };
  customerLedger.post(shop, source, { partyId: customerId, account: 'CREDIT_NOTE', type: 'CN_ISSUED', amount });
}

/** When the new bill of an exchange is cancelled, the credit that paid for it returns to its note. */
export function giveCreditBack(shop: ShopContext, exchangeInvoiceId: string): void {
  const note = creditNotes.first(shop, { where: { exchangeInvoiceId } });
  if (!note) return;
  const { id, customerId, usedOnExchange: amount } = note;
  if (customerId) keepAsBalance(shop, note, customerId, amount);
  const freed = customerId ? { balanceAmount: note.balanceAmount + amount } : { unsettled: amount };
  creditNotes.update(shop, id, { usedOnExchange: 0, ...freed });
  shop.emit('creditNote.changed', { id });
}
