import type { SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { PaidSale } from '@mirvo/domain/api/sales.ts';
import { OFFLINE_PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import { bringSizeBack } from '#articles/variantEdits.ts';
import { requireOpenDay } from '#core/dayBook.ts';
import { bookOnce } from '#core/once.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { customers } from '#customers/records.ts';
import { putBackCounted } from '#stockAudits/lateSales.ts';
import { nextBillNumber, requireNextSerial, requirePossibleDate, voidNumber } from './billNumbers.ts';
import { forgetHold } from './holds.ts';
import { savedInvoice } from './invoiceViews.ts';
import { timeOfSale, quoteOffline } from './offlineQuote.ts';
import { postSale } from './postSale.ts';
import { invoices } from './records.ts';

/** People whom the shop has removed since, say by restoring a backup, are no reason to lose a bill of theirs. */
function withKnownPeople(shop: ShopContext, sale: PaidSale): PaidSale {
  const lines = sale.lines.map((line) => ({
    ...line,
    salesmanId: staffMembers.find(shop, line.salesmanId)?.id ?? null,
  }));
  return { ...sale, lines, customerId: customers.find(shop, sale.customerId)?.id ?? null };
}

function postOffline(shop: ShopContext, sale: PaidSale, serial: number, date: string): void {
  requireNextSerial(shop, serial, date);
  requirePossibleDate(shop, date);
  requireOpenDay(shop, date);
  if (sale.payments.some(({ mode }) => !OFFLINE_PAYMENT_MODES.includes(mode))) throw refusal('OFFLINE_PAYMENT_MODE');
  // The pair has left the shop, so its size was retired by mistake.
  for (const line of sale.lines) bringSizeBack(shop, line);
  const known = withKnownPeople(shop, sale);
  const { quote, pricesFrom } = quoteOffline(shop, known, date);
  const time = timeOfSale(sale, date);
  for (const { pair, qty, bucket } of quote.lines)
    if (bucket === 'GOOD') putBackCounted(shop, { pair, qty, locationId: quote.locationId, ...time });
  const { soldAt, prefix } = sale;
  const { invoice } = postSale(shop, known, { quote, prefix, soldAt });
  invoices.update(shop, invoice.id, { soldAt, pricesFrom });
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
  shop.bookAfterTheFact();
  postOffline(shop, sale, proposedSerial, date);
}

/**
 * Saves a bill from the counter, once. When the answer to an online save is lost, the counter sends the same
 * bill again as an offline one; what that adds or drops is left out of the comparison with the first.
 */
export function saveCounterBill(shop: ShopContext, sale: PaidSale): SavedInvoice {
  const { date = shop.today, proposedSerial, prefix, ...rest } = sale;
  const { expectTotal: _total, couponCode: _coupon, soldAt: _soldAt, ...contents } = rest;
  bookOnce(shop, sale.id, ['invoice', contents], () => post(shop, sale));
  const saved = savedInvoice(shop, sale.id);
  // The device drew a second number for a bill that had one. Left open, it would hold up every bill behind it.
  if (proposedSerial === nextBillNumber(shop, date).next)
    voidNumber(shop, { serial: proposedSerial, prefix, date, reason: `= ${saved.invoice.number}` });
  return saved;
}
