import { createStore, useStore } from 'zustand';
import type { OutboxEntry } from './outboxEntry.ts';

interface OfflineFields {
  /** Anybody who meets a network failure may clear this; only the watcher's health check sets it. */
  online: boolean;
  /** When the offline data was last refreshed in full. */
  lastSnapshot: number | null;
  outbox: OutboxEntry[];
  syncing: boolean;
}

interface OfflineState extends OfflineFields {
  set(fields: Partial<OfflineFields>): void;
}

export const offlineState = createStore<OfflineState>((set) => ({
  online: true,
  lastSnapshot: null,
  outbox: [],
  syncing: false,
  set: (fields) => set(fields),
}));

export function useOfflineState<T>(select: (state: OfflineState) => T): T {
  return useStore(offlineState, select);
}
