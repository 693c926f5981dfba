import type { NextNumber, VoidNumberRequest } from '@mirvo/domain/api/offline.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { audit } from '#core/audit.ts';
import { nextSerial, takeNumber } from '#core/numbering.ts';
import type { Where } from '#core/query.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoices, type StoredInvoice, voidedNumbers } from './records.ts';

/** Each device numbers its bills, online and offline alike, in a series of its own. */
export function billSeries(shop: ShopContext): string {
  if (!shop.device.seriesCode) throw refusal('NOT_A_BILLING_COUNTER');
  return shop.device.seriesCode;
}

export function nextBillNumber(shop: ShopContext, date = shop.today): NextNumber {
  return nextSerial(shop, billSeries(shop), date);
}

/** A serial drawn offline is taken only in its turn, which keeps the series without gaps. */
export function requireNextSerial(shop: ShopContext, serial: number, date: string): void {
  const { next } = nextBillNumber(shop, date);
  if (serial !== next) throw refusal(serial < next ? 'NUMBER_ALREADY_USED' : 'NUMBER_GAP', { serial, expected: next });
}

/**
 * A device sends its offline bills in their order, however late. So none can be older than the bills that it has booked
 * already, nor than the device itself, and a date that is was chosen for its offers or its prices.
 */
export function requirePossibleDate(shop: ShopContext, date: string): void {
  const { series, fyCode } = nextBillNumber(shop, date);
  const isBooked = (where: Where<StoredInvoice>) => invoices.first(shop, { where: { ...where, series } }) !== undefined;
  // Each year has numbers of its own, so on its last night a bill may be overtaken by the first of the new year.
  const isLate = isBooked({ fyCode, date: { above: date } }) || isBooked({ date: { above: addDays(date, 1) } });
  if (isLate || date < (shop.device.pairedOn ?? date)) throw refusal('BACKDATE_NOT_ALLOWED');
}

export function voidNumber(
  shop: ShopContext,
  { serial, prefix = shop.profile.invoicePrefix ?? '', date, reason }: VoidNumberRequest,
): { number: string } {
  requireNextSerial(shop, serial, date);
  const numbering = takeNumber(shop, billSeries(shop), { date, prefix });
  const { id, number } = voidedNumbers.add(shop, { ...numbering, date, reason });
  audit(shop, 'INVOICE_VOID_NUMBER', { number, reason }, { entityId: id });
  return { number };
}
