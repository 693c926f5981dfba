import { ApiError, isApiErrorCode, isNetworkError } from '#platform/apiError.ts';
import { whenApproved } from '#platform/http.ts';
import { sessionStore } from '#platform/session.ts';
import { findOutboxKind } from './kinds.ts';
import type { BookedDocument } from './kinds.ts';
import { offlineState } from './offlineState.ts';
import { changeOutboxEntry, readOutbox, settleInOutbox } from './outbox.ts';
import { isToSend, type OutboxEntry, outboxOrder, standsAlone } from './outboxEntry.ts';
import { currentScope, type OfflineScope } from './scope.ts';
import { exclusiveQueue } from './writeQueue.ts';

interface SyncCounts {
  synced: number;
  failed: number;
}

/** Apart from the write queue, so that a bill can be saved while a send waits for a dead server. */
export const withServerTurn = exclusiveQueue('offline-send');

/** Requests carry whoever is signed in now, and a bill must never be booked in another shop. */
function maySend(scope: OfflineScope): boolean {
  const { tokens, locked } = sessionStore.getState();
  return tokens !== null && !locked && currentScope() === scope;
}

/**
 * The stock keeper who is at the counter just now may not bill, but the cashier who made the bill may. And one who may not any
 * more could when the customer paid: that bill only waits for somebody else.
 */
const isAboutSender = (error: ApiError, entry: OutboxEntry) =>
  error.code === 'FORBIDDEN' &&
  (standsAlone(entry) || (entry.staffId !== undefined && entry.staffId !== sessionStore.getState().staff?.id));

export function refusalOf(error: unknown, entry: OutboxEntry) {
  const known = error instanceof ApiError ? error : null;
  const unclear = known !== null && (known.status >= 500 || isAboutSender(known, entry));
  return { status: 'FAILED', unclear, error: known?.code ?? 'UNKNOWN', errorDetails: known?.details ?? null } as const;
}

/** A booked document leaves the outbox, unless nobody has been told of it or they were told something else. */
async function settle(scope: OfflineScope, sent: OutboxEntry, booked: BookedDocument): Promise<void> {
  const { serial, number, total: amount, differs } = booked;
  const entry = (await readOutbox(scope)).find(({ id }) => id === sent.id);
  if (!entry) return;
  const asTold = !entry.untold && !differs && number === entry.number;
  const news = { status: 'BOOKED', serial, number, amount, error: null, errorDetails: null } as const;
  await settleInOutbox(scope, entry, asTold ? null : { ...entry, ...news });
}

async function sendInOrder(scope: OfflineScope): Promise<SyncCounts> {
  const counts = { synced: 0, failed: 0 };
  const visited = new Set<string>();
  const blockedKinds = new Set<string>();
  for (;;) {
    // Read afresh each time: a bill made during the pass goes out with it.
    const outbox = (await readOutbox(scope)).toSorted(outboxOrder);
    const entry = outbox.find(
      ({ id, kind, status }) => status !== 'BOOKED' && !visited.has(id) && !blockedKinds.has(kind),
    );
    if (!entry || !maySend(scope)) return counts;
    visited.add(entry.id);

    const handler = findOutboxKind(entry.kind);
    if (!isToSend(entry) || !handler) {
      if (entry.status === 'FAILED') counts.failed++;
      blockedKinds.add(entry.kind);
      continue;
    }
    let booked: BookedDocument;
    try {
      booked = await handler.send(entry);
    } catch (error) {
      // Neither a lost connection nor an ended session says anything against the bill.
      if (isNetworkError(error) || !maySend(scope)) return counts;
      await changeOutboxEntry(scope, entry.id, (latest) => ({ ...latest, ...refusalOf(error, latest) }));
      counts.failed++;
      blockedKinds.add(entry.kind);
      continue;
    }
    // If this fails the entry is sent again later, and the server knows it by its id.
    await settle(scope, entry, booked);
    counts.synced++;
  }
}

let passes = 0;

/** A send pass that starts when the one under way, in this window or another, has ended. */
export async function runSendPass(scope: OfflineScope): Promise<SyncCounts> {
  passes++;
  offlineState.getState().set({ syncing: true });
  try {
    return await withServerTurn(() => sendInOrder(scope));
  } finally {
    passes--;
    offlineState.getState().set({ syncing: passes > 0 });
  }
}

/** Sends what waits, in number order. Does nothing while this page is already at it. */
export async function syncOutbox(): Promise<SyncCounts> {
  return offlineState.getState().syncing ? { synced: 0, failed: 0 } : runSendPass(currentScope());
}

/** Asks for the owner's approval if that is what the document lacks. */
export function retryOutboxEntry(id: string): Promise<SyncCounts> {
  const scope = currentScope();
  return whenApproved(async (approvalId) => {
    const afresh = { status: 'PENDING', error: null, errorDetails: null, approvalId: approvalId ?? undefined } as const;
    await changeOutboxEntry(scope, id, (entry) => ({ ...entry, ...afresh }));
    const counts = await runSendPass(scope);
    const left = (await readOutbox(scope)).find((entry) => entry.id === id);
    if (left?.error === 'APPROVAL_REQUIRED') throw new ApiError(left.error, 0, left.errorDetails ?? undefined);
    return counts;
  });
}

/**
 * Gives a document up. Its number is cancelled on the server first, so that the series keeps no gap. If the server
 * holds the document after all, it stands, and so does its entry: the answer is false.
 */
export function discardOutboxEntry(id: string, reason: string): Promise<boolean> {
  const scope = currentScope();
  return withServerTurn(async () => {
    const entry = (await readOutbox(scope)).find((waiting) => waiting.id === id);
    if (!entry) return true;
    if (!maySend(scope)) throw new ApiError('UNAUTHORIZED', 0);
    const handler = findOutboxKind(entry.kind);
    const booked = await handler?.findBooked?.(entry);
    if (booked) {
      await settle(scope, entry, { ...booked, differs: true });
      return false;
    }
    try {
      if (entry.serial > 0) await handler?.voidNumber?.(entry, reason);
    } catch (error) {
      if (!isApiErrorCode(error, 'NUMBER_ALREADY_USED')) throw error;
    }
    await settleInOutbox(scope, entry, null);
    return true;
  });
}
