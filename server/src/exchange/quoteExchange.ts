import type {
  ExchangeApprovalKind,
  ExchangePreview,
  ExchangeRequest,
  ExchangeSettlement,
} from '@mirvo/domain/api/exchange.ts';
import { saleRequest, type Sale } from '@mirvo/domain/api/sales.ts';
import type { TaxMode } from '@mirvo/domain/billCalculator.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { getPair } from '#articles/pairs.ts';
import { requirePairsAtHand } from '#claims/heldPairs.ts';
import { totalOf } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { billsOfPairs, unpaidUdhaar } from '#customers/udhaar.ts';
import { defaultLocation } from '#masters/records.ts';
import { shortagesOf } from '#sales/preview.ts';
import { quoteSale, type Quote } from '#sales/quote.ts';
import { invoiceLines, invoices, type StoredInvoice } from '#sales/records.ts';
import { moneyLeftIn } from './moneyInBill.ts';
import { exchangeWindow } from './returnableBills.ts';
import { mrpWithGst, priceSwaps, type TakenPairs } from './swappedPairs.ts';
import { creditOnBill, creditWithoutBill, slabsOf, type Credit } from './valueReturns.ts';

/** An exchange as the server works it out. The preview shows one and the posting books one. */
export interface ExchangeQuote {
  invoice: StoredInvoice | null;
  customer: StoredCustomer | null;
  locationId: string;
  taxMode: TaxMode;
  withinWindow: boolean;
  credit: Credit;
  newBill: { sale: Sale; quote: Quote; taken: TakenPairs[] } | null;
  /** What of the credit for the new pairs the customer had paid in money. */
  moneyOnExchange: number;
  settlement: ExchangeSettlement;
  approvals: ExchangeApprovalKind[];
}

/**
 * What is still owed on a bill sold on udhaar, which its pairs set off when they come back, as far as `money` is what they
 * were sold for. Nobody gets money back for pairs that they have not paid for, nor for those of an exchange that were paid
 * with unpaid pairs.
 */
export function udhaarToSetOff(shop: ShopContext, invoice: StoredInvoice | null | undefined, money: number): number {
  if (!invoice?.customerId) return 0;
  const bills = billsOfPairs(shop, invoice.id);
  const owed = unpaidUdhaar(shop, invoice.customerId).filter(({ refId }) => refId && bills.includes(refId));
  return Math.max(0, Math.min(totalOf(owed), money));
}

/**
 * Of the credit that nobody takes as money, `money` was paid in money. That pays what else the customer owes, and only the
 * rest is kept: a debt paid with points would turn them into money when its pair comes back.
 */
export function payOtherDues<T extends Pick<ExchangeSettlement, 'udhaarAdjusted' | 'balance'>>(
  shop: ShopContext,
  customerId: string | null | undefined,
  settlement: T,
  money: number,
): T {
  const { udhaarAdjusted, balance } = settlement;
  const owed = customerId ? customerLedger.balances(shop, customerId).UDHAAR : 0;
  const more = Math.max(0, Math.min(balance, money, owed - udhaarAdjusted));
  return { ...settlement, udhaarAdjusted: udhaarAdjusted + more, balance: balance - more };
}

/** Pairs of a bill must be with their customer, and others cannot have cost more than they do today. */
function checkPairs(shop: ShopContext, { lines }: Credit): void {
  for (const { invoiceLineId, variantId, qty, paidPerPair, articleNo } of lines) {
    const sold = invoiceLines.find(shop, invoiceLineId);
    const mrp = mrpWithGst(shop, getPair(shop, variantId));
    if (sold) requirePairsAtHand(shop, sold, qty);
    else if (paidPerPair > mrp) throw refusal('PRICE_ABOVE_MRP', { mrp, articleNo });
  }
}

/** Writes nothing. */
export function quoteExchange(shop: ShopContext, request: ExchangeRequest): ExchangeQuote {
  const { returns, newLines, settle } = request;
  if (returns.length === 0) throw refusal('RETURN_EMPTY');
  const invoice = request.invoiceId ? invoices.get(shop, request.invoiceId) : null;
  const customerId = invoice?.customerId ?? request.customerId;
  const customer = customerId ? customers.get(shop, customerId) : null;
  const credit = invoice ? creditOnBill(shop, invoice, returns) : creditWithoutBill(shop, customer, returns);
  checkPairs(shop, credit);
  if (invoice && invoice.kind !== 'RETAIL' && newLines.length > 0)
    throw refusal('EXCHANGE_RETAIL_ONLY', { number: invoice.number });
  // The pairs change hands at the counter, wherever the bill was made.
  const locationId = defaultLocation(shop).id;

  const taken = priceSwaps(shop, invoice, credit, newLines);
  const sale = saleRequest.parse({ id: 'new', customerId, lines: taken });
  const terms = { locationId, agreedTotals: taken.map((line) => line.agreedTotal) };
  const newBill = newLines.length > 0 ? { sale, quote: quoteSale(shop, sale, terms), taken } : null;

  const newTotal = newBill?.quote.totals.total ?? 0;
  const surplus = Math.max(0, credit.total - newTotal);
  // Points and free vouchers never turn into money: what they paid for stays credit.
  const moneyInBill = invoice ? moneyLeftIn(shop, invoice) : credit.total;
  const udhaarAdjusted = Math.min(surplus, udhaarToSetOff(shop, invoice, moneyInBill));
  const money = moneyInBill - udhaarAdjusted;
  const refundable = Math.max(0, Math.min(surplus - udhaarAdjusted, money));
  const refund = settle === 'REFUND' ? refundable : 0;
  const settleAfter = (refunded: number) =>
    payOtherDues(shop, customerId, { udhaarAdjusted, balance: surplus - udhaarAdjusted - refunded }, money - refunded);
  const settled = settleAfter(refund);
  const moneyLeft = money + udhaarAdjusted - settled.udhaarAdjusted - refund;
  if (refund > 0 && !shop.settings.refundAllowed) throw refusal('REFUND_NOT_ALLOWED');

  const withinWindow = !invoice || exchangeWindow(shop, invoice).status === 'WITHIN';
  const approvals: ExchangeApprovalKind[] = [];
  if (!withinWindow && !shop.special('exchangeAfterWindow')) approvals.push('EXCHANGE_WINDOW');
  if ((!invoice || refund > 0) && !shop.can('returns', 'approve')) approvals.push('RETURN');

  return {
    invoice,
    customer,
    locationId,
    taxMode: invoice?.taxMode ?? (shop.settings.gstMode === 'REGULAR' ? 'GST' : 'NONE'),
    withinWindow,
    credit,
    newBill,
    moneyOnExchange: Math.max(0, Math.min(credit.total - surplus, moneyLeft)),
    approvals,
    settlement: {
      credit: credit.total,
      newTotal,
      toPay: Math.max(0, newTotal - credit.total),
      ...settled,
      refund,
      refundable,
      keepable: settleAfter(0).balance,
      needsCustomer: settled.balance > 0 && !customer,
      settle,
    },
  };
}

const newBillView = (
  shop: ShopContext,
  { quote, taken }: NonNullable<ExchangeQuote['newBill']>,
  { newLines }: ExchangeRequest,
): ExchangePreview['exchange'] => ({
  lines: newLines.map((_, asked) => ({
    total: sumOf(
      quote.lines.filter((_line, index) => taken[index]?.asked === asked),
      ({ price }) => price.total,
    ),
  })),
  totals: { total: quote.totals.total },
  shortages: shortagesOf(shop, quote),
});

export function previewExchange(shop: ShopContext, request: ExchangeRequest): ExchangePreview {
  const { invoice, credit, newBill, settlement, approvals, taxMode, locationId } = quoteExchange(shop, request);
  return {
    settlement,
    credit: {
      pairs: sumOf(credit.lines, (line) => line.qty),
      gst: sumOf(credit.lines, (line) => line.gst),
      slabs: slabsOf(credit).map(({ rateBp }) => ({ rateBp })),
    },
    taxMode,
    exchange: newBill && newBillView(shop, newBill, request),
    approvals: approvals.map((kind) => ({ kind })),
    noBill: !invoice,
    locationId,
  };
}
