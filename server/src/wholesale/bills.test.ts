/*
 * Runs wholesale billing through the server's API, from a party's rate to the cancelled bill, with
 * a shop of its own for each test. Amounts are in paise, so 600_00 is 600 rupees. Many expected
 * figures follow from the standard article, which sells at 600 a pair with 5% tax and starts with
 * 20 pairs of a size unless a test says otherwise. Within a test the steps build on each other:
 * stock sold or settings changed earlier count for the later checks.
 */
import { randomUUID } from 'node:crypto';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import type { EwayExport, WholesaleBillPrintView, WholesalePreview } from '@mirvo/domain/api/wholesale/bills.ts';
import type { CutSizes, OddSizeLot, WholesaleCarton } from '@mirvo/domain/api/wholesale/cartons.ts';
import type { PartyRateCell } from '@mirvo/domain/api/wholesale/parties.ts';
import { daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { codeOf, type ApiClient } from '#testing/apiClient.ts';
import { addCustomer, stockOf } from '#testing/arrange.ts';
import { addAgent, addParty, addSetArticle, billParty, overviewOf } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

// The most particular rate wins, not the lowest. From 600, the party's 5% gives 570 and the
// brand's 10% gives 540, yet an article entry with 0% brings the rate back to 600.
test("a party's rate is the first that its rate list has", async () => {
  const shop = await server.openShop();
  const brand = await shop.post<Brand>('/catalog/brands', { name: 'Stride' });
  const article = await addSetArticle(shop, { brandId: brand.id });
  const party = await addParty(shop, { discountBp: 500 });
  const onBrand = { scope: 'BRAND', refId: brand.id, discountBp: 1000 };
  const onArticle = { scope: 'ARTICLE', refId: article.id };
  const setRates = (rates: object[]) => shop.put(`/wholesale/parties/${party.id}/rates`, { rates });
  const cellOf = async (customerId: string) =>
    (await shop.get<{ rates: PartyRateCell[] }>('/wholesale/rate', { customerId, articleIds: article.id })).rates[0];

  for (const [rates, basis, rate] of [
    [[], 'PARTY', 570_00],
    [[onBrand], 'BRAND', 540_00],
    [[onBrand, { ...onArticle, discountBp: 0 }], 'ARTICLE', 600_00],
    [[onBrand, { ...onArticle, rate: 555_00 }], 'SPECIAL', 555_00],
  ] as const) {
    await setRates([...rates]);
    expect(await cellOf(party.id)).toMatchObject({ basis, rate, stock: 20 });
  }
  // Here the discount is taken from the MRP: 1,000 less 30% is 700.
  expect(await cellOf((await addParty(shop, { rateBasis: 'MRP', discountBp: 3000 })).id)).toMatchObject({
    rate: 700_00,
  });
  // A wholesale customer without terms of its own pays the plain wholesale rate.
  expect(await cellOf((await addCustomer(shop, { kind: 'WHOLESALE' })).id)).toMatchObject({ rate: 600_00 });
  expect(await codeOf(setRates([onBrand, onBrand]))).toBe('RATE_DUPLICATE');
  // An article entry must bring a rate or a discount; this one has neither.
  expect(await codeOf(setRates([onArticle]))).toBe('RATE_INVALID');
});

test('nobody is billed above the MRP, nor the tax above one that contains it', async () => {
  const shop = await server.openShop();
  // Without a wholesale price the rate comes from the MRP, and 10 pairs cost 10,000 with the tax
  // inside.
  const shoe = await addSetArticle(shop, { wsp: 0, mrp: 1000_00 });
  const party = await addParty(shop);
  expect(await billParty(shop, party, [shoe.grid({ 7: 10 })])).toMatchObject({ total: 10_000_00 });
  // The rate is before tax: 960 + 5% = 1,008, which is above the MRP of 1,000.
  expect(await codeOf(billParty(shop, party, [shoe.grid({ 7: 1 }, 960_00)]))).toBe('RATE_ABOVE_MRP');
  // If the MRP does not contain the tax, 1,000 is allowed and 50 of tax comes on top. An
  // unregistered shop charges no tax, so the total stays at 1,000. In both cases 1,001 is too
  // much.
  for (const [settings, total] of [
    [{ retailPriceInclusive: false }, 1050_00],
    [{ gstMode: 'UNREGISTERED' }, 1000_00],
  ] as const) {
    await shop.put('/shops/current/settings', settings);
    expect(await billParty(shop, party, [shoe.grid({ 7: 1 }, 1000_00)])).toMatchObject({ total });
    expect(await codeOf(billParty(shop, party, [shoe.grid({ 7: 1 }, 1001_00)]))).toBe('RATE_ABOVE_MRP');
  }
});

test('a bill comes to its preview, is booked once, and a cancel gives all back but the money', async () => {
  const shop = await server.openShop();
  const article = await addSetArticle(shop);
  const agent = await addAgent(shop);
  // The party is in another state, so the tax is all IGST and CGST is 0.
  const party = await addParty(shop, { stateCode: '33', agentId: agent.id });
  const entry = { customerId: party.id, lines: [article.grid({ 7: 4 }), article.inSets(2)] };
  const freight = { charges: 500_00, chargesGstBp: 1200 };
  // 4 loose pairs and 2 sets of 8 make 20 pairs, at 600 each 12,000. The tax is 5% of that, 600,
  // and 12% on 500 of freight, 60. So 12,000 + 500 + 660 = 13,160.
  const figures = { taxable: 12_000_00, igst: 660_00, cgst: 0, charges: 500_00, total: 13_160_00 };
  const preview = await shop.post<WholesalePreview>('/wholesale/preview', { ...entry, ...freight });
  expect(preview).toMatchObject({ totals: { ...figures, pairs: 20, profit: 2_000_00 }, pack: { sets: 2 } });

  const fields = { ...freight, id: randomUUID(), payments: [{ mode: 'UPI' as const, amount: 3_000_00 }] };
  // A total other than the one the caller expected is refused, and the same id can still be used
  // afterwards.
  expect(await codeOf(billParty(shop, party, entry.lines, { ...fields, expectTotal: 1 }))).toBe('TOTAL_MISMATCH');
  await billParty(shop, party, entry.lines, fields);
  // The same request is sent again on purpose. The books below must show one bill: 8 pairs of size
  // 7 gone, not 16, and 3,000 received, not 6,000.
  const { id } = await billParty(shop, party, entry.lines, fields);
  const view = await shop.get<WholesaleBillPrintView>(`/wholesale/invoices/${id}/print`);
  // Of the 13,160, 3,000 was paid at once and 10,160 stays on credit. The sets hold 2 pairs of
  // size 7 each, which with the 4 loose ones makes 8.
  expect(view).toMatchObject({
    invoice: { ...figures, hsn: [{ gst: 600_00 }, { hsn: '9965', gst: 60_00 }] },
    sizeColumns: ['6', '7', '8', '9', '10'],
    groups: [{ sizes: { 6: 2, 7: 8 }, pairs: 20, notes: ['SET 2 x Men 6–10 set of 8'] }],
    credit: { amount: 10_160_00, outstanding: 10_160_00, dueDate: preview.dueDate },
  });
  // Read the same way before and after the cancel, so that the two states can be compared.
  const books = async () => ({
    stock: await stockOf(shop, article.pair('7')),
    dues: (await overviewOf(shop, party)).balances.UDHAAR,
    upi: server.inShop(shop, (books) => moneyBalances(books).UPI),
    agents: await shop.get('/wholesale/agents'),
  });
  // Commission is 2% of the goods alone, 12,000, and leaves out the freight: 240.
  expect(await books()).toMatchObject({
    stock: 12,
    dues: 10_160_00,
    upi: 3_000_00,
    agents: [{ commission: { balance: 240_00 } }],
  });

  const report = (kind: string) => shop.get(`/wholesale/reports/${kind}`, { from: todayIst(), to: todayIst() });
  const sales = { bills: 1, pairs: 20, taxable: 12_000_00, total: 13_160_00, outstanding: 10_160_00 };
  expect(await report('party-sales')).toMatchObject({ rows: [{ ...sales, gst: 660_00, profit: 2_000_00 }] });
  expect(await report('agent-sales')).toMatchObject({ rows: [{ ...sales, commission: 240_00 }] });
  expect(await report('top-articles')).toMatchObject({ rows: [{ pairs: 20, avgRate: 600_00 }] });
  // 16 of the 20 pairs went in sets, which is 80% or 8000 basis points; the other 4 are loose.
  expect(await report('set-loose-mix')).toMatchObject({ rows: [{ pack: 'SET', shareBp: 8000 }, { pairs: 4 }] });

  await shop.put(`/wholesale/invoices/${id}/transport`, { pincode: '600001', vehicleNo: 'TN 01 AB 1234' });
  const eway = await shop.post<EwayExport>('/wholesale/eway/export', { ids: [id] });
  // Only the pincode and the vehicle were given, so the export names what is still lacking.
  expect(eway.bills[0]?.missing).toEqual(['fromPincode', 'transDistance']);
  // The export is in whole rupees, its value includes the freight (12,000 + 500), and the vehicle
  // number loses its spaces.
  expect(eway.json).toMatchObject({
    billLists: [{ toGstin: 'URP', totalValue: 12_500, igstValue: 660, totInvValue: 13_160, vehicleNo: 'TN01AB1234' }],
  });

  await shop.post(`/wholesale/invoices/${id}/cancel`, { reason: 'Wrong party' });
  // Stock, dues and commission return to where they began, while the 3,000 paid by UPI stays in
  // the account.
  expect(await books()).toMatchObject({ stock: 20, dues: 0, upi: 3_000_00, agents: [{ commission: { balance: 0 } }] });
  expect(await report('party-sales')).toEqual({ rows: [] });
});

test('credit over the limit, or to a late party, needs the owner; rates and margins need their rights', async () => {
  const shop = await server.openShop();
  const article = await addSetArticle(shop);
  const cashier = await shop.addStaff('CASHIER');
  const lines = [article.grid({ 7: 2 })];
  // Two pairs come to 1,200 + 5% = 1,260, which is 260 over this limit.
  const limited = await addParty(shop, { creditLimit: 1_000_00 });
  const late = await addParty(shop);
  await shop.post(`/wholesale/parties/${late.id}/opening`, { amount: 100_00, date: daysAgoIst(5) });

  for (const [party, credit] of [
    [limited, { reasons: ['OVER_LIMIT'], over: 260_00 }],
    [late, { reasons: ['OVERDUE'], daysOverdue: 5 }],
  ] as const) {
    const preview = await cashier.post<WholesalePreview>('/wholesale/preview', { customerId: party.id, lines });
    expect(preview.credit).toMatchObject({ needsApproval: true, ...credit });
    expect(preview.totals).not.toHaveProperty('profit');
    // Paid in full, the bill gives no credit, so the cashier needs no approval. The same goods on
    // credit do need one.
    await billParty(cashier, party, lines, { payments: [{ mode: 'CASH', amount: 1_260_00 }] });
    const id = randomUUID();
    await shop.approved(cashier, (api) => billParty(api, party, lines, { id }));
  }
  // Two parties with two bills of 2 pairs each took 8 of the 20, which is why 13 pairs are short
  // in the next step.
  expect(await stockOf(shop, article.pair('7'))).toBe(12);

  for (const [party, line, code] of [
    [limited, article.grid({ 7: 1 }, 590_00), 'RATE_CHANGE_NOT_ALLOWED'],
    [limited, article.grid({ 11: 1 }), 'SIZE_NOT_IN_ARTICLE'],
    [limited, article.grid({ 7: 13 }), 'STOCK_SHORT'],
    [await addCustomer(shop), article.grid({ 7: 1 }), 'NOT_A_WHOLESALE_PARTY'],
  ] as const)
    expect(await codeOf(billParty(cashier, party, [line]))).toBe(code);

  // The right to edit in wholesale is not enough to give goods away: 250 against the usual 600
  // still asks for approval, whether as a lot or as a party's rate.
  const clerk = await shop.addStaff('CASHIER', {
    permissions: { modules: { wholesale: ['view', 'create', 'edit'] } },
  });
  const rates = [{ scope: 'ARTICLE', refId: article.id, rate: 250_00 }];
  for (const giveAway of [
    (api: ApiClient) => api.post('/wholesale/lots', { ...article.black, rate: 250_00 }),
    (api: ApiClient) => api.put(`/wholesale/parties/${late.id}/rates`, { rates }),
  ])
    await shop.approved(clerk, giveAway);

  await shop.put('/shops/current/settings', {
    lines: { retail: true, wholesale: false, production: false, repair: false },
  });
  // With the wholesale line switched off, even the owner can make no bill.
  expect(await codeOf(billParty(shop, limited, lines))).toBe('LINE_OFF');
});

test("a bill above the shop's limit needs the party's PAN or GSTIN, however it is made", async () => {
  const shop = await server.openShop();
  const article = await addSetArticle(shop);
  const nameless = await addParty(shop);
  const lines = [article.grid({ 7: 2 })];
  const entry = { customerId: nameless.id, lines };
  const order = { id: randomUUID() };
  const challan = { id: randomUUID() };
  // Order and challan are made before the limit is set, so it is met only when they are turned
  // into bills.
  await shop.post('/wholesale/orders', { ...order, ...entry });
  await shop.post('/wholesale/challans', { ...challan, ...entry, kind: 'APPROVAL' });
  const askAbove = (panThresholdPaise: number) => shop.put('/shops/current/settings', { panThresholdPaise });
  const billAll = () =>
    Promise.all([
      codeOf(billParty(shop, nameless, lines)),
      codeOf(shop.post(`/wholesale/orders/${order.id}/dispatch`, { id: randomUUID() })),
      codeOf(shop.post(`/wholesale/challans/${challan.id}/convert`, { id: randomUUID() })),
    ]);

  // All three bills come to 1,260. A limit of 1,259 stops them, one of exactly 1,260 does not, and
  // 0 switches the check off.
  await askAbove(1_259_00);
  expect(await billAll()).toEqual(['PAN_REQUIRED', 'PAN_REQUIRED', 'PAN_REQUIRED']);
  // Either number is enough: one party has a PAN, the next a GSTIN.
  await billParty(shop, await addParty(shop, { pan: 'AAAPL1234C' }), lines);
  await billParty(shop, await addParty(shop, { gstin: '32AAAPL1234C1Z5' }), lines);
  await askAbove(1_260_00);
  await billParty(shop, nameless, lines);
  await askAbove(0);
  await billParty(shop, nameless, lines);
});

test('cartons and lots hold their pairs, sell once, and come back when the counter cancels the bill', async () => {
  const shop = await server.openShop();
  const article = await addSetArticle(shop, { stock: 7 });
  const party = await addParty(shop);
  const request = { id: randomUUID(), ...article.black, sets: 1, count: 2 };
  await shop.post('/wholesale/cartons', request);
  // The repeated id answers the same two cartons instead of packing two more. With a new id the
  // request is short: of 7 pairs of size 7 the cartons hold 4, and two more sets would need
  // another 4.
  const [carton, opened] = await shop.post<WholesaleCarton[]>('/wholesale/cartons', request);
  expect(await codeOf(shop.post('/wholesale/cartons', { ...request, id: randomUUID() }))).toBe('STOCK_SHORT');
  await shop.post(`/wholesale/cartons/${opened?.id}/break`, {});
  // 35 pairs less the 8 in the closed carton leave 27. Two loose sets take 16 of them, and the 11
  // cut pairs at 600 are worth 6,600.
  expect((await shop.get<CutSizes>('/wholesale/cut-sizes')).rows).toMatchObject([
    { cartons: 1, totalPairs: 27, looseSets: 2, cut: { 6: 4, 7: 1, 8: 1, 9: 1, 10: 4 }, cutValue: 6_600_00 },
  ]);

  const makeLot = () => shop.post<OddSizeLot>('/wholesale/lots', { ...article.black, rate: 300_00 });
  const dear = { ...article.black, rate: 30_000_00 };
  expect(await codeOf(shop.post('/wholesale/lots', dear))).toBe('RATE_ABOVE_MRP');
  const lot = await makeLot();
  expect(await codeOf(makeLot())).toBe('LOT_EXISTS');
  const cartonLine = { type: 'CARTON', cartonId: carton?.id ?? '' } as const;
  const lotLine = { type: 'LOT', lotId: lot.id } as const;
  expect(await codeOf(billParty(shop, party, [cartonLine, cartonLine]))).toBe('CARTON_NOT_IN_STOCK');
  const bill = await billParty(shop, party, [cartonLine, lotLine]);
  // The carton is 8 x 600 = 4,800 and the lot 11 x 300 = 3,300; 8,100 + 5% = 8,505.
  expect(bill.total).toBe(8_505_00);
  expect(await codeOf(billParty(shop, party, [cartonLine]))).toBe('CARTON_NOT_IN_STOCK');
  expect(await codeOf(billParty(shop, party, [lotLine]))).toBe('LOT_NOT_OPEN');

  // Cancelled by the route for sales invoices, which must free the carton and the lot as well. The
  // carton that was opened stays broken.
  await shop.post(`/sales/invoices/${bill.id}/cancel`, { reason: 'Not collected' });
  expect(await shop.get('/wholesale/cartons')).toMatchObject([{ status: 'IN_STOCK' }, { status: 'BROKEN' }]);
  // Of 7 pairs of size 6, one is in the carton. Selling 5 leaves 1 loose, while the lot needs 4.
  await billParty(shop, party, [article.grid({ 6: 5 })]);
  expect(await codeOf(billParty(shop, party, [lotLine]))).toBe('LOT_EXCEEDS_STOCK');
});
