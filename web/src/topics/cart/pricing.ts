import type { SalePreview } from '@mirvo/domain/api/sales.ts';
import { now, toIstDate, toIstTime } from '@mirvo/domain/dates.ts';
import { footwearGstRuleAt, footwearSlabEdge, type TaxKind } from '@mirvo/domain/gst.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { type PricedSaleLine, priceSale, type PricingSettings } from '@mirvo/domain/salePricing.ts';
import { ApiError } from '#platform/apiError.ts';
import { type BillCart, lineManualDiscount, unitPriceOf } from './cart.ts';

type PricedLine = Pick<
  PricedSaleLine,
  | 'qty'
  | 'mrp'
  | 'manualDiscount'
  | 'offerDiscount'
  | 'offerName'
  | 'billDiscountShare'
  | 'netPerPair'
  | 'gstRateBp'
  | 'gapEdge'
  | 'taxable'
  | 'total'
  | 'belowCost'
>;

export type BillPreviewLine = PricedLine & {
  /** The further discount that would bring the line down to the low GST rate; 0 for none. */
  slabNudge: number;
  slabLowBp: number;
};

/** A priced cart. Coupon, approvals, shortages, balances and points are known only to the server. */
export type BillPreview = Omit<SalePreview, 'date' | 'lines'> & {
  source: 'LOCAL' | 'SERVER';
  /** Known only here, of articles whose cost the person may see. */
  undercut?: number[];
  lines: BillPreviewLine[];
};

/** Why the server takes nothing off for the coupon, if it does not. */
export const couponError = (coupon: BillPreview['coupon']): ApiError | null =>
  coupon && !coupon.ok
    ? new ApiError(coupon.error ?? 'COUPON_INVALID', 400, coupon.details ?? { code: coupon.code })
    : null;

/** The hint is worth giving only for a price within 8 % of the edge of the low slab. */
const NUDGE_REACH = 0.08;

/** Footwear pays the high GST rate above a price per pair, so just above it a small discount profits both sides. */
export function gstSlabNudge(
  netPerPair: number,
  qty: number,
  taxKind: TaxKind | undefined,
  gstRateBp: number,
  settings: PricingSettings,
  date: string,
): { extra: number; lowBp: number } {
  if (taxKind !== 'FOOTWEAR' || settings.gstMode !== 'REGULAR') return { extra: 0, lowBp: 0 };
  const rule = footwearGstRuleAt(date, settings.footwearGstRules);
  const edge = footwearSlabEdge(settings.retailPriceInclusive, rule);
  const excess = netPerPair - edge;
  const withinReach = gstRateBp === rule.highBp && excess > 0 && excess <= Math.round(edge * NUDGE_REACH);
  return { extra: withinReach ? excess * qty : 0, lowBp: rule.lowBp };
}

/**
 * The least discount on a line, in all, that brings its pairs into the low slab. An offer takes its share of each
 * further discount, or makes it up, so this is found by pricing the line anew. What only the server knows of, such as a
 * coupon, is taken to keep its share of the price.
 */
export function discountForLowSlab(
  shown: BillPreviewLine,
  priceWith: (discount: number) => BillPreviewLine | undefined,
): number {
  const netWith = (discount: number) => priceWith(discount)?.netPerPair ?? 0;
  const edge = shown.netPerPair - shown.slabNudge / shown.qty;
  const serverShare = shown.netPerPair / netWith(shown.manualDiscount);
  // Less than the hint says gets there only where it makes this pair the free one of an offer.
  let tooLittle = shown.manualDiscount + shown.slabNudge - 1;
  let enough = shown.qty * shown.mrp;
  while (enough - tooLittle > 1) {
    const half = Math.floor((tooLittle + enough) / 2);
    if (Math.ceil(netWith(half) * serverShare) <= edge) enough = half;
    else tooLittle = half;
  }
  return enough;
}

function withSlabHints(lines: PricedLine[], cart: BillCart, settings: PricingSettings, date: string) {
  return lines.map((line, index): BillPreviewLine => {
    const taxKind = cart.items[index]?.v.taxKind;
    const { extra, lowBp } = gstSlabNudge(line.netPerPair, line.qty, taxKind, line.gstRateBp, settings, date);
    // No more than these, so that a line priced by the server equals the same line priced here, and is not drawn again.
    const { qty, mrp, manualDiscount, offerDiscount, offerName, billDiscountShare, netPerPair } = line;
    const { gstRateBp, gapEdge, taxable, total, belowCost } = line;
    const prices = { qty, mrp, manualDiscount, offerDiscount, offerName, billDiscountShare, netPerPair };
    return { ...prices, gstRateBp, gapEdge, taxable, total, belowCost, slabNudge: extra, slabLowBp: lowBp };
  });
}

/** Prices a cart on the device: at once after every change, and for good when the server is out of reach. */
export function priceCartLocally(
  cart: BillCart,
  settings: PricingSettings,
  offers: readonly OfferTerms[],
  at = now(),
): BillPreview {
  const date = toIstDate(at);
  const lines = cart.items.map((item) => ({
    variant: item.v,
    qty: item.qty,
    unitPrice: unitPriceOf(item, settings.secondsDiscountBp),
    manualDiscount: lineManualDiscount(item, settings.secondsDiscountBp),
    seconds: item.seconds,
  }));
  const { billDiscount, customer } = cart;
  const priced = priceSale({ lines, billDiscount, customer, settings, offers, date, time: toIstTime(at) });
  return {
    ...priced,
    source: 'LOCAL',
    lines: withSlabHints(priced.lines, cart, settings, date),
    coupon: null,
    approvals: [],
    shortages: [],
    customer: null,
    loyaltyEarn: 0,
  };
}

export function fromServerPreview(answer: SalePreview, cart: BillCart, settings: PricingSettings): BillPreview {
  return { ...answer, source: 'SERVER', lines: withSlabHints(answer.lines, cart, settings, answer.date) };
}
