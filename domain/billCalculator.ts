/*
 * Prices a bill: it spreads the bill discount over the lines, finds each line's GST rate, splits
 * off the tax and sums the results into totals, slabs and an HSN summary. Amounts are in paise and
 * rates in basis points, so 1800 is 18%. The discount must be spread before any line is priced,
 * because a lower price per pair can change the footwear slab. Charges join after the profit is
 * taken, and rounding to rupees comes last, on the grand total alone.
 */
import {
  footwearGstRate,
  footwearGstRuleAt,
  roundHalfAway,
  roundToRupeeStep,
  splitExclusiveGst,
  splitInclusiveGst,
  splitProportionally,
  sumOf,
  type FootwearGstRule,
  type GstSplit,
  type TaxKind,
} from './gst.ts';

/** NONE is a bill of supply: a composition or unregistered shop charges no GST. */
export type TaxMode = 'GST' | 'NONE';

export interface BillLineInput {
  qty: number;
  unitPrice: number;
  /** The line's own discount: manual plus offers. */
  discount?: number | null;
  /** What the line comes to with its GST, where that was settled before: no discount or tax rate changes it. */
  agreedTotal?: number | undefined;
  taxKind: TaxKind;
  gstRateBp?: number | null;
  hsn?: string | null;
  unitCost?: number | null;
}

export interface BillPricingInput {
  date: string;
  rules?: readonly FootwearGstRule[];
  taxMode: TaxMode;
  interState?: boolean;
  /** Whether line prices already contain the GST. */
  inclusive: boolean;
  roundingStepRupees?: number;
  billDiscount?: number;
  /** Always taxed on top, whatever `inclusive` says. */
  charges?: number;
  chargesGstBp?: number;
  lines: readonly BillLineInput[];
}

/**
 * For each line, `gross` is `lineDiscount` plus `billDiscountShare` plus `net`, and `total` is
 * `taxable` plus `gst`. `net` contains the GST only on an inclusive bill.
 */
export interface PricedBillLine extends GstSplit {
  qty: number;
  unitPrice: number;
  gross: number;
  lineDiscount: number;
  billDiscountShare: number;
  net: number;
  netPerPair: number;
  gstRateBp: number;
  total: number;
  hsn: string | null;
  gapEdge: number | null;
  cost: number;
  belowCost: boolean;
}

export interface GstSlabTotal extends GstSplit {
  rateBp: number;
}

export interface HsnSummaryRow extends GstSlabTotal {
  hsn: string;
  qty: number;
}

export interface BillTotals extends GstSplit {
  pairs: number;
  gross: number;
  discount: number;
  charges: number;
  roundOff: number;
  total: number;
  slabs: GstSlabTotal[];
}

export interface PricedBill extends BillTotals {
  lines: PricedBillLine[];
  cost: number;
  profit: number;
  hsn: HsnSummaryRow[];
}

/**
 * Shared by all bills, so it must be copied before it is used as a running sum: `addSplit` writes
 * into its first argument.
 */
const NO_TAX: GstSplit = { taxable: 0, cgst: 0, sgst: 0, igst: 0, gst: 0 };

function addSplit(into: GstSplit, split: GstSplit): void {
  into.taxable += split.taxable;
  into.cgst += split.cgst;
  into.sgst += split.sgst;
  into.igst += split.igst;
  into.gst += split.gst;
}

/**
 * A negative discount counts as none, so it cannot raise the price.
 */
const ownDiscount = (line: BillLineInput) => Math.max(0, line.discount ?? 0);

function rateOf(
  line: BillLineInput,
  perPair: number,
  inclusive: boolean,
  bill: BillPricingInput,
  rule: FootwearGstRule,
) {
  // This must come first: a bill of supply has no tax, whatever the kind of its lines.
  if (bill.taxMode === 'NONE') return { rateBp: 0, gapEdge: null };
  if (line.taxKind === 'FOOTWEAR') return footwearGstRate(perPair, inclusive, rule);
  // Only a FIXED line brings its own rate, and without one it is taxed at 0.
  return { rateBp: line.taxKind === 'FIXED' ? (line.gstRateBp ?? 0) : 0, gapEdge: null };
}

/**
 * An agreed total is split as GST-inclusive even on an exclusive bill: 10_500 agreed at 5% gives
 * 10_000 taxable and 500 GST, and `net` is then 10_000, in the bill's own terms.
 */
function priceLine(line: BillLineInput, share: number, bill: BillPricingInput, rule: FootwearGstRule): PricedBillLine {
  const { qty, agreedTotal } = line;
  const interState = bill.interState ?? false;
  const perPair = (amount: number) => (qty > 0 ? roundHalfAway(amount / qty) : 0);
  const charged = agreedTotal ?? Math.max(0, qty * line.unitPrice - ownDiscount(line) - share);
  const inclusive = bill.inclusive || agreedTotal !== undefined;
  // The price per pair only chooses the slab; the tax is worked out once, on the whole line.
  const { rateBp, gapEdge } = rateOf(line, perPair(charged), inclusive, bill, rule);
  const { cgst, sgst, igst, gst } = (inclusive ? splitInclusiveGst : splitExclusiveGst)(charged, rateBp, interState);
  // Taken by subtraction, so that taxable and GST add up to the charged amount to the paisa,
  // however the tax was rounded.
  const taxable = inclusive ? charged - gst : charged;
  const net = bill.inclusive ? taxable + gst : taxable;
  // What was agreed on may be more than the price is by now.
  const unitPrice = agreedTotal === undefined ? line.unitPrice : Math.max(line.unitPrice, Math.ceil(net / qty));
  const gross = qty * unitPrice;
  const unitCost = line.unitCost ?? 0;
  const cost = qty * unitCost;
  // `lineDiscount` is whatever separates gross from net beyond the bill's share, so it stops at
  // the line's value. `belowCost` compares amounts before GST, and a line of unknown cost is not
  // flagged.
  return {
    qty,
    unitPrice,
    gross,
    lineDiscount: gross - net - share,
    billDiscountShare: share,
    net,
    netPerPair: perPair(net),
    gstRateBp: rateBp,
    taxable,
    cgst,
    sgst,
    igst,
    gst,
    total: taxable + gst,
    hsn: line.hsn ?? null,
    gapEdge,
    cost,
    belowCost: unitCost > 0 && taxable < cost,
  };
}

/** The GST summary of any document: one row per rate, lowest first. */
export function gstSlabs(lines: readonly (GstSplit & { gstRateBp: number })[]): GstSlabTotal[] {
  const slabs = new Map<number, GstSlabTotal>();
  for (const line of lines) {
    // The spread makes a fresh row for each rate, so adding to it changes neither `NO_TAX` nor the
    // lines.
    const slab = slabs.get(line.gstRateBp) ?? { rateBp: line.gstRateBp, ...NO_TAX };
    addSplit(slab, line);
    slabs.set(line.gstRateBp, slab);
  }
  return [...slabs.values()].sort((a, b) => a.rateBp - b.rateBp);
}

/**
 * Gives one row per HSN code and rate, so a code sold in two slabs has two rows. Lines without a
 * code are gathered under the empty text, which sorts first.
 */
function hsnSummary(lines: readonly PricedBillLine[]): HsnSummaryRow[] {
  return [...Map.groupBy(lines, (line) => line.hsn ?? '')]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .flatMap(([hsn, sameHsn]) =>
      gstSlabs(sameHsn).map((slab) => ({
        hsn,
        qty: sumOf(sameHsn, (line) => (line.gstRateBp === slab.rateBp ? line.qty : 0)),
        ...slab,
      })),
    );
}

export function priceBill(bill: BillPricingInput): PricedBill {
  const rule = footwearGstRuleAt(bill.date, bill.rules);
  // A line with an agreed total weighs nothing, so the bill discount falls on the other lines.
  const weights = bill.lines.map((line) =>
    line.agreedTotal === undefined ? Math.max(0, line.qty * line.unitPrice - ownDiscount(line)) : 0,
  );
  const shares = splitProportionally(bill.billDiscount ?? 0, weights);
  const lines = bill.lines.map((line, index) => priceLine(line, shares[index] ?? 0, bill, rule));

  const charges = Math.max(0, bill.charges ?? 0);
  // Without charges, or on a bill of supply, the rate is 0, which also keeps the charges out of
  // the slabs below.
  const chargesBp = charges > 0 && bill.taxMode !== 'NONE' ? (bill.chargesGstBp ?? 0) : 0;
  const chargesLine = {
    gstRateBp: chargesBp,
    taxable: charges,
    ...splitExclusiveGst(charges, chargesBp, bill.interState ?? false),
  };

  const sums = { ...NO_TAX };
  for (const line of lines) addSplit(sums, line);
  const cost = sumOf(lines, (line) => line.cost);
  // Must stay ahead of adding the charges, or they would count as profit. It leaves out GST and
  // the final rounding too.
  const profit = sums.taxable - cost;
  addSplit(sums, chargesLine);
  const unrounded = sums.taxable + sums.gst;
  const total = roundToRupeeStep(unrounded, bill.roundingStepRupees);

  return {
    lines,
    pairs: sumOf(lines, (line) => line.qty),
    gross: sumOf(lines, (line) => line.gross),
    discount: sumOf(lines, (line) => line.lineDiscount + line.billDiscountShare),
    ...sums,
    charges,
    roundOff: total - unrounded,
    total,
    cost,
    profit,
    slabs: gstSlabs(chargesBp > 0 ? [...lines, chargesLine] : lines),
    hsn: hsnSummary(lines),
  };
}
