/*
 * Checks the sentences that the log shows for an event, and the text of single parameters inside
 * them. Both run through the real `activityWords`, so the expected texts depend on the message
 * catalogues too. A changed English message can therefore fail a row here.
 */
import { formatActivityParam } from '@mirvo/domain/activity/formatParam.ts';
import { expect, test } from 'vitest';
import { activityWords, composeActivityText } from './activityText.ts';

// Amounts are in paise: 99900 reads ₹999.00. The fallback is used when parameters are missing,
// when they are empty or when the code is unknown; with neither code nor fallback the sentence is
// empty.
test.each<[...Parameters<typeof composeActivityText>, sentence: string]>([
  ['audit', 'INVOICE_CREATE', { number: 'MF/1', total: 99900, udhaar: 0 }, '', 'MF/1 Walk-in ₹999.00'],
  [
    'audit',
    'INVOICE_CREATE',
    { number: 'MF/1', customer: 'RAVI', total: 99900, udhaar: 20000 },
    '',
    'MF/1 RAVI ₹999.00 (udhaar ₹200.00)',
  ],
  ['audit', 'INVOICE_CANCEL', { number: 'MF/1', reason: null }, '', 'MF/1 cancelled'],
  ['customerLedger', 'CN_ISSUED', { invoiceNo: '' }, '', 'Return without bill'],
  ['audit', 'INVOICE_CREATE', null, 'Server text', 'Server text'],
  ['audit', 'INVOICE_CREATE', {}, 'Server text', 'Server text'],
  ['audit', 'FROM_A_NEWER_SERVER', { total: 1 }, 'Server text', 'Server text'],
  ['stockMove', null, null, null, ''],
])('%s %s %j', (kind, code, params, fallback, sentence) => {
  expect(composeActivityText(kind, code, params, fallback)).toBe(sentence);
});

// Here `kind` is the reason for a move between buckets, not the kind of the journal.
test('an event can give its parameters a meaning of their own', () => {
  const params = { from: 'GOOD', to: 'DAMAGED', kind: 'BOX_DAMAGED' };
  expect(composeActivityText('audit', 'STOCK_REBUCKET', params)).toMatch(/Good → Damaged.*\(Box damaged\)/);
});

// Quantities in `qtyMilli` are thousandths, so 2500 reads 2.5. Points carry their sign, a code
// without a label is turned into plain words, and a summary loses its leading code.
test.each([
  ['qtyMilli', 2500, '2.5'],
  ['qtyMilli', 1_000_000, '1,000'],
  ['points', 40, '+40'],
  ['points', -40, '-40'],
  ['pairs', 123456, '1,23,456'],
  ['warranty', true, ''],
  ['keys', ['phone', 'shoeSizeHint'], 'Phone, Shoe size hint'],
  ['status', 'NOT_YET_KNOWN', 'Not yet known'],
  ['summary', 'BELOW_COST: 2 pairs', '2 pairs'],
  ['language', 'ta', 'தமிழ்'],
  ['entity', 'sizeScale', 'Size charts'],
  ['date', '2026-04-07', '07 Apr 2026'],
])('the parameter %s shows %j as %j', (name, value, text) => {
  expect(formatActivityParam(activityWords, 'audit', 'ANY', name, value)).toBe(text);
});
