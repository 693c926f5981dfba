/*
 * Asks a test server for the dashboard of one arranged trading day, first as the owner and then as
 * a salesman, who may see pairs but no amounts.
 */
import type { DashboardSummary } from '@mirvo/domain/api/dashboard.ts';
import { expect, it } from 'vitest';
import { testServer } from '#testing/testServer.ts';
import { arrangeTradingDay } from '#testing/tradingDay.ts';

const server = testServer();

it('shows the owner the day in money, and a salesman only in pairs', async () => {
  const shop = await server.openShop();
  await arrangeTradingDay(shop);

  const summary = await shop.get<DashboardSummary>('/dashboard');
  expect(summary).toMatchObject({
    today: { bills: 3, pairs: 4, sales: 9050_00, returns: 1050_00, netSales: 8000_00, profit: 2800_00 },
    cashInHand: 250_00,
    udhaar: { customers: 1, outstanding: 5900_00 },
    supplierDues: { balance: 2100_00, dueThisWeek: 0 },
    stock: { pairs: 19 },
    topArticles: { today: [{ name: 'Derby', pairs: 3 }, { pairs: 1 }] },
    lostSales: { sizes: [{ size: '11', count: 1 }] },
  });
  expect(summary.sparkline.at(-1)).toEqual({ date: summary.date, pairs: 4, sales: 9050_00 });
  expect(summary.alerts).toContainEqual({ code: 'BROKEN_RUNS', count: 1 });

  const limited = await (await shop.addStaff('SALESMAN')).get<DashboardSummary>('/dashboard');
  expect(limited.today).toEqual({ bills: 3, pairs: 4, returnedPairs: 1 });
  // Amounts are whole paise, so ₹10.00 or more shows as four digits right after a key. The pattern
  // finds one left in whichever card; dates are quoted and do not match.
  expect(JSON.stringify(limited)).not.toMatch(/":\d{4,}/);
});
