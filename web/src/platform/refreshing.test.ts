import { QueryObserver } from '@tanstack/react-query';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { queryClient } from './queryClient.ts';
import { refreshInTime } from './refreshing.ts';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});
// A line that adds nothing to what the server needs.
beforeEach(() => void openList(0));

/** A screen that has just shown a list, whose every answer takes this long. */
async function openList(answerMs: number) {
  const queryKey = [crypto.randomUUID()];
  const ask = vi.fn(() => new Promise((resolve) => setTimeout(() => resolve(ask.mock.calls.length), answerMs)));
  onTestFinished(new QueryObserver(queryClient, { queryKey, queryFn: ask }).subscribe(() => undefined));
  await vi.advanceTimersByTimeAsync(answerMs);
  return { queryKey, ask };
}

test.each([
  { answerMs: 1, waits: 100 },
  { answerMs: 100, waits: 2000 },
  { answerMs: 1000, waits: 20_000 },
  { answerMs: 4000, waits: 60_000 },
])('changes share one reading $waits ms after an answer that took $answerMs ms', async ({ answerMs, waits }) => {
  const { queryKey, ask } = await openList(answerMs);
  [1, 2, 3].forEach(() => refreshInTime(queryKey));
  await vi.advanceTimersByTimeAsync(waits - 1);
  expect(ask).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(ask).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(ask).toHaveBeenCalledTimes(2);
});

test('a change during a reading is read after it, and one that the page has read by itself is not', async () => {
  const { queryKey, ask } = await openList(200);
  void queryClient.invalidateQueries({ queryKey });
  refreshInTime(queryKey);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(ask).toHaveBeenCalledTimes(3);

  refreshInTime(queryKey);
  await vi.advanceTimersByTimeAsync(1);
  void queryClient.invalidateQueries({ queryKey });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(ask).toHaveBeenCalledTimes(4);
});

test('a page that nobody sees reads nothing until it is seen again', async () => {
  const { queryKey, ask } = await openList(10);
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  refreshInTime(queryKey);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledTimes(1);
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(100);
  expect(ask).toHaveBeenCalledTimes(2);
});
