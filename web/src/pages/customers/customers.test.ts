/*
 * Checks the pure list logic behind the customer pages: due-date buckets, sorting and search of
 * the udhaar list, and the running balances of the khata.
 */
import { expect, test } from 'vitest';
import { khataRows } from './khata/khataRows.ts';
import { shownUdhaarRows, udhaarBucket } from './udhaar/udhaarList.ts';

test('udhaar falls into buckets by its due date, and sorts with the undated last', () => {
  const today = '2026-12-26';
  // The edges of the week: 2 January is seven days after today and still WEEK, 3 January is the
  // eighth day and LATER. Today itself is not overdue.
  const dates = [null, '2027-01-03', '2027-01-02', '2026-12-26', '2026-12-25'];
  expect(dates.map((date) => udhaarBucket(date, today))).toEqual(['NODUE', 'LATER', 'WEEK', 'WEEK', 'OVERDUE']);

  const rows = dates.map((dueDate, index) => ({
    customer: { id: '', name: 'Asha', phone: `98${index}`, city: null, language: null },
    balance: 1,
    dueDate,
    lastDate: today,
  }));
  const shown = (search: string) =>
    shownUdhaarRows(rows, { search, bucket: '', sort: 'due' }, today).map((row) => row.dueDate);
  // The dates above run from undated and latest to earliest, so due order is their reverse. The
  // search ignores case and outer spaces.
  expect(shown(' ASH')).toEqual(dates.toReversed());
  expect(shown('983')).toEqual([today]);
  // The number of a shop in a town begins with 0.
  for (const { customer } of rows) customer.phone = '04842345678';
  expect(shown('0484')).toHaveLength(rows.length);
});

test('the khata keeps a running balance for each account, and knows a cancelled voucher under any chip', () => {
  const blank = {
    date: '',
    createdAt: '',
    refNo: null,
    note: null,
    noteCode: null,
    noteParams: null,
    staffId: '',
    staffName: '',
    reversalOf: null,
    partyId: '',
    dueDate: null,
  };
  // Listed oldest first, while khataRows returns the newest first.
  const entries = (
    [
      ['SALE_CREDIT', 'UDHAAR', 900, 'invoice', 'bill'],
      ['ADVANCE_IN', 'ADVANCE', 500, 'receipt', 'a'],
      ['RECEIPT', 'UDHAAR', -400, 'receipt', 'r'],
      ['REFUND', 'ADVANCE', -100, 'specialOrder', 'order'],
      ['VOUCHER_CANCEL', 'UDHAAR', 400, 'receipt', 'r'],
    ] as const
  ).map(([type, account, amount, refType, refId]) => ({ ...blank, id: type, type, account, amount, refType, refId }));

  // 500 came in and 100 went out, leaving 400. The refund refers to a special order, so it carries
  // no voucher.
  expect(khataRows(entries, 'ADVANCE')).toMatchObject([
    { balance: 400, voucher: null },
    { balance: 500, voucher: { cancelled: false } },
  ]);
  // 900 less 400 is 500, and the cancellation brings it back to 900.
  expect(khataRows(entries, 'UDHAAR')).toMatchObject([
    { balance: 900, voucher: null },
    { balance: 500, voucher: { cancelled: true } },
    { balance: 900 },
  ]);
});
