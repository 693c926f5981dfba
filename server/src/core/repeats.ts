import { randomUUID } from 'node:crypto';
import { AfterCommit } from './answers.ts';
import { collection } from './collection.ts';
import type { Database } from './database.ts';
import { Refusal, refusal } from './refusal.ts';
import { fingerprint } from './secrets.ts';
import type { ShopContext } from './shopContext.ts';

const RETRY_MS = 5 * 60_000;

/** Gone with the process, so that nobody can find a PIN by trying which contents have a stored digest. */
const SALT = randomUUID();

interface Addition {
  id: string;
  /** Its address, for the last one that a person added to it without a key. */
  list: string | null;
  record: string | null;
  contents: string;
  answer: unknown;
  at: string;
}

export const additions = collection<Addition>('additions', { indexes: ['list', 'record'] });

/** An answer is the record, or holds it beside others. */
function recordIn(answer: unknown): string | null {
  if (typeof answer !== 'object' || answer === null) return null;
  if ('id' in answer && typeof answer.id === 'string') return answer.id;
  return Object.values(answer).map(recordIn).find(Boolean) ?? null;
}

/**
 * For records that the client gives no id. Its attempt has a key of its own. Without one, the same contents again, from the
 * same person within five minutes, are a retry whose first answer was lost.
 */
export function addOnce(
  shop: ShopContext,
  list: string,
  attempt: string | null,
  contents: unknown,
  add: () => unknown,
): unknown {
  const id = attempt ? fingerprint(attempt) : `${shop.staff.id} ${list}`;
  const digest = fingerprint([attempt ?? SALT, list, contents]);
  const last = additions.find(shop, id);
  if (attempt && last && last.contents !== digest) throw refusal('ID_CONFLICT');
  const isRetry = attempt !== null || Date.parse(shop.now) - Date.parse(last?.at ?? '') < RETRY_MS;
  if (last?.contents === digest && isRetry) return last.answer;
  const answer = add();
  const addition = {
    id,
    list: attempt ? null : list,
    record: recordIn(answer),
    contents: digest,
    answer,
    at: shop.now,
  };
  return additions.put(shop, addition).answer;
}

/** What was added may be gone after a change, and may be wanted again. */
export function forgetAdditions(shop: ShopContext, address: string): void {
  const parts = address.split('/');
  additions.removeWhere(shop, { list: { in: parts.map((_, at) => parts.slice(0, at + 1).join('/')) } });
  additions.removeWhere(shop, { record: { in: parts } });
}

const STEPS_KEPT = 200;
/** By attempt, the answers to what was lately done. In memory, because some of them tell a secret. */
const steps = new Map<string, { record: string; answer: unknown }>();

/**
 * Done a second time, a step such as a cancellation is refused or changes nothing. To somebody whose first answer was lost
 * that would be news of a failure, so the same attempt gets its first answer again, unless somebody has since done
 * anything else at the record's address: what was closed may be open again.
 */
export function answerRepeat<Answer>(
  db: Database,
  address: string,
  attempt: string | null,
  work: () => Answer,
): unknown {
  const before = db.state;
  const first = attempt === null ? undefined : steps.get(attempt);
  try {
    const answer = work();
    if (db.state === before) return first ? first.answer : answer;
    for (const [key, step] of steps) if (address.startsWith(step.record)) steps.delete(key);
    if (attempt === null || answer instanceof AfterCommit || answer instanceof Response) return answer;
    // Only ids hold digits, and what follows the last id names the step.
    steps.set(attempt, { record: address.replace(/(\/.*\d[^/]*)\/\D+$/, '$1'), answer });
    const [oldest = attempt] = steps.keys();
    if (steps.size > STEPS_KEPT) steps.delete(oldest);
    return answer;
  } catch (error) {
    if (error instanceof Refusal && first) return first.answer;
    throw error;
  }
}
