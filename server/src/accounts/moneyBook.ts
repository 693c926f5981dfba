import {
  DAY_BOOK_ROW_MEMBERS,
  type DayBook,
  type DayBookRow,
  type MoneyFlow,
  type OpeningBalanceRow,
} from '@mirvo/domain/api/accounts.ts';
import type { DayBookEntry } from '@mirvo/domain/api/journals.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { flowOf } from '@mirvo/domain/moneyFlow.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { dayBook, keepCounted, moneyBalances, openingBalances, requireOpenDay, totalOf } from '#core/dayBook.ts';
import { dayCloses } from '#core/dayCloses.ts';
import { journalFields } from '#core/journal.ts';
import type { Where } from '#core/query.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';

function balances(shop: ShopContext, date: string, entries: Where<DayBookEntry>): Record<PaymentMode, number> {
  const sums = moneyBalances(shop, entries);
  for (const { kind, amount } of openingBalances.list(shop, { where: { date: { to: date } } })) sums[kind] += amount;
  return sums;
}

export const balancesAtStart = (shop: ShopContext, date: string) => balances(shop, date, { date: { below: date } });
export const balancesAtEnd = (shop: ShopContext, date: string) => balances(shop, date, { date: { to: date } });

export function flowsBy(entries: readonly DayBookEntry[], field: 'mode' | 'category'): Record<string, MoneyFlow> {
  return Object.fromEntries(
    Array.from(
      Map.groupBy(entries, (entry) => entry[field]),
      ([key, own]) => [key, flowOf(own)],
    ),
  );
}

/** A range that begins before the opening balances shows them as lines, or it would not add up. */
function openingLines(shop: ShopContext, { from, to }: DateRange): DayBookEntry[] {
  return openingBalances
    .list(shop, { where: { date: { above: from, to } } })
    .map(({ id, kind, amount, date, createdAt, bankAccountId = null }) => ({
      ...journalFields(shop, { refType: 'opening', refId: id, date }),
      id,
      createdAt,
      amount,
      bankAccountId,
      staffName: '',
      mode: kind,
      direction: 'IN',
      category: 'OPENING',
      partyName: null,
      customerId: null,
      txnRef: null,
    }));
}

export const dayBookRow = (entry: DayBookEntry): DayBookRow => pick(entry, DAY_BOOK_ROW_MEMBERS);

interface MoneyBook extends DayBook {
  rows: DayBookEntry[];
}

/** For every mode, `opening` plus what came in less what went out is `closing`. */
export function moneyBook(shop: ShopContext, { from, to }: DateRange, mode?: PaymentMode): MoneyBook {
  const rows = [...openingLines(shop, { from, to }), ...dayBook.list(shop, { where: { date: { from, to } } })]
    .filter((entry) => !mode || entry.mode === mode)
    .toSorted((a, b) => a.date.localeCompare(b.date));
  return {
    rows,
    opening: balancesAtStart(shop, from),
    closing: balancesAtEnd(shop, to),
    totals: flowsBy(rows, 'mode'),
  };
}

export function listOpeningBalances(shop: ShopContext): OpeningBalanceRow[] {
  return openingBalances.list(shop).map(({ id, createdAt, ...row }) => row);
}

export function setOpeningBalances(shop: ShopContext, entered: readonly OpeningBalanceRow[]): void {
  const earlier = openingBalances.list(shop);
  // Whatever date is entered, the opening cash was in the drawer at its first count, and is not there a second time.
  const firstCount = dayCloses.first(shop, { orderBy: 'id' })?.date;
  const rows = entered.map((row) =>
    row.kind === 'CASH' && firstCount && row.date > firstCount ? { ...row, date: firstCount } : row,
  );
  for (const { date } of [...earlier, ...entered, ...rows]) requireOpenDay(shop, date);
  for (const { id } of earlier) openingBalances.remove(shop, id);
  for (const row of rows) {
    if (row.bankAccountId && !shop.settings.bankAccounts.some(({ id }) => id === row.bankAccountId))
      throw refusal('BANK_ACCOUNT_INVALID');
    openingBalances.add(shop, { ...row, createdAt: shop.now });
  }
  const changes = [...earlier.map((row) => ({ ...row, amount: -row.amount })), ...rows];
  const byDate = Map.groupBy(changes, ({ kind, date }) => kind === 'CASH' && date);
  for (const [date, own] of byDate) if (date) keepCounted(shop, date, totalOf(own));
  audit(shop, 'OPENING_BALANCES', { count: rows.length });
}
