/*
 * Notes the money side of the sample month in the diary: opening balances, then expenses, spare
 * cash taken to the bank, one reconciliation and a count of the drawer on each past evening.
 * Nothing is posted while planning. The sums to bank and to count are read from the books when an
 * entry runs, so its hour decides which sales they include.
 */
import { randomUUID } from 'node:crypto';
import { expenseRequest } from '@mirvo/domain/api/accounts.ts';
import { closeDayRequest } from '@mirvo/domain/api/dayClose.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { reconcile, transferMoney } from '#accounts/bank.ts';
import { addExpense } from '#accounts/expenses.ts';
import { balancesAtEnd, setOpeningBalances } from '#accounts/moneyBook.ts';
import { dayBook } from '#core/dayBook.ts';
import { closeDay } from '#dayClose/closeDay.ts';
import { CLOSES, daysAgoBetween, MONTH } from '../diary.ts';
import type { Sample } from '../sample.ts';

const CASH_FLOAT = 20_000_00;

const EXPENSES: [head: string, rupees: number, PaymentMode, daysAgo: number[]][] = [
  ['Rent', 22_000, 'BANK', [25]],
  ['Salary', 28_000, 'BANK', [24]],
  ['Electricity', 4180, 'BANK', [18]],
  ['Phone & internet', 799, 'BANK', [12]],
  ['Packing', 1450, 'CASH', [21, 6]],
  ['Transport', 350, 'CASH', [23, 17, 5]],
  ['Tea & snacks', 120, 'CASH', daysAgoBetween(MONTH, 0, 2)],
];

/** What the drawer was short or over, by days ago. */
const MISCOUNTS: Record<number, number> = { 14: 20_00, 6: -50_00 };

export function planAccounts({ on }: Sample): void {
  // The day before trading begins, so that the first expense and the first count have a balance to
  // start from.
  on(MONTH + 1, 10, (shop) =>
    setOpeningBalances(shop, [
      { kind: 'CASH', amount: CASH_FLOAT, date: shop.today },
      { kind: 'BANK', amount: 3_50_000_00, date: shop.today },
    ]),
  );

  for (const [category, rupees, mode, days] of EXPENSES)
    for (const daysAgo of days)
      on(daysAgo, 16, (shop) =>
        addExpense(shop, expenseRequest.parse({ id: randomUUID(), category, amount: rupees * 100, mode })),
      );

  for (const daysAgo of daysAgoBetween(MONTH - 4, 1, 4))
    on(daysAgo, 14, (shop) => {
      // Whole thousands above the float: 47,350 rupees in the drawer sends 27,000 to the bank and
      // leaves 20,350. A drawer below the float gives a negative sum, which is skipped.
      const amount = Math.floor((balancesAtEnd(shop, shop.today).CASH - CASH_FLOAT) / 1000_00) * 1000_00;
      if (amount > 0) transferMoney(shop, { id: randomUUID(), from: 'CASH', to: 'BANK', amount, note: null });
    });

  on(7, 10, (shop) => {
    const banked = dayBook.list(shop, { where: { mode: { not: 'CASH' }, date: { below: shop.today } } });
    reconcile(shop, { ids: banked.map(({ id }) => id), on: shop.today, statementRef: null });
  });

  // Stops at yesterday, so today's drawer stays open. A quarter past closing comes after the last
  // visitor.
  for (const daysAgo of daysAgoBetween(MONTH, 1))
    on(daysAgo, CLOSES + 0.25, (shop) => {
      const countedCash = balancesAtEnd(shop, shop.today).CASH + (MISCOUNTS[daysAgo] ?? 0);
      closeDay(shop, closeDayRequest.parse({ date: shop.today, countedCash }));
    });
}
