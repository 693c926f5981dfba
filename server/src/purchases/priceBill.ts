/*
 * Turns the typed lines of a supplier's bill into amounts, tax and the landing cost of a pair.
 * Discounts come first: lineValues takes off that of the line, taxGoods spreads that of the bill
 * and then taxes, and priceBill adds charges and round-off before it shares the charges out over
 * the pairs. The cell objects of the goods rows serve as keys between these steps, so they must be
 * passed on and not copied. previewPurchase runs the same calculation and reshapes its result for
 * the screen.
 */
import type { BillAmounts, PurchasePreview, PurchasePreviewRequest } from '@mirvo/domain/api/purchases.ts';
import {
  applyBp,
  BP_SCALE,
  gstOf,
  roundHalfAway,
  runningShares,
  splitProportionally,
  sumOf,
} from '@mirvo/domain/gst.ts';
import { MAX_ROUND_OFF } from '@mirvo/domain/purchasing.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { dueDateFor } from '#suppliers/account.ts';
import { suppliers } from '#suppliers/records.ts';
import { ifCostSeen } from '#suppliers/rights.ts';
import { comparedCost } from './costs.ts';
import { type GoodsRow, goodsRows } from './goodsRows.ts';
import { addUpTaxed, mergeSlabs, type TaxTerms, taxTerms } from './inputGst.ts';
import { pricingAdvice } from './prices.ts';
import type { ReceivedLine, SizeLine } from './records.ts';

export type PricedLine = Omit<ReceivedLine, 'variantId' | 'returned'>;

export interface PricedRow extends Omit<GoodsRow, 'cells'> {
  cells: PricedLine[];
}

export const pairsOf = (line: { qty: number; free: number }): number => line.qty + line.free;

const grossOf = ({ qty, rate }: SizeLine): number => qty * (rate ?? 0);

/** What the sizes of a line come to after its discount, which is rounded once for the line, and what a pair does. */
function lineValues({ article, line: { discountBp = 0, gstRateBp: chosenBp }, cells }: GoodsRow) {
  // A size may lack a rate only if all its pairs are free; grossOf then counts it as 0.
  if (cells.some((cell) => cell.rate === null && cell.qty > 0)) throw refusal('LINE_RATE_REQUIRED');
  if (discountBp > BP_SCALE) throw refusal('LINE_DISCOUNT_INVALID');
  const less = (amount: number) => amount - applyBp(amount, discountBp);
  const values = runningShares(cells.map(grossOf), less);
  return cells.map((cell, index) => ({
    cell,
    article,
    chosenBp,
    price: less(cell.rate ?? 0),
    value: values[index] ?? 0,
  }));
}

/** Taxes the sizes as the paper does its lines: the bill's discount and the GST are rounded once for each rate. */
function taxGoods(rows: readonly GoodsRow[], billDiscount: number, terms: TaxTerms, otherTaxed: Map<number, number>) {
  const sizes = rows.flatMap(lineValues);
  const sum = (some: typeof sizes) => sumOf(some, (size) => size.value);
  const whole = sum(sizes);
  if (billDiscount > whole) throw refusal('LINE_DISCOUNT_INVALID');
  // With no discount the division is skipped, so a bill worth 0 does not divide 0 by 0 and yield
  // NaN.
  const less = (amount: number, discount: number, of: number) =>
    amount - roundHalfAway(discount && (discount * amount) / of);

  // The rate is chosen on the price of one pair after both discounts. With 200.00 off goods of
  // 7200.00, a pair at 3600.00 is judged at 3500.00.
  const byRate = Map.groupBy(sizes, ({ article, price, chosenBp }) =>
    terms.rateOf(article, less(price, billDiscount, whole), chosenBp),
  );
  const discounts = splitProportionally(billDiscount, Array.from(byRate.values(), sum));
  const lines = [...byRate].flatMap(([gstRateBp, same], index) => {
    const [ofRate, discount = 0] = [sum(same), discounts[index]];
    const values = same.map((size) => size.value);
    const taxable = runningShares(values, (value) => less(value, discount, ofRate));
    return same.map(({ cell, article: { hsn } }, place) => {
      // The cell travels along as a property so that the taxed line can be found by it again
      // below.
      return { ...cell, cell, hsn, gstRateBp, taxable: taxable[place] ?? 0 };
    });
  });
  return new Map(terms.tax(lines, otherTaxed).map(({ cell, ...line }) => [cell, line]));
}

/** Prices a supplier's bill. The preview shows this, and the save books it. */
export function priceBill(shop: ShopContext, request: PurchasePreviewRequest) {
  const {
    date = shop.today,
    billDiscount = 0,
    freight = 0,
    otherCharges = 0,
    chargesGstBp = 0,
    roundOff = 0,
  } = request;
  const supplier = suppliers.get(shop, request.supplierId);
  // Tax terms and due date follow the date on the supplier's paper, and the booking date only if
  // that is absent.
  const billDate = request.billDate ?? date;
  const terms = taxTerms(shop, supplier, billDate);
  const goods = goodsRows(shop, request.lines);
  if (goods.length === 0) throw refusal('PURCHASE_EMPTY');

  const charges = { taxable: freight + otherCharges, gstRateBp: terms.chargesGst ? chargesGstBp : 0 };
  const chargesGst = sumOf(terms.tax([charges]), gstOf);
  const lines = taxGoods(goods, billDiscount, terms, new Map([[charges.gstRateBp, charges.taxable]]));
  // The lookup is by object identity. A cell that was copied on the way would find nothing and
  // drop out of the bill without an error.
  const taxed = goods.map((row) => ({ ...row, cells: row.cells.flatMap((cell) => lines.get(cell) ?? []) }));
  const cells = taxed.flatMap((row) => row.cells);
  const ofPairs = addUpTaxed(cells);
  const total = ofPairs.total + charges.taxable + chargesGst + roundOff;
  // The round-off may go either way up to the limit. A total of exactly 0 passes.
  if (Math.abs(roundOff) > MAX_ROUND_OFF || total < 0) throw refusal('BILL_TOTAL_MISMATCH');

  // Charges are shared by value, and the free pairs of a colour make all of its pairs cheaper.
  const overheads = charges.taxable + (terms.gstInCost ? chargesGst : 0);
  const rows = taxed.map((row): PricedRow => {
    const { taxable, total: withGst } = addUpTaxed(row.cells);
    const pairs = sumOf(row.cells, pairsOf);
    // Goods worth nothing, such as free pairs alone, give no value to share by, so the number of
    // pairs decides instead.
    const share = ofPairs.taxable > 0 ? taxable / ofPairs.taxable : pairs / sumOf(cells, pairsOf);
    // For 8 billed and 2 free pairs taxable at 3500.00 that bear half of 100.00 freight, with GST
    // kept out of cost, this is 3550.00 / 10 = 355.00.
    const landingCost = roundHalfAway(((terms.gstInCost ? withGst : taxable) + overheads * share) / pairs);
    return { ...row, cells: row.cells.map((cell) => ({ ...cell, landingCost })) };
  });

  const gross = sumOf(cells, grossOf);
  // Sale-or-return pairs are taxed as they are settled.
  const slabs = mergeSlabs([
    ...(request.consignment ? [] : cells).map((cell) => ({
      rateBp: cell.gstRateBp,
      taxable: cell.taxable,
      gst: gstOf(cell),
    })),
    { rateBp: charges.gstRateBp, taxable: chargesGst > 0 ? charges.taxable : 0, gst: chargesGst },
  ]);
  // The discount is what lies between gross and taxable, so it holds line and bill discounts
  // together: 7600.00 - 7000.00 = 600.00.
  const amounts: BillAmounts = {
    ...ofPairs,
    gross,
    discount: gross - ofPairs.taxable,
    freight,
    otherCharges,
    chargesGst,
    roundOff,
    total,
    slabs,
  };
  return { supplier, date, terms, rows, amounts, dueDate: dueDateFor(supplier, billDate) };
}

export function previewPurchase(shop: ShopContext, request: PurchasePreviewRequest): PurchasePreview {
  const { terms, rows, amounts, dueDate } = priceBill(shop, request);
  const cells = rows.flatMap((row) => row.cells);
  // Keyed by article, so that one billed in two colours gets a single row of pricing advice.
  const billed = new Map(rows.map(({ article }) => [article.id, article]));
  return {
    totals: { ...amounts, total: ifCostSeen(shop, amounts.total), freePairs: sumOf(cells, (cell) => cell.free) },
    // Free pairs have no price, and so no GST rate to tell of.
    lines: rows.flatMap((row) =>
      row.cells.map((cell) => {
        const { articleId, colour, landingCost, taxable } = cell;
        // A size with free pairs only borrows the rate of the first billed size in its row, and
        // keeps its own if the whole row is free.
        const { gstRateBp } = cell.qty > 0 ? cell : (row.cells.find((other) => other.qty > 0) ?? cell);
        return { articleId, colour, pairs: pairsOf(cell), landingCost, taxable, gstRateBp };
      }),
    ),
    pricing: Array.from(billed.values(), (article) => pricingAdvice(shop, article, cells, comparedCost(article))),
    taxMode: terms.chargesGst ? 'GST' : 'NONE',
    gstInCost: terms.gstInCost,
    dueDate,
  };
}
