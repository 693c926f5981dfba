import type { DocumentCustomer } from '@mirvo/domain/api/customers.ts';
import type {
  Estimate,
  EstimateLine,
  Invoice,
  InvoiceLine,
  InvoicePayment,
  PrintedInvoiceLine,
} from '@mirvo/domain/api/invoices.ts';
import type { LineItem } from '@mirvo/domain/api/journals.ts';
import type { BillHold, LostSale } from '@mirvo/domain/api/sales.ts';
import type { BillTotals } from '@mirvo/domain/billCalculator.ts';
import type { ArticleStatus } from '@mirvo/domain/footwear.ts';
import type { GstSplit } from '@mirvo/domain/gst.ts';
import type { ArticleKind } from '@mirvo/domain/masters.ts';
import type { OfferKind } from '@mirvo/domain/offerTerms.ts';
import type { PricedSale, PricingSettings } from '@mirvo/domain/salePricing.ts';
import { collection } from '#core/collection.ts';

/** Copies of the customer's fields, for lists to search in. */
interface Searchable {
  customer: DocumentCustomer | null;
  customerName: string | null;
  customerPhone: string | null;
}

/** A line of a bill or an estimate, with all that it was priced from. */
export interface SaleDocumentLine
  extends
    Required<EstimateLine>,
    LineItem,
    GstSplit,
    Required<Pick<InvoiceLine, 'bucket' | 'salesmanName'>>,
    Pick<PrintedInvoiceLine, 'oldMrp'> {
  /** On the sticker; `unitPrice` is lower for clearance and seconds. */
  mrp: number;
  gross: number;
  /** `lineDiscount` is made of these two. */
  manualDiscount: number;
  offerDiscount: number;
  offerId: string | null;
  /** The same for lines of a bill that an offer priced together. A wholesale bill has none. */
  bundle?: number;
  salesmanId: string | null;
}

export interface BilledLine extends SaleDocumentLine, Required<Omit<InvoiceLine, 'offerName'>> {
  brandId: string | null;
  categoryId: string | null;
  articleKind: ArticleKind;
  articleStatus: ArticleStatus;
  familyMemberId: string | null;
  /** When the size had last come into stock, which is its age for incentives. */
  stockedOn: string | null;
  /** Its size was the smallest or the biggest of its article. Older lines lack it. */
  oddSize?: boolean;
  /** Of the whole line. */
  cost?: number;
  /** On pairs taken for others of their article: the offer that those were bought with, if any. */
  swappedUnder?: OfferKind | null;
}

export interface StoredPayment extends Required<InvoicePayment> {
  bankAccountId: string | null;
}

export interface StoredInvoice extends Required<Omit<Invoice, 'cost' | 'customer'>>, BillTotals, Searchable {
  cost?: number;
  offerDiscount: number;
  estimateId: string | null;
  cashierId: string;
  salesmanId: string | null;
  payments: StoredPayment[];
  /** Kept, like each line's `returnedQty`, by whoever takes pairs of the bill back. */
  creditNotes: { id: string; number: string; date: string; total: number }[];
  printed: boolean;
  /** What the shop was to the tax office on that day. Older bills lack it. */
  gstMode?: PricingSettings['gstMode'];
  /** What the customer was promised, whatever the shop allows by now. Older bills lack it. */
  exchangeDays?: number;
}

/** Lines stand apart from their bills, with its date and status, so that sales can be summed by anything on them. */
export interface StoredInvoiceLine extends BilledLine, Pick<StoredInvoice, 'date' | 'status' | 'kind' | 'customerId'> {
  invoiceId: string;
}

export interface StoredEstimate extends Required<Omit<Estimate, 'customer' | 'lines' | 'totals'>>, Searchable {
  totals: Pick<PricedSale, 'taxMode' | 'interState' | 'priceInclusive' | 'offers'> &
    Pick<BillTotals, 'cgst' | 'sgst' | 'igst' | 'slabs'>;
  lines: SaleDocumentLine[];
  billDiscount: number;
  couponCode: string | null;
  cancelReason: string | null;
}

export interface StoredHold extends Required<BillHold> {
  staffId: string;
  customerId: string | null;
  customerPhone: string | null;
  pairs: number;
  cart: Record<string, unknown>;
  /** The device that asked for the cart. */
  openedOn?: string;
}

export const invoices = collection<StoredInvoice>('invoices', {
  what: 'invoice',
  // The first sums bills without reading them, and the last tells whether there was ever one with GST.
  indexes: [['date', 'status', 'total', 'pairs'], 'customerId', 'number', 'cancelledAt', ['taxMode', 'date']],
});

export const invoiceLines = collection<StoredInvoiceLine>('invoiceLines', {
  // The third tells when an article was last sold.
  indexes: ['invoiceId', 'date', ['articleId', 'status', 'returnedQty', 'date'], 'variantId', 'familyMemberId'],
});

/** Numbers of a bill series that carry no bill. */
export const voidedNumbers = collection<
  Pick<StoredInvoice, 'id' | 'number' | 'series' | 'fyCode' | 'serial' | 'date'> & { reason: string }
>('voidedNumbers');

export const estimates = collection<StoredEstimate>('estimates', { what: 'estimate', indexes: ['date'] });

export const holds = collection<StoredHold>('holds');

/** Whoever is on file by the number that they left is told at the one that they have by then. */
export type StoredLostSale = LostSale & { customerId?: string | null; createdAt?: string };

export const lostSales = collection<StoredLostSale>('lostSales', { what: 'lostSale', indexes: ['date'] });
