import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { PaidSale } from '@mirvo/domain/api/sales.ts';
import { addDays, toIstTime } from '@mirvo/domain/dates.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { OFFLINE_PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import { priceChanges } from '#articles/priceHistory.ts';
import { bringSizeBack } from '#articles/variantEdits.ts';
import { bookOnce } from '#core/once.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { offerChanges, offersBefore } from '#offers/history.ts';
import { pricingChanges } from '#shops/pricingHistory.ts';
import { nextBillNumber, requireNextSerial, requirePossibleDate, voidNumber } from './billNumbers.ts';
import { forgetHold } from './holds.ts';
import { savedInvoice } from './invoiceViews.ts';
import { postSale } from './postSale.ts';
import { quoteSale, type Quote } from './quote.ts';

/** How old the prices may be that a device bills by. */
const DAYS_OFFLINE = 30;

/** A minute from every stretch of the day over which the same offers run. */
function turningTimes(all: readonly OfferTerms[], date: string): string[] {
  const minuteAfter = (time: string) => toIstTime(Date.parse(`${date}T${time}+05:30`) + 60_000);
  return [
    ...new Set(all.flatMap(({ fromTime, toTime }) => (fromTime && toTime ? [fromTime, minuteAfter(toTime)] : []))),
  ];
}

/**
 * An offline bill does not say at what time it was made, nor which prices and offers its device knew of, and its
 * customer has long paid and gone. So it stands if it comes to the printed total at some time of its day, on the
 * shop's present terms or on those from before one of their changes.
 */
function quoteOffline(shop: ShopContext, sale: PaidSale, date: string): Quote {
  const asToday = quoteSale(shop, sale, { date });
  if (sale.expectTotal === undefined || asToday.totals.total === sale.expectTotal) return asToday;
  const articleIds = asToday.lines.map((line) => line.pair.article.id);
  const changes = [shop.now, ...offerChanges(shop), ...priceChanges(shop, articleIds), ...pricingChanges(shop)];
  const recent = changes.filter((moment) => moment >= addDays(date, -DAYS_OFFLINE));
  for (const before of [...new Set(recent)].toSorted().toReversed()) {
    for (const time of [undefined, ...turningTimes(offersBefore(shop, before), date)]) {
      const quote = quoteSale(shop, sale, { date, time, before });
      if (quote.totals.total === sale.expectTotal) return quote;
    }
  }
  return asToday;
}

function post(shop: ShopContext, sale: PaidSale): void {
  forgetHold(shop, sale.id);
  const { proposedSerial, date = shop.today } = sale;
  if (proposedSerial === undefined) {
    if (!shop.settings.lines.retail) throw refusal('LINE_OFF', { line: 'retail' });
    if (date !== shop.today) throw refusal('BACKDATE_NOT_ALLOWED');
    postSale(shop, sale);
    return;
  }
  requireNextSerial(shop, proposedSerial, date);
  requirePossibleDate(shop, date);
  if (sale.payments.some(({ mode }) => !OFFLINE_PAYMENT_MODES.includes(mode))) throw refusal('OFFLINE_PAYMENT_MODE');
  // The pair has left the shop, so its size was retired by mistake.
  for (const line of sale.lines) bringSizeBack(shop, line);
  postSale(shop, sale, { quote: quoteOffline(shop, sale, date) });
}

/**
 * Saves a bill from the counter, once. When the answer to an online save is lost, the counter sends the same
 * bill again as an offline one; what that adds or drops is left out of the comparison with the first.
 */
export function saveCounterBill(shop: ShopContext, sale: PaidSale): SavedInvoice {
  const { date = shop.today, proposedSerial, expectTotal: _total, couponCode: _coupon, ...contents } = sale;
  bookOnce(shop, sale.id, ['invoice', contents], () => post(shop, sale));
  const saved = savedInvoice(shop, sale.id);
  // The device drew a second number for a bill that had one. Left open, it would hold up every bill behind it.
  if (proposedSerial === nextBillNumber(shop, date).next)
    voidNumber(shop, { serial: proposedSerial, date, reason: `= ${saved.invoice.number}` });
  return saved;
}
