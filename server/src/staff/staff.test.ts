import type { Staff } from '@mirvo/domain/api/staff.ts';
import { rolePreset } from '@mirvo/domain/rolePresets.ts';
import { expect, it } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN } from '#testing/testShop.ts';

const server = testServer();

it('lets nobody who manages staff take over the owner or raise themselves', async () => {
  const shop = await server.openShop();
  const deputy = await shop.addStaff('MANAGER', { permissions: { special: { manageStaff: true } } });
  const edits: [Staff, object][] = [
    [shop.staff, { pin: '0000' }],
    [shop.staff, { active: false }],
    [shop.staff, { email: 'me@example.com' }],
    [deputy.staff, { permissions: rolePreset('OWNER') }],
  ];
  for (const [{ id, name }, edit] of edits)
    expect((await failureOf(deputy.put(`/staff/${id}`, { name, ...edit }))).code).toBe('FORBIDDEN');
  expect((await failureOf(deputy.post('/staff', { name: 'X', role: 'OWNER' }))).code).toBe('FORBIDDEN');

  const { role, permissions, active, phone } = shop.staff;
  expect(await deputy.put(`/staff/${shop.staff.id}`, { name: 'Meera', role, permissions, active })).toMatchObject({
    name: 'Meera',
    phone,
  });
});

it('applies a dismissal at once, and shows the list only with the right', async () => {
  const shop = await server.openShop();
  const salesman = await shop.addStaff('SALESMAN');
  expect(await salesman.get('/staff')).toEqual([salesman.staff]);
  expect(await salesman.get('/staff/names')).toHaveLength(2);

  await shop.put(`/staff/${salesman.staff.id}`, { name: 'Sunil', email: ' S@Example.com ', active: false });
  expect((await failureOf(salesman.get('/staff'))).code).toBe('UNAUTHORIZED');
  expect(await failureOf(shop.post('/staff', { name: 'New', email: 's@example.com' }))).toMatchObject({
    code: 'STAFF_EMAIL_TAKEN',
    details: { name: 'Sunil' },
  });
});

it('changes a PIN only for one who knows the current one', async () => {
  const shop = await server.openShop();
  expect((await failureOf(shop.post('/staff/me/pin', { pin: '999999' }))).code).toBe('PIN_WRONG');
  expect((await failureOf(shop.post('/staff/me/pin', { current: OWNER_PIN, pin: '12' }))).code).toBe('PIN_FORMAT');
  await shop.post('/staff/me/pin', { current: OWNER_PIN, pin: '999999' });
  await shop.signIn(shop.staff.id, '999999');
});
