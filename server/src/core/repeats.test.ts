import { expect, it } from 'vitest';
import { testServer } from '#testing/testServer.ts';

const server = testServer();
const percentOff = { kind: 'PERCENT_OFF', scope: { type: 'ALL' }, valueBp: 1000, stackable: true };

it.each<[path: string, contents: object]>([
  ['/production/karigars', { name: 'Ramu' }],
  ['/staff', { name: 'Meera', role: 'CASHIER', pin: '1357' }],
  ['/suppliers', { name: 'Agra Shoes' }],
  ['/schools', { name: 'St Mary', classes: ['1'] }],
  ['/offers', { name: 'Onam', ...percentOff }],
])('adds to %s once when the first answer was lost', async (path, contents) => {
  const shop = await server.openShop();
  const count = async () => (await shop.get<unknown[]>(path)).length;
  const before = await count();
  expect(await shop.post(path, contents)).toEqual(await shop.post(path, contents));
  expect(await count()).toBe(before + 1);
  await shop.post(path, { ...contents, name: 'Another' });
  await shop.post(path, contents);
  expect(await count()).toBe(before + 3);
});

it('knows a retry though a colleague has added to the list', async () => {
  const shop = await server.openShop();
  const colleague = await shop.addStaff('MANAGER');
  const ramu = { name: 'Ramu' };
  const first = await shop.post('/production/karigars', ramu);
  await colleague.post('/production/karigars', ramu);
  expect(await shop.post('/production/karigars', ramu)).toEqual(first);
});

it('adds an offer again after the first was deleted', async () => {
  const shop = await server.openShop();
  const offer = { name: 'Onam', ...percentOff };
  const { id } = await shop.post<{ id: string }>('/offers', offer);
  await shop.delete(`/offers/${id}`);
  expect(await shop.post('/offers', offer)).not.toMatchObject({ id });
});
