import type { OutboxEntry } from './outboxEntry.ts';
import { currentScope, type OfflineScope } from './scope.ts';
import { passEntrySerial, takeOfflineNumber, type OfflineNumber } from './serials.ts';
import { storedOutbox, writeOutbox } from './storedOutbox.ts';
import { queueOfflineWrite } from './writeQueue.ts';

/** The documents that wait, in the order in which they were made. */
export function readOutbox(scope = currentScope()): Promise<OutboxEntry[]> {
  return queueOfflineWrite(scope, () => storedOutbox(scope));
}

interface NewEntry {
  kind: string;
  id: string;
  /** Goes in front of the number. */
  prefix: string;
  contents(drawn: OfflineNumber): Pick<OutboxEntry, 'amount' | 'body' | 'print'>;
}

/** Numbers a document and stores it in one job. An id that already waits keeps its number and its contents. */
export function addToOutbox(
  { kind, id, prefix, contents }: NewEntry,
  scope = currentScope(),
): Promise<{ entry: OutboxEntry; added: boolean }> {
  return queueOfflineWrite(scope, async () => {
    const outbox = await storedOutbox(scope);
    const waiting = outbox.find((entry) => entry.id === id);
    if (waiting) return { entry: waiting, added: false };

    const drawn = await takeOfflineNumber(scope, { kind, id, prefix }, outbox);
    const entry: OutboxEntry = {
      kind,
      id,
      serial: drawn.serial,
      number: drawn.number,
      date: drawn.date,
      ...contents(drawn),
      createdAt: Date.now(),
      status: 'PENDING',
      error: null,
      errorDetails: null,
    };
    await writeOutbox(scope, [...outbox, entry]);
    // The document is saved now, whatever becomes of the counter: the entry guards its number until it leaves.
    await passEntrySerial(scope, entry).catch(() => undefined);
    return { entry, added: true };
  });
}

export function markOutboxEntry(
  scope: OfflineScope,
  id: string,
  mark: Pick<OutboxEntry, 'status' | 'error' | 'errorDetails'>,
): Promise<void> {
  return queueOfflineWrite(scope, async () => {
    const outbox = await storedOutbox(scope);
    await writeOutbox(
      scope,
      outbox.map((entry) => (entry.id === id ? { ...entry, ...mark } : entry)),
    );
  });
}

/** For an entry that the server has booked or voided. The counter passes its number first, so it is never free. */
export function removeFromOutbox(scope: OfflineScope, settled: OutboxEntry): Promise<void> {
  return queueOfflineWrite(scope, async () => {
    await passEntrySerial(scope, settled);
    const outbox = await storedOutbox(scope);
    await writeOutbox(
      scope,
      outbox.filter((entry) => entry.id !== settled.id),
    );
  });
}
