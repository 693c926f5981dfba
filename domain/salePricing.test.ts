/*
 * Runs generated carts through priceSale and checks that the money adds up at each level: within a
 * line, from lines to totals, and from slabs to totals. The generators feed one another, from line
 * and offer up to sale. A fixed example then pins the markdown of seconds.
 */
import * as fc from 'fast-check';
import { expect, test } from 'vitest';
import { sumOf, TAX_KINDS } from './gst.ts';
import { ARTICLE_KINDS } from './masters.ts';
import { OFFER_KINDS } from './offerTerms.ts';
import { priceSale, pricingSettingsOf, salePrice } from './salePricing.ts';

const upTo = (max: number) => fc.integer({ min: 0, max });
/**
 * Just three ids, so that offer scopes often hit the articles in the cart.
 */
const articleId = fc.constantFrom('a', 'b', 'c');
const scope = fc.record({ type: fc.constantFrom('ALL', 'ARTICLE'), ids: fc.array(articleId) });

/**
 * The map caps the cashier's discount at the worth of the line: 2 pairs at 10000 allow 20000 at
 * most, even if 50000 was drawn.
 */
const line = fc
  .record({
    variant: fc.record({
      articleId,
      kind: fc.constantFrom(...ARTICLE_KINDS),
      taxKind: fc.constantFrom(...TAX_KINDS),
      gstRateBp: upTo(2800),
    }),
    qty: fc.integer({ min: 1, max: 5 }),
    unitPrice: upTo(600_000),
    manualDiscount: upTo(50_000),
    seconds: fc.boolean(),
    agreedTotal: fc.option(upTo(600_000), { nil: undefined }),
  })
  .map((made) => ({ ...made, manualDiscount: Math.min(made.manualDiscount, made.qty * made.unitPrice) }));

/**
 * Only two priorities are drawn, so ties between offers come up often.
 */
const offer = fc.record({
  id: fc.uuid(),
  name: fc.constant('Offer'),
  kind: fc.constantFrom(...OFFER_KINDS),
  scope,
  comboScope: scope,
  valueBp: fc.option(upTo(10_000)),
  amount: fc.option(upTo(200_000)),
  buyQty: upTo(3),
  maxDiscount: fc.option(upTo(100_000)),
  priority: upTo(1),
  stackable: fc.boolean(),
});

/**
 * The customer is either null or registered in state 29 while the shop is in 27, so both kinds of
 * supply occur. As gstMode is left out, it falls back to REGULAR and GST applies.
 */
const sale = fc.record({
  lines: fc.array(line, { maxLength: 8 }),
  offers: fc.array(offer, { maxLength: 6 }),
  billDiscount: upTo(100_000),
  customer: fc.option(fc.constant({ gstin: '29AAPFU0939F1ZV', stateCode: '29' })),
  date: fc.constant('2026-04-01'),
  settings: fc
    .record({ retailPriceInclusive: fc.boolean(), roundingStepRupees: fc.constantFrom(0, 1, 10) })
    .map((settings) => pricingSettingsOf({ stateCode: '27', settings })),
});

test('for any cart under any offers, the lines, the slabs and the totals add up in whole paise', async () => {
  await fc.assert(
    fc.property(sale, (input) => {
      const { lines, totals, priceInclusive, interState, manualDiscount, offerDiscount } = priceSale(input);
      for (const [index, priced] of lines.entries()) {
        // Without an agreed total this compares the total with itself; it bites only on lines that
        // have one.
        expect(priced.total).toBe(input.lines[index]?.agreedTotal ?? priced.total);
        expect(priced.lineDiscount).toBe(priced.manualDiscount + priced.offerDiscount);
        expect(priced.net).toBe(priced.gross - priced.lineDiscount - priced.billDiscountShare);
        // With inclusive prices the net already holds the tax, so it is the total; otherwise tax
        // comes on top and the net is the taxable value.
        expect(priceInclusive ? priced.total : priced.taxable).toBe(priced.net);
        expect(
          [priced.taxable, priced.gst, priced.offerDiscount].every((paise) => Number.isInteger(paise) && paise >= 0),
        ).toBe(true);
      }
      for (const field of ['taxable', 'cgst', 'sgst', 'igst', 'gst'] as const) {
        expect(sumOf(lines, (priced) => priced[field])).toBe(totals[field]);
        expect(sumOf(totals.slabs, (slab) => slab[field])).toBe(totals[field]);
      }
      expect(totals.cgst).toBe(totals.sgst);
      // Within the state the tax is two equal halves, so it must be an even number of paise.
      expect(totals.gst).toBe(interState ? totals.igst : 2 * totals.cgst);
      expect(totals.total).toBe(totals.taxable + totals.gst + totals.roundOff);
      // Half a step in paise: a step of 10 rupees allows 500 either way, and a step of 0 allows
      // none.
      expect(Math.abs(totals.roundOff)).toBeLessThanOrEqual(input.settings.roundingStepRupees * 50);
      expect(totals.discount).toBeLessThanOrEqual(manualDiscount + offerDiscount);
    }),
    { numRuns: 500 },
  );
});

// 10% of 999 is 99.9, rounded to 100, which leaves 899; from 799 it is 80, which leaves 719.
// Without an old MRP the current one is used.
test('seconds are marked down from whichever MRP the pair is sold at', () => {
  const variant = { mrp: 999, oldMrp: 799 };
  expect(salePrice(variant, { oldMrp: false, seconds: true }, 1000)).toBe(899);
  expect(salePrice(variant, { oldMrp: true, seconds: true }, 1000)).toBe(719);
  expect(salePrice({ mrp: 999, oldMrp: null }, { oldMrp: true, seconds: false }, 1000)).toBe(999);
});
