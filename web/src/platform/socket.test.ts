import { QueryObserver } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { queryClient } from './queryClient.ts';
import { sessionStore } from './session.ts';
import { useInvalidateOnSocketEvents, useOnSocketEvent } from './socket.ts';
import { signInAs } from './testSession.ts';

/**
 * Hoisted because vi.mock moves above the imports, and its factory needs the list. It is not
 * emptied between tests, so a later test takes the last entry.
 */
const opened = vi.hoisted((): { token: string; closed: boolean; announce?: (event: string) => void }[] => []);

vi.mock('socket.io-client', () => ({
  io(_origin: string, { auth }: { auth: { token: string } }) {
    const state: (typeof opened)[number] = { token: auth.token, closed: false };
    opened.push(state);
    const socket = {
      onAny: (listener: typeof state.announce) => Object.assign(state, { announce: listener }) && socket,
      close: () => (state.closed = true),
    };
    return socket;
  },
}));

/**
 * The connection is made after a dynamic import, so act alone would return before io has been
 * called.
 */
async function after(change: () => void) {
  act(change);
  await vi.dynamicImportSettled();
  return opened.map(({ token, closed }) => (closed ? 'closed' : token));
}

test('screens share one connection, which follows the token', async () => {
  const [staying, leaving] = [vi.fn(), vi.fn()];
  renderHook(() => useOnSocketEvent('shop.updated', staying));
  const { unmount } = renderHook(() => useOnSocketEvent('shop.updated', leaving));
  const { setTokens, logout } = sessionStore.getState();

  expect(await after(() => undefined)).toEqual([]);
  expect(await after(() => signInAs('asha'))).toEqual(['asha-access']);
  expect(await after(() => setTokens({ accessToken: 'fresh', refreshToken: 'r' }))).toEqual(['closed', 'fresh']);

  unmount();
  // Neither handler listens for stock.changed, and one of the two hooks is unmounted by now, which
  // makes the expected counts 1 and 0.
  for (const event of ['stock.changed', 'shop.updated']) opened[1]?.announce?.(event);
  expect([staying.mock.calls.length, leaving.mock.calls.length]).toEqual([1, 0]);
  expect(await after(logout)).toEqual(['closed', 'closed']);
});

test('a request for approval is read at once, and what nobody waits for in its time', async () => {
  const read = ['approvals', 'bills'].map((key) => {
    const queryFn = vi.fn(() => key);
    onTestFinished(new QueryObserver(queryClient, { queryKey: [key], queryFn }).subscribe(() => undefined));
    return queryFn;
  });
  renderHook(() =>
    useInvalidateOnSocketEvents({ 'approval.requested': [['approvals']], 'invoice.created': [['bills']] }),
  );
  await after(() => signInAs('asha'));
  // Subscribing has already read both queries once. The approval is in the urgent list and is
  // invalidated directly, while the invoice goes through refreshInTime.
  for (const event of ['approval.requested', 'invoice.created']) opened.at(-1)?.announce?.(event);
  expect(read.map((queryFn) => queryFn.mock.calls.length)).toEqual([2, 1]);
});
