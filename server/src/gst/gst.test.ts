/*
 * Checks the GST returns through the server: a test opens a shop, trades in it, then reads GSTR-1,
 * GSTR-3B, the Tally export or related reports and compares the sums. The clock of the one test
 * server is the state to watch. openShop puts it at 10 June 2026; some tests move it on, to the
 * next month or to the day June's return is due, and sign in again after the move. Amounts are
 * whole paise, so 2000_00 is 2,000 rupees. The table at the end calls taxToPay directly, without a
 * shop.
 */
import { randomUUID } from 'node:crypto';
import type { DebitNoteDetailView } from '@mirvo/domain/api/debitNotes.ts';
import type { GstProblems, Gstr1Summary, Gstr3bSummary } from '@mirvo/domain/api/gst.ts';
import type { PurchaseList } from '@mirvo/domain/api/purchases.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { expect, it } from 'vitest';
import { arrangePurchasing } from '#purchases/testPurchases.ts';
import { invoices } from '#sales/records.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { codeOf, failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell } from '#testing/arrange.ts';
import { addMaterial } from '#testing/arrangeProduction.ts';
import { addParty, billParty } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';
import { type Actor, OWNER_PIN, type ShopOptions } from '#testing/testShop.ts';
import { arrangeTradingDay } from '#testing/tradingDay.ts';
import { taxToPay } from './gstr3b.ts';

const server = testServer();
const JUNE = { from: '2026-06-01', to: '2026-06-30' };

/**
 * The clock is set before the shop is made, because papers dated before the shop's first month are
 * treated apart, as the May bills further down show. 06:00 UTC is 11:30 in India, so the date is
 * the same in both.
 */
function openShop(options?: ShopOptions) {
  server.setClock('2026-06-10T06:00:00Z');
  return server.openShop(options);
}

it('makes returns and files that agree with each other and with the bills', async () => {
  const shop = await openShop();
  const { boot, derby } = await arrangeTradingDay(shop);
  const mistake = await sell(shop, [derby.pair()]);
  await shop.post(`/sales/invoices/${mistake.invoice.id}/cancel`, { reason: 'Mistake' });

  // 2,000 at 5% gives 50 each of CGST and SGST, and 5,000 at 18% gives 900 of IGST. The cancelled
  // bill still uses up a number of C1, hence 4 in total and 3 net, but adds nothing to the sales.
  expect(await shop.get<Gstr1Summary>('/gst/gstr1', JUNE)).toMatchObject({
    b2b: [
      { taxable: 2000_00, cgst: 50_00 },
      { taxable: 5000_00, igst: 900_00 },
    ],
    b2cs: [{ taxable: 1000_00, sgst: 25_00 }],
    cdnr: [{ taxable: 1000_00, cgst: 25_00 }],
    docs: [
      { series: 'C1', total: 4, cancelled: 1, net: 3, missing: 0 },
      { nature: 'CREDIT_NOTE', total: 1 },
    ],
    check: { ok: true },
  });
  // Here the credit note is taken off: 2,000 + 5,000 + 1,000 - 1,000 = 7,000, and CGST is 50 + 25
  // - 25 = 50. The credit of 100 clears CGST and SGST, which leaves the IGST of 900 to pay.
  expect(await shop.get<Gstr3bSummary>('/gst/gstr3b', JUNE)).toMatchObject({
    outward: { taxable: 7000_00, igst: 900_00, cgst: 50_00, sgst: 50_00 },
    itc: { total: 100_00 },
    payable: { total: 900_00, igst: 900_00 },
  });
  // The JSON has other units than the summary: rupees, a rate in percent and dates as
  // day-month-year. The note's val includes its tax, 1,000 + 25 + 25.
  expect(await shop.get('/gst/gstr1/json', JUNE)).toMatchObject({
    fp: '062026',
    b2b: [{ inv: [{ pos: '32' }] }, { inv: [{ pos: '33' }] }],
    cdnr: [
      {
        ctin: '32BBBBB1111B1Z5',
        nt: [{ nt_dt: '10-06-2026', val: 1050, itms: [{ itm_det: { rt: 5, txval: 1000 } }] }],
      },
    ],
  });

  // The dot in the pattern stops at a line end, so a voucher must stand on one line for its
  // amounts to be found. Debits and credits have opposite signs and cancel out. Rupees become
  // rounded paise before they are added, as sums of decimal fractions can miss zero by a hair.
  const xml = await (await shop.send('GET', `/gst/tally?from=${JUNE.from}&to=${JUNE.to}`)).text();
  const vouchers = xml.match(/<VOUCHER .*/g) ?? [];
  const sums = vouchers.map((voucher) =>
    sumOf(voucher.matchAll(/<AMOUNT>(.*?)</g), ([, amount]) => Math.round(Number(amount) * 100)),
  );
  // The length counts as much as the zeros: without it, an export that had lost a voucher would
  // still pass.
  expect(sums).toEqual(Array.from({ length: 12 }, () => 0));
  expect(xml).toContain('Kochi Traders &#38; Co');

  const problems = async () => (await shop.get<GstProblems>('/gst/problems', JUNE)).problems;
  expect(await problems()).toMatchObject([{ code: 'MISSING_HSN', articleId: boot.id }]);
  await shop.put(`/articles/${boot.id}`, { hsn: '6403' });
  expect(await problems()).toEqual([]);
});

it('misses a number that was lost at the edge of a month, or as the first of its series', async () => {
  const shop = await openShop();
  const pair = (await addArticle(shop)).pair();
  const bills = [await sell(shop, [pair]), await sell(shop, [pair]), await sell(shop, [pair])];
  // 25 days after 10 June is 5 July, so three bills fall in June and two in July, with serials 1
  // to 5.
  server.passMinutes(25 * 24 * 60);
  const later = await shop.signIn(shop.staff.id, OWNER_PIN);
  bills.push(await sell(later, [pair]), await sell(later, [pair]));
  const lost = [bills[0], bills[3]].map((bill) => bill?.invoice.id ?? '');
  // Removed straight from the records, since a cancelled bill would keep its number and leave no
  // gap. Serials 1 and 4 go, and neither has a lower neighbour in its own month that would show
  // the gap.
  server.inShop(later, (books) => lost.forEach((id) => invoices.remove(books, id)));

  const missingIn = async (month: string) =>
    (await later.get<Gstr1Summary>('/gst/gstr1', { from: `${month}-01`, to: `${month}-30` })).docs;
  // June holds 2 and 3: last serial 3, none before, 2 found, so 1 is missing. July holds 5: less
  // the 3 reached in June, less 1 found, again 1.
  expect(await missingIn('2026-06')).toMatchObject([{ series: 'C1', total: 2, missing: 1 }]);
  expect(await missingIn('2026-07')).toMatchObject([{ series: 'C1', total: 1, missing: 1 }]);
});

it('reports a large bill to another state by itself, with its freight and its credit note, and taxed repairs', async () => {
  const shop = await openShop();
  const shoe = await addArticle(shop, { wsp: 2000_00, mrp: 4000_00, stock: 100 });
  const party = await addParty(shop, { stateCode: '29', gstin: null });
  const { id } = await billParty(
    shop,
    party,
    [{ type: 'GRID', articleId: shoe.id, colour: 'Black', sizes: { 8: 60 } }],
    { charges: 1000_00, chargesGstBp: 1800 },
  );
  await bookExchange(shop, returnOf(await shop.get(`/sales/invoices/${id}`), {}, { settle: 'CREDIT' }));
  const repair = {
    id: randomUUID(),
    customerId: party.id,
    pairType: 'SHOE',
    chargeGst: true,
    services: [{ code: 'SOLE_CHANGE', name: 'Sole change', charge: 118_00 }],
  };
  await shop.post('/repair', repair);
  await shop.post(`/repair/${repair.id}/ready`);
  await shop.post(`/repair/${repair.id}/deliver`, { payments: [{ mode: 'CASH', amount: 118_00 }] });

  // A bill fills one row for each of its tax rates, so b2cl is added up: 60 pairs at 2,000 and
  // freight of 1,000 make 1,21,000. The repair's 118 includes 18% tax, which leaves 100 taxable.
  const { b2cl, cdnur, b2cs, check } = await shop.get<Gstr1Summary>('/gst/gstr1', JUNE);
  expect([sumOf(b2cl, ({ taxable }) => taxable), cdnur[0]?.taxable, b2cs[0]?.taxable, check?.ok]).toEqual([
    1_21_000_00,
    2000_00,
    100_00,
    true,
  ]);
  // 1,21,000 less the 2,000 of the credit note. The repair's 100 is not in this row although its
  // customer is of state 29, so it counts as a supply within the shop's own state.
  expect((await shop.get<Gstr3bSummary>('/gst/gstr3b', JUNE)).interStateUnregistered).toMatchObject([
    { posName: 'Karnataka', taxable: 1_19_000_00 },
  ]);
});

it('takes pairs without a bill back under the heads of tax that their buyer paid', async () => {
  const shop = await openShop();
  const shoe = await addArticle(shop, { mrp: 1050_00 });
  const firm = await addCustomer(shop, { name: 'Selvam', gstin: '33CCCCC2222C1Z5' });
  const party = await addParty(shop, { stateCode: '29', gstin: null });
  const pair = { variantId: shoe.pair('7').variantId, unitPrice: 1050_00 };
  const newLines = [{ variantId: shoe.pair('8').variantId, qty: 1 }];
  await bookExchange(shop, returnOf(null, pair, { customerId: firm.id, newLines }));
  await bookExchange(shop, returnOf(null, pair, { customerId: party.id }));
  // This customer and the party before are both of state 29 without a GSTIN, yet the party's
  // return gives back IGST and this one CGST and SGST. The price of 1,050 includes 5%, so the tax
  // is 50 in both cases.
  await bookExchange(shop, returnOf(null, pair, { customerId: (await addCustomer(shop, { stateCode: '29' })).id }));

  const tax = { taxable: 1000_00, igst: 50_00, cgst: 0 };
  expect(await shop.get<Gstr1Summary>('/gst/gstr1', JUNE)).toMatchObject({
    b2b: [tax],
    cdnr: [tax],
    b2cs: [{ igst: -50_00 }, { cgst: -25_00 }],
  });
  expect((await shop.get<GstProblems>('/gst/problems', JUNE)).problems).toEqual([]);
});

it('lets no document leave a month whose return is due, and says how it is corrected instead', async () => {
  // The second shop is unregistered and has no return to file, so it must still be able to cancel
  // its June bill after the due date.
  const [shop, small] = [await openShop(), await openShop({ settings: { gstMode: 'UNREGISTERED' } })];
  const [shoe, { buy }] = [await addArticle(shop), await arrangePurchasing(shop, { gstin: '32AAAAA0000A1Z5' })];
  const [first, second, returned] = [
    await sell(shop, [shoe.pair()]),
    await sell(shop, [shoe.pair()]),
    await sell(shop, [shoe.pair()]),
  ];
  const [{ creditNote }, { purchase }, untaxed] = [
    await bookExchange(shop, returnOf(returned)),
    await buy(),
    await sell(small, [(await addArticle(small)).pair()]),
  ];
  const { id: materialId } = await addMaterial(shop);
  const leather = {
    id: randomUUID(),
    supplierId: purchase.supplierId,
    lines: [{ materialId, qtyMilli: 1000, rate: 100_00, gstRateBp: 500 }],
  };
  await shop.post('/production/purchases', leather);
  const newcomer = await arrangePurchasing(shop);
  await newcomer.buy();
  const reason = 'Mistake';

  // 18:00 UTC is 23:30 in India, still 19 July, and 19:00 UTC is 00:30 on the 20th. In UTC both
  // moments lie on the 19th, so this hour shows that the due date follows the Indian day.
  server.setClock('2026-07-19T18:00:00Z');
  const onTime = await shop.signIn(shop.staff.id, OWNER_PIN);
  await onTime.post(`/sales/invoices/${first.invoice.id}/cancel`, { reason });
  server.setClock('2026-07-19T19:00:00Z');
  const late = await shop.signIn(shop.staff.id, OWNER_PIN);
  const cancel = (path: string) => codeOf(late.post(`${path}/cancel`, { reason }));
  expect([
    await cancel(`/sales/invoices/${second.invoice.id}`),
    await cancel(`/aftersales/credit-notes/${creditNote.id}`),
    await cancel(`/purchases/${purchase.id}`),
  ]).toEqual(['BILL_REPORTED', 'CREDIT_NOTE_REPORTED', 'PURCHASE_REPORTED']);
  const elsewhere = await small.signIn(small.staff.id, OWNER_PIN);
  await elsewhere.post(`/sales/invoices/${untaxed.invoice.id}/cancel`, { reason });

  // Material cannot be sent back, so its tax is given back in the month of the cancelling.
  const credit = async (month: string) =>
    (await late.get<Gstr3bSummary>('/gst/gstr3b', { from: `2026-${month}-01`, to: `2026-${month}-30` })).itc.total;
  const before = await credit('06');
  await late.post(`/production/purchases/${leather.id}/cancel`, { reason });
  // The leather cost 100 at 5%, so 5 of tax goes back in July while June keeps its figure.
  expect([await credit('06'), await credit('07')]).toEqual([before, -5_00]);

  // What is entered too late for the return of its own month counts in the present one.
  const again = { supplierId: purchase.supplierId, date: '2026-06-11' };
  const lines = [{ articleId: shoe.id, colour: 'Black', sizes: { 8: 1 }, rate: 500_00 }];
  const [bill, typedTwice] = [
    { ...again, id: randomUUID(), lines },
    { ...again, id: randomUUID(), lines },
  ];
  await late.post('/purchases', bill);
  await late.post('/purchases', typedTwice);
  await late.post('/production/purchases', { ...leather, ...again, id: randomUUID() });
  // July stood at -5. Two bills of one pair at 500 add 25 each and the leather adds 5, which makes
  // 50.
  expect([await credit('06'), await credit('07')]).toEqual([before, -5_00 + 2 * 25_00 + 5_00]);
  // Though dated in June, this bill can still be cancelled, because its tax counts in July, whose
  // return is not yet due. That takes off 25, and sending back the other bill's pair takes off 25
  // more, which leaves 0.
  await late.post(`/purchases/${typedTwice.id}/cancel`, { reason });
  await late.post('/purchase-returns', { ...again, id: randomUUID(), purchaseId: bill.id, lines });
  expect([await credit('06'), await credit('07')]).toEqual([before, 0]);
  // The newcomer's June bill earned no credit for want of a GSTIN. keepEarlierPapers now gives it
  // a tax date, so its 100 appears in July and June does not move.
  await late.post('/suppliers', { ...newcomer.supplier, gstin: '32BBBBB1111B1Z5' });
  expect([await credit('06'), await credit('07')]).toEqual([before, 100_00]);

  // The month before the shop was made was filed from other books, and can be mistyped here like anything else.
  const old = { ...again, date: '2026-05-11' };
  const [mistyped, oldLeather] = [
    { ...old, id: randomUUID(), lines },
    { ...leather, ...old, id: randomUUID() },
  ];
  await late.post('/purchases', mistyped);
  await late.post('/production/purchases', oldLeather);
  // Unlike the late June bills, these count in the month of their own date, 25 + 5 in May.
  // Cancelling them therefore empties May and leaves nothing to take back in July.
  expect([await credit('05'), await credit('07')]).toEqual([30_00, 100_00]);
  await late.post(`/purchases/${mistyped.id}/cancel`, { reason });
  await late.post(`/production/purchases/${oldLeather.id}/cancel`, { reason });
  expect([await credit('05'), await credit('07')]).toEqual([0, 100_00]);
  // The purchase list goes by the date on the bill, even where the tax counts in July.
  expect((await late.get<PurchaseList>('/purchases', { from: '2026-06-11', to: '2026-06-11' })).total).toBe(2);
});

it("claims a supplier's GST once its GSTIN is known, under the heads that its state called for", async () => {
  const owner = await openShop();
  // Assigned again after the later sign-in; told reads this variable at each call and so goes on
  // with the new session.
  let shop: Actor = owner;
  const { supplier, line, bill, buy } = await arrangePurchasing(shop);
  // Four pairs at 500.20 bear 100.04 of tax at 5%. One pair would bear 25.01, which does not halve
  // into whole paise, so its note holds 25.02, twice 12.51, and must keep that sum when it moves
  // to IGST.
  const { purchase } = await buy({ lines: [line({ 8: 4 }, { rate: 500_20 })] });
  const consigned = await buy({ consignment: true });
  const lines = [line({ 8: 1 }, { rate: undefined })];
  const { return: note } = await shop.post<DebitNoteDetailView>('/purchase-returns', {
    id: randomUUID(),
    purchaseId: purchase.id,
    lines,
  });
  const told = async () => ({
    bill: await shop.get(`/purchases/${purchase.id}`),
    note: await shop.get(`/purchase-returns/${note.id}`),
    credit: (await shop.get<Gstr3bSummary>('/gst/gstr3b', JUNE)).itc,
    register: await shop.get('/reports/gst-itc', JUNE),
  });
  expect(await told()).toMatchObject({
    bill: { purchase: { cgst: 50_02, igst: 0 }, inputGst: { creditAvailable: false, needsGstin: true } },
    note: { return: { igst: 0 }, gstReversal: null },
    credit: { total: 0 },
  });

  // The bill's 100.04 less the note's 25.02 leaves 75.02. The empty object asks for a second row
  // whatever it holds, and so fixes the count at two.
  const known = {
    bill: { purchase: { cgst: 0, igst: 100_04 }, inputGst: { creditAvailable: true } },
    note: { return: { cgst: 0, igst: 25_02 }, gstReversal: { gst: 25_02 } },
    credit: { total: 75_02 },
    register: { totals: { igst: 75_02, cgst: 0 }, rows: [{ gstin: '09AAAAA0000A1Z5' }, {}] },
  };
  // What was mistyped can be corrected until the first return is due.
  for (const gstin of ['32AAAAA0000A1Z5', '09AAAAA0000A1Z5']) await shop.post('/suppliers', { ...supplier, gstin });
  expect(await told()).toMatchObject(known);
  expect(await shop.get(`/purchases/${consigned.purchase.id}`)).toMatchObject({
    inputGst: { gst: 0, creditAvailable: false },
  });

  // Credit waits for both the goods and the bill.
  await buy({ billDate: '2026-07-02' });
  const july = await shop.get('/gst/gstr3b', { from: '2026-07-01', to: '2026-07-31' });
  expect([(await told()).credit.total, july]).toMatchObject([75_02, { itc: { total: 100_00 } }]);

  // Whatever becomes of the supplier after that, its papers stay as they are.
  server.setClock('2026-07-20T06:00:00Z');
  shop = await owner.signIn(owner.staff.id, OWNER_PIN);
  // No GSTIN would end the credit, and one of state 32 would move the tax to CGST and SGST, if the
  // papers followed the supplier as it is now.
  for (const gstin of [null, '32BBBBB1111B1Z5']) {
    await shop.post('/suppliers', { ...supplier, gstin });
    expect(await told()).toMatchObject(known);
  }
  // A bill of these days goes by what is put right before its return is due.
  const late = bill();
  await shop.post('/purchases', late);
  await shop.post('/suppliers', { ...supplier, gstin: '09AAAAA0000A1Z5' });
  expect(await shop.get(`/purchases/${late.id}`)).toMatchObject({ purchase: { cgst: 0, igst: 100_00 } });
  expect(await told()).toMatchObject(known);
});

it('gives a composition shop its turnover, and the returns of the months before, and taxes each bill as it was made', async () => {
  const shop = await openShop();
  const { pair } = await addArticle(shop);
  const taxed = await sell(shop, [pair()]);
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  await sell(shop, [pair()]);
  // 1,000 with 5% included is 952.38 taxable. The sale made under composition is missing from it,
  // and a later change of mode does not alter the figure.
  expect(await shop.get('/gst/gstr3b', JUNE)).toMatchObject({ outward: { taxable: 952_38 } });
  await shop.put('/shops/current/settings', { gstMode: 'UNREGISTERED' });
  expect(await shop.get('/gst/gstr3b', JUNE)).toMatchObject({ outward: { taxable: 952_38 } });
  expect((await shop.send('GET', `/gst/gstr1/xlsx?from=${JUNE.from}&to=${JUNE.to}`)).status).toBe(200);
  await sell(shop, [pair()]);
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  // The one composition bill makes up this turnover, taxed at 1%: 10 on 1,000. The regular and the
  // unregistered sale stay out.
  expect(await shop.get('/reports/gst-turnover', JUNE)).toMatchObject({
    rows: [{ month: '2026-06', netValue: 1000_00, gst: 10_00 }],
    meta: { hasReturns: true },
  });

  server.setClock('2026-07-02T06:00:00Z');
  const later = await shop.signIn(shop.staff.id, OWNER_PIN);
  await bookExchange(later, returnOf(taxed));
  await sell(later, [pair()]);
  await bookExchange(later, returnOf(null, { variantId: pair().variantId, unitPrice: 400_00 }));
  const july = { from: '2026-07-01', to: '2026-07-31' };
  expect(await failureOf(later.get('/gst/gstr1', july))).toMatchObject({ status: 409, code: 'GST_NOT_REGULAR' });
  await later.put('/shops/current/settings', { gstMode: 'REGULAR' });
  // 1% of 1,000 - 400 is 6. The regular bill returned in July is not in retValue, which would
  // otherwise be 1,400. July also stays a composition month after the shop has turned regular.
  expect(await later.get('/reports/gst-turnover', july)).toMatchObject({
    rows: [{ month: '2026-07', value: 1000_00, retValue: 400_00, gst: 6_00 }],
    meta: { gstMode: 'COMPOSITION', hasReturns: false },
  });
});

it('keeps the input credit of what was bought before the shop left the regular scheme', async () => {
  const shop = await openShop();
  await (await arrangePurchasing(shop, { gstin: '32AAAAA0000A1Z5' })).buy();
  await shop.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  // inwardDocuments asks a paper's own gstInCost first and falls back on the shop's present mode
  // where that is not set.
  const xml = await (await shop.send('GET', `/gst/tally?from=${JUNE.from}&to=${JUNE.to}`)).text();
  expect(xml).toContain('Input CGST');
});

// Numbers stand in the order IGST, CGST, SGST. In the first case 80 of spare IGST pays 50 of CGST,
// then 30 of SGST, and leaves 20. In the third, 40 of spare CGST may not pay SGST. In the fourth,
// negative credit becomes tax to pay. In the last, the -90 of returned sales is no credit: 20 is
// spare, not 110.
it.each([
  [
    [0, 50, 50],
    [80, 0, 0],
    [0, 0, 20],
  ],
  [
    [100, 10, 10],
    [0, 50, 50],
    [20, 0, 0],
  ],
  [
    [0, 50, 50],
    [0, 90, 0],
    [0, 0, 50],
  ],
  [
    [0, 0, 0],
    [0, -5, -5],
    [0, 5, 5],
  ],
  [
    [-90, 50, 50],
    [20, 0, 0],
    [0, 30, 50],
  ],
])('sets off IGST, CGST and SGST of %j against credit of %j, leaving %j', (charged, credit, due) => {
  const heads = ([igst = 0, cgst = 0, sgst = 0]: number[]) => ({ igst, cgst, sgst });
  expect(taxToPay(heads(charged), heads(credit))).toEqual(heads(due));
});
