import { now, todayIst } from '@mirvo/domain/dates.ts';
import { ApiError, isApiErrorCode } from '#platform/apiError.ts';
import { offlineStore } from '#platform/offlineStore.ts';
import { sessionStore } from '#platform/session.ts';
import { type OutboxEntry, standsAlone } from './outboxEntry.ts';
import { currentScope, type OfflineScope } from './scope.ts';
import { type OfflineNumber, passEntrySerial, takeOfflineNumber } from './serials.ts';
import { storedOutbox, writeOutbox } from './storedOutbox.ts';
import { queueOfflineWrite } from './writeQueue.ts';

/** The documents that wait, in the order in which they were made. */
export function readOutbox(scope = currentScope()): Promise<OutboxEntry[]> {
  return queueOfflineWrite(scope, () => storedOutbox(scope));
}

export interface NewEntry {
  kind: string;
  id: string;
  /** Goes in front of the number. */
  prefix: string;
  /** The server gives the number if the device has none: one that has yet to fetch its offline data, say. */
  mayLackNumber?: boolean;
  approvalId?: string | null;
  contents(drawn: OfflineNumber): Pick<OutboxEntry, 'amount' | 'body' | 'bodyOnceGone' | 'path' | 'print' | 'exchange'>;
}

const unnumbered = (): OfflineNumber => ({ serial: 0, number: '', date: todayIst(), series: '', fyCode: '' });

/** Numbers a document and stores it in one job. An id that is there already keeps its number and its contents. */
export function addToOutbox(
  { kind, id, prefix, mayLackNumber, approvalId, contents }: NewEntry,
  scope = currentScope(),
): Promise<{ entry: OutboxEntry; added: boolean }> {
  return queueOfflineWrite(scope, async () => {
    const outbox = await storedOutbox(scope);
    const waiting = outbox.find((entry) => entry.id === id);
    if (waiting) return { entry: waiting, added: false };
    if (offlineStore.isForgetful()) throw new ApiError('OFFLINE_NOT_STORED', 0);

    const drawn = await takeOfflineNumber(scope, { kind, prefix }, outbox).catch((error: unknown) => {
      if (mayLackNumber && isApiErrorCode(error, 'OFFLINE_NO_DATA', 'OFFLINE_NEW_FY')) return unnumbered();
      throw error;
    });
    const entry: OutboxEntry = {
      kind,
      id,
      serial: drawn.serial,
      number: drawn.number,
      prefix,
      date: drawn.date,
      ...contents(drawn),
      approvalId: approvalId ?? undefined,
      createdAt: now(),
      staffId: sessionStore.getState().staff?.id,
      status: 'PENDING',
      error: null,
      errorDetails: null,
      untold: true,
    };
    // The counter stays as it is: the entry guards its number until it leaves.
    await writeOutbox(scope, [...outbox, entry]);
    return { entry, added: true };
  });
}

/** Changes one entry, or takes it out by answering null. An entry that has gone meanwhile stays away. */
export function changeOutboxEntry(
  scope: OfflineScope,
  id: string,
  change: (entry: OutboxEntry) => OutboxEntry | null,
): Promise<void> {
  return queueOfflineWrite(scope, async () => {
    const outbox = await storedOutbox(scope);
    const entry = outbox.find((one) => one.id === id);
    const changed = entry && change(entry);
    if (changed !== entry)
      await writeOutbox(
        scope,
        outbox.flatMap((one) => (one === entry ? (changed ?? []) : one)),
      );
  });
}

/** For an entry that the server has booked or voided. The counter passes its number first, so it is never free. */
export function settleInOutbox(scope: OfflineScope, settled: OutboxEntry, left: OutboxEntry | null): Promise<void> {
  return queueOfflineWrite(scope, async () => {
    await passEntrySerial(scope, left && !standsAlone(settled) ? left : settled);
    const outbox = await storedOutbox(scope);
    await writeOutbox(
      scope,
      outbox.flatMap((entry) => (entry.id === settled.id ? (left ?? []) : entry)),
    );
  });
}

/**
 * Called when a screen shows somebody what became of a document. Told as the server holds it, it needs no remembering
 * any more. One told of as `offline` leaves once it is sent, unless the server has booked it as something else.
 */
export function noteToldOf(id: string, told: { number: string; total?: number; offline?: boolean }): Promise<void> {
  const scope = currentScope();
  return queueOfflineWrite(scope, async () => {
    const outbox = await storedOutbox(scope);
    const entry = outbox.find((one) => one.id === id);
    if (!entry) return;
    const sameNumber = told.number === entry.number;
    const settled = !told.offline || (entry.status === 'BOOKED' && sameNumber && told.total === entry.amount);
    if (settled && sameNumber) await passEntrySerial(scope, entry);
    const left = settled ? [] : [{ ...entry, untold: false }];
    await writeOutbox(
      scope,
      outbox.flatMap((one) => (one === entry ? left : one)),
    );
  });
}
