/*
 * Moves money between payment modes and keeps track of which day-book lines outside cash have been
 * found on the bank's statement. The marks are stored apart, under the id of the line they belong
 * to, so marking leaves the day book itself as it was. A line waits for as long as no mark with
 * its id exists.
 */
import type { CashTransfer, ReconcileRequest, Unreconciled } from '@mirvo/domain/api/accounts.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, dayBook } from '#core/dayBook.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { balancesAtStart, dayBookRow } from './moneyBook.ts';
import { clearedEntries } from './records.ts';

export const TRANSFER_REF = 'moneyTransfer';

/** Two day-book lines: out of one mode and into the other. */
export function transferMoney(shop: ShopContext, { id, from, to, amount, note, date }: CashTransfer): void {
  if (from === to || amount <= 0) throw refusal('TRANSFER_INVALID');
  // Cash decides the category: CASH to BANK is a DEPOSIT, BANK to CASH a WITHDRAW, and UPI to BANK
  // an ADJUST.
  const category = from === 'CASH' ? 'DEPOSIT' : to === 'CASH' ? 'WITHDRAW' : 'ADJUST';
  const source = { refType: TRANSFER_REF, refId: id, note, date };
  bookPayments(shop, source, { direction: 'OUT', category, payments: [{ mode: from, amount }] });
  bookPayments(shop, source, { direction: 'IN', category, payments: [{ mode: to, amount }] });
  audit(shop, 'CASH_TRANSFER', { from, to, amount }, { entityId: id });
}

export function unreconciled(shop: ShopContext, upTo: string): Unreconciled {
  const cleared = clearedEntries.byId(shop);
  const { CASH, ...bookBalance } = balancesAtStart(shop, upTo);
  const entries = dayBook.list(shop, { where: { mode: { not: 'CASH' }, date: { to: upTo } }, orderBy: 'date' });
  return { rows: entries.filter(({ id }) => !cleared.has(id)).map(dayBookRow), bookBalance };
}

/** A line that somebody has marked already keeps its first mark. */
export function reconcile(shop: ShopContext, { ids, on, statementRef = null }: ReconcileRequest): void {
  // An id given twice counts once, and marked ones drop out, so a repeated request inserts nothing
  // and leaves no audit entry.
  const fresh = [...new Set(ids)].filter((id) => !clearedEntries.find(shop, id));
  for (const id of fresh) {
    if (dayBook.get(shop, id).mode === 'CASH') throw refusal('VALIDATION', { field: 'ids' });
    clearedEntries.insert(shop, { id, on, statementRef });
  }
  if (fresh.length > 0) audit(shop, 'BANK_RECONCILE', { count: fresh.length, date: on });
}
