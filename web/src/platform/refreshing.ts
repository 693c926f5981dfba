import type { Query, QueryKey } from '@tanstack/react-query';
import { queryClient } from './queryClient.ts';

/** A change is seldom told of alone: a bill moves stock too, and whoever saved it reads the list anyway. */
const SETTLING_MS = 100;
const LONGEST_REST_MS = 60_000;

/** What any answer takes is the line's doing, not the server's. */
let quickestMs = Infinity;

/** The server does one thing at a time, so a screen left open may keep it busy for a twentieth of the time. */
const restAfter = (tookMs: number): number => Math.min((tookMs - quickestMs) * 20, LONGEST_REST_MS);

interface Reading {
  askedAt: number;
  answeredAt?: number;
  /** The best so far: a first answer also waits for the page to be drawn. */
  tookMs?: number;
}

const readings = new WeakMap<Query, Reading>();

queryClient.getQueryCache().subscribe((event) => {
  if (event.type !== 'updated') return;
  const now = performance.now();
  const { query, action } = event;
  const reading = readings.get(query);
  if (action.type === 'fetch') readings.set(query, { ...reading, askedAt: now });
  if (action.type !== 'success' || action.manual || !reading) return;
  const tookMs = now - reading.askedAt;
  quickestMs = Math.min(quickestMs, tookMs);
  readings.set(query, { ...reading, answeredAt: now, tookMs: Math.min(tookMs, reading.tookMs ?? tookMs) });
});

/** The queries that are to be read again, each with the time of the last change that it must know of. */
const changed = new Map<Query, number>();

function refreshRested(query: Query): void {
  const { answeredAt = 0, tookMs } = readings.get(query) ?? {};
  const restMs = tookMs === undefined ? 0 : restAfter(tookMs);
  setTimeout(() => refresh(query), Math.max(SETTLING_MS, answeredAt + restMs - performance.now()));
}

function refresh(query: Query): void {
  const isKnown = (readings.get(query)?.askedAt ?? 0) > (changed.get(query) ?? 0);
  if (!isKnown && document.hidden) document.addEventListener('visibilitychange', () => refresh(query), { once: true });
  else if (!isKnown && query.state.fetchStatus === 'fetching') refreshRested(query);
  else {
    changed.delete(query);
    if (!isKnown) void queryClient.invalidateQueries({ predicate: (one) => one === query });
  }
}

/**
 * Reads again what others have changed, in its own time: several changes share one reading, the longer the last one
 * took the longer the next one waits, and a page that nobody sees asks for nothing. Whatever is opened meanwhile is new.
 */
export function refreshInTime(queryKey: QueryKey): void {
  void queryClient.invalidateQueries({ queryKey, refetchType: 'none' });
  for (const query of queryClient.getQueryCache().findAll({ queryKey, type: 'active' })) {
    if (!changed.has(query)) refreshRested(query);
    changed.set(query, performance.now());
  }
}
