import { z } from 'zod';
import type { BillTotals, GstSlabTotal, TaxMode } from '../billCalculator.ts';
import { CUSTOMER_KINDS, type CustomerKind } from '../customers.ts';
import type { GstAmounts } from '../gst.ts';
import type { AppliedOffer } from '../offers.ts';
import type { TenderMode } from '../paymentModes.ts';
import { ESTIMATE_STATUSES, INVOICE_STATUSES } from '../saleStatuses.ts';
import type { BillPrintCustomer } from './billPrint.ts';
import type { DocumentCustomer } from './customers.ts';
import { id, isoDate, optionalText, queryCount, queryFlag, requiredText } from './fields.ts';
import type { Shop, ShopSettings } from './shop.ts';

export type InvoiceStatus = (typeof INVOICE_STATUSES)[number];
export type EstimateStatus = (typeof ESTIMATE_STATUSES)[number];

/** What every answer says about a line of a bill or an estimate: the article is as it was on that day. */
export interface DocumentLine {
  articleNo: string;
  name: string;
  colour: string;
  size: string;
  qty: number;
  unitPrice: number;
  /** The cashier's discount and that of the offers. */
  lineDiscount: number;
  billDiscountShare: number;
  gstRateBp: number;
  total: number;
  offerName?: string | null;
}
export const LINE_MEMBERS = [
  'articleNo',
  'name',
  'colour',
  'size',
  'qty',
  'unitPrice',
  'lineDiscount',
  'billDiscountShare',
  'gstRateBp',
  'total',
  'offerName',
] as const;

/** What the printed line adds. */
export interface PrintedLine extends DocumentLine {
  hsn?: string | null;
  taxable: number;
}
export const PRINTED_LINE_MEMBERS = [...LINE_MEMBERS, 'hsn', 'taxable'] as const;

export interface InvoiceLine extends DocumentLine {
  id: string;
  salesmanName?: string | null;
  bucket: 'GOOD' | 'SECONDS';
  returnedQty: number;
  warrantyTill?: string | null;
}
export const INVOICE_LINE_MEMBERS = [
  ...LINE_MEMBERS,
  'id',
  'salesmanName',
  'bucket',
  'returnedQty',
  'warrantyTill',
] as const;

export interface PrintedInvoiceLine extends PrintedLine, Pick<InvoiceLine, 'bucket' | 'warrantyTill'> {
  oldMrp: boolean;
}
export const PRINTED_INVOICE_LINE_MEMBERS = [...PRINTED_LINE_MEMBERS, 'bucket', 'warrantyTill', 'oldMrp'] as const;

export interface InvoicePayment {
  id: string;
  mode: TenderMode;
  /** Cash is what stayed in the drawer, after the change. */
  amount: number;
  txnRef?: string | null;
  voucherCode?: string | null;
  points?: number | null;
}

/** A bill. Each answer holds the members listed for it. */
export interface Invoice extends Omit<BillTotals, 'gst'> {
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
  originalInvoiceId?: string | null;
  customerId?: string | null;
  customer?: BillPrintCustomer | null;
  /** A GST state code. */
  placeOfSupply?: string | null;
  taxMode: TaxMode;
  interState: boolean;
  priceInclusive: boolean;
  manualDiscount: number;
  offers: AppliedOffer[];
  couponCode?: string | null;
  /** Only for staff who may see cost, and only when every line has one. */
  cost?: number | null;
  /** By mode, in the order of the payments. */
  paid: Partial<Record<TenderMode, number>>;
  /** The part of the total that was paid in money. */
  moneyPaid: number;
  cashReceived: number;
  changeReturned: number;
  udhaarAmount: number;
  dueDate?: string | null;
  loyaltyEarned: number;
  cashierName: string;
  /** Of the first line that has one. */
  salesmanName?: string | null;
  notes?: string | null;
  cancelledAt?: string | null;
  cancelledByName?: string | null;
  cancelReason?: string | null;
}

export const SAVED_INVOICE_MEMBERS = [
  'id',
  'number',
  'total',
  'changeReturned',
  'customerId',
  'series',
  'fyCode',
  'serial',
] as const;
export interface SavedInvoice {
  invoice: Pick<Invoice, (typeof SAVED_INVOICE_MEMBERS)[number]>;
}

export const INVOICE_ROW_MEMBERS = [
  'id',
  'number',
  'date',
  'customer',
  'pairs',
  'total',
  'paid',
  'udhaarAmount',
  'salesmanName',
  'status',
] as const;
export type InvoiceRow = Pick<Invoice, (typeof INVOICE_ROW_MEMBERS)[number]>;

const OF_WHOLE_INVOICES = [
  'number',
  'date',
  'status',
  'offline',
  'customer',
  'taxMode',
  'pairs',
  'gross',
  'taxable',
  'charges',
  'slabs',
  'offers',
  'roundOff',
  'total',
  'changeReturned',
  'udhaarAmount',
  'dueDate',
  'loyaltyEarned',
  'cashierName',
  'salesmanName',
  'notes',
] as const;
export const INVOICE_PAGE_MEMBERS = [
  ...OF_WHOLE_INVOICES,
  'id',
  'kind',
  'originalInvoiceId',
  'customerId',
  'manualDiscount',
  'cost',
  'createdAt',
  'cancelledByName',
  'cancelledAt',
  'cancelReason',
] as const;
export const INVOICE_PRINT_MEMBERS = [
  ...OF_WHOLE_INVOICES,
  'interState',
  'priceInclusive',
  'placeOfSupply',
  'discount',
  'cgst',
  'sgst',
  'igst',
  'couponCode',
  'cashReceived',
] as const;

export type InvoicePage = Omit<Pick<Invoice, (typeof INVOICE_PAGE_MEMBERS)[number]>, 'slabs' | 'offers' | 'charges'> & {
  /** Within `taxable`, where a server tells them. */
  charges?: number;
  slabs: Pick<GstSlabTotal, 'rateBp' | 'gst'>[];
  offers: Pick<AppliedOffer, 'id' | 'name' | 'amount'>[];
};

export interface InvoiceView {
  invoice: InvoicePage;
  lines: InvoiceLine[];
  payments: InvoicePayment[];
  /** A server may tell a note's credit as its `amount`. */
  creditNotes: { id: string; number: string; date?: string | null; total?: number | null; amount?: number | null }[];
}

export const invoicePrintQuery = z.object({ record: queryFlag });

export interface InvoicePrintView {
  invoice: Omit<Pick<Invoice, (typeof INVOICE_PRINT_MEMBERS)[number]>, 'offers'> & {
    offers: Pick<AppliedOffer, 'name' | 'amount'>[];
  };
  lines: PrintedInvoiceLine[];
  payments: Pick<InvoicePayment, 'mode' | 'amount' | 'txnRef' | 'voucherCode'>[];
  copy: 'ORIGINAL' | 'DUPLICATE';
  amountInWords?: string | null;
  original?: { number: string } | null;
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
  rows: InvoiceRow[];
  total: number;
  /** Over the bills that are not cancelled; `pairs` and `total` only for staff who may see totals. */
  sums: { activeCount: number; pairs?: number; total?: number };
}

export const billsByPairQuery = z.object({ code: requiredText(200), limit: queryCount(10, 50) });

export interface BillsByPair {
  bills: { invoice: Pick<Invoice, 'id' | 'number' | 'date' | 'total' | 'customer'>; line: { id: string } }[];
}

export interface InvoiceCancellation {
  /** Udhaar of the bill that had been collected already, now held as the customer's advance. */
  excessToAdvance: number;
}

/** Each may be missing: a shop without it charges GST, within the state, on prices that include it. */
export interface EstimateTotals extends Partial<GstAmounts> {
  taxMode?: TaxMode | null;
  interState?: boolean | null;
  priceInclusive?: boolean | null;
  slabs?: GstSlabTotal[] | null;
  offers?: Pick<AppliedOffer, 'name' | 'amount'>[] | null;
}

export interface EstimateLine extends PrintedLine {
  lineNo: number;
}
export const ESTIMATE_LINE_MEMBERS = [...PRINTED_LINE_MEMBERS, 'lineNo'] as const;

export interface Estimate extends Pick<
  BillTotals,
  'pairs' | 'gross' | 'discount' | 'taxable' | 'gst' | 'roundOff' | 'total'
> {
  id: string;
  number: string;
  date: string;
  validTill?: string | null;
  status: EstimateStatus;
  customerId?: string | null;
  customer?: BillPrintCustomer | null;
  totals?: EstimateTotals | null;
  lines?: EstimateLine[] | null;
  notes?: string | null;
  staffName?: string | null;
  /** Once billed. */
  invoiceId?: string | null;
  invoiceNo?: string | null;
}

export const ESTIMATE_ROW_MEMBERS = [
  'id',
  'number',
  'date',
  'customer',
  'pairs',
  'total',
  'validTill',
  'status',
] as const;
export type EstimateRow = Pick<Estimate, (typeof ESTIMATE_ROW_MEMBERS)[number]>;

export const estimateListQuery = documentListQuery.extend({ status: z.enum(ESTIMATE_STATUSES).optional() });

export interface EstimateList {
  rows: EstimateRow[];
  total: number;
}

export interface EstimateConversion {
  estimate: {
    id: string;
    number: string;
    customer?: (Pick<DocumentCustomer, 'id' | 'name'> & Omit<BillPrintCustomer, 'name' | 'address'>) | null;
  };
  cart: {
    lines: {
      variantId: string;
      qty: number;
      discount?: number | null;
      /** What the discount came off, for each pair. The price may have changed since. */
      unitPrice?: number | null;
      oldMrp?: boolean | null;
      bucket?: 'GOOD' | 'SECONDS' | null;
      salesmanId?: string | null;
    }[];
    billDiscount?: number | null;
    couponCode?: string | null;
    notes?: string | null;
  };
  /** The cart at today's prices: a line for each of its own. */
  preview: { lines: { articleId: string }[] };
  priceChanged: boolean;
}
