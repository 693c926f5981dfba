/*
 * Gives the shapes of the figures for the two GST returns, GSTR-1 and GSTR-3B, and of the problems
 * found in them. GSTR-1 is built from `TaxPart` rows, whose heads may be missing, while the 3B
 * totals always carry all three.
 */
import type { Sent } from './sent.ts';

/**
 * Tax between states falls under `igst`, and tax within one is split between the other two: 5% of
 * 100000 is 5000, or 2500 and 2500.
 */
interface TaxHeads {
  igst: number;
  cgst: number;
  sgst: number;
}

export interface TaxRow extends TaxHeads {
  taxable: number;
}

/** A missing head counts 0. */
export type TaxPart = Sent<TaxRow, keyof TaxHeads>;

export interface GstProblem {
  code: string;
  detail?: string | null;
  number?: string | null;
  date?: string | null;
  articleId?: string | null;
  customerId?: string | null;
  invoiceId?: string | null;
}

export interface GstProblems {
  problems: GstProblem[];
}

/** One rate of one bill or credit note. */
export type DocumentTax = TaxPart & { number: string };

/** The numbers that one series used. */
export interface IssuedNumbers {
  nature: 'INVOICE' | 'CREDIT_NOTE' | 'DEBIT_NOTE';
  series?: string | null;
  total: number;
  cancelled: number;
  net: number;
  missing: number;
}

export interface Gstr1Summary {
  /**
   * A bill with two rates has two rows here, so count distinct numbers, not rows.
   */
  b2b: DocumentTax[];
  b2cl: DocumentTax[];
  b2cs: TaxPart[];
  cdnr: DocumentTax[];
  cdnur: DocumentTax[];
  hsn: (TaxPart & { supply: 'B2B' | 'B2C' })[];
  docs: IssuedNumbers[];
  check?: { ok: boolean } | null;
}

export interface Gstr3bSummary {
  /** Sales after returns. */
  outward: TaxRow;
  interStateUnregistered: { posName: string; taxable: number; igst: number }[];
  itc: { total: number };
  itcBlocked: number;
  payable: TaxHeads & { total: number };
}
