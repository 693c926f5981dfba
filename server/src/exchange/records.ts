import type { CreditNote, CreditNoteLine } from '@mirvo/domain/api/creditNotes.ts';
import { collection } from '#core/collection.ts';
import type { JournalSource } from '#core/journal.ts';

export interface StoredCreditNote extends CreditNote {
  /** Copies of the customer's fields, for lists to search in. */
  customerName: string | null;
  customerPhone: string | null;
  printed: boolean;
}

/** Like a bill's, the lines stand apart with their note's date and status, so that returns can be summed by anything. */
export interface StoredCreditNoteLine
  extends CreditNoteLine, Pick<CreditNote, 'date' | 'status' | 'invoiceId' | 'customerId'> {
  id: string;
  creditNoteId: string;
}

export const creditNotes = collection<StoredCreditNote>('creditNotes', {
  what: 'creditNote',
  indexes: ['date', 'invoiceId', 'exchangeInvoiceId', 'customerId'],
});

export const creditNoteLines = collection<StoredCreditNoteLine>('creditNoteLines', {
  indexes: ['creditNoteId', 'invoiceId', 'date'],
});

export const creditNoteSource = ({ id, number }: Pick<CreditNote, 'id' | 'number'>): JournalSource => ({
  refType: 'creditNote',
  refId: id,
  refNo: number,
});
