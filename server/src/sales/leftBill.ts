import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { VoidNumberRequest } from '@mirvo/domain/api/offline.ts';
import type { leftInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { financialYearOf } from '@mirvo/domain/dates.ts';
import { comparable } from '@mirvo/domain/text.ts';
import type { z } from 'zod';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { devices } from '#core/shopRecords.ts';
import { isNumberUsed } from './billNumbers.ts';
import { postOffline, postOnce } from './counterBill.ts';
import { savedInvoice } from './invoiceViews.ts';
import type { postSale } from './postSale.ts';
import { invoiceLines, invoices, type BilledLine, type StoredInvoice } from './records.ts';

const isSeriesInUse = (shop: ShopContext, seriesCode: string) =>
  devices.first(shop, { where: { seriesCode, active: true } }) !== undefined;

/**
 * Nobody else draws the numbers of a device that has gone, so each that it printed is taken, in any order. Those between
 * them may be lost with their server.
 */
function takeLeftNumber(
  shop: ShopContext,
  { series, serial, prefix, date }: Omit<VoidNumberRequest, 'reason'> & { series: string },
) {
  const { code: fyCode } = financialYearOf(date);
  if (isSeriesInUse(shop, series) || isNumberUsed(shop, { series, fyCode, serial }))
    throw refusal('NUMBER_ALREADY_USED', { serial });
  return takeNumber(shop, series, { date, prefix, lostSerial: serial });
}

/** An article may have been renamed meanwhile, or lost and entered again. */
function areSamePairs(some: BilledLine[], others: BilledLine[]): boolean {
  const textOf = ({ name, colour, size }: BilledLine) => comparable(`${name} ${colour} ${size}`);
  return some.every((one) =>
    others.some((other) => one.variantId === other.variantId || textOf(one) === textOf(other)),
  );
}

/** The bill that somebody made of the same sale while this one waited, as far as the pairs tell. */
function findTypedIn(shop: ShopContext, { invoice, lines }: ReturnType<typeof postSale>): StoredInvoice | undefined {
  const { date, createdAt, pairs } = invoice;
  const where = { date: { from: date }, createdAt: { above: createdAt }, status: 'ACTIVE', pairs } as const;
  return invoices.list(shop, { where }).find(({ id, series }) => {
    const theirs = invoiceLines.list(shop, { where: { invoiceId: id } });
    return isSeriesInUse(shop, series) && areSamePairs(lines, theirs) && areSamePairs(theirs, lines);
  });
}

/** Saves a bill as its device had printed it, which has been removed since, or belonged to a server that was lost. */
export function saveLeftBill(shop: ShopContext, request: z.output<typeof leftInvoiceRequest>): SavedInvoice {
  const { shopId, series, isAnother, ...sale } = request;
  if (shopId !== shop.id && !shop.profile.formerIds?.includes(shopId)) throw refusal('NOT_FOUND', { what: 'shop' });
  postOnce(shop, sale, () => {
    const { date, proposedSerial: serial, prefix } = sale;
    const numbering = takeLeftNumber(shop, { series, serial, prefix, date });
    const day = date < shop.today ? date : shop.today;
    const booked = postOffline(shop, sale, { numbering, date, day });
    const typedIn = !isAnother && findTypedIn(shop, booked);
    if (typedIn) throw refusal('BILL_TYPED_IN', { number: typedIn.number });
  });
  return savedInvoice(shop, sale.id);
}
