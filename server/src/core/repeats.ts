import { randomUUID } from 'node:crypto';
import { AfterCommit } from './answers.ts';
import { collection } from './collection.ts';
import type { Database } from './database.ts';
import { Refusal } from './refusal.ts';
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

const STEPS_KEPT = 200;
/** By attempt, the answers to what was lately done. In memory, because some of them tell a secret. */
const steps = new Map<string, unknown>();

/**
 * Done a second time, a step such as a cancellation is refused or changes nothing. To somebody whose first answer was lost
 * that would be news of a failure, so the same attempt gets its first answer again.
 */
export function answerRepeat<Answer>(db: Database, attempt: string, work: () => Answer): unknown {
  const before = db.state;
  try {
    const answer = work();
    if (answer instanceof AfterCommit || answer instanceof Response) return answer;
    if (db.state === before) return steps.get(attempt) ?? answer;
    steps.set(attempt, answer);
    const [oldest = attempt] = steps.keys();
    if (steps.size > STEPS_KEPT) steps.delete(oldest);
    return answer;
  } catch (error) {
    if (error instanceof Refusal && steps.has(attempt)) return steps.get(attempt);
    throw error;
  }
}
