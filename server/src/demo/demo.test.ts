/*
 * Tests filling a shop with sample data and clearing it again, through the API and with the clock
 * set to awkward moments. The filled dashboard has to be complete and equal in two shops, and no
 * bill may lie in the future. Clearing has to bring back the earlier state without giving a
 * device's bill number out twice. A shop with records of its own is refused both.
 */
import type { DashboardSummary, DemoStatus } from '@mirvo/domain/api/dashboard.ts';
import { DASHBOARD_ALERT_CODES } from '@mirvo/domain/dashboard.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { expect, test, vi } from 'vitest';
import { invoices } from '#sales/records.ts';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { STAFF_PIN, type ShopOptions } from '#testing/testShop.ts';

const server = testServer();
vi.setConfig({ testTimeout: 60_000 });

const NO_LINES = { retail: false, wholesale: false, production: false, repair: false };

// Just after midnight, midday and shortly before midnight in India. At 00:05 there it is still the
// previous date in UTC, so a day taken from UTC would show up here.
test.each(['00:05', '14:00', '23:30'])(
  'at %s fills every figure and alert of the dashboard, and alike in every shop',
  async (time) => {
    server.setClock(`2027-01-20T${time}+05:30`);
    const [shop, twin] = [await server.openShop(), await server.openShop()];
    await shop.post('/demo/seed');
    await twin.post('/demo/seed');

    const { alerts, today, month, stock, udhaar, cashInHand } = await shop.get<DashboardSummary>('/dashboard');
    // Compared as sets, so each known alert code has to occur with a count above zero, and no
    // unknown one may.
    expect(new Set(alerts.filter(({ count }) => count > 0).map(({ code }) => code))).toEqual(
      new Set(DASHBOARD_ALERT_CODES),
    );
    for (const figure of [today.bills, month.profit, udhaar.outstanding, cashInHand]) expect(figure).toBeGreaterThan(0);
    // Only these four parts are compared between the shops; alerts and udhaar are left out.
    expect(await twin.get('/dashboard')).toMatchObject({ today, month, stock, cashInHand });
    expect(await failureOf(shop.post('/demo/seed'))).toMatchObject({ code: 'DEMO_ALREADY_SEEDED' });
  },
);

// Each case sets the clock in Indian time, and some change the shop's settings or lines of
// business too. The first is 20 seconds into a financial year, when hardly any time of the day has
// passed for bills to be dated in.
test.each<[string, string, ShopOptions]>([
  ['as the financial year begins', '2027-04-01T00:00:20', {}],
  ['without a GSTIN or a state', '2027-03-01T09:15', { gstin: null, state: null, stateCode: null }],
  [
    'under composition, with points',
    '2028-02-29T23:50',
    { settings: { gstMode: 'COMPOSITION', loyalty: { ...defaultShopSettings().loyalty, enabled: true } } },
  ],
  [
    'with prices before GST',
    '2027-06-02T14:00',
    { settings: { retailPriceInclusive: false, exchangeDays: 0, warrantyDays: 0, roundingStepRupees: 10 } },
  ],
  ['for a counter alone', '2027-07-09T11:00', { lines: { ...NO_LINES, retail: true } }],
  [
    'without a counter',
    '2027-07-31T19:00',
    { lines: { retail: false, wholesale: true, production: true, repair: true } },
  ],
])('works %s, and dates no bill in the future', async (_, time, options) => {
  server.setClock(`${time}+05:30`);
  const shop = await server.openShop(options);
  await shop.post('/demo/seed');

  const bills = server.inShop(shop, (context) =>
    invoices.list(context, { where: { date: { from: time.slice(0, 10) } } }),
  );
  // Without a bill the next check would pass on an empty list.
  expect(bills.length).toBeGreaterThan(0);
  // Allows one minute beyond the time set.
  expect(bills.filter(({ createdAt }) => Date.parse(createdAt) > Date.parse(`${time}+05:30`) + 60_000)).toEqual([]);
});

test('clearing empties the books, keeps staff and lists, and gives no bill number of a device out twice', async () => {
  const shop = await server.openShop();
  const cashier = await shop.addStaff('CASHIER');
  await shop.post('/catalog/brands', { name: 'Our own brand' });
  // A function, so that the same three answers can be fetched before filling and after clearing.
  const kept = () => Promise.all([shop.get('/staff'), shop.get('/catalog/masters'), shop.get('/dashboard')]);
  const before = await kept();
  const sellOne = async () => (await sell(shop, [(await addArticle(shop)).pair()])).invoice.number;

  await shop.post('/demo/seed');
  expect(await sellOne()).toMatch(/\/C1\/.*\/0001$/);
  await shop.post('/demo/clear');

  // Has to come before the second sale, which would change the dashboard.
  expect(await kept()).toEqual(before);
  expect(await shop.get<DemoStatus>('/demo/status')).toMatchObject({ canSeed: true, seeded: false });
  await shop.signIn(cashier.staff.id, STAFF_PIN);
  // The practice bill had 0001, so the device's series goes on with 0002 although the books were
  // emptied.
  expect(await sellOne()).toMatch(/\/C1\/.*\/0002$/);
});

test('a shop with records of its own is neither filled nor cleared', async () => {
  const shop = await server.openShop();
  // A single article is enough for the shop to count as not empty.
  await addArticle(shop);
  expect(await shop.get<DemoStatus>('/demo/status')).toMatchObject({ canSeed: false, canClear: false });
  expect(await failureOf(shop.post('/demo/seed'))).toMatchObject({ code: 'DEMO_SHOP_NOT_EMPTY' });
  expect(await failureOf(shop.post('/demo/clear'))).toMatchObject({ code: 'NOT_DEMO_SHOP' });
});
