/*
 * Tests label jobs through the API of a running test server: which pairs need a new-MRP label,
 * what the printer is sent, and who gets the coded cost. The new-MRP tests read the list, report a
 * print or another sign of relabelling, then read the list again to see which pairs are left.
 * Prices are in paise, so 999_00 is Rs 999.
 */
import { randomUUID } from 'node:crypto';
import type { LabelJobAnswer } from '@mirvo/domain/api/labels.ts';
import type { CatalogMasters, Location } from '@mirvo/domain/api/masters.ts';
import { decodePriceCode } from '@mirvo/domain/priceCode.ts';
import { expect, test } from 'vitest';
import { failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

test('new-MRP labels are for the pairs with an old sticker, until they are confirmed', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { sizes: ['8'], mrp: 999_00 });
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1099_00, keepOldSticker: true });
  const list = async () => (await shop.post<LabelJobAnswer>('/labels/job', { kind: 'RELABEL' })).entries;
  const entries = await list();
  expect(entries).toMatchObject([{ oldMrp: 999_00, mrp: 1099_00, copies: 5 }]);

  const choices = { size: '50x25', up: 1, showMrp: false, showShop: true, showColour: true, priceCode: false };
  // The quote and line break in the colour would end the text and start a CUT command of its own
  // if they reached the printer as they are.
  const { tspl } = await shop.post<{ tspl: string }>('/labels/tspl', {
    entries: [{ ...entries[0], colour: 'x"\r\nCUT' }],
    ...choices,
  });
  // Both prices are printed although showMrp is false, because a new-MRP label is of no use
  // without them.
  expect(tspl).toMatch(/BAR .*\r\nTEXT .*"Rs 999"\r\nTEXT .*"MRP Rs 1,099"/);
  expect(tspl).not.toMatch(/^CUT/m);

  const printed = {
    kind: 'RELABEL',
    labels: 3,
    size: '50x25',
    up: 1,
    mode: 'HTML',
    items: [{ ...entries[0], copies: 3 }],
  };
  const id = randomUUID();
  await shop.post('/labels/printed', { id, ...printed });
  // The same id counts once: 5 pairs less 3 leaves 2. Counted twice, the list would be empty.
  await shop.post('/labels/printed', { id, ...printed });
  expect(await list()).toMatchObject([{ copies: 2 }]);
  // A new id is a new print. Its 3 copies are more than the 2 pairs left, which simply empties the
  // list.
  await shop.post('/labels/printed', { id: randomUUID(), ...printed });
  expect((await failureOf(list())).code).toBe('LABELS_EMPTY');
});

test.each(['a job', 'the article page', 'the change itself'])(
  'new labels told of by %s take no old price from the pairs on their way to the godown',
  async (told) => {
    const shop = await server.openShop();
    const shoe = await addArticle(shop, { sizes: ['8'], mrp: 999_00, stock: 10 });
    const raise = (keepOldSticker: boolean) => shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1099_00, keepOldSticker });
    // When the change itself tells of the new labels, the price must rise after the transfer has
    // left, so that case waits.
    if (told !== 'the change itself') await raise(true);
    const [main] = (await shop.get<CatalogMasters>('/catalog/masters')).locations;
    const godown = await shop.post<Location>('/catalog/locations', { name: 'Godown' });
    const transfer = { id: randomUUID(), fromLocationId: main?.id, toLocationId: godown.id };
    const lines = [{ articleId: shoe.id, colour: 'Black', sizes: { 8: 6 } }];
    await shop.post('/transfers', { ...transfer, lines });

    const list = async () => (await shop.post<LabelJobAnswer>('/labels/job', { kind: 'RELABEL' })).entries;
    if (told === 'the change itself') await raise(false);
    if (told === 'the article page') await shop.post(`/articles/${shoe.id}/relabelled`);
    if (told === 'a job') {
      const items = await list();
      // Of 10 pairs 6 are on their way, so the job lists the 4 that stayed.
      expect(items).toMatchObject([{ copies: 4 }]);
      const job = { kind: 'RELABEL', labels: 4, size: '50x25', up: 1, mode: 'HTML', items };
      await shop.post('/labels/printed', { id: randomUUID(), ...job });
    }
    await shop.post(`/transfers/${transfer.id}/receive`, {});
    // The 6 pairs arrive with the old price still on them, whichever way the 4 were dealt with.
    expect(await list()).toMatchObject([{ oldMrp: 999_00, copies: 6 }]);
  },
);

test('the coded cost goes only to staff who may see cost, and a job has a limit', async () => {
  const shop = await server.openShop({ settings: { priceCodeWord: 'BLACKHORSE' } });
  const { id: articleId } = await addArticle(shop, { cost: 210_00 });
  const job = (api: ApiClient, copies = 1) =>
    api.post<LabelJobAnswer>('/labels/job', {
      kind: 'ARTICLE',
      items: [{ articleId, colour: 'Black', sizes: { 7: copies } }],
    });

  const code = (await job(shop)).entries[0]?.priceCode;
  // In BLACKHORSE the letters stand for 1 to 9 and then 0, so 210 is L, B, E. The word may be
  // given in small letters, and Z, which is not in it, makes a code unreadable.
  expect([code, decodePriceCode(code, 'blackhorse'), decodePriceCode('LZ', 'BLACKHORSE')]).toEqual([
    'LBE',
    210_00,
    null,
  ]);
  expect((await job(await shop.addStaff('CASHIER'))).entries[0]?.priceCode).toBeNull();
  expect((await failureOf(job(shop, 5001))).code).toBe('LABELS_TOO_MANY');
});
