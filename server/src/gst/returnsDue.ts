import { addDays, addMonths, financialYearOf, monthEnd } from '@mirvo/domain/dates.ts';
import type { ErrorCode } from '#core/errorCodes.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';

/** The return of a month is due on the 20th of the next. From then on no document may leave it. */
export const isReturnDue = (shop: ShopContext, date: string): boolean => shop.today >= addDays(monthEnd(date), 20);

/** A supplier's paper that was entered when the return of its month was due counts in the return of that later day. */
export interface LateEntry {
  taxDate?: string | null;
}

export function taxDateOf(shop: ShopContext, date: string): string | null {
  // Credit can be claimed until the end of November after its financial year.
  const isClaimable = shop.today < addMonths(financialYearOf(date).start, 20);
  return isReturnDue(shop, date) && isClaimable ? shop.today : null;
}

/** A taxed document that has been reported is corrected by another, which belongs to the present month. */
export function requireUnreported(
  shop: ShopContext,
  { date, taxed }: { date: string; taxed: boolean },
  code: ErrorCode,
): void {
  if (taxed && isReturnDue(shop, date)) throw refusal(code);
}
