/*
 * Runs the day close through the API on a server with a set clock. The first tests cover the
 * figures, the lock and who may pass it. The later ones hold to one rule from many sides: counted
 * cash stands, and what is entered afterwards either explains the count or moves the cash after
 * it. Amounts are in paise, and most tests read the outcome from the cash in hand instead of the
 * single correcting entries.
 */
import { randomUUID } from 'node:crypto';
import type { CashInHand, DayBook, Expense } from '@mirvo/domain/api/accounts.ts';
import type { VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { ClosedDayList, CloseDayResult, DayClose, DayCloseSummary } from '@mirvo/domain/api/dayClose.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { expect, it } from 'vitest';
import { arrangePurchasing } from '#purchases/testPurchases.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { type ApiClient, codeOf, failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, offlineSaleOf, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();
const [YESTERDAY, TODAY, TOMORROW] = ['2026-06-09', '2026-06-10', '2026-06-11'];

function openShop() {
  // 06:00 UTC is 11:30 in India, well inside the day on both clocks.
  server.setClock(`${TODAY}T06:00:00Z`);
  return server.openShop();
}

/**
 * Counts an empty drawer for today unless the fields say otherwise. A test that does not care
 * about cash can so close a day without trade at no difference.
 */
const close = (api: ApiClient, fields: object = {}) =>
  api.post<CloseDayResult>('/day-close', { date: TODAY, countedCash: 0, ...fields });
/**
 * Each call makes a new id, so that two equal expenses stay two entries.
 */
const spend = (api: ApiClient, fields: object = {}) =>
  api.post('/accounts/expenses', { id: randomUUID(), category: 'Rent', amount: 100_00, mode: 'CASH', ...fields });
const enterOpening = (api: ApiClient, amount: number, date = YESTERDAY) =>
  api.put('/accounts/opening', { rows: [{ kind: 'CASH', amount, date }] });

it('sums the day from its bills, returns and money', async () => {
  const shop = await openShop();
  const [shoe, customer] = [await addArticle(shop), await addCustomer(shop)];
  const returned = await sell(shop, [{ ...shoe.pair(), qty: 2 }]);
  await sell(shop, [{ ...shoe.pair('8'), discount: 100_00 }], {
    customerId: customer.id,
    payments: [
      { mode: 'UPI', amount: 500_00 },
      { mode: 'UDHAAR', amount: 400_00 },
    ],
  });
  const mistake = await sell(shop, [shoe.pair()]);
  await shop.post(`/sales/invoices/${mistake.invoice.id}/cancel`, { reason: 'Wrong size' });
  await bookExchange(shop, returnOf(returned));
  await spend(shop);
  for (const [from, to] of [
    ['CASH', 'BANK'],
    ['UPI', 'BANK'],
  ])
    await shop.post('/accounts/transfer', { id: randomUUID(), from, to, amount: 200_00 });

  // Cash: 2000_00 from the first sale, 1000_00 in and out again for the cancelled one, less
  // 1000_00 refunded, 100_00 spent and 200_00 banked, leaves 700_00. UPI keeps 300_00 of its
  // 500_00, and the bank has 200_00 from each side. The bills come to 2900_00, of which 400_00 is
  // udhaar.
  const summary = await shop.get<DayCloseSummary>('/day-close/preview', { date: TODAY });
  expect(summary).toMatchObject({
    closed: null,
    cash: { opening: 0, expected: 700_00 },
    byMode: { UPI: { closing: 300_00 }, BANK: { closing: 400_00 } },
    bills: { count: 2, pairs: 3, value: 2900_00, moneyReceived: 2500_00, udhaarGiven: 400_00 },
    cancelled: { count: 1, value: 1000_00 },
    returns: { pairs: 1, returnsOnly: { count: 1, value: 1000_00 }, refunded: 1000_00 },
    discounts: { amount: 100_00, bills: 1, byHand: 100_00 },
    refunds: 1000_00,
    deposits: 200_00,
    expenses: { total: 100_00 },
  });
  // toMatchObject lets further keys pass, so the categories and their order are compared on their
  // own.
  expect(Object.keys(summary.byCategory)).toEqual(['SALE', 'REFUND', 'EXPENSE', 'DEPOSIT']);
});

it('tells of a bill that is cancelled after its day was closed, and of what was granted for it', async () => {
  // 18:25 UTC is 23:55 in India. Ten minutes later it is 11 June there, so the bill and its
  // cancellation fall on different days.
  server.setClock(`${TODAY}T18:25:00Z`);
  const shop = await server.openShop();
  const { invoice } = await sell(shop, [(await addArticle(shop)).pair()]);
  await close(shop);
  server.passMinutes(10);
  await shop.post(`/day-close/${TODAY}/reopen`);
  const path = `/sales/invoices/${invoice.id}/cancel`;
  const cashier = await shop.addStaff('CASHIER', { permissions: { modules: { billing: ['view', 'edit'] } } });
  await shop.approved(cashier, (api) => api.post(path, { reason: 'Wrong size' }));

  // Asks for the day of the cancellation, not that of the bill: the cancelled bill and the
  // approval must both show up there.
  const summary = await shop.get<DayCloseSummary>('/day-close/preview', { date: '2026-06-11' });
  expect(summary).toMatchObject({
    cancelled: { count: 1, rows: [{ number: invoice.number }] },
    approvals: { rows: [{ summary: `₹1,000.00 · ${invoice.number}` }] },
  });
});

it('locks a closed day, and lets only the owner count it again or reopen it', async () => {
  const shop = await openShop();
  const manager = await shop.addStaff('MANAGER', { name: 'Meera' });
  await close(manager, { date: YESTERDAY });
  const notes = [
    { denomination: 500, count: 2 },
    { denomination: 1, count: 47 },
  ];
  // Nothing was traded and yesterday was counted at 0, so the whole 1047_00 is difference.
  expect((await close(manager, { countedCash: null, denominations: notes })).dayClose).toMatchObject({
    countedCash: 1047_00,
    difference: 1047_00,
  });

  expect(await failureOf(close(shop))).toMatchObject({
    code: 'DAY_ALREADY_CLOSED',
    details: { closedByName: 'Meera' },
  });
  // The manager closed the day and is still held by the lock, and may neither count again nor
  // reopen.
  expect(await codeOf(spend(manager))).toBe('DAY_CLOSED');
  expect(await codeOf(close(manager, { reclose: true }))).toBe('FORBIDDEN');
  expect(await codeOf(manager.post(`/day-close/${TODAY}/reopen`))).toBe('FORBIDDEN');
  // The new count of 0 meets an expected 0: the earlier 1047_00 is no part of what the day should
  // hold.
  expect(await close(shop, { reclose: true })).toMatchObject({
    reclosed: true,
    dayClose: { difference: 0, summary: { reclosed: true } },
  });

  expect(await codeOf(shop.post(`/day-close/${YESTERDAY}/reopen`))).toBe('DAY_NOT_LAST_CLOSED');
  // With today's close gone the lock falls back to yesterday, and the manager can enter today's
  // expense again.
  await shop.post(`/day-close/${TODAY}/reopen`);
  expect((await shop.get<Shop>('/shops/current')).lastDayClosed).toBe(YESTERDAY);
  await spend(manager);
});

it('also locks the stock and the accounts of a closed day, where no money moves', async () => {
  const shop = await openShop();
  const [manager, { bill, supplier }] = [await shop.addStaff('MANAGER'), await arrangePurchasing(shop)];
  await close(shop);
  // Goods on consignment and a supplier's opening balance touch no cash, yet both are refused to
  // the manager. The owner's purchase below goes through on the same closed day.
  expect(await codeOf(manager.post('/purchases', bill({ consignment: true })))).toBe('DAY_CLOSED');
  expect(await codeOf(manager.post(`/suppliers/${supplier.id}/opening`, { amount: 500_00 }))).toBe('DAY_CLOSED');
  await shop.post('/purchases', bill());
});

it('keeps the lock where it is when a skipped day is closed afterwards', async () => {
  const shop = await openShop();
  await close(shop);
  // Closed out of order: the lock follows the latest close and so must not move back to yesterday.
  await close(shop, { date: YESTERDAY });
  expect((await shop.get<Shop>('/shops/current')).lastDayClosed).toBe(TODAY);
  expect(await shop.get('/day-close', { from: TODAY, to: TODAY })).toMatchObject({ rows: [{ date: TODAY }] });
});

it('keeps what a day showed when it was closed, and gives its late bills to the count that they explain', async () => {
  server.setClock(`${TODAY}T18:10:00Z`);
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const { variant } = await shop.get<{ variant: VariantRecord }>('/catalog/scan', { code: shoe.pair().barcode });
  // Sold at 23:40 in India but sent after the close at 23:45. The second bill is sold at 23:50,
  // after the count.
  const before = offlineSaleOf([variant], { soldAt: server.now() });
  server.passMinutes(5);
  const { dayClose } = await close(shop, { countedCash: 1000_00 });
  // The books know of no sale yet, so the counted 1000_00 is all surplus.
  expect(dayClose.difference).toBe(1000_00);
  server.passMinutes(5);
  const after = offlineSaleOf([variant], { soldAt: server.now(), date: TODAY, proposedSerial: 2 });
  for (const bill of [before, after]) await shop.post('/sales/invoices', bill);
  // The stored close stays as it was, while the preview works with the figures of now and finds
  // both bills.
  expect(await shop.get(`/day-close/${TODAY}`)).toEqual(dayClose);
  expect(await shop.get('/day-close/preview', { date: TODAY })).toMatchObject({
    closed: dayClose,
    bills: { count: 2 },
  });

  server.passMinutes(15);
  // The first bill explains the 1000_00 that was counted, and the second comes on top of it. The
  // next day thus opens with 2000_00 and has no difference, whereas counting both bills on top
  // would open it with 3000_00.
  await close(shop, { date: TOMORROW, countedCash: 2000_00 });
  const { rows } = await shop.get<ClosedDayList>('/day-close', { from: TODAY, to: TOMORROW });
  expect(rows).toMatchObject([{ difference: 0 }, { difference: 1000_00, bills: 0 }]);
});

it('takes the opening cash that somebody enters in place of what an earlier day was counted with', async () => {
  const shop = await openShop();
  const cash = async () => (await shop.get<CashInHand>('/accounts/cash-in-hand', { date: TODAY })).cash;
  await close(shop, { date: YESTERDAY, countedCash: 120_00 });
  // Opening cash entered for today takes the place of the 120_00 carried over, and reopening
  // yesterday must not disturb it.
  await enterOpening(shop, 500_00, TODAY);
  expect(await cash()).toBe(500_00);
  await shop.post(`/day-close/${YESTERDAY}/reopen`);
  expect(await cash()).toBe(500_00);
  // Today is counted first, and still matches when yesterday is.
  await close(shop, { countedCash: 500_00 });
  // Yesterday had nothing in the books and shows 120_00 over, but its count must not push aside
  // the opening cash entered for today.
  await close(shop, { date: YESTERDAY, countedCash: 120_00 });
  const { rows } = await shop.get<ClosedDayList>('/day-close', { from: YESTERDAY, to: TODAY });
  expect([await cash(), rows]).toMatchObject([500_00, [{ difference: 0 }, { difference: 120_00 }]]);
});

it('keeps opening cash that was entered before the day before it was counted', async () => {
  const shop = await openShop();
  const expense = { id: randomUUID(), category: 'Rent', amount: 100_00, mode: 'CASH', date: YESTERDAY };
  const { id } = await shop.post<Expense>('/accounts/expenses', expense);
  // The reclose flag lets the same call serve both rounds; in the first there is no earlier close.
  // Each time today must hold the entered opening, not yesterday's 50_00.
  for (const amount of [600_00, 700_00]) {
    await enterOpening(shop, amount, TODAY);
    await close(shop, { date: YESTERDAY, countedCash: 50_00, reclose: true });
    expect(await shop.get('/accounts/cash-in-hand', { date: TODAY })).toEqual({ cash: amount });
  }
  await close(shop, { countedCash: 690_00 });
  // Cancelling the expense gives yesterday 100_00 back in the books, but today has been counted
  // since and stays at 690_00.
  await shop.post(`/accounts/expenses/${id}/cancel`, { reason: 'Entered twice' });
  expect(await shop.get('/accounts/cash-in-hand', { date: TODAY })).toEqual({ cash: 690_00 });
});

it.each([
  { what: 'under a wrong head', typed: 300_00, right: [300_00] },
  { what: 'of a wrong amount, in a drawer that was wrong anyway', typed: 300_00, right: [350_00], extra: 30_00 },
  { what: 'that was two', typed: 570_00, right: [340_00, 230_00] },
])('puts an expense $what right after its day was counted, in either order', async ({ typed, right, extra = 0 }) => {
  // Between the two entries the books are off by a whole expense, so each order passes through a
  // different state and must end the same.
  for (const isRightFirst of [false, true]) {
    const shop = await openShop();
    const expense = (amount: number) => ({ id: randomUUID(), category: 'Rent', amount, mode: 'CASH', date: TODAY });
    await enterOpening(shop, 10_000_00);
    const { id } = await shop.post<Expense>('/accounts/expenses', expense(typed));
    // The drawer holds what the right entries leave, plus an error that nothing explains. In the
    // second case that is 10_000_00 - 350_00 + 30_00 = 9680_00, and 9530_00 once the wages are
    // paid.
    const countedCash = 10_000_00 - sumOf(right, (amount) => amount) + extra;
    await close(shop, { countedCash });
    // Wages that are paid once the drawer has been counted are no part of it.
    await shop.post('/accounts/expenses', expense(150_00));
    const cancel = () => shop.post(`/accounts/expenses/${id}/cancel`, { reason: 'Wrong' });
    if (!isRightFirst) await cancel();
    for (const amount of right) await shop.post('/accounts/expenses', expense(amount));
    if (isRightFirst) await cancel();
    expect(await shop.get('/accounts/cash-in-hand', { date: TODAY })).toEqual({ cash: countedCash - 150_00 });
  }
});

it('leaves no trace of what was entered and undone after a count that was short', async () => {
  const shop = await openShop();
  const cash = () => shop.get('/accounts/cash-in-hand', { date: TODAY });
  const shoe = await addArticle(shop);
  await enterOpening(shop, 5000_00);
  await close(shop, { date: YESTERDAY, countedCash: 5000_00 });
  await close(shop, { countedCash: 4700_00 });
  // The sale brings 1000_00 and its cancellation pays it back. If part of that refund were taken
  // for the missing 300_00, the cash would end above 4700_00.
  const { invoice } = await sell(shop, [shoe.pair()]);
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Not wanted' });
  expect(await cash()).toEqual({ cash: 4700_00 });
});

it('explains a short count by what is put right after it, and not by a refund of the same evening', async () => {
  const shop = await openShop();
  const { invoice } = await sell(shop, [(await addArticle(shop)).pair()]);
  // With one sale of 1000_00 in the books, the count is 4700_00 over.
  await close(shop, { countedCash: 5700_00 });
  // The expense and the opening cash together explain that surplus: 5000_00 + 1000_00 - 300_00 is
  // the counted 5700_00. The refund below is paid out after the count and takes the cash down to
  // 4700_00.
  await spend(shop, { amount: 300_00 });
  await enterOpening(shop, 5000_00);
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Returned' });
  expect(await shop.get('/accounts/cash-in-hand', { date: TODAY })).toEqual({ cash: 4700_00 });
});

it('takes an expense for counted that is entered the day after the first count, though nobody entered opening cash', async () => {
  const shop = await openShop();
  const wages = { id: randomUUID(), category: 'Salary', amount: 200_00, mode: 'CASH', date: YESTERDAY };
  await close(shop, { date: YESTERDAY, countedCash: 4700_00 });
  // Dated on the counted day, the wages are held to have left the drawer before the count, so
  // today still opens with 4700_00 and not 4500_00.
  await shop.post('/accounts/expenses', wages);
  expect(await shop.get('/accounts/cash-in-hand', { date: TODAY })).toEqual({ cash: 4700_00 });
  await close(shop, { countedCash: 4700_00 });
});

// An empty list beside null is no count at all. One note of 10 is 1000 paise and cannot match 100.
// The third date lies a day after the set clock.
it.each([
  [{ countedCash: null, denominations: [] }, 'COUNTED_CASH_REQUIRED'],
  [{ countedCash: 100, denominations: [{ denomination: 10, count: 1 }] }, 'DENOMINATIONS_MISMATCH'],
  [{ date: '2026-06-11' }, 'DATE_IN_FUTURE'],
])('refuses the count %j as %s', async (fields, code) => {
  expect(await codeOf(close(await openShop(), fields))).toBe(code);
});

it('begins the next day with the cash that was counted, whatever is entered or counted again for the day afterwards', async () => {
  const shop = await openShop();
  const cashAt = async (date: string) => (await shop.get<CashInHand>('/accounts/cash-in-hand', { date })).cash;
  await enterOpening(shop, 1000_00);
  await close(shop, { date: YESTERDAY, countedCash: 900_00 });
  // Today starts from the 900_00 counted yesterday, not from the 1000_00 in the books before that
  // count.
  expect((await close(shop, { countedCash: 950_00 })).dayClose).toMatchObject({
    systemCash: 900_00,
    difference: 50_00,
  });

  // The shortage turns out to be an expense, and the drawer had been filled with more than was entered.
  await spend(shop, { date: YESTERDAY });
  const booked = async () => (await shop.get<DayBook>('/accounts/daybook', { from: YESTERDAY, to: TODAY })).rows.length;
  const before = await booked();
  // The same opening is entered twice, and the day book may grow by just one line over both. The
  // counted cash of neither day moves.
  for (const amount of [1200_00, 1200_00]) await enterOpening(shop, amount);
  expect([await cashAt(YESTERDAY), await cashAt(TODAY), await booked()]).toEqual([900_00, 950_00, before + 1]);

  // The books now say 1200_00 less the expense of 100_00, and the earlier count of 900_00 plays no
  // part in that.
  expect((await close(shop, { date: YESTERDAY, countedCash: 980_00, reclose: true })).dayClose).toMatchObject({
    systemCash: 1100_00,
    difference: -120_00,
  });
  // The recount reaches today's stored close: it now opens with 980_00, so its unchanged count of
  // 950_00 is 30_00 short.
  expect(await shop.get<DayClose>(`/day-close/${TODAY}`)).toMatchObject({
    systemCash: 980_00,
    difference: -30_00,
    summary: { cash: { opening: 980_00, expected: 980_00 } },
  });
  expect([await cashAt(YESTERDAY), await cashAt(TODAY)]).toEqual([980_00, 950_00]);

  // Without its count, today falls back to the opening cash from yesterday, and a new expense
  // lowers it again in the plain way.
  await shop.post(`/day-close/${TODAY}/reopen`);
  expect(await cashAt(TODAY)).toBe(980_00);
  await spend(shop);
  expect(await cashAt(TODAY)).toBe(880_00);
});
