import { isApiErrorCode } from './apiError.ts';
import { serverOrigin } from './serverAddress.ts';

// The server numbers the states of its books, so that a write can be held to what was read just before it.

const MOST_TRIES = 3;

/** By check that is under way, the states that were answered since it began. */
const checks = new Set<number[]>();
let condition: number | null = null;

let numberingServer: string | null = null;

/**
 * A server that numbers the states of its books knows our own additions: an attempt's key, and what an offline bill says
 * of its making. Another one might refuse them, so they go out only once this one has shown itself.
 */
export const knowsAdditions = () => numberingServer === serverOrigin();

/** `server` is the one that was asked, which need not be the one that has the next request. */
export function noteBooksState(server: string, state: string | null): void {
  if (state === null) return;
  numberingServer = server;
  for (const found of checks) found.push(Number(state));
}

/** For the request that a write begins with. */
export function takeCondition(): Record<string, string> {
  const state = condition;
  condition = null;
  return state === null ? {} : { 'If-Match': String(state) };
}

async function readState(check: () => Promise<void>): Promise<number | null> {
  const found: number[] = [];
  checks.add(found);
  try {
    await check();
  } finally {
    checks.delete(found);
  }
  // The page reads other things meanwhile, and the oldest is surely no newer than what was checked.
  return found.length > 0 ? Math.min(...found) : null;
}

/**
 * Of two people who press in the same instant, both may find that nothing has changed. So the server refuses a write when
 * anybody has written since its check, and the check is made again.
 */
export async function writeAsChecked<Answer>(
  check: () => Promise<void>,
  write: () => Answer | Promise<Answer>,
): Promise<Answer> {
  for (let tries = 1; ; tries++) {
    // oxlint-disable-next-line no-await-in-loop -- Each try follows from the one before.
    const state = await readState(check);
    // In a shop that is busy elsewhere, somebody always has.
    condition = tries < MOST_TRIES ? state : null;
    try {
      const answer = write();
      condition = null;
      // oxlint-disable-next-line no-await-in-loop
      return await answer;
    } catch (error) {
      condition = null;
      // Without a status, it is a check's own finding.
      if (!isApiErrorCode(error, 'CHANGED_MEANWHILE') || error.status === 0) throw error;
    }
  }
}
