import type { UdhaarRow } from '@mirvo/domain/api/customerMoney.ts';
import { totalOf } from '#core/dayBook.ts';
import { standing } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { duesOf } from '#wholesale/dues.ts';
import { customers, type StoredCustomer } from './records.ts';

interface Debt {
  date: string;
  dueDate: string | null;
  amount: number;
}

/**
 * The debts that make up a customer's udhaar at the end of a day. A wholesale party pays bill by bill. Any other payment
 * settles the oldest udhaar first, so what is still owed is the newest.
 */
export function unpaidUdhaar(shop: ShopContext, { id, kind }: StoredCustomer, asOf = shop.today): Debt[] {
  const lines = standing(
    customerLedger.entries.list(shop, {
      where: { partyId: id, account: 'UDHAAR', date: { to: asOf } },
      orderBy: 'date',
    }),
  );
  const bills = kind === 'WHOLESALE' ? duesOf(shop, id, asOf).bills : [];
  const debts: Debt[] = bills.map(({ date, dueDate, outstanding }) => ({ date, dueDate, amount: outstanding }));
  let unexplained = totalOf(lines) - totalOf(debts);
  for (const { date, dueDate, amount } of lines.toReversed()) {
    const owed = Math.min(amount, unexplained);
    if (owed <= 0) continue;
    unexplained -= owed;
    debts.push({ date, dueDate, amount: owed });
  }
  return debts;
}

/** Everybody who owes the shop money, the largest amount first. */
export function udhaarRows(shop: ShopContext): UdhaarRow[] {
  const owing = [...customerLedger.balancesByParty(shop)].filter(([, balances]) => balances.UDHAAR > 0);
  return owing
    .map(([id, { UDHAAR: balance }]) => {
      const customer = customers.get(shop, id);
      const { name, phone, city, language } = customer;
      const dueDates = unpaidUdhaar(shop, customer).flatMap(({ dueDate }) => dueDate ?? []);
      return {
        customer: { id, name, phone, city, language },
        balance,
        dueDate: dueDates.toSorted()[0] ?? null,
        lastDate: customerLedger.statement(shop, id).at(-1)?.date ?? shop.today,
      };
    })
    .toSorted((a, b) => b.balance - a.balance);
}
