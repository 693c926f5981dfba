import { now } from '@mirvo/domain/dates.ts';
import { offlineStore } from '#platform/offlineStore.ts';
import { outboxKinds } from './kinds.ts';
import { offlineState } from './offlineState.ts';
import { canWorkOffline, currentScope, offlineKey, type OfflineScope } from './scope.ts';
import { refreshSerialState } from './serials.ts';
import { queueOfflineWrite } from './writeQueue.ts';

const builders = new Map<string, () => Promise<unknown>>();

/** This page's copies, under their scoped keys. A catalogue is far too large to be read again for each scan. */
const copies = new Map<string, Promise<unknown>>();
/** The time of the refresh that they stem from. */
let copiesFrom: number | null = null;

const snapshotKey = (scope: OfflineScope, name: string) => offlineKey(`snap.${name}`, scope);

/** Names server data that is kept on the device, and the function that fetches it. */
export const registerSnapshot = (name: string, build: () => Promise<unknown>) => void builders.set(name, build);

export async function readSnapshot<T>(name: string, scope = currentScope()): Promise<T | null> {
  const key = snapshotKey(scope, name);
  const copy = copies.get(key) ?? offlineStore.get<T>(key);
  copies.set(key, copy);
  let value: unknown = null;
  try {
    value = await copy;
    return value as T | null;
  } finally {
    // What is missing or unreadable is looked for again next time.
    if (value === null && copies.get(key) === copy) copies.delete(key);
  }
}

async function storeSnapshot(key: string, value: unknown): Promise<void> {
  await offlineStore.put(key, value);
  copies.set(key, Promise.resolve(value));
}

function writeSnapshot(scope: OfflineScope, name: string, value: unknown): Promise<void> {
  return queueOfflineWrite(scope, () => storeSnapshot(snapshotKey(scope, name), value));
}

/** Changes the stored snapshot, if there is one. */
export function updateSnapshot<T>(scope: OfflineScope, name: string, change: (stored: T) => T): Promise<void> {
  return queueOfflineWrite(scope, async () => {
    const key = snapshotKey(scope, name);
    const stored = await offlineStore.get<T>(key);
    if (stored !== null) await storeSnapshot(key, change(stored));
  });
}

/** Learns when the data was last refreshed. If another window did that, this page's copies are out of date. */
export function loadSnapshotTime(scope: OfflineScope): Promise<void> {
  return queueOfflineWrite(scope, async () => {
    const lastSnapshot = await offlineStore.get<number>(offlineKey('snapAt', scope));
    if (scope !== currentScope()) return;
    if (lastSnapshot !== copiesFrom) copies.clear();
    copiesFrom = lastSnapshot;
    offlineState.getState().set({ lastSnapshot });
  });
}

/** Fetches every snapshot and every kind's next number. A snapshot that cannot be had ends the refresh. */
export async function refreshOfflineData(): Promise<void> {
  if (!canWorkOffline()) return;
  const scope = currentScope();
  // The server answers for whoever is signed in now: after a change of shop its answers belong elsewhere.
  const shopChanged = () => currentScope() !== scope;

  for (const [name, build] of builders) {
    const value = await build();
    if (shopChanged()) return;
    await writeSnapshot(scope, name, value);
  }
  for (const [kind, handler] of outboxKinds()) await refreshSerialState(scope, kind, handler);
  await queueOfflineWrite(scope, async () => {
    if (shopChanged()) return;
    const lastSnapshot = now();
    await offlineStore.put(offlineKey('snapAt', scope), lastSnapshot);
    if (shopChanged()) return;
    copiesFrom = lastSnapshot;
    offlineState.getState().set({ lastSnapshot });
  });
}
