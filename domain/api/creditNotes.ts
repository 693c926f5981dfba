import { z } from 'zod';
import type { GstSlabTotal, TaxMode } from '../billCalculator.ts';
import {
  CREDIT_NOTE_KINDS,
  RETURN_REASONS,
  type CreditNoteKind,
  type ReturnCondition,
  type ReturnReason,
  type ReturnReasons,
} from '../exchange.ts';
import type { GstSplit } from '../gst.ts';
import type { PaymentMode } from '../paymentModes.ts';
import { INVOICE_STATUSES } from '../saleStatuses.ts';
import type { DocumentCustomer } from './customers.ts';
import { dateRange } from './fields.ts';
import { documentListQuery, type Invoice, type InvoiceStatus } from './invoices.ts';
import type { LineItem } from './journals.ts';
import type { Shop, ShopSettings } from './shop.ts';

/** The record of pairs taken back. Every exchange or return makes exactly one. */
export interface CreditNote extends GstSplit {
  id: string;
  number: string;
  date: string;
  createdAt: string;
  status: InvoiceStatus;
  kind: CreditNoteKind;
  /** The reason that most of its pairs came back for. */
  reason: ReturnReason;
  locationId: string;
  customerId: string | null;
  customer: DocumentCustomer | null;
  noBill: boolean;
  invoiceId: string | null;
  invoiceNo: string | null;
  invoiceDate: string | null;
  withinWindow: boolean;
  exchangeInvoiceId: string | null;
  exchangeInvoiceNo: string | null;

  taxMode: TaxMode;
  interState: boolean;
  priceInclusive: boolean;
  placeOfSupply: string | null;
  pairs: number;
  slabs: GstSlabTotal[];
  roundOff: number;
  total: number;

  /** Where the credit went: these five add up to `total`. */
  usedOnExchange: number;
  udhaarAdjusted: number;
  refundAmount: number;
  balanceAmount: number;
  /** Credit that a cancelled exchange bill gave back, with no customer to keep it for. */
  unsettled: number;
  refunds: { mode: PaymentMode; amount: number }[];
  loyaltyReversed: number;

  staffId: string;
  staffName: string;
  notes: string | null;
  cancelledAt: string | null;
  cancelledByName: string | null;
  cancelReason: string | null;
}

export interface CreditNoteLine extends LineItem, GstSplit {
  lineNo: number;
  invoiceLineId: string | null;
  hsn: string | null;
  brandId: string | null;
  categoryId: string | null;
  qty: number;
  paidPerPair: number;
  /** The rate of the bill that the pair was sold on. */
  gstRateBp: number;
  total: number;
  /** Of the whole line; only for staff who may see cost. */
  cost?: number;
  reason: ReturnReason;
  condition: ReturnCondition;
  /** Who had sold the pair. */
  salesmanId: string | null;
  salesmanName: string | null;
}

export const creditNoteListQuery = documentListQuery.extend({ status: z.enum(INVOICE_STATUSES).optional() });

export interface CreditNoteList {
  /** `balanceLeft` is the part of `balanceAmount` that the customer has not spent yet. */
  rows: (CreditNote & { balanceLeft?: number })[];
  total: number;
  /** Only for those who may see totals. */
  sums?: CreditNoteSums;
}

/** Over the notes that are not cancelled. */
export type CreditNoteSums = Record<'activeCount' | 'total' | 'pairs' | 'exchange' | 'refund' | 'balance', number>;

type BillReference = Pick<Invoice, 'id' | 'number' | 'status'>;

export interface CreditNoteView {
  creditNote: CreditNote;
  lines: CreditNoteLine[];
  invoice: BillReference | null;
  exchangeInvoice: BillReference | null;
  customerBalance: number;
}

export interface CreditNotePrintView extends Pick<CreditNoteView, 'creditNote' | 'lines'> {
  shop: Shop;
  settings: ShopSettings;
  copy: 'ORIGINAL' | 'DUPLICATE';
  amountInWords?: string | null;
}

export type ReturnReportRange = z.infer<typeof dateRange>;

export interface ReturnFigures {
  pairs: number;
  value: number;
  soldPairs: number;
  returnRateBp: number;
  sizeShareBp: number;
  reasons: ReturnReasons;
}

export interface ArticleReturns extends Pick<ReturnFigures, 'pairs' | 'value' | 'reasons'> {
  articles: (ReturnFigures & { articleId: string; articleNo: string; name: string; brand: string | null })[];
  brands: (ReturnFigures & { brandId: string | null; brand: string | null })[];
}

export const returnRegisterQuery = dateRange.extend({
  kind: z.enum(CREDIT_NOTE_KINDS).optional(),
  reason: z.enum(RETURN_REASONS).optional(),
});
export type ReturnRegisterFilter = z.infer<typeof returnRegisterQuery>;

export interface ReturnRegisterRow
  extends CreditNoteLine, Pick<CreditNote, 'number' | 'kind' | 'date' | 'invoiceNo' | 'noBill' | 'withinWindow'> {
  lineId: string;
  creditNoteId: string;
}

export interface ReturnRegister {
  rows: ReturnRegisterRow[];
  totals: Record<'notes' | 'pairs' | 'cgst' | 'sgst' | 'igst' | 'total', number>;
}

/** The three values are only for staff who may see totals. */
export interface SalesmanReturns {
  salesmanId: string | null;
  salesmanName: string | null;
  soldPairs: number;
  soldValue?: number;
  returnedPairs: number;
  returnedValue?: number;
  returnRateBp: number;
  netPairs: number;
  netValue?: number;
  reasons: ReturnReasons;
}

type NoteSums = Record<'notes' | 'pairs' | 'total', number>;

export interface CreditSettlement extends NoteSums {
  late: number;
  noBill: number;
  exchange: number;
  credit: number;
  refund: number;
  udhaarAdjusted: number;
  refundByMode: Partial<Record<PaymentMode, number>>;
  byKind: Record<CreditNoteKind, NoteSums>;
}
