import {
  ESTIMATE_LINE_MEMBERS,
  ESTIMATE_ROW_MEMBERS,
  type Estimate,
  type EstimateConversion,
  type EstimateList,
  type estimateListQuery,
} from '@mirvo/domain/api/invoices.ts';
import type { Sale, SaleLine } from '@mirvo/domain/api/sales.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { areAtOldMrp } from '@mirvo/domain/footwear.ts';
import type { z } from 'zod';
import { getPair, variantRecord } from '#articles/pairs.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { takeNumber } from '#core/numbering.ts';
import { Refusal, refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { documentCustomer } from '#customers/records.ts';
import { findOrCreateCustomer } from '#customers/saveCustomer.ts';
import { defaultLocation } from '#masters/records.ts';
import { DOCUMENT_SEARCH_FIELDS } from './invoiceViews.ts';
import { documentLine, quoteSale } from './quote.ts';
import { estimates, type SaleDocumentLine, type StoredEstimate, type StoredInvoice } from './records.ts';

const VALID_DAYS = 15;

function change(shop: ShopContext, id: string, changes: Partial<StoredEstimate>): StoredEstimate {
  shop.emit('estimate.changed', { id });
  return estimates.update(shop, id, changes);
}

function openEstimate(shop: ShopContext, id: string): StoredEstimate {
  const estimate = estimates.get(shop, id);
  if (estimate.status !== 'OPEN') throw refusal('ESTIMATE_NOT_OPEN', { status: estimate.status });
  return estimate;
}

/** Moves no stock and no money, and spends no coupon; its discounts are approved when it is billed. */
export function saveEstimate(shop: ShopContext, sale: Sale): StoredEstimate {
  const quote = quoteSale(shop, sale);
  const { taxMode, interState, priceInclusive, offers, billDiscount, date } = quote;
  const { pairs, gross, discount, taxable, gst, roundOff, total, cgst, sgst, igst, slabs } = quote.totals;
  const customer = quote.customer ?? (sale.customer && findOrCreateCustomer(shop, sale.customer));
  const { number } = takeNumber(shop, 'EST');
  audit(shop, 'ESTIMATE_CREATE', { number, customer: customer?.name, total }, { entityId: sale.id });
  shop.emit('estimate.changed', { id: sale.id });
  return estimates.insert(shop, {
    id: sale.id,
    number,
    date,
    validTill: addDays(date, VALID_DAYS),
    status: 'OPEN',
    customerId: customer?.id ?? null,
    customer: customer && documentCustomer(customer),
    customerName: customer?.name ?? null,
    customerPhone: customer?.mobile ?? null,
    pairs,
    gross,
    discount,
    taxable,
    gst,
    roundOff,
    total,
    totals: { taxMode, interState, priceInclusive, cgst, sgst, igst, slabs, offers },
    lines: quote.lines.map((line, index) => documentLine(shop, line, index)),
    billDiscount,
    couponCode: quote.coupon?.ok ? quote.coupon.code : null,
    notes: sale.notes,
    staffName: shop.staff.name,
    invoiceId: null,
    invoiceNo: null,
    cancelReason: null,
  });
}

export function listEstimates(
  shop: ShopContext,
  { from, to, q, status, page, pageSize }: z.output<typeof estimateListQuery>,
): EstimateList {
  const search = { text: q ?? undefined, in: DOCUMENT_SEARCH_FIELDS };
  const { rows, total } = estimates.page(shop, {
    where: { date: { from, to }, status },
    search,
    orderBy: '-date',
    newestFirst: true,
    page,
    limit: pageSize,
  });
  return {
    rows: rows.map((estimate) => ({
      ...pick(estimate, ESTIMATE_ROW_MEMBERS),
      customer: estimate.customer && pick(estimate.customer, ['name']),
    })),
    total,
  };
}

export function estimateView({
  customerName,
  customerPhone,
  billDiscount,
  couponCode,
  cancelReason,
  ...estimate
}: StoredEstimate): Estimate {
  const { customer, totals, lines } = estimate;
  return {
    ...estimate,
    customer: customer && pick(customer, ['name', 'phone', 'address', 'city', 'gstin', 'stateCode']),
    totals: { ...totals, offers: totals.offers.map((offer) => pick(offer, ['name', 'amount'])) },
    lines: lines.map((line) => pick(line, ESTIMATE_LINE_MEMBERS)),
  };
}

function saleLineOf(
  shop: ShopContext,
  { variantId, qty, bucket, oldMrp, manualDiscount, salesmanId }: SaleDocumentLine,
): SaleLine {
  const pair = getPair(shop, variantId);
  const inShop = variantRecord(shop, pair, defaultLocation(shop).id);
  const isAtOldMrp = oldMrp
    ? pair.variant.oldMrpQty >= qty
    : bucket === 'GOOD' && areAtOldMrp(qty, inShop, inShop.stockQty);
  return { variantId, qty, bucket, oldMrp: isAtOldMrp, discount: manualDiscount, salesmanId, familyMemberId: null };
}

/** What keeps it from being priced, say a size that is sold no longer, is told at the counter, where it can be put right. */
function isPriceChanged(shop: ShopContext, estimate: StoredEstimate, sale: Sale): boolean {
  try {
    const { lines, totals } = quoteSale(shop, sale);
    const lineChanged = lines.some(({ price }, index) => price.total !== estimate.lines[index]?.total);
    return lineChanged || totals.total !== estimate.total;
  } catch (error) {
    if (error instanceof Refusal) return false;
    throw error;
  }
}

/** The estimate as a cart at today's prices. It stays open until a bill that names it is saved. */
export function convertEstimate(shop: ShopContext, id: string): EstimateConversion {
  const estimate = openEstimate(shop, id);
  const { billDiscount, couponCode, notes, customerId } = estimate;
  const cart = { lines: estimate.lines.map((line) => saleLineOf(shop, line)), billDiscount, couponCode, notes };
  const { number, customer } = estimate;
  return {
    estimate: {
      id,
      number,
      customer: customer && pick(customer, ['id', 'name', 'phone', 'city', 'gstin', 'stateCode']),
    },
    cart: {
      ...cart,
      lines: cart.lines.map(({ familyMemberId, ...line }, index) => ({
        ...line,
        unitPrice: estimate.lines[index]?.unitPrice,
      })),
    },
    preview: { lines: estimate.lines.map(({ articleId }) => ({ articleId })) },
    priceChanged: isPriceChanged(shop, estimate, { ...cart, id, customerId, customer: null, estimateId: id }),
  };
}

export function cancelEstimate(shop: ShopContext, id: string, reason: string): void {
  const { number } = openEstimate(shop, id);
  audit(shop, 'ESTIMATE_CANCEL', { number, reason }, { entityId: id });
  change(shop, id, { status: 'CANCELLED', cancelReason: reason });
}

export function markEstimateBilled(shop: ShopContext, { id, number, estimateId, offline }: StoredInvoice): void {
  // An offline bill is paid and printed: it stands, whatever has become of its estimate meanwhile.
  if (!estimateId || (offline && estimates.find(shop, estimateId)?.status !== 'OPEN')) return;
  change(shop, openEstimate(shop, estimateId).id, { status: 'CONVERTED', invoiceId: id, invoiceNo: number });
}

export function reopenEstimate(shop: ShopContext, cancelled: StoredInvoice): void {
  const estimate = estimates.find(shop, cancelled.estimateId);
  if (estimate?.invoiceId === cancelled.id)
    change(shop, estimate.id, { status: 'OPEN', invoiceId: null, invoiceNo: null });
}
