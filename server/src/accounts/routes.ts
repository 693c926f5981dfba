/*
 * Connects the accounts endpoints with the functions that do the work. Each route names the right
 * it needs and, where it takes input, the schema for it, so the handlers only pass the shop and
 * the parsed values on. The rules about money, such as which transfers or dates are refused, are
 * left to those functions.
 */
import {
  cashTransfer,
  dateQuery,
  dayBookQuery,
  expenseRequest,
  openingBalancesRequest,
  periodQuery,
  reconcileRequest,
  unreconciledQuery,
  type CashInHand,
  type DayBook,
} from '@mirvo/domain/api/accounts.ts';
import { reasonRequest } from '@mirvo/domain/api/fields.ts';
import { get, post, put } from '#core/route.ts';
import { reconcile, transferMoney, unreconciled } from './bank.ts';
import { addExpense, cancelExpense } from './expenses.ts';
import { balancesAtEnd, dayBookRow, listOpeningBalances, moneyBook, setOpeningBalances } from './moneyBook.ts';
import { expenses } from './records.ts';

// The book holds whole day-book entries, which are cut down here to the members of a row. The
// balances and totals go out as they are.
get('/accounts/daybook', { right: ['daybook', 'view'], query: dayBookQuery }, ({ shop, query }): DayBook => {
  const { rows, ...balances } = moneyBook(shop, query, query.mode);
  return { rows: rows.map(dayBookRow), ...balances };
});
get('/accounts/cash-in-hand', { right: ['daybook', 'view'], query: dateQuery }, ({ shop, query }): CashInHand => ({
  cash: balancesAtEnd(shop, query.date).CASH,
}));
// `once` belongs with the id that the caller sends along: a transfer repeated with the same id
// must not move the money again.
post('/accounts/transfer', { right: ['daybook', 'create'], body: cashTransfer, once: true }, ({ shop, body }) =>
  transferMoney(shop, body),
);

// Cancelled expenses are listed here as well, unlike in `standingExpenses`, which is meant for
// adding up.
get('/accounts/expenses', { right: ['expenses', 'view'], query: periodQuery }, ({ shop, query }) =>
  expenses.list(shop, { where: { date: query }, orderBy: '-date', newestFirst: true }),
);
post('/accounts/expenses', { right: ['expenses', 'create'], body: expenseRequest, once: true }, ({ shop, body }) =>
  addExpense(shop, body),
);
post(
  '/accounts/expenses/:id/cancel',
  { right: ['expenses', 'delete'], body: reasonRequest },
  ({ shop, params, body }) => cancelExpense(shop, params.id, body.reason),
);

get('/accounts/opening', { right: ['settings', 'view'] }, ({ shop }) => listOpeningBalances(shop));
put('/accounts/opening', { right: ['settings', 'edit'], body: openingBalancesRequest }, ({ shop, body }) =>
  setOpeningBalances(shop, body.rows),
);

get('/accounts/bank/unreconciled', { right: ['daybook', 'view'], query: unreconciledQuery }, ({ shop, query }) =>
  unreconciled(shop, query.upTo),
);
post('/accounts/bank/reconcile', { right: ['daybook', 'edit'], body: reconcileRequest }, ({ shop, body }) =>
  reconcile(shop, body),
);
