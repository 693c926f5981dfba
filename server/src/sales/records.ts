import type { Estimate, Invoice, InvoiceCreditNote, InvoiceLine, InvoicePayment } from '@mirvo/domain/api/invoices.ts';
import type { BillHold, LostSale } from '@mirvo/domain/api/sales.ts';
import { collection } from '#core/collection.ts';

/** Copies of the customer's fields, for lists to search in. */
interface Searchable {
  customerName: string | null;
  customerPhone: string | null;
}

export interface StoredInvoice extends Invoice, Searchable {
  payments: InvoicePayment[];
  /** Kept, like each line's `returnedQty`, by whoever takes pairs of the bill back. */
  creditNotes: InvoiceCreditNote[];
  printed: boolean;
}

/** Lines stand apart from their bills, with its date and status, so that sales can be summed by anything on them. */
export interface StoredInvoiceLine extends InvoiceLine, Pick<Invoice, 'date' | 'status' | 'kind' | 'customerId'> {
  invoiceId: string;
}

export const invoices = collection<StoredInvoice>('invoices', {
  what: 'invoice',
  indexes: ['date', 'customerId', 'number'],
});

export const invoiceLines = collection<StoredInvoiceLine>('invoiceLines', {
  indexes: ['invoiceId', 'date', 'articleId', 'variantId'],
});

/** Numbers of a bill series that carry no bill. */
export const voidedNumbers = collection<
  Pick<Invoice, 'id' | 'number' | 'series' | 'fyCode' | 'serial' | 'date'> & { reason: string }
>('voidedNumbers');

export const estimates = collection<Estimate & Searchable>('estimates', { what: 'estimate', indexes: ['date'] });

export const holds = collection<BillHold & { cart: Record<string, unknown> }>('holds');

export const lostSales = collection<LostSale>('lostSales', { what: 'lostSale', indexes: ['date'] });
