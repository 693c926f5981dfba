/*
 * Records what the shop spends, and undoes it. An expense is kept twice, as a record with its
 * number and as an outgoing line in the day book, and both are tied together by the reference that
 * `sourceOf` builds. Cancelling books a reversal under that reference and flags the record instead
 * of removing it, so whoever adds up expenses has to pass over the cancelled ones, as the reading
 * functions here do.
 */
import type { Expense, ExpenseRequest } from '@mirvo/domain/api/accounts.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { isOtherExpenseHead } from '@mirvo/domain/expenseHeads.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, reversePayments, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { expenses } from './records.ts';

const sourceOf = ({ id, number, date }: Expense): JournalSource => ({
  refType: 'expense',
  refId: id,
  refNo: number,
  date,
});

export function addExpense(shop: ShopContext, request: ExpenseRequest): Expense {
  const { id, category, amount, mode, note = null, receiptFile = null, date = shop.today } = request;
  // An empty note counts as no note.
  if (isOtherExpenseHead(category) && !note) throw refusal('VALIDATION', { field: 'note' });
  // Drawn after the check above, so that a request refused there uses up no number.
  const { number } = takeNumber(shop, 'EXP', { date });
  const expense = expenses.insert(shop, {
    id,
    number,
    date,
    category,
    amount,
    mode,
    note,
    receiptFile,
    staffName: shop.staff.name,
    cancelled: false,
  });
  const source = { ...sourceOf(expense), note: note ? `${category}: ${note}` : category };
  bookPayments(shop, source, { direction: 'OUT', category: 'EXPENSE', payments: [{ mode, amount }] });
  audit(shop, 'EXPENSE_ADD', { number, category, amount }, { entityId: id });
  return expense;
}

/** A cancelled expense was never paid, so it is undone on its own day, which must be open to whoever cancels. */
export function cancelExpense(shop: ShopContext, id: string, reason: string): Expense {
  const expense = expenses.get(shop, id);
  // Checked before anything is booked, so that a second attempt reverses nothing.
  if (expense.cancelled) throw refusal('ALREADY_CANCELLED');
  reversePayments(shop, { ...sourceOf(expense), note: reason });
  audit(shop, 'EXPENSE_CANCEL', { category: expense.category, amount: expense.amount, reason }, { entityId: id });
  return expenses.update(shop, id, { cancelled: true });
}

export const standingExpenses = (shop: ShopContext, { from, to }: DateRange) =>
  expenses.list(shop, { where: { date: { from, to }, cancelled: false } });

/** The largest first. */
export function expensesByHead(shop: ShopContext, period: DateRange) {
  // Two expenses for Rent of 300 and 200 and one for Tea of 50 give Rent with count 2 and amount
  // 500, then Tea with 50.
  return Array.from(
    Map.groupBy(standingExpenses(shop, period), (expense) => expense.category),
    ([head, own]) => ({ head, count: own.length, amount: totalOf(own) }),
  ).toSorted((a, b) => b.amount - a.amount);
}
