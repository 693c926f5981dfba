interface TaxHeads {
  igst: number;
  cgst: number;
  sgst: number;
}

export interface TaxRow extends TaxHeads {
  taxable: number;
}

export interface GstProblem {
  code: string;
  detail?: string;
  number?: string;
  date?: string;
  articleId?: string;
  customerId?: string;
  invoiceId?: string;
}

export interface GstProblems {
  problems: GstProblem[];
}

/** What was sold to one place at one rate. */
export interface SupplyRow extends TaxRow {
  pos: string;
  posName: string;
  supplyType: 'INTRA' | 'INTER';
  rateBp: number;
}

/** One rate of one bill or credit note. */
export interface DocumentTaxRow extends SupplyRow {
  id: string;
  number: string;
  date: string;
  gstin: string | null;
  receiver: string | null;
  /** Of the whole document. */
  value: number;
}

export interface HsnRow extends TaxRow {
  supply: 'B2B' | 'B2C';
  hsn: string;
  uqc: 'PRS' | 'NOS';
  rateBp: number;
  qty: number;
  value: number;
}

/** The numbers that one series used. */
export interface IssuedDocuments {
  nature: 'INVOICE' | 'CREDIT_NOTE' | 'DEBIT_NOTE';
  series: string;
  fyCode: string;
  from: string;
  to: string;
  total: number;
  cancelled: number;
  net: number;
  missing: number;
}

export interface Gstr1Summary {
  b2b: DocumentTaxRow[];
  b2cl: DocumentTaxRow[];
  b2cs: SupplyRow[];
  cdnr: DocumentTaxRow[];
  cdnur: DocumentTaxRow[];
  hsn: HsnRow[];
  docs: IssuedDocuments[];
  check: { ok: boolean };
}

export interface Gstr3bSummary {
  /** Sales after returns. */
  outward: TaxRow;
  interStateUnregistered: { posName: string; taxable: number; igst: number }[];
  itc: TaxHeads & { total: number };
  itcBlocked: number;
  payable: TaxHeads & { total: number };
}
