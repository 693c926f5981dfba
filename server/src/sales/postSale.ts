import { randomUUID } from 'node:crypto';
import type { LineItem } from '@mirvo/domain/api/journals.ts';
import type { PaidSale } from '@mirvo/domain/api/sales.ts';
import type { StaffName } from '@mirvo/domain/api/staff.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { isOddSize } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { loyaltyPointsEarned } from '@mirvo/domain/loyalty.ts';
import { stockItemOf, warrantyDaysOf } from '#articles/pairs.ts';
import { variants, type StoredArticle } from '#articles/records.ts';
import { arrivalsOf, lastArrival } from '#articles/stockAge.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { requireOpenDay } from '#core/dayBook.ts';
import { groupsOf } from '#core/groups.ts';
import type { JournalSource } from '#core/journal.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, secondsInShop, takeOut } from '#core/stockJournal.ts';
import { documentCustomer, type StoredCustomer } from '#customers/records.ts';
import { findOrCreateCustomer } from '#customers/saveCustomer.ts';
import { postPoints } from '#offers/loyalty.ts';
import { couponUses } from '#offers/records.ts';
import { pairsHere } from '#stock/marks.ts';
import { billSeries } from './billNumbers.ts';
import { markEstimateBilled } from './estimates.ts';
import { invoiceSource } from './invoiceViews.ts';
import { approvalsFor, documentLine, quoteSale, type Quote, type QuotedLine } from './quote.ts';
import { invoiceLines, invoices, type BilledLine, type StoredInvoice } from './records.ts';
import { settleBill } from './settle.ts';

interface SaleOptions {
  /** The sale as priced already; at this moment's prices unless given. */
  quote?: Quote;
  /**
   * The device's own unless given. A bill that the device does not hear of needs another series, because the device
   * would print the same number on its next offline bill.
   */
  series?: string;
  /** The next one of the series unless given. */
  numbering?: ReturnType<typeof takeNumber>;
  /** When the pairs left, if not now. */
  soldAt?: string | undefined;
  /** Who made the bill, if not the person whose device sends it. */
  cashier?: StaffName | undefined;
  /**
   * For the new pairs of an exchange: the bill that pairs came back from, how much of the new ones those pay for, and the
   * points that they had earned. Only what is paid on top earns more.
   */
  exchange?: { invoiceId: string | null; credit: number; points?: number };
}

/** What a bill's line keeps of its article as it stood on that day. Seconds carry no warranty. */
export function stockFacts(
  shop: ShopContext,
  article: StoredArticle,
  { variantId, size }: Pick<LineItem, 'variantId' | 'size'>,
  date: string,
  seconds = false,
) {
  const warrantyDays = seconds ? 0 : warrantyDaysOf(shop, article);
  return {
    brandId: article.brandId,
    categoryId: article.categoryId,
    articleKind: article.kind,
    articleStatus: article.status,
    stockedOn: lastArrival(arrivalsOf(shop, { variantId })),
    oddSize: isOddSize(article.sizes, size),
    warrantyTill: warrantyDays > 0 ? addDays(date, warrantyDays) : null,
  };
}

function invoiceLine(shop: ShopContext, line: QuotedLine, index: number, date: string): BilledLine {
  const soldAs = pick(line.variant, ['brandId', 'categoryId', 'kind', 'status']);
  return {
    ...documentLine(shop, line, index),
    ...stockFacts(shop, { ...line.pair.article, ...soldAs }, line.variant, date, line.seconds),
    id: randomUUID(),
    familyMemberId: line.familyMemberId,
    cost: line.price.cost,
    returnedQty: 0,
  };
}

/** A bill made offline may name seconds that another counter has sold since: a good pair has passed for one. */
function takeSeconds(shop: ShopContext, source: JournalSource, change: Parameters<typeof takeOut>[2]): void {
  const { variantId, articleNo, qty: pairs } = change;
  if (!shop.afterTheFact || pairs <= secondsInShop(shop, variantId)) return takeOut(shop, source, change, ['SECONDS']);
  shop.requireApproval('STOCK_ADJUST', { articleNo, pairs });
  moveStock(shop, source, [{ ...change, bucket: 'GOOD', qty: -pairs }], { allowNegative: true });
}

function takePairs(
  shop: ShopContext,
  source: JournalSource,
  { lines, locationId }: Quote,
  type: 'SALE' | 'EXCHANGE_OUT',
): void {
  const changes = lines.map(({ pair, qty, bucket, variant }) => ({
    ...stockItemOf(pair),
    type,
    qty: -qty,
    bucket,
    locationId,
    cost: variant.cost,
  }));
  // Good pairs may still await their purchase. Seconds were put aside one by one, or a good pair could pass for one.
  const allowNegative = shop.settings.allowNegativeStock || shop.afterTheFact;
  for (const change of changes) {
    if (change.bucket === 'GOOD') moveStock(shop, source, [change], { allowNegative });
    else takeSeconds(shop, source, { ...change, qty: -change.qty });
  }
  for (const [{ variantId, variant }, own] of groupsOf(lines, (line) => line.variantId)) {
    const { oldMrpQty } = variants.get(shop, variantId);
    const pairs = sumOf(own, ({ oldMrp, qty }) => (oldMrp ? qty : 0));
    if (pairs > oldMrpQty) shop.requireApproval('PRICE_CHANGE', { articleNo: variant.articleNo, pairs });
    if (oldMrpQty === 0) continue;
    // Old stickers also leave on pairs sold at the new MRP, and must not reappear with the next delivery.
    const inStock = pairsHere(shop, variantId);
    // While the older stickers say more than the MRP, nobody names them, and the oldest pairs are supposed to go first.
    const left = oldMrpQty - ((variant.oldMrp ?? 0) > variant.mrp ? sumOf(own, ({ qty }) => qty) : pairs);
    variants.update(shop, variantId, { oldMrpQty: Math.max(0, Math.min(left, inStock)) });
  }
}

/** Call it before the bill is stored: a referral is rewarded on the customer's first. */
function earnPoints(
  shop: ShopContext,
  source: JournalSource,
  customer: StoredCustomer,
  spent: number,
  kept: number,
): number {
  const { loyalty } = shop.settings;
  const points = kept + loyaltyPointsEarned(spent, loyalty);
  postPoints(shop, source, customer.id, 'EARN', points);
  if (
    loyalty.enabled &&
    customer.referredById &&
    invoices.count(shop, { where: { customerId: customer.id, status: 'ACTIVE' } }) === 0
  ) {
    postPoints(shop, { ...source, note: customer.name }, customer.referredById, 'EARN', loyalty.referralPoints);
  }
  return points;
}

/** Books a retail bill: its number, its pairs out of stock, its payment, points and coupon. `cancelInvoice` undoes it. */
export function postSale(
  shop: ShopContext,
  sale: PaidSale,
  options: SaleOptions = {},
): { invoice: StoredInvoice; lines: BilledLine[] } {
  const { quote = quoteSale(shop, sale), series = billSeries(shop), exchange } = options;
  const { cashier = shop.staff } = options;
  const { id } = sale;
  const {
    date,
    totals: { profit, ...totals },
  } = quote;
  if (sale.expectTotal !== undefined && sale.expectTotal !== totals.total)
    // The coupon was good when the customer was told the total, and may have been used up while the bill waited.
    throw quote.refusedCoupon ?? refusal('TOTAL_MISMATCH', { expected: sale.expectTotal, total: totals.total });
  requireOpenDay(shop, date);
  // An exchange has no discount of the cashier's own, only that of the pair which came back.
  if (!exchange) for (const { kind, details } of approvalsFor(shop, quote)) shop.requireApproval(kind, details);

  const customer = quote.customer ?? (sale.customer && findOrCreateCustomer(shop, sale.customer));
  const customerId = customer?.id ?? null;
  const { numbering = takeNumber(shop, series, { date, prefix: shop.profile.invoicePrefix ?? '' }) } = options;
  const source = { ...invoiceSource({ id, ...numbering }), date, at: options.soldAt, by: cashier };
  const lines = quote.lines.map((line, index) => invoiceLine(shop, line, index, date));
  takePairs(shop, source, quote, exchange ? 'EXCHANGE_OUT' : 'SALE');
  const settlement = settleBill(shop, source, {
    total: totals.total,
    credit: exchange?.credit,
    customer,
    tenders: sale.payments,
    dueDate: sale.dueDate,
  });
  const { credit = 0, points: kept = 0 } = exchange ?? {};
  const spent = totals.total - (settlement.paid.LOYALTY ?? 0) - credit;
  const loyaltyEarned = customer ? earnPoints(shop, source, customer, spent, kept) : 0;
  if (quote.couponId) couponUses.insert(shop, { id, couponId: quote.couponId, customerId });
  const salesman = lines.find((line) => line.salesmanId);

  const invoice = invoices.insert(shop, {
    id,
    ...numbering,
    date,
    createdAt: options.soldAt ?? shop.now,
    kind: 'RETAIL',
    status: 'ACTIVE',
    offline: sale.proposedSerial !== undefined,
    locationId: quote.locationId,
    originalInvoiceId: exchange?.invoiceId ?? null,
    estimateId: sale.estimateId,
    customerId,
    customer: customer && documentCustomer(customer),
    customerName: customer?.name ?? null,
    customerPhone: customer?.mobile ?? null,
    placeOfSupply: (quote.interState ? customer?.stateCode : shop.profile.stateCode) ?? null,
    taxMode: quote.taxMode,
    gstMode: quote.gstMode,
    exchangeDays: shop.settings.exchangeDays,
    interState: quote.interState,
    priceInclusive: quote.priceInclusive,
    ...totals,
    manualDiscount: quote.manualDiscount,
    offerDiscount: quote.offerDiscount,
    offers: quote.offers,
    couponCode: quote.coupon?.ok ? quote.coupon.code : null,
    cost: profit === null ? undefined : totals.taxable - profit,
    ...settlement,
    loyaltyEarned,
    cashierId: cashier.id,
    cashierName: cashier.name,
    salesmanId: salesman?.salesmanId ?? null,
    salesmanName: salesman?.salesmanName ?? null,
    notes: sale.notes,
    creditNotes: [],
    printed: sale.proposedSerial !== undefined,
    cancelledAt: null,
    cancelledByName: null,
    cancelReason: null,
  });
  for (const line of lines)
    invoiceLines.insert(shop, { ...line, invoiceId: id, date, status: 'ACTIVE', kind: 'RETAIL', customerId });
  markEstimateBilled(shop, invoice);

  const { number, total, udhaarAmount: udhaar } = invoice;
  audit(shop, 'INVOICE_CREATE', { number, customer: customer?.name, total, udhaar }, { entityId: id });
  shop.emit('invoice.created', { id });
  return { invoice, lines };
}
