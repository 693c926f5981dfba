/*
 * Checks the GST slab hint and the search for the discount that fulfils it. The first table calls
 * gstSlabNudge directly with a fixed date. The others price whole carts through priceCartLocally,
 * hand the priced line to discountForLowSlab, and price the cart again with the answer to see
 * where the pair lands. Amounts are in paise, so 262500 is the edge of Rs 2,625.
 */
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { expect, it } from 'vitest';
import { type BillCart, changeLine } from './cart.ts';
import { discountForLowSlab, gstSlabNudge, priceCartLocally } from './pricing.ts';
import { testCart, testItem } from './testCart.ts';

const settings = pricingSettingsOf(null);

// With GST inside the price the low slab ends at Rs 2,625; without, at Rs 2,500.
it.each([
  [262500, {}, 0],
  [270000, {}, 15000],
  [283500, {}, 42000],
  [283501, {}, 0],
  [255000, { retailPriceInclusive: false }, 10000],
  [270000, { gstMode: 'COMPOSITION' as const }, 0],
])('hints, for two pairs at %i in a shop with %o, at %i off', (price, shop, extra) => {
  // The hint covers the whole line: 270000 is 7500 over the edge, which for two pairs makes 15000.
  // The reach of 8 % is 21000, so 283500 still gets a hint and 283501 none. A price on the edge
  // itself is already in the low slab.
  expect(gstSlabNudge(price, 2, 'FOOTWEAR', 1800, { ...settings, ...shop }, '2025-10-01').extra).toBe(extra);
});

const offer = (terms: Partial<OfferTerms>): OfferTerms => ({
  id: 'o1',
  name: 'Onam',
  kind: 'PERCENT_OFF',
  scope: { type: 'ALL' },
  ...terms,
});

// The last column is the share of the price that a coupon leaves. It is applied outside
// priceCartLocally, which knows nothing of coupons.
it.each<[string, OfferTerms[], number, number]>([
  ['no offer', [], 279900, 1],
  ['10 % off', [offer({ valueBp: 1000 })], 299900, 1],
  ['Rs 200 off each pair', [offer({ kind: 'AMOUNT_OFF', amount: 20000 })], 299900, 1],
  ['a fixed price', [offer({ kind: 'FIXED_PRICE', amount: 270000 })], 350000, 1],
  ['10 % off the bill', [offer({ kind: 'BILL_VALUE', valueBp: 1000 })], 299900, 1],
  ['a coupon of 5 %, which only the server knows', [offer({ valueBp: 500 })], 299900, 0.95],
])('one press takes a line under %s into the low slab, and no further', (_, offers, mrp, coupon) => {
  // The line starts with 100 basis points off, which is 8397 of 839700 in the first row. The
  // search must therefore return the whole discount of the line and not merely what is to be
  // added.
  const cart = testCart([testItem({ mrp }, { qty: 3, discValue: 100 })]);
  // Each try starts from the same cart and replaces the line's discount, so tries do not add up.
  // No time is passed, so the GST rule of the day on which the test runs applies.
  const priceWith = (discValue: number) => {
    const [line] = priceCartLocally(changeLine(cart, 0, { discMode: 'AMT', discValue }), settings, offers).lines;
    if (!line) throw new Error('No line');
    return line;
  };
  const [local] = priceCartLocally(cart, settings, offers).lines;
  if (!local) throw new Error('No line');
  // Stands in for a price from the server: the local price is scaled by the coupon, and the hint
  // is worked out anew from the scaled price, because the local hint would not fit it.
  const netPerPair = Math.round(local.netPerPair * coupon);
  const slabNudge = 3 * (netPerPair - 262500);
  expect(slabNudge).toBeGreaterThan(0);

  const discount = discountForLowSlab({ ...local, netPerPair, slabNudge }, priceWith);
  const reached = priceWith(discount).netPerPair * coupon;
  // The two bounds say "low enough" and "no lower than needed". The gap of 2 paise leaves room for
  // rounding to whole paise per pair and for the coupon's share.
  expect(reached).toBeLessThanOrEqual(262500);
  expect(reached).toBeGreaterThan(262498);
});

it('under "Buy 1 get 1" two presses end in the low slab, though the first makes the other pair the free one', () => {
  const priced = (cart: BillCart) =>
    priceCartLocally(cart, settings, [offer({ kind: 'BUY_X_GET_Y', buyQty: 1, getQty: 1 })]);
  let cart = testCart([testItem({ mrp: 279900 }), testItem({ mrp: 269900 })]);
  for (const hinted of [0, 1]) {
    // Trials in this press all start from the cart as the former press left it, so the first line
    // keeps its discount while the second is being searched.
    const before = cart;
    const discounted = (discValue: number) => changeLine(before, hinted, { discMode: 'AMT', discValue });
    const line = priced(cart).lines[hinted];
    if (!line?.slabNudge) throw new Error('No hint');
    cart = discounted(discountForLowSlab(line, (discount) => priced(discounted(discount)).lines[hinted]));
  }
  // One pair is paid for, exactly at the edge: 262500 holds 250000 of taxable value and 12500 of
  // GST, which is 5 %.
  expect(priced(cart).totals).toMatchObject({ total: 262500, gst: 12500 });
});
