/*
 * Tests coupons, offers, loyalty points and vouchers, mostly through the API of a test server.
 * Where a case needs entries dated in the past, it works on the books directly with
 * `server.inShop`, since the dates of points can be set there. Each test opens its own shop, so
 * the balances and totals of one do not reach another. Most expected totals rest on a pair at
 * 1000_00 and a standing offer that takes 100_00 off it.
 */
import type { LoyaltyAccount, SaveCouponRequest } from '@mirvo/domain/api/offers.ts';
import type { SalePreview } from '@mirvo/domain/api/sales.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, addCoupon, addCustomer, addOffer, addVoucher, saleOf, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { pointsBalance, postPoints, reversePoints } from './loyalty.ts';
import { vouchers } from './records.ts';

const server = testServer();
/**
 * With 30 days to expiry, points earned 40 days ago have lapsed and those earned 20 days ago have
 * not.
 */
const loyalty = { ...defaultShopSettings().loyalty, enabled: true, expiryDays: 30, referralPoints: 25 };

// The pair costs 900_00 after the visible offer, so that total in a row means the coupon changed
// nothing.
test('the preview says why a coupon gives nothing, and prices the bill without it', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  const { id: customerId } = await addCustomer(shop);
  await addOffer(shop);
  const hidden = (valueBp: number) => addOffer(shop, { valueBp, couponOnly: true });
  const [better, worse] = [await hidden(3000), await hidden(500)];
  // Adds the coupon first if terms are given; null tries a code as it stands. The default amount
  // gives way to an `offerId`, because `saveCoupon` accepts only one source of value.
  async function outcome(code: string, terms: Partial<SaveCouponRequest> | null, sale = {}) {
    if (terms) await addCoupon(shop, { code, amount: terms.offerId ? null : 50_00, ...terms });
    const { coupon, totals } = await shop.post<SalePreview>(
      '/sales/preview',
      saleOf([pair], { couponCode: code, ...sale }),
    );
    return [coupon?.error, totals.total];
  }

  expect(await outcome('UNKNOWN', null)).toEqual(['COUPON_INVALID', 900_00]);
  expect(await outcome('OLD', { validTo: '2020-01-01' })).toEqual(['COUPON_EXPIRED', 900_00]);
  expect(await outcome('SOON', { validFrom: '2099-01-01' })).toEqual(['COUPON_NOT_STARTED', 900_00]);
  expect(await outcome('BIG', { minBillValue: 2000_00 })).toEqual(['COUPON_NOT_APPLICABLE', 900_00]);
  // 500 basis points take 50_00 off, less than the 100_00 of the visible offer, so the coupon
  // loses.
  expect(await outcome('WORSE', { offerId: worse.id })).toEqual(['COUPON_NOT_APPLICABLE', 900_00]);
  // 3000 basis points would take 300_00 off, but the coupon's own cap holds it to 250_00, which
  // leaves 750_00.
  expect(await outcome('BETTER', { offerId: better.id, maxDiscount: 250_00 })).toEqual([undefined, 750_00]);
  expect(await outcome('ONCE', { perCustomerLimit: 1, usageLimit: 2, stackable: true })).toEqual([
    'COUPON_CUSTOMER_REQUIRED',
    900_00,
  ]);
  // This is the first of two allowed uses, and the only one for this customer.
  await sell(shop, [pair], { couponCode: 'ONCE', customerId });
  expect(await outcome('ONCE', null, { customerId })).toEqual(['COUPON_CUSTOMER_LIMIT', 900_00]);
  // The new customer has no id when the coupon is checked, so the limit per customer does not stop
  // the second use.
  await sell(shop, [pair], { couponCode: 'ONCE', customer: { name: 'New' } });
  // No customer is named here either, yet the answer is no longer `COUPON_CUSTOMER_REQUIRED`,
  // because the overall limit is checked before the limit per customer.
  expect(await outcome('ONCE', null)).toEqual(['COUPON_LIMIT_REACHED', 900_00]);
  // Unlike the preview, which goes on without the coupon, this sale has to fail and pass on the
  // coupon's reason.
  const promised = sell(shop, [pair], { couponCode: 'ONCE', expectTotal: 800_00 });
  expect((await failureOf(promised)).code).toBe('COUPON_LIMIT_REACHED');

  // Of the three offers, the two that are `couponOnly` are left out.
  expect(await shop.get('/offers/running')).toHaveLength(1);
  expect((await failureOf(shop.delete(`/offers/${better.id}`))).code).toBe('OFFER_HAS_COUPONS');
});

test('a coupon that does not add to other offers stands in their place, if that is better for the customer', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  await addOffer(shop);
  await addOffer(shop, { kind: 'BILL_VALUE', valueBp: null, amount: 10_00, stackable: true });
  const { id: offerId } = await addOffer(shop, { valueBp: 2000, couponOnly: true });
  // Without a coupon the pair costs 1000_00 - 100_00 - 10_00 = 890_00. LESS offers 60_00 in place
  // of 100_00 and is turned down. MORE puts 150_00 in its place, which gives 840_00, and OFFER
  // 200_00, which gives 790_00. ADDS comes on top of both: 1000_00 - 100_00 - 10_00 - 60_00 =
  // 830_00. The stackable 10_00 applies in every row.
  const coupons: [SaveCouponRequest, string | undefined, number][] = [
    [{ code: 'LESS', amount: 60_00 }, 'COUPON_NOT_APPLICABLE', 890_00],
    [{ code: 'MORE', valueBp: 1500 }, undefined, 840_00],
    [{ code: 'OFFER', offerId }, undefined, 790_00],
    [{ code: 'ADDS', amount: 60_00, stackable: true }, undefined, 830_00],
  ];
  for (const [coupon, error, total] of coupons) {
    await addCoupon(shop, coupon);
    const preview = await shop.post<SalePreview>('/sales/preview', saleOf([pair], { couponCode: coupon.code }));
    // The code stands on both sides only so that a failure shows which coupon it was.
    expect([coupon.code, preview.coupon?.error, preview.totals.total]).toEqual([coupon.code, error, total]);
  }
});

test('a coupon for one article leaves the others their offers', async () => {
  const shop = await server.openShop();
  const [oxford, derby] = [await addArticle(shop), await addArticle(shop, { name: 'Derby' })];
  await addOffer(shop, { scope: { type: 'ARTICLE', ids: [oxford.id] } });
  const { id: offerId } = await addOffer(shop, {
    scope: { type: 'ARTICLE', ids: [derby.id] },
    valueBp: 2000,
    couponOnly: true,
  });
  await addCoupon(shop, { code: 'DERBY', offerId });
  const sale = saleOf([oxford.pair(), derby.pair()], { couponCode: 'DERBY' });
  // The Oxford keeps its own offer at 900_00 and the Derby gets 2000 basis points off, 800_00,
  // together 1700_00. Had the coupon replaced the offers on the whole bill, the Oxford would cost
  // 1000_00.
  expect((await shop.post<SalePreview>('/sales/preview', sale)).totals.total).toBe(1700_00);
});

test('offers and coupons that could not work are refused', async () => {
  const shop = await server.openShop();
  // Needed for the row with 'taken'. The pattern in `saveCoupon` allows no small letters, so the
  // clash expected there also shows that the code arrives in capitals.
  await addCoupon(shop, { code: 'TAKEN', valueBp: 500 });
  // The calls are wrapped in functions so that each request starts only when its turn comes in the
  // loop.
  const refusals: [string, () => Promise<unknown>][] = [
    ['OFFER_VALUE_INVALID', () => addOffer(shop, { kind: 'FIXED_PRICE' })],
    ['OFFER_VALUE_INVALID', () => addOffer(shop, { scope: { type: 'BRAND', ids: [] } })],
    ['OFFER_DATES_INVALID', () => addOffer(shop, { startDate: '2026-02-02', endDate: '2026-02-01' })],
    ['OFFER_HOURS_INVALID', () => addOffer(shop, { fromTime: '10:00' })],
    ['COUPON_CODE_INVALID', () => addCoupon(shop, { code: 'A B', valueBp: 500 })],
    ['COUPON_CODE_TAKEN', () => addCoupon(shop, { code: 'taken', valueBp: 1000 })],
    ['COUPON_VALUE_INVALID', () => addCoupon(shop, { code: 'EMPTY' })],
  ];
  for (const [code, call] of refusals) expect((await failureOf(call())).code).toBe(code);
});

test('the oldest points are used first, and what is left of them lapses once', async () => {
  const shop = await server.openShop({ settings: { loyalty } });
  const { id } = await addCustomer(shop);
  // On the day of the redemption neither lot had lapsed under the 30 day rule, so the 70 points
  // come from the older 100 and leave 30 of it.
  const today = server.inShop(shop, (books) => {
    const daysAgo = (days: number) => ({ date: addDays(books.today, -days) });
    postPoints(books, daysAgo(40), id, 'EARN', 100);
    postPoints(books, daysAgo(20), id, 'EARN', 50);
    postPoints(books, daysAgo(15), id, 'REDEEM', -70);
    return books.today;
  });
  const lapseAfter = (expiryDays: number) =>
    shop.put('/shops/current/settings', { loyalty: { ...loyalty, expiryDays } });
  // Under a 3 day rule both lots have lapsed, and the 80 points that remain go with them.
  // Returning to 30 days brings 50 back, because lapses are worked out at each reading and not
  // stored.
  await lapseAfter(3);
  expect(await shop.get(`/loyalty/${id}`)).toMatchObject({ balance: 0 });
  await lapseAfter(30);
  const account = await shop.get<LoyaltyAccount>(`/loyalty/${id}`);
  // 100 + 50 - 70 - 30 lapsed = 50. The lot earned 20 days ago lapses 10 days from now.
  expect(account).toMatchObject({ balance: 50, value: 50_00, nextExpiryOn: addDays(today, 10) });
  expect(account.entries.filter(({ type }) => type === 'EXPIRE')).toMatchObject([
    { points: -30, date: addDays(today, -10) },
  ]);
});

test('a cancelled bill does not take back the points that lapsed before', async () => {
  const shop = await server.openShop({ settings: { loyalty } });
  const { id } = await addCustomer(shop);
  // The 100 points lapsed 10 days ago. After the reversal the entry no longer forms a lot, so only
  // the -100 of the reversal counts against it. Counting the lapse as well would give -100.
  const balances = server.inShop(shop, (books) => {
    const source = { refType: 'invoice', refId: 'old bill', date: addDays(books.today, -40) };
    postPoints(books, source, id, 'EARN', 100);
    const lapsed = pointsBalance(books, id);
    reversePoints(books, source);
    return [lapsed, pointsBalance(books, id)];
  });
  expect(balances).toEqual([0, 0]);
});

test('points and a voucher that a cancelled bill gives back can still be spent, though their time has run out', async () => {
  const shop = await server.openShop({ settings: { loyalty } });
  const pair = (await addArticle(shop, { mrp: 100_00 })).pair();
  const { id } = await addCustomer(shop);
  // The redemption took 60 of the 100 points, and the other 40 have lapsed. The reversal brings
  // the 60 back as a lot that can be spent for 15 days from today: 100 - 60 + 60 - 40 = 60. Each
  // document has its own `refId`, so only the redemption is undone.
  const balance = server.inShop(shop, (books) => {
    const daysAgo = (days: number) => ({ refType: 'invoice', refId: `${days}`, date: addDays(books.today, -days) });
    postPoints(books, daysAgo(40), id, 'EARN', 100);
    postPoints(books, daysAgo(35), id, 'REDEEM', -60);
    reversePoints(books, daysAgo(35));
    return pointsBalance(books, id);
  });
  expect(balance).toBe(60);

  const { code } = await addVoucher(shop);
  const pay = () => sell(shop, [pair], { payments: [{ mode: 'VOUCHER', code, amount: 100_00 }] });
  const { invoice } = await pay();
  // The voucher must run out after it has paid and before the cancellation, which then has to
  // extend `validTill`.
  server.inShop(shop, (books) => {
    for (const voucher of vouchers.list(books)) vouchers.put(books, { ...voucher, validTill: '2020-01-01' });
  });
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Mistake' });
  // This succeeds only if the cancellation both refilled the voucher and extended it; an error
  // from the sale fails the test.
  await pay();
});

test('a referral earns points on the first bill only', async () => {
  const shop = await server.openShop({ settings: { loyalty } });
  const pair = (await addArticle(shop)).pair();
  const referrer = await addCustomer(shop);
  const { id: customerId } = await addCustomer(shop, { referredById: referrer.id });
  await sell(shop, [pair], { customerId });
  await sell(shop, [pair], { customerId });
  // Two bills at 25 points each would have given 50.
  expect(await shop.get(`/loyalty/${referrer.id}`)).toMatchObject({ balance: 25 });
});

test('an unused voucher is paid back when it is cancelled, and a used one cannot be', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop, { mrp: 100_00 })).pair();
  const [paid, free] = [
    await addVoucher(shop, { payments: [{ mode: 'CASH', amount: 500_00 }] }),
    await addVoucher(shop),
  ];
  const payWith = ({ code }: { code: string }) =>
    sell(shop, [pair], { payments: [{ mode: 'VOUCHER', code, amount: 100_00 }] });
  const cancel = ({ id }: { id: string }) => shop.post(`/vouchers/${id}/cancel`, { reason: 'Not wanted' });
  expect(server.inShop(shop, moneyBalances).CASH).toBe(500_00);

  await cancel(paid);
  await payWith(free);
  // Cancelling paid the 500_00 back, and paying by voucher brought no cash in.
  expect(server.inShop(shop, moneyBalances).CASH).toBe(0);
  expect((await failureOf(payWith(paid))).code).toBe('VOUCHER_CANCELLED');
  // 100_00 was spent from this voucher, so its balance of 400_00 no longer equals its amount.
  expect((await failureOf(cancel(free))).code).toBe('VOUCHER_ALREADY_USED');
  // The cancelled voucher is missing because cancelling took its balance to 0.
  expect(await shop.get('/vouchers', { open: 1 })).toMatchObject([{ id: free.id, balance: 400_00 }]);
});
