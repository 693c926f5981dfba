/*
 * Works out how much money the shop holds in each payment mode on a given day, and lists the lines
 * that lead from one balance to the next. Balances are not stored but summed from the day book, to
 * which the opening balances are added as signed amounts per mode. Changing those openings shifts
 * the cash of closed days as well, so the change runs inside `keepNextCount`, which measures the
 * cash before and after it and books the difference.
 */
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
import { BANK_MODES, type PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { correctCash, dayBook, explainCounts, moneyBalances, openingBalances, requireOpenDay } from '#core/dayBook.ts';
import { dayCloses } from '#core/dayCloses.ts';
import { journalFields } from '#core/journal.ts';
import type { Where } from '#core/query.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';

/**
 * An opening balance takes the place of what was booked before its day: by then, UPI, cards and cheques are money in the
 * bank.
 */
function openingsOf(shop: ShopContext, date: Where<OpeningBalanceRow>['date']) {
  const rows = openingBalances.list(shop, { where: { date } });
  return rows.flatMap((row) => {
    const entered = { ...row, mode: row.kind };
    // Only the first row of a kind takes off what was booked before. With two BANK rows, for two
    // accounts, the earlier bookings would otherwise be taken off twice.
    if (row !== rows.find(({ kind }) => kind === row.kind)) return [entered];
    const booked = moneyBalances(shop, { date: { below: row.date } });
    // If UPI stood at -300 before the day, a BANK row of 9000 gives BANK 9000 and UPI +300, which
    // brings UPI to zero. Modes already at zero need no line.
    const replaced = (row.kind === 'CASH' ? (['CASH'] as const) : BANK_MODES).filter((mode) => booked[mode] !== 0);
    return [
      entered,
      ...replaced.map((mode) => ({
        ...row,
        id: `${row.id} ${mode}`,
        mode,
        amount: -booked[mode],
        bankAccountId: null,
      })),
    ];
  });
}

/**
 * `entries` limits the booked lines only; openings count up to and including `date`. At the start
 * of a day its own opening is therefore in, but its bookings are not.
 */
function balances(shop: ShopContext, date: string, entries: Where<DayBookEntry>): Record<PaymentMode, number> {
  const sums = moneyBalances(shop, entries);
  for (const { mode, amount } of openingsOf(shop, { to: date })) sums[mode] += amount;
  return sums;
}

export const balancesAtStart = (shop: ShopContext, date: string) => balances(shop, date, { date: { below: date } });
export const balancesAtEnd = (shop: ShopContext, date: string) => balances(shop, date, { date: { to: date } });

/**
 * A mode or category without entries has no key, so readers must allow for a missing flow.
 */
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
  // An opening dated `from` is already in the opening figure, and a line for it would count it
  // twice. The sign moves into `direction`: -300 becomes 300 OUT.
  return openingsOf(shop, { above: from, to }).map(({ id, mode, amount, date, createdAt, bankAccountId = null }) => ({
    ...journalFields(shop, { refType: 'opening', refId: id, date }),
    id,
    createdAt,
    amount: Math.abs(amount),
    bankAccountId,
    staffName: '',
    mode,
    direction: amount < 0 ? 'OUT' : 'IN',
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
  // The sort is stable and the opening lines are put first, so they stay ahead of the other lines
  // of their day.
  const rows = [...openingLines(shop, { from, to }), ...dayBook.list(shop, { where: { date: { from, to } } })]
    .filter((entry) => !mode || entry.mode === mode)
    .toSorted((a, b) => a.date.localeCompare(b.date));
  // A given `mode` narrows the rows and the totals, while `opening` and `closing` still cover all
  // modes.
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

/** Does work that changes the cash with which a closed day began: that day still ended with its own count. */
export function keepNextCount(shop: ShopContext, from: string, work: () => void): void {
  // The first close on or after `from`. Its id is compared with a date, so ids have to sort as
  // dates do.
  const count = dayCloses.first(shop, { where: { id: { from } }, orderBy: 'id' });
  const cashThen = () => (count ? balancesAtEnd(shop, count.date).CASH : 0);
  const before = cashThen();
  work();
  if (!count) return;
  // If that day ended with 3700 and would now end with 4000, the correction is -300.
  correctCash(shop, count.date, before - cashThen());
  const { cash, byMode } = count.summary;
  // The stored summary keeps its in and out, and only what depends on the opening is renewed: 5000
  // with 1000 in and 300 out makes 5700 expected.
  const opening = balancesAtStart(shop, count.date).CASH;
  const expected = opening + cash.in - cash.out;
  const inCash = { ...pick(cash, ['in', 'out']), opening, closing: expected };
  const summary = { ...count.summary, cash: { ...cash, opening, expected }, byMode: { ...byMode, CASH: inCash } };
  dayCloses.update(shop, count.id, { summary });
}

export function setOpeningBalances(shop: ShopContext, rows: readonly OpeningBalanceRow[]): void {
  const earlier = openingBalances.list(shop);
  // The days that are left and the days that are taken must both be open, which is settled before
  // any row is removed.
  for (const { date } of [...earlier, ...rows]) requireOpenDay(shop, date);
  const replace = () => {
    for (const { id } of earlier) openingBalances.remove(shop, id);
    for (const row of rows) {
      if (row.bankAccountId && !shop.settings.bankAccounts.some(({ id }) => id === row.bankAccountId))
        throw refusal('BANK_ACCOUNT_INVALID');
      openingBalances.add(shop, { ...row, createdAt: shop.now });
    }
  };
  // What keeps the earlier count changes the cash of the later one, too.
  const [from = '', to = from] = [...earlier.slice(0, 1), ...rows.slice(0, 1)].map(({ date }) => date).toSorted();
  // The inner call must finish first, as its correction is part of what the outer one measures. If
  // an opening moves from 1 to 8 June with closes on the 3rd and the 10th, the inner call keeps
  // the count of the 3rd and the outer one that of the 10th.
  keepNextCount(shop, to, () => keepNextCount(shop, from, replace));
  const count = dayCloses.first(shop, { where: { id: { from } }, orderBy: 'id' });
  if (count) explainCounts(shop, count.date);
  audit(shop, 'OPENING_BALANCES', { count: rows.length });
}
