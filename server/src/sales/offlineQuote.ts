import type { KnownPair } from '@mirvo/domain/api/offline.ts';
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
import { recordsLostAt } from './lostRecords.ts';
import { quoteSale, type Quote, type QuoteTerms } from './quote.ts';
import { invoices } from './records.ts';

/** How old the prices may be that a device bills by. */
const DAYS_OFFLINE = 30;
/** A price is shown some time before it is paid, and a device's clock may be wrong. */
const TIME_SLACK_MS = 3600_000;
/** A device's copy of the prices follows a change within a minute, and may just be on its way when the line breaks. */
const COPY_LAG_MS = 2 * 60_000;
const DAY_MS = 24 * 3600_000;

const momentOf = (date: string, time: string) => Date.parse(`${date}T${time}+05:30`);

/** The moment that its device says, or else some time on its day. */
export function timeOfSale({ soldAt }: Pick<PaidSale, 'soldAt'>, date: string) {
  if (soldAt && toIstDate(soldAt) === date) return { soldAfter: soldAt, soldBefore: soldAt };
  const dayStart = momentOf(date, '00:00');
  return { soldAfter: new Date(dayStart).toISOString(), soldBefore: new Date(dayStart + DAY_MS).toISOString() };
}

/**
 * The moment whose prices the device must have known, going by its bills. An online one was priced here, at the prices of
 * its time. But those that were very new then its copy may not have had yet.
 */
function pricesKnownFrom(shop: ShopContext, date: string): string {
  const earliest = addDays(date, -DAYS_OFFLINE);
  const last = (offline: boolean) =>
    invoices.first(shop, {
      where: { series: billSeries(shop), offline, date: { from: earliest, to: date } },
      newestFirst: true,
    });
  const known = [earliest, last(true)?.pricesFrom ?? earliest];
  const online = last(false);
  if (online) known.push(new Date(Date.parse(online.createdAt) - COPY_LAG_MS).toISOString());
  return known.toSorted().at(-1) ?? earliest;
}

/** A minute from every stretch of the day over which the same offers run. */
function turningTimes(all: readonly OfferTerms[], date: string): string[] {
  const minuteAfter = (time: string) => toIstTime(momentOf(date, time) + 60_000);
  return all.flatMap(({ fromTime, toTime }) => (fromTime && toTime ? [fromTime, minuteAfter(toTime)] : []));
}

/** Terms that come to the same total may split it into other taxes. */
const taxOf = ({ taxMode, interState, lines }: Quote): string =>
  JSON.stringify([
    taxMode,
    interState,
    lines.map(({ variant, price }) => [variant.hsn, price.gstRateBp, price.taxable]),
  ]);

/** An article may have another name or number by now than the paper gives it. */
function asNamedOnPaper(quote: Quote, known: readonly KnownPair[] = []): Quote {
  const lines = quote.lines.map((line, index) => {
    const { articleNo, name } = known[index] ?? line.variant;
    return { ...line, variant: { ...line.variant, articleNo, name } };
  });
  return { ...quote, lines };
}

/**
 * An offline bill does not say which prices and offers its device knew of, and its customer has long paid and gone. So it
 * stands if it comes to the printed total on any terms that the device can have had, those of the moment of sale first.
 * `pricesFrom` is the oldest moment whose terms come to it.
 */
export function quoteOffline(shop: ShopContext, sale: PaidSale, date: string): { quote: Quote; pricesFrom: string } {
  const pairs = sale.lines.flatMap(({ variantId }) => variants.find(shop, variantId) ?? []);
  const knownSince = pricesKnownFrom(shop, date);
  const { soldAfter, soldBefore } = timeOfSale(sale, date);
  const buyer = sale.asMade?.customer ?? sale.customer;
  const place = { date, locationId: mainPlaceAt(shop, soldAfter).id, buyer };
  const likelyTimes = [...(sale.soldAt ? [toIstTime(sale.soldAt)] : []), toIstTime(shop.now), '23:59'];
  const isPossible = (time: string) =>
    momentOf(date, time) > Date.parse(knownSince) - TIME_SLACK_MS &&
    momentOf(date, time) < Date.parse(shop.now) + TIME_SLACK_MS;
  let likeliest: Quote | Refusal | undefined;

  /** The sale at these terms, if it comes to its printed total. */
  function quoteAt(version: Pick<QuoteTerms, 'before' | 'asMade'>, offers: readonly OfferTerms[]): Quote | undefined {
    for (const time of new Set([...likelyTimes, ...turningTimes(offers, date)].filter(isPossible))) {
      const terms: QuoteTerms = { ...place, ...version, time };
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
    return undefined;
  }
  /** At the terms that held before a moment, or at the present ones. */
  const quoteBefore = (before: string | undefined) => quoteAt({ before }, offersBefore(shop, before ?? shop.now));

  const changes = [...offerChanges(shop), ...priceChanges(shop, pairs), ...pricingChanges(shop)];
  const later = [...new Set(changes.filter((moment) => moment > knownSince))].toSorted();
  const versions = [...later, undefined];
  const atSale = versions.findIndex((before) => before === undefined || before > soldBefore);
  const { asMade } = sale;

  /** The device may not have known of a new tax rate either, though the total is the same. */
  function asPrinted(quote: Quote): Quote {
    const paper = asMade && quoteAt({ asMade }, asMade.offers);
    const isAsTaxed = (one: Quote | undefined) => one && paper && taxOf(one) === taxOf(paper);
    const taxed = isAsTaxed(quote) ? quote : versions.map(quoteBefore).find(isAsTaxed);
    return asNamedOnPaper(taxed ?? quote, asMade?.pairs);
  }

  for (const before of [...versions.slice(0, atSale + 1).toReversed(), ...versions.slice(atSale + 1)]) {
    const quote = quoteBefore(before);
    if (!quote) continue;
    if (versions.indexOf(before) < atSale) shop.requireApproval('PRICE_CHANGE', { amount: quote.totals.total });
    const oldest = versions.findIndex((version) => version === before || quoteBefore(version));
    return { quote: asPrinted(quote), pricesFrom: later[oldest - 1] ?? knownSince };
  }
  // With its records the shop may have lost the terms that the device knew.
  const lost = asMade && recordsLostAt(shop) > knownSince && quoteAt({ asMade }, asMade.offers);
  if (lost) {
    // For which there is only the device's word.
    shop.requireApproval('PRICE_CHANGE', { amount: lost.totals.total });
    return { quote: asNamedOnPaper(lost, asMade.pairs), pricesFrom: knownSince };
  }
  if (likeliest && !(likeliest instanceof Refusal)) return { quote: likeliest, pricesFrom: knownSince };
  throw likeliest ?? refusal('BACKDATE_NOT_ALLOWED');
}
