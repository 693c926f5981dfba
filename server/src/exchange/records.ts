import type { CreditNote, CreditNoteLine } from '@mirvo/domain/api/creditNotes.ts';
import type { DocumentCustomer } from '@mirvo/domain/api/customers.ts';
import type { LineItem } from '@mirvo/domain/api/journals.ts';
import type { GstSlabTotal } from '@mirvo/domain/billCalculator.ts';
import type { GstSplit } from '@mirvo/domain/gst.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import type { PricingSettings } from '@mirvo/domain/salePricing.ts';
import { collection } from '#core/collection.ts';
import type { JournalSource } from '#core/journal.ts';

export interface StoredCreditNote extends Required<CreditNote> {
  gst: number;
  locationId: string;
  invoiceId: string | null;
  exchangeInvoiceId: string | null;
  customer: DocumentCustomer | null;
  slabs: GstSlabTotal[];
  refunds: { mode: PaymentMode; amount: number }[];
  /** Copies of the customer's fields, for lists to search in. */
  customerName: string | null;
  customerPhone: string | null;
  staffId: string;
  printed: boolean;
  /** What of `usedOnExchange` the customer had paid in money; all of it unless said. */
  moneyOnExchange?: number;
  /** What the shop was to the tax office when the pairs were sold, or took them back without a bill. Older notes lack it. */
  gstMode?: PricingSettings['gstMode'];
  /** The claim that it settled. */
  claimId?: string;
}

export interface ReturnedLine extends Required<CreditNoteLine>, LineItem, GstSplit {
  invoiceLineId: string | null;
  brandId: string | null;
  categoryId: string | null;
  /** Of the whole line. */
  cost: number;
  /** Who had sold the pair. */
  salesmanId: string | null;
  salesmanName: string | null;
  /** What the line would have come to, where a claim gave less for a pair that came back. */
  worth?: number;
}

/** Like a bill's, the lines stand apart with their note's date and status, so that returns can be summed by anything. */
export interface StoredCreditNoteLine
  extends ReturnedLine, Pick<StoredCreditNote, 'date' | 'status' | 'invoiceId' | 'customerId'> {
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

export const creditNoteSource = ({ id, number }: Pick<StoredCreditNote, 'id' | 'number'>): JournalSource => ({
  refType: 'creditNote',
  refId: id,
  refNo: number,
});
