/*
 * Drives the accounts endpoints against a test server whose clock stands at a fixed morning, so
 * that the days before and after `TODAY` are known. Each test opens a shop of its own, books money
 * in it, and reads back the day book, the cash in hand or the bank lines that still wait.
 */
import { randomUUID } from 'node:crypto';
import type { DayBook, Expense, Unreconciled } from '@mirvo/domain/api/accounts.ts';
import { expect, it } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();
const TODAY = '2026-06-10';

function openShop() {
  server.setClock(`${TODAY}T06:00:00Z`);
  return server.openShop();
}

const expenseOf = (fields: object = {}) => ({
  id: randomUUID(),
  category: 'Rent',
  amount: 300_00,
  mode: 'CASH',
  ...fields,
});

it('balances by mode over any range, and books a repeated transfer or expense once', async () => {
  const shop = await openShop();
  const shoe = await addArticle(shop);
  const date = '2026-06-05';
  // What was booked before is part of the balance that is entered.
  for (const mode of ['CASH', 'BANK', 'UPI'])
    await shop.post('/accounts/expenses', expenseOf({ mode, date: '2026-06-03' }));
  // There is no row for UPI, yet its 300 spent on 3 June must vanish too: the BANK row stands for
  // all the money in the bank.
  await shop.put('/accounts/opening', {
    rows: [
      { kind: 'CASH', amount: 5000_00, date },
      { kind: 'BANK', amount: 9000_00, date },
    ],
  });
  await sell(shop, [shoe.pair()]);
  await sell(shop, [shoe.pair()], { payments: [{ mode: 'UPI', amount: 1000_00 }] });
  const [expense, deposit] = [
    expenseOf({ date: '2026-06-09' }),
    { id: randomUUID(), from: 'CASH', to: 'BANK', amount: 2000_00 },
  ];
  // The second round sends the same ids. Were it booked again, CASH would close at 1400 instead of
  // 3700.
  for (let attempt = 0; attempt < 2; attempt++) {
    await shop.post('/accounts/expenses', expense);
    await shop.post('/accounts/transfer', deposit);
  }

  // From 1 June the entered 5000 is a line within the range, from 5 June it is the opening itself,
  // and by 10 June the expense of the 9th has taken 300 off it.
  for (const [from, openingCash] of [
    ['2026-06-01', 0],
    [date, 5000_00],
    [TODAY, 4700_00],
  ] as const) {
    const { opening, totals, closing } = await shop.get<DayBook>('/accounts/daybook', { from, to: TODAY });
    expect(opening.CASH).toBe(openingCash);
    // CASH is 5000 plus a sale of 1000, less the expense of 300 and the 2000 taken to the bank,
    // which lift BANK from 9000 to 11,000.
    expect(closing).toMatchObject({ CASH: 3700_00, UPI: 1000_00, BANK: 11_000_00 });
    for (const mode of ['CASH', 'UPI', 'BANK'] as const)
      expect(opening[mode] + (totals[mode]?.in ?? 0) - (totals[mode]?.out ?? 0)).toBe(closing[mode]);
  }
});

it('undoes a cancelled expense on its own day, once', async () => {
  const shop = await openShop();
  const { id } = await shop.post<Expense>('/accounts/expenses', expenseOf({ date: '2026-06-09' }));
  const cancel = () => shop.post(`/accounts/expenses/${id}/cancel`, { reason: 'Entered twice' });
  await cancel();
  expect((await failureOf(cancel())).code).toBe('ALREADY_CANCELLED');
  // Expense and reversal meet on 9 June. A reversal dated today would leave that day at -300.
  expect(await shop.get('/accounts/cash-in-hand', { date: '2026-06-09' })).toEqual({ cash: 0 });
});

// The category `other` comes without a note, 11 June is the day after the clock's, and the
// transfer leads from UPI back to UPI.
it.each([
  ['/accounts/expenses', expenseOf({ category: 'other' }), 'VALIDATION'],
  ['/accounts/expenses', expenseOf({ date: '2026-06-11' }), 'DATE_IN_FUTURE'],
  ['/accounts/transfer', { id: 't', from: 'UPI', to: 'UPI', amount: 100 }, 'TRANSFER_INVALID'],
])('refuses %s with %j as %s', async (path, body, code) => {
  const shop = await openShop();
  expect((await failureOf(shop.post(path, body))).code).toBe(code);
});

it('lists bank lines until they are marked as cleared', async () => {
  const shop = await openShop();
  for (const fields of [{ mode: 'UPI', date: '2026-06-09' }, { mode: 'CARD' }, { mode: 'CASH' }])
    await shop.post('/accounts/expenses', expenseOf(fields));
  const waiting = () => shop.get<Unreconciled>('/accounts/bank/unreconciled', { upTo: TODAY });
  const { rows, bookBalance } = await waiting();
  // The balance is that at the start of the day, so the card expense, which is dated today, is not
  // in it yet.
  expect(bookBalance).toEqual({ UPI: -300_00, CARD: 0, BANK: 0, CHEQUE: 0 });
  await shop.post('/accounts/bank/reconcile', { ids: [rows[0]?.id], on: TODAY });
  // Rows come by date, so the one marked was the UPI line of the 9th. The cash expense was not
  // listed in the first place.
  expect((await waiting()).rows.map(({ mode }) => mode)).toEqual(['CARD']);
});
