/*
 * Checks what a client gets when it sends a request again because the first answer was lost. The
 * first tests cover additions, which addOnce recognises by a key or, without one, by person, list
 * and contents. The later ones cover steps such as cancelling or closing, whose answers
 * answerRepeat keeps in memory. Both must give a true retry its first answer, yet let through or
 * refuse what only resembles one.
 */
import { todayIst } from '@mirvo/domain/dates.ts';
import { expect, it } from 'vitest';
import { apiClient, bearer, failureOf } from '#testing/apiClient.ts';
import { addArticle, addVoucher, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import type { Actor } from '#testing/testShop.ts';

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
  // Counted first, since a list may already have entries in a new shop.
  const before = await count();
  expect(await shop.post(path, contents)).toEqual(await shop.post(path, contents));
  expect(await count()).toBe(before + 1);
  await shop.post(path, { ...contents, name: 'Another' });
  // Without a key, just the last addition per person and list is remembered. Another has taken
  // that place, so the first contents are added afresh: 1, 2, then 3 more than before.
  await shop.post(path, contents);
  expect(await count()).toBe(before + 3);
});

it('knows a retry though a colleague has added to the list', async () => {
  const shop = await server.openShop();
  const colleague = await shop.addStaff('MANAGER');
  const ramu = { name: 'Ramu' };
  const first = await shop.post('/production/karigars', ramu);
  // The colleague's addition is remembered under their own id, so it does not displace the first
  // person's, though list and contents are the same.
  await colleague.post('/production/karigars', ramu);
  expect(await shop.post('/production/karigars', ramu)).toEqual(first);
});

const underKey = (actor: Actor, key: string) =>
  apiClient(server.url, { ...bearer(actor.session.tokens.accessToken), 'Idempotency-Key': key });

// The two cases are forgotten by different routes: an addition without a key by its list, one with
// a key by the id of its record.
it.each([undefined, 'a'])('adds an offer again after the first was deleted, under the key %s', async (key) => {
  const shop = await server.openShop();
  const attempt = key ? underKey(shop, key) : shop;
  const offer = { name: 'Onam', ...percentOff };
  const { id } = await attempt.post<{ id: string }>('/offers', offer);
  await shop.delete(`/offers/${id}`);
  // Were the addition still remembered, this would return the deleted offer's answer and the list
  // would stay empty.
  await attempt.post('/offers', offer);
  expect(await shop.get('/offers')).toMatchObject([{ name: 'Onam' }]);
});

it('does not add a changed retry beside what its first attempt has added', async () => {
  const shop = await server.openShop();
  const attempt = underKey(shop, 'a');
  const school = await attempt.post('/schools', { name: 'St Mary', classes: ['1'] });
  // The key is known but the digest of the contents differs, so addOnce refuses before it adds.
  // The remembered answer stays, as the next line shows.
  expect((await failureOf(attempt.post('/schools', { name: 'St Marys', classes: ['1'] }))).code).toBe('ID_CONFLICT');
  expect(await attempt.post('/schools', { name: 'St Mary', classes: ['1'] })).toEqual(school);
  await underKey(shop, 'b').post('/schools', { name: 'St Marys', classes: ['1'] });
  expect(await shop.get('/schools')).toHaveLength(2);
});

it('answers a step again to the attempt that has done it, and refuses it to all others', async () => {
  const shop = await server.openShop();
  const colleague = await shop.addStaff('MANAGER');
  const { id } = await addVoucher(shop);
  const cancel = (actor: Actor, key: string, reason = 'Lost') =>
    underKey(actor, key).post(`/vouchers/${id}/cancel`, { reason });
  const cancelled = await cancel(shop, 'a');
  expect(await cancel(shop, 'a')).toEqual(cancelled);
  // A key alone does not make an attempt: another key, another person or another reason each finds
  // no kept answer, so the refusal of a second cancellation comes through.
  const others: Parameters<typeof cancel>[] = [
    [shop, 'b'],
    [colleague, 'a'],
    [shop, 'a', 'Torn'],
  ];
  for (const other of others) expect((await failureOf(cancel(...other))).status).toBe(409);
});

it('answers a step again though the counter has sold since', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  const voidFirst = () =>
    underKey(shop, 'a').post('/sales/void-number', { serial: 1, date: todayIst(), reason: 'Refused' });
  const voided = await voidFirst();
  await sell(shop, [pair]);
  // A kept answer is dropped for a change at an address that begins with the step's record, not
  // for every change in the books, so the sale leaves it alone.
  expect(await voidFirst()).toEqual(voided);
});

it('does not call a day closed as counted when it was opened and closed otherwise since', async () => {
  const shop = await server.openShop();
  const date = todayIst();
  const close = (key: string, countedCash: number) => underKey(shop, key).post('/day-close', { date, countedCash });
  expect(await close('a', 100_00)).toEqual(await close('a', 100_00));
  // This address begins with /day-close, the record kept for the first closing, so reopening drops
  // that answer. Otherwise the last call would report 100_00 as counted while the books say
  // 500_00.
  await shop.post(`/day-close/${date}/reopen`);
  await close('b', 500_00);
  expect((await failureOf(close('a', 100_00))).code).toBe('DAY_ALREADY_CLOSED');
});
