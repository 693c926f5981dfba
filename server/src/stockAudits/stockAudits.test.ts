/*
 * Tests stock counts through the HTTP interface, from starting one to the stock that finishing
 * leaves behind. Each test opens its own shop, adds an article, starts a count through
 * `startCount` and sends scans built by `scansOf`. The expected numbers rest on an article having
 * five pairs of each size unless the test sets another stock. Much of it concerns pairs that could
 * be counted twice or wrongly missed: sold, received, kept aside or on their way during the count.
 */
import { randomUUID } from 'node:crypto';
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import type {
  AuditReview,
  AuditScansAnswer,
  AuditScope,
  StockAudit,
  StockAuditDetail,
} from '@mirvo/domain/api/stockAudits.ts';
import { expect, test } from 'vitest';
import { failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle, offlineSaleOf, sell, stockOf } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import type { TestShop } from '#testing/testShop.ts';

const server = testServer();

/**
 * Covers the whole shop unless a scope is given. `send` takes another client, so that a second
 * member of staff can scan into the same count.
 */
async function startCount(shop: TestShop, scope: AuditScope = { kind: 'ALL' }, locationId?: string) {
  const { audit } = await shop.post<{ audit: StockAudit }>('/stock-audits', { id: randomUUID(), scope, locationId });
  const url = `/stock-audits/${audit.id}`;
  const send = (scans: object[], api: ApiClient = shop) => api.post<AuditScansAnswer>(`${url}/scans`, { scans });
  return { url, send, review: (query = {}) => shop.get<AuditReview>(`${url}/review`, query) };
}

/**
 * Each call makes new ids, so sending the same array again is a repeat, while calling this again
 * gives further pairs. `found` is spread last and adds the outcome.
 */
const scansOf = ({ barcode }: { barcode: string }, pairs = 1, found = {}) =>
  Array.from({ length: pairs }, () => ({ id: randomUUID(), barcode, at: new Date().toISOString(), ...found }));

test('a scan counts once, whoever repeats it, and an undo holds even when it arrives first', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  const { url, send } = await startCount(shop);
  const [batch, late] = [scansOf(pair, 3), scansOf(pair)];

  await send(batch);
  // Another member of staff sends the same ids, and the total stays at 3.
  const repeated = await send(batch, await shop.addStaff('SALESMAN'));
  expect(repeated).toMatchObject({ countedPairs: 3, results: [{ counted: 3, expected: 5, inScope: true }, {}, {}] });
  // One of these scans has been booked, the other has not been sent yet.
  for (const scan of [batch[0], late[0]]) await shop.delete(`${url}/scans/${scan?.id}`);
  // Of the four scans sent here, the two taken back stay out, although one of them arrives for the
  // first time.
  expect((await send([...batch, ...late])).countedPairs).toBe(2);

  expect((await failureOf(startCount(shop))).code).toBe('AUDIT_OPEN_EXISTS');
  await shop.post(`${url}/cancel`, { reason: 'Wrong day' });
  expect((await failureOf(send(scansOf(pair)))).code).toBe('AUDIT_NOT_OPEN');
  // Cancelling corrects nothing: the two pairs counted leave the five in the books alone.
  expect(await stockOf(shop, pair)).toBe(5);
});

// Five pairs in the books, and one is sold during the count.
test.for([
  ['sold before its size is counted', 'before', 4, 0],
  ['sold after it was scanned', 'after', 5, 0],
  ['sold out of a customer’s hands, unscanned', 'after', 4, 0],
  ['sold, and another is missing', 'before', 3, -1],
  ['sold, and one more is found than the books had', 'after', 6, 1],
] as const)('a pair %s', async ([, when, scanned, diff]) => {
  // The books say 4 after the sale. A sale after the scans leaves open whether that pair was
  // scanned, so 5 scanned may mean 4 or 5 now and 4 may mean 3 or 4; both ranges hold the books'
  // 4, so nothing differs. Six scanned mean at least 5, hence one extra. A sale before the first
  // scan gives no such leeway, so 3 scanned are one short.
  const shop = await server.openShop();
  const pair = (await addArticle(shop, { sizes: ['8'] })).pair();
  const { url, send, review } = await startCount(shop);
  if (when === 'before') await sell(shop, [pair]);
  await send(scansOf(pair, scanned));
  if (when === 'after') await sell(shop, [pair]);

  // The sale falls within the count either way, so `soldDuring` is 1 in each case, whether it came
  // before or after the scans.
  expect((await review()).totals).toMatchObject({ soldDuring: 1, adjustPairs: Math.abs(diff) });
  await shop.post(`${url}/finish`, { missing: 'SHORT' });
  expect(await stockOf(shop, pair)).toBe(4 + diff);
});

test.for([
  ['SHORT', 0],
  ['KEEP', 5],
] as const)('finishing with %s puts pairs aside and leaves what is outside the scope', async ([missing, left]) => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { rack: 'R1' });
  const stray = (await addArticle(shop, { rack: 'R2' })).pair();
  // The rack is written in lower case with a Devanagari digit, and still has to match R1.
  const { url, send, review } = await startCount(shop, { kind: 'RACK', racks: ['r१'] });
  // For size 7 these become one damaged pair, one of the seconds, one good pair and one on
  // display.
  const findings = [
    { outcome: 'SINGLE_SHOE' },
    { outcome: 'BOX_DAMAGED' },
    { outcome: 'BOX_DAMAGED', boxFine: true },
    { outcome: 'DISPLAY_PIECE' },
  ];
  const found = findings.flatMap((finding) => scansOf(shoe.pair('7'), 1, finding));
  // Four pairs of size 7 and two of size 8 make 6; the stray pair is outside the scope and does
  // not add to the total.
  expect((await send([...found, ...scansOf(shoe.pair('8'), 2), ...scansOf(stray)])).countedPairs).toBe(6);

  const type = (size: string, qty: number) =>
    shop.post(`${url}/grid`, { cells: [{ variantId: shoe.pair(size).variantId, qty }] });
  // One pair of size 7 is on display, so a typed 0 is refused.
  expect((await failureOf(type('7', 0))).code).toBe('AUDIT_DISPLAY_INVALID');
  await type('8', 6);
  // The 6 typed for size 8 replace its two scans, and with the four of size 7 they make 10.
  expect((await shop.get<StockAuditDetail>(url)).audit.counters).toMatchObject([{ pairs: 10 }]);
  const before = await review({ missing });
  await shop.post(`${url}/finish`, { missing });

  const { rows } = await shop.get<ArticleStock>(`/articles/${shoe.id}`);
  // Size 7 had five pairs and four were found. Two of those are put aside, which leaves 2 good
  // ones, the display piece among them. The third size was not counted, so SHORT empties it and
  // KEEP leaves its five.
  expect(rows[0]?.cells).toMatchObject([{ qty: 2, damaged: 1, seconds: 1, display: 1 }, { qty: 6 }, { qty: left }]);
  expect(await stockOf(shop, stray)).toBe(5);
  // The finish has changed the stock by now, so a fresh calculation would differ. Equal totals
  // show that the stored result is read.
  expect((await review()).totals).toEqual(before.totals);
  // Size 7 is one pair short, and SHORT adds the five of the uncounted size: 6 pairs at a cost of
  // 500_00 each. With KEEP it is 1. The extra pair of size 8 does not offset this.
  expect(before.totals).toMatchObject({ uncountedSizes: 1, shortValue: (6 - left) * 500_00 });
  const salesman = await shop.addStaff('SALESMAN');
  expect(JSON.stringify([await salesman.get(`${url}/review`), await salesman.get('/stock-audits')])).not.toMatch(
    /value/i,
  );
  expect((await failureOf(shop.post(`${url}/finish`, { missing }))).code).toBe('AUDIT_NOT_OPEN');
});

test('pairs that come in during a count, in a size that nobody scanned, are not missing', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { sizes: ['7', '8'] });
  const set = (size: string, qty: number) =>
    shop.post('/stock/set', { reason: 'FOUND', cells: [{ variantId: shoe.pair(size).variantId, qty }] });
  // Emptied before the count starts, so that all the pairs the books have of size 7 later came in
  // during it.
  await set('7', 0);
  const { url, review } = await startCount(shop);
  await set('7', 3);
  await set('8', 7);
  // Size 7 has 3 in the books and 3 came in, so none is missing. Size 8 went from 5 to 7: the 2
  // that came in are excused and the other 5 are short.
  expect((await review()).totals).toMatchObject({ shortPairs: 5, uncountedSizes: 2 });
  await shop.post(`${url}/finish`, { missing: 'SHORT' });
  expect([await stockOf(shop, shoe.pair('7')), await stockOf(shop, shoe.pair('8'))]).toEqual([3, 2]);
});

test('counting the same faulty pairs again neither finds them extra nor puts them aside twice', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { sizes: ['8'] });
  async function countRack() {
    const { url, send } = await startCount(shop);
    await send([
      ...scansOf(shoe.pair(), 2),
      ...scansOf(shoe.pair(), 1, { outcome: 'SINGLE_SHOE' }),
      ...scansOf(shoe.pair(), 2, { outcome: 'BOX_DAMAGED' }),
    ]);
    await shop.post(`${url}/finish`, { missing: 'SHORT' });
    return (await shop.get<ArticleStock>(`/articles/${shoe.id}`)).rows[0]?.cells[0];
  }
  // The first count finds all five pairs and moves three of them aside.
  expect(await countRack()).toMatchObject({ qty: 2, damaged: 1, seconds: 2 });
  // Now the books have 2 good pairs and 3 aside, and the same five scans come in. As many faulty
  // ones are found as are kept, so they are taken for the known ones and 5 - 3 = 2 matches the
  // books.
  expect(await countRack()).toMatchObject({ qty: 2, damaged: 1, seconds: 2 });
});

test('faulty pairs that are kept aside hide no missing good one', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { sizes: ['8'], stock: 8 });
  const { variantId } = shoe.pair();
  await shop.post('/stock/rebucket', {
    id: randomUUID(),
    variantId,
    from: 'GOOD',
    to: 'DAMAGED',
    qty: 3,
    reason: 'DEFECT',
  });
  // The second count starts from what the first one left. First 4 + 3 scans stand against 5 good
  // pairs, so one is missing. Then 1 + 3 scans equal the 4 good pairs in the books, and only
  // setting the three known faulty ones apart shows that three are missing.
  for (const [good, left] of [
    [4, 4],
    [1, 1],
  ] as const) {
    const { url, send } = await startCount(shop);
    await send([...scansOf(shoe.pair(), good), ...scansOf(shoe.pair(), 3, { outcome: 'SINGLE_SHOE' })]);
    await shop.post(`${url}/finish`, { missing: 'SHORT' });
    const { rows } = await shop.get<ArticleStock>(`/articles/${shoe.id}`);
    expect(rows[0]?.cells[0]).toMatchObject({ qty: left, damaged: 3 });
  }
});

// Five pairs, one of which the books keep aside.
test.for([
  ['all scanned as good', 'SECONDS', { OK: 5 }, { qty: 4, seconds: 1 }],
  ['scanned with another fault than the books know', 'DAMAGED', { OK: 4, BOX_DAMAGED: 1 }, { qty: 4, damaged: 1 }],
  ['scanned with one that the books do not have', 'SECONDS', { OK: 6 }, { qty: 5, seconds: 1 }],
  [
    'beside a good one more than in the books, typed by somebody who looked',
    'DAMAGED',
    { typed: 5 },
    { qty: 5, damaged: 1 },
  ],
  ['written off after it was scanned', 'SECONDS', { OK: 5 }, { qty: 4, seconds: 0 }],
  ['written off after it was found faulty', 'DAMAGED', { OK: 4, SINGLE_SHOE: 1 }, { qty: 4, damaged: 0 }],
] as const)('a pair that is kept aside, %s, is not counted twice', async ([how, bucket, scanned, left]) => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { sizes: ['8'] });
  const { variantId } = shoe.pair();
  const one = { variantId, qty: 1 };
  // From here the books have 4 good pairs and one aside. Five scanned as good are one too many,
  // which the pair aside explains; with six, one stays unexplained and is added to the stock.
  await shop.post('/stock/rebucket', { ...one, id: randomUUID(), from: 'GOOD', to: bucket, reason: 'DEFECT' });
  const { url, send } = await startCount(shop);
  // A typed figure goes through the grid and leaves no scans, so the pair aside explains none of
  // it: 5 typed against 4 in the books add one.
  for (const [outcome, qty] of Object.entries(scanned))
    if (outcome === 'typed') await shop.post(`${url}/grid`, { cells: [{ variantId, qty }] });
    else await send(scansOf(shoe.pair(), qty, { outcome }));
  // The pair is gone from the books when the count finishes, yet it was among the scans. The
  // write-off came after the first scan, so it still counts as kept aside and no good pair is
  // added for it.
  if (how.startsWith('written off')) await shop.post('/stock/write-off', { ...one, id: randomUUID(), bucket });
  await shop.post(`${url}/finish`, { missing: 'SHORT' });
  const { rows } = await shop.get<ArticleStock>(`/articles/${shoe.id}`);
  expect(rows[0]?.cells[0]).toMatchObject(left);
});

// Of the shop's five pairs two were sent to the godown, which has none of its own.
test.for([
  ['that have come', 'godown', 2, 2],
  ['that have come, with one more', 'godown', 3, 3],
  ['that still stand where they were', 'shop', 5, 3],
  ['that still stand there, beside one less for a sale of which the books hear last,', 'shop', 4, 2],
  ['that have left, and another is missing', 'shop', 2, 2],
] as const)('pairs %s are counted once, whenever they are received', async ([how, place, scanned, left]) => {
  // Taken before anything else happens, so the sale sent at the end carries a time earlier than
  // the count.
  const soldAt = new Date().toISOString();
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { sizes: ['8'] });
  await shop.post('/catalog/locations', { name: 'Godown' });
  const { locations } = await shop.get<CatalogMasters>('/catalog/masters');
  const [main, godown] = [true, false].map((isDefault) => locations.find((one) => one.isDefault === isDefault)?.id);
  const lines = [{ articleId: shoe.id, colour: 'Black', sizes: { 8: 2 } }];
  const id = randomUUID();
  // From here the books have 3 pairs in the shop, none in the godown and two on the way. At either
  // place an excess is first explained by those two: 3 scanned in the godown leave one extra, and
  // 5 scanned in the shop leave none.
  await shop.post('/transfers', { id, fromLocationId: main, toLocationId: godown, lines });

  const locationId = place === 'shop' ? main : godown;
  const { url, send } = await startCount(shop, { kind: 'ALL' }, locationId);
  await send(scansOf(shoe.pair(), scanned));
  await shop.post(`${url}/finish`, { missing: 'SHORT' });
  // Received only after the finish. Had the count already added the two pairs in the godown, this
  // would add them again and give 4 instead of 2.
  await shop.post(`/transfers/${id}/receive`, {});
  // The count took the 4 scanned for 3 in stock and one still to leave, so it corrected nothing.
  // The late sale then brings 3 down to 2.
  if (how.includes('sale')) await shop.post('/sales/invoices', offlineSaleOf([shoe.pair()], { soldAt }));
  expect(await shop.get(`/articles/${shoe.id}`, { locationId })).toMatchObject({ total: left });
});

test('scans that arrive after a typed count, but were made before it, are part of it', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop, { sizes: ['8'] })).pair();
  const { url, send } = await startCount(shop);
  // Made before the figure is typed but sent after it, as from a device that was offline.
  const waiting = [...scansOf(pair, 3), ...scansOf(pair, 1, { outcome: 'DISPLAY_PIECE' })];
  await shop.post(`${url}/grid`, { cells: [{ variantId: pair.variantId, qty: 5 }] });
  // The three good scans count 0, and the display piece takes one from the typed 5, so the total
  // remains 4 + 1.
  expect((await send(waiting)).countedPairs).toBe(5);
  // This scan is made after the typing and comes on top.
  expect((await send(scansOf(pair))).countedPairs).toBe(6);
});

test('matching an unknown barcode counts all its scans, and only an editor may have it remembered', async () => {
  const shop = await server.openShop();
  const { variantId } = (await addArticle(shop)).pair();
  const { url, send } = await startCount(shop);
  // The barcode comes in two spellings, which have to be matched together.
  const scans = [...scansOf({ barcode: 'sup-77' }, 2), ...scansOf({ barcode: 'SUP-77' })];
  await send(scans);
  const match = (api: ApiClient) =>
    api.post(`${url}/unknown/${scans[0]?.id}/resolve`, { variantId, saveBarcode: true });

  // The salesman may match scans but not save a barcode, and the refusal must leave all three
  // unmatched for the next step.
  expect((await failureOf(match(await shop.addStaff('SALESMAN')))).code).toBe('FORBIDDEN');
  expect(await match(shop)).toEqual({ resolved: 3 });
  expect((await failureOf(match(shop))).code).toBe('AUDIT_SCAN_RESOLVED');
  // The saved barcode is recognised at once, so this scan needs no matching and makes 3 + 1.
  expect(await send(scansOf({ barcode: 'SUP-77' }))).toMatchObject({ countedPairs: 4 });
});
