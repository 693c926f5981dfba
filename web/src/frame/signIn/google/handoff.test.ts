import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiPost } from '#platform/http.ts';
import { sessionStore } from '#platform/session.ts';
import { toHex } from '#platform/uuid.ts';
import { useHandoff } from './handoff.ts';

vi.mock(import('#platform/http.ts'));
const open = vi.spyOn(window, 'open').mockReturnValue(null);
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

async function startHandoff() {
  const { result } = renderHook(useHandoff);
  await vi.waitUntil(() => result.current.ready);
  act(() => result.current.start());
  return { result, address: new URL(String(open.mock.lastCall?.[0])) };
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout'] });
  vi.mocked(apiPost).mockReset().mockResolvedValue({ pending: true });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

test('the browser learns only the digest, and the secret collects the sign-in', async () => {
  const { address } = await startHandoff();
  await pass(1_500);
  const secret = /"secret":"(\w{64})"/.exec(JSON.stringify(vi.mocked(apiPost).mock.lastCall))?.[1];
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(secret));
  expect(address.searchParams.get('h')).toBe(toHex(new Uint8Array(digest)));
  expect(address.href).not.toContain(secret);

  vi.mocked(apiPost).mockResolvedValue({ userToken: 'google', user: null });
  await pass(6_000);
  expect(sessionStore.getState().userToken).toBe('google');
  expect(apiPost).toHaveBeenCalledTimes(2);
});

test('after nine minutes the wait ends quietly', async () => {
  const { result } = await startHandoff();
  await pass(9 * 60_000);
  expect(result.current.waiting).toBe(false);
  expect(result.current.error).toBeFalsy();
});
