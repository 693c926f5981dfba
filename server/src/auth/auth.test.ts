/*
 * Runs the sign-in rules over HTTP: shop sessions, device pairing, PIN locks, login hours and the
 * limit on guessed codes. The tests share one server and its clock, which they move by hand, so
 * time that passes in one has passed for those after it. Each opens shops of its own to keep their
 * books apart, except the last, which needs none.
 */
import type {
  DeviceList,
  DeviceStaff,
  PairingCode,
  ShopSession,
  TokenPair,
  UserSignIn,
} from '@mirvo/domain/api/auth.ts';
import type { LoginRecord } from '@mirvo/domain/api/staff.ts';
import { expect, it } from 'vitest';
import { apiClient, bearer, codeOf, failureOf } from '#testing/apiClient.ts';
import { readBooks } from '#testing/readBooks.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN, STAFF_PIN } from '#testing/testShop.ts';

const server = testServer();
const stranger = () => apiClient(server.url);

it('opens a shop again on a known device, and registers any other with a series of its own', async () => {
  const [shop, other] = [await server.openShop(), await server.openShop()];
  const { userToken } = await stranger().post<UserSignIn>('/auth/review', { code: server.reviewCode });
  const user = apiClient(server.url, bearer(userToken));
  const open = async (device: object) =>
    (await user.post<ShopSession>('/auth/shop-session', { shopId: shop.id, device })).device;
  // The secret is taken off because a device that is known already gets its old record back
  // without one.
  const { secret, ...counter } = shop.session.device;

  expect(await user.get('/auth/my-shops')).toMatchObject([{ id: shop.id, role: 'OWNER' }, { id: other.id }]);
  expect(await open({ ...counter, secret })).toEqual(counter);
  // With a wrong secret the id counts for nothing: the device is registered as new, after C1 of
  // the opening device, and gets a fresh secret.
  expect(await open({ ...counter, secret: 'wrong' })).toMatchObject({ seriesCode: 'C2', secret: expect.any(String) });
  // A device of another shop is unknown here, even with its right secret.
  expect(await open(other.session.device)).toMatchObject({ seriesCode: 'C3' });
  // A user token opens no shop route, and a shop session no user route.
  expect(await codeOf(user.get('/shops/current'))).toBe('UNAUTHORIZED');
  expect(await codeOf(shop.get('/auth/my-shops'))).toBe('UNAUTHORIZED');

  const stored = JSON.stringify(server.inShop(shop, readBooks));
  // The quotes make the PIN match only as a whole text value, since its bare digits could turn up
  // inside a longer number.
  for (const text of [secret, `"${OWNER_PIN}"`, shop.session.tokens.refreshToken]) expect(stored).not.toContain(text);
});

it('pairs with a code once and in time, and shuts a removed device out', async () => {
  const shop = await server.openShop();
  const newCode = () =>
    shop.post<PairingCode>('/devices/pairing', { kind: 'TABLET', name: 'Tab', billingCounter: false });
  // Both codes are made at the same time: one is refused because it was used, the other because of
  // its age.
  const [used, late] = [await newCode(), await newCode()];
  await stranger().post('/auth/pair', used);
  expect(await codeOf(stranger().post('/auth/pair', used))).toBe('PAIRING_INVALID');
  server.passMinutes(late.expiresInMinutes + 1);
  expect(await codeOf(stranger().post('/auth/pair', late))).toBe('PAIRING_INVALID');

  const phone = await shop.pairDevice('PHONE');
  const listStaff = () =>
    apiClient(server.url, { 'x-device-id': phone.id, 'x-device-secret': phone.secret }).get<DeviceStaff>(
      '/auth/device-staff',
    );
  const cashier = await shop.addStaff('CASHIER');
  const manager = await shop.addStaff('MANAGER', { device: phone });
  // The cashier is missing from the phone's list and, as the next check shows, cannot sign in
  // there either.
  expect((await listStaff()).staff.map(({ role }) => role)).toEqual(['OWNER', 'MANAGER']);
  expect(await codeOf(shop.signIn(cashier.staff.id, STAFF_PIN, phone))).toBe('DEVICE_NOT_ALLOWED');

  await shop.put(`/devices/${phone.id}`, { active: false });
  // Removal must stop three separate things: the device's own credentials, the running access
  // token and the refresh token.
  expect(await codeOf(listStaff())).toBe('DEVICE_INVALID');
  expect(await codeOf(manager.get('/shops/current'))).toBe('UNAUTHORIZED');
  expect(await codeOf(stranger().post('/auth/refresh', manager.session.tokens))).toBe('UNAUTHORIZED');
  // Each kind counts for itself, the removed phone still holds M1, and the code that ran out has
  // made no device.
  expect((await shop.get<DeviceList>('/devices')).devices.map(({ seriesCode }) => seriesCode)).toEqual([
    'C1',
    'T1',
    'M1',
  ]);
});

it('locks a PIN for a quarter of an hour after five wrong tries', async () => {
  const shop = await server.openShop();
  const codes = [];
  for (const pin of ['1', '2', '3', '4', '5', OWNER_PIN]) codes.push(await codeOf(shop.signIn(shop.staff.id, pin)));
  // The fifth wrong try already answers with the lock, and the sixth is refused although its PIN
  // is right.
  expect(codes).toEqual([...Array<string>(4).fill('LOGIN_FAILED'), 'PIN_LOCKED', 'PIN_LOCKED']);
  server.passMinutes(16);
  await shop.signIn(shop.staff.id, OWNER_PIN);
  // Newest first: the sign-in after the lock, then the right PIN that came during it.
  expect((await shop.get<LoginRecord[]>('/audit/logins')).slice(0, 2)).toMatchObject([
    { success: true },
    { reason: 'LOCKED', suspicious: true },
  ]);
});

it('lets nobody sign in outside the hours, which may run through midnight, and ends the work of nobody', async () => {
  server.setClock('2026-06-01T23:30+05:30');
  const shop = await server.openShop();
  const hours = { loginFrom: '22:00', loginTo: '01:00' };
  const night = await shop.addStaff('CASHIER', { permissions: hours });
  const renew = () => stranger().post<TokenPair>('/auth/refresh', night.session.tokens);

  // It is now 00:31, still within the hours. The access token has run out, but the refresh token
  // gets a new one.
  server.passMinutes(61);
  expect(await failureOf(night.get('/shops/current'))).toMatchObject({ status: 401 });
  await renew();
  // It is now 01:11, past the end at 01:00. Work that has begun goes on and can be renewed, while
  // a new sign-in is refused.
  server.passMinutes(40);
  const atWork = apiClient(server.url, bearer((await renew()).accessToken));
  await atWork.get('/shops/current');
  expect(await failureOf(shop.signIn(night.staff.id, STAFF_PIN))).toMatchObject({
    code: 'OUTSIDE_LOGIN_HOURS',
    details: { from: '22:00', to: '01:00' },
  });

  // What the owner changes binds at once.
  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  const setHours = (loginTo: string) =>
    owner.put(`/staff/${night.staff.id}`, {
      name: night.staff.name,
      permissions: { ...night.staff.permissions, ...hours, loginTo },
    });
  // Until 02:00 the time of 01:11 is within the hours, so the session lives on. The change to
  // 00:30 leaves it outside and ends both the access token and its renewal.
  await setHours('02:00');
  await atWork.get('/shops/current');
  await setHours('00:30');
  expect(await codeOf(atWork.get('/shops/current'))).toBe('UNAUTHORIZED');
  expect(await codeOf(renew())).toBe('UNAUTHORIZED');
});

it('stops an address that keeps guessing codes, for a minute', async () => {
  // Refused codes of the earlier tests came from the same address, so they must be too old to
  // count before this one starts.
  server.passMinutes(24 * 60);
  const guess = (code: string) => stranger().post('/auth/review', { code });
  for (let tries = 0; tries < 10; tries++) expect(await codeOf(guess('not the code'))).toBe('REVIEW_CODE_INVALID');
  // Even the right code is refused once ten wrong ones stand within the minute.
  expect(await codeOf(guess(server.reviewCode))).toBe('TOO_MANY_REQUESTS');
  server.passMinutes(1);
  await guess(server.reviewCode);
});
