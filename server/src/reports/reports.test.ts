/*
 * Checks the reports through the API of a test server: the figures they work out, how they export
 * and what they withhold from staff. One shop is filled once before the tests and shared by those
 * that only read from it or add staff, so a sale booked into it would shift the figures that
 * others expect. Tests that book something of their own open a separate shop and build its records
 * step by step. Amounts are in paise, with the last two digits set apart.
 */
import { randomUUID } from 'node:crypto';
import type { DashboardSummary } from '@mirvo/domain/api/dashboard.ts';
import type { DayCloseSummary } from '@mirvo/domain/api/dayClose.ts';
import type { PurchaseList } from '@mirvo/domain/api/purchases.ts';
import type { ReportCatalogue, ReportResult } from '@mirvo/domain/api/reports.ts';
import type { SupplierSchemeView } from '@mirvo/domain/api/supplierSchemes.ts';
import type { WholesaleReports } from '@mirvo/domain/api/wholesale/reports.ts';
import { addDays, todayIst } from '@mirvo/domain/dates.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { beforeAll, expect, it } from 'vitest';
import { setStock } from '#articles/setStock.ts';
import { arrangePurchasing } from '#purchases/testPurchases.ts';
import { addClaim, bookExchange, returnOf } from '#testing/afterSales.ts';
import { failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle, addCustomer, addOffer, addVoucher, sell } from '#testing/arrange.ts';
import { addKarigar } from '#testing/arrangeProduction.ts';
import { addParty, billParty } from '#testing/arrangeWholesale.ts';
import { readSheets } from '#testing/readSheets.ts';
import { testServer } from '#testing/testServer.ts';
import type { TestShop } from '#testing/testShop.ts';
import { arrangeTradingDay } from '#testing/tradingDay.ts';

const server = testServer();
let shop: TestShop;

// The extra purchase has to follow the trading day, since landing-cost-changes compares it with
// the cost before it: from 500 to 600 rupees is 100 on 500, the 2000 basis points expected below.
beforeAll(async () => {
  shop = await server.openShop();
  const { buy, line } = await arrangeTradingDay(shop);
  await buy({ lines: [line({ 7: 1 }, { rate: 600_00 })] });
});

/**
 * Takes the client as an argument because the list depends on the rights of whoever asks.
 */
const catalogueOf = async (api: ApiClient) => (await api.get<ReportCatalogue>('/reports')).reports;

async function sheetsOf(path: string) {
  const response = await shop.send('GET', path);
  return readSheets(Buffer.from(await response.arrayBuffer()));
}

it('runs and exports every listed report in every grouping', async () => {
  for (const { code, groupBy } of await catalogueOf(shop)) {
    // A report without groupings still has to run once, so it gets a single empty grouping, which
    // the server treats as none.
    for (const grouping of groupBy?.length ? groupBy : ['']) {
      const { rows, sections } = await shop.get<ReportResult>(`/reports/${code}`, { groupBy: grouping });
      const sheets = await sheetsOf(`/reports/${code}/xlsx?groupBy=${grouping}`);
      expect(sheets, code).toHaveLength(1 + sections.length);
      // The sheet must be longer than the table's rows, because its heading comes on top of them.
      expect(sheets[0]?.data.length, code).toBeGreaterThan(rows.length);
    }
  }
});

// Only the fields named here are compared, but a list must match in length: an empty `rows` means
// no row at all, and `{ size: '9' }` is a second row whose figures are left open. The figures hang
// together: 8000 sold less 1000 returned is 7000 net, size 8 has 6000 of that or 8571 basis
// points, and 2800 of profit less 300 of expenses is 2500.
it.each<[string, Record<string, string>, object]>([
  [
    'sales-daily',
    {},
    { totals: { bills: 3, pairs: 4, retPairs: 1, value: 8000_00, netValue: 7000_00, profit: 2800_00 } },
  ],
  ['sales-by-size', {}, { rows: [{ size: '8', netValue: 6000_00, shareBp: 8571 }, { size: '9' }] }],
  ['sales-daily', { kind: 'WHOLESALE' }, { rows: [] }],
  [
    'sell-through',
    {},
    {
      rows: [{ verdict: 'NO_SALES' }, { size: '8', sold: 2, bought: 4, verdict: 'BUY_FEWER' }, { verdict: 'BUY_MORE' }],
      meta: { best: ['8', '9'] },
    },
  ],
  ['season-compare', {}, { totals: { value: 7000_00, value2: 0, growthBp: null } }],
  ['udhaar-ageing', {}, { rows: [{ name: 'Selvam', balance: 5900_00, d0_30: 5900_00 }] }],
  ['udhaar-ageing', { asOf: '2020-01-01' }, { asOf: '2020-01-01', rows: [] }],
  ['stock-ledger', { type: 'PURCHASE' }, { totals: { qty: 5 } }],
  ['exchange-register', { type: 'EXCHANGE' }, { rows: [], meta: { settlement: { notes: 0 } } }],
  ['landing-cost-changes', {}, { rows: [{ prevCost: 500_00, cost: 600_00, changeBp: 2000, alert: true }] }],
  ['cash-bank-book', {}, { totals: { moneyIn: 2100_00, moneyOut: 1850_00 }, meta: { opening: 0, closing: 250_00 } }],
  ['net-profit', {}, { totals: { grossProfit: 2800_00, expenses: 300_00, netProfit: 2500_00 } }],
])('works out %s with %j', async (code, filters, expected) => {
  expect(await shop.get(`/reports/${code}`, filters)).toMatchObject(expected);
});

it('adds up whatever is known of a cost, and counts what the shop itself gave towards a bill as an expense', async () => {
  const trial = await server.openShop({ settings: { loyalty: { ...defaultShopSettings().loyalty, enabled: true } } });
  // A cost of 0 stands for one that is not known. The figures below take such a pair at its sale
  // value, so it brings neither profit nor loss until a cost is entered.
  const [known, unknown] = [
    await addArticle(trial, { mrp: 1050_00, cost: 600_00 }),
    await addArticle(trial, { cost: 0 }),
  ];
  const [friend, party] = [await addCustomer(trial), await addParty(trial)];
  await trial.post(`/loyalty/${friend.id}/adjust`, { points: 500, note: 'Welcome' });
  const { code } = await addVoucher(trial, { amount: 100_00 });
  const payments = [
    { mode: 'LOYALTY' as const, amount: 500_00 },
    { mode: 'VOUCHER' as const, amount: 100_00, code },
    { mode: 'CASH' as const, amount: 450_00 },
  ];
  // The three payments make up the MRP of 1050 exactly. The 500 in points and the 100 of the
  // voucher are the shop's own gift, which gives the expenses of 600 below.
  await sell(trial, [known.pair()], { customerId: friend.id, payments });
  await billParty(trial, party, [
    { type: 'GRID', articleId: unknown.id, colour: 'Black', sizes: { 8: 1 }, rate: 800_00 },
  ]);

  const period = { from: todayIst(), to: todayIst() };
  // Read again after each change, from four places that must agree on what was earned.
  const figures = async () => [
    (await trial.get<ReportResult>('/reports/net-profit')).totals,
    (await trial.get<WholesaleReports['party-sales']>('/wholesale/reports/party-sales', period)).rows[0],
    (await trial.get<WholesaleReports['top-articles']>('/wholesale/reports/top-articles', period)).rows[0],
    (await trial.get<DashboardSummary>('/dashboard')).today,
  ];
  // Sales are before tax: 1000 for the pair at 1050, and 800 for the wholesale pair.
  const net = { sales: 1800_00, expenses: 600_00 };
  // The goods cost 600 for the known article and 800 for the other, so 1800 less 1400 leaves 400,
  // and the expenses of 600 turn that into -200.
  expect(await figures()).toMatchObject([
    { ...net, cogs: 1400_00, grossProfit: 400_00, netProfit: -200_00 },
    { profit: 0 },
    { profit: 0 },
    { profit: 400_00 },
  ]);
  // A cost entered later also reaches the pair already sold: 600 and 500 make 1100, so the gross
  // profit rises to 700, the net profit to 100 and the profit on the party to 300.
  await trial.put(`/articles/${unknown.id}`, { cost: 500_00 });
  const known500 = [
    { ...net, cogs: 1100_00, grossProfit: 700_00, netProfit: 100_00 },
    { profit: 300_00 },
    { profit: 300_00 },
    { profit: 700_00 },
  ];
  expect(await figures()).toMatchObject(known500);
  // What the next pairs cost changes nothing about those.
  const { id: supplierId } = await trial.post<{ id: string }>('/suppliers', { name: 'Agra Shoe Works' });
  const line = { articleId: unknown.id, colour: 'Black', sizes: { 8: 1 }, rate: 700_00 };
  // Bought at 700 against the 500 entered by hand, so a report that took the latest cost for past
  // sales would fail here.
  await trial.post('/purchases', { id: randomUUID(), supplierId, lines: [line] });
  expect(await figures()).toMatchObject(known500);
});

it('tells of a discount, of a salesman and of a return the same in every report and at the day close', async () => {
  const trial = await server.openShop();
  const shoe = await addArticle(trial);
  const ravi = await trial.addStaff('SALESMAN', { name: 'Ravi' });
  const sita = await trial.addStaff('SALESMAN', { name: 'Sita' });
  const { id: customerId } = await addCustomer(trial);
  const lines = [
    { ...shoe.pair('7'), salesmanId: ravi.staff.id },
    { ...shoe.pair('8'), salesmanId: sita.staff.id, discount: 100_00 },
  ];
  // Two pairs at 1000 less the discount of 100 make 1900. All of it stays owed, which the return
  // for credit further down depends on.
  const bill = await sell(trial, lines, { customerId, payments: [{ mode: 'UDHAAR', amount: 1900_00 }] });
  const ofSita = { salesmanId: sita.staff.id };
  const report = async (code: string, filters = {}) => trial.get<ReportResult>(`/reports/${code}`, filters);
  for (const code of ['sales-by-tender', 'bill-register', 'discount-register'])
    expect((await report(code, ofSita)).rows, code).toHaveLength(1);
  // The discount belongs to the other pair of the same bill, so it must not be spread over both
  // salesmen.
  expect((await report('discount-register', { salesmanId: ravi.staff.id })).rows).toEqual([]);

  // The other size keeps the discount of the first, and the second pair comes off the udhaar.
  const discounted = { invoiceLineId: bill.lines[1]?.id };
  await bookExchange(
    trial,
    returnOf(bill, discounted, { newLines: [{ variantId: shoe.pair('9').variantId, qty: 1 }] }),
  );
  // The bill is still owed, so this return lowers the debt instead of leaving the customer a
  // credit. That is why both credit figures below are 0.
  await bookExchange(trial, returnOf(bill, {}, { settle: 'CREDIT' }));
  const { discounts, returns } = await trial.get<DayCloseSummary>('/day-close/preview', { date: todayIst() });
  expect([discounts.amount, returns.keptAsCredit]).toEqual([100_00, 0]);
  // The exchanged pair has the reduced price too, yet its discount is not counted a second time:
  // the totals stay at 100, not 200.
  for (const code of ['sales-daily', 'bill-register', 'discount-register'])
    expect((await report(code)).totals, code).toMatchObject({ discount: 100_00 });
  // Both pairs came back at what was charged for them: 900 and 1000 make 1900.
  expect(await report('exchange-register')).toMatchObject({
    totals: { total: 1900_00 },
    meta: { settlement: { credit: 0 } },
  });
  expect(await report('return-reasons')).toMatchObject({ totals: { value: 1900_00 } });
});

// One running story in a single shop, where a pair costs 500. The expected figures are totals up
// to that point, so a step added or moved shifts the ones after it.
it('counts the pairs that were written off and the credit of a brand scheme, and knows a person by any name', async () => {
  const trial = await server.openShop();
  const { supplier, shoe, buy } = await arrangePurchasing(trial);
  await buy();
  const pair = shoe.pair('8');
  const wet = { variantId: pair.variantId, qty: 1, reason: 'DEFECT' };
  // The pair has to be moved to DAMAGED first, as the write-off takes it from that bucket.
  await trial.post('/stock/rebucket', { ...wet, id: 'wet', from: 'GOOD', to: 'DAMAGED' });
  await trial.post('/stock/write-off', { ...wet, id: 'lost', bucket: 'DAMAGED' });
  const today = todayIst();
  const slabs = [{ reach: 1, kind: 'AMOUNT', value: 90_00 }];
  const scheme = {
    name: 'Diwali',
    supplierId: supplier.id,
    brandId: null,
    basis: 'PAIRS',
    fromDate: today,
    toDate: today,
    slabs,
  };
  const { scheme: saved } = await trial.post<SupplierSchemeView>('/supplier-schemes', scheme);
  await trial.post(`/supplier-schemes/${saved.id}/credits`, { id: 'credit', amount: 90_00, date: today });
  // Nothing has been sold yet, so the net profit is the credit less the loss: 90 - 500 = -410.
  expect((await trial.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({
    writtenOff: 500_00,
    schemeCredits: 90_00,
    netProfit: -410_00,
  });

  const { staff } = await trial.addStaff('SALESMAN', { name: 'Rvai' });
  await sell(trial, [{ ...pair, salesmanId: staff.id }]);
  // Renamed between two sales. Both must land in one row under the present name, so the grouping
  // cannot go by the name at the time of sale.
  await trial.put(`/staff/${staff.id}`, { name: 'Ravi' });
  await sell(trial, [{ ...pair, salesmanId: staff.id }]);
  expect((await trial.get<ReportResult>('/reports/sales-by-salesman')).rows).toMatchObject([
    { salesmanName: 'Ravi', pairs: 2 },
  ]);
  await trial.post('/suppliers', { ...supplier, name: 'Corrected' });
  // Expects one purchase because only one delivery has been booked so far; this has to stay ahead
  // of the next `buy()`.
  expect((await trial.get<PurchaseList>('/purchases', { q: 'corrected' })).rows).toHaveLength(1);

  await buy();
  const claim = await addClaim(trial, await sell(trial, [pair]));
  await trial.post(`/claims/${claim.id}/resolve`, { resolution: 'REPLACE' });
  await trial.post('/claims/supplier/send', { claimIds: [claim.id], supplierId: supplier.id });
  // With the claim rejected, the full cost of the replaced pair is lost: 500 more makes 1000.
  await trial.post(`/claims/${claim.id}/supplier/reject`, { reason: 'Worn out', disposal: 'WRITE_OFF' });
  expect((await trial.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({ writtenOff: 1000_00 });

  const inPart = await addClaim(trial, await sell(trial, [pair]));
  await trial.post(`/claims/${inPart.id}/resolve`, { resolution: 'REPLACE' });
  await trial.post('/claims/supplier/send', { claimIds: [inPart.id], supplierId: supplier.id });
  // The supplier makes good 300 of the 500, so only 200 is added, and 1000 becomes 1200.
  await trial.post(`/claims/${inPart.id}/supplier/accept`, { mode: 'CREDIT', creditAmount: 300_00 });
  expect((await trial.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({ writtenOff: 1200_00 });
  await buy();
  const leftThere = await addClaim(trial, await sell(trial, [pair]));
  // With `takePair: false` no supplier step follows, and the whole 500 counts at once: 1700.
  await trial.post(`/claims/${leftThere.id}/resolve`, { resolution: 'REPLACE', takePair: false });
  expect((await trial.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({ writtenOff: 1700_00 });

  // A pair that is in no catalogue costs what its supplier does not make good.
  const old = await addClaim(trial, null, { articleName: 'Old boots', supplierId: supplier.id });
  await trial.post(`/claims/${old.id}/resolve`, {
    resolution: 'REFUND',
    refund: [{ mode: 'CASH', amount: 800_00 }],
  });
  await trial.post('/claims/supplier/send', { claimIds: [old.id], supplierId: supplier.id });
  // Of the 800 refunded, 600 comes back. The remaining 200 goes to the expenses and not to
  // `writtenOff`, as no article of the shop stands behind it.
  await trial.post(`/claims/${old.id}/supplier/accept`, { mode: 'CREDIT', creditAmount: 600_00 });
  expect((await trial.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({ expenses: 200_00 });

  // Nor does work on no order go into the cost of a pair.
  const { id: karigarId } = await addKarigar(trial);
  const work = { id: randomUUID(), karigarId, stage: 'CUTTING', pairs: 5, ratePaise: 10_00 };
  // 5 pairs at 10 rupees are 50, which takes the expenses from 200 to 250.
  await trial.post('/production/work', work);
  expect((await trial.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({ expenses: 250_00 });

  // Old pairs go back for less than they cost.
  await buy();
  const sizes = { '8': 1 };
  const sendBack = (fields: object) =>
    trial.post('/purchase-returns', {
      id: randomUUID(),
      supplierId: supplier.id,
      lines: [{ articleId: shoe.id, colour: 'Black', sizes, ...fields }],
    });
  // Sent back at 420, the pair loses 80 of its 500, so 1700 becomes 1780. The second return names
  // no rate and adds nothing.
  await sendBack({ rate: 420_00 });
  await sendBack({});
  expect((await trial.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({ writtenOff: 1780_00 });
});

it('gives each offer its own discount, also where two add up on a pair or on the whole bill', async () => {
  const trial = await server.openShop();
  const shoe = await addArticle(trial);
  await addOffer(trial, { name: 'Sale', kind: 'PERCENT_OFF', valueBp: 1000 });
  await addOffer(trial, { name: 'Festival', kind: 'AMOUNT_OFF', valueBp: null, amount: 50_00, stackable: true });
  await addOffer(trial, { name: 'Big bill', kind: 'BILL_VALUE', minBillValue: 1500_00, valueBp: 1000 });
  const { staff } = await trial.addStaff('SALESMAN');
  // Each pair goes from 1000 to 900 with Sale and to 850 with Festival. Two make 1700, above the
  // 1500 that Big bill asks for, and its 10 percent, 170, falls as 85 on each pair.
  await sell(trial, [shoe.pair('7'), { ...shoe.pair('8'), salesmanId: staff.id }]);
  // With the salesman filter one pair remains, and with it half of each discount, although both
  // pairs together earned the bill offer.
  for (const [filters, pairs] of [
    [{}, 2],
    [{ salesmanId: staff.id }, 1],
  ] as const)
    expect((await trial.get<ReportResult>('/reports/discount-register', filters)).sections).toMatchObject([
      {
        rows: [
          { offerName: 'Sale', pairs, discount: pairs * 100_00 },
          { offerName: 'Festival', pairs, discount: pairs * 50_00 },
          { offerName: 'Big bill', pairs, discount: pairs * 85_00 },
        ],
      },
    ]);
});

it('values idle stock at the MRP of its sizes, as all stock', async () => {
  const trial = await server.openShop();
  // Starts without stock, so that the pairs set below are the only ones and their age is known.
  const shoe = await addArticle(trial, { sizes: ['7', '8'], sizeMrp: { 8: 1200_00 }, stock: 0 });
  const cells = shoe.variants.map(({ variantId }) => ({ variantId, qty: 5 }));
  // Dated 100 days back to count as idle. 5 pairs at 1000 and 5 at 1200 make 11000; the article's
  // own MRP for both sizes would give 10000.
  server.inShop(trial, (books) => setStock(books.at(addDays(todayIst(), -100)), { reason: 'OPENING', cells }));
  expect((await trial.get<ReportResult>('/reports/dead-stock')).totals).toMatchObject({ valueAtMrp: 11000_00 });
});

it('writes amounts as rupees, and a text as a text whatever it begins with', async () => {
  const [sheet] = await sheetsOf('/reports/profit-by-article/xlsx');
  // The row is counted from the end, so the heading lines above it do not matter. The amount reads
  // 5000 because the sheet has rupees where the API has 500000 paise, and the name, which begins
  // like a formula, must come back as text.
  const [, name, , pairs, sales] = sheet?.data.at(-3) ?? [];
  expect([name, pairs, sales]).toEqual(['=HYPERLINK("x")', 1, 5000]);
});

it('tells the note of a stock move as the screen does', async () => {
  const [sheet] = await sheetsOf('/reports/stock-ledger/xlsx?type=SALE_RETURN');
  // The cell must hold the worded note, not the bare code that the row carries.
  expect(sheet?.data.flat()).toContainEqual(expect.stringMatching(/^Size \S*\d$/));
});

it('lets no amount, cost or file reach staff without the right to it', async () => {
  const cashier = await shop.addStaff('CASHIER');
  const listed = await catalogueOf(cashier);
  expect(listed.map(({ group }) => group)).not.toContain('MONEY');
  for (const { code } of listed) {
    const answer = await cashier.get<ReportResult>(`/reports/${code}`);
    // Looks for a money column or a number of six digits or more, which in paise is 1000 rupees
    // and up.
    expect(JSON.stringify(answer), code).not.toMatch(/"money"|":\d{6,}/);
  }
  // The shares of a value that they do not see would not fit the pairs that they do.
  const stock = await (await shop.addStaff('STOCK_KEEPER')).get<ReportResult>('/reports/stock-value');
  // The value columns are gone for want of the right, and the share column goes with them.
  expect(stock.columns.map(({ key }) => key)).toEqual(['name', 'articles', 'pairs', 'damaged', 'seconds']);
  // Each of these must be refused outright, not answered with the figures left out.
  for (const path of ['/reports/net-profit', '/reports/sales-daily/xlsx', '/gst/gstr1?from=2026-01-01&to=2026-01-31'])
    expect((await failureOf(cashier.get(path))).code).toBe('FORBIDDEN');
});
