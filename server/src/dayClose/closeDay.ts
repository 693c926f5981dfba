import type {
  CashCount,
  ClosedCount,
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
import { balancesAtEnd } from '#accounts/moneyBook.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { cashDifference, correctCash, foundOpening, keepCounted, openBy } from '#core/dayBook.ts';
import { dayCloses, type StoredDayClose } from '#core/dayCloses.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { notifyOwner } from '#push/notify.ts';
import { billsOf } from '#sales/figures.ts';
import { daySummary, tally } from './summary.ts';

const NEWS_WORDS: Record<LanguageCode, { sales: string; cash: string }> = {
  en: { sales: 'Sales', cash: 'cash' },
  hi: { sales: 'बिक्री', cash: 'नकद' },
  bn: { sales: 'বিক্রি', cash: 'নগদ' },
  ta: { sales: 'விற்பனை', cash: 'ரொக்கம்' },
  ml: { sales: 'വിൽപ്പന', cash: 'പണം' },
};

function countOf(shop: ShopContext, close: StoredDayClose): Required<ClosedCount> {
  const difference = cashDifference(shop, close.date);
  return {
    ...pick(close, ['countedCash', 'note', 'closedByName', 'closedAt']),
    difference,
    systemCash: close.countedCash - difference,
  };
}

/** Shows what has been entered for the day since then, too. */
export const dayCloseView = (shop: ShopContext, close: StoredDayClose): DayClose => ({
  ...pick(close, ['date', 'denominations']),
  ...countOf(shop, close),
  summary: { ...daySummary(shop, close.date), reclosed: close.reclosed },
});

export function previewDay(shop: ShopContext, date: string): DayCloseSummary {
  const close = dayCloses.find(shop, date);
  return {
    ...daySummary(shop, date),
    closed: close ? countOf(shop, close) : null,
    foundOpening: foundOpening(shop, date),
  };
}

export function closedDays(shop: ShopContext, period: DateRange): ClosedDayList['rows'] {
  const bills = Map.groupBy(billsOf(shop, period), ({ date }) => date);
  return dayCloses.list(shop, { where: { id: period }, orderBy: '-id' }).map(({ id, date, closedByName }) => {
    const { count, pairs, value: sales } = tally(bills.get(date) ?? []);
    return { id, date, bills: count, pairs, sales, difference: cashDifference(shop, date), closedByName };
  });
}

function cashCounted({ denominations, countedCash }: CashCount): number {
  const byNotes = denominations?.length ? sumOf(denominations, denominationAmount) : null;
  if (byNotes !== null && countedCash !== null && byNotes !== countedCash) throw refusal('DENOMINATIONS_MISMATCH');
  const counted = byNotes ?? countedCash;
  if (counted === null) throw refusal('COUNTED_CASH_REQUIRED');
  return counted;
}

function lockBooks(shop: ShopContext, date: string): void {
  shop.saveProfile({ lastDayClosed: dayCloses.first(shop, { orderBy: '-id' })?.date ?? null });
  shop.emit('dayclose.saved', { date });
}

/** Stores the count, brings the books to it and locks them up to this day. */
export function closeDay(shop: ShopContext, request: CloseDayRequest): CloseDayResult {
  const { date, note } = request;
  if (request.reclose) requireRight(shop, 'owner');
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  const earlier = dayCloses.find(shop, date);
  if (earlier && !request.reclose) throw refusal('DAY_ALREADY_CLOSED', { closedByName: earlier.closedByName });

  const reclosed = earlier !== undefined;
  const countedCash = cashCounted(request);
  openBy(shop, date);
  const change = countedCash - balancesAtEnd(shop, date).CASH;
  const close = dayCloses.put(shop, {
    id: date,
    date,
    countedCash,
    denominations: request.denominations ?? [],
    note,
    closedByName: shop.staff.name,
    closedAt: shop.now,
    reclosed,
  });
  correctCash(shop, date, change, note);
  // A later day that is closed already began with this cash, and ended with its own count.
  keepCounted(shop, addDays(date, 1), change);
  lockBooks(shop, date);

  const preview = previewDay(shop, date);
  const [sales, count] = [preview.bills.value, pick(countOf(shop, close), ['systemCash', 'countedCash', 'difference'])];
  audit(shop, reclosed ? 'DAY_RECLOSE' : 'DAY_CLOSE', { date, ...count, sales }, { entityId: date });
  const gap = count.difference === 0 ? '' : ` (${formatSignedMoney(count.difference)})`;
  const words = NEWS_WORDS[shop.settings.language];
  notifyOwner(shop, 'DAY_CLOSE', {
    title: formatDate(date, shop.settings.language),
    body: `${words.sales} ${formatRupees(sales)} · ${words.cash} ${formatRupees(countedCash)}${gap}`,
  });
  return { dayClose: dayCloseView(shop, close), preview, reclosed };
}

export function reopenDay(shop: ShopContext, date: string): void {
  const { closedByName } = dayCloses.get(shop, date);
  if (date !== shop.profile.lastDayClosed) throw refusal('DAY_NOT_LAST_CLOSED');
  dayCloses.remove(shop, date);
  correctCash(shop, date, -cashDifference(shop, date));
  lockBooks(shop, date);
  audit(shop, 'DAY_REOPEN', { date, staff: closedByName }, { entityId: date });
}
