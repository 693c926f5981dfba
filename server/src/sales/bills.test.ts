/*
 * Books, refuses, lists, prints and cancels bills on a test server, and checks what each step
 * leaves in stock, money and customer balances. Each test opens a shop of its own, so bill numbers
 * and stock start afresh. Requests go through the API of the owner or of a staff member, while
 * server.inShop works on the books directly for states that are set up without a request. Amounts
 * are in paise, so 1700_00 is 1,700 rupees. Unless a test says otherwise, an article sells at
 * 1,000 and has five pairs of a size.
 */
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { CustomerView } from '@mirvo/domain/api/customers.ts';
import type {
  InvoiceCancellation,
  InvoiceList,
  InvoicePrintView,
  InvoiceView,
  SavedInvoice,
} from '@mirvo/domain/api/invoices.ts';
import type { Location } from '@mirvo/domain/api/masters.ts';
import type { Coupon, GiftVoucherView, LoyaltyAccount } from '@mirvo/domain/api/offers.ts';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import { saveInvoiceRequest, type SalePreview } from '@mirvo/domain/api/sales.ts';
import type { CustomerAccount } from '@mirvo/domain/journals.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import { moveStock } from '#core/stockJournal.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { failureOf } from '#testing/apiClient.ts';
import {
  addArticle,
  addCoupon,
  addCustomer,
  addOffer,
  addVoucher,
  offlineSaleOf,
  saleOf,
  sell,
  stockOf,
} from '#testing/arrange.ts';
import { addParty, billParty } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';
import type { TestShop } from '#testing/testShop.ts';
import { postSale } from './postSale.ts';

const server = testServer();
const loyalty = { ...defaultShopSettings().loyalty, enabled: true, minRedeemPoints: 10 };

/**
 * Posts to the ledger without a bill, so that a customer can start with a balance. A positive
 * amount raises the account and a negative one lowers it, as when udhaar is paid off.
 */
function postToLedger(shop: TestShop, partyId: string, account: CustomerAccount, amount: number) {
  server.inShop(shop, (books) =>
    customerLedger.post(books, { refType: 'test', refId: 'test' }, { partyId, account, type: 'OPENING', amount }),
  );
}

test('a bill paid every way moves stock, money and balances, and its cancellation puts them all back', async () => {
  const shop = await server.openShop({ settings: { loyalty } });
  const pair = (await addArticle(shop)).pair();
  const customer = await addCustomer(shop);
  const voucher = await addVoucher(shop, { code: 'GIFT-1' });
  await addOffer(shop);
  await addCoupon(shop, { code: 'EXTRA', amount: 100_00, stackable: true });
  await shop.post(`/loyalty/${customer.id}/adjust`, { points: 150, note: 'Old card' });
  postToLedger(shop, customer.id, 'ADVANCE', 300_00);
  postToLedger(shop, customer.id, 'CREDIT_NOTE', 100_00);
  // One snapshot of everything that the bill touches. It is taken before, between and after, so a
  // booking that the cancellation forgets shows up as a difference.
  const books = async () => ({
    stock: await stockOf(shop, pair),
    money: server.inShop(shop, moneyBalances),
    balances: (await shop.get<CustomerView>(`/customers/${customer.id}`)).balances,
    points: (await shop.get<LoyaltyAccount>(`/loyalty/${customer.id}`)).balance,
    voucher: (await shop.get<GiftVoucherView>(`/vouchers/${voucher.id}`)).voucher.balance,
    couponUses: (await shop.get<Coupon[]>('/coupons'))[0]?.usedCount,
  });
  const before = await books();

  // The tenders add up to 1,870 against a bill of 1,700. The 170 too much can be given back
  // because the cash of 500 covers it.
  const payments: Tender[] = [
    { mode: 'CASH', amount: 500_00 },
    { mode: 'UPI', amount: 400_00, txnRef: 'U1' },
    { mode: 'UDHAAR', amount: 300_00 },
    { mode: 'ADVANCE', amount: 250_00 },
    { mode: 'CREDIT_NOTE', amount: 100_00 },
    { mode: 'LOYALTY', amount: 120_00 },
    { mode: 'VOUCHER', amount: 200_00, code: 'gift-1' },
  ];
  // Two pairs make 2,000. The coupon takes 100 and the offer the other 200, which works only
  // because the coupon is stackable. Coupon and voucher are typed in small letters here, though
  // they were created in capitals.
  const { invoice } = await sell(shop, [{ ...pair, qty: 2 }], {
    customerId: customer.id,
    couponCode: 'extra',
    payments,
    expectTotal: 1700_00,
  });

  expect(invoice).toMatchObject({
    total: 1700_00,
    changeReturned: 170_00,
    udhaarAmount: 300_00,
    loyaltyEarned: 15,
    cost: 1000_00,
  });
  // Cash is 500 less 170 change, so 330. Points are 150 less 120 spent plus 15 earned, so 45. The
  // advance is 300 less 250, and the voucher goes from 500 to 300.
  expect(await books()).toEqual({
    stock: 3,
    money: { ...before.money, CASH: 330_00, UPI: 400_00 },
    balances: { UDHAAR: 300_00, ADVANCE: 50_00, CREDIT_NOTE: 0 },
    points: 45,
    voucher: 300_00,
    couponUses: 1,
  });

  const cancel = () => shop.post<InvoiceCancellation>(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Wrong size' });
  // The figure is the rise of the ADVANCE balance over the cancellation, from 50 back to 300. Here
  // it is the customer's own advance coming back and not new money.
  expect(await cancel()).toEqual({ excessToAdvance: 250_00 });
  expect(await shop.get(`/sales/invoices/${invoice.id}`)).toMatchObject({
    invoice: { status: 'CANCELLED', cancelReason: 'Wrong size' },
  });
  expect((await failureOf(cancel())).code).toBe('ALREADY_CANCELLED');
  // Compared after the second attempt, so this also shows that the refused cancellation did not
  // reverse anything twice.
  expect(await books()).toEqual(before);
});

test('udhaar collected before a cancellation becomes an advance', async () => {
  const shop = await server.openShop();
  const { invoice } = await sell(shop, [(await addArticle(shop)).pair()], {
    customer: { name: 'Ravi', phone: '9000000001' },
    payments: [{ mode: 'UDHAAR', amount: 1000_00 }],
  });
  // Of the 1,000 owed, 400 is now paid. Reversing the bill's full 1,000 would leave udhaar at
  // minus 400, and that 400 has to appear as an advance instead.
  postToLedger(shop, invoice.customerId ?? '', 'UDHAAR', -400_00);
  expect(await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Returned' })).toMatchObject({
    excessToAdvance: 400_00,
  });
  expect(await shop.get(`/customers/${invoice.customerId}`)).toMatchObject({
    balances: { UDHAAR: 0, ADVANCE: 400_00 },
  });
});

test('a refused bill leaves no trace and uses no number', async () => {
  const shop = await server.openShop({ settings: { loyalty } });
  const pair = (await addArticle(shop, { mrp: 1000_00, stock: 300 })).pair();
  const { id: customerId } = await addCustomer(shop);
  await addVoucher(shop, { code: 'SMALL' });
  // Pays the whole price of one pair in a single mode, so that the balance behind that mode is the
  // only thing that can be wanting.
  const all = (mode: Tender['mode'], code?: string) => ({ payments: [{ mode, code, amount: 1000_00 }] });
  // Each row gives the expected code, the fields that provoke it and, where it matters, the
  // quantity. 200 pairs come to 2,00,000, which already meets the cash limit, and 301 is one more
  // than the stock. Cash a paisa short and UPI a paisa over are both refused, since UPI gives no
  // change. The last row uses one voucher twice: each 500 fits its balance, but the two together
  // do not.
  const refusals: [string, Parameters<typeof saleOf>[1], number?][] = [
    ['STOCK_SHORT', {}, 301],
    ['CASH_LIMIT_269ST', {}, 200],
    ['TOTAL_MISMATCH', { expectTotal: 999_00 }],
    ['DISCOUNT_EXCEEDS_PRICE', { billDiscount: 1000_01 }],
    ['BACKDATE_NOT_ALLOWED', { date: '2020-01-01' }],
    ['PAYMENT_MISMATCH', { payments: [{ mode: 'CASH', amount: 999_99 }] }],
    ['PAYMENT_MISMATCH', { payments: [{ mode: 'UPI', amount: 1000_01 }] }],
    ['CUSTOMER_REQUIRED', all('UDHAAR')],
    ['ADVANCE_INSUFFICIENT', { ...all('ADVANCE'), customer: { name: 'Not kept' } }],
    ['CREDIT_NOTE_INSUFFICIENT', { ...all('CREDIT_NOTE'), customerId }],
    ['LOYALTY_BALANCE_LOW', { ...all('LOYALTY'), customerId }],
    ['VOUCHER_INVALID', all('VOUCHER', 'NOPE')],
    [
      'VOUCHER_BALANCE_LOW',
      { payments: [500_00, 500_00].map((amount) => ({ mode: 'VOUCHER', code: 'SMALL', amount })) },
    ],
  ];
  for (const [code, fields, qty] of refusals)
    expect((await failureOf(sell(shop, [{ ...pair, qty }], fields))).code).toBe(code);

  expect(await stockOf(shop, pair)).toBe(300);
  // The refused sale on an advance named a new customer, "Not kept". Only the customer added at
  // the start may remain.
  expect(await shop.get('/customers')).toHaveLength(1);
  // The number ends in 0001, so none of the refusals drew a serial. The voucher still pays its
  // 500, so they did not spend it either.
  expect(
    (
      await sell(shop, [pair], {
        payments: [
          { mode: 'VOUCHER', code: 'SMALL', amount: 500_00 },
          { mode: 'CASH', amount: 500_00 },
        ],
      })
    ).invoice.number,
  ).toMatch(/0001$/);
});

test('staff work within their rights, and beyond them only with the approval that the preview announced', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop, { cost: 900_00 })).pair();
  const cashier = await shop.addStaff('CASHIER');
  // Returns the kinds of approval that the preview announces to the cashier, in the order in which
  // the server lists them.
  const needs = async (discount: number, ...more: (typeof pair)[]) =>
    (await cashier.post<SalePreview>('/sales/preview', saleOf([{ ...pair, discount }, ...more]))).approvals.map(
      ({ kind }) => kind,
    );
  // With a cost of 900, a discount of 100 brings the price down to the cost itself, and that
  // already needs approval. It is also the most that the cashier may give alone: one paisa more
  // adds DISCOUNT.
  expect([await needs(50_00), await needs(100_00), await needs(100_01)]).toEqual([
    [],
    ['BELOW_COST'],
    ['DISCOUNT', 'BELOW_COST'],
  ]);
  // Which of the two is free is the owner's own offer.
  const offer = await addOffer(shop, { kind: 'BUY_X_GET_Y', buyQty: 1, getQty: 1 });
  expect(await needs(50_00, pair)).toEqual([]);
  // The offer has to go before the next sale, which relies on a single pair at 1,000 less 200.
  await shop.delete(`/offers/${offer.id}`);

  const sale = saleOf([pair], { billDiscount: 200_00, payments: [{ mode: 'CASH', amount: 800_00 }] });
  // The cashier sends both requests, and shop.approved supplies the owner's consent. The sale
  // needs it for a price of 800, below cost, and the cancellation because a cashier may not cancel
  // a bill alone.
  const saved = await shop.approved(cashier, (api) => api.post<SavedInvoice>('/sales/invoices', sale));
  await shop.approved(cashier, (api) => api.post(`/sales/invoices/${sale.id}/cancel`, { reason: 'Mistake' }));

  const list = await cashier.get<InvoiceList>('/sales/invoices');
  // A cancelled bill stays in the list and in its total, but activeCount leaves it out.
  expect(list).toMatchObject({ total: 1, rows: [{ id: sale.id, status: 'CANCELLED' }] });
  expect(list.sums).toEqual({ activeCount: 0 });
  const preview = await cashier.post<SalePreview>('/sales/preview', sale);
  // Searches whole answers as text, so that a cost nested anywhere is found. The key "cost" is
  // refused with whatever value it has, but "profit" only when a number follows it.
  expect(JSON.stringify([saved, list, preview, await cashier.get('/catalog/offline')])).not.toMatch(
    /"cost"|"profit":-?\d/,
  );

  const salesman = await shop.addStaff('SALESMAN');
  const onCredit = sell(salesman, [pair], {
    customer: { name: 'Ravi' },
    payments: [{ mode: 'UDHAAR', amount: 1000_00 }],
  });
  // This is a plain refusal for want of a permission, unlike the cashier's discounts above, which
  // an approval can let through.
  expect(await failureOf(onCredit)).toMatchObject({ code: 'FORBIDDEN', details: { perm: 'udhaar:create' } });
});

test('clearance, old stickers and a buyer from another state are priced as the counter shows them', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { stock: 3 });
  const buyer = await addCustomer(shop, { gstin: '29AAPFU0939F1ZV' });
  // The three pairs of each size keep their sticker of 1,000, while pairs sold without atOldMrp
  // now cost 1,200.
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: true });
  const old = { ...shoe.pair('7'), atOldMrp: true };

  const { invoice, lines } = await sell(shop, [old, shoe.pair('8')], { customerId: buyer.id });
  expect(lines.map((line) => line.unitPrice)).toEqual([1000_00, 1200_00]);
  // The GSTIN begins with state code 29, which becomes the place of supply, so the whole tax is
  // IGST. Prices include it: 2,200 × 5 / 105 is 104.76.
  expect(await shop.get(`/sales/invoices/${invoice.id}/print`)).toMatchObject({
    invoice: { interState: true, placeOfSupply: '29', cgst: 0, igst: 104_76 },
  });
  // One of the three old stickers of size 7 is sold, so three lines ask for more than the two
  // left. The lines are counted together, as each alone would pass.
  expect(await failureOf(sell(shop, [old, old, old]))).toMatchObject({
    code: 'OLD_MRP_NOT_AVAILABLE',
    details: { available: 2 },
  });
  // Stickers are counted by size: the sale in size 7 left three here, and two sold leave one.
  const nine = { ...shoe.pair('9'), atOldMrp: true };
  await sell(shop, [nine, nine]);
  expect(await shop.get('/sales/lookup', { code: nine.barcode })).toMatchObject({ variant: { oldMrpQty: 1 } });

  // Brings the old pair of size 7 back with its sticker, so the lookup below counts three again.
  // Without that step it would stay at two.
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Mistake' });
  await shop.put(`/articles/${shoe.id}`, { status: 'CLEARANCE', clearancePrice: 700_00 });
  expect(await shop.get('/sales/lookup', { code: old.barcode })).toMatchObject({
    variant: { mrp: 700_00, oldMrpQty: 3 },
    stock: { qty: 3 },
  });
  // The clearance price replaces the 1,200 for a pair that is not asked for at its old sticker.
  expect((await sell(shop, [shoe.pair('9')])).lines).toMatchObject([{ unitPrice: 700_00 }]);
});

test('the new pairs of an exchange are paid by its credit, outside the series of the device', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const first = (await sell(shop, [shoe.pair('7')])).invoice;
  // postSale is called without its route, so the request is parsed here first. It carries only the
  // 200 in cash; the credit of 800 is passed separately and is printed as a CREDIT_NOTE payment.
  const sale = saveInvoiceRequest.parse(saleOf([shoe.pair('8')], { payments: [{ mode: 'CASH', amount: 200_00 }] }));
  server.inShop(shop, (books) =>
    postSale(books, sale, { series: 'EX', exchange: { invoiceId: first.id, credit: 800_00 } }),
  );

  expect(await shop.get(`/sales/invoices/${sale.id}/print`)).toMatchObject({
    payments: [
      { mode: 'CREDIT_NOTE', amount: 800_00 },
      { mode: 'CASH', amount: 200_00 },
    ],
    original: { number: first.number },
  });
  // The first bill took serial 1 of the device. The bill in series EX took none, so 2 is still
  // next.
  expect(await shop.get('/sales/next-number')).toMatchObject({ next: 2 });
});

test('bills are found by customer, article and salesman, and print as the original only once', async () => {
  const shop = await server.openShop();
  const [oxford, sandal] = [await addArticle(shop), await addArticle(shop, { name: 'Sandal', articleNo: 'SD-1' })];
  const first = (
    await sell(shop, [{ ...oxford.pair(), salesmanId: shop.staff.id }], {
      customer: { name: 'Ravi Nair', phone: '9000000001' },
    })
  ).invoice;
  await sell(shop, [{ ...sandal.pair(), qty: 2 }]);
  // Reduces each bill to the last four digits of its number, in the order of the list, which has
  // the newest first.
  const serials = async (query: Record<string, string | undefined>) =>
    (await shop.get<InvoiceList>('/sales/invoices', query)).rows.map((row) => Number(row.number.slice(-4)));

  expect(await serials({})).toEqual([2, 1]);
  // Each filter must find the first bill alone. The salesman filter goes by the salesman on the
  // line: the same owner booked both bills but is named only on the first.
  for (const filter of [
    { q: 'nair' },
    { q: '90000' },
    { article: oxford.pair().barcode },
    { salesmanId: shop.staff.id },
  ]) {
    expect(await serials(filter)).toEqual([1]);
  }
  expect(await serials({ article: 'sd-1' })).toEqual([2]);
  expect(await serials({ to: '2020-01-01' })).toEqual([]);
  // One pair and two pairs at 1,000 each.
  expect((await shop.get<InvoiceList>('/sales/invoices')).sums).toEqual({ activeCount: 2, pairs: 3, total: 3000_00 });
  expect((await shop.get<InvoiceView>(`/sales/invoices/${first.id}`)).lines).toMatchObject([
    { salesmanName: shop.staff.name, returnedQty: 0 },
  ]);
  expect(await shop.get('/search', { q: first.number })).toMatchObject({
    results: [{ type: 'INVOICE', id: first.id, match: 'EXACT' }],
  });

  const copy = async (record?: number) =>
    (await shop.get<InvoicePrintView>(`/sales/invoices/${first.id}/print`, { record })).copy;
  // Without record the view is a mere look and leaves the original unused. The first recorded
  // print takes it, and the next is a duplicate. The calls are awaited one by one, because their
  // order decides the answers.
  expect([await copy(), await copy(1), await copy(1)]).toEqual(['ORIGINAL', 'ORIGINAL', 'DUPLICATE']);
});

test('seconds come out of their own bucket, marked down, without offers or warranty', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  const seconds = { ...pair, bucket: 'SECONDS' } as const;
  await addOffer(shop);
  // They are sold from wherever they lie.
  const godown = await shop.post<Location>('/catalog/locations', { name: 'Godown' });
  const found = { ...seconds, type: 'SECONDS', locationId: godown.id, qty: 1 } as const;
  // Puts one pair into the SECONDS bucket of the godown without taking it from the five good
  // pairs, which is why the lookup counts the two apart.
  server.inShop(shop, (books) => moveStock(books, { refType: 'test', refId: 'test' }, [found]));
  expect(await shop.get('/sales/lookup', { code: pair.barcode })).toMatchObject({ stock: { qty: 5, seconds: 1 } });

  // 700 is the price of 1,000 marked down by 30 percent. The offer added above is running, so a
  // null offerName shows that it was passed over.
  expect((await sell(shop, [seconds])).lines).toMatchObject([{ total: 700_00, offerName: null, warrantyTill: null }]);
  // Five good pairs are still there, but they do not stand in for a missing second.
  expect((await failureOf(sell(shop, [seconds]))).code).toBe('STOCK_SHORT');
  expect(await stockOf(shop, pair)).toBe(5);
});

test('a credit limit, a closed day and returned pairs each stop a manager', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  const manager = await shop.addStaff('MANAGER');
  const { id: customerId } = await addCustomer(shop, { kind: 'WHOLESALE', creditLimit: 1500_00 });
  const onCredit = () => sell(manager, [pair], { customerId, payments: [{ mode: 'UDHAAR', amount: 1000_00 }] });
  const bill = await onCredit();
  const cancel = () => manager.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'Mistake' });
  // The first bill leaves 1,000 owing, and another would make 2,000 against a limit of 1,500.
  expect((await failureOf(onCredit())).details.kind).toBe('CREDIT_LIMIT');

  server.inShop(shop, (books) => books.saveProfile({ lastDayClosed: books.today }));
  // The new sale would break the credit limit as well, but the closed day is what gets reported.
  expect([(await failureOf(onCredit())).code, (await failureOf(cancel())).code]).toEqual(['DAY_CLOSED', 'DAY_CLOSED']);

  await bookExchange(shop, returnOf(bill));
  // The day is still closed, yet the returns are named, because cancelInvoice looks at the credit
  // notes before it looks at the day.
  expect((await failureOf(cancel())).code).toBe('BILL_HAS_RETURNS');
});

test('pairs sold before the books know of them are missing where they were sold, and the godown keeps its own', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { stock: 0 });
  const pair = shoe.pair();
  const godown = await shop.post<Location>('/catalog/locations', { name: 'Godown' });
  await shop.post('/stock/set', { reason: 'OPENING', locationId: godown.id, cells: [{ ...pair, qty: 3 }] });
  const atEach = async () =>
    (await shop.get<ArticleStock>(`/articles/${shoe.id}`)).byLocation.map(({ name, qty }) => [name, qty]);
  const short = async () => (await shop.post<SalePreview>('/sales/preview', saleOf([pair]))).shortages.length;

  // The godown holds three such pairs, but a sale at the counter does not draw on them.
  expect([await short(), (await failureOf(sell(shop, [pair]))).code]).toEqual([1, 'STOCK_SHORT']);
  // A bill made offline is booked although negative stock is not allowed yet, and takes the shop
  // to minus 1.
  await shop.post('/sales/invoices', offlineSaleOf([pair]));
  await shop.put('/shops/current/settings', { allowNegativeStock: true });
  expect(await short()).toBe(0);
  const bill = await sell(shop, [pair]);
  // The shop stands at minus 2 after the sale. The returned pair adds one and the new pair in size
  // 8 takes one, so it stays there until the party's bill makes it minus 3.
  await bookExchange(shop, returnOf(bill, {}, { newLines: [{ variantId: shoe.pair('8').variantId, qty: 1 }] }));
  await billParty(shop, await addParty(shop), [
    { type: 'GRID', articleId: shoe.id, colour: 'Black', sizes: { [pair.size]: 1 } },
  ]);
  expect(await atEach()).toEqual([
    ['Shop', -3],
    ['Godown', 3],
  ]);
});
