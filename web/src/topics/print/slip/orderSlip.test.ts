/*
 * Checks that `orderMoney` splits an order's money into figures that add up, for open, delivered
 * and cancelled orders. Each case changes a few fields of one base order and names the figures a
 * reader would see.
 */
import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { expect, test } from 'vitest';
import { orderMoney } from './orderSlip.ts';

/**
 * The base case is an open order: 2000 in all, less 500 paid in advance, leaves 1500. The cast
 * allows leaving out fields that the calculation does not read.
 */
const ORDER = { status: 'ARRIVED', price: 2000, total: 2000, advanceTotal: 500, balance: 1500 } as SpecialOrder;

test.each<[string, Partial<SpecialOrder>, kept: number | undefined, shown: object]>([
  ['open', {}, undefined, { total: 2000, advance: 500, balance: 1500 }],
  [
    'some advance went into another bill',
    { balance: 1700 },
    undefined,
    { total: 2000, advance: 500, spent: 200, balance: 1700 },
  ],
  [
    'billed, and not yet marked as delivered',
    { balance: 0 },
    undefined,
    { total: 2000, advance: 500, otherPaid: 1500, balance: 0 },
  ],
  [
    'made cheaper than its advance',
    { total: 300, balance: -200 },
    undefined,
    { total: 300, advance: 500, leftOver: 200, balance: 0 },
  ],
  ['without a price', { total: 0, balance: -400 }, undefined, { advance: 500, spent: 100 }],
  ['delivered', { status: 'DELIVERED', balance: 0 }, undefined, { total: 2000, advance: 500 }],
  ['cancelled, all given back', { status: 'CANCELLED', balance: 0 }, 0, { advance: 500, spent: 500 }],
  ['cancelled, some given back', { status: 'CANCELLED', balance: 0 }, 300, { advance: 500, spent: 200, leftOver: 300 }],
  ['cancelled, and nobody noted what became of it', { status: 'CANCELLED' }, undefined, { advance: 500 }],
])('an order adds up: %s', (_, order, advanceKept, shown) => {
  const money = orderMoney({ order: { ...ORDER, ...order }, customerAdvanceBalance: 0, advanceKept });
  // Mirrors the slip, which prints a figure only above zero but prints a balance of 0 too. Without
  // this filter, negative counterparts such as `otherPaid: -200` would appear in the results.
  const figures = Object.entries(money).filter(([name, amount]) => amount > 0 || name === 'balance');
  expect(Object.fromEntries(figures)).toEqual(shown);
});
