/*
 * Drives the alert history and the phone subscriptions through the routes of a test server. The
 * first test writes its alerts straight into the shop's books with notifyOwner, the second lets
 * ordinary shop work cause them.
 */
import type { OwnerNotification } from '@mirvo/domain/api/push.ts';
import { expect, test } from 'vitest';
import { addArticle, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { notifyOwner } from './notify.ts';

const server = testServer();

test('alerts of one instant are paged without losing any', async () => {
  const shop = await server.openShop();
  server.inShop(shop, (books) => {
    for (const title of ['1', '2', '3']) notifyOwner(books, 'DAY_CLOSE', { title, body: '' });
  });
  // Newest first, so this page holds '3' and '2'. The next one starts strictly below the time of
  // '2', and would lose '1' if both had the same `createdAt`.
  const first = await shop.get<OwnerNotification[]>('/push/notifications', { limit: 2 });
  const rest = await shop.get<OwnerNotification[]>('/push/notifications', { before: first.at(-1)?.createdAt ?? '' });
  expect([...first, ...rest].map(({ title }) => title)).toEqual(['3', '2', '1']);
});

test('the owner hears of approvals, cancelled bills and new devices, and sees only their own phones', async () => {
  const shop = await server.openShop();
  const { invoice } = await sell(shop, [(await addArticle(shop)).pair()]);
  await shop.approved(await shop.addStaff('CASHIER'), (api) =>
    api.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Twice' }),
  );
  await shop.pairDevice('PHONE');
  expect(await shop.get('/push/notifications')).toMatchObject([
    { topic: 'SECURITY' },
    { topic: 'BILL_CANCELLED', title: invoice.number },
    { topic: 'APPROVAL' },
  ]);

  const endpoint = 'https://push.example/1';
  await shop.post('/push/subscribe', { endpoint, keys: { p256dh: 'k', auth: 'a' }, topics: ['APPROVAL'] });
  // The keys sent above do not come back.
  expect(await shop.get('/push/subscriptions')).toEqual([{ endpoint, topics: ['APPROVAL'] }]);
  // The list is filtered by staff member, so another person in the same shop sees none.
  expect(await (await shop.addStaff('MANAGER')).get('/push/subscriptions')).toEqual([]);
});
