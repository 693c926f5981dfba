/*
 * Cancels a credit note and takes back what it caused: claims, returned pairs, payments, ledger
 * entries and loyalty points. cancelCreditNote first checks status, day, tax reporting and
 * approval, then marks the note and makes sure its credit is unspent, and only then reverses the
 * bookings. The reversals share one source built from the note, with the reason as its text. Last
 * come the note's lines, the invoice's own list of notes, the audit entry and the event.
 */
import { reopenClaims } from '#claims/returnedClaims.ts';
import { audit } from '#core/audit.ts';
import { requireOpenDay, reversePayments } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { isParty } from '#customers/records.ts';
import { requireUnreported } from '#gst/returnsDue.ts';
import { reversePoints } from '#offers/loyalty.ts';
import { invoices } from '#sales/records.ts';
import { creditNoteLines, creditNotes, creditNoteSource, type StoredCreditNote } from './records.ts';
import { handPairsOutAgain } from './returnedPairs.ts';

function requireUnspent(
  shop: ShopContext,
  { number, exchangeInvoiceId, customerId, balanceAmount }: StoredCreditNote,
): void {
  const exchangeBill = invoices.find(shop, exchangeInvoiceId);
  if (exchangeBill?.status === 'ACTIVE') throw refusal('CREDIT_NOTE_USED', { number, invoiceNo: exchangeBill.number });
  // A party that has spent the credit owes it from now on.
  if (customerId && isParty(shop, customerId)) return;
  // A negative balance counts as 0, and so does a note without a customer. With 300 available, a
  // note with a balance of 500 is refused, while one with a balance of 0 passes.
  const available = customerId ? Math.max(0, customerLedger.balances(shop, customerId).CREDIT_NOTE) : 0;
  if (available < balanceAmount) throw refusal('CREDIT_NOTE_USED', { number, available, needed: balanceAmount });
}

/** Reverses everything that the note booked, as of today. The note keeps its number and its figures. */
export function cancelCreditNote(shop: ShopContext, id: string, reason: string): void {
  const { status, date, number, total: amount, taxMode } = creditNotes.get(shop, id);
  if (status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  // The note leaves the returns of its own day, so that day must still be open to whoever cancels.
  requireOpenDay(shop, date);
  requireUnreported(shop, { date, taxed: taxMode === 'GST' }, 'CREDIT_NOTE_REPORTED');
  // Staff without the cancelBill right need an approval, which is asked for with the amount,
  // number and reason.
  if (!shop.special('cancelBill')) shop.requireApproval('DELETE', { amount, number, reason });
  const note = creditNotes.update(shop, id, {
    status: 'CANCELLED',
    cancelledAt: shop.now,
    cancelledByName: shop.staff.name,
    cancelReason: reason,
  });
  // Has to come before customerLedger.reverse, which changes the ledger that this check reads its
  // balance from.
  requireUnspent(shop, note);
  reopenClaims(shop, note);

  const source = { ...creditNoteSource(note), note: reason };
  const lines = creditNoteLines.list(shop, { where: { creditNoteId: id } });
  handPairsOutAgain(shop, note, lines);
  reversePayments(shop, source);
  customerLedger.reverse(shop, source, 'CANCEL_REVERSAL');
  reversePoints(shop, source);
  for (const line of lines) creditNoteLines.put(shop, { ...line, status: 'CANCELLED' });
  // The invoice holds its own list of credit notes, so the cancelled one is taken out there too. A
  // note whose invoice is not found skips this.
  const invoice = invoices.find(shop, note.invoiceId);
  if (invoice) invoices.put(shop, { ...invoice, creditNotes: invoice.creditNotes.filter((other) => other.id !== id) });

  audit(shop, 'CREDIT_NOTE_CANCEL', { number: note.number, reason }, { entity: 'creditNote', entityId: id });
  shop.emit('creditNote.cancelled', { id });
}
