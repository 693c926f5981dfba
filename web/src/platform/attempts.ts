import { formatDateTime } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { ApiError, isApiErrorCode, isOutcomeUnknown } from './apiError.ts';
import { knowsAdditions } from './booksState.ts';
import { currentLanguage } from './messages.ts';
import { isRecord } from './record.ts';
import { serverOrigin } from './serverAddress.ts';
import { sessionStore } from './session.ts';
import { deviceStorage } from './storage.ts';
import { randomUuid } from './uuid.ts';

type Post<Answer> = (body: unknown, headers?: Record<string, string>) => Promise<Answer>;

interface Sent {
  at: string;
  contents: string;
}

/** All that went out under one id and got no answer. At most one of them is booked. */
interface Attempt {
  id: string;
  address: string;
  sent: Sent[];
}

const STORE_KEY = 'mirvo.attempts';
const HOUR_MS = 60 * 60_000;
/** Never stored. An entry is known again without them. */
const SECRET = /^(pin|current)$|secret|token|password/i;

/** By form and address, what got no answer there. */
const unanswered = new Map<string, Attempt>();
/** By attempt, the form that waits for its answer. */
const underWay = new Map<Attempt, string>();
let sender: string | null = null;

/** What `send` posts at once is the entry of this form, under whose id the server books it. */
export function sendAs<Answer>(form: string, send: () => Answer): Answer {
  const outer = sender;
  sender = form;
  try {
    return send();
  } finally {
    sender = outer;
  }
}

const isRecent = (stored: unknown): stored is Attempt =>
  isRecord(stored) && Array.isArray(stored.sent) && Date.now() - Date.parse(stored.sent.at(-1)?.at) < HOUR_MS;

/** What others may take up: a form opened anew, or the page after a reload. */
function storedAttempts(): Attempt[] {
  const stored = deviceStorage.getJson(STORE_KEY);
  return Array.isArray(stored) ? stored.filter(isRecent) : [];
}

function store(attempt: Attempt): void {
  const others = storedAttempts().filter(({ id }) => id !== attempt.id);
  deviceStorage.setJson(STORE_KEY, [...others, attempt]);
}

/** The server has said what became of this id. */
function forget(answered: string): void {
  for (const attempt of underWay.keys()) if (attempt.id === answered) underWay.delete(attempt);
  const stored = storedAttempts();
  const others = stored.filter(({ id }) => id !== answered);
  if (others.length < stored.length) deviceStorage.setJson(STORE_KEY, others);
}

/** Nobody waits at the form any more, or at any: whoever opens it again may be trying again. */
export function leaveAttempts(form?: string): void {
  for (const [attempt, waiting] of underWay) if (form === undefined || waiting === form) store(attempt);
}
window.addEventListener('pagehide', () => leaveAttempts());

/** What a person knows an entry by. */
function describe({ contents, at }: Sent): string {
  const { name, billNo, lines, amount, payments, expectTotal, note } = JSON.parse(contents) as Record<string, unknown>;
  // A bill is known by its number or total, whatever was paid with it.
  const rows = Array.isArray(payments) && !(expectTotal ?? lines) ? payments : [{ amount: amount ?? expectTotal }];
  const total = rows.reduce((sum: number, row: unknown) => sum + (isRecord(row) ? Number(row.amount ?? 0) : 0), 0);
  const time = formatDateTime(at, currentLanguage());
  return [name, billNo, total > 0 && formatRupees(total), note, time].filter(Boolean).join(' · ');
}

function savedEarlier([saved, ...others]: Sent[]): ApiError {
  const isSure = saved && others.every(({ contents }) => contents === saved.contents);
  return new ApiError('ID_CONFLICT', 409, isSure ? { saved: describe(saved) } : undefined);
}

/** A step, such as a cancellation, asks for a reason at most. Done already, it is refused the second time. */
const isStep = (contents: object) => Object.keys(contents).every((name) => name === 'reason');

/** What went there without an answer: under the id of this form, which a cart keeps through a reload, or else the same. */
function findStored(form: string, address: string, isSame: (sent: Sent) => boolean): Attempt | undefined {
  const open = storedAttempts().filter((attempt) => attempt.address === address);
  return open.find(({ id }) => id === form) ?? open.find(({ sent }) => sent.some(isSame));
}

/**
 * Sends a write so that a lost answer is neither forgotten nor followed by a double unawares. The form's id is in the body,
 * or else a key is beside it, and stays until the server has answered. Once the form was left, only the same contents take
 * it up again: anything else is an entry of its own.
 */
export async function watchAttempts<Answer>(path: string, body: unknown, post: Post<Answer>): Promise<Answer> {
  const form = sender;
  const { id: bodyId, ...rest } = isRecord(body) ? body : { id: undefined };
  // Any other id is that of a record, or of something that is kept and sent again by rules of its own.
  if (!form || body instanceof FormData || (bodyId && bodyId !== form)) return post(body);

  // Whoever signs in next at the same window has entries of their own, and so has every server.
  const address = `${serverOrigin()} ${sessionStore.getState().staff?.id} ${path}`;
  const key = `${form} ${address}`;
  const contents = JSON.stringify(rest, (name, value: unknown) => (SECRET.test(name) ? undefined : value));
  const isSame = (sent: Sent) => sent.contents === contents;
  const earlier = unanswered.get(key) ?? findStored(form, address, isSame);
  // What is sent meanwhile to the same address is another entry.
  unanswered.delete(key);
  const { id, sent } = earlier ?? { id: bodyId ? form : randomUuid(), sent: [] };
  const others = sent.filter((each) => !isSame(each));
  const isTakenUp = Boolean(bodyId) && id !== form;

  let headers: Record<string, string> | undefined;
  if (knowsAdditions()) {
    // The same from another form may be meant as a second entry, so the answer to the first must not do for both.
    if (isTakenUp) headers = { 'If-None-Match': '*' };
    else if (!bodyId) headers = { 'Idempotency-Key': id };
  } else if (!isStep(rest)) {
    // Another server may give a known id its first answer, whatever comes with it, and add again what has no id.
    const [inDoubt] = bodyId ? others : sent;
    if (inDoubt && !bodyId) forget(id);
    if (inDoubt) throw new ApiError('ID_CONFLICT', 0, { maybeSaved: describe(inDoubt) });
  }

  const attempt = { id, address, sent: [...sent, { at: new Date().toISOString(), contents }] };
  underWay.set(attempt, form);
  try {
    const answer = await post(bodyId ? { ...rest, id } : body, headers);
    forget(id);
    return answer;
  } catch (error) {
    if (isApiErrorCode(error, 'ID_CONFLICT')) {
      forget(id);
      throw savedEarlier(isTakenUp ? sent : others);
    }
    const open = isOutcomeUnknown(error) ? attempt : earlier;
    if (open) unanswered.set(key, open);
    // Otherwise another form has had the answer to it.
    if (open === attempt && underWay.has(attempt)) store(attempt);
    throw error;
  } finally {
    underWay.delete(attempt);
  }
}
