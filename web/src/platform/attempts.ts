import { formatDateTime } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { ApiError, isApiErrorCode, isOutcomeUnknown } from './apiError.ts';
import { knowsAdditions } from './booksState.ts';
import { currentLanguage } from './messages.ts';
import { isRecord } from './record.ts';
import { sessionStore } from './session.ts';
import { deviceStorage } from './storage.ts';
import { randomUuid } from './uuid.ts';

type Post<Answer> = (body: unknown, headers?: Record<string, string>) => Promise<Answer>;

interface Sent {
  /** The id that the form made for itself. A record without an id has none. */
  form?: string;
  at: string;
  contents: string;
}

/** All that went out under one id and got no answer. At most one of them is booked. */
interface Attempt {
  id: string;
  sent: Sent[];
}

type FormBody = Record<string, unknown> & { id: string };
const isFormBody = (body: unknown): body is FormBody =>
  isRecord(body) && typeof body.id === 'string' && formIds.has(body.id);

const isAttempt = (stored: unknown): stored is Attempt =>
  isRecord(stored) && typeof stored.id === 'string' && Array.isArray(stored.sent);

const formIds = new Set<string>();
/** By address, what this window has sent and has no answer to yet. Another window's entries have nothing to do with it. */
const underWay = new Map<string, Attempt>();
window.addEventListener('pagehide', () => {
  for (const [key, attempt] of underWay) deviceStorage.setJson(key, attempt);
});
/** By the id that it went out under, the form that waits for its answer. */
const awaited = new Map<string, string>();
/** The form whose entry is booked under another one's id. */
const takenBy = new Map<string, string>();

export const noteFormId = (id: string) => void formIds.add(id);

/** Nobody waits at the form any more: whoever opens it again may be trying again. */
export function leaveAttempt(form: string): void {
  for (const [id, waiting] of awaited) if (waiting === form) awaited.delete(id);
}

/** What a person knows an entry by. */
function describe({ contents, at }: Sent): string {
  const { name, amount, payments, note } = JSON.parse(contents) as Record<string, unknown>;
  const rows = Array.isArray(payments) ? payments : [{ amount }];
  const total = rows.reduce((sum: number, row: unknown) => sum + (isRecord(row) ? Number(row.amount ?? 0) : 0), 0);
  const time = formatDateTime(at, currentLanguage());
  return [name, total > 0 && formatRupees(total), note, time].filter(Boolean).join(' · ');
}

function savedEarlier(candidates: Sent[]): ApiError {
  const [saved] = candidates;
  const isSure = saved && candidates.every(({ contents }) => contents === saved.contents);
  return new ApiError('ID_CONFLICT', 409, isSure ? { saved: describe(saved) } : undefined);
}

/** Whoever signs in next at the same window has entries of their own. */
const ownAddress = (path: string) => `${sessionStore.getState().staff?.id}${path}`;

/** By address, what went out without an id in its body and got no answer. Only in memory, because it may hold a PIN. */
const unanswered = new Map<string, Attempt>();
let doubles = 0;

/** How often so far a record may have been added beside that of a first attempt. */
export const possibleDoubles = () => doubles;

/**
 * A record that the server names itself, or a step such as a cancellation. The attempt has a key beside the body, which a
 * retry goes out under, changed or not. A server without such keys may add a changed one beside the first.
 */
async function postUnderKey<Answer>(path: string, body: unknown, post: Post<Answer>): Promise<Answer> {
  const key = ownAddress(path);
  const open = unanswered.get(key) ?? { id: randomUuid(), sent: [] };
  // What is sent meanwhile to the same address is another entry.
  unanswered.delete(key);
  const now: Sent = { at: new Date().toISOString(), contents: JSON.stringify(body ?? {}) };
  const others = open.sent.filter(({ contents }) => contents !== now.contents);
  try {
    const isKnown = knowsAdditions();
    const answer = await post(body, isKnown ? { 'Idempotency-Key': open.id } : undefined);
    if (others.length > 0 && !isKnown) doubles++;
    return answer;
  } catch (error) {
    if (isApiErrorCode(error, 'ID_CONFLICT')) throw savedEarlier(others);
    // A count without a network sends the same scans again every few seconds, for hours.
    const sent = isOutcomeUnknown(error) ? [...others, now] : open.sent;
    if (sent.length > 0) unanswered.set(key, { id: open.id, sent });
    throw error;
  }
}

/**
 * An id that got no answer stays with its address, although the form was left or the application closed, and the next entry
 * goes out under it. So one that is made again is booked once. Another one takes the place of the first, or the person
 * learns that the first is booked, and the next press books this one as well.
 */
async function postUnderOpenId<Answer>(path: string, body: FormBody, post: Post<Answer>): Promise<Answer> {
  const { id: form, ...rest } = body;
  const key = `mirvo.attempt.${ownAddress(path)}`;
  const stored = underWay.get(key) ?? deviceStorage.getJson(key);
  // The rows of a list are sent side by side.
  const open = isAttempt(stored) && !awaited.has(stored.id) ? stored : { id: form, sent: [] };
  const { id, sent: earlier } = open;
  const now: Sent = { form, at: new Date().toISOString(), contents: JSON.stringify(rest) };
  // The same from another form may be meant as a second entry, so the answer to the first must not do for both.
  const mayBeSecond = earlier.some((sent) => sent.form !== form && sent.contents === now.contents);
  const isOvertaken = () => (takenBy.get(id) ?? form) !== form;

  const attempt = { id, sent: [...earlier, now] };
  function forget(): void {
    if (underWay.get(key)?.id === id) underWay.delete(key);
    const kept = deviceStorage.getJson(key);
    if (isAttempt(kept) && kept.id === id) deviceStorage.remove(key);
  }
  function keep(unanswered: Attempt): void {
    // Otherwise a later one has gone out meanwhile, which knows of this one.
    if (underWay.get(key) !== attempt) return;
    forget();
    if (unanswered.sent.length > 0) deviceStorage.setJson(key, unanswered);
  }

  forget();
  underWay.set(key, attempt);
  awaited.set(id, form);
  try {
    const answer = await post({ ...rest, id }, mayBeSecond ? { 'If-None-Match': '*' } : undefined);
    if (isOvertaken()) throw new ApiError('NOT_SAVED', 409);
    if (id !== form) takenBy.set(id, form);
    forget();
    return answer;
  } catch (error) {
    if (isOvertaken()) throw new ApiError('NOT_SAVED', 409, { what: describe(now) });
    if (!isApiErrorCode(error, 'ID_CONFLICT')) {
      keep(isOutcomeUnknown(error) ? attempt : open);
      throw error;
    }
    forget();
    const candidates = earlier.filter((sent) => mayBeSecond || sent.contents !== now.contents);
    throw savedEarlier(candidates);
  } finally {
    if (awaited.get(id) === form) awaited.delete(id);
  }
}

/** Sends a write so that a lost answer is neither forgotten nor followed by a double unawares. */
export function watchAttempts<Answer>(path: string, body: unknown, post: Post<Answer>): Promise<Answer> {
  if (isFormBody(body)) return postUnderOpenId(path, body, post);
  const hasOwnId = isRecord(body) && Boolean(body.id);
  return hasOwnId || body instanceof FormData ? post(body) : postUnderKey(path, body, post);
}
