/*
 * Exercises the shared socket connection through mounted hooks, with socket.io-client replaced by
 * a recorder. A test signs staff in or renews a token, lets the dynamic import settle, and reads
 * from the recorded list which connections are open or closed. Server events and connection
 * changes are played by calling the listeners that the socket code registered. The list, the
 * session and the connection carry over from test to test, so later tests look at the end of the
 * list or at its growth.
 */
import { QueryObserver } from '@tanstack/react-query';
import { act, cleanup, render, renderHook } from '@testing-library/react';
import { Activity } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { queryClient } from './queryClient.ts';
import { sessionStore } from './session.ts';
import { useInvalidateOnSocketEvents, useOnSocketEvent } from './socket.ts';
import { signInAs } from './testSession.ts';

type Announce = (event: string) => void;
interface Connection {
  token: string;
  closed: boolean;
  announce?: Announce;
  on: Record<string, () => void>;
}
const opened = vi.hoisted((): Connection[] => []);
/**
 * While down is set, io throws before anything is recorded, so opening fails just as when the
 * script cannot be fetched.
 */
const network = vi.hoisted(() => ({ down: false }));

vi.mock('socket.io-client', () => ({
  io(_origin: string, { auth }: { auth: { token: string } }) {
    if (network.down) throw new Error('Failed to fetch');
    const state: Connection = { token: auth.token, closed: false, on: {} };
    opened.push(state);
    // With active false a connect_error counts as final, and the socket code announces 'missed'
    // instead of waiting for a reconnection.
    return {
      active: false,
      onAny: (listener: Announce) => void (state.announce = listener),
      on: (event: string, listener: () => void) => void (state.on[event] = listener),
      close: () => (state.closed = true),
    };
  },
}));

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
  // The store's subscription drops the old connection before the effects run again for the new
  // token, so the first hook finds none and opens one, and the second shares it.
  expect(await after(() => setTokens({ accessToken: 'fresh', refreshToken: 'r' }))).toEqual(['closed', 'fresh']);

  unmount();
  for (const event of ['stock.changed', 'shop.updated']) opened[1]?.announce?.(event);
  expect([staying.mock.calls.length, leaving.mock.calls.length]).toEqual([1, 0]);
  expect(await after(logout)).toEqual(['closed', 'closed']);
});

test('news that somebody waits for is read at once, other news in its time, and all of it after a gap', async () => {
  // Only these two are faked, so that the delayed refresh can be stepped through while the rest of
  // the clock runs on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const read = ['approvals', 'bills'].map((key) => {
    const queryFn = vi.fn(() => key);
    onTestFinished(new QueryObserver(queryClient, { queryKey: [key], queryFn }).subscribe(() => undefined));
    return queryFn;
  });
  renderHook(() =>
    useInvalidateOnSocketEvents({ 'approval.requested': [['approvals']], 'invoice.created': [['bills']] }),
  );
  await after(() => signInAs('asha'));
  const connection = opened.at(-1);
  const timesRead = () => read.map((queryFn) => queryFn.mock.calls.length);
  for (const event of ['approval.requested', 'invoice.created']) connection?.announce?.(event);
  // Each query was read once on subscribing. The urgent approval adds its second read at once, the
  // bills theirs within the next 100 ms.
  expect(timesRead()).toEqual([2, 1]);
  await vi.advanceTimersByTimeAsync(100);
  expect(timesRead()).toEqual([2, 2]);

  // Both moments announce 'missed', which concerns every listed key: the counts go from 2 to 3
  // after connect and to 4 after connect_error.
  for (const [index, moment] of ['connect', 'connect_error'].entries()) {
    connection?.on[moment]?.();
    await vi.advanceTimersByTimeAsync(100);
    expect(timesRead()).toEqual([3 + index, 3 + index]);
  }

  // A reconnection brings the fifth read. The renewed token then opens another connection, whose
  // own connect brings the sixth.
  connection?.on.connect?.();
  await vi.advanceTimersByTimeAsync(100);
  await after(() => sessionStore.getState().setTokens({ accessToken: 'renewed', refreshToken: '' }));
  opened.at(-1)?.on.connect?.();
  await vi.advanceTimersByTimeAsync(100);
  expect(timesRead()).toEqual([6, 6]);
});

test('a page that comes back from behind the lock listens with the new token', async () => {
  // The others would make the connection for it.
  cleanup();
  function Page() {
    useOnSocketEvent('shop.updated', () => undefined);
    return null;
  }
  // Unlike its frame, the page is not drawn again as the lock opens.
  const page = <Page />;
  // Hiding removes the page's effects and with them its listener, but the connection stays open.
  const inMode = (mode: 'visible' | 'hidden') => <Activity mode={mode}>{page}</Activity>;
  const { rerender } = render(inMode('visible'));
  await after(() => signInAs('asha'));
  await after(() => rerender(inMode('hidden')));
  // The token changes in the same step that shows the page. Its effect runs again with the token
  // of the last drawing, so it has to ask the store for the latest one.
  const connections = await after(() => {
    signInAs('asha again');
    rerender(inMode('visible'));
  });
  expect(connections.slice(-2)).toEqual(['closed', 'asha again-access']);
});

test('where the connection could not be made, the next screen makes it', async () => {
  const before = opened.length;
  network.down = true;
  const open = () => renderHook(() => useOnSocketEvent('shop.updated', () => undefined));
  open();
  await after(() => signInAs('binu'));
  network.down = false;
  // The failed attempt has cleared the connection and does not repeat itself. Only the effect of
  // the next mounted hook connects again.
  expect(opened).toHaveLength(before);
  open();
  expect((await after(() => undefined)).at(-1)).toBe('binu-access');
});
