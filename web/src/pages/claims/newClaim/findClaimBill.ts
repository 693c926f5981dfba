/*
 * Finds the bill that a typed or scanned text refers to. The form of the text decides which
 * look-ups are tried and in what order, and the first one that finds something ends the search.
 * The result is one loaded bill, a list of candidates or nothing. Candidates carry just enough to
 * be listed; loadBill fetches the full bill once one is chosen.
 */
import type { ClaimInvoice } from '@mirvo/domain/api/claims.ts';
import type { BillsByPair } from '@mirvo/domain/api/invoices.ts';
import { mobileDigits, phoneNumberIn } from '@mirvo/domain/identifiers.ts';
import { ApiError } from '#platform/apiError.ts';
import { fetchBillsByMobile, fetchBillsByPair, fetchClaimInvoice } from '../api.ts';

/** A bill that may be the one, with the line of the scanned pair when there was one. */
export interface Candidate {
  invoice: BillsByPair['bills'][number]['invoice'];
  lineId?: string;
}

export type BillFinding =
  | { found: 'bill'; bill: ClaimInvoice; lineId: string | undefined }
  | { found: 'several'; candidates: Candidate[] }
  | { found: 'nothing' };

const NOTHING: BillFinding = { found: 'nothing' };

export async function loadBill(numberOrId: string, lineId?: string): Promise<BillFinding> {
  const bill = await fetchClaimInvoice(numberOrId);
  // Preselects the line asked for, or the sole line of a bill, but not one with a returnable of 0.
  // Otherwise the user has to choose.
  const line = bill.lines.find(
    ({ invoiceLineId, returnable }) => returnable !== 0 && (invoiceLineId === lineId || bill.lines.length === 1),
  );
  return { found: 'bill', bill, lineId: line?.invoiceLineId };
}

const offer = (candidates: Candidate[]): BillFinding =>
  candidates.length > 0 ? { found: 'several', candidates } : NOTHING;

const LOOKUPS = {
  number: (text: string) => loadBill(text),
  async pair(code: string) {
    const { bills } = await fetchBillsByPair(code);
    const [only, another] = bills;
    // A single bill is loaded at once with its line chosen; two or more are offered. The mobile
    // look-up offers a list even for one bill.
    if (only && !another) return loadBill(only.invoice.id, only.line.id);
    return offer(bills.map(({ invoice, line }) => ({ invoice, lineId: line.id })));
  },
  /** Finds the digits in the numbers of bills too. */
  async mobile(text: string) {
    const { rows } = await fetchBillsByMobile(mobileDigits(text));
    return offer(rows.map((invoice) => ({ invoice })));
  },
};

/**
 * Ten digits with a space between them count as a mobile number and give mobile, then pair. "1234"
 * gives number, pair, mobile; "AB-12" gives number, pair.
 */
export function lookupOrder(text: string, scanned: boolean): (keyof typeof LOOKUPS)[] {
  if (scanned) return ['pair', 'number'];
  const looksLikeMobile = /^[\d+ ]{10,14}$/.test(text) && /^\d{10,12}$/.test(text.replace(/\D/g, ''));
  if (looksLikeMobile) return ['mobile', 'pair'];
  return /^\d{1,9}$/.test(text) ? ['number', 'pair', 'mobile'] : ['number', 'pair'];
}

export async function findClaimBill(text: string, scanned: boolean): Promise<BillFinding> {
  // The phone number read from the text only decides the order; the look-ups get the text as it
  // was passed in.
  for (const lookup of lookupOrder(phoneNumberIn(text) ?? text, scanned)) {
    const finding = await LOOKUPS[lookup](text).catch((error: unknown) => {
      // A 404 lets the next look-up try. Other errors end the search, so a failing server is not
      // reported as a missing bill.
      if (error instanceof ApiError && error.status === 404) return NOTHING;
      throw error;
    });
    if (finding.found !== 'nothing') return finding;
  }
  return NOTHING;
}
