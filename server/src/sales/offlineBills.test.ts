/*
 * Tests what becomes of bills that a device made without the server and that arrive after the shop
 * has changed. The counter opens at ten, and the device bills at ten past with the pair, offers
 * and settings it last copied; a test then changes prices, stock or staff, moves the clock and
 * sends the bill. It must be booked as printed, and where the shop's own terms differ, the owner
 * gets a notification. The tests also cover bills that do not add up and stock counts that overlap
 * with a sale.
 */
import { randomUUID } from 'node:crypto';
import type { VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { InvoiceView, SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import type { Offer } from '@mirvo/domain/api/offers.ts';
import type { OwnerNotification } from '@mirvo/domain/api/push.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { expect, test } from 'vitest';
import { dayBook } from '#core/dayBook.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { codeOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, addOffer, markSeconds, offlineSaleOf, sell, stockOf } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

/** A counter whose cashier bills without the server at ten past ten. The bills arrive whenever a test sends them. */
async function openCounter() {
  server.setClock('2026-07-10T10:00+05:30');
  const shop = await server.openShop({ settings: { bankAccounts: [{ id: 'hdfc', name: 'HDFC' }] } });
  const shoe = await addArticle(shop);
  const cashier = await shop.addStaff('CASHIER');
  server.passMinutes(10);
  // Each call of made draws a serial, even if its fields name another. A test must set
  // proposedSerial itself after a refused bill, or after an online sale that took a number in
  // between.
  let serial = 0;
  // What the device knows of the pair and the offers. made reads it when it is called, so a test
  // has to copy prices or offers before it makes the bill.
  const device = { pair: shoe.pair() as VariantRecord, offers: [] as Offer[] };
  // Read once at opening, so a later change of the shop's settings does not reach the device.
  const settings = pricingSettingsOf(await shop.get<Shop>('/shops/current'));
  const made = (total = 1000_00, fields: Partial<SaveInvoiceRequest> = {}): SaveInvoiceRequest => {
    const bill = offlineSaleOf([device.pair], { payments: [{ mode: 'CASH', amount: total }], expectTotal: total });
    return {
      ...bill,
      asMade: { ...bill.asMade, offers: device.offers, settings },
      date: '2026-07-10',
      soldAt: '2026-07-10T04:40:00.000Z',
      proposedSerial: ++serial,
      prefix: 'MF',
      ...fields,
    };
  };
  return {
    shop,
    shoe,
    pair: shoe.pair(),
    cashier,
    made,
    arrive: async (bill: SaveInvoiceRequest) => (await cashier.post<SavedInvoice>('/sales/invoices', bill)).invoice,
    /** From now on, the device bills by the prices of this moment, or by the offers. */
    async copyPrices() {
      device.pair = (
        await cashier.get<{ variant: VariantRecord }>('/catalog/scan', { code: shoe.pair().barcode })
      ).variant;
    },
    async copyOffers() {
      device.offers = await cashier.get('/offers/running');
    },
    // The latest notification, or undefined if there is none.
    lastNews: async () => (await shop.get<OwnerNotification[]>('/push/notifications'))[0]?.body,
  };
}

test('a bill made offline arrives as it was printed, whatever the shop has changed since', async () => {
  const { shop, pair, made, arrive } = await openCounter();
  const { id: customerId } = await addCustomer(shop);
  const bill = made(1000_00, { customerId, payments: [{ mode: 'UPI', amount: 1000_00, bankAccountId: 'hdfc' }] });
  server.passMinutes(20);
  const place = { kind: 'SHOP', address: null, isDefault: true, active: true };
  await shop.post('/catalog/locations', { ...place, name: 'New showroom' });
  await shop.put('/shops/current/settings', { bankAccounts: [] });
  await shop.put('/shops/current', { invoicePrefix: 'KM' });
  // Closes the very day that the bill belongs to, which is what the owner is told about below.
  server.inShop(shop, (books) => books.saveProfile({ lastDayClosed: books.today }));

  const maker = await shop.addStaff('SALESMAN');
  // The cashier sends the bill, but the entries in the day book and the stock journal must carry
  // the name of the one who made it.
  const { id, number } = await arrive({ ...bill, asMade: { ...bill.asMade, cashierId: maker.staff.id } });
  // The prefix on the paper counts, although the shop has changed to KM since.
  expect(number).toBe('MF/C1/26-27/0001');
  const booked = { where: { refId: id } };
  const entries = server.inShop(shop, (books) => [...dayBook.list(books, booked), ...stockMoves.list(books, booked)]);
  expect(entries.map((entry) => entry.staffId)).toEqual([maker.staff.id, maker.staff.id]);
  expect((await shop.get<InvoiceView>(`/sales/invoices/${id}`)).invoice.createdAt).toBe(bill.soldAt);
  expect(await stockOf(shop, pair)).toBe(4);
  const [told] = await shop.get<OwnerNotification[]>('/push/notifications');
  expect(told?.body).toBe('It changes a day that was closed already');
  const refused = { serial: 2, date: '2026-07-10', prefix: 'MF', reason: 'Refused' };
  expect(await shop.post('/sales/void-number', refused)).toEqual({ number: 'MF/C1/26-27/0002' });
  // Four pairs are left, but at the old place. A sale made now draws on the new showroom, which
  // has become the default and holds none.
  expect((await sell(shop, [pair]).catch((error) => error)).code).toBe('STOCK_SHORT');
});

test('what its price and its tax follow from may all have changed before an offline bill arrives', async () => {
  const { shop, shoe, pair, cashier, made, arrive, ...device } = await openCounter();
  const { id: brandId } = await shop.post<Brand>('/catalog/brands', { name: 'Metro' });
  await shop.put(`/articles/${shoe.id}`, { brandId });
  await addOffer(shop, { scope: { type: 'BRAND', ids: [brandId] } });
  // The pair keeps its ₹1,000 sticker beside the new MRP of ₹1,200. With the brand's offer taken
  // off, the old sticker comes to the ₹900 billed below.
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  await sell(cashier, [pair]);
  await device.copyPrices();
  await device.copyOffers();
  // Serial 1 went to the online sale above, so the device goes on with 2.
  const bill = made(900_00, { lines: [{ variantId: pair.variantId, qty: 1, oldMrp: true }], proposedSerial: 2 });
  server.passMinutes(20);
  await shop.post(`/articles/${shoe.id}/relabelled`);
  await shop.put(`/articles/${shoe.id}`, { brandId: null });
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  const elsewhere = await shop.addStaff('CASHIER', { device: await shop.pairDevice() });
  await sell(elsewhere, [{ ...pair, qty: 4 }]);

  const { id } = await arrive(bill);
  // ₹900 with 5% inside holds ₹42.86 of tax, half of it CGST. Neither the relabelling, the lost
  // brand nor the composition scheme changes that.
  expect(await shop.get(`/sales/invoices/${id}/print`)).toMatchObject({
    invoice: { total: 900_00, cgst: 21_43 },
    lines: [{ oldMrp: true, total: 900_00 }],
    settings: { gstMode: 'REGULAR' },
  });
  // Five pairs, less one sold here and four elsewhere, leave none for the late bill, which is
  // booked all the same.
  expect(await stockOf(shop, pair)).toBe(-1);
});

test('a device that had not heard of a new tax rate, mode or name is booked as its paper says', async () => {
  const { shop, shoe, pair, arrive } = await openCounter();
  await shop.put(`/articles/${shoe.id}`, { name: 'Derby', taxKind: 'FIXED', gstRateBp: 1800 });
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  server.passMinutes(20);
  const customer = { name: 'Ravi', phone: '9847012345' };
  await addCustomer(shop, { ...customer, name: 'Ravi Traders' });
  // The sale carries the old name, the 5% rate and the customer's name as typed; what the shop has
  // changed meanwhile must not show on the print.
  const { id } = await arrive(offlineSaleOf([pair], { customer, soldAt: server.now() }));
  expect(await shop.get(`/sales/invoices/${id}/print`)).toMatchObject({
    invoice: { customer, taxMode: 'GST', taxable: 952_38, total: 1000_00 },
    lines: [{ name: 'Oxford', gstRateBp: 500 }],
  });
});

test('a bill is booked at terms that the shop never had together, and the owner is told', async () => {
  const { shop, shoe, pair, cashier, made, arrive, lastNews, ...device } = await openCounter();
  const offer = await addOffer(shop, { fromTime: '10:00', toTime: '10:30' });
  await device.copyOffers();
  // 10:29 in India, a minute before the offer ends, while the sale itself is at 10:31. The price
  // is judged by the first of these, so the owner hears nothing.
  const pricedAt = '2026-07-10T04:59:00.000Z';
  const inTime = made(900_00, { soldAt: '2026-07-10T05:01:00.000Z' });
  await arrive({ ...inTime, asMade: { ...inTime.asMade, pricedAt } });
  expect(await lastNews()).toBeUndefined();

  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: false });
  await shop.delete(`/offers/${offer.id}`);
  await sell(cashier, [pair]);
  server.passMinutes(20);
  const atOldPrice = made(900_00, { proposedSerial: 3 });
  // The list of pairs runs on past the bill's one line with an undefined entry, and that must not
  // keep the bill out.
  const unreadable = { customer: { id: '', name: '' }, pairs: [...(atOldPrice.asMade?.pairs ?? []), undefined] };
  expect((await arrive({ ...atOldPrice, asMade: { ...atOldPrice.asMade, ...unreadable } })).total).toBe(900_00);
  // The books now ask ₹1,200 without the offer, against ₹900 on the paper.
  expect(await lastNews()).toMatch(/Price change: ₹300.00$/);
});

test('an offline bill must come to what it says of itself or of its lines, or else to the price of today, and belong to this year', async () => {
  const { shop, shoe, made, arrive } = await openCounter();
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: false });
  expect(await codeOf(arrive(made(500_00)))).toBe('TOTAL_MISMATCH');
  // Without asMade there is nothing but today's price to go by, which is ₹1,200. The refused bills
  // used up no number, so serial 1 is tried again each time.
  expect(await codeOf(arrive(made(1000_00, { proposedSerial: 1, asMade: undefined })))).toBe('TOTAL_MISMATCH');
  expect(await codeOf(arrive(made(1000_00, { proposedSerial: 1, date: '2026-03-31' })))).toBe('BACKDATE_NOT_ALLOWED');
  expect((await arrive(made(1200_00, { proposedSerial: 1, asMade: undefined }))).total).toBe(1200_00);
  // The lines come to ₹800 as the customer was told. quoteAsMade leaves the bill discount out when
  // it prices by line totals, or the ₹50 would come off a second time.
  const reduced = made(800_00, { proposedSerial: 2, billDiscount: 50_00 });
  expect((await arrive({ ...reduced, asMade: { ...reduced.asMade, lineTotals: [800_00] } })).total).toBe(800_00);
  // The shop rounded to paise when it told the total, and the device did not know.
  const unrounded = made(900_40, { proposedSerial: 3 });
  const asMade = { ...unrounded.asMade, lineTotals: [900_40] };
  // quoteAsMade takes the printed total in place of its own rounding, as long as the round-off
  // stays within ₹5.
  expect((await arrive({ ...unrounded, asMade })).total).toBe(900_40);
});

test('a pair sold offline at a clearance price comes back with the MRP on its sticker', async () => {
  const { shop, shoe, pair, made, arrive, ...device } = await openCounter();
  await shop.put(`/articles/${shoe.id}`, { status: 'CLEARANCE', clearancePrice: 700_00 });
  await device.copyPrices();
  const { id } = await arrive(made(700_00));
  await shop.post(`/sales/invoices/${id}/cancel`, { reason: 'Returned' });
  // The cancelled sale brings the pair back, and the ₹700 it was sold at must not be taken for an
  // older MRP.
  expect(await shop.get('/catalog/scan', { code: pair.barcode })).toMatchObject({ variant: { oldMrp: null } });
});

// Five pairs in the books, and one is sold offline at ten past ten.
test.for([
  ['scanned afterwards', '10:20', 4, 4, 0],
  ['scanned afterwards, and another is missing', '10:20', 3, 3, 1],
  ['scanned before, and one is missing', '10:05', 4, 3, 1],
  ['scanned afterwards, with one that is kept aside', '10:20', 4, 3, 0],
  ['typed into the stock list afterwards', null, 4, 4, null],
  ['scanned, and typed into the stock list before the count ended', '10:20', 4, 4, 0],
] as const)('pairs that were %s are not taken out of the books twice', async ([how, at, found, left, short]) => {
  // A scan after the sale has missed the sold pair already: five less one is four, four are found,
  // and the bill takes nothing more. A scan at 10:05 came before the sale, so four found means one
  // is missing, and the bill takes another: three left, one short.
  const { shop, pair, made, arrive } = await openCounter();
  if (how.includes('aside')) await markSeconds(shop, pair.variantId);
  const bill = made();
  server.setClock(`2026-07-10T${at ?? '10:20'}+05:30`);
  const id = randomUUID();
  const cells = [{ variantId: pair.variantId, qty: found }];
  if (at) {
    await shop.post('/stock-audits', { id, scope: { kind: 'ALL' } });
    // The scans bear the time of the table, which decides on which side of the sale at 10:10 they
    // fall.
    const scannedAt = new Date(`2026-07-10T${at}+05:30`).toISOString();
    const scans = Array.from({ length: found }, () => ({ id: randomUUID(), barcode: pair.barcode, at: scannedAt }));
    await shop.post(`/stock-audits/${id}/scans`, { scans });
  }
  if (how.includes('typed')) {
    server.passMinutes(15);
    // With a scan at 10:20 this happens at 10:35, while the audit is still open.
    await shop.post('/stock/set', { reason: 'COUNT', cells });
  }
  if (at) await shop.post(`/stock-audits/${id}/finish`, { missing: 'KEEP' });
  // The bill comes last, when both the audit and the typed count are done.
  server.setClock('2026-07-10T10:40+05:30');
  await arrive(bill);

  expect(await stockOf(shop, pair)).toBe(left);
  if (at) expect(await shop.get(`/stock-audits/${id}`)).toMatchObject({ audit: { shortPairs: short } });
});

test.for([
  ['at its price', 2, true],
  ['at the new one, as the last pair', 1, false],
] as const)(
  'an old sticker that was sold elsewhere meanwhile %s is no reason to refuse a pair',
  async ([, stock, atOldMrp]) => {
    const { shop, shoe, pair, made, arrive, ...device } = await openCounter();
    // One pair is in stock when the MRP changes, so a single old sticker exists. The count below
    // may add a second pair, which has none.
    await shop.post('/stock/set', { reason: 'COUNT', cells: [{ variantId: pair.variantId, qty: 1 }] });
    await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
    await device.copyPrices();
    await shop.post('/stock/set', { reason: 'COUNT', cells: [{ variantId: pair.variantId, qty: stock }] });
    const atOldPrice = () => made(1000_00, { lines: [{ variantId: pair.variantId, qty: 1, oldMrp: true }] });
    // Both bills claim that one old sticker. They draw serials 1 and 2 here, so they have to
    // arrive in this order.
    const [bill, inAnotherWindow] = [atOldPrice(), atOldPrice()];
    const elsewhere = await shop.addStaff('CASHIER', { device: await shop.pairDevice() });
    // Takes the old sticker in the first case, and the last pair at the new price in the second.
    // Either way nothing is left that matches the bills.
    await sell(elsewhere, [{ ...pair, atOldMrp }]);
    await shop.post(`/articles/${shoe.id}/relabelled`);
    const { id } = await arrive(bill);
    expect(await shop.get(`/sales/invoices/${id}/print`)).toMatchObject({ lines: [{ oldMrp: true, total: 1000_00 }] });
    expect((await arrive(inAnotherWindow)).total).toBe(1000_00);
    const [told] = await shop.get<OwnerNotification[]>('/push/notifications');
    expect(told?.body).toMatch(/Price change: 1001$/);
  },
);

test('what nobody could ask the owner about any more is booked, and the owner is told', async () => {
  const { shop, pair, cashier, made, arrive } = await openCounter();
  const { id: customerId } = await addCustomer(shop, { kind: 'WHOLESALE', creditLimit: 500_00 });
  await markSeconds(shop, pair.variantId);
  // ₹1,000 on credit against a limit of ₹500.
  const onCredit = made(1000_00, { customerId, payments: [{ mode: 'UDHAAR', amount: 1000_00 }] });
  const seconds = made(700_00, { lines: [{ variantId: pair.variantId, qty: 1, bucket: 'SECONDS' }] });
  const reduced = made(100_00, { lines: [{ variantId: pair.variantId, qty: 1, discount: 900_00 }] });
  // Sells the one pair that was marked as seconds, so the late bill for seconds finds none and the
  // stock has to be corrected.
  await sell(await shop.addStaff('CASHIER', { device: await shop.pairDevice() }), [{ ...pair, bucket: 'SECONDS' }]);
  // The cashier's rights are cut down before the bills arrive, which must not stop them.
  const permissions = { ...cashier.staff.permissions, modules: { billing: ['create'] } };
  await shop.put(`/staff/${cashier.staff.id}`, { ...cashier.staff, permissions });

  for (const bill of [onCredit, seconds, reduced]) await arrive(bill);
  // Five pairs, less the one sold elsewhere and the three billed offline. The bill for seconds has
  // used up a good pair.
  expect(await stockOf(shop, pair)).toBe(1);
  // The newest comes first, so the reduced bill, which arrived last, leads the list.
  expect(await shop.get('/push/notifications')).toMatchObject([
    { body: expect.stringMatching(/Discount above limit: ₹900.00. Sell below cost: ₹100.00 · 1001$/) },
    { body: expect.stringMatching(/Stock correction: 1001$/) },
    {
      topic: 'LATE_BILL',
      title: 'MF/C1/26-27/0001 · Test cashier',
      body: expect.stringMatching(/^Made offline.+Credit over limit.*: ₹1,000.00 · Anita Menon$/),
    },
    { topic: 'SECURITY' },
  ]);
});
