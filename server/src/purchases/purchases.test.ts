/*
 * Drives purchases through the HTTP API of a test server and checks what they leave behind in
 * stock, cost, supplier account, orders, consignment and schemes. Each test calls arrange for a
 * shop with a supplier and a shoe, then builds bills with the helpers line, bill and buy. Amounts
 * are in paisa, written with the last two digits set apart. Unless a test says otherwise, buy
 * takes 4 black pairs of size 8 at 500.00, which with 5% GST makes 2100.00; many of the expected
 * figures rest on that.
 */
import { randomUUID } from 'node:crypto';
import type { CashInHand } from '@mirvo/domain/api/accounts.ts';
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { ConsignmentReport } from '@mirvo/domain/api/consignment.ts';
import type { DebitNoteDetailView } from '@mirvo/domain/api/debitNotes.ts';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import type {
  PurchaseDetailView,
  PurchaseList,
  PurchasePreview,
  SavePurchaseRequest,
} from '@mirvo/domain/api/purchases.ts';
import type { SaveSupplierRequest } from '@mirvo/domain/api/suppliers.ts';
import type { SupplierSchemeView } from '@mirvo/domain/api/supplierSchemes.ts';
import { daysAgoIst, istDatePlusDays, todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { setStock } from '#articles/setStock.ts';
import { addClaim } from '#testing/afterSales.ts';
import type { ApiClient } from '#testing/apiClient.ts';
import { sell, stockOf } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import type { ShopOptions } from '#testing/testShop.ts';
import { arrangePurchasing } from './testPurchases.ts';

const server = testServer();

/**
 * The options shape the shop and the second argument overrides fields of the supplier, so a test
 * can vary the tax position of either side.
 */
async function arrange(options?: ShopOptions, supplier?: Partial<SaveSupplierRequest>) {
  const shop = await server.openShop(options);
  return { shop, ...(await arrangePurchasing(shop, supplier)) };
}
const cash = (amount: number) => [{ mode: 'CASH' as const, amount }];

test('the save books what the preview showed: stock, cost, barcodes and the account', async () => {
  const { shop, shoe, line, bill, owed } = await arrange();
  // The first line is 8 pairs at 500.00 less 10%, so 3600.00, and the Tan pair is 3600.00 too. The
  // bill discount of 200.00 therefore falls on them evenly and leaves 3500.00 taxable each.
  const request = bill({
    lines: [
      line({ 7: 4, 8: 4 }, { free: { 8: 2 }, discountBp: 1000, barcodes: { 7: 'maker-7' } }),
      line({ 9: 1 }, { colour: 'Tan', rate: 3600_00 }),
    ],
    billDiscount: 200_00,
    freight: 100_00,
    chargesGstBp: 1800,
    roundOff: -50,
    payments: cash(1000_00),
  });
  // GST on the goods is 175.00 at 5% and 630.00 at 18%, together 805.00, of which cgst is half.
  // The 18.00 on freight is kept apart here but joins the 18% slab below. 7000.00 + 805.00 +
  // 118.00 - 0.50 gives the total.
  const totals = {
    gross: 7600_00,
    discount: 600_00,
    taxable: 7000_00,
    cgst: 402_50,
    igst: 0,
    chargesGst: 18_00,
    total: 7922_50,
  };
  const preview = await shop.post<PurchasePreview>('/purchases/preview', request);
  expect(preview.totals).toMatchObject({
    ...totals,
    freePairs: 2,
    slabs: [
      { rateBp: 500, gst: 175_00 },
      { rateBp: 1800, gst: 648_00 },
    ],
  });

  const saved = await shop.post<PurchaseDetailView>('/purchases', request);
  // Of the total 1000.00 was paid with the bill, which leaves 6922.50. The landing cost of 355.00
  // already counts the 2 free pairs.
  expect(saved).toMatchObject({
    purchase: { ...totals, pairs: 11, dueDate: istDatePlusDays(30) },
    groups: [
      { landingCost: 355_00, free: { 8: 2 } },
      { colour: 'Tan', landingCost: 3550_00 },
    ],
    balance: 6922_50,
  });
  // Sending the same request again answers with the bill already saved; the stock and account
  // figures that follow would double if it were booked twice.
  expect(await shop.post('/purchases', request)).toEqual(saved);
  // The barcode was typed in small letters and is found in capitals. Size 8 holds 4 billed and 2
  // free pairs.
  expect([await stockOf(shop, { barcode: 'MAKER-7' }), await stockOf(shop, shoe.pair('8')), await owed()]).toEqual([
    4, 6, 6922_50,
  ]);
  // The cost of the article is the average over both colours: (10 × 355.00 + 1 × 3550.00) / 11 =
  // 645.45.
  expect((await shop.get<ArticleStock>(`/articles/${shoe.id}`)).article.cost).toBe(645_45);
  expect((await shop.get<PurchaseList>('/purchases', { paid: 'PARTLY', articleId: shoe.id })).total).toBe(1);
});

// The three cases take the same goods of 2000.00. Tax that can be claimed stays out of the landing
// cost, so a pair costs 500.00; where the shop has no input credit, it costs 2100.00 / 4 = 525.00.
test.each<[string, ShopOptions, Partial<SaveSupplierRequest>, object, number]>([
  ['another state', {}, { stateCode: '09' }, { igst: 100_00, cgst: 0, total: 2100_00 }, 500_00],
  ['a supplier without GST', {}, { gstType: 'COMPOSITION' }, { total: 2000_00 }, 500_00],
  ['a shop without input credit', { settings: { gstMode: 'COMPOSITION' } }, {}, { total: 2100_00 }, 525_00],
])('GST and landing cost with %s', async (_, options, supplier, purchase, landingCost) => {
  const { buy } = await arrange(options, supplier);
  expect(await buy()).toMatchObject({ purchase, groups: [{ landingCost }] });
});

test('a refused bill books nothing', async () => {
  const { shop, shoe, line, buy, owed } = await arrange();
  // This bill gives the first refusal something to clash with, and its 4 pairs and 2100.00 are
  // what must still stand at the end.
  await buy({ billNo: 'B-1' });
  // The duplicate differs from B-1 in case, a space and the script of its digit, and is still
  // recognised. Several amounts lie one paisa past what is allowed: 2000.01 off goods of 2000.00,
  // and 2100.01 paid on a bill of 2100.00.
  const refusals: [Partial<SavePurchaseRequest>, string][] = [
    [{ billNo: 'b -१' }, 'SUPPLIER_BILL_DUPLICATE'],
    [{ lines: [line({ 8: 0 })] }, 'PURCHASE_EMPTY'],
    [{ lines: [line({ 13: 1 })] }, 'LINE_SIZE_REQUIRED'],
    [{ lines: [line({ 8: 1 }, { rate: undefined })] }, 'LINE_RATE_REQUIRED'],
    [{ lines: [line({ 8: 1 }, { barcodes: { 8: shoe.pair('7').barcode } })] }, 'BARCODE_TAKEN'],
    [{ billDiscount: 2000_01 }, 'LINE_DISCOUNT_INVALID'],
    [{ roundOff: 10_01 }, 'BILL_TOTAL_MISMATCH'],
    [{ payments: cash(2100_01) }, 'PAYMENT_EXCEEDS_PAYABLE'],
    [{ consignment: true, payments: cash(1) }, 'CONSIGNMENT_NO_PAYMENT'],
    [{ prices: [{ articleId: shoe.id, mrp: 499_00 }] }, 'MRP_BELOW_COST'],
  ];
  // One after another, so that each refusal is met by the same books as the one before.
  for (const [fields, code] of refusals) await expect(buy(fields)).rejects.toMatchObject({ code });
  expect([await stockOf(shop, shoe.pair('8')), await owed()]).toEqual([4, 2100_00]);
  // The number ends in 0002 although ten attempts came between, so a refused bill uses up no
  // number. The flag lets the repeated bill number through.
  expect((await buy({ billNo: 'B-1', allowDuplicateBill: true })).purchase.number).toMatch(/0002$/);
});

test('a new MRP goes on the pairs of the bill, and older pairs keep their sticker through a correction', async () => {
  const { shop, shoe, line, buy } = await arrange();
  await buy();
  // At 1020.00 a pair costs more than the MRP of 1000.00, and 104% more than the 500.00 before,
  // hence both warnings.
  const { purchase, pricing } = await buy({ lines: [line({ 8: 3 }, { rate: 1020_00 })] });
  expect(pricing).toMatchObject([
    { warnings: ['MRP_BELOW_COST', 'COST_UP'], previousCost: 500_00, suggestedMrp: 1789_00 },
  ]);
  // The second price corrects the first. The older pairs never carried 1789.00, so it must not
  // become their old MRP.
  for (const mrp of [1789_00, 1799_00])
    await shop.post(`/purchases/${purchase.id}/prices`, { prices: [{ articleId: shoe.id, mrp }] });
  // Of 7 pairs in stock 3 belong to this bill, which leaves 4 with the sticker of 1000.00.
  expect(await shop.get('/catalog/scan', { code: shoe.pair('8').barcode })).toMatchObject({
    variant: { mrp: 1799_00, oldMrp: 1000_00, oldMrpQty: 4 },
  });
});

test('a cancel undoes stock, cost, the order and what was paid with the bill, and is refused for sold pairs', async () => {
  const { shop, supplier, shoe, line, buy, owed } = await arrange();
  // Size 9 is never received, so the order stays partly open after the bill below.
  const order = { id: 'order', supplierId: supplier.id, lines: [line({ 8: 4, 9: 2 })] };
  await shop.post('/purchase-orders', order);
  const { purchase } = await buy({
    orderId: order.id,
    lines: [line({ 8: 4 }, { rate: 600_00 })],
    payments: cash(500_00),
  });
  // The draft offers only what is still due, at the 500.00 of the order and not the 600.00 that
  // the bill charged.
  expect(await shop.get('/purchase-orders/order/receive-draft')).toMatchObject({
    lines: [{ sizes: { 9: 2 }, rate: 500_00 }],
  });
  // All 4 ordered pairs of size 8 have come, so a further bill for that size finds nothing due on
  // the order.
  await expect(buy({ orderId: order.id, lines: [line({ 8: 4 })] })).rejects.toMatchObject({ code: 'NOTHING_DUE' });
  await expect(shop.put('/purchase-orders/order', { expectedDate: null })).rejects.toMatchObject({
    code: 'ORDER_NOT_EDITABLE',
  });

  // The client can be swapped to try the same cancel as another member of staff.
  const cancel = (by: ApiClient = shop) => by.post(`/purchases/${purchase.id}/cancel`, { reason: 'Typed twice' });
  await expect(cancel(await shop.addStaff('STOCK_KEEPER'))).rejects.toMatchObject({ code: 'FORBIDDEN' });
  // One sold pair leaves 3 of the 4 that a cancel would have to take out.
  const { invoice } = await sell(shop, [shoe.pair('8')]);
  await expect(cancel()).rejects.toMatchObject({
    code: 'PURCHASE_STOCK_SOLD',
    details: { sizes: [{ size: '8', inStock: 3, needed: 4 }] },
  });
  // Cancelling the sale brings the pair back, which clears the way for the cancel further down.
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Mistake' });
  // This payment is made apart from the bill, so that the cancel can be seen to undo the 500.00
  // and leave the 300.00.
  await shop.post(`/suppliers/${supplier.id}/payments`, { id: randomUUID(), payments: cash(300_00) });
  await cancel();
  await expect(cancel()).rejects.toMatchObject({ code: 'PURCHASE_CANCELLED' });
  // What was paid later was not typed with the bill, and stays with the supplier.
  const { cash: drawer } = await shop.get<CashInHand>('/accounts/cash-in-hand', { date: todayIst() });
  expect([await owed(), drawer]).toEqual([-300_00, -300_00]);
  // The cost returns from 600.00 to the 500.00 that stood before the bill.
  expect(await shop.get(`/articles/${shoe.id}`)).toMatchObject({
    total: 0,
    article: { cost: 500_00, supplierId: null },
  });
  // The 4 received pairs are due again beside the 2 that never came.
  expect(await shop.get('/purchase-orders/order')).toMatchObject({ order: { status: 'OPEN', pendingPairs: 6 } });

  await shop.post('/purchase-orders/order/cancel', { reason: 'Not wanted' });
  await expect(buy({ orderId: order.id })).rejects.toMatchObject({ code: 'ORDER_CLOSED' });
});

test('old pairs stay old when a later purchase of the same article is sent back or cancelled', async () => {
  const { shop, shoe, line, buy } = await arrange();
  const { variantId } = shoe.pair('8');
  const longAgo = daysAgoIst(200);
  const cells = [{ variantId, qty: 2 }];
  // The opening stock is booked as of 200 days ago, which makes these 2 pairs the oldest of their
  // size.
  server.inShop(shop, (books) => setStock(books.at(longAgo), { reason: 'OPENING', cells }));
  const { purchase } = await buy();
  // First way of undoing a purchase: the whole bill is cancelled.
  await shop.post(`/purchases/${purchase.id}/cancel`, { reason: 'Wrong article' });
  const lines = [line({ 8: 3 })];
  const { purchase: wrong } = await buy({ lines });
  // Second way: the same lines go back on a debit note, so all 3 pairs leave again.
  await shop.post('/purchase-returns', { id: randomUUID(), purchaseId: wrong.id, lines });
  // Had either of them taken the old pairs out instead of the new ones, the oldest date would have
  // moved to today.
  expect(await shop.get('/stockops/oldest', { variantId })).toMatchObject({ oldestInOn: longAgo });
  expect(await shop.get('/stock/ageing')).toMatchObject([{ idleDays: 200 }]);
});

test('debit notes take back no more than the bill brought, and undo it to the paisa', async () => {
  const { shop, supplier, shoe, line, buy, owed } = await arrange();
  // An earlier bill for the same size puts 4 more pairs in stock, so the limit on returns must
  // come from the bill named and not from the stock.
  await buy({ date: daysAgoIst(1) });
  // A free pair needs no rate, and this one is never returned.
  const gift = line({}, { colour: 'Tan', free: { 8: 1 }, rate: undefined });
  // Two pairs at 500.00 with 5% GST less the round-off of 0.50 come to 1049.50, with a third pair
  // free.
  const { purchase } = await buy({ lines: [line({ 8: 2 }, { free: { 8: 1 } }), gift], roundOff: -50 });
  // Other fields replace the purchase id altogether, which makes a return that is tied to no bill.
  const giveBack = (pairs: number, fields: object = { purchaseId: purchase.id }) =>
    shop.post<DebitNoteDetailView>('/purchase-returns', {
      id: randomUUID(),
      lines: [line({ 8: pairs }, { rate: undefined })],
      ...fields,
    });

  await giveBack(1);
  // Three pairs came and one has gone back, so 2 remain, although the stock holds more.
  await expect(giveBack(3)).rejects.toMatchObject({ code: 'RETURN_QTY_EXCEEDS', details: { available: 2 } });
  await expect(shop.post(`/purchases/${purchase.id}/cancel`, { reason: 'No' })).rejects.toMatchObject({
    code: 'PURCHASE_HAS_RETURNS',
  });
  await giveBack(1);
  await giveBack(1);
  // The three notes add up to 1049.50 exactly, round-off included, with nothing left over from
  // splitting the amount.
  expect(await shop.get(`/purchases/${purchase.id}`)).toMatchObject({
    purchase: { returnedAmount: 1049_50 },
    balance: 0,
  });
  // What remains is the earlier bill, untouched: 4 pairs and 2100.00.
  expect([await stockOf(shop, shoe.pair('8')), await owed()]).toEqual([4, 2100_00]);

  // The pairs in stock are not in the damaged bucket, so nothing can be taken from it.
  await expect(giveBack(1, { supplierId: supplier.id, bucket: 'DAMAGED' })).rejects.toMatchObject({
    code: 'STOCK_SHORT',
  });
  expect((await giveBack(1, { supplierId: supplier.id })).return).toMatchObject({ taxable: 500_00, purchaseId: null });
});

test('no amount reaches a stock keeper, who may not see cost', async () => {
  const { shop, supplier, line, bill } = await arrange();
  const keeper = await shop.addStaff('STOCK_KEEPER');
  const request = bill({ id: 'bill', freight: 300_00 });
  // A stock keeper may book a bill, as the next request shows, but not pay for it along the way.
  await expect(keeper.post('/purchases', { ...request, payments: cash(200_00) })).rejects.toMatchObject({
    code: 'FORBIDDEN',
  });
  // The fixed ids let the requests below refer to documents made just before them.
  const note = { id: 'note', purchaseId: 'bill', lines: [line({ 8: 1 })] };
  // The order matters: entries are evaluated from top to bottom, so the bill, note and order exist
  // before the reads at the end.
  const answers = [
    await keeper.post('/purchases/preview', request),
    await keeper.post('/purchases', request),
    await keeper.post('/purchase-returns/preview', note),
    await keeper.post('/purchase-returns', note),
    await keeper.post('/purchase-orders', { id: 'order', supplierId: supplier.id, lines: request.lines }),
    ...(await Promise.all(
      [
        '/purchases',
        '/purchases/bill',
        '/purchase-returns',
        '/purchase-orders',
        '/purchase-orders/order/receive-draft',
      ].map((path) => keeper.get(path)),
    )),
  ];
  // Amounts are bare numbers in paisa, so four digits after a key mean 10.00 or more. Dates and
  // barcodes are in quotes and do not match.
  expect(JSON.stringify(answers)).not.toMatch(/":\d{4,}/);
  // The bill is still listed for the keeper, so the check above did not pass on empty answers.
  expect(await keeper.get('/purchases')).toMatchObject({ total: 1 });
});

test('sale-or-return pairs are owed only once they have sold, and only unsold ones go back', async () => {
  const { shop, supplier, shoe, buy, owed } = await arrange();
  const { purchase } = await buy({ consignment: true });
  const report = async () =>
    (await shop.get<ConsignmentReport>('/consignment/report', { supplierId: supplier.id })).suppliers[0];
  const post = (path: string, fields: object = {}) =>
    shop.post(`/consignment/${path}`, { id: randomUUID(), supplierId: supplier.id, ...fields });
  // Nothing has sold yet, so there is nothing to settle.
  await expect(post('settlements')).rejects.toMatchObject({ code: 'CONSIGNMENT_NOTHING_TO_SETTLE' });

  await sell(shop, [{ ...shoe.pair('8'), qty: 2 }]);
  // A sale that is cancelled puts its pair back among the unsold ones and must not count as sold.
  const { invoice } = await sell(shop, [shoe.pair('8')]);
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Mistake' });
  // Two sold pairs come to 1000.00 and 5% GST. The account stays at 0 because selling alone does
  // not book the debt; the settlement does.
  expect([await report(), await owed()]).toMatchObject([{ sold: 2, inHand: 2, toSettleValue: 1050_00 }, 0]);

  // An ordinary debit note is refused while the stock is on sale or return, which has a return of
  // its own.
  const debitNote = {
    id: 'note',
    supplierId: supplier.id,
    lines: [{ articleId: shoe.id, colour: 'Black', sizes: { 8: 1 } }],
  };
  await expect(shop.post('/purchase-returns', debitNote)).rejects.toMatchObject({ code: 'CONSIGNMENT_USE_RETURN' });
  // 50.00 of the 1050.00 is paid at once, so 1000.00 goes on the account.
  expect(await post('settlements', { payments: cash(50_00) })).toMatchObject({ total: 1050_00, paidNow: 50_00 });
  await expect(shop.post(`/purchases/${purchase.id}/cancel`, { reason: 'No' })).rejects.toMatchObject({
    code: 'CONSIGNMENT_IN_USE',
  });
  const lotId = (await report())?.lots?.[0]?.lotId;
  // Each line alone would fit the 2 pairs in hand, but together they ask for 3 of the same lot.
  await expect(
    post('returns', {
      lines: [
        { lotId, qty: 2 },
        { lotId, qty: 1 },
      ],
    }),
  ).rejects.toMatchObject({ code: 'CONSIGNMENT_RETURN_EXCEEDS' });
  await post('returns', { all: true });

  // These pairs are bought outright, so the sale that follows must leave the consignment figures
  // alone.
  await buy();
  await sell(shop, [shoe.pair('8')]);
  // 1000.00 is left from the settlement and 2100.00 comes from the ordinary bill.
  expect([await report(), await owed()]).toMatchObject([{ sold: 2, returned: 2, inHand: 0, toSettle: 0 }, 3100_00]);
});

test('a scheme counts the bills of its period less returns, and its credit comes off the account', async () => {
  const { shop, supplier, shoe, line, buy, owed } = await arrange();
  // The higher slab is given first, so the result cannot depend on their being sent in rising
  // order.
  const slabs = [
    { reach: 10, kind: 'FREE_PAIRS', value: 2 },
    { reach: 3, kind: 'PERCENT', value: 200 },
  ];
  const fields = {
    name: 'Diwali',
    supplierId: supplier.id,
    brandId: null,
    basis: 'PAIRS',
    fromDate: todayIst(),
    toDate: istDatePlusDays(9),
    slabs,
  };
  const { scheme } = await shop.post<SupplierSchemeView>('/supplier-schemes', fields);
  // Two slabs with the same reach would leave it open which reward applies.
  await expect(shop.post('/supplier-schemes', { ...fields, slabs: [slabs[0], slabs[0]] })).rejects.toMatchObject({
    code: 'SCHEME_SLABS_INVALID',
  });
  // Neither this bill nor the next counts towards the scheme: one is dated the day before it
  // starts, the other is sale or return.
  await buy({ billDate: daysAgoIst(1) });
  await buy({ consignment: true });
  const { purchase } = await buy();
  // The bill that counts brought 4 pairs, and this return lowers the achievement to 3.
  await shop.post('/purchase-returns', { id: 'note', purchaseId: purchase.id, lines: [line({ 8: 1 })] });
  await shop.post(`/supplier-schemes/${scheme.id}/credits`, { id: 'credit', amount: 10_00, date: todayIst() });

  // Three pairs reach the 2% slab: 2% of 1500.00 is 30.00, of which 10.00 has been credited. The
  // next slab at 10 pairs is 7 away, and 3 of 10 is 3000 basis points.
  expect(await shop.get('/supplier-schemes')).toMatchObject([
    {
      progress: {
        state: 'RUNNING',
        daysLeft: 9,
        achieved: 3,
        toNext: 7,
        progressBp: 3000,
        claimDue: 30_00,
        difference: 20_00,
      },
    },
  ]);
  // Two ordinary bills, less one returned pair with its GST and the scheme credit. The consignment
  // adds nothing.
  expect(await owed()).toBe(4200_00 - 525_00 - 10_00);
  const { id: brandId } = await shop.post<Brand>('/catalog/brands', { name: 'Liberty' });
  // The brand is set only after the purchases, and a scheme for that brand still counts their 3
  // pairs.
  await shop.put(`/articles/${shoe.id}`, { brandId });
  expect(await shop.post('/supplier-schemes', { ...fields, brandId })).toMatchObject({ progress: { achieved: 3 } });
  const credit = (amount: number, creditNoteNo?: string) =>
    shop.post(`/supplier-schemes/${scheme.id}/credits`, { id: randomUUID(), amount, creditNoteNo, date: todayIst() });
  // With the 10.00 from before, this and the 15.00 below use up the 30.00 due. The repeat has a
  // fresh id, so it is the credit note number that marks it as a duplicate.
  await credit(5_00, 'CN-1');
  await expect(credit(5_00, 'CN-1')).rejects.toMatchObject({ code: 'DUPLICATE' });
  await credit(15_00, 'CN-2');
  // Once the claim is used up, a credit without a note number is refused, while one that names the
  // supplier's note is taken even beyond it.
  await expect(credit(15_00)).rejects.toMatchObject({ code: 'NOTHING_DUE' });
  await credit(15_00, 'CN-3');
  await expect(shop.delete(`/supplier-schemes/${scheme.id}`)).rejects.toMatchObject({ code: 'SCHEME_HAS_CREDITS' });
});

test('the freight of sale-or-return stock is owed at once, and a pair given on a claim until its supplier gives another', async () => {
  const { shop, supplier, shoe, buy, owed } = await arrange();
  // Freight of 200.00 with 18% GST is 236.00, owed though no pair has sold.
  const carried = { consignment: true, freight: 200_00, chargesGstBp: 1800 };
  const { purchase } = await buy(carried);
  expect(await owed()).toBe(236_00);
  await shop.post(`/purchases/${purchase.id}/cancel`, { reason: 'Entered twice' });
  expect(await owed()).toBe(0);

  await buy(carried);
  // One pair is sold and then claimed for, and its replacement is a second pair out of the same
  // stock.
  const claim = await addClaim(shop, await sell(shop, [shoe.pair('8')]));
  await shop.post(`/claims/${claim.id}/resolve`, { resolution: 'REPLACE' });
  await shop.post(`/claims/${claim.id}/supplier/send`, { supplierId: supplier.id });
  const toSettle = () => shop.get('/consignment/settlement', { supplierId: supplier.id });
  // The sold pair and the one given in exchange are both owed to the supplier, at 525.00 each.
  expect(await toSettle()).toMatchObject({ pairs: 2, total: 1050_00 });
  // The supplier's own replacement makes up for the pair given away, so only the sold one is left
  // to settle.
  await shop.post(`/claims/${claim.id}/supplier/accept`, { mode: 'REPLACEMENT' });
  expect(await toSettle()).toMatchObject({ pairs: 1, total: 525_00 });
  // Of 4 pairs brought, 1 stays sold, so 3 go back, the replaced one among them.
  expect(
    await shop.post('/consignment/returns', { id: randomUUID(), supplierId: supplier.id, all: true }),
  ).toMatchObject({ pairs: 3 });
});
