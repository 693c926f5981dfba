/*
 * Pins down the bill arithmetic to the paisa: how discounts are spread, which GST slab a pair
 * falls into, and how charges and rounding enter the total. Two small builders supply a plain
 * footwear line and a GST-inclusive bill, and each case overrides only what it is about.
 */
import { expect, test } from 'vitest';
import { priceBill, type BillLineInput, type BillPricingInput } from './billCalculator.ts';

const shoe = (unitPrice: number, more: Partial<BillLineInput> = {}): BillLineInput => ({
  qty: 1,
  unitPrice,
  taxKind: 'FOOTWEAR',
  hsn: '6403',
  ...more,
});
const price = (lines: BillLineInput[], more: Partial<BillPricingInput> = {}) =>
  priceBill({ date: '2026-04-01', taxMode: 'GST', inclusive: true, lines, ...more });

test('a bill discount is spread by value and can bring a pair down a slab', () => {
  const socks = shoe(19_900, { qty: 2, taxKind: 'FIXED', gstRateBp: 1200, hsn: null });
  const bill = price([shoe(269_900, { unitCost: 150_000 }), shoe(399_900, { discount: 40_000 }), socks], {
    billDiscount: 20_000,
    roundingStepRupees: 10,
  });
  // The weights are 269_900, 359_900 and 39_800. The first pair's share of 8062 leaves 261_838, or
  // 249_370 before tax at 5%; without that share it would be above 250_000 and in the 18% slab.
  expect(bill.lines.map((line) => [line.billDiscountShare, line.net, line.gstRateBp, line.gst])).toEqual([
    [8062, 261_838, 500, 12_468],
    [10_750, 349_150, 1800, 53_260],
    [1188, 38_612, 1200, 4138],
  ]);
  // The nets add up to 649_600, which a step of ten rupees lifts by 400. Profit is 579_734 taxable
  // less the one known cost of 150_000.
  expect(bill).toMatchObject({
    pairs: 4,
    gross: 709_600,
    discount: 60_000,
    roundOff: 400,
    total: 650_000,
    profit: 429_734,
  });
  expect(bill.slabs.map((slab) => slab.rateBp)).toEqual([500, 1200, 1800]);
  expect(bill.hsn.map((row) => [row.hsn, row.rateBp, row.qty])).toEqual([
    ['', 1200, 2],
    ['6403', 500, 1],
    ['6403', 1800, 1],
  ]);
});

// In the first row 500_001 over two pairs is 250_000.5, which rounds up past the threshold. In the
// cost rows 105_000 holds exactly 100_000 before 5% GST, while 104_999 holds 99_999.
test.each<[string, BillLineInput, Partial<BillPricingInput>, object]>([
  [
    'half a paisa over the threshold is the high slab',
    shoe(250_001, { qty: 2, discount: 1 }),
    { inclusive: false },
    { netPerPair: 250_001, gstRateBp: 1800 },
  ],
  [
    'a discount stops at the value of the line',
    shoe(1000, { discount: 5000 }),
    { billDiscount: 100 },
    { lineDiscount: 1000, billDiscountShare: 0, total: 0 },
  ],
  [
    'a bill of supply has no tax',
    shoe(270_000),
    { taxMode: 'NONE' },
    { gstRateBp: 0, gapEdge: null, taxable: 270_000 },
  ],
  ['cost plus GST is not below cost', shoe(105_000, { unitCost: 100_000 }), {}, { belowCost: false }],
  ['a paisa less is', shoe(104_999, { unitCost: 100_000 }), {}, { belowCost: true }],
  ['a line of no pairs is worth nothing', shoe(1000, { qty: 0 }), {}, { netPerPair: 0, gstRateBp: 500, total: 0 }],
])('%s', (_, line, bill, expected) => expect(price([line], bill).lines[0]).toMatchObject(expected));

test('charges are taxed on top and join a slab, but neither the HSN summary nor the profit', () => {
  // The builder makes the bill inclusive, yet the 1800 of GST still comes on top of the charges.
  const bill = price([], { charges: 10_000, chargesGstBp: 1800, interState: true });
  expect(bill).toMatchObject({
    taxable: 10_000,
    igst: 1800,
    total: 11_800,
    profit: 0,
    hsn: [],
    slabs: [{ rateBp: 1800, taxable: 10_000 }],
  });
  expect(price([], { charges: 10_000, chargesGstBp: 1800, taxMode: 'NONE' })).toMatchObject({
    total: 10_000,
    slabs: [],
  });
});
