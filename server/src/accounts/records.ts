import type { Expense, OpeningBalanceRow } from '@mirvo/domain/api/accounts.ts';
import { collection } from '#core/collection.ts';

export const expenses = collection<Expense>('expenses', { what: 'expense', indexes: ['date'] });

/** Kept apart from the day book, whose lines never change, because they may be corrected at any time. */
export const openingBalances = collection<OpeningBalanceRow & { id: string; createdAt: string }>('openingBalances');

/** The day-book lines that the bank's statement has shown, under the line's id. */
export const clearedEntries = collection<{ id: string; on: string; statementRef: string | null }>('clearedEntries');
