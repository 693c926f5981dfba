import type { Expense } from '@mirvo/domain/api/accounts.ts';
import { collection } from '#core/collection.ts';

export const expenses = collection<Expense>('expenses', { what: 'expense', indexes: ['date'] });

/** The day-book lines that the bank's statement has shown, under the line's id. */
export const clearedEntries = collection<{ id: string; on: string; statementRef: string | null }>('clearedEntries');
