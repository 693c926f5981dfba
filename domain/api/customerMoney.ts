/*
 * Checks money that a customer hands over or gets back on account, and types the vouchers, ledger
 * and dues that follow from it. `moneyInRequest` names no customer; `moneyVoucherRequest` adds
 * one. The posted voucher is answered with the balances after it, so a caller can show them
 * without asking again.
 */
import { z } from 'zod';
import { REFUND_ACCOUNTS, type MoneyVoucherKind } from '../customers.ts';
import type { Customer, CustomerBalances } from './customers.ts';
import { bookDate, id, optionalText } from './fields.ts';
import type { ActivityParams, CustomerLedgerEntry } from './journals.ts';
import { payment, type Payment } from './payments.ts';

/** Money handed over on account, today unless a date is given. */
export const moneyInRequest = z.object({
  id,
  payments: z.array(payment).min(1).max(10),
  note: optionalText(200).optional(),
  date: bookDate.optional(),
});
export type MoneyInRequest = z.infer<typeof moneyInRequest>;

/** Only a refund reads `account`. */
export const moneyVoucherRequest = moneyInRequest.extend({
  customerId: id,
  account: z.enum(REFUND_ACCOUNTS).optional(),
});
/**
 * The kind of voucher is not part of the request, so the schema cannot require `account` for a
 * refund; the type leaves it optional for all kinds.
 */
export type MoneyVoucherRequest = z.infer<typeof moneyVoucherRequest>;

export interface MoneyVoucher {
  kind: MoneyVoucherKind;
  number: string;
  date: string;
  customer: Pick<Customer, 'name' | 'phone'>;
  payments: Payment[];
  total: number;
  note?: string | null;
  noteCode?: string | null;
  noteParams?: ActivityParams | null;
  staffName?: string | null;
}

export interface PostedMoneyVoucher extends Pick<MoneyVoucher, 'number' | 'date' | 'payments' | 'total'> {
  /** After this voucher. */
  balances: CustomerBalances;
}

export interface CustomerLedger {
  /** Oldest first. */
  entries: CustomerLedgerEntry[];
  /**
   * May be missing or null, unlike in `PostedMoneyVoucher`, so a reader must allow for a ledger
   * with entries alone.
   */
  balances?: CustomerBalances | null;
}

export interface UdhaarRow {
  customer: Pick<Customer, 'id' | 'name' | 'phone' | 'altPhone' | 'city' | 'language'>;
  balance: number;
  /** The earliest among the amounts still unpaid. */
  dueDate?: string | null;
  lastDate: string;
}
