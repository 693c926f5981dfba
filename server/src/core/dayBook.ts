import type { OpeningBalanceRow } from '@mirvo/domain/api/accounts.ts';
import type { DayBookEntry } from '@mirvo/domain/api/journals.ts';
import type { Payment } from '@mirvo/domain/api/payments.ts';
import { CASH_LIMIT } from '@mirvo/domain/cashLimit.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { flowOf } from '@mirvo/domain/moneyFlow.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { collection } from './collection.ts';
import { dayCloses } from './dayCloses.ts';
import { journalFields, linesOf, requireUnlockedDay, standing, wholeNumber, type JournalSource } from './journal.ts';
import type { Where } from './query.ts';
import { refusal } from './refusal.ts';
import type { ShopContext } from './shopContext.ts';

/** Every rupee in and out. Read it freely; write it only through `bookPayments` and `reversePayments`. */
export const dayBook = collection<DayBookEntry>('dayBook', { indexes: ['refId', 'date', 'customerId'] });

/** Kept apart from the day book, whose lines never change, because they may be corrected at any time. */
export const openingBalances = collection<OpeningBalanceRow & { id: string; createdAt: string }>('openingBalances');

interface Booking extends Pick<DayBookEntry, 'direction' | 'category'> {
  payments: readonly Payment[];
  partyName?: string | null;
  customerId?: string | null;
}

/** Money moves neither tomorrow nor on a closed day. */
export function requireOpenDay(shop: ShopContext, date: string): void {
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  requireUnlockedDay(shop, date);
}

function record(shop: ShopContext, entry: Omit<DayBookEntry, 'id'>): DayBookEntry {
  requireOpenDay(shop, entry.date);
  if (wholeNumber(entry.amount) < 0) throw refusal('AMOUNT_INVALID');
  const added = dayBook.add(shop, entry);
  if (added.mode === 'CASH') explainCounts(shop, added.date, added);
  return added;
}

export const totalOf = (rows: readonly { amount: number }[]) => sumOf(rows, (row) => row.amount);

/** In less out. */
export function netOf(entries: readonly Pick<DayBookEntry, 'direction' | 'amount'>[]): number {
  const flow = flowOf(entries);
  return flow.in - flow.out;
}

const COUNT_REF = 'dayClose';

/** Lines that bring the books to the cash that was counted, and are no movement of the day. */
export const isOfCount = ({ refType }: Pick<DayBookEntry, 'refType'>) => refType === COUNT_REF;

const countOf = (date: string): JournalSource => ({ refType: COUNT_REF, refId: date, date });

/** What a count found, and what has explained it since. The rest is their net. */
export const countLines = (shop: ShopContext, date: string) => dayBook.list(shop, linesOf(countOf(date)));

/** Books what a count found short or over, so that the next day begins with the cash that was counted. */
export function correctCash(
  shop: ShopContext,
  date: string,
  change: number,
  why?: Pick<JournalSource, 'note' | 'refNo' | 'noteParams'>,
): void {
  if (change === 0) return;
  dayBook.add(shop, {
    ...journalFields(shop, { ...countOf(date), ...why }),
    direction: change > 0 ? 'IN' : 'OUT',
    category: 'CASH_COUNT',
    mode: 'CASH',
    amount: Math.abs(change),
    txnRef: null,
    bankAccountId: null,
    partyName: null,
    customerId: null,
  });
}

/** The entries that bring a difference nearer to nothing, the best first. */
function explaining(difference: number, entries: readonly DayBookEntry[]): DayBookEntry[] {
  const without = (entry: DayBookEntry) => Math.abs(difference - netOf([entry]));
  const [best, ...others] = entries.toSorted((a, b) => without(a) - without(b));
  if (!best || without(best) >= Math.abs(difference)) return [];
  return [best, ...explaining(difference - netOf([best]), others)];
}

/**
 * Cash that is entered late for a counted day had moved by the first count that it explains. If there is none, it moved
 * after the last. The day's late cash is judged anew with each entry, so that a mistake may be put right in any order.
 */
export function explainCounts(shop: ShopContext, date: string, added?: DayBookEntry): void {
  const opening = openingBalances.first(shop, { where: { kind: 'CASH' } });
  const isOpeningKnown = opening !== undefined && opening.date <= date;
  // Opening cash of a later day tells what lay in the drawer by then.
  const below = isOpeningKnown ? undefined : opening?.date;
  const counts = dayCloses.list(shop, { where: { id: { from: date, below } }, orderBy: 'id' });
  const [countedAt] = counts
    .map(({ closedAt }) => closedAt)
    .toSorted()
    .toReversed();
  if (!countedAt) return;

  if (added) {
    // An expense that is cancelled was never paid, so it leaves the count that it was compared with.
    const { category, reversalOf, refNo } = added;
    const { createdAt } = category === 'EXPENSE' && reversalOf ? dayBook.get(shop, reversalOf) : added;
    const count = counts.find(({ closedAt }) => createdAt < closedAt);
    if (count) correctCash(shop, count.id, -netOf([added]), { refNo });
  }

  const where = { mode: 'CASH' as const, date, createdAt: { above: countedAt } };
  const entered = dayBook.list(shop, { where }).filter((one) => !isOfCount(one));
  const ids = new Set<string | null>([null, ...entered.map(({ id }) => id)]);
  const refunds = entered.filter((one) => one.category !== 'EXPENSE' && !ids.has(one.reversalOf));
  let late = [...standing(entered), ...refunds];
  const first = isOpeningKnown ? undefined : dayCloses.first(shop, { orderBy: 'id' });
  for (const { id: day, closedAt } of counts) {
    const lines = countLines(shop, day);
    const explainedBy = ({ id }: DayBookEntry) => netOf(lines.filter(({ noteParams }) => noteParams?.entry === id));
    // What the first count found is the opening cash as well, if nobody has entered that. Then the day of the entry tells.
    const isFirst = day === first?.id;
    const found = netOf(lines.filter(({ createdAt }) => !isFirst || createdAt > closedAt));
    const nearest = explaining(found - sumOf(entered, explainedBy), late);
    const parts = late.filter((one) => nearest.includes(one) || (isFirst && toIstDate(one.createdAt) > day));
    for (const one of entered) {
      const change = parts.includes(one) ? netOf([one]) : 0;
      correctCash(shop, day, -change - explainedBy(one), { refNo: one.refNo, noteParams: { entry: one.id } });
    }
    late = late.filter((one) => !parts.includes(one));
  }
}

/** Writes one day-book line for each payment. */
export function bookPayments(shop: ShopContext, source: JournalSource, booking: Booking): DayBookEntry[] {
  const { direction, category, payments, partyName = null, customerId = null } = booking;
  return payments
    .filter((payment) => payment.amount !== 0)
    .map(({ mode, amount, ...payment }) => {
      const txnRef = (mode !== 'CASH' && payment.txnRef) || null;
      const bankAccountId = (mode !== 'CASH' && payment.bankAccountId) || null;
      const isKnown = shop.settings.bankAccounts.some((account) => account.id === bankAccountId);
      if (bankAccountId && !isKnown && !shop.afterTheFact) throw refusal('BANK_ACCOUNT_INVALID');
      return record(shop, {
        ...journalFields(shop, source),
        direction,
        category,
        mode,
        amount,
        txnRef,
        bankAccountId,
        partyName,
        customerId,
      });
    });
}

/** Sends every payment of the source's document back the way it came, on the source's date. */
export function reversePayments(shop: ShopContext, source: JournalSource): DayBookEntry[] {
  return standing(dayBook.list(shop, linesOf(source))).map((entry) =>
    record(shop, {
      ...entry,
      ...journalFields(shop, source, entry.id),
      direction: entry.direction === 'IN' ? 'OUT' : 'IN',
    }),
  );
}

/** Money in less money out for each mode; `{ date: { to: day } }` gives a day's closing balances. */
export function moneyBalances(shop: ShopContext, where: Where<DayBookEntry> = {}): Record<PaymentMode, number> {
  const balances = { CASH: 0, UPI: 0, CARD: 0, BANK: 0, CHEQUE: 0 };
  for (const { mode, direction, total } of dayBook.sumBy(shop, 'amount', ['mode', 'direction'], { where })) {
    balances[mode] += direction === 'IN' ? total : -total;
  }
  return balances;
}

export const cashOf = (payments: readonly Payment[]) => totalOf(payments.filter(({ mode }) => mode === 'CASH'));

/** Call it before the cash is booked. A counter without a connection knows of no cash taken elsewhere. */
export function requireCashWithinLimit(
  shop: ShopContext,
  date: string,
  customerId: string | null | undefined,
  cashNow: number,
): void {
  const earlier =
    customerId && !shop.afterTheFact ? dayBook.list(shop, { where: { customerId, date, mode: 'CASH' } }) : [];
  const priorToday = totalOf(standing(earlier).filter((entry) => entry.direction === 'IN'));
  if (cashNow > 0 && cashNow + priorToday >= CASH_LIMIT)
    throw refusal('CASH_LIMIT_269ST', { cashNow, priorToday, limit: CASH_LIMIT });
}
