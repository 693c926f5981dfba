import type { VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { AsMade, KnownPair } from '@mirvo/domain/api/offline.ts';
import type { CouponOutcome, Sale, SaleApprovalKind, SaleLine } from '@mirvo/domain/api/sales.ts';
import { toIstTime } from '@mirvo/domain/dates.ts';
import { overDiscountLimit } from '@mirvo/domain/discountLimit.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import {
  priceSale,
  pricingSettingsOf,
  salePrice,
  type PricedSale,
  type PricedSaleLine,
  type PricingSettings,
} from '@mirvo/domain/salePricing.ts';
import { getPair, lineItemOf, mrpOf, type Pair, stockItemOf, variantRecord } from '#articles/pairs.ts';
import { Refusal, refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { customerByPhone } from '#customers/saveCustomer.ts';
import { defaultLocation } from '#masters/records.ts';
import { checkCoupon } from '#offers/coupons.ts';
import { offers as shopOffers } from '#offers/records.ts';
import type { SaleDocumentLine } from './records.ts';

interface CartLine extends SaleLine {
  pair: Pair;
  variant: VariantRecord;
  seconds: boolean;
  unitPrice: number;
  manualDiscount: number;
  agreedTotal: number | undefined;
}

export interface QuotedLine extends CartLine {
  price: PricedSaleLine;
}

/** A cart as the server prices it. Previews, bills and estimates are all made from one of these. */
export interface Quote extends Omit<PricedSale, 'lines'>, Pick<PricingSettings, 'gstMode'> {
  date: string;
  locationId: string;
  lines: QuotedLine[];
  billDiscount: number;
  /** Only someone on file; a new customer is added when the document is saved. */
  customer: StoredCustomer | null;
  coupon: CouponOutcome | null;
  couponId: string | null;
  /** Why the coupon was left out of the price. */
  refusedCoupon?: Refusal;
}

export interface QuoteTerms {
  date?: string;
  time?: string;
  locationId?: string;
  /** The buyer's details as that device printed them. */
  buyer?: Partial<NonNullable<AsMade['customer']>> | null;
  /** Prices, names, offers and settings as that device had them. The rest, and all without it, is the shop's own. */
  asMade?: AsMade | undefined;
  /** What some of the lines come to, whatever the prices and offers are. */
  agreedTotals?: readonly (number | undefined)[];
}

interface LineTerms extends Pick<CartLine, 'agreedTotal'> {
  known: KnownPair | undefined;
  secondsDiscountBp: number;
  locationId: string;
}

function cartLine(shop: ShopContext, line: SaleLine, terms: LineTerms): CartLine {
  const { known, secondsDiscountBp, locationId, agreedTotal } = terms;
  const pair = getPair(shop, line.variantId);
  if (!pair.variant.active) throw refusal('NOT_FOUND', { what: 'pair', ...stockItemOf(pair) });
  const variant = { ...variantRecord(shop, pair, locationId), ...known };
  // It came in on a purchase, where an article needs no MRP yet.
  if (variant.mrp === 0) throw refusal('MRP_NOT_SET', { articleNo: variant.articleNo });
  const sold = { oldMrp: line.oldMrp && variant.oldMrp !== null, seconds: line.bucket === 'SECONDS' };
  const unitPrice = salePrice(variant, sold, secondsDiscountBp);
  const manualDiscount = Math.min(line.discount, line.qty * unitPrice);
  return { ...line, ...sold, pair, variant, unitPrice, manualDiscount, agreedTotal };
}

function requireOldMrpPairs(lines: CartLine[]): void {
  const atOldMrp = lines.filter((line) => line.oldMrp);
  for (const { variantId, variant, pair, seconds } of atOldMrp) {
    const wanted = sumOf(atOldMrp, (line) => (line.variantId === variantId ? line.qty : 0));
    const available = seconds ? pair.variant.oldMrpQty : variant.oldMrpQty;
    if (wanted > available)
      throw refusal('OLD_MRP_NOT_AVAILABLE', { articleNo: variant.articleNo, size: variant.size, available, wanted });
  }
}

/**
 * A mobile that was only typed may belong to someone on file, whose account and points the sale then joins. But the
 * counter has priced, and perhaps printed, it without their GSTIN, so it stays a sale to a consumer within the state.
 */
function buyerOf(shop: ShopContext, sale: Sale, printed: QuoteTerms['buyer']): StoredCustomer | null {
  if (sale.customerId) return { ...customers.get(shop, sale.customerId), ...printed, id: sale.customerId };
  const holder = customerByPhone(shop, sale.customer?.phone);
  return holder ? { ...holder, gstin: null, stateCode: null, ...printed, id: holder.id } : null;
}

/** Writes nothing. */
export function quoteSale(shop: ShopContext, sale: Sale, terms: QuoteTerms = {}): Quote {
  const { date = shop.today, time = toIstTime(shop.now), locationId = defaultLocation(shop).id } = terms;
  const { settings = pricingSettingsOf(shop.profile), offers = shopOffers.list(shop), pairs } = terms.asMade ?? {};
  const { gstMode, secondsDiscountBp } = settings;
  const { billDiscount } = sale;
  if (sale.lines.length === 0) throw refusal('BILL_EMPTY');
  const lines = sale.lines.map((line, index) =>
    cartLine(shop, line, {
      known: pairs?.[index],
      agreedTotal: terms.agreedTotals?.[index],
      secondsDiscountBp,
      locationId,
    }),
  );
  // A pair that has left the shop bore its sticker, whatever the books say of the others.
  if (!shop.afterTheFact) requireOldMrpPairs(lines);
  const value = sumOf(lines, (line) => line.qty * line.unitPrice - line.manualDiscount);
  if (billDiscount > value) throw refusal('DISCOUNT_EXCEEDS_PRICE');
  const customer = buyerOf(shop, sale, terms.buyer);

  const input = {
    lines,
    billDiscount,
    customer,
    date,
    time,
    settings,
    offers,
  };
  const quote = (priced: PricedSale, coupon: CouponOutcome | null = null, couponId: string | null = null): Quote => ({
    ...priced,
    lines: priced.lines.flatMap((price, index) => (lines[index] ? { ...lines[index], price } : [])),
    date,
    locationId,
    gstMode,
    billDiscount,
    customer,
    coupon,
    couponId,
  });

  const plain = priceSale(input);
  const code = sale.couponCode?.toUpperCase();
  if (!code) return quote(plain);
  const refused = (refusedCoupon: Refusal): Quote => {
    const { code: error, details } = refusedCoupon;
    return { ...quote(plain, { ok: false, code, error, details }), refusedCoupon };
  };
  const coupon = checkCoupon(shop, code, { date, value, customer: customer ?? (sale.customer && {}) });
  if (coupon instanceof Refusal) return refused(coupon);
  // One that does not add to other offers competes with its like for each pair, or for the bill. The rest make way for it.
  const isOnBill = ({ kind }: OfferTerms) => kind === 'BILL_VALUE';
  const beside = offers.filter(
    (offer) => offer.stackable || coupon.offer.stackable || isOnBill(offer) === isOnBill(coupon.offer),
  );
  const withCoupon = priceSale({ ...input, offers: beside, couponOffer: coupon.offer });
  // A coupon that loses to a running offer, or only displaces a better one, is not spent.
  if (withCoupon.offerDiscount <= plain.offerDiscount) return refused(refusal('COUPON_NOT_APPLICABLE', { code }));
  return quote(withCoupon, { ok: true, code }, coupon.couponId);
}

export function approvalsFor(
  shop: ShopContext,
  quote: Quote,
): { kind: SaleApprovalKind; details: Record<string, unknown> }[] {
  const needs: ReturnType<typeof approvalsFor> = [];
  if (shop.staff.isOwner) return needs;
  if (overDiscountLimit(shop.staff.permissions, quote.manualDiscount, quote.totals.gross))
    needs.push({ kind: 'DISCOUNT', details: { discount: quote.manualDiscount, pairs: quote.totals.pairs } });
  const losses = quote.lines.filter((_, index) => quote.undercut.includes(index));
  if (losses.length > 0 && shop.settings.priceFloor && !shop.special('sellBelowCost')) {
    const articleNo = [...new Set(losses.map((line) => line.variant.articleNo))].join(', ');
    const amount = sumOf(losses, (line) => line.price.total);
    needs.push({ kind: 'BELOW_COST', details: { amount, pairs: sumOf(losses, (line) => line.qty), articleNo } });
  }
  return needs;
}

/** What the sticker of the pair says, which is never a clearance price. */
function stickerOf({ pair, variant, oldMrp }: QuotedLine): number {
  const { article, variant: stored } = pair;
  const clearance = variant.status === 'CLEARANCE';
  const sticker = clearance ? { oldMrp: stored.oldMrp, mrp: mrpOf(article, stored.size) } : variant;
  return (oldMrp && sticker.oldMrp) || sticker.mrp;
}

export function documentLine(shop: ShopContext, line: QuotedLine, index: number): SaleDocumentLine {
  const { cost: _cost, belowCost: _belowCost, gapEdge: _gapEdge, ...amounts } = line.price;
  const salesman = staffMembers.find(shop, line.salesmanId);
  if (line.salesmanId && !salesman) throw refusal('NOT_FOUND', { what: 'salesman' });
  return {
    lineNo: index + 1,
    ...lineItemOf(line.variant),
    // A lost article may have come back under another id.
    articleId: line.pair.article.id,
    ...amounts,
    bucket: line.bucket,
    oldMrp: line.oldMrp,
    mrp: stickerOf(line),
    salesmanId: line.salesmanId,
    salesmanName: salesman?.name ?? null,
  };
}
