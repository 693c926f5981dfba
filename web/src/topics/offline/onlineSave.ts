import { ApiError, isApiErrorCode } from '#platform/apiError.ts';
import { changeClaims, type NumberClaim, readClaims } from './claims.ts';
import { findOutboxKind } from './kinds.ts';
import { entryFyCode, type OutboxEntry } from './outboxEntry.ts';
import { currentScope, type OfflineScope } from './scope.ts';
import { readSerialState, sameSeries, storePast } from './serials.ts';
import { storedOutbox } from './storedOutbox.ts';
import { queueOfflineWrite } from './writeQueue.ts';

/** Asks the server what became of the saves that were never answered, so that the next number is certain again. */
async function settleClaims(scope: OfflineScope, kind: string): Promise<void> {
  const server = await findOutboxKind(kind)?.nextNumber?.();
  if (!server) throw new ApiError('NETWORK', 0);
  await queueOfflineWrite(scope, async () => {
    const state = await readSerialState(scope, kind);
    if (state && sameSeries(state, server)) await storePast(scope, kind, state, server.next - 1);
    await changeClaims(scope, kind, (claims) =>
      claims
        .filter((claim) => sameSeries(claim, server) && claim.serial < server.next)
        .map((claim) => ({ ...claim, booked: true })),
    );
  });
}

/** Answers whether the claim is new: a document that was tried before keeps the one it has. */
async function claimNextNumber(scope: OfflineScope, kind: string, id: string): Promise<boolean> {
  const earlier = await queueOfflineWrite(scope, () => readClaims(scope, kind));
  if (earlier.some((claim) => claim.id === id)) return false;
  if (earlier.some((claim) => !claim.booked)) await settleClaims(scope, kind);
  return queueOfflineWrite(scope, async () => {
    const state = await readSerialState(scope, kind);
    if (!state) return false;
    const claim = { id, series: state.series, fyCode: state.fyCode, serial: state.next, booked: false };
    await changeClaims(scope, kind, (claims) => [...claims, claim]);
    return true;
  });
}

/** Runs the online save of a document under a claim to the device's next number. The outbox must hold none of its kind. */
export async function saveUnderClaim<Answer>(kind: string, id: string, post: () => Promise<Answer>): Promise<Answer> {
  const scope = currentScope();
  const isNew = await claimNextNumber(scope, kind, id).catch((error: unknown) => {
    // A broken store must not stop online billing as well.
    if (error instanceof ApiError) throw error;
    return false;
  });
  try {
    return await post();
  } catch (error) {
    const refused = error instanceof ApiError && error.status >= 400 && error.status < 500;
    const release = () => changeClaims(scope, kind, (claims) => claims.filter((claim) => claim.id !== id));
    if (refused && isNew) await queueOfflineWrite(scope, release).catch(() => undefined);
    throw error;
  }
}

/**
 * Makes a request that uses up an entry's number. If the server finds a gap before it, then a save whose claim the
 * entry stepped over never arrived: that number is voided, and the request made again.
 */
export async function closingGaps<Answer>(
  entry: OutboxEntry,
  request: () => Promise<Answer>,
  voidSerial: (serial: number) => Promise<unknown>,
): Promise<Answer> {
  const scope = currentScope();
  try {
    return await request();
  } catch (error) {
    if (!isApiErrorCode(error, 'NUMBER_GAP')) throw error;
  }
  const unused = await queueOfflineWrite(scope, async () => {
    const waiting = (await storedOutbox(scope)).map(({ id }) => id);
    const isUnused = ({ id, booked, fyCode, serial }: NumberClaim) =>
      !booked && fyCode === entryFyCode(entry) && serial < entry.serial && !waiting.includes(id ?? '');
    const giveUp = (claim: NumberClaim) => (isUnused(claim) ? { ...claim, id: null } : claim);
    return (await changeClaims(scope, entry.kind, (claims) => claims.map(giveUp))).filter(isUnused);
  });
  for (const { serial } of unused) await voidSerial(serial);
  return request();
}
