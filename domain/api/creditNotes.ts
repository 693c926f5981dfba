/*
 * Describes a credit note once, in full, and cuts the smaller answers out of it with lists of
 * member names. Each exported list is both a runtime value and the source of a `Pick` type, so
 * code that copies members by the list and the type it promises change together. Lines are handled
 * the same way as notes. The list, page and print views build on these cuts, and the return
 * reports further down reuse the line and note members.
 */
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
import type { GstParts } from '../gst.ts';
import type { PaymentMode } from '../paymentModes.ts';
import { INVOICE_STATUSES } from '../saleStatuses.ts';
import type { BillPrintCustomer } from './billPrint.ts';
import { dateRange } from './fields.ts';
import { documentListQuery, type Invoice, type InvoiceStatus } from './invoices.ts';
import type { Shop, ShopSettings } from './shop.ts';

/** The record of pairs taken back, which every exchange or return makes. Each answer holds the members listed for it. */
export interface CreditNote extends GstParts {
  id: string;
  number: string;
  date: string;
  createdAt: string;
  status: InvoiceStatus;
  kind: CreditNoteKind;
  /** The reason that most of its pairs came back for. */
  reason: ReturnReason;
  /** Only when the customer is on file. */
  customerId?: string | null;
  customer?: BillPrintCustomer | null;
  noBill: boolean;
  invoiceNo?: string | null;
  invoiceDate?: string | null;
  withinWindow: boolean;
  exchangeInvoiceNo?: string | null;

  taxMode: TaxMode;
  interState: boolean;
  priceInclusive: boolean;
  placeOfSupply?: string | null;
  pairs: number;
  /** Only with GST. */
  slabs?: GstSlabTotal[] | null;
  roundOff: number;
  total: number;

  /** Where the credit went: these five add up to `total`. */
  usedOnExchange: number;
  udhaarAdjusted: number;
  refundAmount: number;
  /**
   * The credit left to the customer when the note was made. With a total of 900, of which 500 went
   * on the exchange, 100 against udhaar and 200 as refund, this is 100 if `unsettled` is 0.
   */
  balanceAmount: number;
  /** Credit that a cancelled exchange bill gave back, with no customer to keep it for. */
  unsettled: number;
  refunds?: { mode: PaymentMode; amount: number }[] | null;
  loyaltyReversed: number;

  staffName: string;
  notes?: string | null;
  cancelledAt?: string | null;
  cancelledByName?: string | null;
  cancelReason?: string | null;
}

/**
 * A name added here reaches the list row, the page and the print at once. `as const` keeps the
 * names as literals; as plain strings they could not serve as keys for `Pick`.
 */
const OF_EVERY_NOTE = [
  'number',
  'date',
  'status',
  'kind',
  'customer',
  'pairs',
  'total',
  'usedOnExchange',
  'udhaarAdjusted',
  'refundAmount',
  'balanceAmount',
] as const;
/**
 * Shared by the page and the print but not by the list row, which therefore carries no tax
 * amounts.
 */
const OF_WHOLE_NOTES = [
  ...OF_EVERY_NOTE,
  'invoiceDate',
  'taxMode',
  'interState',
  'taxable',
  'cgst',
  'sgst',
  'igst',
  'roundOff',
  'refunds',
  'staffName',
  'notes',
] as const;
export const NOTE_ROW_MEMBERS = [...OF_EVERY_NOTE, 'id', 'reason', 'invoiceNo', 'exchangeInvoiceNo'] as const;
/**
 * The one list of the three with `unsettled`, so only the page has all five parts that add up to
 * `total`. The bill numbers are left out because `CreditNoteView` brings them in `invoice` and
 * `exchangeInvoice`.
 */
export const NOTE_PAGE_MEMBERS = [
  ...OF_WHOLE_NOTES,
  'id',
  'reason',
  'customerId',
  'noBill',
  'withinWindow',
  'unsettled',
  'loyaltyReversed',
  'createdAt',
  'cancelledByName',
  'cancelledAt',
  'cancelReason',
] as const;
/**
 * Has neither `id` nor `reason`, so a print layout cannot link back to the note or show a reason
 * for the whole; each printed line has its own reason.
 */
export const NOTE_PRINT_MEMBERS = [
  ...OF_WHOLE_NOTES,
  'invoiceNo',
  'exchangeInvoiceNo',
  'placeOfSupply',
  'priceInclusive',
  'slabs',
] as const;

export type PrintedCreditNote = Pick<CreditNote, (typeof NOTE_PRINT_MEMBERS)[number]>;

/**
 * A missing `balanceLeft` means that no count is kept, which is not the same as 0, where
 * everything is spent.
 */
export interface CreditNoteRow extends Pick<CreditNote, (typeof NOTE_ROW_MEMBERS)[number]> {
  /** The part of `balanceAmount` that the customer has not spent yet, from a server that keeps count. */
  balanceLeft?: number | null;
}

export interface CreditNoteLine extends GstParts {
  lineNo: number;
  articleNo: string;
  name: string;
  colour: string;
  size: string;
  hsn?: string | null;
  qty: number;
  paidPerPair: number;
  /** The rate of the bill that the pair was sold on. */
  gstRateBp: number;
  total: number;
  reason: ReturnReason;
  condition: ReturnCondition;
}

/**
 * `taxable` is not here: the print and the register add it themselves, and the page lines go
 * without it.
 */
const OF_EVERY_LINE = [
  'articleNo',
  'name',
  'colour',
  'size',
  'qty',
  'gstRateBp',
  'cgst',
  'sgst',
  'igst',
  'total',
  'reason',
] as const;
export const NOTE_PAGE_LINE_MEMBERS = [...OF_EVERY_LINE, 'lineNo', 'paidPerPair', 'condition'] as const;
export const NOTE_PRINT_LINE_MEMBERS = [...OF_EVERY_LINE, 'hsn', 'paidPerPair', 'taxable'] as const;
export const REGISTER_LINE_MEMBERS = [...OF_EVERY_LINE, 'condition', 'taxable'] as const;

export type PrintedCreditNoteLine = Pick<CreditNoteLine, (typeof NOTE_PRINT_LINE_MEMBERS)[number]>;

export const creditNoteListQuery = documentListQuery.extend({ status: z.enum(INVOICE_STATUSES).optional() });

export interface CreditNoteList {
  rows: CreditNoteRow[];
  total: number;
  /** Only for those who may see totals. */
  sums?: CreditNoteSums | null;
}

/** Over the notes that are not cancelled. */
export type CreditNoteSums = Record<'activeCount' | 'total' | 'pairs' | 'exchange' | 'refund' | 'balance', number>;

export interface CreditNoteView {
  creditNote: Pick<CreditNote, (typeof NOTE_PAGE_MEMBERS)[number]>;
  lines: Pick<CreditNoteLine, (typeof NOTE_PAGE_LINE_MEMBERS)[number]>[];
  /**
   * Carries the id as well as the number, unlike the plain `invoiceNo` of a list row.
   */
  invoice?: Pick<Invoice, 'id' | 'number'> | null;
  exchangeInvoice?: Pick<Invoice, 'id' | 'number' | 'status'> | null;
  customerBalance: number;
}

export interface CreditNotePrintView {
  creditNote: PrintedCreditNote;
  lines: PrintedCreditNoteLine[];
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

/**
 * The figures for the whole range are only pairs, value and reasons; sold pairs and the two rates
 * exist per article and per brand.
 */
export interface ArticleReturns extends Pick<ReturnFigures, 'pairs' | 'value' | 'reasons'> {
  articles: (ReturnFigures & { articleId: string; articleNo: string; name: string; brand?: string | null })[];
  brands: (ReturnFigures & { brandId?: string | null; brand?: string | null })[];
}

export const returnRegisterQuery = dateRange.extend({
  kind: z.enum(CREDIT_NOTE_KINDS).optional(),
  reason: z.enum(RETURN_REASONS).optional(),
});
export type ReturnRegisterFilter = z.infer<typeof returnRegisterQuery>;

/**
 * One row for each line, with the note's own members repeated on it. A note with three lines gives
 * three rows, so counting rows does not give `totals.notes`; count distinct `creditNoteId` values
 * instead. `total` and `reason` come from the line, not from the note.
 */
export interface ReturnRegisterRow
  extends
    Pick<CreditNoteLine, (typeof REGISTER_LINE_MEMBERS)[number]>,
    Pick<CreditNote, 'number' | 'kind' | 'date' | 'invoiceNo' | 'noBill' | 'withinWindow'> {
  lineId: string;
  creditNoteId: string;
  /** Who had sold the pair. */
  salesmanName?: string | null;
}

export interface ReturnRegister {
  rows: ReturnRegisterRow[];
  totals: Record<'notes' | 'pairs' | 'cgst' | 'sgst' | 'igst' | 'total', number>;
}

/** The three values are only for staff who may see totals. */
export interface SalesmanReturns {
  salesmanId?: string | null;
  salesmanName?: string | null;
  soldPairs: number;
  soldValue?: number | null;
  returnedPairs: number;
  returnedValue?: number | null;
  returnRateBp: number;
  netPairs: number;
  netValue?: number | null;
  reasons: ReturnReasons;
}

/**
 * Used for the whole settlement and again for each kind in `byKind`, so the two can be compared
 * member by member.
 */
type NoteSums = Record<'notes' | 'pairs' | 'total', number>;

export interface CreditSettlement extends NoteSums {
  late: number;
  noBill: number;
  exchange: number;
  credit: number;
  refund: number;
  udhaarAdjusted: number;
  /**
   * A payment mode may be missing here, so add it up with a fallback of 0.
   */
  refundByMode: Partial<Record<PaymentMode, number>>;
  /**
   * Not partial, unlike `refundByMode`: an entry is required for each kind, even when its sums are
   * 0.
   */
  byKind: Record<CreditNoteKind, NoteSums>;
}
