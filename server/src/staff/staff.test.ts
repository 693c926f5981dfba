/*
 * Checks over the HTTP interface who may create, edit, dismiss or sign in as whom among a shop's
 * staff. Each test opens a shop whose client acts as the owner, adds staff with chosen
 * permissions, and lets their clients send requests that must pass or fail with a given code. The
 * rule behind most cases is that staff can give away no more than they hold. The last test moves
 * the server's clock, so its order of steps matters.
 */
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { rolePreset } from '@mirvo/domain/rolePresets.ts';
import { expect, it } from 'vitest';
import { codeOf, failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN } from '#testing/testShop.ts';

const server = testServer();

it('lets nobody who manages staff take over the owner or raise themselves', async () => {
  const shop = await server.openShop();
  const deputy = await shop.addStaff('MANAGER', { permissions: { special: { manageStaff: true } } });
  // Each entry is a target and the change tried on it. The target's present name goes along, so
  // that the refusal can only come from the field beside it.
  const edits: [Staff, object][] = [
    [shop.staff, { pin: '0000' }],
    [shop.staff, { active: false }],
    [shop.staff, { email: 'me@example.com' }],
    [deputy.staff, { permissions: rolePreset('OWNER') }],
  ];
  for (const [{ id, name }, edit] of edits)
    expect((await failureOf(deputy.put(`/staff/${id}`, { name, ...edit }))).code).toBe('FORBIDDEN');
  expect((await failureOf(deputy.post('/staff', { name: 'X', role: 'OWNER' }))).code).toBe('FORBIDDEN');
  // As a second approver they could approve their own requests.
  expect(await codeOf(deputy.post('/staff', { name: 'X', permissions: rolePreset('MANAGER') }))).toBe('FORBIDDEN');

  // Sending back the owner's role, permissions and active state as they are takes nothing over, so
  // a new name passes. The phone is left out of the request and must survive it.
  const { role, permissions, active, phone } = shop.staff;
  expect(await deputy.put(`/staff/${shop.staff.id}`, { name: 'Meera', role, permissions, active })).toMatchObject({
    name: 'Meera',
    phone,
  });
});

it('lets staff hand out only what they hold, and sign in as nobody who holds more', async () => {
  const shop = await server.openShop();
  const salesman = rolePreset('SALESMAN');
  const deputy = await shop.addStaff('SALESMAN', {
    permissions: { special: { ...salesman.special, manageStaff: true } },
  });
  const early = await shop.addStaff('SALESMAN', {
    permissions: {
      special: deputy.staff.permissions.special,
      devices: ['DESKTOP'],
      loginFrom: '00:00',
      loginTo: '23:59',
    },
  });
  // Each of these leaves the limits of early at one point: another device, no end to the hours, or
  // hours that cross midnight, which 00:00 to 23:59 does not.
  for (const wider of [{ devices: ['PHONE'] }, { loginTo: null }, { loginFrom: '23:00', loginTo: '01:00' }])
    expect(
      await codeOf(early.post('/staff', { name: 'X', permissions: { ...early.staff.permissions, ...wider } })),
    ).toBe('FORBIDDEN');
  await early.post('/staff', { name: 'Y', permissions: { ...early.staff.permissions, loginFrom: '09:00' } });

  const [manager, mate] = [await shop.addStaff('MANAGER'), await shop.addStaff('SALESMAN')];
  const save = (request: object, id?: string) =>
    id ? deputy.put(`/staff/${id}`, { name: 'X', ...request }) : deputy.post('/staff', { name: 'X', ...request });

  // A new PIN or email for the manager is refused because the deputy could then sign in with the
  // manager's wider rights. An entry without an id creates somebody instead.
  for (const [request, id] of [
    [{ role: 'CASHIER' }],
    [{ permissions: { ...salesman, maxDiscountAmount: null } }],
    [{ permissions: rolePreset('OWNER') }, mate.staff.id],
    [{ pin: '9999' }, manager.staff.id],
    [{ email: 'me@example.com' }, manager.staff.id],
  ] as const)
    expect(await codeOf(save(request, id))).toBe('FORBIDDEN');

  await save({ permissions: deputy.staff.permissions, pin: '9999' });
  await save({ pin: '9999', email: 'mate@example.com' }, mate.staff.id);
  const { role, permissions } = manager.staff;
  // Taking rights away is allowed even from one who holds more. Giving them back is not, so the
  // same request with active set to true fails.
  await save({ role, permissions, active: false }, manager.staff.id);
  expect(await codeOf(save({ role, permissions, active: true }, manager.staff.id))).toBe('FORBIDDEN');
});

it('applies a dismissal at once, and shows the list only with the right', async () => {
  const shop = await server.openShop();
  const salesman = await shop.addStaff('SALESMAN');
  // Without the right to manage staff, the list shrinks to the caller, while the names still cover
  // both the owner and the salesman.
  expect(await salesman.get('/staff')).toEqual([salesman.staff]);
  expect(await salesman.get('/staff/names')).toHaveLength(2);

  await shop.put(`/staff/${salesman.staff.id}`, { name: 'Sunil', email: ' S@Example.com ', active: false });
  expect((await failureOf(salesman.get('/staff'))).code).toBe('UNAUTHORIZED');
  // The address was saved with blanks and capitals, yet the plain lower-case form collides with
  // it. A dismissed person goes on holding the address.
  expect(await failureOf(shop.post('/staff', { name: 'New', email: 's@example.com' }))).toMatchObject({
    code: 'STAFF_EMAIL_TAKEN',
    details: { name: 'Sunil' },
  });
});

it('changes a PIN only for one who knows the current one', async () => {
  server.setClock('2027-02-01T10:00+05:30');
  const shop = await server.openShop();
  expect((await failureOf(shop.post('/staff/me/pin', { pin: '999999' }))).code).toBe('PIN_WRONG');
  expect((await failureOf(shop.post('/staff/me/pin', { current: OWNER_PIN, pin: '12' }))).code).toBe('PIN_FORMAT');
  // A second session of the same owner, opened before the change, shows that only the session that
  // makes the change lives on.
  const elsewhere = await shop.signIn(shop.staff.id, OWNER_PIN);
  await shop.post('/staff/me/pin', { current: OWNER_PIN, pin: '999999' });
  await shop.signIn(shop.staff.id, '999999');

  // Whoever knew the old one is out, and cannot renew the sign-in either.
  expect(await codeOf(elsewhere.get('/shops/current'))).toBe('UNAUTHORIZED');
  expect(await codeOf(shop.post('/auth/refresh', elsewhere.session.tokens))).toBe('UNAUTHORIZED');
  await shop.get('/shops/current');

  // The clock was a month ahead.
  server.setClock('2027-01-02T10:00+05:30');
  const owner = await shop.signIn(shop.staff.id, '999999');
  await owner.post('/staff/me/pin', { current: '999999', pin: OWNER_PIN });
  // This session began in February by the clock and the PIN changed in January. Comparing the two
  // times alone would take the session for newer than the change and let it go on.
  expect(await codeOf(shop.get('/shops/current'))).toBe('UNAUTHORIZED');
});
