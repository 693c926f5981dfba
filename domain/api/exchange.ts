import { z } from 'zod';
import type { GstSlabTotal, TaxMode } from '../billCalculator.ts';
import { RETURN_CONDITIONS, RETURN_REASONS, SETTLE_CHOICES, type SettleChoice } from '../exchange.ts';
import type { BillPrintCustomer } from './billPrint.ts';
import type { CreditNote } from './creditNotes.ts';
import { bookDate, id, optionalText, orNull, paise, queryCount } from './fields.ts';
import type { Invoice, InvoiceLine } from './invoices.ts';
import type { LineItem } from './journals.ts';
import { payment, tender } from './payments.ts';
import type { PairShortage } from './sales.ts';

export interface ExchangeWindow {
  /** NONE in a shop that allows no exchange. */
  status: 'WITHIN' | 'EXPIRED' | 'NONE';
  days: number;
  daysLeft: number;
  lastDay: string;
}

export interface ReturnableLine extends LineItem, Pick<InvoiceLine, 'qty' | 'returnedQty' | 'bucket'> {
  lineId: string;
  mrp: number;
  returnable: number;
  paidPerPair: number;
  /** The pair whose barcode found the bill. */
  matched: boolean;
  warranty: { status: 'NONE' | 'ACTIVE' | 'OVER'; till?: string | null };
}

export interface ReturnableBill {
  invoice: Pick<Invoice, 'id' | 'number' | 'date' | 'kind' | 'status' | 'pairs' | 'total' | 'locationId'> & {
    customer?: BillPrintCustomer | null;
  };
  returnablePairs: number;
  window: ExchangeWindow;
  /** The caller may take a pair back late without an approval. */
  canOverrideWindow: boolean;
  lines: ReturnableLine[];
}

export const findBillQuery = z.object({
  number: optionalText(200),
  code: optionalText(200),
  mobile: optionalText(200),
  limit: queryCount(12, 50),
});

export interface FoundBills {
  bills: ReturnableBill[];
}

/** A line of the bill, or, without a bill, a pair and the price to credit for it. */
const returnLine = z.object({
  invoiceLineId: id.optional(),
  variantId: id.optional(),
  unitPrice: paise.optional(),
  qty: z.int().min(1).max(99_999),
  condition: z.enum(RETURN_CONDITIONS),
  reason: z.enum(RETURN_REASONS),
});
export type ReturnLine = z.infer<typeof returnLine>;

export const exchangeRequest = z.object({
  invoiceId: id.optional(),
  returns: z.array(returnLine).max(500),
  /** Counts only when the bill names nobody. */
  customerId: id.optional(),
  newLines: z.array(z.object({ variantId: id, qty: z.int().min(1).max(9999) })).max(100),
  settle: z.enum(SETTLE_CHOICES),
});
export type ExchangeRequest = z.infer<typeof exchangeRequest>;

export const commitExchangeRequest = exchangeRequest.extend({
  id,
  newInvoiceId: id.optional(),
  notes: optionalText(300),
  payments: z.array(tender).max(20).default([]),
  dueDate: orNull(bookDate),
  refund: z.array(payment).max(5).default([]),
  /** The total of the new bill that the cashier was shown. */
  expectTotal: paise.optional(),
});
export type CommitExchangeRequest = z.input<typeof commitExchangeRequest>;
export type ExchangeCommit = z.output<typeof commitExchangeRequest>;

export interface ExchangeSettlement {
  /** What the pairs coming back are worth, and what the new ones cost. */
  credit: number;
  newTotal: number;
  toPay: number;
  /** Credit beyond the new pairs goes first against the bill's udhaar, and the rest to one of the other two. */
  udhaarAdjusted: number;
  refund: number;
  balance: number;
  /** Whatever is chosen: what may be given back in money, and what would be kept as a credit note. */
  refundable?: number;
  keepable?: number;
  needsCustomer: boolean;
  settle: SettleChoice;
}

export type ExchangeApprovalKind = 'EXCHANGE_WINDOW' | 'RETURN';

export interface ExchangePreview {
  settlement: ExchangeSettlement;
  credit: { pairs: number; gst: number; slabs: Pick<GstSlabTotal, 'rateBp'>[] };
  taxMode: TaxMode;
  /** The new bill, with a line for each of `newLines`. */
  exchange?: { lines: { total: number }[]; totals: { total: number }; shortages: PairShortage[] } | null;
  approvals: { kind: ExchangeApprovalKind }[];
  noBill: boolean;
  locationId?: string | null;
}

export const BOOKED_NOTE_MEMBERS = [
  'id',
  'number',
  'customer',
  'customerId',
  'refundAmount',
  'balanceAmount',
  'udhaarAdjusted',
] as const;

export interface ExchangeResult {
  creditNote: Pick<CreditNote, (typeof BOOKED_NOTE_MEMBERS)[number]>;
  /** A plain return has none, or one without its bill. */
  exchange?: {
    invoice?: (Pick<Invoice, 'id' | 'number' | 'moneyPaid'> & { customer?: BillPrintCustomer | null }) | null;
    lines?: Pick<InvoiceLine, 'name' | 'colour' | 'size'>[] | null;
  } | null;
}
