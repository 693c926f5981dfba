/*
 * Checks the functions that turn typed input into what is sent: bill lines, payments, picked pairs
 * and transport details. They are called with plain values, without a screen or a server, and the
 * results are compared whole, so a surplus line fails a test as well.
 */
import { expect, test } from 'vitest';
import { gridOf, proposedPairs, readPicks } from '../documents/pickGrid.ts';
import { newWholesalePaymentRow } from '../kit/paymentRows.ts';
import { compactFields } from '../kit/transport.ts';
import { splitBillPayment } from '../newBill/billPayment.ts';
import { buildWholesaleLines } from './blocks.ts';

test('an article gives a line for each colour with pairs, then its sets, all at the typed rate', () => {
  const set = { colour: 'Tan', ratioId: 'men' };
  // Black keeps size 7 only, as its 8 has no pairs. Tan has just a zero and gives no grid line,
  // and Red is skipped because it is not among the colours. The first set has no count, so only
  // the second is sent. Rate 0 must survive as a typed rate, unlike null.
  const lines = buildWholesaleLines([
    {
      articleId: 'a',
      articleNo: 'OX-1',
      name: 'Oxford',
      sizes: ['7', '8'],
      sizeScaleId: null,
      setRatioId: null,
      colours: ['Black', 'Tan'].map((name) => ({ name, hex: null })),
      qty: { Tan: { 7: 0 }, Black: { 7: 2, 8: 0 }, Red: { 7: 5 } },
      sets: [
        { key: 1, ...set, sets: null },
        { key: 2, ...set, sets: 5 },
      ],
      rate: 0,
    },
  ]);
  expect(lines).toEqual([
    { type: 'GRID', articleId: 'a', colour: 'Black', sizes: { 7: 2 }, rate: 0 },
    { type: 'SET', articleId: 'a', colour: 'Tan', setRatioId: 'men', sets: 5, rate: 0 },
  ]);
});

// Advance and credit note leave 10000 − 3000 − 500 = 6500 to pay, which is what 'whole' pays.
// `onCredit` is that 6500 less the money typed, and never below 0: 4000 leaves 2500. The payments
// sent add up to the full 10000, with UDHAAR filling any gap: 6500 + 3000 + 500.
test.each([
  ['credit', 4000, true, 6500, undefined],
  ['now', null, false, 6500, undefined],
  ['now', 'whole', false, 0, ['UPI 6500', 'UDHAAR 3500']],
  ['now', 'whole', true, 0, ['UPI 6500', 'ADVANCE 3000', 'UDHAAR 500']],
  ['now', 4000, false, 2500, ['UPI 4000', 'UDHAAR 6000']],
  ['now', 7000, true, 0, ['UPI 7000', 'ADVANCE 3000']],
] as const)(
  'a bill of 10000 on %s with %s typed, advance %s, leaves %i on credit',
  (terms, typed, useAdvance, onCredit, sent) => {
    // 'whole' is no amount: the row then carries null, and the flag tells it from a row left
    // empty.
    const paidWhole = typed === 'whole';
    const choice = { terms, useAdvance, paidWhole, rows: [newWholesalePaymentRow('UPI', paidWhole ? null : typed)] };
    const money = splitBillPayment(choice, 10_000, { ADVANCE: 3000, CREDIT_NOTE: 500 });
    expect([money.onCredit, money.payments?.map(({ mode, amount }) => `${mode} ${amount}`)]).toEqual([onCredit, sent]);
  },
);

test('picking starts at what is in stock, and names no lines once everything is taken', () => {
  const line = { articleId: 'a', articleNo: 'OX-1', colour: 'Black', rate: 600, max: 12 };
  const lines = [
    { ...line, lineNo: 1, size: '7', hint: 5 },
    { ...line, lineNo: 2, size: '8', hint: -2 },
  ];
  expect(readPicks(lines, gridOf(lines, proposedPairs))).toEqual({ pairs: 5, lines: [{ lineNo: 1, qty: 5 }] });
  // 99 asked for is held to the max of 12 on both lines, hence 24.
  expect(
    readPicks(
      lines,
      gridOf(lines, () => 99),
    ),
  ).toEqual({ pairs: 24 });
});

test('a transport sends only what is filled in', () => {
  // The name is trimmed, and 0 cartons stays because it is a typed value; empty text and null go.
  expect(compactFields({ transporter: ' KPN ', lrNo: '', cartons: 0, lrDate: null })).toEqual({
    transporter: 'KPN',
    cartons: 0,
  });
  expect(compactFields({ lrNo: '', freight: null })).toBeUndefined();
});
