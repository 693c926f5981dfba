/*
 * Exercises the master lists of a shop over its HTTP routes, each test in a shop opened for it.
 * Where the routes would refuse the starting position, a test writes straight into the books
 * through `server.inShop` and then goes back to the routes. The last test is one sequence: each
 * step depends on which location is main after the step before.
 */
import type { Brand, CatalogMasters, Location } from '@mirvo/domain/api/masters.ts';
import { expect, it } from 'vitest';
import { moveStock } from '#core/stockJournal.ts';
import { codeOf, failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';
import { brands } from './records.ts';

const server = testServer();

it('refuses faulty entries, and keeps the sizes of a built-in chart', async () => {
  const shop = await server.openShop();
  const faulty = [
    ['colours', { name: ' black ' }, 'DUPLICATE'],
    ['size-scales', { name: 'Mine', sizes: ['7c', '7C'] }, 'SIZE_SCALE_DUPLICATE'],
    ['set-ratios', { name: 'Mine', sizes: ['6', '7'], pairs: [1] }, 'SET_RATIO_INVALID'],
    ['brands', { id: 'gone', name: 'Mine' }, 'NOT_FOUND'],
  ] as const;
  for (const [list, body, code] of faulty)
    expect((await failureOf(shop.post(`/catalog/${list}`, body))).code).toBe(code);

  // The body below also brings another name and other sizes. For a built-in chart `saveSizeScale`
  // takes over `active` alone, so the answer is the stored chart with that one change.
  const [chart] = (await shop.get<CatalogMasters>('/catalog/masters')).scales;
  expect(
    await shop.post('/catalog/size-scales', { id: chart?.id, name: 'Other', sizes: ['1'], active: false }),
  ).toEqual({ ...chart, active: false });
});

it('switches off one of two brands that have the same name in older books', async () => {
  const shop = await server.openShop();
  const brand = await shop.post<Brand>('/catalog/brands', { name: '७ Star' });
  expect(await codeOf(shop.post('/catalog/brands', { name: '7 star' }))).toBe('DUPLICATE');
  // Inserting into the collection passes by the name check in `save`, which has just refused this
  // very name.
  const other = server.inShop(shop, (books) => brands.insert(books, { ...brand, id: 'other' }));
  expect(await shop.post('/catalog/brands', { ...other, active: false })).toEqual({ ...other, active: false });
});

it('keeps one main location, and none switched off that holds stock', async () => {
  const shop = await server.openShop();
  const [first] = (await shop.get<CatalogMasters>('/catalog/masters')).locations;
  const item = { articleId: 'a', variantId: 'v', articleNo: 'A1', colour: 'Black', size: '8' };
  server.inShop(shop, (books) =>
    moveStock(books, { refType: 'test', refId: '1' }, [{ ...item, type: 'OPENING', qty: 3, bucket: 'DAMAGED' }]),
  );

  // The only location is the main one, so both flags are forced back to true and the answer equals
  // what was stored.
  expect(await shop.post('/catalog/locations', { ...first, isDefault: false, active: false })).toEqual(first);
  await shop.post<Location>('/catalog/locations', { name: 'Godown', isDefault: true });
  expect((await shop.get<CatalogMasters>('/catalog/masters')).locations.map(({ isDefault }) => isDefault)).toEqual([
    false,
    true,
  ]);
  // Now that Godown is main, the first place may lose its mark, and its stock counts. Its 3 pairs
  // are all DAMAGED, hence this code and not LOCATION_HAS_STOCK.
  expect(await failureOf(shop.post('/catalog/locations', { ...first, isDefault: false, active: false }))).toMatchObject(
    { code: 'LOCATION_HAS_SECONDS', details: { pairs: 3 } },
  );
});
