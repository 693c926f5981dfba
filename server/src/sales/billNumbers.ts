import type { NextNumber, VoidNumberRequest } from '@mirvo/domain/api/offline.ts';
import { addDays, financialYearOf } from '@mirvo/domain/dates.ts';
import { audit } from '#core/audit.ts';
import { nextSerial, takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoices, voidedNumbers, type StoredInvoice } from './records.ts';

/** Each device numbers its bills, online and offline alike, in a series of its own. */
export function billSeries(shop: ShopContext): string {
  if (!shop.device.seriesCode) throw refusal('NOT_A_BILLING_COUNTER');
  return shop.device.seriesCode;
}

export function nextBillNumber(shop: ShopContext, date = shop.today): NextNumber {
  return nextSerial(shop, billSeries(shop), date);
}

/** A bill bears it, or it was voided. */
export const isNumberUsed = (shop: ShopContext, where: Pick<StoredInvoice, 'series' | 'fyCode' | 'serial'>): boolean =>
  (invoices.first(shop, { where }) ?? voidedNumbers.first(shop, { where })) !== undefined;

/**
 * A serial drawn offline is taken only in its turn, which keeps the series without gaps. But a bill that was booked, and
 * that a restored backup has taken away before its device had the answer, comes again under the number that it had.
 */
export function takeProposedNumber(
  shop: ShopContext,
  { serial, prefix = shop.profile.invoicePrefix ?? '', date }: Pick<VoidNumberRequest, 'serial' | 'prefix' | 'date'>,
) {
  const { series, fyCode, next } = nextBillNumber(shop, date);
  const isLost = serial < next && !isNumberUsed(shop, { series, fyCode, serial });
  if (serial !== next && !isLost)
    throw refusal(serial < next ? 'NUMBER_ALREADY_USED' : 'NUMBER_GAP', { serial, expected: next });
  return takeNumber(shop, series, { date, prefix, lostSerial: isLost ? serial : undefined });
}

/**
 * The day on which an offline bill can have been made, going by the date on its paper. A device sends its bills in their
 * order, however late. So none is older than those that it has booked already, nor than the device itself: a date that is
 * comes from a slow clock, or was chosen for its offers or its prices. But a year that has ended gets no more bills.
 */
export function possibleDay(shop: ShopContext, date: string): string {
  const { series, fyCode } = nextBillNumber(shop, date);
  const latest = invoices.first(shop, { where: { series, fyCode }, orderBy: '-date' });
  const [earliest = date] = [date, latest?.date ?? date, shop.device.pairedOn ?? date].toSorted().toReversed();
  const day = earliest < shop.today ? earliest : shop.today;
  // Each year has numbers of its own, so on its last night a bill may be overtaken by the first of the new year.
  const later = { series, fyCode: { not: fyCode }, date: { above: addDays(date, 1) } };
  if (financialYearOf(day).code === fyCode && invoices.count(shop, { where: later }) === 0) return day;
  throw refusal(date > shop.today ? 'DATE_IN_FUTURE' : 'BACKDATE_NOT_ALLOWED');
}

export function voidNumber(shop: ShopContext, { serial, prefix, date, reason }: VoidNumberRequest): { number: string } {
  const numbering = takeProposedNumber(shop, { serial, prefix, date });
  const { id, number } = voidedNumbers.add(shop, { ...numbering, date, reason });
  audit(shop, 'INVOICE_VOID_NUMBER', { number, reason }, { entityId: id });
  return { number };
}
