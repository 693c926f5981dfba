/*
 * Checks auditDiff from the outside: how single values are worded, and which differences are left
 * out of the list or reported only as an other change.
 */
import { expect, it } from 'vitest';
import { auditDiff } from './auditDiff.ts';

// Each field name matters as much as its value: creditLimit 500 is money in paise and gives ₹5.00,
// while oldMrpQty 3 contains "Mrp" but ends in "Qty" and stays a plain 3.
it.each([
  ['costJumpAlertBp', 1500, '15%'],
  ['creditLimit', 500, '₹5.00'],
  ['oldMrpQty', 3, '3'],
  ['priceFloor', false, 'No'],
  ['role', 'MANAGER', 'Manager'],
  ['sizes', [6, '7'], '6, 7'],
  ['sizes', [], '—'],
  ['loyalty', { enabled: true }, 'changed'],
  ['dob', '1990-02-01', '01 Feb 1990'],
  ['upiId', 'metro@upi', 'metro@upi'],
])('shows %s = %j as %s', (field, value, shown) => {
  expect(auditDiff({ before: null, after: { [field]: value } })).toMatchObject({
    changes: [{ before: '—', after: shown }],
    otherChange: false,
  });
});

// In order: a field with no label, hidden fields only, null against a missing field, and a
// snapshot that is not a record.
it.each([
  [{ categoryId: 'a' }, { categoryId: 'b' }, true],
  [{ pinHash: 'a', version: 1 }, { pinHash: 'b', version: 2 }, false],
  [{ name: 'Same', note: null }, { name: 'Same' }, false],
  [['a list'], undefined, false],
])('lists nothing for %j to %j', (before, after, otherChange) => {
  expect(auditDiff({ before, after })).toEqual({ changes: [], otherChange });
});
