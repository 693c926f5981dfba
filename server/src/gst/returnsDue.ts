import { addDays, addMonths, financialYearOf, monthEnd, toIstDate } from '@mirvo/domain/dates.ts';
import type { ErrorCode } from '#core/errorCodes.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';

/**
 * The return of a month is due on the 20th of the next. From then on no document may leave it. Months that ended before the
 * shop was made are filed from other books, whatever of them is entered here.
 */
export function isReturnDue({ today, profile }: ShopContext, date: string): boolean {
  const end = monthEnd(date);
  return today >= addDays(end, 20) && toIstDate(profile.createdAt) <= end;
}

/** What the tax on a supplier's paper goes by, besides what is on it. */
export interface TaxedPaper {
  /** The day whose return it counts in, if that is not its own. */
  taxDate?: string | null;
  /** Where its supplier was, and under which GSTIN, as far as that was known and has changed since. */
  supplierWas?: { stateCode?: string; gstin?: string };
}

/**
 * There is credit once both the goods and the bill are there. What is entered when the return of that month is due counts
 * in the present one.
 */
export function taxDateOf(shop: ShopContext, date: string, billDate?: string | null): string | null {
  const from = billDate && billDate > date ? billDate : date;
  // Credit can be claimed until the end of November after its financial year.
  const isClaimable = shop.today < addMonths(financialYearOf(from).start, 20);
  if (isReturnDue(shop, from) && isClaimable) return shop.today;
  return from === date ? null : from;
}

/** A taxed document that has been reported is corrected by another, which belongs to the present month. */
export function requireUnreported(
  shop: ShopContext,
  { date, taxed }: { date: string; taxed: boolean },
  code: ErrorCode,
): void {
  if (taxed && isReturnDue(shop, date)) throw refusal(code);
}
