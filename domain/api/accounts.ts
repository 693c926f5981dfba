/*
 * Describes what the accounts screens and the server exchange: queries by day or period, the day
 * book, expenses, transfers, opening balances and bank reconciliation. The schemas check what
 * comes in, and the request types are derived from them, so a changed field changes both.
 */
import { z } from 'zod';
import { PAYMENT_MODES, type PaymentMode } from '../paymentModes.ts';
import {
  bookDate,
  dateRange,
  id,
  isoDate,
  optionalText,
  orNull,
  ownId,
  paise,
  requiredText,
  storedFile,
} from './fields.ts';
import type { DayBookEntry } from './journals.ts';
import type { Sent } from './sent.ts';

const mode = z.enum(PAYMENT_MODES);

/**
 * A period of a single day is valid, as both ends may be equal.
 */
export const periodQuery = dateRange.refine(({ from, to }) => from <= to);
export const dateQuery = z.object({ date: isoDate });

/**
 * The extension keeps the check on the order of the dates.
 */
export const dayBookQuery = periodQuery.safeExtend({ mode: mode.optional() });

export interface MoneyFlow {
  in: number;
  out: number;
}

/**
 * The row type below is picked from this list, so a member added or removed here changes the type
 * too.
 */
export const DAY_BOOK_ROW_MEMBERS = [
  'id',
  'date',
  'createdAt',
  'mode',
  'direction',
  'amount',
  'category',
  'note',
  'partyName',
  'customerId',
  'refType',
  'refId',
  'refNo',
  'txnRef',
  'reversalOf',
] as const;

export type DayBookRow = Sent<
  Pick<DayBookEntry, (typeof DAY_BOOK_ROW_MEMBERS)[number]>,
  'note' | 'partyName' | 'customerId' | 'refType' | 'refId' | 'refNo' | 'txnRef' | 'reversalOf'
>;

export interface DayBook {
  rows: DayBookRow[];
  /** Before the first day and after the last. */
  opening: Record<PaymentMode, number>;
  closing: Record<PaymentMode, number>;
  /** Only the modes in which money moved. */
  totals: Partial<Record<PaymentMode, MoneyFlow>>;
}

export interface CashInHand {
  cash: number;
}

export const expenseRequest = z.object({
  id,
  /** The expense head, as its text. */
  category: requiredText(40),
  amount: paise.min(1),
  mode,
  note: optionalText(200),
  receiptFile: orNull(storedFile),
  date: bookDate.optional(),
});
export type ExpenseRequest = z.input<typeof expenseRequest>;

/**
 * An expense may be sent without a date, but the stored one always has it.
 */
export interface Expense extends z.output<typeof expenseRequest> {
  number: string;
  date: string;
  staffName: string;
  cancelled: boolean;
}

export const cashTransfer = z.object({
  id: ownId,
  from: mode,
  to: mode,
  amount: paise,
  note: optionalText(200),
  date: bookDate.optional(),
});
/**
 * The intersection makes the id compulsory for callers, whatever the schema itself would accept.
 */
export type CashTransfer = z.input<typeof cashTransfer> & { id: string };

const openingBalanceRow = z.object({
  kind: z.enum(['CASH', 'BANK']),
  /** An empty drawer is told as well. */
  amount: paise,
  /** The money is counted before this day's entries. */
  date: bookDate,
  bankAccountId: id.optional(),
});
export type OpeningBalanceRow = z.infer<typeof openingBalanceRow>;
export type SentOpeningBalance = Sent<OpeningBalanceRow, 'bankAccountId'>;

export const openingBalancesRequest = z.object({ rows: z.array(openingBalanceRow).max(50) });

export const unreconciledQuery = z.object({ upTo: isoDate });

export interface Unreconciled {
  rows: DayBookRow[];
  /** By bank mode, at the start of the day asked for. */
  bookBalance: Partial<Record<PaymentMode, number>>;
}

/**
 * An empty selection is refused, and one request takes at most 20,000 entries.
 */
export const reconcileRequest = z.object({
  ids: z.array(id).min(1).max(20_000),
  on: bookDate,
  statementRef: optionalText(60),
});
export type ReconcileRequest = z.input<typeof reconcileRequest>;
