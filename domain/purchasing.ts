import type { ShopSettings } from './api/shop.ts';
import { exTaxValue, footwearGstRuleAt, goodsGstRate, sumOf } from './gst.ts';
import { comparable } from './text.ts';

/** Pairs, or another figure, by size. */
export type SizeQty = Record<string, number>;

export const GST_SLABS_BP = [0, 500, 1200, 1800, 2800] as const;

export const PRICING_WARNINGS = ['MRP_BELOW_COST', 'MRP_NOT_SET', 'COST_UP', 'COST_DOWN'] as const;
export type PricingWarning = (typeof PRICING_WARNINGS)[number];

export const PAID_STATUSES = ['UNPAID', 'PARTLY', 'PAID'] as const;
export type PaidStatus = (typeof PAID_STATUSES)[number];

/** PENDING stands for the orders that are open or part received. */
export const ORDER_FILTERS = ['PENDING', 'RECEIVED', 'CANCELLED'] as const;

export const RETURN_BUCKETS = ['GOOD', 'DAMAGED'] as const;

export const SCHEME_STATUSES = ['ACTIVE', 'CLOSED'] as const;
export const SCHEME_SLAB_KINDS = ['PERCENT', 'AMOUNT', 'FREE_PAIRS'] as const;
export const MAX_SCHEME_SLABS = 12;

/** A bill is rounded by ₹10 at most, up or down. */
export const MAX_ROUND_OFF = 10_00;

export const purchaseRowKey = (articleId: string, colour: string): string => `${articleId}|${comparable(colour)}`;

export const sumSizeQty = (qty: SizeQty): number => sumOf(Object.values(qty), (pairs) => pairs);

export const keepPositiveSizes = (qty: SizeQty): SizeQty =>
  Object.fromEntries(Object.entries(qty).filter(([, pairs]) => pairs > 0));

export const isOrderOpen = ({ status }: { status: string }): boolean =>
  status === 'OPEN' || status === 'PARTLY_RECEIVED';

type GstTerms = Pick<ShopSettings, 'gstMode' | 'footwearGstRules'>;

/**
 * What a supplier asks for a pair that has cost so much. A shop outside the regular scheme gets no GST back, so its costs
 * hold what the supplier adds to the rate.
 */
export function rateBehindCost(
  { cost, ...goods }: Parameters<typeof goodsGstRate>[0] & { cost: number },
  { gstMode, footwearGstRules }: GstTerms,
  date: string,
  supplier?: { gstType?: string | null } | null,
): number {
  const chargesGst = (supplier?.gstType ?? 'REGULAR') === 'REGULAR';
  if (gstMode === 'REGULAR' || !chargesGst) return cost;
  return exTaxValue(cost, goodsGstRate(goods, cost, true, footwearGstRuleAt(date, footwearGstRules)));
}

type Receipt = Record<'total' | 'freight' | 'otherCharges' | 'chargesGst', number> & { consignment: boolean };

/** Sale-or-return pairs are owed only as they sell, but what it cost to bring them is owed whether they sell or not. */
export function owedOnReceipt({ consignment, total, freight, otherCharges, chargesGst }: Receipt): number {
  return consignment ? freight + otherCharges + chargesGst : total;
}
