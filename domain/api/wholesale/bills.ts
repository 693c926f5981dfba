import { z } from 'zod';
import type { HsnSummaryRow, TaxMode } from '../../billCalculator.ts';
import { toLatinDigits } from '../../text.ts';
import { FREIGHT_TERMS } from '../../wholesale.ts';
import type { CustomerBalances, DocumentCustomer } from '../customers.ts';
import { bookDate, id, paise, requiredText } from '../fields.ts';
import type { Invoice, InvoicePayment, InvoiceStatus } from '../invoices.ts';
import { tender } from '../payments.ts';
import type { Sent } from '../sent.ts';
import type { Shop, ShopSettings } from '../shop.ts';

const text = (max: number) => z.string().trim().max(max);

export const transportDetails = z
  .object({
    transporter: text(120),
    lrNo: text(40).transform(toLatinDigits),
    lrDate: bookDate.nullable(),
    cartons: z.int().min(0).max(100_000).nullable(),
    bundles: z.int().min(0).max(100_000).nullable(),
    freight: z.enum(FREIGHT_TERMS).nullable(),
    freightAmount: paise.nullable(),
    vehicleNo: text(20),
    destination: text(120),
    pincode: z.string().regex(/^(\d{6})?$/),
    distanceKm: z.int().min(0).max(4000).nullable(),
    transporterId: text(15),
    ewayBillNo: text(20).transform(toLatinDigits),
  })
  .partial();
export type TransportDetails = z.infer<typeof transportDetails>;

/** Without a `rate` the party's own applies. Rates are per pair, before GST. */
const ofArticle = { articleId: id, colour: requiredText(40), rate: paise.max(10_00_000_00).optional() };

const wholesaleBillLine = z.discriminatedUnion('type', [
  z.object({ type: z.literal('GRID'), ...ofArticle, sizes: z.record(requiredText(10), z.int().min(1).max(99_999)) }),
  z.object({ type: z.literal('SET'), ...ofArticle, setRatioId: id, sets: z.int().min(1).max(9999) }),
  z.object({ type: z.literal('CARTON'), cartonId: id }),
  z.object({ type: z.literal('LOT'), lotId: id }),
]);
export type WholesaleBillLine = z.infer<typeof wholesaleBillLine>;

/** What bills, challans and orders are all entered as. */
export const partyLines = z.object({ customerId: id, lines: z.array(wholesaleBillLine).max(1000) });

export const previewRequest = partyLines.extend({
  charges: paise.optional(),
  chargesGstBp: z.int().min(0).max(2800).optional(),
});
export type PreviewRequest = z.infer<typeof previewRequest>;

export const wholesaleBillRequest = previewRequest.extend({
  id,
  /** What these leave unpaid goes on credit. */
  payments: z.array(tender).max(10).optional(),
  dueDate: bookDate.optional(),
  notes: text(300).optional(),
  transport: transportDetails.optional(),
  expectTotal: paise.optional(),
});
export type WholesaleBillRequest = z.infer<typeof wholesaleBillRequest>;

export interface SavedBill {
  invoice: Pick<Invoice, 'id' | 'number' | 'total'>;
}

/** `taxable` is the value of the pairs alone, so that it adds up to the total with the taxes and the charges. */
export type BillFigures = Pick<Invoice, 'taxable' | 'cgst' | 'sgst' | 'igst' | 'charges' | 'roundOff' | 'total'>;

export interface Packing {
  pairs: number;
  sets: number;
  cartons: number;
}

export interface Shortage {
  articleNo: string;
  colour: string;
  size: string;
  available: number;
  wanted: number;
}

export interface CreditCheck {
  needsApproval: boolean;
  reasons: ('OVER_LIMIT' | 'OVERDUE')[];
  over: number;
  daysOverdue: number;
}

export interface WholesalePreview {
  /** `profit` is for staff who may see cost, and only when every pair has one. */
  totals: BillFigures & { pairs: number; profit?: number };
  pack: Omit<Packing, 'pairs'>;
  taxMode: TaxMode;
  interState: boolean;
  customer: { balances: CustomerBalances };
  /** For a bill of which nothing is paid now. */
  credit: CreditCheck;
  dueDate: string;
  shortages: Shortage[];
}

/** The party as a document keeps it. Its id stands beside it. */
export type DocumentParty = Sent<Omit<DocumentCustomer, 'id'>>;

/** The pairs of one article and colour at one rate: a line of a document as it is shown and printed. */
export interface WholesaleLineGroup {
  articleNo: string;
  colour: string;
  name: string;
  hsn?: string | null;
  notes: string[];
  sizes: Record<string, number>;
  pairs: number;
  rate: number;
  amount: number;
}

export interface GroupedLines {
  sizeColumns: string[];
  groups: WholesaleLineGroup[];
}

export interface WholesaleInvoice
  extends
    BillFigures,
    Pick<
      Invoice,
      'id' | 'number' | 'date' | 'customerId' | 'taxMode' | 'interState' | 'placeOfSupply' | 'notes' | 'cancelReason'
    > {
  status: InvoiceStatus | 'VOID';
  customer: DocumentParty;
  extra?: { salesOrderNo?: string | null; challanNo?: string | null } | null;
}

export interface WholesaleBillView extends GroupedLines {
  invoice: WholesaleInvoice;
  packing: Packing;
  transport?: TransportDetails | null;
  agentName?: string | null;
  payments: InvoicePayment[];
  credit: { amount: number; dueDate?: string | null; outstanding: number; partyOutstanding: number };
  eway: { required: boolean; thresholdPaise: number; ewayBillNo?: string | null };
  shop: Shop;
}

export interface WholesaleBillPrintView extends WholesaleBillView {
  invoice: WholesaleInvoice & { discount?: number | null; hsn: HsnSummaryRow[] };
  copy: 'ORIGINAL' | 'DUPLICATE';
  amountInWords?: string | null;
  settings: Pick<ShopSettings, 'invoiceLanguage' | 'invoiceTerms' | 'upiId' | 'gstMode'> & {
    bankAccounts?: ShopSettings['bankAccounts'] | null;
  };
}

export interface WholesaleBillRow
  extends
    Pick<WholesaleInvoice, 'id' | 'number' | 'status' | 'total' | 'date'>,
    Pick<Invoice, 'pairs' | 'udhaarAmount' | 'dueDate'> {
  customer: Pick<DocumentParty, 'name' | 'city'>;
}

export interface WholesaleBillList {
  rows: WholesaleBillRow[];
  total: number;
  /** Only for staff who may see totals. */
  sums?: { total?: number | null; pairs?: number | null } | null;
}

export const ewayRequest = z.object({
  ids: z.array(id).min(1).max(500),
  all: z.boolean().optional(),
});

export interface EwayExport {
  json: unknown;
  fileName: string;
  /** `missing` names the fields that the portal will still ask for. */
  bills: { number: string; missing: string[] }[];
}
