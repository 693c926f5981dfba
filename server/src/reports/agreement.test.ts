/*
 * Compares figures that the lists, the dashboard, the day close, the reports and the GST returns
 * each work out for the same month. One shop is opened and filled with sample data before the
 * tests, which then only read from it, so they can share it. The clock stands on the evening of
 * the month's last day: that day is still open, and its figures come from the preview while
 * earlier days come from the closed ones.
 */
import type { DashboardSummary } from '@mirvo/domain/api/dashboard.ts';
import type { ClosedDayList, DayCloseSummary } from '@mirvo/domain/api/dayClose.ts';
import type { Gstr3bSummary, TaxRow } from '@mirvo/domain/api/gst.ts';
import type { InvoiceList } from '@mirvo/domain/api/invoices.ts';
import type { ReportCatalogue, ReportResult } from '@mirvo/domain/api/reports.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { beforeAll, beforeEach, expect, it } from 'vitest';
import { addTax } from '#gst/outward.ts';
import { sumField } from '#sales/figures.ts';
import { testServer } from '#testing/testServer.ts';
import type { TestShop } from '#testing/testShop.ts';
import { codeLabel } from './texts.ts';

// The sample month has every kind of trade in it, and each screen adds it up by a road of its own.

const server = testServer();
const MONTH = { from: '2027-07-01', to: '2027-07-31' };
let shop: TestShop;

type Gstr1 = Record<'b2b' | 'b2cl' | 'b2cs' | 'cdnr' | 'cdnur', TaxRow[]> & { check: { ok: boolean } };

const atMonthEnd = () => server.setClock(`${MONTH.to}T19:00+05:30`);

beforeEach(atMonthEnd);
beforeAll(async () => {
  // `beforeAll` runs ahead of `beforeEach`, so the clock has to be set here too, or the sample
  // data would be made on another date.
  atMonthEnd();
  // Loyalty is switched on before the sample data is made, as the first test expects rows in each
  // report on the list.
  shop = await server.openShop({ settings: { loyalty: { ...defaultShopSettings().loyalty, enabled: true } } });
  await shop.post('/demo/seed');
}, 60_000);

const report = (code: string, period = MONTH) => shop.get<ReportResult>(`/reports/${code}`, period);
/**
 * A column that the totals lack gives NaN, which equals no real figure, so a misspelt name fails
 * the comparison.
 */
const total = async (code: string, column: string) => Number((await report(code)).totals?.[column]);

it('gives every listed report rows, and has a word for every code in them', async () => {
  // A label still all in capitals, four characters or longer, counts as a code without a word;
  // shorter ones such as UPI pass. The gaps are collected so that a failure shows them together.
  const unworded = new Set<string>();
  for (const { code } of (await shop.get<ReportCatalogue>('/reports')).reports) {
    // Starts in April, so reports have more than the sample month to draw on.
    const answer = await report(code, { ...MONTH, from: '2027-04-01' });
    expect(answer.rows.length, code).toBeGreaterThan(0);
    for (const { columns, rows } of [answer, ...answer.sections])
      for (const { key } of columns.filter(({ type }) => type === 'enum'))
        for (const value of rows.flatMap((row) => row[key]))
          if (/^[A-Z_]{4,}$/.test(codeLabel(key, String(value)))) unworded.add(`${code} ${key} ${String(value)}`);
  }
  expect([...unworded]).toEqual([]);
}, 60_000);

it('shows the same sales, cash, udhaar and stock on the dashboard, in the closed days and in the reports', async () => {
  const { sums } = await shop.get<InvoiceList>('/sales/invoices', MONTH);
  // Takes no period: its month and its today follow from the clock.
  const dashboard = await shop.get<DashboardSummary>('/dashboard');
  const today = await shop.get<DayCloseSummary>('/day-close/preview', { date: MONTH.to });
  const { rows: closedDays } = await shop.get<ClosedDayList>('/day-close', MONTH);

  expect(dashboard).toMatchObject({
    month: {
      bills: sums.activeCount,
      pairs: sums.pairs,
      sales: sums.total,
      returns: await total('exchange-register', 'total'),
      profit: await total('profit-by-article', 'profit'),
    },
    today: { sales: today.bills.value },
    cashInHand: today.cash.expected,
    udhaar: { outstanding: await total('udhaar-ageing', 'balance') },
    supplierDues: { balance: await total('supplier-ageing', 'balance') },
    stock: { pairs: await total('stock-value', 'pairs') },
    wholesale: { overdue: await total('ws-party-ageing', 'overdue') },
  });
  // The closed days do not include the last one, so its bills are added to reach the month's
  // sales.
  expect(sumField(closedDays ?? [], 'sales') + today.bills.value).toBe(sums.total);
  expect(await total('sales-by-tender', 'amount')).toBe(sums.total);
  expect(await total('gst-turnover', 'bills')).toBe(sums.activeCount);
  // The book's last running balance must be the cash that the day close expects in the drawer.
  expect((await report('cash-bank-book')).rows.at(-1)?.balance).toBe(today.cash.expected);
});

it('returns in GSTR-1 and GSTR-3B the bills and the repairs, less the credit notes', async () => {
  const { b2b, b2cl, b2cs, cdnr, cdnur, check } = await shop.get<Gstr1>('/gst/gstr1', MONTH);
  const { outward } = await shop.get<Gstr3bSummary>('/gst/gstr3b', MONTH);
  const [bills, notes] = [await total('bill-register', 'taxable'), await total('gst-credit-notes', 'taxable')];

  // Repairs are not in the bill register, so their taxable value is taken from the other income in
  // the profit report.
  expect(outward.taxable).toBe(bills + (await total('net-profit', 'otherIncome')) - notes);
  // The credit notes are first added up into one row, whose sign of −1 makes addTax subtract it
  // from the sales.
  expect(addTax([...b2b, ...b2cl, ...b2cs, { ...addTax([...cdnr, ...cdnur]), sign: -1 }])).toEqual(outward);
  expect(check.ok).toBe(true);
});
