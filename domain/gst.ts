/** 100 % in basis points. */
export const BP_SCALE = 10_000;

/** The highest slab of GST. */
export const MAX_GST_BP = 2800;

/** A whole number of basis points from 0 to 100 %. */
export function isValidBp(value: unknown): boolean {
  return typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= BP_SCALE;
}

/** FOOTWEAR takes its slab from the net price of the pair, FIXED has a rate of its own. */
export const TAX_KINDS = ['FOOTWEAR', 'FIXED', 'EXEMPT'] as const;
export type TaxKind = (typeof TAX_KINDS)[number];

/** The one rounding rule for tax and discounts: halves go away from zero, never to even. */
export function roundHalfAway(x: number): number {
  return x < 0 ? 0 - Math.round(-x) : Math.round(x);
}

export function applyBp(amount: number, rateBp: number): number {
  return roundHalfAway((amount * rateBp) / BP_SCALE);
}

/** The value before tax inside a tax-inclusive amount. */
export function exTaxValue(amount: number, rateBp: number): number {
  return roundHalfAway((amount * BP_SCALE) / (BP_SCALE + rateBp));
}

export function roundToRupeeStep(amount: number, stepRupees?: number | null): number {
  if (!stepRupees || stepRupees < 0) return amount;
  const step = stepRupees * 100;
  return roundHalfAway(amount / step) * step;
}

export function sumOf<T>(items: Iterable<T>, value: (item: T) => number): number {
  let sum = 0;
  for (const item of items) sum += value(item);
  return sum;
}

/**
 * Spreads an amount over weights; the last positive weight takes what rounding left. No share exceeds
 * its weight and what a cap cuts off goes nowhere, so the shares can come to less than the amount.
 */
export function splitProportionally(amount: number, weights: readonly number[]): number[] {
  const total = sumOf(weights, (weight) => weight);
  if (amount <= 0 || total <= 0) return weights.map(() => 0);
  const last = weights.findLastIndex((weight) => weight > 0);
  let remaining = amount;
  return weights.map((weight, index) => {
    if (weight <= 0) return 0;
    const raw = index === last ? remaining : Math.min(remaining, roundHalfAway((amount * weight) / total));
    remaining -= raw;
    return Math.min(raw, weight);
  });
}

/** The parts of a figure that is rounded once, on their sum: each gets what the rounded running total grows by. */
export function runningShares(parts: readonly number[], rounded: (sum: number) => number): number[] {
  let sum = 0;
  return parts.map((part) => {
    const before = rounded(sum);
    sum += part;
    return rounded(sum) - before;
  });
}

export interface GstAmounts {
  cgst: number;
  sgst: number;
  igst: number;
  gst: number;
}

export interface GstSplit extends GstAmounts {
  taxable: number;
}

/** A taxed amount as documents pass it on. Its whole tax is `gstOf`. */
export type GstParts = Omit<GstSplit, 'gst'>;

export const gstOf = ({ cgst, sgst, igst }: Omit<GstAmounts, 'gst'>): number => cgst + sgst + igst;

/** CGST and SGST must be equal, so each half is rounded by itself. */
function roundTax(tax: number, interState: boolean): GstAmounts {
  if (interState) {
    const igst = roundHalfAway(tax);
    return { cgst: 0, sgst: 0, igst, gst: igst };
  }
  const half = roundHalfAway(tax / 2);
  return { cgst: half, sgst: half, igst: 0, gst: 2 * half };
}

/** Tax added on top of the amount. */
export function splitExclusiveGst(amount: number, rateBp: number, interState: boolean): GstAmounts {
  return roundTax(rateBp > 0 ? (amount * rateBp) / BP_SCALE : 0, interState);
}

/** Tax contained in the amount; the taxable value absorbs the odd paisa. */
export function splitInclusiveGst(amount: number, rateBp: number, interState: boolean): GstSplit {
  const tax = roundTax(rateBp > 0 ? amount - (amount * BP_SCALE) / (BP_SCALE + rateBp) : 0, interState);
  return { taxable: amount - tax.gst, ...tax };
}

export interface FootwearGstRule {
  /** First day in force. */
  from: string;
  /** Price per pair before GST up to which, inclusive, the low rate applies. */
  thresholdPaise: number;
  lowBp: number;
  highBp: number;
}

export const DEFAULT_FOOTWEAR_GST_RULES: readonly FootwearGstRule[] = [
  { from: '2022-01-01', thresholdPaise: 100_000, lowBp: 1200, highBp: 1800 },
  { from: '2025-09-22', thresholdPaise: 250_000, lowBp: 500, highBp: 1800 },
];

/** The rule in force on a date; the earliest one also serves the days before it. */
export function footwearGstRuleAt(
  date: string,
  rules: readonly FootwearGstRule[] = DEFAULT_FOOTWEAR_GST_RULES,
): FootwearGstRule {
  const sorted = rules.toSorted((a, b) => Number(a.from > b.from) - Number(a.from < b.from));
  return sorted.findLast((rule) => rule.from <= date) ?? sorted[0] ?? footwearGstRuleAt(date);
}

/** The highest net price per pair that still takes the low rate. */
export function footwearSlabEdge(inclusive: boolean, rule: FootwearGstRule): number {
  return inclusive ? Math.floor((rule.thresholdPaise * (BP_SCALE + rule.lowBp)) / BP_SCALE) : rule.thresholdPaise;
}

/**
 * `gapEdge` marks an inclusive price that pays the high rate only because of the tax inside it:
 * sold at the edge instead, the customer pays less and the shop keeps more.
 */
export function footwearGstRate(
  netPerPair: number,
  inclusive: boolean,
  rule: FootwearGstRule,
): { rateBp: number; gapEdge: number | null } {
  const edge = footwearSlabEdge(inclusive, rule);
  if (netPerPair <= edge) return { rateBp: rule.lowBp, gapEdge: null };
  const inGap = inclusive && exTaxValue(netPerPair, rule.highBp) <= rule.thresholdPaise;
  return { rateBp: rule.highBp, gapEdge: inGap ? edge : null };
}

interface TaxedGoods {
  taxKind: TaxKind;
  gstRateBp: number;
}

/** The rate of goods at this price per pair, which holds the GST when `inclusive`. */
export function goodsGstRate(
  { taxKind, gstRateBp }: TaxedGoods,
  price: number,
  inclusive: boolean,
  rule: FootwearGstRule,
): number {
  if (taxKind === 'FOOTWEAR') return footwearGstRate(price, inclusive, rule).rateBp;
  return taxKind === 'FIXED' ? gstRateBp : 0;
}

/** A part of a whole in basis points; 0 when there is no whole. */
export function shareBp(part: number, whole: number): number {
  return whole > 0 ? Math.round((part * BP_SCALE) / whole) : 0;
}
