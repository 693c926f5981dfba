import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { sessionStore } from './session.ts';
import { useOnSocketEvent } from './socket.ts';
import { signInAs } from './testSession.ts';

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
  for (const event of ['stock.changed', 'shop.updated']) opened[1]?.announce?.(event);
  expect([staying.mock.calls.length, leaving.mock.calls.length]).toEqual([1, 0]);
  expect(await after(logout)).toEqual(['closed', 'closed']);
});
