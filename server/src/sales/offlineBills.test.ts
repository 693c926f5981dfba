import { randomUUID } from 'node:crypto';
import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import type { OwnerNotification } from '@mirvo/domain/api/push.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { expect, test } from 'vitest';
import { codeOf } from '#testing/apiClient.ts';
import {
  addArticle,
  addCustomer,
  addOffer,
  markSeconds,
  offlineSaleOf,
  saleOf,
  sell,
  stockOf,
} from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

/** A counter whose cashier bills without the server at ten past ten. The bills arrive whenever a test sends them. */
async function openCounter() {
  server.setClock('2026-07-10T10:00+05:30');
  const shop = await server.openShop({ settings: { bankAccounts: [{ id: 'hdfc', name: 'HDFC' }] } });
  const shoe = await addArticle(shop);
  const cashier = await shop.addStaff('CASHIER');
  server.passMinutes(10);
  let serial = 0;
  const made = (total = 1000_00, fields: Partial<SaveInvoiceRequest> = {}): SaveInvoiceRequest => ({
    ...saleOf([shoe.pair()], { payments: [{ mode: 'CASH', amount: total }], expectTotal: total }),
    date: '2026-07-10',
    soldAt: '2026-07-10T04:40:00.000Z',
    proposedSerial: ++serial,
    prefix: 'MF',
    ...fields,
  });
  const arrive = async (bill: SaveInvoiceRequest) =>
    (await cashier.post<SavedInvoice>('/sales/invoices', bill)).invoice;
  return { shop, shoe, pair: shoe.pair(), cashier, made, arrive };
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
  server.inShop(shop, (books) => books.saveProfile({ lastDayClosed: books.today }));

  expect((await arrive(bill)).number).toBe('MF/C1/26-27/0001');
  expect(await stockOf(shop, pair)).toBe(4);
  const [told] = await shop.get<OwnerNotification[]>('/push/notifications');
  expect(told?.body).toBe('It changes a day that was closed already');
  const refused = { serial: 2, date: '2026-07-10', prefix: 'MF', reason: 'Refused' };
  expect(await shop.post('/sales/void-number', refused)).toEqual({ number: 'MF/C1/26-27/0002' });
  expect((await sell(shop, [pair]).catch((error) => error)).code).toBe('STOCK_SHORT');
});

test('what its price and its tax follow from may all have changed before an offline bill arrives', async () => {
  const { shop, shoe, pair, cashier, made, arrive } = await openCounter();
  const { id: brandId } = await shop.post<Brand>('/catalog/brands', { name: 'Metro' });
  await shop.put(`/articles/${shoe.id}`, { brandId });
  await addOffer(shop, { scope: { type: 'BRAND', ids: [brandId] } });
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  await sell(cashier, [pair]);
  const bill = made(900_00, { lines: [{ variantId: pair.variantId, qty: 1, oldMrp: true }], proposedSerial: 2 });
  server.passMinutes(20);
  await shop.post(`/articles/${shoe.id}/relabelled`);
  await shop.put(`/articles/${shoe.id}`, { brandId: null });
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  const elsewhere = await shop.addStaff('CASHIER', { device: await shop.pairDevice() });
  await sell(elsewhere, [{ ...pair, qty: 4 }]);

  const { id } = await arrive(bill);
  expect(await shop.get(`/sales/invoices/${id}/print`)).toMatchObject({
    invoice: { total: 900_00, cgst: 21_43 },
    lines: [{ oldMrp: true, total: 900_00 }],
    settings: { gstMode: 'REGULAR' },
  });
  expect(await stockOf(shop, pair)).toBe(-1);
});

test('a device that had not heard of a new tax rate, mode or name is booked as its paper says', async () => {
  const { shop, shoe, pair, arrive } = await openCounter();
  await shop.put(`/articles/${shoe.id}`, { name: 'Derby', taxKind: 'FIXED', gstRateBp: 1800 });
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  server.passMinutes(20);
  const customer = { name: 'Ravi', phone: '9847012345' };
  await addCustomer(shop, { ...customer, name: 'Ravi Traders' });
  const { id } = await arrive(offlineSaleOf([pair], { customer, soldAt: server.now() }));
  expect(await shop.get(`/sales/invoices/${id}/print`)).toMatchObject({
    invoice: { customer, taxMode: 'GST', taxable: 952_38, total: 1000_00 },
    lines: [{ name: 'Oxford', gstRateBp: 500 }],
  });
});

test('a pair sold online at a new price does not mean that the copy on the device has it already', async () => {
  const { shop, shoe, pair, cashier, made, arrive } = await openCounter();
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: false });
  await sell(cashier, [pair]);
  expect((await arrive(made(1000_00, { proposedSerial: 2 }))).total).toBe(1000_00);
  server.passMinutes(5);
  await sell(cashier, [pair]);
  expect(await codeOf(arrive(made(1000_00, { proposedSerial: 4 })))).toBe('TOTAL_MISMATCH');
});

test('the owner is told of an old price, and a device that has billed at the new one bills at no older one, nor for last year', async () => {
  const { shop, shoe, pair, cashier, made, arrive } = await openCounter();
  const offer = await addOffer(shop, { name: 'Morning', fromTime: '07:00', toTime: '08:00' });
  await arrive(made());
  const atOldPrice = made(1000_00, { soldAt: '2026-07-10T04:45:00.000Z' });
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 6000_00, keepOldSticker: false });
  await arrive(atOldPrice);
  const [told] = await shop.get<OwnerNotification[]>('/push/notifications');
  expect(told?.body).toMatch(/Price change: ₹1,000.00$/);
  await arrive(made(6000_00));
  expect(await codeOf(arrive({ ...made(), proposedSerial: 4 }))).toBe('TOTAL_MISMATCH');
  await sell(cashier, [pair]);

  expect(await codeOf(arrive({ ...made(), proposedSerial: 5 }))).toBe('TOTAL_MISMATCH');
  expect(await codeOf(arrive({ ...made(5400_00), proposedSerial: 5 }))).toBe('TOTAL_MISMATCH');
  await shop.delete(`/offers/${offer.id}`);
  await arrive({ ...made(6000_00), proposedSerial: 5 });
  expect(await codeOf(arrive({ ...made(6000_00), date: '2026-03-31', proposedSerial: 1 }))).toBe(
    'BACKDATE_NOT_ALLOWED',
  );
});

// Five pairs in the books, and one is sold offline at ten past ten.
test.for([
  ['scanned afterwards', '10:20', 4, 4, 0],
  ['scanned afterwards, and another is missing', '10:20', 3, 3, 1],
  ['scanned before, and one is missing', '10:05', 4, 3, 1],
  ['typed into the stock list afterwards', null, 4, 4, null],
  ['scanned, and typed into the stock list before the count ended', '10:20', 4, 4, 0],
] as const)('pairs that were %s are not taken out of the books twice', async ([how, at, found, left, short]) => {
  const { shop, pair, made, arrive } = await openCounter();
  const bill = made();
  server.setClock(`2026-07-10T${at ?? '10:20'}+05:30`);
  const id = randomUUID();
  const cells = [{ variantId: pair.variantId, qty: found }];
  if (at) {
    await shop.post('/stock-audits', { id, scope: { kind: 'ALL' } });
    await shop.post(`/stock-audits/${id}/grid`, { cells });
  }
  if (how.includes('typed')) {
    server.passMinutes(15);
    await shop.post('/stock/set', { reason: 'COUNT', cells });
  }
  if (at) await shop.post(`/stock-audits/${id}/finish`, { missing: 'KEEP' });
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
    const { shop, shoe, pair, made, arrive } = await openCounter();
    await shop.post('/stock/set', { reason: 'COUNT', cells: [{ variantId: pair.variantId, qty: 1 }] });
    await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
    await shop.post('/stock/set', { reason: 'COUNT', cells: [{ variantId: pair.variantId, qty: stock }] });
    const atOldPrice = () => made(1000_00, { lines: [{ variantId: pair.variantId, qty: 1, oldMrp: true }] });
    const [bill, inAnotherWindow] = [atOldPrice(), atOldPrice()];
    const elsewhere = await shop.addStaff('CASHIER', { device: await shop.pairDevice() });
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
  const { id: customerId } = await addCustomer(shop, { creditLimit: 500_00 });
  await markSeconds(shop, pair.variantId);
  const onCredit = made(1000_00, { customerId, payments: [{ mode: 'UDHAAR', amount: 1000_00 }] });
  const seconds = made(700_00, { lines: [{ variantId: pair.variantId, qty: 1, bucket: 'SECONDS' }] });
  const reduced = made(100_00, { lines: [{ variantId: pair.variantId, qty: 1, discount: 900_00 }] });
  await sell(await shop.addStaff('CASHIER', { device: await shop.pairDevice() }), [{ ...pair, bucket: 'SECONDS' }]);
  const permissions = { ...cashier.staff.permissions, modules: { billing: ['create'] } };
  await shop.put(`/staff/${cashier.staff.id}`, { ...cashier.staff, permissions });

  for (const bill of [onCredit, seconds, reduced]) await arrive(bill);
  expect(await stockOf(shop, pair)).toBe(1);
  expect(await shop.get('/push/notifications')).toMatchObject([
    { body: expect.stringMatching(/Discount above limit: ₹900.00. Sell below cost: ₹100.00 · 1001$/) },
    { body: expect.stringMatching(/Stock correction: 1001$/) },
    {
      title: 'MF/C1/26-27/0001 · Test cashier',
      body: expect.stringMatching(/^Made offline.+Credit over limit.*: ₹1,000.00 · Anita Menon$/),
    },
    { topic: 'SECURITY' },
  ]);
});
