/*
 * Pins the arithmetic of production and purchasing with figures worked by hand: which override a
 * pair gets, and where each rounding happens.
 */
import { expect, test } from 'vitest';
import { type BomLine, purchaseLineGst, purchaseLineValue, resolveBomLine, sumMaterialNeed } from './production.ts';

/**
 * The order matters, since the first override that fits wins. The one with empty sizes and no
 * colours must be passed over, or every pair would take 1.
 */
const UPPER: BomLine = {
  materialId: 'black',
  qtyMilli: 1500,
  wastageBp: 500,
  overrides: [
    { sizes: [], qtyMilli: 1 },
    { sizes: ['6'], colours: ['Tan'], qtyMilli: 0 },
    { colours: ['Tan'], materialId: 'tan' },
    { sizes: ['9', '10'], qtyMilli: 2000 },
  ],
};

// Tan 10 fits two overrides and takes the earlier one, so it keeps 1500, and 5% wastage makes
// 1575. For Tan 6 the 0 must count as a quantity, not as absent.
test.each([
  ['Black', '6', 'black', 1575],
  ['Black', '10', 'black', 2100],
  ['Tan', '10', 'tan', 1575],
  ['Tan', '6', 'black', 0],
])('a pair of %s %s takes %s, %i thousandths', (colour, size, materialId, qtyMilli) => {
  expect(resolveBomLine(UPPER, colour, size)).toEqual({ materialId, qtyMilli });
});

test('the need is rounded up for each pair, and adds up by material', () => {
  const lines = [UPPER, { materialId: 'black', qtyMilli: 1001, wastageBp: 5 }];
  const cells = [
    { colour: 'Black', size: '7', qty: 10 },
    { colour: 'Tan', size: '7', qty: 1 },
  ];
  // 1001 with 0.05% wastage is 1001.5005, so 1002 a pair and 11022 for 11 pairs; rounding only the
  // sum would give 11017.
  expect([...sumMaterialNeed(lines, cells)]).toEqual([
    ['black', 15_750 + 11 * 1002],
    ['tan', 1575],
  ]);
});

test('a purchase line rounds its value and then its GST', () => {
  const line = { qtyMilli: 2500, rate: 1001, gstRateBp: 1800 };
  // 2502.5 becomes 2503, and 18% of that is 450.54, so 451. GST on the unrounded value would give
  // 450.
  expect([purchaseLineValue(line), purchaseLineGst(line)]).toEqual([2503, 451]);
});
