import type { PaidSale } from '@mirvo/domain/api/sales.ts';
import { toIstDate, toIstTime } from '@mirvo/domain/dates.ts';
import { Refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { mainPlaceAt } from '#masters/records.ts';
import { quoteSale, type Quote, type QuoteTerms } from './quote.ts';

const DAY_MS = 24 * 3600_000;
/** Of a total in whole tens of rupees. */
const MOST_ROUND_OFF = 5_00;

/** The moment that its device says, or else some time on its day. */
export function timeOfSale({ soldAt }: Pick<PaidSale, 'soldAt'>, date: string) {
  if (soldAt && toIstDate(soldAt) === date) return { soldAfter: soldAt, soldBefore: soldAt };
  const dayStart = Date.parse(`${date}T00:00+05:30`);
  return { soldAfter: new Date(dayStart).toISOString(), soldBefore: new Date(dayStart + DAY_MS).toISOString() };
}

/** What the customer paid, and what of it is whose tax. */
const sumsOf = ({ totals: { total, slabs } }: Quote) => JSON.stringify([total, slabs]);

/** Null for a sale that would be refused. */
function quoteByTheBooks(shop: ShopContext, sale: PaidSale, terms: QuoteTerms): Quote | null {
  try {
    return quoteSale(shop, sale, terms);
  } catch (error) {
    if (error instanceof Refusal) return null;
    throw error;
  }
}

function quoteAsMade(shop: ShopContext, sale: PaidSale, terms: QuoteTerms): Quote {
  const quote = quoteSale(shop, sale, terms);
  const agreedTotals = terms.asMade?.lineTotals;
  if (!agreedTotals || quote.totals.total === sale.expectTotal) return quote;
  // The customer was told a price of ours that the device could not have worked out, and as we rounded it then: just
  // before midnight, say.
  const told = quoteSale(shop, { ...sale, billDiscount: 0 }, { ...terms, agreedTotals });
  const total = sale.expectTotal ?? told.totals.total;
  const roundOff = told.totals.roundOff + total - told.totals.total;
  return Math.abs(roundOff) > MOST_ROUND_OFF ? told : { ...told, totals: { ...told.totals, total, roundOff } };
}

/**
 * The customer has paid and gone, so an offline bill is priced by what its device knew, and comes to what is printed on
 * it. Where the shop's own terms come to something else, or would refuse it, the owner is told.
 */
export function quoteOffline(shop: ShopContext, sale: PaidSale, date: string): Quote {
  const { asMade, soldAt = shop.now } = sale;
  const pricedAt = asMade?.pricedAt ?? soldAt;
  const locationId = mainPlaceAt(shop, timeOfSale(sale, date).soldAfter).id;
  const terms = { date, time: toIstTime(pricedAt), locationId, buyer: asMade?.customer ?? sale.customer };
  if (!asMade) return quoteSale(shop, sale, terms);

  const printed = quoteAsMade(shop, sale, { ...terms, date: toIstDate(pricedAt), asMade });
  const byTheBooks = quoteByTheBooks(shop, sale, terms);
  if (!byTheBooks || sumsOf(printed) !== sumsOf(byTheBooks)) {
    // Perhaps only the tax in it is another.
    const amount = byTheBooks && Math.abs(printed.totals.total - byTheBooks.totals.total);
    shop.requireApproval('PRICE_CHANGE', { amount: amount || null });
  }
  return printed;
}
