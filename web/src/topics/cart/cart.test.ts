/*
 * Checks the rules of a bill's cart: which line a scan joins, how a line starts, how discounts are
 * bounded and read back, and what goes to the server. Carts, items and variants come from the
 * helpers in `testCart.ts`, and a test names only the facts that matter to it. Amounts are in
 * paise and percentages in hundredths of a percent, so 1000 is 10 %.
 */
import type { Variant } from '@mirvo/domain/api/articles.ts';
import { expect, it } from 'vitest';
import {
  addVariantToCart,
  type BillCart,
  cartContact,
  cartSignature,
  changeLine,
  discountOfSum,
  type LineChange,
  lineManualDiscount,
} from './cart.ts';
import { buildSaleRequest } from './saleRequest.ts';
import { testCart, testItem, testVariant } from './testCart.ts';

// The two marked lines keep their one pair each. The first scan opens a third line, at index 2,
// and the second scan raises that one to 2.
it('adds a scan to the plain line of its pair, never to one sold as seconds or at the old MRP', () => {
  const marked = testCart([testItem({}, { oldMrp: true }), testItem({}, { seconds: true })]);
  const first = addVariantToCart(marked, testVariant(), 'me');
  const second = addVariantToCart(first.cart, testVariant(), 'me');
  expect([first.index, second.index]).toEqual([2, 2]);
  expect(second.cart.items.map(({ qty }) => qty)).toEqual([1, 1, 2]);
});

// The old MRP is assumed only when every pair in stock bears it, so that a pair with the new
// sticker is not billed at the wrong price.
it('starts at the old MRP only the pairs that surely bear it, unless the cashier says otherwise', () => {
  const scan = (cart: BillCart, facts: Partial<Variant>) =>
    addVariantToCart(cart, testVariant({ oldMrp: 400_00, ...facts }), null).cart;
  const lines = (cart: BillCart) => cart.items.map(({ qty, oldMrp }) => [qty, oldMrp]);
  const allOld = { stock: 2, oldMrpQty: 2 };
  const two = scan(scan(testCart([]), allOld), allOld);
  expect(lines(two)).toEqual([[2, true]]);
  // Both old pairs are already in the cart, so a third scan cannot be one of them and opens a line
  // at the current MRP.
  expect(lines(scan(two, allOld))).toEqual([
    [2, true],
    [1, false],
  ]);
  // Once the cashier has switched the old MRP off, the next scan joins that line, from 2 to 3, and
  // does not bring it back.
  expect(lines(scan(changeLine(two, 0, { oldMrp: false }), allOld))).toEqual([[3, false]]);
  for (const other of [
    { stock: 3, oldMrpQty: 2 },
    { ...allOld, oldMrp: 600_00 },
    { ...allOld, mixedStickers: true },
  ])
    expect(lines(scan(testCart([]), other))).toEqual([[1, false]]);
});

// An unknown count of seconds, given as null, does not make the line seconds even with no stock.
it('starts a line as seconds only when no good pair is left', () => {
  const stocks = [
    { stock: 0, seconds: 2 },
    { stock: 1, seconds: 2 },
    { stock: 0, seconds: null },
  ];
  expect(stocks.map((stock) => testItem(stock).seconds)).toEqual([true, false, false]);
});

// 12.5 % of two pairs at 999 is 249.75, rounded to 250. The last two rows ask for 100 %: seconds
// first lose 10 %, so 999 leaves 899 and the old MRP of 799 leaves 719.
it.each<[LineChange, number]>([
  [{ discValue: null }, 0],
  [{ qty: 2, discValue: 1250 }, 250],
  [{ discMode: 'AMT', discValue: 5000 }, 999],
  [{ seconds: true, discValue: 10000 }, 899],
  [{ seconds: true, oldMrp: true, discValue: 10000 }, 719],
])('keeps the discount of %o within what the line sells at', (line, discount) => {
  expect(lineManualDiscount(testItem({ mrp: 999, oldMrp: 799 }, line), 1000)).toBe(discount);
});

// A sum is read as a percentage if that percentage, once rounded, gives the sum again: 12 % of 999
// is 119.88, hence 120. A sum above the gross stays an amount.
it.each<[number, number, LineChange]>([
  // Ten pairs at 10 %, an odd sum, and a few paise off laces at 12 %.
  [10_000_00, 1000_00, { discMode: 'PCT', discValue: 1000 }],
  [3000_00, 100_01, { discMode: 'AMT', discValue: 100_01 }],
  [9_99, 1_20, { discMode: 'PCT', discValue: 1200 }],
  [1000_00, 0, { discMode: 'PCT', discValue: null }],
  [1000_00, 1200_00, { discMode: 'AMT', discValue: 1200_00 }],
])('of %i paise, reads a discount that came to %i paise as %o', (gross, sum, discount) => {
  expect(discountOfSum(gross, sum)).toEqual(discount);
});

it('signs only what the price depends on', () => {
  const named = (name: string) => ({ newCustomer: { name, phone: '9800000001' } });
  const cart = testCart([testItem()], named('Asha'));
  const alike = [
    changeLine(cart, 0, { salesmanId: 'other', familyMemberId: 'son' }),
    { ...cart, couponCode: ' ', ...named('Asha Nair') },
  ];
  // A blank name stands for no customer at all, so it changes the signature, while another
  // spelling of the name does not.
  const different = [
    ...[{ qty: 2 }, { discValue: 1 }, { seconds: true }, { oldMrp: true }].map((line) => changeLine(cart, 0, line)),
    ...[named(' '), { billDiscount: 1 }, { couponCode: 'EID' }].map((fields) => ({ ...cart, ...fields })),
  ];
  // The cart and its two look-alikes share one signature, and each of the seven others has its
  // own: eight in all.
  expect(new Set([cart, ...alike, ...different].map(cartSignature)).size).toBe(1 + different.length);
});

it('sends only what was set, and a new customer only with a name', () => {
  const items = [testItem(), testItem({ variantId: 'v2' }, { seconds: true, discValue: 1000, salesmanId: 'ravi' })];
  const cart = testCart(items, { newCustomer: { name: ' ', phone: '9800000001' } });
  // The round trip through JSON drops undefined fields, as sending does, so a plain line must have
  // neither `bucket` nor `discount`. The 10 % on the second line leaves as an amount, 4000 paise.
  // A line without a salesman gets the one passed in.
  expect(JSON.parse(JSON.stringify(buildSaleRequest(cart, 2000, 'me')))).toEqual({
    id: cart.id,
    customerId: null,
    customer: null,
    lines: [
      { variantId: 'v1', qty: 1, salesmanId: 'me' },
      { variantId: 'v2', qty: 1, bucket: 'SECONDS', discount: 4000, salesmanId: 'ravi' },
    ],
    couponCode: null,
    notes: null,
    estimateId: null,
  });
  const named = { ...cart, newCustomer: { name: ' Asha ', phone: '9800000001' } };
  expect(buildSaleRequest(named, 0, null).customer).toEqual({ name: 'Asha', phone: '9800000001' });
  expect(cartContact(named).customerName).toBe('Asha');
});
