import type { BillAmounts, PurchasePreview, PurchasePreviewRequest } from '@mirvo/domain/api/purchases.ts';
import { applyBp, BP_SCALE, roundHalfAway, splitExclusiveGst, splitProportionally, sumOf } from '@mirvo/domain/gst.ts';
import { MAX_ROUND_OFF } from '@mirvo/domain/purchasing.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { dueDateFor } from '#suppliers/account.ts';
import { suppliers } from '#suppliers/records.ts';
import { ifCostSeen } from '#suppliers/rights.ts';
import { type GoodsRow, goodsRows } from './goodsRows.ts';
import { addUpTaxed, gstOf, mergeSlabs, taxTerms } from './inputGst.ts';
import { pricingAdvice } from './prices.ts';
import type { ReceivedLine, SizeLine } from './records.ts';

export type PricedLine = Omit<ReceivedLine, 'variantId' | 'returned'>;

export interface PricedRow extends Omit<GoodsRow, 'cells'> {
  cells: PricedLine[];
}

export const pairsOf = (line: { qty: number; free: number }): number => line.qty + line.free;

/** The value of every size after the line's discount and its share of the bill's. */
function taxableValues(rows: readonly GoodsRow[], billDiscount: number): Map<SizeLine, number> {
  const values = rows.flatMap(({ line: { discountBp = 0 }, cells }) =>
    cells.map((cell) => {
      if (cell.rate === null && cell.qty > 0) throw refusal('LINE_RATE_REQUIRED');
      if (discountBp > BP_SCALE) throw refusal('LINE_DISCOUNT_INVALID');
      const gross = cell.qty * (cell.rate ?? 0);
      return { cell, value: gross - applyBp(gross, discountBp) };
    }),
  );
  if (billDiscount > sumOf(values, ({ value }) => value)) throw refusal('LINE_DISCOUNT_INVALID');
  const shares = splitProportionally(
    billDiscount,
    values.map(({ value }) => value),
  );
  return new Map(values.map(({ cell, value }, index) => [cell, value - (shares[index] ?? 0)]));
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
  const billDate = request.billDate ?? date;
  const terms = taxTerms(shop, supplier, billDate);
  const goods = goodsRows(shop, request.lines);
  if (goods.length === 0) throw refusal('PURCHASE_EMPTY');

  const values = taxableValues(goods, billDiscount);
  const taxed = goods.map((row) => ({
    ...row,
    cells: row.cells.map((cell) => ({
      ...cell,
      ...terms.tax(row.article, values.get(cell) ?? 0, cell.qty, row.line.gstRateBp),
    })),
  }));
  const cells = taxed.flatMap((row) => row.cells);
  const ofPairs = addUpTaxed(cells);
  const charges = freight + otherCharges;
  const chargesRateBp = terms.chargesGst ? chargesGstBp : 0;
  const chargesGst = splitExclusiveGst(charges, chargesRateBp, terms.interState).gst;
  const total = ofPairs.total + charges + chargesGst + roundOff;
  if (Math.abs(roundOff) > MAX_ROUND_OFF || total < 0) throw refusal('BILL_TOTAL_MISMATCH');

  // Charges are shared by value, and the free pairs of a colour make all of its pairs cheaper.
  const overheads = charges + (terms.gstInCost ? chargesGst : 0);
  const rows = taxed.map((row): PricedRow => {
    const { taxable, total: withGst } = addUpTaxed(row.cells);
    const pairs = sumOf(row.cells, pairsOf);
    const share = ofPairs.taxable > 0 ? taxable / ofPairs.taxable : pairs / sumOf(cells, pairsOf);
    const landingCost = roundHalfAway(((terms.gstInCost ? withGst : taxable) + overheads * share) / pairs);
    return { ...row, cells: row.cells.map((cell) => ({ ...cell, landingCost })) };
  });

  const gross = sumOf(cells, (cell) => cell.qty * (cell.rate ?? 0));
  const slabs = mergeSlabs([
    ...cells.map((cell) => ({ rateBp: cell.gstRateBp, taxable: cell.taxable, gst: gstOf(cell) })),
    { rateBp: chargesRateBp, taxable: chargesGst > 0 ? charges : 0, gst: chargesGst },
  ]);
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
  const billed = new Map(rows.map(({ article }) => [article.id, article]));
  return {
    totals: { ...amounts, total: ifCostSeen(shop, amounts.total), freePairs: sumOf(cells, (cell) => cell.free) },
    // Free pairs have no price, and so no GST rate to tell of.
    lines: rows.flatMap((row) =>
      row.cells.map((cell) => {
        const { articleId, colour, landingCost, taxable } = cell;
        const { gstRateBp } = cell.qty > 0 ? cell : (row.cells.find((other) => other.qty > 0) ?? cell);
        return { articleId, colour, pairs: pairsOf(cell), landingCost, taxable, gstRateBp };
      }),
    ),
    pricing: Array.from(billed.values(), (article) => pricingAdvice(shop, article, cells, article.cost)),
    taxMode: terms.chargesGst ? 'GST' : 'NONE',
    gstInCost: terms.gstInCost,
    dueDate,
  };
}
