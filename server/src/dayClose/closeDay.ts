/*
 * Closes a shop's day on a cash count, closes it again or reopens it. A close keeps the count
 * beside the day's figures, corrects the books to the counted cash and then moves the lock;
 * reopening takes the correction out again and moves the lock back. Both work out the lock from
 * the closes that are stored at that moment. The figures must be taken before the books are
 * corrected, and the owner is told after the lock is set.
 */
import type {
  CashCount,
  ClosedDayList,
  CloseDayRequest,
  CloseDayResult,
  DayClose,
  DayCloseSummary,
} from '@mirvo/domain/api/dayClose.ts';
import { addDays, formatDate, type DateRange } from '@mirvo/domain/dates.ts';
import { denominationAmount } from '@mirvo/domain/dayClose.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { LanguageCode } from '@mirvo/domain/languages.ts';
import { formatRupees, formatSignedMoney } from '@mirvo/domain/money.ts';
import { balancesAtEnd, keepNextCount } from '#accounts/moneyBook.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { correctCash, countLines, netOf } from '#core/dayBook.ts';
import { dayCloses, type StoredDayClose } from '#core/dayCloses.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { sendMessage, withdrawDaySummary } from '#messaging/sendMessage.ts';
import { notifyOwner } from '#push/notify.ts';
import { daySummary } from './summary.ts';

const NEWS_WORDS: Record<LanguageCode, { sales: string; cash: string }> = {
  en: { sales: 'Sales', cash: 'cash' },
  hi: { sales: 'बिक्री', cash: 'नकद' },
  bn: { sales: 'বিক্রি', cash: 'নগদ' },
  ta: { sales: 'விற்பனை', cash: 'ரொக்கம்' },
  ml: { sales: 'വിൽപ്പന', cash: 'പണം' },
};

/** What was true at the close. */
export function dayCloseView({ id, ...close }: StoredDayClose): DayClose {
  // The difference is worked out from the stored summary and is negative when cash is short:
  // 900_00 counted against 1000_00 expected gives -100_00.
  const systemCash = close.summary.cash.expected;
  return { ...close, systemCash, difference: close.countedCash - systemCash };
}

/** The figures of now, with which a new count is compared, and those of the close. */
export function previewDay(shop: ShopContext, date: string): DayCloseSummary {
  const close = dayCloses.find(shop, date);
  return { ...daySummary(shop, date), closed: close ? dayCloseView(close) : null };
}

/**
 * The id of a close is its date, so the period filters on it and the latest day comes first.
 */
export const closedDays = (shop: ShopContext, period: DateRange): ClosedDayList['rows'] =>
  dayCloses.list(shop, { where: { id: period }, orderBy: '-id' }).map((close) => {
    const { count, pairs, value: sales } = close.summary.bills;
    return {
      ...pick(close, ['id', 'date', 'closedByName']),
      bills: count,
      pairs,
      sales,
      difference: dayCloseView(close).difference,
    };
  });

function cashCounted({ denominations, countedCash }: CashCount): number {
  // An empty list means that no notes were counted, not that they came to 0. Two notes of 500 and
  // 47 coins of 1 make 1047_00.
  const byNotes = denominations?.length ? sumOf(denominations, denominationAmount) : null;
  // Either form of the count is enough, but both together must agree. The checks are against null
  // because 0 is a valid count.
  if (byNotes !== null && countedCash !== null && byNotes !== countedCash) throw refusal('DENOMINATIONS_MISMATCH');
  const counted = byNotes ?? countedCash;
  if (counted === null) throw refusal('COUNTED_CASH_REQUIRED');
  return counted;
}

function lockBooks(shop: ShopContext, date: string): void {
  // Takes the latest close that is left, not the day just handled. Closing a skipped earlier day
  // therefore leaves the lock where it is, and with no close left it becomes null.
  shop.saveProfile({ lastDayClosed: dayCloses.first(shop, { orderBy: '-id' })?.date ?? null });
  withdrawDaySummary(shop, date);
  shop.emit('dayclose.saved', { date });
}

function tellOwner(shop: ShopContext, { date, countedCash }: DayClose, bills: DayCloseSummary['bills']): void {
  const to = staffMembers.first(shop, { where: { isOwner: true } })?.phone;
  if (!to) return;
  const params = {
    date: formatDate(date, shop.settings.language),
    sales: formatRupees(bills.value),
    bills: String(bills.count),
    pairs: String(bills.pairs),
    cash: formatRupees(countedCash),
  };
  sendMessage(shop, { template: 'DAY_CLOSE', to, params, refType: 'dayClose', refId: date });
}

/** Stores the count, brings the books to it and locks them up to this day. */
export function closeDay(shop: ShopContext, request: CloseDayRequest): CloseDayResult {
  const { date, note } = request;
  // Asking to reclose needs the owner's right even if the day turns out not to be closed yet.
  if (request.reclose) requireRight(shop, 'owner');
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  const earlier = dayCloses.find(shop, date);
  if (earlier && !request.reclose) throw refusal('DAY_ALREADY_CLOSED', { closedByName: earlier.closedByName });

  const reclosed = earlier !== undefined;
  // Refuses a bad count before anything is written.
  const countedCash = cashCounted(request);
  const summary = { ...daySummary(shop, date), reclosed };
  const close: StoredDayClose = {
    id: date,
    date,
    countedCash,
    denominations: request.denominations ?? [],
    note,
    closedByName: shop.staff.name,
    closedAt: shop.now,
    summary,
  };
  // The next day opens with what is counted here, so both writes run inside keepNextCount. When
  // yesterday is counted again at 980_00, a count of 950_00 for today stands, and its difference
  // becomes -30_00.
  keepNextCount(shop, addDays(date, 1), () => {
    dayCloses.put(shop, close);
    // Measured against the books as they stand, including an earlier count of the same day. Books
    // at 900_00 and a count of 950_00 book 50_00.
    correctCash(shop, date, countedCash - balancesAtEnd(shop, date).CASH, { note });
  });
  lockBooks(shop, date);

  const dayClose = dayCloseView(close);
  const [sales, count] = [summary.bills.value, pick(dayClose, ['systemCash', 'countedCash', 'difference'])];
  audit(shop, reclosed ? 'DAY_RECLOSE' : 'DAY_CLOSE', { date, ...count, sales }, { entityId: date });
  const gap = count.difference === 0 ? '' : ` (${formatSignedMoney(count.difference)})`;
  const words = NEWS_WORDS[shop.settings.language];
  notifyOwner(shop, 'DAY_CLOSE', {
    title: formatDate(date, shop.settings.language),
    body: `${words.sales} ${formatRupees(sales)} · ${words.cash} ${formatRupees(countedCash)}${gap}`,
  });
  // Must follow lockBooks, which withdraws the summary message of this date; the other way round
  // it would meet the new one.
  tellOwner(shop, dayClose, summary.bills);
  return { dayClose, preview: summary, reclosed };
}

export function reopenDay(shop: ShopContext, date: string): void {
  const { closedByName } = dayCloses.get(shop, date);
  // The lock is a single date, so taking away an earlier close would not open that day while a
  // later one stays closed.
  if (date !== shop.profile.lastDayClosed) throw refusal('DAY_NOT_LAST_CLOSED');
  dayCloses.remove(shop, date);
  // Books the opposite of what the counts of this day came to: a count that added 50_00 is met by
  // -50_00.
  correctCash(shop, date, -netOf(countLines(shop, date)));
  lockBooks(shop, date);
  audit(shop, 'DAY_REOPEN', { date, staff: closedByName }, { entityId: date });
}
