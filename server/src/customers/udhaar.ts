import type { UdhaarRow } from '@mirvo/domain/api/customerMoney.ts';
import type { CustomerLedgerEntry } from '@mirvo/domain/api/journals.ts';
import { standing } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { ShopContext } from '#core/shopContext.ts';
import { customers } from './records.ts';

/** Payments settle the oldest udhaar first, so what is still owed is the newest. */
function earliestUnpaidDueDate(entries: readonly CustomerLedgerEntry[], balance: number): string | null {
  let unexplained = balance;
  let earliest: string | null = null;
  for (const { account, amount, dueDate } of standing(entries).toReversed()) {
    if (unexplained <= 0) break;
    if (account !== 'UDHAAR' || amount <= 0) continue;
    unexplained -= amount;
    if (dueDate && (!earliest || dueDate < earliest)) earliest = dueDate;
  }
  return earliest;
}

/** Everybody who owes the shop money, the largest amount first. */
export function udhaarRows(shop: ShopContext): UdhaarRow[] {
  const owing = [...customerLedger.balancesByParty(shop)].filter(([, balances]) => balances.UDHAAR > 0);
  return owing
    .map(([id, { UDHAAR: balance }]) => {
      const { name, phone, city, language } = customers.get(shop, id);
      const entries = customerLedger.statement(shop, id);
      return {
        customer: { id, name, phone, city, language },
        balance,
        dueDate: earliestUnpaidDueDate(entries, balance),
        lastDate: entries.at(-1)?.date ?? shop.today,
      };
    })
    .toSorted((a, b) => b.balance - a.balance);
}
