/*
 * Checks the desk's plain functions without rendering anything: how typed text turns into bill
 * searches, how a pending exchange is built, changed and turned into a request, and how refusals
 * are worded. The exchange tests pass one pending value from function to function, because each
 * call returns a new value and leaves the old one alone. Amounts are whole paise, so 1000_00 means
 * ₹1000.00.
 */
import type { ReturnableBill, ReturnableLine } from '@mirvo/domain/api/exchange.ts';
import { expect, test } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { exchangeErrorText } from '../exchangeError.ts';
import { parseBillQuery } from './billSearch.ts';
import {
  addTakenPair,
  addUnbilledPair,
  changeItem,
  exchangeRequestOf,
  removeItem,
  setSwap,
  withBill,
  WITHOUT_BILL,
} from './pendingExchange.ts';

const PAIR = {
  variantId: 'v8',
  articleId: 'a',
  articleNo: 'D10',
  name: 'Derby',
  colour: 'Black',
  size: '8',
  mrp: 1000_00,
};

/**
 * Each argument overrides the defaults of one line, and its position gives the keys line0 and
 * line1 that the tests ask for.
 */
function billOf(...lines: Partial<ReturnableLine>[]): ReturnableBill {
  const sold = { ...PAIR, qty: 3, returnedQty: 0, returnable: 3, paidPerPair: 900_00, matched: false };
  return {
    invoice: {
      id: 'bill',
      number: '1',
      date: '2026-04-01',
      kind: 'RETAIL',
      status: 'ACTIVE',
      pairs: 3,
      total: 0,
      customer: null,
      locationId: 'shop',
    },
    returnablePairs: 3,
    window: { status: 'WITHIN', days: 7, daysLeft: 7, lastDay: '2026-04-08' },
    canOverrideWindow: false,
    lines: lines.map((line, index) => ({
      ...sold,
      lineId: `line${index}`,
      bucket: 'GOOD',
      warranty: { status: 'NONE', till: null },
      ...line,
    })),
  };
}

test.for([
  ['12/345', [{ number: '12/345' }]],
  [' +91 98765 43210', [{ mobile: '9876543210' }, { code: '+91 98765 43210' }]],
  ['098765 43210', [{ mobile: '9876543210' }, { code: '098765 43210' }]],
  ['98765', [{ code: '98765' }, { number: '98765' }, { mobile: '98765' }]],
  ['123', [{ code: '123' }, { number: '123' }]],
  ['AB1234', [{ code: 'AB1234' }, { number: 'AB1234' }]],
] as const)('"%s" is searched in the likeliest order', ([text, forms]) => {
  expect(parseBillQuery(text)).toEqual(forms);
});

test('a bill opens with its scanned line, or the only one that can come back', () => {
  const chosen = (...lines: Partial<ReturnableLine>[]) => withBill(billOf(...lines)).items.map((item) => item.key);
  expect(chosen({}, { matched: true })).toEqual(['line1']);
  // The scanned line has nothing left to return, which makes line0 the only returnable one, so it
  // is chosen without a match.
  expect(chosen({}, { matched: true, returnable: 0 })).toEqual(['line0']);
  expect(chosen({}, {})).toEqual([]);
});

test('a swap follows its item as far as the stock goes, and leaves with it', () => {
  const nine = { ...PAIR, variantId: 'v9', stock: 2 };
  const opened = withBill(billOf({}));
  const swapped = addTakenPair(
    opened.items.reduce((pending, item) => setSwap(pending, item, nine), opened),
    nine,
  );
  // The swap began at the item's count of 1. Raising the item to 3 gives min(3, 2) = 2 for the
  // stock of 2, while the loose pair new-v9 has no forKey and stays at 1.
  const raised = changeItem(swapped, 'line0', { qty: 3 });

  expect(exchangeRequestOf(raised, 'CREDIT')).toMatchObject({
    returns: [{ invoiceLineId: 'line0', qty: 3 }],
    newLines: [{ qty: 2 }, { qty: 1 }],
  });
  expect(removeItem(raised, 'line0').taken).toMatchObject([{ key: 'new-v9' }]);
});

test('without a bill only a price up to the MRP makes a request', () => {
  // The second call finds ret-v8 and raises it to 2 instead of listing the variant twice; the
  // price starts at the MRP.
  const twice = addUnbilledPair(addUnbilledPair(WITHOUT_BILL, PAIR), PAIR);
  expect(exchangeRequestOf(twice, 'CREDIT')?.returns).toMatchObject([{ qty: 2, unitPrice: 1000_00 }]);
  // No price, zero and one paisa over the MRP each fail, although the item itself is listed.
  for (const price of [null, 0, 1000_01])
    expect(exchangeRequestOf(changeItem(twice, 'ret-v8', { price }), 'CREDIT')).toBeNull();
});

test.for([
  ['NOT_FOUND', { what: 'barcode' }, 'No pair with this barcode.'],
  ['REFUND_MISMATCH', { refund: 500_00, given: 0 }, 'The refund is ₹500.00 but ₹0.00 was entered.'],
  [
    'CREDIT_NOTE_USED',
    { available: 100_00, needed: 600_00 },
    'The customer has already spent this balance. Left: ₹100.00, needed: ₹600.00.',
  ],
] as const)("%s is told in the desk's words", ([code, details, text]) => {
  expect(exchangeErrorText(new ApiError(code, 409, details))).toBe(text);
});
