import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { expect, it } from 'vitest';
import { changeLine } from './cart.ts';
import { gstSlabNudge, priceCartLocally } from './pricing.ts';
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
  expect(gstSlabNudge(price, 2, 'FOOTWEAR', 1800, { ...settings, ...shop }, '2025-10-01').extra).toBe(extra);
});

it('drops to the low rate, and stops hinting, once the hint is taken', () => {
  const cart = testCart([testItem({ mrp: 279900 }, { qty: 3, discValue: 100 })]);
  const [before] = priceCartLocally(cart, settings, []).lines;
  const discValue = (before?.manualDiscount ?? 0) + (before?.slabNudge ?? 0);
  const [after] = priceCartLocally(changeLine(cart, 0, { discMode: 'AMT', discValue }), settings, []).lines;
  expect([before, after]).toMatchObject([{ gstRateBp: 1800 }, { gstRateBp: 500, total: 3 * 262500, slabNudge: 0 }]);
});
