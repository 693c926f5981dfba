/*
 * Runs applyOffers on small bills and compares the discounts line by line, then covers bill-value
 * offers, running times, scopes and loyalty points. The helpers take prices in rupees and store
 * paise, while amounts inside offers and expected discounts are already in paise. Variants are
 * made by spreading a shared offer into a new object, so one case cannot disturb another.
 */
import { expect, test } from 'vitest';
import { loyaltyPointsEarned } from './loyalty.ts';
import { applyOffers } from './offers.ts';
import {
  isOfferRunning,
  offerScopeMatches,
  type OfferKind,
  type OfferLineInput,
  type OfferScope,
  type OfferTerms,
} from './offerTerms.ts';

/**
 * Weekday 0, which the cases with days rely on.
 */
const SUNDAY = '2026-03-01';
/**
 * The overrides are spread last, so a case can replace any default, even the quantity or the
 * price.
 */
const line = (rupees: number, more: Partial<OfferLineInput> = {}): OfferLineInput => ({
  articleId: 'shoe',
  kind: 'FOOTWEAR',
  qty: 1,
  unitPrice: rupees * 100,
  ...more,
});
const addOn = (rupees: number) => line(rupees, { articleId: 'socks', kind: 'ACCESSORY' });
const offer = (kind: OfferKind, terms: Partial<OfferTerms> = {}): OfferTerms => ({
  id: kind,
  name: kind,
  kind,
  scope: { type: 'ALL' },
  ...terms,
});
const tenPercent = offer('PERCENT_OFF', { valueBp: 1000 });
const buyTwoGetOne = offer('BUY_X_GET_Y', { buyQty: 2, getQty: 1 });
/**
 * Pairs at 2000, 1000, 1000 and 500 rupees. Buy two get one frees the last, worth 50,000 paise,
 * against 45,000 for ten percent on the same three lines; at twenty percent the lines would get
 * 90,000 and the group offer loses.
 */
const fourPairs = [line(2000), line(1000, { qty: 2 }), line(500)];
const comboScope: OfferScope = { type: 'ALL' };

// Each row holds a title, the lines, the offers and the expected discount per line. In the case of
// the pair in between, 1000 is bought and 600 is got at half price, so the 800 line stays free for
// its ten percent. In the stacking case the first ten percent takes 10,000 of 100,000 paise and
// the second takes 9000 of the remaining 90,000.
test.each<[string, OfferLineInput[], OfferTerms[], number[]]>([
  ['a group offer that gives more takes its lines whole', fourPairs, [tenPercent, buyTwoGetOne], [0, 0, 50_000]],
  [
    'a group offer that gives less is dropped',
    fourPairs,
    [{ ...tenPercent, valueBp: 2000 }, buyTwoGetOne],
    [40_000, 40_000, 10_000],
  ],
  ['priority beats amount', fourPairs, [{ ...tenPercent, priority: 1 }, buyTwoGetOne], [20_000, 20_000, 5000]],
  [
    'a pair between bought and got keeps its own offer',
    [line(1000), line(800), line(600)],
    [tenPercent, offer('SECOND_PAIR_PERCENT', { valueBp: 5000 })],
    [0, 8000, 30_000],
  ],
  [
    'the larger of two group offers goes first',
    fourPairs,
    [offer('SECOND_PAIR_PERCENT', { valueBp: 1000 }), buyTwoGetOne],
    [0, 0, 50_000],
  ],
  [
    'a combo price is shared by the shoe and the dearest add-on',
    [line(1000), addOn(150), addOn(200)],
    [offer('COMBO', { comboScope, amount: 100_000 })],
    [16_667, 0, 3333],
  ],
  [
    'a combo percentage is off the add-on alone',
    [line(1000), addOn(200)],
    [offer('COMBO', { comboScope, valueBp: 5000 })],
    [0, 10_000],
  ],
  [
    'a cap is shared by value',
    [line(1000), line(500)],
    [offer('PERCENT_OFF', { valueBp: 2000, maxDiscount: 10_000 })],
    [6667, 3333],
  ],
  [
    'a stacking offer works on what is left',
    [line(1000)],
    [{ ...tenPercent, id: 'more', stackable: true }, tenPercent],
    [19_000],
  ],
  [
    'a fixed price counts the manual discount',
    [line(1000, { qty: 2, manualDiscount: 5000 }), line(500)],
    [offer('FIXED_PRICE', { amount: 80_000 })],
    [35_000, 0],
  ],
  [
    'rupees off stop at the price',
    [line(1000, { qty: 2 }), line(50)],
    [offer('AMOUNT_OFF', { amount: 10_000 })],
    [20_000, 5000],
  ],
  ['the least quantity counts over the bill', [line(100), line(100)], [{ ...tenPercent, minQty: 2 }], [1000, 1000]],
  [
    'seconds neither get an offer nor count for one',
    [line(100), line(100, { noOffer: true })],
    [{ ...tenPercent, minQty: 2 }],
    [0, 0],
  ],
  ['a coupon-only offer waits for its coupon', [line(100)], [{ ...tenPercent, couponOnly: true }], [0]],
])('%s', (_, lines, offers, discounts) => {
  expect(applyOffers(lines, offers, { date: SUNDAY }).lines.map((result) => result.discount)).toEqual(discounts);
});

test('a tie goes to the earlier offer, and a coupon comes last', () => {
  const rival = { ...tenPercent, id: 'rival' };
  // Passing tenPercent as the coupon removes it from its place in the list and puts it at the end,
  // so the equal rival is met first and keeps the tie.
  const winner = (couponOffer?: OfferTerms) =>
    applyOffers([line(100)], [tenPercent, rival], { date: SUNDAY, couponOffer }).lines[0]?.offerId;
  expect([winner(), winner(tenPercent)]).toEqual([tenPercent.id, 'rival']);
});

test('one bill-value offer wins and the stacking ones follow; seconds are outside their base', () => {
  // The base is 100,000 paise, as the seconds line is left out. That just reaches the minimum of
  // the best offer and misses the unreached one by a single paisa.
  const result = applyOffers(
    [line(1000), line(500, { noOffer: true })],
    [
      offer('BILL_VALUE', { id: 'flat', amount: 50_000, stackable: true }),
      offer('BILL_VALUE', { id: 'small', valueBp: 500 }),
      offer('BILL_VALUE', { id: 'best', valueBp: 1000, minBillValue: 100_000 }),
      offer('BILL_VALUE', { id: 'unreached', valueBp: 5000, minBillValue: 100_001 }),
    ],
    { date: SUNDAY },
  );
  expect(result).toMatchObject({
    billDiscount: 60_000,
    total: 60_000,
    billOffers: [
      { id: 'best', amount: 10_000 },
      { id: 'flat', amount: 50_000 },
    ],
  });
});

// Covers a range of a single day, a window that runs over midnight and a window with only one end,
// which sets no limit.
test.each<[Partial<OfferTerms>, string, boolean]>([
  [{ active: false }, '12:00', false],
  [{ startDate: SUNDAY, endDate: SUNDAY, days: [0] }, '12:00', true],
  [{ endDate: '2026-02-28' }, '12:00', false],
  [{ days: [1, 6] }, '12:00', false],
  [{ fromTime: '20:00', toTime: '02:00' }, '01:15', true],
  [{ fromTime: '20:00', toTime: '02:00' }, '12:00', false],
  [{ fromTime: '20:00' }, '12:00', true],
])('an offer with %j at %s runs: %s', (terms, time, runs) => {
  expect(isOfferRunning({ ...tenPercent, ...terms }, SUNDAY, time)).toBe(runs);
});

// The line has a brand and a season but no category or status. The season matches despite
// different case and Devanagari digits, and an excluded brand overrules a listed article.
test.each<[OfferScope, boolean]>([
  [{ type: 'BRAND', ids: ['brand'] }, true],
  [{ type: 'CATEGORY', ids: ['brand'] }, false],
  [{ type: 'SEASON', ids: ['WINTER २६'] }, true],
  [{ type: 'CLEARANCE' }, false],
  [{ type: 'ARTICLE', ids: ['shoe'], excludeBrandIds: ['brand'] }, false],
])('scope %j matches: %s', (scope, matches) => {
  expect(offerScopeMatches(scope, line(1, { brandId: 'brand', season: 'Winter 26' }))).toBe(matches);
});

// 109,900 paise are 1099 rupees, so the last 99 rupees earn nothing.
test('points are earned on whole hundreds of rupees', () => {
  const rules = { enabled: true, earnPaisePer100: 100, redeemPaisePerPoint: 100 };
  expect([loyaltyPointsEarned(109_900, rules), loyaltyPointsEarned(109_900, { ...rules, enabled: false })]).toEqual([
    10, 0,
  ]);
});
