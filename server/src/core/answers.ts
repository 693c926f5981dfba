import type { Refusal } from './refusal.ts';
import type { ShopContext } from './shopContext.ts';

interface FileContent {
  name: string;
  type: string;
  body: Uint8Array | string | ReadableStream;
  /** Shown by the browser, not saved; only for content that never changes under its name. */
  inline?: boolean;
}

export function fileAnswer({ name, type, body, inline }: FileContent): Response {
  const plainName = name.replace(/[^\w.-]/g, '_');
  return new Response(body instanceof Uint8Array ? new Uint8Array(body) : body, {
    headers: {
      'Content-Type': type,
      'Content-Disposition': `${inline ? 'inline' : 'attachment'}; filename="${plainName}"`,
      'Cache-Control': inline ? 'private, max-age=86400' : 'no-store',
      'X-Content-Type-Options': 'nosniff',
    },
  });
}

/** These members of a record. Whatever else is kept about it stays out of the answer. */
export function pick<T extends object, Member extends keyof T>(record: T, members: readonly Member[]): Pick<T, Member>;
export function pick(record: object, members: readonly PropertyKey[]) {
  return Object.fromEntries(members.map((member) => [member, Reflect.get(record, member)]));
}

type SlowWork = (transact: <T>(work: (shop: ShopContext) => T) => T) => unknown;

export class AfterCommit {
  readonly work: SlowWork;

  constructor(work: SlowWork) {
    this.work = work;
  }
}

/**
 * A route's answer when it has to wait for something (a spreadsheet, the disk). The work starts once the
 * route's transaction is committed, may open more with `transact`, and its result is the answer.
 */
export const afterCommit = (work: SlowWork) => new AfterCommit(work);

/** A route's answer when it refuses but what it wrote must stay, as the count of wrong PINs must. */
export const refuseAfterCommit = (refusal: Refusal) => afterCommit(() => Promise.reject(refusal));

export function jsonAnswer(answer: unknown, hidden: ReadonlySet<string> = new Set(), status = 200): Response {
  const leaveOut = hidden.size ? (key: string, value: unknown) => (hidden.has(key) ? undefined : value) : undefined;
  return jsonText(JSON.stringify(answer === undefined ? { ok: true } : answer, leaveOut), status);
}

/** An answer that is JSON already. It must itself leave out what the person may not see. */
export function jsonText(text: string | ReadableStream, status = 200): Response {
  const headers = { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' };
  return new Response(text, { status, headers });
}
