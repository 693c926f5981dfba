/*
 * Checks two pieces of the customer pages as plain functions, without rendering or fetching: which
 * size and measuring date an edited family member sends, and what the school order sheet prints
 * with and without costs.
 */
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import { expect, test } from 'vitest';
import { schoolOrderSheetHtml } from '#topics/print/slip/schoolOrderSheet.ts';
import { memberBody, memberForm } from './family/memberForm.ts';

/**
 * The saved member that the edits start from; a typed size is news only when it differs from '9C'.
 */
const ISHAN: FamilyMember = {
  id: 'm',
  customerId: 'c',
  name: 'Ishan',
  relation: null,
  gender: null,
  fit: null,
  isChild: true,
  dob: null,
  ageYears: null,
  sizeUk: '9C',
  measuredOn: '2026-01-01',
  notes: null,
  history: [],
};

// Each row gives what is typed over the untouched form, then the size and date expected in the
// request. A blanked size holds back the date too.
test.each([
  [{}, [undefined, undefined]],
  [{ sizeUk: '10C' }, ['10C', undefined]],
  [{ measuredOn: '2026-06-01' }, [undefined, '2026-06-01']],
  [{ sizeUk: ' ', measuredOn: '2026-06-01' }, [undefined, undefined]],
])('a member edited with %j is measured as %j', (typed, sent) => {
  const { sizeUk, measuredOn } = memberBody({ ...memberForm(ISHAN), ...typed }, ISHAN);
  expect([sizeUk, measuredOn]).toEqual(sent);
});

test('the order sheet escapes what was typed, and prints costs only when asked to', () => {
  // Amounts are in paise: 500_00 prints as ₹500.00.
  const line = {
    articleNo: 'S1',
    name: '<i>',
    colour: 'Black',
    supplierName: null,
    sizes: [{ size: '7', qty: 3 }],
    pairs: 3,
    cost: 500_00,
    value: 1500_00,
  };
  const sheet = {
    school: { name: '<script>', contactName: null, phone: null },
    season: null,
    date: '2026-12-26',
    lines: [line],
    pairs: 3,
    value: 1500_00,
  };
  const print = (withCosts: boolean) => schoolOrderSheetHtml(sheet, { name: 'Shop' }, 'en', withCosts);
  expect(print(true)).toContain('Rate ₹500.00 · Value ₹1,500.00');
  expect(print(false)).not.toMatch(/₹|<script>|<i>/);
});
