/*
 * Plays socket news into the listeners that the watcher hook registers, under fake timers, and
 * counts the catalogue fetches. Each piece of news takes five seconds, so the counts depend on the
 * order of the steps.
 */
import { renderHook } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { type SocketNews, useOnAnySocketEvent } from '#platform/socket.ts';
import { refreshOfflineData } from './snapshots.ts';
import { useWatchConnection } from './watcher.ts';

vi.mock(import('#platform/socket.ts'));
vi.mock(import('./snapshots.ts'));

test('a line that comes and goes has the catalogue fetched once a minute, and a new price or new goods at once', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The watcher chains a catch to the result, so the mock must return a promise.
  vi.mocked(refreshOfflineData).mockResolvedValue();
  renderHook(useWatchConnection);
  const listeners = vi.mocked(useOnAnySocketEvent).mock.calls.map(([listener]) => listener);
  async function copiesAfter(...news: SocketNews[]): Promise<number> {
    for (const event of news) {
      for (const listener of listeners) listener(event, {});
      await vi.advanceTimersByTimeAsync(5000);
    }
    return vi.mocked(refreshOfflineData).mock.calls.length;
  }

  expect(await copiesAfter('missed', 'missed', 'missed')).toBe(1);
  expect(await copiesAfter('article.changed', 'offers.changed')).toBe(2);
  await vi.advanceTimersByTimeAsync(60_000);
  // The second minute brings two fetches: one for the repeated "missed", one for "offers.changed",
  // since each kind keeps its own timer.
  expect(await copiesAfter()).toBe(4);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await copiesAfter('stock.changed', 'purchase.created')).toBe(5);
});
