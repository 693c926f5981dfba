/*
 * Checks that an offer's request and its summary agree on which values count for the kind. Each
 * row starts from the same fully typed draft, changes the kind and the choice, and names the
 * values that should survive. The summary is then built from the request, so a value wrongly kept
 * or dropped shows up in the text as well.
 */
import { expect, test } from 'vitest';
import { t } from '#platform/messages.ts';
import { offerBody, offerDraft, type OfferDraft } from './offerDraft.ts';
import { offerSummaryText } from './offerTexts.ts';

/**
 * Amounts are in paise, so 99_50 is ₹99.50. The empty list and the empty time stand for cleared
 * fields, which must be sent as null.
 */
const TYPED: OfferDraft = {
  ...offerDraft(),
  name: 'Sale',
  valueBp: 5000,
  amount: 99_50,
  buyQty: 2,
  getQty: 1,
  minBillValue: 2000_00,
  days: [],
  fromTime: '',
};
const UNUSED = {
  valueBp: null,
  amount: null,
  buyQty: null,
  getQty: null,
  comboScope: null,
  minBillValue: null,
  days: null,
  fromTime: null,
};

// The first two rows pair a kind with the opposite choice, to prove that the choice has no effect
// on kinds with a fixed value type.
test.each([
  ['PERCENT_OFF', 'amount', { valueBp: 5000 }, '50% off'],
  ['FIXED_PRICE', 'percent', { amount: 99_50 }, 'Each pair at ₹99.50'],
  ['BUY_X_GET_Y', 'percent', { valueBp: 5000, buyQty: 2, getQty: 1 }, 'Buy 2, get 1 at 50% off'],
  ['COMBO', 'percent', { valueBp: 5000, comboScope: { type: 'ALL' } }, '50% off the add-on'],
  ['BILL_VALUE', 'amount', { amount: 99_50, minBillValue: 2000_00 }, '₹99.50 off on bills of ₹2,000 or more'],
] as const)('a %s offer (%s) sends and shows only what its kind uses', (kind, choice, used, summary) => {
  const body = offerBody({ ...TYPED, kind, choice });
  expect(body).toMatchObject({ ...UNUSED, ...used });
  // The body is spread last, so its nulls replace the typed values before the text is made.
  expect(offerSummaryText(t, { ...TYPED, ...body })).toBe(summary);
});
