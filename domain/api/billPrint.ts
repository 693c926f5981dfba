import type { GstSplit } from '../gst.ts';
import type { Paper, PrintLanguage } from '../print.ts';

/** Money is in paise and dates are yyyy-mm-dd throughout. */
export interface BillPrintLine {
  articleNo: string;
  name: string;
  colour: string;
  size: string;
  hsn?: string | null;
  qty: number;
  /** The unit price that the line was sold at. */
  mrp: number;
  /** Manual, offer and the line's share of the bill discount together. */
  discount: number;
  taxable: number;
  gstRateBp: number;
  total: number;
  offerName?: string | null;
  warrantyTill?: string | null;
  seconds?: boolean | null;
  oldMrp?: boolean | null;
}

export interface BillPrintCustomer {
  name?: string | null;
  phone?: string | null;
  gstin?: string | null;
  stateCode?: string | null;
  address?: string | null;
  city?: string | null;
}

export interface BillPrintSlab extends GstSplit {
  rateBp: number;
}

export interface BillPrintPayment {
  mode: string;
  amount: number;
  txnRef?: string | null;
}

/** One bill or estimate as printed. The outbox stores these, so a new field must be optional. */
export interface BillPrintDocument {
  kind: 'INVOICE' | 'ESTIMATE';
  number: string;
  date: string;
  copy: 'ORIGINAL' | 'DUPLICATE';
  cancelled?: boolean | null;
  offline?: boolean | null;
  taxMode: 'GST' | 'NONE';
  interState: boolean;
  priceInclusive: boolean;
  customer?: BillPrintCustomer | null;
  placeOfSupply?: string | null;
  lines: BillPrintLine[];
  pairs: number;
  gross: number;
  discount: number;
  taxable: number;
  cgst: number;
  sgst: number;
  igst: number;
  charges: number;
  roundOff: number;
  total: number;
  slabs: BillPrintSlab[];
  offers: { name: string; amount: number }[];
  couponCode?: string | null;
  payments: BillPrintPayment[];
  cashReceived?: number | null;
  changeReturned?: number | null;
  udhaarAmount?: number | null;
  dueDate?: string | null;
  loyaltyEarned?: number | null;
  /** As the server wrote it; without one the sheet layout writes its own. */
  amountInWords?: string | null;
  salesmanName?: string | null;
  cashierName?: string | null;
  /** The number of the bill that this one exchanges. */
  exchangeAgainst?: string | null;
  notes?: string | null;
  validTill?: string | null;
}

export interface BillPrintShop {
  name: string;
  legalName?: string | null;
  gstin?: string | null;
  address?: string | null;
  city?: string | null;
  state?: string | null;
  stateCode?: string | null;
  pincode?: string | null;
  phone?: string | null;
  email?: string | null;
}

export interface BillPrintOptions {
  paper: Paper;
  lang: PrintLanguage;
  logoUrl?: string | null;
  upiId?: string | null;
  terms?: string | null;
  exchangePolicy?: string | null;
  composition: boolean;
  shop: BillPrintShop;
}

/** What an offline bill keeps so that it prints again without the server. Its logo address carries no token. */
export interface BillPrintRecord {
  doc: BillPrintDocument;
  opts: Omit<BillPrintOptions, 'paper'>;
  paper?: Paper | null;
}
