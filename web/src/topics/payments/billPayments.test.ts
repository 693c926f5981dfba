import type { PreviewCustomer } from '@mirvo/domain/api/sales.ts';
import { describe, expect, it } from 'vitest';
import {
  allowedModes,
  applyVoucher,
  type BillPaymentRow,
  fillRest,
  newBillPaymentRow as row,
  paymentBalance,
  paymentWarnings,
  proposePayment,
  toPayments,
  withProposal,
} from './billPayments.ts';

const TOTAL = 50000;
const customer: PreviewCustomer = {
  id: 'c1',
  balances: { UDHAAR: 0, ADVANCE: 10000, CREDIT_NOTE: 0 },
  loyalty: { enabled: true, balance: 300, maxRedeemable: 120, redeemPaisePerPoint: 100 },
};
const amounts = (rows: BillPaymentRow[]) => rows.map(({ mode, amount }) => `${mode} ${amount}`);

describe('a payment of Rs 500', () => {
  it.each<[BillPaymentRow[], number, string[]]>([
    [[row('CASH', 60000)], 10000, []],
    [[row('CASH', 20000), row('CARD', 40000)], 10000, []],
    [[row('UPI', 60000)], 0, ['excess']],
    [[row('CASH', 5000), row('UPI', 60000)], 5000, ['excess']],
    [[row('CASH', 49999), row('UPI')], 0, ['short']],
    [[row('ADVANCE', 10001), row('CREDIT_NOTE', 1)], 0, ['short', 'overAdvance', 'overCreditNote']],
    [[row('LOYALTY', 12000), row('CASH', 38000)], 0, []],
    [[row('LOYALTY', 12100), row('CASH', 37900)], 0, ['pointsBad']],
    [[row('LOYALTY', 345), row('CASH', 49655)], 0, ['pointsBad']],
    [[row('VOUCHER', TOTAL)], 0, ['voucherCode']],
  ])('gives change from cash only, and warns of what does not add up (%#)', (rows, change, warnings) => {
    expect(paymentBalance(rows, TOTAL).change).toBe(change);
    expect(paymentWarnings(rows, TOTAL, customer).map((warning) => warning.kind)).toEqual(warnings);
  });

  it('fills the rest: a proposal stays for what a balance leaves, typed amounts stay, a full bill is left alone', () => {
    const withPoints = fillRest(proposePayment('CASH'), TOTAL, 'LOYALTY', 12000);
    expect(amounts(withProposal(withPoints, TOTAL))).toEqual(['LOYALTY 12000', 'CASH 38000']);
    const withUdhaar = fillRest([...withPoints, row('UPI'), row('UDHAAR', 1)], TOTAL, 'UDHAAR');
    expect(amounts(withProposal(withUdhaar, TOTAL))).toEqual(['LOYALTY 12000', 'UDHAAR 38000']);
    const full = [row('CASH', TOTAL)];
    expect(fillRest(full, TOTAL, 'ADVANCE', 10000)).toBe(full);

    // Udhaar is only what nothing else pays, or cash that comes later would be handed back as change.
    const withCash = fillRest([...withUdhaar, row('CASH', 5000)], TOTAL, 'ADVANCE', 10000);
    expect(amounts(withProposal(withCash, TOTAL))).toEqual([
      'LOYALTY 12000',
      'CASH 5000',
      'ADVANCE 10000',
      'UDHAAR 23000',
    ]);

    // Cash that was counted is all there is.
    expect(amounts(fillRest([row('CASH', 5000)], TOTAL, 'ADVANCE', 10000))).toEqual(['CASH 5000', 'ADVANCE 10000']);

    const wronglyChosen = [{ ...row('ADVANCE', TOTAL), proposed: true }];
    const corrected = withProposal(fillRest(wronglyChosen, TOTAL, 'ADVANCE', 10000), TOTAL);
    expect(amounts(corrected)).toEqual(['ADVANCE 10000', 'CASH 40000']);
    expect(amounts(fillRest(corrected, TOTAL, 'CREDIT_NOTE', 60000))).toEqual(['ADVANCE 10000', 'CREDIT_NOTE 40000']);
  });

  it.each([
    [[row('CASH', 10000)], ['CASH 10000', 'VOUCHER 20000']],
    [[row('CASH', 45000)], ['CASH 45000', 'VOUCHER 5000']],
    [[row('CASH', 60000)], ['CASH 60000', 'VOUCHER 0']],
    [proposePayment('CASH'), ['CASH 30000', 'VOUCHER 20000']],
  ])('lets a voucher of Rs 200 pay what has not been typed elsewhere (%#)', (others, paid) => {
    const voucher = row('VOUCHER', 99);
    const rows = applyVoucher([...others, voucher], TOTAL, voucher, { code: 'GV01', balance: 20000 });
    expect(rows[1]?.code).toBe('GV01');
    expect(amounts(withProposal(rows, TOTAL))).toEqual(paid);
  });

  it('leaves a voucher alone whose code was changed before the answer for the last one came', () => {
    const asked = { ...row('VOUCHER'), code: 'GV01' };
    const rows = [{ ...asked, code: 'GV02' }];
    expect(applyVoucher(rows, TOTAL, asked, { code: 'GV01', balance: 20000 })).toBe(rows);
  });
});

it('offers balances, points and vouchers only online', () => {
  expect(allowedModes(customer, true, true).slice(5)).toEqual(['UDHAAR', 'ADVANCE', 'LOYALTY', 'VOUCHER']);
  expect(allowedModes(customer, false, true).slice(5)).toEqual(['UDHAAR']);
  expect(allowedModes(null, true, false).slice(5)).toEqual(['VOUCHER']);
});

it('sends the rows that hold money, each with only the details of its mode', () => {
  const typed = { txnRef: ' 77 ', bankAccountId: 'b1', code: ' gv01 ' };
  const rows = [row('CASH', 1), row('UPI', 2), row('VOUCHER', 3), row('CARD', 0), row('BANK')];
  expect(toPayments(rows.map((each) => ({ ...each, ...typed })))).toEqual([
    { mode: 'CASH', amount: 1, txnRef: null, bankAccountId: null, code: null },
    { mode: 'UPI', amount: 2, txnRef: '77', bankAccountId: 'b1', code: null },
    { mode: 'VOUCHER', amount: 3, txnRef: null, bankAccountId: null, code: 'GV01' },
  ]);
});
