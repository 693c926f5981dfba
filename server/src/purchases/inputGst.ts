import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { GstSlab } from '@mirvo/domain/api/purchases.ts';
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { footwearGstRuleAt, goodsGstRate, gstOf, roundHalfAway, splitExclusiveGst, sumOf } from '@mirvo/domain/gst.ts';
import type { StoredArticle } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';
import type { TaxedPaper } from '#gst/returnsDue.ts';
import type { StoredPurchase } from './records.ts';

export const stateOf = ({ stateCode, gstin }: Partial<Supplier>) => stateCode ?? gstin?.slice(0, 2);

/** A supplier as it was on one of its papers. */
export const supplierOn = <Party extends Partial<Supplier>>({ supplierWas }: TaxedPaper, supplier: Party): Party => ({
  ...supplier,
  ...supplierWas,
});

function isInterState(shop: ShopContext, supplier: Partial<Supplier>): boolean {
  const from = stateOf(supplier);
  return Boolean(from && shop.profile.stateCode && from !== shop.profile.stateCode);
}

/** How a supplier's bill of a given day is taxed, and what the shop can do with that tax. */
export function taxTerms(shop: ShopContext, supplier: Supplier, date: string) {
  const chargesGst = supplier.gstType === 'REGULAR';
  const interState = isInterState(shop, supplier);
  const rule = footwearGstRuleAt(date, shop.settings.footwearGstRules);

  return {
    chargesGst,
    gstInCost: shop.settings.gstMode !== 'REGULAR',
    rateOf: (article: StoredArticle, pricePerPair: number, chosenBp?: number) =>
      chargesGst ? (chosenBp ?? goodsGstRate(article, pricePerPair, false, rule)) : 0,
    /**
     * Taxes the lines as their paper does: each rate once, on all that bears it. `taxed` is what else does on that paper,
     * by rate. A line gets what it adds to the tax of those before it.
     */
    tax<Line extends { taxable: number; gstRateBp: number }>(lines: readonly Line[], taxed?: Map<number, number>) {
      const soFar = new Map(taxed);
      return lines.map((line): Line & TaxRow => {
        const { taxable, gstRateBp } = line;
        const sum = soFar.get(gstRateBp) ?? 0;
        soFar.set(gstRateBp, sum + taxable);
        const before = splitExclusiveGst(sum, gstRateBp, interState);
        const { cgst, sgst, igst } = splitExclusiveGst(sum + taxable, gstRateBp, interState);
        return { ...line, cgst: cgst - before.cgst, sgst: sgst - before.sgst, igst: igst - before.igst };
      });
    },
  };
}

export type TaxTerms = ReturnType<typeof taxTerms>;

/** Puts tax under the heads that the supplier's state calls for, which may have become known since it was booked. */
export function underHeads(shop: ShopContext, supplier: Partial<Supplier>, gst: number) {
  if (isInterState(shop, supplier)) return { igst: gst, cgst: 0, sgst: 0 };
  const cgst = roundHalfAway(gst / 2);
  return { igst: 0, cgst, sgst: gst - cgst };
}

/** Whether a supplier's GST is credit: not without its GSTIN, nor if it went into the cost of the goods. */
export const isInputCredit = ({ gstin }: Partial<Supplier>, gstInCost: boolean): boolean =>
  Boolean(gstin) && !gstInCost;

/** What a purchase is taxed with as it comes. Sale-or-return pairs are bought, and taxed, when they are settled. */
export function taxOnReceipt({ consignment, freight, otherCharges, chargesGst, ...pairs }: StoredPurchase) {
  return {
    taxable: (consignment ? 0 : pairs.taxable) + (chargesGst > 0 ? freight + otherCharges : 0),
    gst: (consignment ? 0 : gstOf(pairs)) + chargesGst,
  };
}

export function addUpTaxed(lines: readonly TaxRow[]): TaxRow & { total: number } {
  const sum = (part: keyof TaxRow) => sumOf(lines, (line) => line[part]);
  const amounts = { taxable: sum('taxable'), cgst: sum('cgst'), sgst: sum('sgst'), igst: sum('igst') };
  return { ...amounts, total: amounts.taxable + gstOf(amounts) };
}

/** Adds up the parts that share a rate; the lowest rate first. */
export function mergeSlabs(parts: readonly GstSlab[]): GstSlab[] {
  return [
    ...Map.groupBy(
      parts.filter((part) => part.taxable > 0),
      (part) => part.rateBp,
    ),
  ]
    .map(([rateBp, same]) => ({
      rateBp,
      taxable: sumOf(same, (part) => part.taxable),
      gst: sumOf(same, (part) => part.gst),
    }))
    .toSorted((a, b) => a.rateBp - b.rateBp);
}
