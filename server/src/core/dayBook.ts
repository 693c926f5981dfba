import type { OpeningBalanceRow } from '@mirvo/domain/api/accounts.ts';
import type { DayBookEntry } from '@mirvo/domain/api/journals.ts';
import type { Payment } from '@mirvo/domain/api/payments.ts';
import { CASH_LIMIT } from '@mirvo/domain/cashLimit.ts';
import { addDays, toIstDate } from '@mirvo/domain/dates.ts';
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
  if (entry.mode === 'CASH')
    keepCounted(shop, wasCounted(shop, entry) ? entry.date : addDays(entry.date, 1), netOf([entry]));
  return dayBook.add(shop, entry);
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

/** What a count found more than the books have, or less. */
export const cashDifference = (shop: ShopContext, date: string): number =>
  netOf(dayBook.list(shop, linesOf(countOf(date))));

const FOUND = 'found';

/** Where nobody entered the opening cash, it is what the first count finds beyond the books. Null for any other count. */
export function foundOpening(shop: ShopContext, date: string): number | null {
  const [opening, ...others] = openingBalances.list(shop, { where: { kind: 'CASH' } });
  const isEntered = others.length > 0 || (opening && opening.id !== FOUND);
  return isEntered || dayCloses.count(shop, { where: { id: { below: date } } }) > 0 ? null : (opening?.amount ?? 0);
}

/** Call it before a day is counted that may be earlier than all that were. */
export function openBy(shop: ShopContext, date: string): void {
  const found = openingBalances.find(shop, FOUND);
  if (found && found.date > date) openingBalances.put(shop, { ...found, date });
}

/** Answers how much of the difference is no opening cash. */
function findOpening(shop: ShopContext, date: string, difference: number): number {
  const before = foundOpening(shop, date);
  if (before === null) return difference;
  const amount = Math.max(0, before + difference);
  if (amount === 0) openingBalances.remove(shop, FOUND);
  else openingBalances.put(shop, { id: FOUND, kind: 'CASH', amount, date, createdAt: shop.now });
  return difference - (amount - before);
}

/** Brings the books to the cash that was counted, with which the next day begins. */
export function correctCash(shop: ShopContext, date: string, change: number, note?: string | null): void {
  const booked = cashDifference(shop, date);
  const missing = findOpening(shop, date, booked + change) - booked;
  if (missing === 0) return;
  dayBook.add(shop, {
    ...journalFields(shop, { ...countOf(date), note }),
    direction: missing > 0 ? 'IN' : 'OUT',
    category: 'CASH_COUNT',
    mode: 'CASH',
    amount: Math.abs(missing),
    txnRef: null,
    bankAccountId: null,
    partyName: null,
    customerId: null,
  });
}

/** Cash that moved by `date` was in the drawer at the next count, so it explains a part of what that found. */
export function keepCounted(shop: ShopContext, date: string, change: number): void {
  const count = change !== 0 && dayCloses.first(shop, { where: { id: { from: date } }, orderBy: 'id' });
  if (count) correctCash(shop, count.date, -change);
}

/** Whether the cash of an entry had moved when its day was counted, if that is closed. */
function wasCounted(shop: ShopContext, entry: Omit<DayBookEntry, 'id'>): boolean {
  const { date, createdAt } = entry;
  const closedAt = dayCloses.find(shop, date)?.closedAt;
  if (!closedAt || toIstDate(createdAt) !== date || createdAt < closedAt) return true;
  // A payment that was forgotten is remembered when the drawer is found short.
  const change = netOf([entry]);
  return change < 0 && cashDifference(shop, date) <= change;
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
