import { randomUUID } from 'node:crypto';
import { collection } from './collection.ts';
import { fingerprint } from './secrets.ts';
import type { ShopContext } from './shopContext.ts';

const RETRY_MS = 5 * 60_000;

/** Gone with the process, so that nobody can find a PIN by trying which contents have a stored digest. */
const SALT = randomUUID();

/** Each person's last addition to each list, which is named by its address. */
export const additions = collection<{ id: string; list: string; contents: string; answer: unknown; at: string }>(
  'additions',
);

/**
 * For records that the client gives no id: the same contents again, from the same person within five minutes, are a
 * retry whose first answer was lost.
 */
export function addOnce(shop: ShopContext, list: string, contents: unknown, add: () => unknown): unknown {
  const addition = { id: `${shop.staff.id} ${list}`, list, contents: fingerprint([SALT, contents]), at: shop.now };
  const last = additions.find(shop, addition.id);
  if (last?.contents === addition.contents && Date.parse(shop.now) - Date.parse(last.at) < RETRY_MS) return last.answer;
  return additions.put(shop, { ...addition, answer: add() }).answer;
}

/** After a change to a list's records, what was last added may be gone, and may be wanted again. */
export function forgetAdditions(shop: ShopContext, address: string): void {
  const parts = address.split('/');
  additions.removeWhere(shop, { list: { in: parts.map((_, at) => parts.slice(0, at + 1).join('/')) } });
}
