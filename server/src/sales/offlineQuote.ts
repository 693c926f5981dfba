import type { PaidSale } from '@mirvo/domain/api/sales.ts';
import { addDays, toIstDate, toIstTime } from '@mirvo/domain/dates.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { priceChanges } from '#articles/priceHistory.ts';
import { variants } from '#articles/records.ts';
import { Refusal, refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { mainPlaceAt } from '#masters/records.ts';
import { offerChanges, offersBefore } from '#offers/history.ts';
import { pricingChanges } from '#shops/pricingHistory.ts';
import { billSeries } from './billNumbers.ts';
import { quoteSale, type Quote, type QuoteTerms } from './quote.ts';
import { invoices } from './records.ts';

/** How old the prices may be that a device bills by. */
const DAYS_OFFLINE = 30;
/** A price is shown some time before it is paid, and a device's clock may be wrong. */
const TIME_SLACK_MS = 3600_000;
const DAY_MS = 24 * 3600_000;

const momentOf = (date: string, time: string) => Date.parse(`${date}T${time}+05:30`);

/** The moment that its device says, or else some time on its day. */
export function timeOfSale({ soldAt }: Pick<PaidSale, 'soldAt'>, date: string) {
  if (soldAt && toIstDate(soldAt) === date) return { soldAfter: soldAt, soldBefore: soldAt };
  const dayStart = momentOf(date, '00:00');
  return { soldAfter: new Date(dayStart).toISOString(), soldBefore: new Date(dayStart + DAY_MS).toISOString() };
}

/** The device's last online bill was priced here, so it has known the prices of that moment ever since. */
function lastInTouch(shop: ShopContext, date: string): string {
  const earliest = addDays(date, -DAYS_OFFLINE);
  const where = { series: billSeries(shop), offline: false, date: { from: earliest, to: date } };
  return invoices.first(shop, { where, newestFirst: true })?.createdAt ?? earliest;
}

/** A minute from every stretch of the day over which the same offers run. */
function turningTimes(all: readonly OfferTerms[], date: string): string[] {
  const minuteAfter = (time: string) => toIstTime(momentOf(date, time) + 60_000);
  return all.flatMap(({ fromTime, toTime }) => (fromTime && toTime ? [fromTime, minuteAfter(toTime)] : []));
}

/** The terms that the device may have billed by, the likeliest first. */
function* possibleTerms(shop: ShopContext, sale: PaidSale, date: string): Generator<QuoteTerms> {
  const { lines, soldAt } = sale;
  const knownSince = lastInTouch(shop, date);
  const terms = { date, locationId: mainPlaceAt(shop, timeOfSale(sale, date).soldAfter).id, knownSince };
  const isPossible = (time: string) =>
    momentOf(date, time) > Date.parse(knownSince) - TIME_SLACK_MS &&
    momentOf(date, time) < Date.parse(shop.now) + TIME_SLACK_MS;
  const timesUnder = (offers: readonly OfferTerms[]) => {
    const likely = [...(soldAt ? [toIstTime(soldAt)] : []), toIstTime(shop.now), '23:59'];
    return new Set([...likely, ...turningTimes(offers, date)].filter(isPossible));
  };

  for (const time of timesUnder([])) yield { ...terms, time };
  const articleIds = lines.flatMap(({ variantId }) => variants.find(shop, variantId)?.articleId ?? []);
  const changes = [shop.now, ...offerChanges(shop), ...priceChanges(shop, articleIds), ...pricingChanges(shop)];
  const later = changes.filter((moment) => moment > knownSince);
  for (const before of [...new Set(later)].toSorted().toReversed())
    for (const time of timesUnder(offersBefore(shop, before))) yield { ...terms, time, before };
}

/**
 * An offline bill does not say which prices and offers its device knew of, and its customer has long paid and gone. So it
 * stands if it comes to the printed total on any terms that the device can have had.
 */
export function quoteOffline(shop: ShopContext, sale: PaidSale, date: string): Quote {
  let likeliest: Quote | Refusal | undefined;
  for (const terms of possibleTerms(shop, sale, date)) {
    try {
      const quote = quoteSale(shop, sale, terms);
      if (sale.expectTotal === undefined || quote.totals.total === sale.expectTotal) return quote;
      likeliest ??= quote;
    } catch (error) {
      // A discount, say, may be more than the pair costs by now.
      if (!(error instanceof Refusal)) throw error;
      likeliest ??= error;
    }
  }
  if (likeliest && !(likeliest instanceof Refusal)) return likeliest;
  throw likeliest ?? refusal('BACKDATE_NOT_ALLOWED');
}
