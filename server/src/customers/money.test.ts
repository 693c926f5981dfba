/*
 * Checks over the API that money taken from customers or given back moves the khata and the cash
 * together, and that a refused request moves neither. The first two tests get their shop from one
 * helper, whose functions all act on the same customer; the third sets up a wholesale party with
 * two bills. Within a test each step builds on the balances left by the one before, so the order
 * of the steps matters.
 */
import { randomUUID } from 'node:crypto';
import type { PostedMoneyVoucher } from '@mirvo/domain/api/customerMoney.ts';
import { istDatePlusDays, todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell, addVoucher } from '#testing/arrange.ts';
import { addParty, addSetArticle, billParty } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';

/**
 * Shared by the tests below. They do not disturb each other because each opens its own shop.
 */
const server = testServer();

async function shopWithDebtor() {
  const shop = await server.openShop();
  const [shoe, customer] = await Promise.all([addArticle(shop), addCustomer(shop)]);
  // The whole 1000_00 goes to one mode: UDHAAR leaves it as a debt, ADVANCE takes it from money
  // paid earlier.
  const bill = (mode: 'UDHAAR' | 'ADVANCE', dueDate?: string) =>
    sell(shop, [shoe.pair()], { customerId: customer.id, payments: [{ mode, amount: 1000_00 }], dueDate });
  // `more` is spread last, so a test can repeat an id or set the account or date. Without it each
  // call has a fresh id and counts as a new voucher.
  const voucher = (kind: string, amount: number, more: object = {}, api: ApiClient = shop) =>
    api.post<PostedMoneyVoucher>(`/customers/${kind}`, {
      id: randomUUID(),
      customerId: customer.id,
      payments: [{ mode: 'CASH', amount }],
      ...more,
    });
  // Reads the day book itself and not an API answer, so it shows what was really booked.
  const cash = () => server.inShop(shop, (books) => moneyBalances(books).CASH);
  return { shop, customer, bill, voucher, cash };
}

test('a payment clears the oldest udhaar, is booked once, and can be cancelled with approval', async () => {
  const { shop, bill, voucher, cash } = await shopWithDebtor();
  const [soon, later] = [istDatePlusDays(3), istDatePlusDays(20)];
  await bill('UDHAAR', soon);
  await bill('UDHAAR', later);

  const id = randomUUID();
  const receipt = await voucher('receipts', 1200_00, { id });
  // The same id sent again brings back the first answer. Booked twice, the cash below would be
  // 2400_00.
  expect(await voucher('receipts', 1200_00, { id })).toEqual(receipt);
  // The 1200_00 pays the earlier bill of 1000_00 in full and 200_00 of the later one, which leaves
  // 800_00 due on the later date.
  expect(await shop.get('/customers/udhaar')).toMatchObject([{ balance: 800_00, dueDate: later }]);
  expect(cash()).toBe(1200_00);

  const cancel = (api: ApiClient) => api.post(`/customers/receipts/${id}/cancel`, { reason: 'Wrong customer' });
  await shop.approved(await shop.addStaff('CASHIER'), cancel);
  // With the receipt reversed both bills are open again, so the earlier due date is back.
  expect(await shop.get('/customers/udhaar')).toMatchObject([{ balance: 2000_00, dueDate: soon }]);
  expect(cash()).toBe(0);
  // The status is checked before approval is asked for, so a second cancel fails with this code.
  expect((await failureOf(cancel(shop))).code).toBe('ALREADY_CANCELLED');

  // What has no date is due at once.
  await bill('UDHAAR');
  // The two reopened bills and this one make 3000_00. Both known dates are still to come, so the
  // undated debt comes first and the row has no due date.
  expect(await shop.get('/customers/udhaar')).toMatchObject([{ balance: 3000_00, dueDate: null }]);
});

test('refuses money that the balances or the law do not allow, and books nothing of it', async () => {
  const { shop, customer, bill, voucher, cash } = await shopWithDebtor();
  const advanceId = randomUUID();
  await voucher('advances', 1500_00, { id: advanceId });
  await bill('ADVANCE');
  const cashier = await shop.addStaff('CASHIER');
  // Together with the 1500_00 of cash taken above this makes exactly 2_00_000_00, so the limit is
  // already broken when it is reached, not only when it is passed.
  const tooMuch = 1_98_500_00;
  const payments = [{ mode: 'CASH' as const, amount: tooMuch }];
  const repair = { id: randomUUID(), customerId: customer.id };

  // Each attempt is a function, so it starts only after the one before it was refused. The bill
  // has used 1000_00 of the advance: 500_00 is left, which 500_01 exceeds by the smallest step.
  for (const [code, attempt] of [
    ['RECEIPT_EXCEEDS_UDHAAR', () => voucher('receipts', 1)],
    ['REFUND_EXCEEDS_BALANCE', () => voucher('refunds', 500_01)],
    ['REFUND_EXCEEDS_BALANCE', () => voucher('refunds', 1, { account: 'CREDIT_NOTE' })],
    ['FORBIDDEN', () => voucher('refunds', 1, {}, cashier)],
    ['CASH_LIMIT_269ST', () => voucher('advances', tooMuch)],
    ['CASH_LIMIT_269ST', () => addVoucher(shop, { amount: tooMuch, payments, customerPhone: customer.phone })],
    [
      'CASH_LIMIT_269ST',
      () => shop.post('/repair', { ...repair, services: [{ name: 'New sole', charge: tooMuch }], advance: payments }),
    ],
    ['DATE_IN_FUTURE', () => voucher('advances', 1, { date: istDatePlusDays(1) })],
    ['RECEIPT_ALREADY_USED', () => shop.post(`/customers/receipts/${advanceId}/cancel`, { reason: 'Mistake' })],
  ] as const)
    expect((await failureOf(attempt())).code).toBe(code);

  expect(cash()).toBe(1500_00);
  await voucher('refunds', 500_00);
  // The list must match in length too, so an entry left by a refused attempt would fail here.
  // Refunding exactly what is left is allowed.
  expect(await shop.get(`/customers/${customer.id}/ledger`)).toMatchObject({
    entries: [{ type: 'ADVANCE_IN' }, { type: 'ADVANCE_USED' }, { type: 'REFUND', refType: 'payment' }],
    balances: { ADVANCE: 0 },
  });
});

test('a party that pays its newest bill by name is still late with the older one', async () => {
  const shop = await server.openShop();
  const [shoe, party] = await Promise.all([addSetArticle(shop), addParty(shop)]);
  const [soon, later] = [istDatePlusDays(2), istDatePlusDays(30)];
  const older = await billParty(shop, party, [shoe.inSets(1)], { dueDate: soon });
  const { id: invoiceId, total: amount } = await billParty(shop, party, [shoe.inSets(1)], { dueDate: later });
  await shop.post('/wholesale/receipts', {
    id: randomUUID(),
    customerId: party.id,
    date: todayIst(),
    payments: [{ mode: 'CASH', amount }],
    allocations: [{ invoiceId, amount }],
  });

  // The due date tells which bill is still open. Without the allocation the money would have gone
  // to the older one first.
  expect(await shop.get('/customers/udhaar')).toMatchObject([{ balance: older.total, dueDate: soon }]);
  // Three days from now the older bill is a day late and the other is not yet due, so all that is
  // owed is overdue.
  expect(await shop.get('/reports/udhaar-ageing', { asOf: istDatePlusDays(3) })).toMatchObject({
    totals: { balance: older.total, overdue: older.total },
  });
});
