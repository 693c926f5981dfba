import type { ClaimWarranty } from '@mirvo/domain/claims.ts';
import { addDays, daysBetween } from '@mirvo/domain/dates.ts';
import { getPair, warrantyDaysOf } from '#articles/pairs.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { StoredClaim } from './records.ts';

type Cover = Pick<StoredClaim, 'billDate' | 'warrantyUntil'>;

/** The cover of a pair that comes without its bill. One that is not in the catalogue has the shop's usual warranty. */
export function coverWithoutBill(shop: ShopContext, variantId: string | null, billDate: string | null): Cover {
  const days = variantId ? warrantyDaysOf(shop, getPair(shop, variantId).article) : shop.settings.warrantyDays;
  return { billDate, warrantyUntil: billDate && days > 0 ? addDays(billDate, days) : null };
}

export function warrantyToday(shop: ShopContext, { billDate, warrantyUntil }: Cover): ClaimWarranty {
  if (!warrantyUntil) return { status: billDate ? 'NONE' : 'UNKNOWN' };
  const daysLeft = daysBetween(shop.today, warrantyUntil);
  return { status: daysLeft < 0 ? 'OUT' : 'IN', daysLeft };
}
