import { z } from 'zod';
import type { BillTotals, GstSlabTotal, TaxMode } from '../billCalculator.ts';
import { CUSTOMER_KINDS, type CustomerKind } from '../customers.ts';
import type { ArticleStatus } from '../footwear.ts';
import type { GstSplit } from '../gst.ts';
import type { ArticleKind } from '../masters.ts';
import type { AppliedOffer } from '../offers.ts';
import type { TenderMode } from '../paymentModes.ts';
import { ESTIMATE_STATUSES, INVOICE_STATUSES } from '../saleStatuses.ts';
import type { DocumentCustomer } from './customers.ts';
import { id, isoDate, optionalText, queryCount, queryFlag, requiredText } from './fields.ts';
import type { LineItem } from './journals.ts';
import type { Sale, SalePreview } from './sales.ts';
import type { Shop, ShopSettings } from './shop.ts';

export type InvoiceStatus = (typeof INVOICE_STATUSES)[number];
export type EstimateStatus = (typeof ESTIMATE_STATUSES)[number];

/** A line of a bill or an estimate, with the article as it was on that day. */
export interface DocumentLine extends LineItem, GstSplit {
  lineNo: number;
  hsn: string | null;
  bucket: 'GOOD' | 'SECONDS';
  oldMrp: boolean;
  qty: number;
  /** On the sticker; `unitPrice` is lower for clearance and seconds. */
  mrp: number;
  unitPrice: number;
  gross: number;
  /** `manualDiscount` plus `offerDiscount`. */
  lineDiscount: number;
  manualDiscount: number;
  offerDiscount: number;
  billDiscountShare: number;
  offerId: string | null;
  offerName: string | null;
  gstRateBp: number;
  total: number;
  salesmanId: string | null;
  salesmanName: string | null;
}

export interface InvoiceLine extends DocumentLine {
  id: string;
  brandId: string | null;
  categoryId: string | null;
  articleKind: ArticleKind;
  articleStatus: ArticleStatus;
  familyMemberId: string | null;
  /** When the size had last come into stock, which is its age for incentives. */
  stockedOn: string | null;
  /** Of the whole line; only for staff who may see cost. */
  cost?: number;
  returnedQty: number;
  warrantyTill: string | null;
}

export interface InvoicePayment {
  id: string;
  mode: TenderMode;
  /** Cash is what stayed in the drawer, after the change. */
  amount: number;
  txnRef: string | null;
  bankAccountId: string | null;
  voucherCode: string | null;
  points: number | null;
}

export interface Invoice extends BillTotals {
  id: string;
  number: string;
  series: string;
  fyCode: string;
  serial: number;
  date: string;
  createdAt: string;
  kind: CustomerKind;
  status: InvoiceStatus;
  offline: boolean;
  locationId: string;
  /** The bill that this one was exchanged against. */
  originalInvoiceId: string | null;
  estimateId: string | null;
  customerId: string | null;
  customer: DocumentCustomer | null;
  /** A GST state code. */
  placeOfSupply: string | null;
  taxMode: TaxMode;
  interState: boolean;
  priceInclusive: boolean;
  manualDiscount: number;
  offerDiscount: number;
  offers: AppliedOffer[];
  couponCode: string | null;
  /** Only for staff who may see cost, and only when every line has one. */
  cost?: number;
  /** By mode, in the order of the payments. */
  paid: Partial<Record<TenderMode, number>>;
  /** The part of the total that was paid in money. */
  moneyPaid: number;
  cashReceived: number;
  changeReturned: number;
  udhaarAmount: number;
  dueDate: string | null;
  loyaltyEarned: number;
  cashierId: string;
  cashierName: string;
  /** Of the first line that has one. */
  salesmanId: string | null;
  salesmanName: string | null;
  notes: string | null;
  cancelledAt: string | null;
  cancelledByName: string | null;
  cancelReason: string | null;
}

export interface SavedInvoice {
  invoice: Invoice;
  lines: InvoiceLine[];
  payments: InvoicePayment[];
}

export interface InvoiceCreditNote {
  id: string;
  number: string;
  date: string;
  total: number;
}

export interface InvoiceView extends SavedInvoice {
  creditNotes: InvoiceCreditNote[];
}

export const invoicePrintQuery = z.object({ record: queryFlag });

export interface InvoicePrintView extends SavedInvoice {
  copy: 'ORIGINAL' | 'DUPLICATE';
  amountInWords: string | null;
  original: { id: string; number: string } | null;
  shop: Shop;
  settings: ShopSettings;
}

export const documentListQuery = z.object({
  from: isoDate.optional(),
  to: isoDate.optional(),
  q: optionalText(200),
  page: queryCount(1, 100_000),
  pageSize: queryCount(50, 500),
});

export const invoiceListQuery = documentListQuery.extend({
  article: optionalText(200),
  /** The ten digits of the customer's mobile. */
  mobile: z.string().max(10).optional(),
  salesmanId: id.optional(),
  customerId: id.optional(),
  status: z.enum(INVOICE_STATUSES).optional(),
  kind: z.enum(CUSTOMER_KINDS).optional(),
});

export interface InvoiceList {
  rows: Invoice[];
  total: number;
  /** Over the bills that are not cancelled; `pairs` and `total` only for staff who may see totals. */
  sums: { activeCount: number; pairs?: number; total?: number };
}

export const billsByPairQuery = z.object({ code: requiredText(200), limit: queryCount(10, 50) });

export interface BillsByPair {
  bills: { invoice: Invoice; line: Pick<InvoiceLine, 'id'> }[];
}

export interface InvoiceCancellation {
  invoice: Invoice;
  /** Udhaar of the bill that had been collected already, now held as the customer's advance. */
  excessToAdvance: number;
}

export interface EstimateTotals {
  taxMode: TaxMode;
  interState: boolean;
  priceInclusive: boolean;
  cgst: number;
  sgst: number;
  igst: number;
  slabs: GstSlabTotal[];
  offers: AppliedOffer[];
}

export interface Estimate extends Pick<
  BillTotals,
  'pairs' | 'gross' | 'discount' | 'taxable' | 'gst' | 'roundOff' | 'total'
> {
  id: string;
  number: string;
  date: string;
  validTill: string | null;
  status: EstimateStatus;
  customerId: string | null;
  customer: DocumentCustomer | null;
  totals: EstimateTotals;
  lines: DocumentLine[];
  billDiscount: number;
  couponCode: string | null;
  notes: string | null;
  staffName: string;
  invoiceId: string | null;
  invoiceNo: string | null;
  cancelReason: string | null;
}

export const estimateListQuery = documentListQuery.extend({ status: z.enum(ESTIMATE_STATUSES).optional() });

export interface EstimateList {
  rows: Estimate[];
  total: number;
}

export interface EstimateConversion {
  estimate: Estimate;
  cart: Pick<Sale, 'lines' | 'billDiscount' | 'couponCode' | 'notes'>;
  /** The cart at today's prices. */
  preview: SalePreview;
  priceChanged: boolean;
}
