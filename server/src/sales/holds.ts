import type { BillHold, holdRequest, ResumedHold } from '@mirvo/domain/api/sales.ts';
import type { z } from 'zod';
import { pick } from '#core/answers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { holds } from './records.ts';

/** Holding the same cart again replaces it. */
export function holdBill(shop: ShopContext, request: z.output<typeof holdRequest>): void {
  holds.put(shop, { ...request, staffId: shop.staff.id, createdAt: shop.now });
  shop.emit('hold.changed');
}

export function listHolds(shop: ShopContext, mine: boolean): BillHold[] {
  return holds
    .list(shop, { where: { staffId: mine ? shop.staff.id : undefined } })
    .map((hold) => pick(hold, ['id', 'label', 'customerName', 'createdAt', 'total']));
}

/** Takes the hold away as it hands the cart over, so that only one counter can get it. */
export function takeHold(shop: ShopContext, id: string): ResumedHold<unknown> {
  const hold = holds.find(shop, id);
  if (!hold) throw refusal('HOLD_GONE');
  holds.remove(shop, id);
  shop.emit('hold.changed');
  return { cart: hold.cart };
}
