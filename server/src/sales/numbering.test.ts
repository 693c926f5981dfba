/*
 * Tests how bills get their numbers through the real routes: online, offline and voided ones draw
 * from one series per device and financial year. Most tests open a counter at a fixed time, turn
 * an ordinary bill into an offline one by adding a date and a proposed serial, and compare the
 * serials that come back. Around this they check which date, price and tax a late bill is booked
 * at, and when it is refused. Amounts are in paise.
 */
import type { InvoiceList, InvoiceView, SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { NextNumber } from '@mirvo/domain/api/offline.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { expect, test } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, addOffer, saleOf, sell, stockOf } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();
const TODAY = '2027-04-01';

async function openCounter(at = `${TODAY}T18:00`) {
  server.setClock(`${at}+05:30`);
  const shop = await server.openShop();
  const pair = (await addArticle(shop, { stock: 20 })).pair();
  return {
    shop,
    pair,
    bill: (amount = 1000_00) => saleOf([pair], { payments: [{ mode: 'CASH', amount }], expectTotal: amount }),
    // Posts the bill and reads it back, so that the tests see what was stored; where both answers
    // have a field, the one read back wins.
    async save(body: SaveInvoiceRequest) {
      const saved = (await shop.post<SavedInvoice>('/sales/invoices', body)).invoice;
      return { ...saved, ...(await shop.get<InvoiceView>(`/sales/invoices/${saved.id}`)).invoice };
    },
    next: async () => (await shop.get<NextNumber>('/sales/next-number')).next,
  };
}

const offline = (bill: SaveInvoiceRequest, proposedSerial: number, date = TODAY) => ({
  ...bill,
  couponCode: null,
  date,
  proposedSerial,
});

test('a bill is booked once, however and however often it is sent', async () => {
  const { shop, pair, bill, save, next } = await openCounter();
  const sent = { ...bill(), couponCode: 'MISTYPED' };
  // Three requests with the same id race each other, and a fourth brings the same bill as an
  // offline one, without its coupon code.
  const answers = await Promise.all([save(sent), save(sent), save(sent)]);
  answers.push(await save(offline(sent, 1)));

  expect(new Set(answers.map((invoice) => invoice.number))).toEqual(new Set(['MF/C1/27-28/0001']));
  // The same id with other contents is not taken for a repeat.
  expect((await failureOf(save({ ...sent, billDiscount: 1 }))).code).toBe('ID_CONFLICT');
  // One pair gone from 20, the next number is 2, and there is one invoice: the repeats left no
  // trace.
  expect([await stockOf(shop, pair), await next(), (await shop.get<InvoiceList>('/sales/invoices')).total]).toEqual([
    19, 2, 1,
  ]);
});

test('a second number drawn for a bill that had one does not hold up the bills behind it', async () => {
  const { bill, save } = await openCounter();
  const sent = bill();
  await save(sent);
  // The bill keeps serial 1, but the 2 that its device drew is used up as well. Otherwise the bill
  // with serial 3 behind it would be refused with NUMBER_GAP.
  expect([(await save(offline(sent, 2))).serial, (await save(offline(sent, 2))).serial]).toEqual([1, 1]);
  expect((await save(offline(bill(), 3))).serial).toBe(3);
});

test('online bills, offline bills and voided numbers share one series without gaps', async () => {
  const { shop, bill, save, next } = await openCounter();
  const voidNumber = (serial: number) => shop.post('/sales/void-number', { serial, date: TODAY, reason: 'Refused' });
  await save(bill());
  expect((await failureOf(save(offline(bill(), 1)))).code).toBe('NUMBER_ALREADY_USED');
  // Serial 1 is taken and 2 is still open, so 3 can be neither booked nor voided yet. Voiding 2
  // closes the gap.
  expect((await failureOf(save(offline(bill(), 3)))).code).toBe('NUMBER_GAP');
  expect((await failureOf(voidNumber(3))).code).toBe('NUMBER_GAP');
  await voidNumber(2);
  expect((await failureOf(voidNumber(2))).code).toBe('NUMBER_ALREADY_USED');

  const third = await save(offline(bill(), 3));
  expect(third).toMatchObject({ number: 'MF/C1/27-28/0003', offline: true });
  expect(await shop.get(`/sales/invoices/${third.id}/print`)).toMatchObject({ copy: 'DUPLICATE' });
  // The server goes on counting after the serial that came from offline: 4 now, then 5.
  expect([(await save(bill())).serial, await next()]).toEqual([4, 5]);
});

test('each device and each financial year counts for itself', async () => {
  const { shop, pair, bill, save } = await openCounter('2027-03-31T23:40');
  // From 23:40 to ten past midnight on 1 April, which begins the financial year 27-28. The late
  // bill of 31 March still gets number 1 of 26-27.
  server.passMinutes(30);
  await save(bill());
  const second = await shop.addStaff('CASHIER', { device: await shop.pairDevice() });
  expect((await sell(second, [pair])).invoice.number).toBe('MF/C2/27-28/0001');
  expect(await save(offline(bill(), 1, '2027-03-31'))).toMatchObject({
    number: 'MF/C1/26-27/0001',
    date: '2027-03-31',
  });
});

test('an offline bill comes late unasked, but from no year before its device or the last bill of it', async () => {
  const { shop, bill, save } = await openCounter(`${TODAY}T23:40`);
  const cashier = await shop.addStaff('CASHIER');
  server.passMinutes(30);
  const refused = async (serial: number, date: string) => (await failureOf(save(offline(bill(), serial, date)))).code;

  // October 2026 lies in the financial year before the one in which this device was set up. The
  // refusal uses up no number, as the next bill takes serial 1 again.
  expect(await refused(1, '2026-10-20')).toBe('BACKDATE_NOT_ALLOWED');
  // It is 2 April by now, and a cashier may still send the bill of the day before.
  const { invoice } = await cashier.post<SavedInvoice>('/sales/invoices', offline(bill(), 1));
  expect((await shop.get<InvoiceView>(`/sales/invoices/${invoice.id}`)).invoice.date).toBe(TODAY);
});

test('a bill from a device whose clock is wrong keeps its date within the month, at the offers of the true one', async () => {
  const { shop, bill, save } = await openCounter('2027-05-04T18:00');
  await addOffer(shop, { endDate: '2027-05-03' });
  // The bill is dated within the offer, but the true day is 4 May, when the offer has ended and
  // the pair costs ₹1,000 again.
  expect((await failureOf(save(offline(bill(900_00), 1, '2027-05-02')))).code).toBe('TOTAL_MISMATCH');
  // 2 May is past and in the same month, so it stays. 7 May has not come yet and 29 April is in
  // another month, so both are booked on 4 May.
  for (const [index, [printed, booked]] of [
    ['2027-05-02', '2027-05-02'],
    ['2027-05-07', '2027-05-04'],
    ['2027-04-29', '2027-05-04'],
  ].entries())
    expect((await save(offline(bill(), index + 1, printed))).date).toBe(booked);
});

test('while the retail counter is switched off, only bills that were made offline come in', async () => {
  const { shop, bill, save } = await openCounter();
  const booked = bill();
  await save(booked);
  await shop.put('/shops/current/settings', {
    lines: { retail: false, wholesale: true, production: false, repair: false },
  });
  expect((await failureOf(save(bill()))).code).toBe('LINE_OFF');
  // A bill that was booked before the switch may be sent again and gets its old serial; a new one
  // passes because it was made offline.
  expect([(await save(booked)).serial, (await save(offline(bill(), 2))).serial]).toEqual([1, 2]);
});

test('an offline bill for a size that was retired before it came brings the size back', async () => {
  const { shop, pair, bill, save } = await openCounter();
  await shop.put('/shops/current/settings', { allowNegativeStock: true });
  await shop.post('/stock/set', { reason: 'COUNT', cells: [{ variantId: pair.variantId, qty: 0 }] });
  await shop.put(`/articles/variants/${pair.variantId}`, { active: false });
  expect((await failureOf(save(bill()))).code).toBe('NOT_FOUND');
  expect((await save(offline(bill(), 1))).serial).toBe(1);
  // The count had set the stock to 0, and the pair that was sold takes it to -1.
  expect(await stockOf(shop, pair)).toBe(-1);
});

test('an offline bill keeps its printed tax when the typed mobile is that of a dealer in another state', async () => {
  const { shop, bill, save } = await openCounter();
  const dealer = await addCustomer(shop, { phone: '9845012345', gstin: '29AAPFU0939F1ZV' });
  const saved = await save(offline({ ...bill(), customer: { name: 'Anita', phone: dealer.phone } }, 1));
  expect(saved.customerId).toBe(dealer.id);
  // ₹1,000 with 5% tax inside is ₹952.38 and ₹47.62, half of which is the CGST of ₹23.81. The
  // dealer's state would have made it IGST, which the customer's paper does not show.
  expect(await shop.get(`/sales/invoices/${saved.id}/print`)).toMatchObject({
    invoice: { customer: { gstin: null }, interState: false, cgst: 23_81, igst: 0 },
  });
  expect(await shop.get(`/customers/${dealer.id}`)).toMatchObject({ customer: { gstin: dealer.gstin } });
});
