import type { BillHold, holdRequest, ResumedHold } from '@mirvo/domain/api/sales.ts';
import type { z } from 'zod';
import { pick } from '#core/answers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { holds, type StoredHold } from './records.ts';

/** Holding the same cart again replaces it. */
export function holdBill(shop: ShopContext, request: z.output<typeof holdRequest>): void {
  holds.put(shop, { ...request, staffId: shop.staff.id, createdAt: shop.now });
  shop.emit('hold.changed');
}

/** A bill that was opened shows on its device only, until that has the cart. */
export function listHolds(shop: ShopContext, mine: boolean): BillHold[] {
  return holds
    .list(shop, { where: { staffId: mine ? shop.staff.id : undefined } })
    .filter((hold) => isFree(shop, hold))
    .map((hold) => pick(hold, ['id', 'label', 'customerName', 'createdAt', 'total']));
}

const isFree = (shop: ShopContext, { openedOn = shop.device.id }: StoredHold) => openedOn === shop.device.id;

function getHold(shop: ShopContext, id: string): StoredHold {
  const hold = holds.find(shop, id);
  if (!hold || !isFree(shop, hold)) throw refusal('HOLD_GONE');
  return hold;
}

/** Only one device can get the cart, but it can ask again: the first answer may be lost. It then removes the hold. */
export function openHold(shop: ShopContext, id: string): ResumedHold<unknown> {
  const { cart } = holds.put(shop, { ...getHold(shop, id), openedOn: shop.device.id });
  shop.emit('hold.changed');
  return { cart };
}

export function removeHold(shop: ShopContext, id: string): void {
  getHold(shop, id);
  forgetHold(shop, id);
}

/** For a sold cart too: it stayed on screen if the answer to its hold was lost, and must not wait to be sold again. */
export function forgetHold(shop: ShopContext, id: string): void {
  if (!holds.find(shop, id)) return;
  holds.remove(shop, id);
  shop.emit('hold.changed');
}
