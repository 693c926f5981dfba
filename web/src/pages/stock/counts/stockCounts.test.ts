import type { StockCell } from '@mirvo/domain/api/articles.ts';
import { expect, test } from 'vitest';
import { articleGridMaps, changedPairs, stockSetCells } from './stockCounts.ts';

const plain = {
  status: 'IN',
  damaged: 0,
  seconds: 0,
  display: 0,
  mrp: 0,
  oldMrp: null,
  oldMrpQty: 0,
  barcode: null,
  lastInOn: null,
} as const;
const cell = (size: string, qty: number, made = true): StockCell => ({
  ...plain,
  size,
  variantId: `v${size}`,
  qty,
  made,
});
const cells = [cell('7', 3), cell('8', -2), cell('9', 0, false)];
const maps = articleGridMaps({ rows: [{ colour: 'Tan', hex: null, total: 1, broken: false, missing: [], cells }] });

test.each<[string, Record<string, number>, object[]]>([
  ['nothing typed', {}, []],
  ['the book count typed again', { 7: 3 }, []],
  ['another count', { 7: 0 }, [{ variantId: 'v7', qty: 0 }]],
  ['0 typed over a count below 0', { 8: 0 }, [{ variantId: 'v8', qty: 0 }]],
  ['a retired size', { 9: 4 }, []],
])('the cells sent for %s', (_, typed, sent) => {
  expect(stockSetCells(maps, { Tan: { ...maps.value.Tan, ...typed } })).toEqual(sent);
});

test('the pairs that a count changes, more or fewer', () => {
  expect(changedPairs(maps, { Tan: { 7: 1, 8: 1, 9: 4 } })).toBe(5);
});
