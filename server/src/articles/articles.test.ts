/*
 * Checks how articles are saved, refused, found and counted, for the most part through requests to
 * a test server. Each test opens a shop of its own and adds articles with `addArticle`, on whose
 * defaults the expected numbers rest: one colour, Black, in sizes 7, 8 and 9 with five pairs of
 * each, at a cost of 500. The last test sets stock directly on two past days, since the age of a
 * box depends on when its pairs came in.
 */
import type { ArticleList, ArticleSaveResult, ArticleStock } from '@mirvo/domain/api/articles.ts';
import { expect, test } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { setStock } from './setStock.ts';

const server = testServer();

test('an edit keeps what it leaves out, and sizes and colours only grow', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { rack: 'A1' });
  // Size 8 had pairs and is counted down to none, which makes it sold out, unlike a size that
  // never came.
  await shop.post('/stock/set', { reason: 'COUNT', cells: [{ variantId: shoe.pair('8').variantId, qty: 0 }] });
  const keeper = await shop.addStaff('STOCK_KEEPER');
  // The edit leaves out sizes 8 and 9, spells Black differently and names a new cost. The sizes
  // must stay, the colour must be recognised with its old spelling, and the cost must remain 500
  // for a stock keeper.
  const edit = { sizes: ['6', '7'], colours: [{ name: 'BLACK' }, { name: 'Tan' }], cost: 1 };
  const { variants } = await keeper.put<ArticleSaveResult>(`/articles/${shoe.id}`, edit);

  // Two colours in sizes 6 to 9 make eight variants, and no two may share a barcode.
  expect(new Set(variants.map((variant) => variant.barcode)).size).toBe(8);
  expect(variants).toContainEqual(
    expect.objectContaining({ barcode: shoe.pair('9').barcode, colour: 'Black', stockQty: 5 }),
  );
  expect(await shop.get(`/articles/${shoe.id}`)).toMatchObject({
    article: { rack: 'A1', cost: 500_00, stockQty: 10 },
    sizes: ['6', '7', '8', '9'],
    rows: [
      // No 6 has come yet, so none is sold out.
      { colour: 'Black', total: 10, broken: true, missing: ['8'] },
      { colour: 'Tan', total: 0, broken: false },
    ],
  });
});

test('an article that cannot be sold or told apart is refused', async () => {
  const shop = await server.openShop();
  await addArticle(shop, { articleNo: '1001' });
  // Without a number of its own, an article gets the one after 1001.
  expect((await addArticle(shop)).articleNo).toBe('1002');
  // Each key is the code expected when the fields beside it replace those of a valid article. The
  // two colours differ only in case, which does not tell them apart.
  const refusals = {
    ARTICLE_NO_TAKEN: { articleNo: '1001' },
    ARTICLE_SIZES_REQUIRED: { sizes: [] },
    ARTICLE_COLOUR_DUPLICATE: { colours: [{ name: 'Tan' }, { name: 'tan' }] },
    MRP_INVALID: { mrp: 0 },
    MRP_BELOW_COST: { cost: 1000_01 },
    MODEL_STOCK_INVALID: { modelStock: { 7: { min: 3, max: 2 } } },
  };
  for (const [code, fields] of Object.entries(refusals))
    expect((await failureOf(addArticle(shop, fields))).code).toBe(code);
});

test('articles are found by barcode, number and name', async () => {
  const shop = await server.openShop();
  const oxford = await addArticle(shop, { articleNo: 'OX-1', name: 'Oxford shoe', sizeMrp: { 9: 1100_00 } });
  // Without stock, this article can show that `inStock` leaves it out even when its own barcode is
  // asked for.
  const derby = await addArticle(shop, { name: 'Derby shoe', stock: 0 });
  const scan = (code: string) => shop.get('/catalog/scan', { code });
  const names = async (query: Record<string, string>) =>
    (await shop.get<ArticleList>('/articles', query)).rows.map((row) => row.name);

  expect(await scan(oxford.pair('9').barcode)).toMatchObject({
    kind: 'VARIANT',
    variant: { size: '9', mrp: 1100_00, stockQty: 5 },
  });
  expect([await scan('ox-1'), await scan('derby')]).toMatchObject([{ articleId: oxford.id }, { articleId: derby.id }]);
  // Two names contain the word and neither equals it, so the scan does not choose between them.
  // The article added next is called exactly that, and is found.
  expect((await failureOf(scan('shoe'))).status).toBe(404);
  const shoe = await addArticle(shop, { name: 'Shoe' });
  expect(await scan('shoe')).toMatchObject({ articleId: shoe.id });
  // With room for a single row, the exact name has to come before the names that merely contain
  // the word.
  expect(await names({ q: 'shoe', limit: '1' })).toEqual(['Shoe']);
  expect(await shop.get('/search', { q: derby.pair().barcode })).toMatchObject({
    results: [{ id: derby.id, match: 'EXACT' }],
  });
  expect(await names({ q: 'shoe', inStock: '1' })).toEqual(['Shoe', 'Oxford shoe']);
  expect(await names({ q: derby.pair().barcode })).toEqual(['Derby shoe']);
  // The barcode does belong to an article, but both conditions must hold, and it has no pairs.
  expect(await names({ q: derby.pair().barcode, inStock: '1' })).toEqual([]);
});

test('stock is set by counting, only by those who may correct it', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const keeper = await shop.addStaff('STOCK_KEEPER', { permissions: { special: {} } });
  const count = {
    reason: 'COUNT',
    cells: [
      { variantId: shoe.pair('7').variantId, qty: 2 },
      { variantId: shoe.pair('8').variantId, qty: 6 },
    ],
  };

  expect((await failureOf(keeper.post('/stock/set', count))).code).toBe('FORBIDDEN');
  // Size 7 goes from 5 to 2 and size 8 from 5 to 6. Three pairs and one make 4, as a surplus does
  // not offset a shortage; the same count sent again finds nothing to change.
  expect(await shop.post('/stock/set', count)).toEqual({ pairs: 4 });
  expect(await shop.post('/stock/set', count)).toEqual({ pairs: 0 });
  expect(
    (await shop.get<ArticleStock>(`/articles/${shoe.id}`)).rows[0]?.cells.map((cell) => [cell.qty, cell.status]),
  ).toEqual([
    [2, 'LOW'],
    [6, 'IN'],
    [5, 'IN'],
  ]);
});

test('the oldest box is pointed out until its pairs are sold', async () => {
  const shop = await server.openShop();
  // Starts without stock, so that the two dated arrivals below are the only ones.
  const pair = (await addArticle(shop, { stock: 0 })).pair();
  const { variantId } = pair;
  server.inShop(shop, (books) => {
    setStock(books.at('2024-01-10'), { reason: 'OPENING', cells: [{ variantId, qty: 2 }] });
    setStock(books.at('2024-06-10'), { reason: 'FOUND', cells: [{ variantId, qty: 5 }] });
  });
  // A sale is taken from the oldest pairs. One of the two from January is left after it, and the
  // next sale leaves only those from June, so the stock is no longer mixed.
  await sell(shop, [pair]);
  expect(await shop.get('/stockops/oldest', { variantId })).toEqual({
    mixed: true,
    oldestInOn: '2024-01-10',
    oldestQty: 1,
  });
  await sell(shop, [pair]);
  expect(await shop.get('/stockops/oldest', { variantId })).toMatchObject({ mixed: false });
});
