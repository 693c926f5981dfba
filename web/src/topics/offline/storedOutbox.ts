import { offlineStore } from '#platform/offlineStore.ts';
import { offlineState } from './offlineState.ts';
import type { OutboxEntry } from './outboxEntry.ts';
import { currentScope, offlineKey, type OfflineScope } from './scope.ts';

// Both functions are for use inside a job of the write queue.

function show(scope: OfflineScope, outbox: OutboxEntry[]): void {
  const state = offlineState.getState();
  const stillEmpty = outbox.length === 0 && state.outbox.length === 0;
  if (scope === currentScope() && !stillEmpty) state.set({ outbox });
}

/** The screens follow every read as well, because another window may have changed the list. */
export async function storedOutbox(scope: OfflineScope): Promise<OutboxEntry[]> {
  const outbox = (await offlineStore.get<OutboxEntry[]>(offlineKey('outbox', scope))) ?? [];
  show(scope, outbox);
  return outbox;
}

export async function writeOutbox(scope: OfflineScope, outbox: OutboxEntry[]): Promise<void> {
  await offlineStore.put(offlineKey('outbox', scope), outbox);
  show(scope, outbox);
}
