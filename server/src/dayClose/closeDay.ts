import type {
  CashCount,
  CloseDayRequest,
  CloseDayResult,
  DayClose,
  DayCloseSummary,
} from '@mirvo/domain/api/dayClose.ts';
import { formatDate } from '@mirvo/domain/dates.ts';
import { denominationAmount } from '@mirvo/domain/dayClose.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { LanguageCode } from '@mirvo/domain/languages.ts';
import { formatRupees, formatSignedMoney } from '@mirvo/domain/money.ts';
import { audit } from '#core/audit.ts';
import { bookDifference, keepCounted } from '#core/dayBook.ts';
import { dayCloses, type StoredDayClose } from '#core/dayCloses.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { notifyOwner } from '#push/notify.ts';
import { daySummary } from './summary.ts';

const NEWS_WORDS: Record<LanguageCode, { sales: string; cash: string }> = {
  en: { sales: 'Sales', cash: 'cash' },
  hi: { sales: 'बिक्री', cash: 'नकद' },
  bn: { sales: 'বিক্রি', cash: 'নগদ' },
  ta: { sales: 'விற்பனை', cash: 'ரொக்கம்' },
  ml: { sales: 'വിൽപ്പന', cash: 'പണം' },
};

export const dayCloseView = ({ id, ...close }: StoredDayClose): DayClose => close;

export function previewDay(shop: ShopContext, date: string): DayCloseSummary {
  const close = dayCloses.find(shop, date);
  if (!close) return { ...daySummary(shop, date), closed: null };
  const { id, date: day, summary, denominations, ...closed } = close;
  return { ...daySummary(shop, date), closed };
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

/** A later day that is closed already began with what was counted on this one, and ended with its own count. */
function correctNextClose(shop: ShopContext, date: string, change: number): void {
  const next = dayCloses.first(shop, { where: { id: { above: date } }, orderBy: 'id' });
  if (!next || change === 0) return;
  keepCounted(shop, next.date, change);
  const { summary, systemCash, difference } = next;
  const { CASH } = summary?.byMode ?? {};
  dayCloses.update(shop, next.id, {
    systemCash: systemCash + change,
    difference: difference - change,
    summary: summary &&
      CASH && {
        ...summary,
        cash: { ...summary.cash, opening: summary.cash.opening + change, expected: summary.cash.expected + change },
        byMode: {
          ...summary.byMode,
          CASH: { ...CASH, opening: CASH.opening + change, closing: CASH.closing + change },
        },
      },
  });
}

/** Stores the count, brings the books to it and locks them up to this day. */
export function closeDay(shop: ShopContext, request: CloseDayRequest): CloseDayResult {
  const { date, note } = request;
  if (request.reclose) requireRight(shop, 'owner');
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  const earlier = dayCloses.find(shop, date);
  if (earlier && !request.reclose) throw refusal('DAY_ALREADY_CLOSED', { closedByName: earlier.closedByName });

  const reclosed = earlier !== undefined;
  const summary = { ...daySummary(shop, date), reclosed };
  const [systemCash, countedCash, sales] = [summary.cash.expected, cashCounted(request), summary.bills.value];
  const count = { systemCash, countedCash, difference: countedCash - systemCash };
  const denominations = request.denominations ?? [];
  const dayClose = dayCloses.put(shop, {
    id: date,
    date,
    ...count,
    denominations,
    note,
    closedByName: shop.staff.name,
    closedAt: shop.now,
    summary,
  });
  correctNextClose(shop, date, bookDifference(shop, date, count.difference, note));
  lockBooks(shop, date);

  audit(shop, reclosed ? 'DAY_RECLOSE' : 'DAY_CLOSE', { date, ...count, sales }, { entityId: date });
  const gap = count.difference === 0 ? '' : ` (${formatSignedMoney(count.difference)})`;
  const words = NEWS_WORDS[shop.settings.language];
  notifyOwner(shop, 'DAY_CLOSE', {
    title: formatDate(date, shop.settings.language),
    body: `${words.sales} ${formatRupees(sales)} · ${words.cash} ${formatRupees(countedCash)}${gap}`,
  });
  return { dayClose: dayCloseView(dayClose), preview: previewDay(shop, date), reclosed };
}

export function reopenDay(shop: ShopContext, date: string): void {
  const { closedByName } = dayCloses.get(shop, date);
  if (date !== shop.profile.lastDayClosed) throw refusal('DAY_NOT_LAST_CLOSED');
  dayCloses.remove(shop, date);
  bookDifference(shop, date, 0);
  lockBooks(shop, date);
  audit(shop, 'DAY_REOPEN', { date, staff: closedByName }, { entityId: date });
}
