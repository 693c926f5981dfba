import { randomUUID } from 'node:crypto';
import type { ArticleStock, CreateArticleRequest } from '@mirvo/domain/api/articles.ts';
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import type { ArticleMove } from '@mirvo/domain/api/stock.ts';
import type { TransferDetail, TransferSuggestions } from '@mirvo/domain/api/transfers.ts';
import { expect, test } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

async function shopWithGodown(fields: Partial<CreateArticleRequest> = {}) {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { stock: 0, ...fields });
  await shop.post('/catalog/locations', { name: 'Godown' });
  const { locations } = await shop.get<CatalogMasters>('/catalog/masters');
  const [toLocationId, fromLocationId] = [true, false].map(
    (main) => locations.find((one) => one.isDefault === main)?.id,
  );
  await shop.post('/stock/set', {
    reason: 'OPENING',
    locationId: fromLocationId,
    cells: shoe.variants.map(({ variantId }) => ({ variantId, qty: 10 })),
  });
  return {
    shop,
    articleId: shoe.id,
    send: (sizes: Record<string, number>, changes = {}) =>
      shop.post<TransferDetail>('/transfers', {
        id: randomUUID(),
        fromLocationId,
        toLocationId,
        lines: [{ articleId: shoe.id, colour: 'Black', sizes }],
        ...changes,
      }),
    /** At the godown, and at the shop. */
    stock: () =>
      Promise.all(
        [fromLocationId, toLocationId].map(
          async (locationId) => (await shop.get<ArticleStock>(`/articles/${shoe.id}`, { locationId })).total,
        ),
      ),
  };
}

test('a transfer moves its pairs once, and those that do not arrive are gone', async () => {
  const { shop, articleId, send, stock } = await shopWithGodown();
  const id = randomUUID();
  await send({ 7: 4, 8: 2 }, { id });
  const { lines } = await send({ 7: 4, 8: 2 }, { id });
  expect(await stock()).toEqual([24, 0]);

  const receive = (qty: number, changes = {}) =>
    shop.post<TransferDetail>(`/transfers/${id}/receive`, {
      note: 'Torn carton',
      lines: [{ lineId: lines[0]?.id, qty }],
      ...changes,
    });
  expect((await failureOf(receive(5))).code).toBe('TRANSFER_RECEIVE_EXCEEDS');
  expect((await failureOf(receive(2, { note: null }))).code).toBe('VALIDATION');
  expect((await failureOf(receive(2, { date: '2020-01-01' }))).code).toBe('RECEIVE_DATE_INVALID');
  expect((await receive(2)).transfer).toMatchObject({ status: 'RECEIVED', receivedPairs: 4, lossPairs: 2 });
  expect((await failureOf(shop.post(`/transfers/${id}/cancel`, { reason: 'Late' }))).code).toBe(
    'TRANSFER_NOT_IN_TRANSIT',
  );
  expect((await failureOf(send({ 7: 1, 8: 9 }))).code).toBe('STOCK_SHORT');
  expect((await failureOf(send({ 7: 0 }))).code).toBe('TRANSFER_EMPTY');
  expect(await stock()).toEqual([24, 4]);
  const history = await shop.get<ArticleMove[]>(`/articles/${articleId}/moves`);
  expect(history.filter(({ type }) => type === 'WRITE_OFF')).toMatchObject([
    { qty: -2, note: 'Torn carton', noteParams: { short: 2 } },
  ]);
});

test('suggestions fill the shop to its model stock, and leave out what is on the way', async () => {
  const { shop, send, stock } = await shopWithGodown({ modelStock: { 7: { min: 2, max: 4 }, 8: { min: 2, max: 12 } } });
  const suggested = async () => (await shop.get<TransferSuggestions>('/transfers/suggestions')).suggestions;
  expect(await suggested()).toMatchObject([{ fromName: 'Godown', sizes: { 7: 4, 8: 10 }, pairs: 14 }]);

  const { transfer } = await send({ 7: 4, 8: 10 });
  expect(await suggested()).toEqual([]);
  await shop.post(`/transfers/${transfer.id}/cancel`, { reason: 'No van' });
  expect(await stock()).toEqual([30, 0]);
});
