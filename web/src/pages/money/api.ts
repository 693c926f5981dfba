/*
 * Describes the reads of the money pages as query options and their writes as plain requests. The
 * first part of a query key decides what a refresh reaches: cash in hand and the unreconciled list
 * sit under 'daybook', so refreshing that prefix covers them along with the day book itself. The
 * writes do not touch the cache, which leaves refreshing to their callers.
 */
import type {
  CashInHand,
  CashTransfer,
  DayBook,
  Expense,
  ExpenseRequest,
  OpeningBalanceRow,
  ReconcileRequest,
  SentOpeningBalance,
  Unreconciled,
} from '@mirvo/domain/api/accounts.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { keepPreviousData, queryOptions } from '@tanstack/react-query';
import { knowsAdditions } from '#platform/booksState.ts';
import { apiGet, apiPost, apiPut } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { WITH_OWN_ID } from '#platform/transport.ts';

export type ModeChoice = PaymentMode | 'ALL';

/**
 * Two key prefixes, for refreshing the expense lists and everything under the day book together.
 */
export const EXPENSE_KEYS = [['expenses'], ['daybook']];

/**
 * Range and mode are all part of the key, so each combination is cached by itself. The last answer
 * stays on screen while the next one loads.
 */
export const dayBookQuery = ({ from, to }: DateRange, mode: ModeChoice) =>
  queryOptions({
    queryKey: ['daybook', from, to, mode],
    // 'ALL' exists only as a choice on this side and is not sent as a mode.
    queryFn: () => apiGet<DayBook>('/accounts/daybook', { from, to, mode: mode === 'ALL' ? undefined : mode }),
    placeholderData: keepPreviousData,
  });

/**
 * Keeps no earlier answer as a placeholder, so the figure of one date is not shown under another
 * while loading.
 */
export const cashInHandQuery = (date: string) =>
  queryOptions({
    queryKey: ['daybook', 'cash-in-hand', date],
    queryFn: () => apiGet<CashInHand>('/accounts/cash-in-hand', { date }),
  });

export const expensesQuery = ({ from, to }: DateRange) =>
  queryOptions({
    queryKey: ['expenses', from, to],
    queryFn: () => apiGet<Expense[]>('/accounts/expenses', { from, to }),
    placeholderData: keepPreviousData,
  });

/**
 * A constant, as nothing in it varies. The opening balances page uses it to load, to invalidate
 * after saving and to read again for its confirmation dialog.
 */
export const openingBalancesQuery = queryOptions({
  queryKey: ['opening'],
  queryFn: () => apiGet<SentOpeningBalance[]>('/accounts/opening'),
});

export const unreconciledQuery = (upTo: string) =>
  queryOptions({
    queryKey: ['daybook', 'unreconciled', upTo],
    queryFn: () => apiGet<Unreconciled>('/accounts/bank/unreconciled', { upTo }),
  });

export const addExpense = (request: ExpenseRequest) => apiPost('/accounts/expenses', request);
export const cancelExpense = (id: string, reason: string) => apiPost(path`/accounts/expenses/${id}/cancel`, { reason });
export const transferMoney = (request: CashTransfer) => apiPost('/accounts/transfer', request, WITH_OWN_ID);
/** Another server might refuse all of them for one of 0. */
export const saveOpeningBalances = (rows: OpeningBalanceRow[]) =>
  apiPut('/accounts/opening', { rows: rows.filter(({ amount }) => amount !== 0 || knowsAdditions()) });
export const reconcile = (request: ReconcileRequest) => apiPost('/accounts/bank/reconcile', request);
