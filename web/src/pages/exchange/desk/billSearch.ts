/*
 * Finds bills from one typed or scanned text. The text is turned into an ordered list of possible
 * readings, and these are tried one after another until one brings up bills; later readings are
 * then not sent.
 */
import type { ReturnableBill } from '@mirvo/domain/api/exchange.ts';
import { mobileDigits } from '@mirvo/domain/identifiers.ts';
import { toLatinDigits } from '@mirvo/domain/text.ts';
import { ApiError, isApiErrorCode } from '#platform/apiError.ts';
import { findBills, type BillSearchForm } from '../api.ts';

/** The ways to read a typed or scanned text, likeliest first. */
export function parseBillQuery(typed: string): BillSearchForm[] {
  const text = toLatinDigits(typed).trim();
  if (text.includes('/')) return [{ number: text }];
  // Only a text made up wholly of digits, spaces, plus signs and hyphens can be a mobile: 12-34
  // gives 1234, AB12 gives nothing.
  const digits = /^[\d+ -]+$/.test(text) ? text.replace(/\D/g, '') : '';
  const mobile = mobileDigits(digits);
  if (/^\d{10}$/.test(mobile)) return [{ mobile }, { code: text }];
  return [{ code: text }, { number: text }, ...(digits.length >= 4 ? [{ mobile: digits }] : [])];
}

/**
 * Turns a reading that does not fit into an empty result, so the next one gets its turn. Other
 * errors end the search.
 */
function noneIfUnsuited(error: unknown): { bills: ReturnableBill[] } {
  const isMissing = error instanceof ApiError && error.status === 404;
  if (isMissing || isApiErrorCode(error, 'SEARCH_TOO_SHORT', 'SEARCH_EMPTY', 'VALIDATION')) return { bills: [] };
  throw error;
}

export interface BillSearch {
  text: string;
  bills: ReturnableBill[];
  /** The bill that the text leaves no doubt about. A mobile names a customer, never a bill. */
  certain?: ReturnableBill;
}

export async function searchBills(text: string): Promise<BillSearch> {
  for (const form of parseBillQuery(text)) {
    const { bills } = await findBills(form).catch(noneIfUnsuited);
    const [first, second] = bills;
    if (!first) continue;
    // A lone bill with no pairs left to return is still listed, but not as certain.
    return { text, bills, certain: !second && !('mobile' in form) && first.returnablePairs > 0 ? first : undefined };
  }
  return { text, bills: [] };
}
