/*
 * Runs returns, exchanges and credit notes through the API of a test server and compares stock,
 * cash, udhaar, credit and points with sums worked out by hand. The tests open their own shops
 * through shoeShop, sell something, send a request built by returnOf and then read the books
 * again. Money is in paise, so 1000_00 is 1000 rupees. Many tests guard one rule: what was not
 * paid in money must not come back as money, whichever way the pair goes. The order of sales,
 * receipts and returns within a test is therefore part of what it checks.
 */
import { randomUUID } from 'node:crypto';
import type { CreditNoteList, CreditNoteView } from '@mirvo/domain/api/creditNotes.ts';
import type { CommitExchangeRequest, ExchangePreview, FoundBills } from '@mirvo/domain/api/exchange.ts';
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import type { InvoicePrintView, InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { CatalogMasters, Location } from '@mirvo/domain/api/masters.ts';
import { addDays, todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import { pointsBalance } from '#offers/loyalty.ts';
import { loyaltyEntries } from '#offers/records.ts';
import { addClaim, bookExchange, returnOf } from '#testing/afterSales.ts';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, addOffer, addVoucher, markSeconds, sell, stockOf } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import type { ShopOptions } from '#testing/testShop.ts';

const server = testServer();

/**
 * The common start: one article with pairs at 1000 rupees, five in stock of each size used here,
 * and one customer who owes nothing. The expected stock and cash in the tests are counted from
 * there.
 */
async function shoeShop(options?: ShopOptions) {
  const shop = await server.openShop(options);
  const shoe = await addArticle(shop);
  const customer = await addCustomer(shop);
  // A function and not a value, so that a test can compare the books before and after a step. It
  // spreads the customer's ledger accounts, such as UDHAAR and CREDIT_NOTE, beside cash and
  // points.
  const books = () =>
    server.inShop(shop, (context) => ({
      cash: moneyBalances(context).CASH,
      points: pointsBalance(context, customer.id),
      ...customerLedger.balances(context, customer.id),
    }));
  const cancelNote = (id: string) => shop.post(`/aftersales/credit-notes/${id}/cancel`, { reason: 'Mistake' });
  return { shop, customer, books, cancelNote, seven: shoe.pair('7'), eight: shoe.pair('8') };
}

test('a size swap makes one note and one bill, however often it is sent', async () => {
  const { shop, seven, eight, books } = await shoeShop();
  const bill = await sell(shop, [seven]);
  // The same request object is sent three times in this test. Building it anew for a repeat would
  // make another exchange and not a repeated one.
  const swap = returnOf(bill, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] });
  expect(await bookExchange(shop, swap)).toMatchObject({
    creditNote: { kind: 'EXCHANGE', total: 1000_00, usedOnExchange: 1000_00, taxable: bill.invoice.taxable },
    exchange: {
      invoice: { number: expect.stringMatching(/C1.*2$/), originalInvoiceId: bill.invoice.id, total: 1000_00 },
    },
  });
  const again = await shop.post('/aftersales/exchange', swap);
  expect(await shop.post('/aftersales/exchange', swap)).toEqual(again);
  // Size 7 was sold and came back, 5 - 1 + 1 = 5, and one of size 8 left, 5 - 1 = 4. Cash still
  // holds the 1000 of the first sale, so the repeats moved nothing.
  expect([await stockOf(shop, seven), await stockOf(shop, eight), books().cash]).toEqual([5, 4, 1000_00]);
  // The returned pair is already back in stock. Cancelling its bill as well would put it there
  // twice, so the bill is refused.
  expect((await failureOf(shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'x' }))).code).toBe(
    'BILL_HAS_RETURNS',
  );
});

test('after the shop has moved, a pair is where it lies', async () => {
  const { shop, seven, eight, cancelNote } = await shoeShop();
  const bill = await sell(shop, [{ ...seven, qty: 2 }]);
  // This note is booked before the move and cancelled after it, to see from which location its
  // pair is then taken.
  const returned = (await bookExchange(shop, returnOf(bill))).creditNote;
  const cancelled = await sell(shop, [seven]);

  const [old] = (await shop.get<CatalogMasters>('/catalog/masters')).locations;
  const main = await shop.post<Location>('/catalog/locations', { name: 'New shop', isDefault: true });
  const transfer = { id: randomUUID(), fromLocationId: old?.id, toLocationId: main.id };
  // Size 7 stands at 5 - 2 + 1 - 1 = 3 by now, and sizes 8 and 9 are untouched at 5. The transfer
  // thus empties the old location.
  const lines = [{ articleId: seven.articleId, colour: 'Black', sizes: { 7: 3, 8: 5, 9: 5 } }];
  await shop.post('/transfers', { ...transfer, lines });
  await shop.post(`/transfers/${transfer.id}/receive`, {});

  // Scans at the new main location, so a pair that was put back at the old one would be missing
  // from this count.
  const here = async (pair: { barcode: string }) =>
    (await shop.get<{ variant: { stockQty: number } }>('/catalog/scan', { code: pair.barcode, locationId: main.id }))
      .variant.stockQty;
  // Bill sold at the old place, pair returned at the new one: size 7 goes from 3 to 4 there and
  // size 8 from 5 to 4.
  await bookExchange(shop, returnOf(bill, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] }));
  expect([await here(seven), await here(eight)]).toEqual([4, 4]);
  await shop.post(`/sales/invoices/${cancelled.invoice.id}/cancel`, { reason: 'Mistake' });
  expect(await here(seven)).toBe(5);
  // Cancelling the note takes back out the pair it had brought in, 5 - 1 = 4. The pair came in at
  // the old location but leaves the new one, where the stock now lies.
  await cancelNote(returned.id);
  expect([await here(seven), await stockOf(shop, seven)]).toEqual([4, 4]);
});

test("pairs returned one by one give back the bill's money and GST to the paisa, whatever the rates are now", async () => {
  const { shop, seven, books } = await shoeShop();
  // Three pairs less the discount come to 2899.63, which does not split into three equal sums of
  // whole paise. The notes have to share out the remainder between them.
  const bill = await sell(shop, [{ ...seven, qty: 3, discount: 100_37 }]);
  const { invoice: printed } = await shop.get<InvoicePrintView>(`/sales/invoices/${bill.invoice.id}/print`);
  // From a threshold of one paisa, the high rate of 28% now applies to these shoes. A return
  // valued at the present rules and not at those of its bill would miss the printed GST.
  await shop.put('/shops/current/settings', {
    footwearGstRules: [{ from: '2020-01-01', thresholdPaise: 1, lowBp: 0, highBp: 2800 }],
  });
  const notes = [];
  // The pairs go back one after the other, since each note has to take into account what the
  // earlier ones gave.
  while (notes.length < 3) notes.push((await bookExchange(shop, returnOf(bill))).creditNote);

  // The sums must meet the bill field by field. A paisa too much in GST and one too little in the
  // taxable value would cancel out in the total alone.
  for (const field of ['total', 'taxable', 'cgst', 'sgst', 'roundOff'] as const)
    expect(
      sumOf(notes, (note) => note[field]),
      field,
    ).toBe(printed[field]);
  expect(books().cash).toBe(0);
});

test('a refused return books nothing', async () => {
  const { shop, seven, eight, books } = await shoeShop();
  // Three pairs are sold and one sale is cancelled, which leaves 5 - 3 + 1 = 3 in stock and 2000
  // in cash. The last line of the test expects exactly that after all the refusals.
  const [bill, other, cancelled] = [await sell(shop, [seven]), await sell(shop, [seven]), await sell(shop, [seven])];
  await shop.post(`/sales/invoices/${cancelled.invoice.id}/cancel`, { reason: 'Mistake' });
  // Two new pairs cost 2000 against a credit of 1000, so 1000 is left to pay. Without a payment in
  // the request this ends in PAYMENT_MISMATCH.
  const newLines = [{ variantId: eight.variantId, qty: 2 }];
  const { returns } = returnOf(bill);
  // Each request breaks one rule, and its code tells which check caught it. NOT_FOUND comes from
  // naming a line of one bill in a return on another, and PRICE_ABOVE_MRP from a single paisa over
  // the 1000 MRP.
  const cases: [string, CommitExchangeRequest][] = [
    ['RETURN_QTY_EXCEEDS', returnOf(bill, { qty: 2 })],
    ['RETURN_LINE_DUPLICATE', returnOf(bill, {}, { returns: [...returns, ...returns] })],
    ['NOT_FOUND', returnOf(other, {}, { returns })],
    ['INVOICE_CANCELLED', returnOf(cancelled)],
    ['PRICE_ABOVE_MRP', returnOf(null, { variantId: seven.variantId, unitPrice: 1000_01 })],
    ['CUSTOMER_REQUIRED', returnOf(bill, {}, { settle: 'CREDIT' })],
    ['REFUND_MISMATCH', returnOf(bill, {}, { refund: [{ mode: 'CASH', amount: 1100_00 }] })],
    ['PAYMENT_MISMATCH', returnOf(bill, {}, { newLines })],
    ['TOTAL_MISMATCH', returnOf(bill, {}, { newLines, expectTotal: 1 })],
  ];
  for (const [code, request] of cases)
    expect((await failureOf(shop.post('/aftersales/exchange', request))).code).toBe(code);
  // Refunds are switched off after the loop, as the cases in it are meant to run while refunds are
  // allowed.
  await shop.put('/shops/current/settings', { refundAllowed: false });
  expect((await failureOf(bookExchange(shop, returnOf(bill)))).code).toBe('REFUND_NOT_ALLOWED');
  expect([await stockOf(shop, seven), await stockOf(shop, eight), books().cash]).toEqual([3, 5, 2000_00]);
});

test('credit pays off the udhaar of its bill first, and cancelling the note restores every book', async () => {
  const loyalty = { ...defaultShopSettings().loyalty, enabled: true };
  const { shop, seven, customer, books, cancelNote } = await shoeShop({ settings: { loyalty } });
  const payments = [
    { mode: 'CASH', amount: 700_00 },
    { mode: 'UDHAAR', amount: 300_00 },
  ] as const;
  const bill = await sell(shop, [seven], { customerId: customer.id, payments: [...payments] });
  // Taken after the sale: 700 in cash, 300 of udhaar and the points it earned. Cancelling the note
  // must lead back to precisely this state.
  const before = books();
  const { creditNote } = await bookExchange(shop, returnOf(bill));

  // Of the 1000 credit, 300 clears what is owed on the bill and the other 700, which was paid in
  // cash, is handed back.
  expect(creditNote).toMatchObject({ udhaarAdjusted: 300_00, refundAmount: 700_00, loyaltyReversed: before.points });
  expect(books()).toMatchObject({ cash: 0, UDHAAR: 0, points: 0 });
  await cancelNote(creditNote.id);
  expect([books(), await stockOf(shop, seven)]).toEqual([before, 4]);
  expect((await failureOf(cancelNote(creditNote.id))).code).toBe('ALREADY_CANCELLED');
  // The pair counts as sold again, so the bill must offer it for return once more.
  expect(await shop.get(`/aftersales/bills/${bill.invoice.id}`)).toMatchObject({ returnablePairs: 1 });
});

test('a return takes back no points that lapsed, or were taken back, before it', async () => {
  const loyalty = { ...defaultShopSettings().loyalty, enabled: true, expiryDays: 30 };
  const { shop, seven, eight, customer, books } = await shoeShop({ settings: { loyalty } });
  const bill = await sell(shop, [{ ...seven, qty: 2 }], { customerId: customer.id });
  await bookExchange(shop, returnOf(bill));
  // Makes the points 40 days old by rewriting their entries, which is past the 30 days the shop
  // allows. The entry that took points back with the first return is aged along with them.
  server.inShop(shop, (context) => {
    for (const entry of loyaltyEntries.list(context))
      loyaltyEntries.put(context, { ...entry, date: addDays(context.today, -40) });
  });
  // This sale earns fresh points, which the next return could wrongly take in place of the lapsed
  // ones.
  await sell(shop, [eight], { customerId: customer.id });
  const { points } = books();
  expect((await bookExchange(shop, returnOf(bill))).creditNote.loyaltyReversed).toBe(0);
  // Checks that there were points at all, since comparing zero with zero would prove nothing.
  expect([points > 0, books().points]).toEqual([true, points]);
});

test('a pair paid for later is refunded, whatever else its buyer owes', async () => {
  const { shop, seven, eight, customer, books } = await shoeShop();
  const onUdhaar = { customerId: customer.id, payments: [{ mode: 'UDHAAR' as const, amount: 1000_00 }] };
  const bill = await sell(shop, [seven], onUdhaar);
  const payments = [{ mode: 'CASH', amount: 1000_00 }];
  // The receipt comes before the second sale on udhaar. At this moment one bill is owed, so there
  // is no doubt which pair the 1000 pays for.
  await shop.post('/customers/receipts', { id: 'r', customerId: customer.id, payments });
  await sell(shop, [eight], onUdhaar);
  expect((await bookExchange(shop, returnOf(bill))).creditNote).toMatchObject({ refundAmount: 1000_00 });
  // The 1000 received goes out again as the refund, and the 1000 still owed is that of the second
  // bill.
  expect(books()).toMatchObject({ cash: 0, UDHAAR: 1000_00 });
});

test('a pair bought on udhaar does not turn into cash by being exchanged first', async () => {
  const { shop, seven, eight, customer, books } = await shoeShop();
  // Splits the price of 1000 between udhaar and cash. A sale wholly on udhaar would leave a cash
  // payment of zero, which the filter drops.
  const onUdhaar = (amount: number) =>
    sell(shop, [seven], {
      customerId: customer.id,
      payments: [
        { mode: 'UDHAAR' as const, amount },
        { mode: 'CASH' as const, amount: 1000_00 - amount },
      ].filter((payment) => payment.amount > 0),
    });
  // After these two sales the customer owes 600 + 1000 = 1600, and 400 lies in the till.
  const [other, bill] = [await onUdhaar(600_00), await onUdhaar(1000_00)];
  const swap = returnOf(bill, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] });
  const { exchange } = await bookExchange(shop, swap);
  // The swapped pair was paid for with credit, but behind that credit stands the udhaar of the
  // first bill. Returning it clears that 1000 and pays out nothing, which leaves 600 owed.
  await bookExchange(shop, returnOf(exchange));
  // Nor does it pay another bill, whose pair would then come back for more than was paid.
  expect(books()).toMatchObject({ cash: 400_00, UDHAAR: 600_00 });
  // The last pair is worth 1000, of which 600 was owed and 400 paid. It brings both books to zero.
  await bookExchange(shop, returnOf(other));
  expect(books()).toMatchObject({ cash: 0, UDHAAR: 0 });

  // What is owed for a dearer pair alone is set off with that pair, and not left for when nothing else comes back.
  const dear = (await addArticle(shop, { mrp: 1200_00 })).pair();
  const owing = (amount: number) => [{ mode: 'UDHAAR' as const, amount }];
  const two = await sell(shop, [{ ...seven, qty: 2 }], {
    customerId: customer.id,
    payments: owing(2000_00),
    dueDate: addDays(todayIst(), 30),
  });
  const newLines = [{ variantId: dear.variantId, qty: 1 }];
  // The dearer pair adds 200 to the 2000 already owed. Its return then clears 1200, its full
  // price, and the return of the pair left on the first bill clears the last 1000.
  const { exchange: onTop } = await bookExchange(shop, returnOf(two, {}, { newLines, payments: owing(200_00) }));
  await bookExchange(shop, returnOf(onTop));
  await bookExchange(shop, returnOf(two));
  expect(books()).toMatchObject({ cash: 0, UDHAAR: 0 });
});

// The three rows follow the ways giveCreditBack can go: to the account of a named customer, to
// `unsettled` when there is no account, and against udhaar when the returned pair had not been
// paid for.
test.for([
  { named: true, mode: 'CASH', freed: { balanceAmount: 1000_00, unsettled: 0 } },
  { named: false, mode: 'CASH', freed: { balanceAmount: 0, unsettled: 1000_00 } },
  // The pair is back in the shop, so nobody owes for it.
  { named: true, mode: 'UDHAAR', freed: { balanceAmount: 0, udhaarAdjusted: 1000_00 } },
] as const)("cancelling an exchange's bill gives the credit back to its note: $mode, named $named", async (terms) => {
  const { named, mode, freed } = terms;
  const { shop, seven, eight, customer, books, cancelNote } = await shoeShop();
  const payments = [{ mode, amount: 1000_00 }];
  const bill = await sell(shop, [seven], { customerId: named ? customer.id : null, payments });
  const before = books();
  // Two new pairs cost 2000, so the whole credit of 1000 is used on the exchange and nothing of it
  // remains on the note before the bill is cancelled.
  const { creditNote, exchange } = await bookExchange(
    shop,
    returnOf(bill, {}, { newLines: [{ variantId: eight.variantId, qty: 2 }] }),
  );
  // While the new bill stands, it spends the note's credit, so the note cannot go first. The
  // refusal names that bill, which is what has to be cancelled before it.
  expect((await failureOf(cancelNote(creditNote.id))).details).toMatchObject({ invoiceNo: exchange?.invoice.number });

  await shop.post(`/sales/invoices/${exchange?.invoice.id}/cancel`, { reason: 'Mistake' });
  const view = await shop.get<CreditNoteView>(`/aftersales/credit-notes/${creditNote.id}`);
  // A bill without a customer shows a customer balance of 0 even though its note holds 1000, as
  // the freed credit has no account to go to.
  expect(view).toMatchObject({ creditNote: { usedOnExchange: 0, ...freed }, customerBalance: freed.balanceAmount });
  await cancelNote(creditNote.id);
  expect([await stockOf(shop, seven), await stockOf(shop, eight)]).toEqual([4, 5]);
  // With the bill and then the note cancelled, what is left is the first sale alone: one pair of
  // size 7 out and the books as they were after it.
  expect(books()).toEqual(before);
});

test('a note whose balance was spent cannot be cancelled', async () => {
  const { shop, seven, customer, cancelNote } = await shoeShop();
  const line = { variantId: seven.variantId, unitPrice: 600_00, condition: 'DAMAGED' } as const;
  const { creditNote } = await bookExchange(shop, returnOf(null, line, { settle: 'CREDIT', customerId: customer.id }));
  // A damaged pair is credited but does not join the good stock. The count stays at 5 and not 6.
  expect(await stockOf(shop, seven)).toBe(5);
  await sell(shop, [seven], {
    customerId: customer.id,
    payments: [
      { mode: 'CREDIT_NOTE', amount: 500_00 },
      { mode: 'CASH', amount: 500_00 },
    ],
  });
  // The note gave 600 and the bill spent 500 of it, so the account holds 100. Taking back the full
  // 600 would drive the account below zero.
  expect(await failureOf(cancelNote(creditNote.id))).toMatchObject({
    code: 'CREDIT_NOTE_USED',
    details: { available: 100_00, needed: 600_00 },
  });
});

test("a cashier's late refund waits for one approval, and shows in the reports", async () => {
  // With zero days for exchanges, even a bill of the same day is late. That makes the refund need
  // approval on two counts, for the window and for the return itself.
  const { shop, seven } = await shoeShop({ settings: { exchangeDays: 0 } });
  const cashier = await shop.addStaff('CASHIER');
  const request = returnOf(await sell(shop, [{ ...seven, qty: 4, salesmanId: cashier.staff.id }]), {
    reason: 'DEFECT',
  });
  expect(await cashier.post('/aftersales/preview', request)).toMatchObject({
    approvals: [{ kind: 'EXCHANGE_WINDOW' }, { kind: 'RETURN' }],
  });
  // Both kinds are covered by one approval, after which the cashier's own request is booked.
  await shop.approved(cashier, (api) => bookExchange(api, request));

  // The span begins yesterday, so a run that passes midnight still finds its sale and its note.
  const report = (name: string, filter = {}) =>
    cashier.get(`/aftersales/reports/${name}`, { from: addDays(todayIst(), -1), to: todayIst(), ...filter });
  // One pair of four came back, which is 2500 basis points or 25%.
  expect(await report('articles')).toMatchObject({
    articles: [{ pairs: 1, soldPairs: 4, returnRateBp: 2500, reasons: { DEFECT: 1 } }],
  });
  expect(await report('settlement')).toMatchObject({ notes: 1, late: 1, refundByMode: { CASH: 1000_00 } });
  // A refund without a new pair is not of the kind EXCHANGE, so this filter has to leave the
  // register empty.
  expect(await report('register', { kind: 'EXCHANGE' })).toMatchObject({ rows: [] });
  const salesmen = await report('salesmen');
  expect(salesmen).toMatchObject({ rows: [{ salesmanId: cashier.staff.id, netPairs: 3 }] });
  // Searches the whole answer as text, so a money field with Value in its name is noticed at
  // whatever depth it sits. The cashier may see pairs but not these sums.
  expect(JSON.stringify(salesmen)).not.toContain('Value');
});

test('a bill is found by its pair, its number or its mobile', async () => {
  const { shop, seven, eight, customer } = await shoeShop();
  const { invoice } = await sell(shop, [seven, eight], { customerId: customer.id });
  // A second bill with size 7 alone gives the searches below something to leave out.
  await sell(shop, [seven]);
  // The bill keeps what its customer was promised.
  await shop.put('/shops/current/settings', { exchangeDays: 3 });
  const find = async (query: Record<string, string | undefined>) =>
    (await shop.get<FoundBills>('/aftersales/find', query)).bills;

  // The bill with size 8 is the one found, and its second line is marked as the pair that was
  // scanned.
  expect(await find({ code: eight.barcode })).toMatchObject([{ lines: [{ matched: false }, { matched: true }] }]);
  // The number is typed in small letters and the mobile is cut to its last five digits. Both must
  // still lead to the same bill, with 7 days left and not the 3 of the changed setting.
  for (const query of [{ number: invoice.number.toLowerCase() }, { mobile: customer.phone?.slice(-5) }])
    expect(await find(query)).toMatchObject([
      { invoice: { id: invoice.id }, window: { status: 'WITHIN', daysLeft: 7 } },
    ]);
  await sell(shop, [eight]);
  // The other bills also have a 1 in their numbers, as part of C1. The one whose number ends in 1
  // must come first nevertheless.
  expect((await find({ number: '1' }))[0]).toMatchObject({ invoice: { id: invoice.id } });
});

test('a bill spends the oldest credit first, and the list says what is left of each note', async () => {
  const { shop, customer, seven, eight } = await shoeShop();
  const customerId = customer.id;
  const bill = await sell(shop, [{ ...seven, qty: 3 }], { customerId });
  // Three notes of 1000 each go to the account, in a known order from oldest to newest.
  for (let pair = 0; pair < 3; pair++) await bookExchange(shop, returnOf(bill, {}, { settle: 'CREDIT' }));
  await sell(shop, [{ ...eight, qty: 2 }], {
    customerId,
    payments: [
      { mode: 'CREDIT_NOTE', amount: 1400_00 },
      { mode: 'CASH', amount: 600_00 },
    ],
  });
  const { rows } = await shop.get<CreditNoteList>('/aftersales/credit-notes');
  // The account holds 3000 - 1400 = 1600, and the newest note is listed first. It keeps its 1000,
  // the middle one gets 1600 - 1000 = 600, and for the oldest 1600 - 2000 falls below zero and
  // counts as 0.
  expect(rows.map((note) => note.balanceLeft)).toEqual([1000_00, 600_00, 0]);
  // The sums over the whole shop are kept from a cashier, who does get the list.
  expect(await (await shop.addStaff('CASHIER')).get('/aftersales/credit-notes')).not.toHaveProperty('sums');
});

test('a pair taken for one of its article costs what that one did, whatever is asked for it today', async () => {
  for (const retailPriceInclusive of [true, false]) {
    // Rounding is off, so that differences of a few paise between the old and the new pair would
    // show up.
    const { shop, seven, eight } = await shoeShop({ settings: { retailPriceInclusive, roundingStepRupees: 0 } });
    const dear = await addArticle(shop, { sizeMrp: { 8: 1200_00 } });
    const [small, large] = [dear.pair('7'), dear.pair('8')];
    const discounted = await sell(shop, [{ ...seven, qty: 3, discount: 100_37 }]);
    const plain = await sell(shop, [small]);
    await addOffer(shop);
    // The price of the first article rises to 1500 and an offer starts after the sales. Neither
    // may reach a pair taken in exchange for one of its own article.
    await shop.post(`/articles/${seven.articleId}/mrp`, { mrp: 1500_00, keepOldSticker: true });

    const swap = (bill: InvoiceView, variantId: string, qty = 1) =>
      shop.post<ExchangePreview>('/aftersales/preview', returnOf(bill, {}, { newLines: [{ variantId, qty }] }));
    // The discount of 100.37 does not divide evenly by three, so the pairs differ by a paisa. Each
    // swap is previewed and then booked, and must come out even for the first, second and third
    // pair alike.
    for (let pair = 0; pair < 3; pair++) {
      expect((await swap(discounted, eight.variantId)).settlement).toMatchObject({ toPay: 0, refund: 0, balance: 0 });
      await bookExchange(shop, returnOf(discounted, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] }));
    }
    const tax = retailPriceInclusive ? 1 : 1.05;
    // The sizes differ by 1200 - 1000 = 200 in price, and that alone is to be paid. Where prices
    // exclude GST, 5% comes on top.
    expect((await swap(plain, large.variantId)).settlement.toPay).toBe(200_00 * tax);
    // A second pair is a new sale, at today's price and offers.
    const two = await swap(plain, small.variantId, 2);
    // The first pair costs 1000 as the old one did, and the second 900 after today's 10% off.
    // Together that is 1900, less the credit of 1000.
    expect([two.settlement.toPay, two.exchange?.lines]).toEqual([900_00 * tax, [{ total: 1900_00 * tax }]]);
    // All pairs of this one still bear the old sticker.
    expect((await swap(plain, eight.variantId)).exchange?.lines).toEqual([{ total: 900_00 * tax }]);
    // Nor is any pair sold above its MRP.
    await shop.post(`/articles/${dear.id}/mrp`, { mrp: 800_00, sizeMrp: {}, keepOldSticker: false });
    // The larger size would cost 1200 by the old prices but is held at the new MRP of 800. The
    // customer gets 1000 - 800 = 200 back, with tax where it applies.
    expect((await swap(plain, large.variantId)).settlement).toMatchObject({
      newTotal: 800_00 * tax,
      refund: 200_00 * tax,
    });
  }
});

// The sizes cost 1000 and 1200. Half off makes that 500 and 600, a gap of 100. With 300 off it is
// 700 and 900, a gap of 200, and at a fixed price there is no gap.
test.for([
  { offer: { kind: 'PERCENT_OFF', valueBp: 5000 }, dearer: 100_00 },
  { offer: { kind: 'AMOUNT_OFF', amount: 300_00 }, dearer: 200_00 },
  { offer: { kind: 'FIXED_PRICE', amount: 700_00 }, dearer: 0 },
] as const)('in a sale, another size costs what the shelf says: $offer.kind', async ({ offer, dearer }) => {
  const { shop } = await shoeShop();
  const shoe = await addArticle(shop, { sizeMrp: { 8: 1200_00 } });
  const sale = await addOffer(shop, offer);
  const [small, large] = [await sell(shop, [shoe.pair('7')]), await sell(shop, [shoe.pair('8')])];
  // The offer is switched off after the sales, so the price of the other size has to follow from
  // the terms of the bill and not from the offers of the moment.
  await shop.put(`/offers/${sale.id}`, { ...sale, active: false });
  const swap = async (bill: InvoiceView, size: string) => {
    const newLines = [{ variantId: shoe.pair(size).variantId, qty: 1 }];
    return (await shop.post<ExchangePreview>('/aftersales/preview', returnOf(bill, {}, { newLines }))).settlement;
  };
  expect(await swap(small, '8')).toMatchObject({ toPay: dearer, refund: 0 });
  expect(await swap(large, '7')).toMatchObject({ toPay: 0, refund: dearer });
  const newLines = [{ variantId: shoe.pair('8').variantId, qty: 1 }];
  const { exchange } = await bookExchange(shop, returnOf(small, {}, { newLines }));
  // The exchange's own bill has to carry the sale's terms further, or going back to the smaller
  // size would return a different sum than was paid.
  expect(exchange && (await swap(exchange, '7'))).toMatchObject({ toPay: 0, refund: dearer });
});

test('a swapped pair costs no more than its sticker, which its paper then names', async () => {
  const { shop, seven, eight } = await shoeShop();
  const before = await sell(shop, [seven]);
  await shop.post(`/articles/${seven.articleId}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  const after = await sell(shop, [seven]);
  // The 600 off is half of the new MRP of 1200. On a pair whose sticker says 1000, the same half
  // leaves 500, which is the total expected below.
  const inSale = await sell(shop, [{ ...seven, discount: 600_00 }]);
  const newLines = [{ variantId: eight.variantId, qty: 1 }];
  for (const [bill, total] of [
    [before, 1000_00],
    [after, 1000_00],
    [inSale, 500_00],
  ] as const) {
    const { exchange } = await bookExchange(shop, returnOf(bill, {}, { newLines }));
    const { lines } = await shop.get<InvoicePrintView>(`/sales/invoices/${exchange?.invoice.id}/print`);
    // The paper names the 1000 of the sticker as the unit price, also for the discounted pair, and
    // marks it as an old MRP since the article now stands at 1200.
    expect([exchange?.invoice.total, lines]).toMatchObject([total, [{ unitPrice: 1000_00, oldMrp: true }]]);
    // Swapped once more, it still costs the same.
    const back = returnOf(exchange, {}, { newLines: [{ variantId: seven.variantId, qty: 1 }] });
    expect(await shop.post('/aftersales/preview', back)).toMatchObject({ settlement: { newTotal: total } });
  }
});

test('the rounding of a bill does not lift a swapped pair to a higher rate of GST', async () => {
  const { shop } = await shoeShop({ settings: { roundingStepRupees: 10 } });
  // At 5% GST, 2625.00 contains a taxable value of exactly 2500.00. The bill is rounded to
  // 2630.00, and if that sum were taken as the price, the value would be 2504.76.
  const boot = await addArticle(shop, { mrp: 2625_00 });
  const bill = await sell(shop, [boot.pair('7')]);
  const newLines = [{ variantId: boot.pair('8').variantId, qty: 1 }];
  const { exchange } = await bookExchange(shop, returnOf(bill, {}, { newLines }));
  // The 5 rupees stay outside the price as round-off, so the swap has the same taxable value as
  // the first bill.
  expect(exchange?.invoice).toMatchObject({ total: 2630_00, taxable: bill.invoice.taxable, roundOff: 5_00 });
});

test('another pair is for whoever wore the old one, and its salesman keeps the sale', async () => {
  const { shop, customer } = await shoeShop();
  const customerId = customer.id;
  const [school, socks, sandal, heels] = [
    await addArticle(shop, { name: 'School', gender: 'KIDS', colours: [{ name: 'Black' }, { name: 'Tan' }] }),
    await addArticle(shop, { name: 'Socks', kind: 'ACCESSORY', gender: 'KIDS' }),
    await addArticle(shop, { name: 'Sandal', gender: 'GIRLS' }),
    await addArticle(shop, { name: 'Heels', gender: 'WOMEN' }),
  ];
  const lines = [];
  for (const [size, name] of [
    ['7', 'Asha'],
    ['8', 'Binu'],
  ] as const) {
    // Both children get a salesman of the same name. The salesman on a new line thus tells for
    // whom the program took the pair to be.
    const { id: familyMemberId } = await shop.post<FamilyMember>('/crm/family', { customerId, name, isChild: true });
    const salesmanId = (await shop.addStaff('SALESMAN', { name })).staff.id;
    lines.push({ ...school.pair(size), familyMemberId, salesmanId });
  }
  // Returns every line of a bill at once for the given new pairs, then reports the salesman of
  // each new line and the size now on record for each child. The new bill is handed back so that
  // it can be exchanged in turn.
  const exchanged = async (bill: InvoiceView | null, pairs: { variantId: string }[]) => {
    const returns = bill?.lines.flatMap(({ id }) => returnOf(bill, { invoiceLineId: id }).returns);
    const newLines = pairs.map(({ variantId }) => ({ variantId, qty: 1 }));
    const { exchange } = await bookExchange(shop, returnOf(bill, {}, { returns, newLines }));
    const family = await shop.get<FamilyMember[]>('/crm/family', { customerId });
    return {
      exchange,
      told: [exchange?.lines.map((line) => line.salesmanName), family.map((member) => member.sizeUk ?? null)],
    };
  };
  const bill = await sell(shop, lines, { customerId });
  // One size up for each, whichever is picked first.
  const larger = await exchanged(bill, [school.pair('9'), school.pair('8')]);
  // Size 9 was picked first but goes to Binu, who had 8, and size 8 goes to Asha, who had 7.
  // Matching by position would have swapped the two.
  expect(larger.told).toEqual([
    ['Binu', 'Asha'],
    ['8', '9'],
  ]);
  // None of these articles was on the bill, so here size and kind of article have to decide. This
  // bill lists Binu's pair first, which again rules out matching by position.
  const others = await exchanged(larger.exchange, [socks.pair('7'), sandal.pair('7'), heels.pair('8')]);
  expect(others.told).toEqual([
    ['Asha', 'Asha', 'Binu'],
    ['7', null],
  ]);
  // For that of its size if neither was tan, else for the tan one.
  for (const [asha, binu] of [
    [school.pair('7'), school.pair('8')],
    [school.pair('8'), school.pair('9', 'Tan')],
  ]) {
    // The last spread replaces the pair and keeps the child and the salesman of the line.
    const pairs = lines.map((line, index) => ({ ...line, ...(index === 0 ? asha : binu) }));
    // In the first case both old pairs are black and size 8 points to Binu. In the second Asha has
    // size 8 in black, but Binu's is the tan one, and colour outweighs size.
    const inTan = await exchanged(await sell(shop, pairs, { customerId }), [school.pair('8', 'Tan')]);
    expect(inTan.told[0]).toEqual(['Binu']);
  }
});

test('the discount of a swapped pair is counted once', async () => {
  const { shop, seven, eight } = await shoeShop();
  const bill = await sell(shop, [{ ...seven, discount: 100_00 }]);
  // The new pair takes over the price after discount, so the 100 stands behind two bills of the
  // same day. The reports below must still show 100 and one bill, not 200 and two.
  await bookExchange(shop, returnOf(bill, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] }));
  const day = bill.invoice.date;
  expect(await shop.get('/day-close/preview', { date: day })).toMatchObject({
    discounts: { amount: 100_00, bills: 1, byHand: 100_00 },
  });
  expect(await shop.get('/reports/discount-register', { from: day, to: day })).toMatchObject({
    totals: { manualDiscount: 100_00, discount: 100_00 },
  });
});

test('a pair sold as seconds is exchanged for a good one at its price', async () => {
  const { shop, seven, eight } = await shoeShop({ settings: { secondsDiscountBp: 3000 } });
  await markSeconds(shop, seven.variantId);
  const bill = await sell(shop, [{ ...seven, bucket: 'SECONDS' }]);
  const request = returnOf(bill, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] });
  // The pair was sold at 1000 less 30%, so 700. A good one costs 1000, and the difference of 300
  // is to be paid.
  expect(await shop.post('/aftersales/preview', request)).toMatchObject({ settlement: { toPay: 300_00 } });
});

test('a pair that was free, or paid for another, is worth its share of what both cost', async () => {
  const { shop, seven, eight, books } = await shoeShop();
  const boot = (await addArticle(shop, { mrp: 3000_00, hsn: '6402' })).pair();
  await addOffer(shop, { kind: 'BUY_X_GET_Y', buyQty: 1, getQty: 1 });
  // Asking for the worth books a real return, so a line with one pair can be asked about once.
  const worth = async (bill: InvoiceView, line: number) =>
    (await bookExchange(shop, returnOf(bill, { invoiceLineId: bill.lines[line]?.id }))).creditNote;

  const bill = await sell(shop, [seven, eight]);
  expect(await shop.get(`/aftersales/bills/${bill.invoice.id}`)).toMatchObject({
    lines: [{ paidPerPair: 500_00 }, { paidPerPair: 500_00 }],
  });
  // One pair was paid and one was free, 1000 for both. Each returns 500, so handing back the free
  // one alone gains nothing.
  expect([await worth(bill, 0), await worth(bill, 1)]).toMatchObject([{ total: 500_00 }, { total: 500_00 }]);

  // The free pair by itself would bear the low rate of GST, but the money was taxed at the high one.
  const withBoot = await sell(shop, [boot, seven]);
  const free = await worth(withBoot, 1);
  // The two cost 3000 together at a list price of 4000. The shoe's share is 3000 × 1000 / 4000 =
  // 750, and the boot's the remaining 2250.
  expect([free.total, (await worth(withBoot, 0)).total]).toEqual([750_00, 2250_00]);
  expect(await shop.get(`/aftersales/credit-notes/${free.id}`)).toMatchObject({ lines: [{ gstRateBp: 1800 }] });

  // This offer comes before the earlier one: the boot is paid in full and the shoe at half, 3000 +
  // 500 = 3500. Now both pairs were paid for, so the returned money may bear two rates.
  await addOffer(shop, { kind: 'SECOND_PAIR_PERCENT', valueBp: 5000, priority: 1 });
  const mixed = await sell(shop, [boot, seven]);
  const notes = [await worth(mixed, 1), await worth(mixed, 0)];
  for (const field of ['total', 'taxable'] as const)
    expect(
      sumOf(notes, (note) => note[field]),
      field,
    ).toBe(mixed.invoice[field]);
  // The money of one pair may be spread over several lines, yet each note must count a single
  // pair. With everything returned, the till is empty.
  expect([notes.map((note) => note.pairs), books().cash]).toEqual([[1, 1], 0]);
  const period = { from: todayIst(), to: todayIst() };
  const nothing = { qty: 0, txval: 0, camt: 0 };
  // Each pair sold in this test has come back, so sales less returns leave zero in quantity, value
  // and tax in both rows.
  expect(await shop.get('/gst/gstr1/json', period)).toMatchObject({ hsn: { hsn_b2c: [nothing, nothing] } });
});

test('what points, a free voucher or credit paid for never comes back as money', async () => {
  const loyalty = { ...defaultShopSettings().loyalty, enabled: true, minRedeemPoints: 0 };
  const { shop, seven, eight, customer, books } = await shoeShop({ settings: { loyalty } });
  const customerId = customer.id;
  await shop.post(`/loyalty/${customerId}/adjust`, { points: 400, note: 'Regular' });
  // Each of these bills has 400 paid by the given means and 600 in cash, so 600 is the most that
  // may come back as money unless the 400 was itself bought.
  const paidWith = (mode: 'LOYALTY' | 'VOUCHER' | 'CREDIT_NOTE', code?: string) => ({
    customerId,
    payments: [
      { mode, amount: 400_00, code },
      { mode: 'CASH' as const, amount: 600_00 },
    ],
  });
  // One voucher is a gift and the other was bought for 500 in cash. That payment puts 500 into the
  // till, which counts in the sums at the end.
  const free = await addVoucher(shop);
  const bought = await addVoucher(shop, { payments: [{ mode: 'CASH', amount: 500_00 }] });

  // Not even by way of another pair, which earns no more points either.
  const first = await sell(shop, [seven], paidWith('LOYALTY'));
  const { points } = books();
  const swap = returnOf(first, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] });
  const { exchange } = await bookExchange(shop, swap);
  // The 600 paid in cash earned 6 points. The swap takes those back and earns them again at most,
  // so the customer still has 6.
  expect([points, books().points]).toEqual([6, 6]);
  expect((await bookExchange(shop, returnOf(exchange))).creditNote).toMatchObject({
    refundAmount: 600_00,
    balanceAmount: 400_00,
  });
  // The order matters: the first bill spends the 400 of credit that the return above has just left
  // on the account. The bought voucher counts as money, so its bill refunds the full 1000.
  for (const [payment, refundAmount] of [
    [paidWith('CREDIT_NOTE'), 600_00],
    [paidWith('VOUCHER', free.code), 600_00],
    [paidWith('VOUCHER', bought.code), 1000_00],
  ] as const) {
    const bill = await sell(shop, [seven], payment);
    expect((await bookExchange(shop, returnOf(bill))).creditNote).toMatchObject({ refundAmount });
  }
  // The till holds 500 from the voucher, and the last bill took in 600 and gave back 1000, which
  // leaves 100. The credit is 400 for the points and 400 for the free voucher.
  expect(books()).toMatchObject({ cash: 100_00, CREDIT_NOTE: 800_00 });

  const claimed = await addClaim(shop, await sell(shop, [seven], paidWith('CREDIT_NOTE')));
  const settled = (amount: number) =>
    shop.post(`/claims/${claimed.id}/resolve`, { resolution: 'REFUND', refund: [{ mode: 'CASH', amount }] });
  // A claim follows the same limit as the exchange desk. The pair is worth 1000 but 600 was paid
  // in money, so that is the most the refusal offers.
  expect(await failureOf(settled(1000_00))).toMatchObject({ code: 'REFUND_MISMATCH', details: { refund: 600_00 } });
  await settled(600_00);
  // The 600 refund takes the till back to 100, and the 400 that credit had paid returns to the
  // account, 400 + 400 = 800.
  expect(books()).toMatchObject({ cash: 100_00, CREDIT_NOTE: 800_00 });
});

test('whoever owes on another bill may still have the money back for a pair that was paid', async () => {
  const { shop, seven, eight, customer } = await shoeShop();
  await sell(shop, [eight], { customerId: customer.id, payments: [{ mode: 'UDHAAR', amount: 1000_00 }] });
  const paid = await sell(shop, [seven], { customerId: customer.id });
  // Previews book nothing, so both choices are tried on the same state.
  const settled = async (settle: 'CREDIT' | 'REFUND') =>
    (await shop.post<ExchangePreview>('/aftersales/preview', returnOf(paid, {}, { settle }))).settlement;
  // As credit, the 1000 pays off the other bill and nothing is left to keep, but `refundable`
  // still says that the money could be had instead.
  expect(await settled('CREDIT')).toMatchObject({
    udhaarAdjusted: 1000_00,
    refund: 0,
    refundable: 1000_00,
    keepable: 0,
  });
  expect(await settled('REFUND')).toMatchObject({ udhaarAdjusted: 0, refund: 1000_00 });
});

test('credit for points pays no other udhaar, or the pair bought on it would come back as money', async () => {
  const loyalty = { ...defaultShopSettings().loyalty, enabled: true, minRedeemPoints: 0 };
  const { shop, seven, eight, customer, books } = await shoeShop({ settings: { loyalty } });
  await shop.post(`/loyalty/${customer.id}/adjust`, { points: 1000, note: 'Regular' });
  const paidWith = (mode: 'LOYALTY' | 'UDHAAR') => ({
    customerId: customer.id,
    payments: [{ mode, amount: 1000_00 }],
  });
  const onUdhaar = await sell(shop, [eight], paidWith('UDHAAR'));
  await bookExchange(shop, returnOf(await sell(shop, [seven], paidWith('LOYALTY'))));
  // The credit for points stays on the account beside the udhaar of 1000. Had it cleared that, the
  // other pair would count as paid and its return would give money.
  expect(books()).toMatchObject({ UDHAAR: 1000_00, CREDIT_NOTE: 1000_00 });
  await bookExchange(shop, returnOf(onUdhaar));
  expect(books()).toMatchObject({ cash: 0, UDHAAR: 0, CREDIT_NOTE: 1000_00 });
});

test('points that paid for a pair on udhaar do not become money by a swap', async () => {
  const loyalty = { ...defaultShopSettings().loyalty, enabled: true, minRedeemPoints: 0 };
  const { shop, seven, eight, customer, books } = await shoeShop({ settings: { loyalty } });
  await shop.post(`/loyalty/${customer.id}/adjust`, { points: 300, note: 'Regular' });
  const payments = [
    { mode: 'LOYALTY', amount: 300_00 },
    { mode: 'UDHAAR', amount: 1700_00 },
  ] as const;
  const bill = await sell(shop, [{ ...seven, qty: 2 }], { customerId: customer.id, payments: [...payments] });
  // The bill of 2000 was met by 300 in points and 1700 on udhaar. The pairs now come back in two
  // steps, one of them by way of another bill, so the points could end up counted as money on
  // either.
  const swap = returnOf(bill, {}, { newLines: [{ variantId: eight.variantId, qty: 1 }] });
  const { exchange } = await bookExchange(shop, swap);
  await bookExchange(shop, returnOf(bill));
  await bookExchange(shop, returnOf(exchange));
  // Of the 2000 returned, 1700 clears the udhaar and the 300 that points paid remains as credit.
  expect(books()).toMatchObject({ cash: 0, UDHAAR: 0, CREDIT_NOTE: 300_00 });
});

test('without its bill a pair is worth what a customer pays for it today, with the GST', async () => {
  const { shop } = await shoeShop({ settings: { retailPriceInclusive: false } });
  const shoe = await addArticle(shop, { mrp: 999_00 });
  const [seven, eight] = [shoe.pair('7'), shoe.pair('8')];
  // GST comes on top of the price here: 999 × 1.05 = 1048.95, which the bill rounds to 1049.00.
  // The return is compared with this total and not with the bare MRP.
  const { total } = (await sell(shop, [seven])).invoice;
  const swap = (unitPrice: number) =>
    shop.post<ExchangePreview>(
      '/aftersales/preview',
      returnOf(
        null,
        { variantId: seven.variantId, invoiceLineId: undefined, unitPrice },
        { newLines: [{ variantId: eight.variantId, qty: 1 }] },
      ),
    );
  expect((await swap(total)).settlement).toMatchObject({ credit: 1049_00, toPay: 0, refund: 0 });
  // One paisa above what a customer would pay today is already refused, so the limit includes the
  // tax and the rounding but nothing beyond.
  expect((await failureOf(swap(total + 1))).code).toBe('PRICE_ABOVE_MRP');
});
