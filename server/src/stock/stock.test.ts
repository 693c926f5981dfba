/*
 * Follows pairs through the whole server: put apart, sold, returned, transferred, repriced,
 * searched for and reported as idle. The tests act through HTTP and mostly read the result from
 * the first cell of the article's grid. Unless told otherwise, addArticle gives each size five
 * good pairs at an MRP of 1000, and the expected numbers build on that. Many cases concern old
 * stickers, where the count of pairs that still bear an earlier MRP must follow the pairs wherever
 * they go.
 */
import { randomUUID } from 'node:crypto';
import type { ArticleList, ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { Estimate } from '@mirvo/domain/api/invoices.ts';
import type { StockMove } from '@mirvo/domain/api/journals.ts';
import type { AgeingItem, StockSearchHit, VariantBarcode } from '@mirvo/domain/api/stock.ts';
import type { SavedBill } from '@mirvo/domain/api/wholesale/bills.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { setStock } from '#articles/setStock.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { codeOf } from '#testing/apiClient.ts';
import { addArticle, saleOf, sell, stockOf } from '#testing/arrange.ts';
import { addParty, billParty } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';
import type { TestShop } from '#testing/testShop.ts';

const server = testServer();

/**
 * The first size of the first colour, which is the pair that the tests mean by shoe.pair() without
 * arguments.
 */
const firstCell = async (shop: TestShop, articleId: string) =>
  (await shop.get<ArticleStock>(`/articles/${articleId}`)).rows[0]?.cells[0];
/**
 * Sets the quantity to the number given and does not add to it, so 0 empties the size.
 */
const count = (shop: TestShop, ...cells: [{ variantId: string }, number][]) =>
  shop.post('/stock/set', { reason: 'COUNT', cells: cells.map(([{ variantId }, qty]) => ({ variantId, qty })) });

test('pairs are put apart, brought back and written off once, however often the request is sent', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { sizes: ['7'] });
  const { variantId } = shoe.pair();
  const damage = { id: randomUUID(), variantId, qty: 3, from: 'GOOD', to: 'DAMAGED', reason: 'DEFECT' };
  const repair = { id: randomUUID(), variantId, qty: 1, from: 'DAMAGED', to: 'GOOD', reason: 'REPAIRED' };
  const writeOff = { id: randomUUID(), variantId, qty: 1, bucket: 'DAMAGED' };
  // Of 5 good pairs 3 become damaged and 1 is repaired, which leaves 3 good and 2 damaged; the
  // write-off then leaves 1 damaged. If a repeat counted, these numbers would be off.
  for (const body of [damage, damage, repair, repair]) await shop.post('/stock/rebucket', body);
  for (const body of [writeOff, writeOff]) await shop.post('/stock/write-off', body);
  await shop.post('/stock/display', { variantId, displayQty: 2 });

  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 3, damaged: 1, seconds: 0, display: 2 });
  const moves = await shop.get<StockMove[]>(`/articles/${shoe.id}/moves`);
  // The line that brought 3 pairs into DAMAGED is missing because articleMoves leaves it out. The
  // repair shows both of its lines, since the one that adds pairs goes to GOOD.
  expect(moves.map(({ type, bucket, qty }) => `${type} ${bucket} ${qty}`)).toEqual([
    'WRITE_OFF DAMAGED -1',
    'ADJUST GOOD 1',
    'ADJUST DAMAGED -1',
    'DAMAGE GOOD -3',
    'OPENING GOOD 5',
  ]);

  const keeper = await shop.addStaff('STOCK_KEEPER');
  // A fresh id makes each of these a new request; with the old one it could pass for a repeat of
  // the write-off that was already done.
  expect(await codeOf(keeper.post('/stock/write-off', { ...writeOff, id: randomUUID() }))).toBe('FORBIDDEN');
  expect(await codeOf(shop.post('/stock/write-off', { ...writeOff, id: randomUUID(), qty: 2 }))).toBe('STOCK_SHORT');
  expect(await codeOf(shop.post('/stock/display', { variantId, displayQty: 4 }))).toBe('DISPLAY_QTY_INVALID');
});

test('a supplier barcode finds one pair until it is removed, and the own barcode stays', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const path = (size: string) => `/articles/variants/${shoe.pair(size).variantId}/barcodes`;
  // The id becomes a part of the path, so characters such as a slash or a percent sign have to be
  // encoded.
  const remove = (id = '') => shop.post(`/articles/variants/barcodes/${encodeURIComponent(id)}/remove`, {});
  // The second spelling differs only in case, so it links nothing new, and the list below holds
  // one barcode.
  for (const barcode of ['bx/7%', 'BX/7%']) await shop.post(path('7'), { barcode });

  expect(await shop.get('/catalog/scan', { code: 'bx/7%' })).toMatchObject({ variant: { size: '7' } });
  expect(await codeOf(shop.post(path('8'), { barcode: 'BX/7%' }))).toBe('BARCODE_TAKEN');
  // The size's own barcode is not among the linked ones, so this route cannot remove it.
  expect(await codeOf(remove(shoe.pair('7').barcode))).toBe('NOT_FOUND');
  const linked = await shop.get<VariantBarcode[]>(path('7'));
  expect(linked).toHaveLength(1);
  await remove(linked[0]?.id);
  expect(await codeOf(stockOf(shop, { barcode: 'BX/7%' }))).toBe('NOT_FOUND');
});

test('a size is retired only when it is empty, and a discontinued article leaves the list', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const bill = await sell(shop, [shoe.pair()]);
  const retire = () => shop.put(`/articles/variants/${shoe.pair().variantId}`, { active: false });
  // One of five pairs is sold, so four are still there.
  expect(await codeOf(retire())).toBe('VARIANT_HAS_STOCK');
  await count(shop, [shoe.pair(), 0]);
  await retire();
  expect(await firstCell(shop, shoe.id)).toMatchObject({ made: false });
  // colourRuns reads active variants only, so a retired size is no gap in the run, although it has
  // no pairs.
  expect(await shop.get('/stock/broken-runs')).toEqual([]);
  // A returned pair makes the size active again through the arrival listener bringSizeBack, even
  // if it comes back damaged.
  await bookExchange(shop, returnOf(bill, { condition: 'DAMAGED' }));
  expect(await firstCell(shop, shoe.id)).toMatchObject({ made: true, damaged: 1 });

  await shop.put(`/articles/${shoe.id}`, { status: 'DISCONTINUED' });
  // The plain list leaves the discontinued article out, but asking for that status or searching by
  // its barcode still finds it.
  const totals = [{}, { status: 'DISCONTINUED' }, { q: shoe.pair().barcode }].map(
    async (query) => (await shop.get<ArticleList>('/articles', query)).total,
  );
  expect(await Promise.all(totals)).toEqual([0, 1, 1]);
});

test('pairs keep the sticker that they bear through a second revision, until relabelled', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  // No pair ever bore 1100, as all five kept their 1000 sticker through the first revision. The
  // second one must therefore not record 1100 as the old price.
  for (const mrp of [1100_00, 1200_00]) await shop.post(`/articles/${shoe.id}/mrp`, { mrp, keepOldSticker: true });
  expect(await firstCell(shop, shoe.id)).toMatchObject({ mrp: 1200_00, oldMrp: 1000_00, oldMrpQty: 5 });
  // Found pairs are not newly tagged, but they are taken to bear the present MRP of 1200. At the
  // next revision 5 pairs at 1000 and 3 at 1200 are both below 1300, so they count as 8 at the
  // lower price.
  await shop.post('/stock/set', { reason: 'FOUND', cells: [{ variantId: shoe.pair().variantId, qty: 8 }] });
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1300_00, keepOldSticker: true });
  expect(await firstCell(shop, shoe.id)).toMatchObject({ oldMrp: 1000_00, oldMrpQty: 8 });
  await shop.post(`/articles/${shoe.id}/relabelled`, {});
  expect(await firstCell(shop, shoe.id)).toMatchObject({ oldMrp: null, oldMrpQty: 0 });
});

test('when a cut of the MRP is taken back, only pairs that came meanwhile bear the cut one', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const revise = (mrp: number) => shop.post(`/articles/${shoe.id}/mrp`, { mrp, keepOldSticker: true });
  await revise(800_00);
  await shop.post('/stock/set', { reason: 'OPENING', cells: [{ variantId: shoe.pair().variantId, qty: 8 }] });
  // Five pairs say 1000 and three say 800. For the result below, the sale takes four of the five,
  // which leaves one at 1000 and three at 800. Back at an MRP of 1000, only the three differ from
  // it.
  await sell(shop, [{ ...shoe.pair(), qty: 4 }]);
  await revise(1000_00);
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 4, oldMrp: 800_00, oldMrpQty: 3 });
});

test('sold pairs that come back after a revision sell at the sticker that they bear', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const [returned, cancelled] = [await sell(shop, [shoe.pair()]), await sell(shop, [shoe.pair()])];
  // The three pairs at hand get new labels. The two sold ones are out of reach and still say 1000,
  // whether they come back by a return or by a cancelled bill.
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: false });
  const cancelNote = (id: string) => shop.post(`/aftersales/credit-notes/${id}/cancel`, { reason: 'Mistake' });
  const { creditNote } = await bookExchange(shop, returnOf(returned));
  await shop.post(`/sales/invoices/${cancelled.invoice.id}/cancel`, { reason: 'Mistake' });
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 5, oldMrp: 1000_00, oldMrpQty: 2 });
  // Cancelling the credit note sends the returned pair out again, so the count of old stickers
  // drops with the stock, from 2 to 1.
  await cancelNote(creditNote.id);
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 4, oldMrpQty: 1 });

  // One that leaves again takes its sticker along.
  const second = (await bookExchange(shop, returnOf(returned))).creditNote;
  // All five pairs, the returned one included, now say 1200 and keep that through the rise to
  // 1300. When one leaves, 5 - 1 = 4 remain at 1200.
  await shop.post(`/articles/${shoe.id}/relabelled`, {});
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1300_00, keepOldSticker: true });
  await cancelNote(second.id);
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 4, oldMrp: 1200_00, oldMrpQty: 4 });
});

test('pairs that come back from a party after a revision do so too, but not with a bill that leaves them there', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { wsp: 700_00 });
  const id = randomUUID();
  const lines = [{ type: 'GRID', articleId: shoe.id, colour: 'Black', sizes: { 7: 3 } }];
  const pick = (qty: number) => ({ id: randomUUID(), lines: [{ lineNo: 1, qty }] });
  await shop.post('/wholesale/challans', { id, customerId: (await addParty(shop)).id, kind: 'APPROVAL', lines });
  // Three pairs are with the party, and one of them is billed. The bill moves no stock, so
  // cancelling it brings nothing back and marks no sticker: the two pairs at hand keep their new
  // labels.
  const { invoice } = await shop.post<SavedBill>(`/wholesale/challans/${id}/convert`, pick(1));
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: false });
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Mistake' });
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 2, oldMrpQty: 0 });
  // Only now do two pairs really come back, with the 1000 that they bore when they left.
  await shop.post(`/wholesale/challans/${id}/return`, pick(2));
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 4, oldMrp: 1000_00, oldMrpQty: 2 });
});

test('after a rise a party pays by the stickers that the pairs still bear, and brings them back with them', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const party = await addParty(shop, { rateBasis: 'MRP', discountBp: 3500 });
  const pairs = { type: 'GRID' as const, articleId: shoe.id, colour: 'Black', sizes: { 7: 4 } };
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1100_00, keepOldSticker: true });
  // With 5 % tax, 960 comes to 1008. That is below the new MRP of 1100 but above the 1000 on the
  // stickers, which is the limit that counts.
  expect(await codeOf(billParty(shop, party, [{ ...pairs, rate: 960_00 }]))).toBe('RATE_ABOVE_MRP');

  const bill = await billParty(shop, party, [pairs]);
  // The party's 35 % comes off the sticker price: 1000 becomes 650, and 682.50 with 5 % tax.
  expect(bill.total).toBe(4 * 682_50);
  const restock = { reason: 'OPENING', cells: [{ variantId: shoe.pair('7').variantId, qty: 3 }] };
  // One old pair is left after the bill, and two new ones at 1100 raise the stock to three. The
  // cancelled bill returns four at 1000, so 1 + 4 = 5 of 7 bear the old sticker.
  await shop.post('/stock/set', restock);
  await shop.post(`/wholesale/invoices/${bill.id}/cancel`, { reason: 'Not collected' });
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 7, oldMrp: 1000_00, oldMrpQty: 5 });
});

test('pairs that were kept apart during a revision sell at their old sticker, too, also when they are good again', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const { variantId } = shoe.pair();
  const [main] = (await shop.get<ArticleStock>(`/articles/${shoe.id}`)).byLocation;
  const move = (from: string, to: string, qty: number) =>
    shop.post('/stock/rebucket', {
      id: randomUUID(),
      variantId,
      locationId: main?.id,
      from,
      to,
      qty,
      reason: 'OTHER',
      note: '',
    });
  // No good pair is left when the MRP changes, so the old stickers are kept only if the seconds
  // are counted, too.
  await move('GOOD', 'SECONDS', 5);
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  const second = { ...shoe.pair(), bucket: 'SECONDS', atOldMrp: true } as const;
  const { id } = await shop.post<Estimate>('/sales/estimates', saleOf([second]));
  // The seconds still sell at the old MRP, so the estimate's price holds. Neither the estimate nor
  // its conversion takes a pair out of the stock.
  expect(await shop.post(`/sales/estimates/${id}/convert`)).toMatchObject({ priceChanged: false });
  await sell(shop, [second]);
  await move('SECONDS', 'GOOD', 2);
  // Of five seconds one is sold and two are made good, which leaves two. The four remaining pairs
  // bear the old sticker in whichever bucket they lie.
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 2, seconds: 2, oldMrpQty: 4 });
});

test('pairs that are on the way during a revision arrive with their old sticker', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const branch = await shop.post<{ id: string }>('/catalog/locations', { name: 'Branch' });
  const [main] = (await shop.get<ArticleStock>(`/articles/${shoe.id}`)).byLocation;
  const id = randomUUID();
  const lines = [{ articleId: shoe.id, colour: 'Black', sizes: { 7: 3 } }];
  await shop.post('/transfers', { id, fromLocationId: main?.id, toLocationId: branch.id, lines });
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  // Two pairs stayed behind and one of them is sold at the old MRP. The three that arrive join the
  // last one, so all four say 1000.
  await sell(shop, [{ ...shoe.pair(), atOldMrp: true }]);
  await shop.post(`/transfers/${id}/receive`, {});
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 4, oldMrpQty: 4 });

  // With no pair at hand, the article's own form sets the price.
  await shop.post(`/articles/${shoe.id}/relabelled`, {});
  const back = { id: randomUUID(), fromLocationId: branch.id, toLocationId: main?.id };
  // After relabelling, all four pairs say 1200. Three travel back while the MRP rises to 1300, and
  // they must arrive as old stickers, not as new ones.
  await shop.post('/transfers', { ...back, lines: [{ ...lines[0], sizes: { 7: 3 } }] });
  await shop.put(`/articles/${shoe.id}`, { mrp: 1300_00 });
  await shop.post(`/transfers/${back.id}/receive`, {});
  expect(await firstCell(shop, shoe.id)).toMatchObject({ oldMrp: 1200_00, oldMrpQty: 4 });

  // New labels are put on the pairs at hand only, and these sell at them at once.
  await shop.post(`/articles/${shoe.id}/relabelled`, {});
  const out = { id: randomUUID(), fromLocationId: main?.id, toLocationId: branch.id };
  await shop.post('/transfers', { ...out, lines: [{ ...lines[0], sizes: { 7: 3 } }] });
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1400_00, keepOldSticker: false });
  // The three pairs on the way belong to no location, so the cell shows the one at hand, which has
  // its new label.
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 1, oldMrpQty: 0 });
  await shop.post(`/articles/${shoe.id}/relabelled`, {});
  // Cancelling the transfer brings the three back with the 1300 that they bore when they left. The
  // relabelling just before did not reach them.
  await shop.post(`/transfers/${out.id}/cancel`, { reason: 'Mistake' });
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 4, oldMrp: 1300_00, oldMrpQty: 3 });
});

test('new pairs take over neither the old sticker nor the display place of pairs that are gone', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const { variantId } = shoe.pair();
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  await shop.post('/stock/display', { variantId, displayQty: 2 });
  // Four of the five pairs go, but neither mark is touched yet. As the eight new pairs arrive,
  // dropStaleMarks first cuts the old stickers and the display count to the one pair that is left.
  await count(shop, [shoe.pair(), 1]);
  await shop.post('/stock/set', { reason: 'OPENING', cells: [{ variantId, qty: 9 }] });
  expect(await firstCell(shop, shoe.id)).toMatchObject({ qty: 9, oldMrpQty: 1, display: 1 });
});

test('pairs in stock are found by size, colour, brand and selling price', async () => {
  const shop = await server.openShop();
  const brand = await shop.post<{ id: string }>('/catalog/brands', { name: 'Stride' });
  const oxford = await addArticle(shop, { brandId: brand.id, colours: [{ name: 'Black' }, { name: 'Tan' }] });
  await addArticle(shop, { name: 'Derby', status: 'CLEARANCE', clearancePrice: 600_00 });
  // Emptying this size keeps the black Oxford out of every search below, though the variant is
  // still active.
  await count(shop, [oxford.pair('8', 'Black'), 0]);
  const found = async (query: object) =>
    (await shop.get<StockSearchHit[]>('/stock/search', { size: '8', ...query })).map(
      (hit) => `${hit.name} ${hit.colour}`,
    );

  expect(await found({})).toEqual(['Oxford Tan', 'Derby Black']);
  expect(await found({ q: 'stride ox' })).toEqual(['Oxford Tan']);
  expect(await found({ colour: 'black' })).toEqual(['Derby Black']);
  // The Derby is found at its clearance price of 600, not at its MRP.
  expect(await found({ maxMrp: 600_00 })).toEqual(['Derby Black']);
  // The Oxford's MRP is now above the limit of 1000, but its pairs still sell at their old sticker
  // of 1000 and stay within it.
  await shop.post(`/articles/${oxford.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  expect(await found({ maxMrp: 1000_00 })).toEqual(['Oxford Tan', 'Derby Black']);
});

test('the alerts name broken runs, low sizes and stock that lies unsold', async () => {
  const shop = await server.openShop({ settings: { ageBuckets: [90, 180, 365] } });
  const shoe = await addArticle(shop, { sizes: ['6', '7', '8', '9', '10'] });
  await count(shop, [shoe.pair('6'), 0], [shoe.pair('8'), 0], [shoe.pair('9'), 2]);
  // Sizes 6 and 8 are both sold out, but only 8 is a core size, and that alone makes the run
  // broken. The pairs left are 5 + 2 + 5 = 12.
  expect(await shop.get('/stock/broken-runs')).toMatchObject([
    { missing: ['6', '8'], missingCore: ['8'], remaining: 12 },
  ]);
  expect(await shop.get('/stock/low')).toMatchObject([{ low: ['9'], lowAt: 2 }]);
  // Both alerts look at articles with the status ACTIVE unless the query names another, so
  // clearance ends them.
  await shop.put(`/articles/${shoe.id}`, { status: 'CLEARANCE', clearancePrice: 600_00 });
  expect([...(await shop.get<[]>('/stock/broken-runs')), ...(await shop.get<[]>('/stock/low'))]).toEqual([]);

  const stockedLongAgo = async (name: string) => {
    const pair = (await addArticle(shop, { name, sizes: ['7'], stock: 0 })).pair();
    const cells = [{ variantId: pair.variantId, qty: 4 }];
    // The stock is set directly on the shop's books as of 200 days ago, so that the pairs are old
    // from the start.
    server.inShop(shop, (books) => setStock(books.at(addDays(books.today, -200)), { reason: 'OPENING', cells }));
    return pair;
  };
  const toppedUp = await stockedLongAgo('Topped up');
  // Two pairs more come in today, but the age goes by the oldest pair, so the article stays at 200
  // days. The sale that is returned and the one that is cancelled below do not count as sales
  // either.
  await count(shop, [toppedUp, 6]);
  await bookExchange(shop, returnOf(await sell(shop, [toppedUp])));
  const { invoice } = await sell(shop, [toppedUp]);
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Wrong article' });
  await sell(shop, [await stockedLongAgo('Sold today')]);
  const restocked = await stockedLongAgo('Restocked');
  // Counting down to 0 takes the old pairs away. The three that follow came in today, so this
  // article is not idle.
  for (const qty of [0, 3]) await count(shop, [restocked, qty]);

  // An age of 200 days reaches the bands of 90 and 180 but not 365, hence the second bucket. Six
  // pairs at a cost of 500 make 3000.
  expect(await shop.get('/stock/ageing')).toMatchObject([
    { name: 'Topped up', idleDays: 200, bucket: 2, bucketDays: 180, valueAtCost: 3000_00, lastSoldOn: null },
  ]);
  const keeper = await shop.addStaff('STOCK_KEEPER');
  expect((await keeper.get<AgeingItem[]>('/stock/ageing'))[0]).not.toHaveProperty('valueAtCost');
});
