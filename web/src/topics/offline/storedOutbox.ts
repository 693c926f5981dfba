import { offlineStore } from '#platform/offlineStore.ts';
import { offlineState } from './offlineState.ts';
import type { OutboxEntry } from './outboxEntry.ts';
import { currentScope, offlineKey, type OfflineScope } from './scope.ts';

/** What this page is saving right now. It is no bill that waits, unless the answer fails to come. */
const underWay = new Set<string>();

export const isUnderWay = (id: string) => underWay.has(id);

export async function whileUnderWay<T>(id: string, save: () => Promise<T>): Promise<T> {
  underWay.add(id);
  try {
    return await save();
  } finally {
    underWay.delete(id);
  }
}

// The functions below are for use inside a job of the write queue.

function show(scope: OfflineScope, stored: OutboxEntry[]): void {
  const outbox = stored.filter(({ id }) => !underWay.has(id));
  const state = offlineState.getState();
  const stillEmpty = outbox.length === 0 && state.outbox.length === 0;
  if (scope === currentScope() && !stillEmpty) state.set({ outbox });
}

/** For when the store cannot be read. */
export const lastOutbox = (scope: OfflineScope) =>
  offlineStore.copyOf<OutboxEntry[]>(offlineKey('outbox', scope)) ?? offlineState.getState().outbox;

/** The screens follow every read as well, because another window may have changed the list. */
export async function storedOutbox(scope: OfflineScope): Promise<OutboxEntry[]> {
  const outbox = (await offlineStore.get<OutboxEntry[]>(offlineKey('outbox', scope))) ?? [];
  show(scope, outbox);
  return outbox;
}

export async function writeOutbox(scope: OfflineScope, outbox: OutboxEntry[]): Promise<void> {
  await offlineStore.put(offlineKey('outbox', scope), outbox, { copied: true });
  show(scope, outbox);
}
