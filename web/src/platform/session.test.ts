/*
 * Runs the session store against localStorage and a stubbed desktop shell. Each restart or extra
 * window is a fresh load of the session module, so the instances share nothing but the storage and
 * the stub. The tests then check what a new instance restores and what was written. Timers are
 * faked because a failed encrypted save is retried through setTimeout.
 */
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const KEY = 'mirvo.session.v1';
const SHOP = { id: 's1', name: 'Sole Mates', code: 'SOLE' };
const DEVICE = { id: 'd1', secret: 'hush' };

/**
 * The store reads its storage once, as the module is evaluated. An earlier getState keeps working
 * on its own store, which lets one test hold two windows.
 */
async function start() {
  vi.resetModules();
  return (await import('./session.ts')).sessionStore.getState;
}

/**
 * Call it before start(), since the store loads while it is created. What save receives never
 * comes back through load.
 */
function onDesktop(save: (text: string) => Promise<boolean>, encrypted: string | null = null) {
  const spy = vi.fn(save);
  vi.stubGlobal('mirvoDesktop', { session: { load: () => encrypted, save: spy } });
  return spy;
}

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// In the last case the staff is no record, so the tokens and the lock are dropped with it.
test.each(['{broken', 'null', '[]', '{"device":7,"staff":"x","tokens":{"accessToken":"a"},"locked":true}'])(
  'the stored text %s starts a new device',
  async (text) => {
    localStorage.setItem(KEY, text);
    expect((await start())()).toMatchObject({ device: null, staff: null, tokens: null, locked: false });
  },
);

test('a restart keeps the shop and forgets the Google user', async () => {
  const session = await start();
  session().setUser('google-token');
  session().setShop(SHOP);
  expect(localStorage.getItem(KEY)).not.toContain('google-token');
  expect((await start())()).toMatchObject({ shop: SHOP, userToken: null });
});

test("a window's late renewal, lock or sign-out leaves another person's session, and another window's lock, alone", async () => {
  const [owner, cashier] = [await start(), await start()];
  const stored = () => JSON.parse(localStorage.getItem(KEY) ?? '');
  const tokens = { accessToken: 'new', refreshToken: 'new' };
  const person = (id: string) => ({ id, name: id }) as Staff;
  owner().setSession(person('owner'), tokens);
  cashier().setSession(person('owner'), tokens);
  cashier().lock();
  // The stored staff is still the owner, so only the tokens are replaced and the other window's
  // lock stays.
  owner().setTokens({ ...tokens, accessToken: 'newer' });
  expect(stored()).toMatchObject({ locked: true, tokens: { accessToken: 'newer' } });

  cashier().logout();
  cashier().setSession(person('cashier'), tokens);
  // This window still holds the owner while the cashier is stored, so each call changes its own
  // state only. The logout comes last because it empties the staff id that is compared.
  for (const late of [() => owner().setTokens(tokens), owner().lock, owner().logout]) {
    late();
    expect(stored()).toMatchObject({ staff: { id: 'cashier' }, tokens, locked: false });
  }
});

test('the desktop moves a clear copy into the encrypted file', async () => {
  const text = JSON.stringify({ device: DEVICE });
  localStorage.setItem(KEY, text);
  const save = onDesktop(async () => true);
  expect((await start())().device).toEqual(DEVICE);
  await vi.runAllTimersAsync();
  expect(save).toHaveBeenCalledWith(text);
  expect(localStorage.getItem(KEY)).toBeNull();
});

test('a desktop that cannot encrypt keeps the session in the page', async () => {
  onDesktop(async () => false);
  (await start())().setShop(SHOP);
  await vi.runAllTimersAsync();
  expect((await start())().shop).toEqual(SHOP);
});

test('a restart after failed encrypted saves finds the pairing, and nobody signed in', async () => {
  const old = JSON.stringify({ device: DEVICE, staff: { id: 'a', name: 'Asha' }, tokens: { accessToken: 'old' } });
  onDesktop(() => Promise.reject(new Error('disk full')), old);
  (await start())().setShop(SHOP);
  // Long enough for the rejection to store the pairing, but short of the first retry at 1000 ms.
  await vi.advanceTimersByTimeAsync(500);
  expect((await start())()).toMatchObject({ device: DEVICE, shop: SHOP, staff: null, tokens: null });
  expect(JSON.stringify(localStorage)).not.toContain('old');
});

test('a failed encrypted save is tried again with the newest state and never stored in the clear', async () => {
  const save = onDesktop(() => Promise.reject(new Error('disk busy')), '{}');
  const session = await start();
  session().setShop(SHOP);
  session().lock();
  await vi.advanceTimersByTimeAsync(500);
  expect(localStorage.getItem(KEY)).toBeNull();

  save.mockClear().mockResolvedValue(true);
  await vi.runAllTimersAsync();
  // Both changes left a retry behind. The one of setShop finds a newer save number and gives up,
  // so a single call remains.
  expect(save.mock.calls).toEqual([[expect.stringContaining('"locked":true')]]);
});
