import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { GstSlab } from '@mirvo/domain/api/purchases.ts';
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { footwearGstRuleAt, goodsGstRate, splitExclusiveGst, sumOf } from '@mirvo/domain/gst.ts';
import type { StoredArticle } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';

/** How a supplier's bill of a given day is taxed, and what the shop can do with that tax. */
export function taxTerms(shop: ShopContext, supplier: Supplier, date: string) {
  const chargesGst = supplier.gstType === 'REGULAR';
  const { stateCode } = shop.profile;
  const interState = Boolean(supplier.stateCode && stateCode && supplier.stateCode !== stateCode);
  const rule = footwearGstRuleAt(date, shop.settings.footwearGstRules);

  return {
    chargesGst,
    interState,
    gstInCost: shop.settings.gstMode !== 'REGULAR',
    tax(article: StoredArticle, taxable: number, pairs: number, chosenBp?: number) {
      const gstRateBp = chargesGst
        ? (chosenBp ?? goodsGstRate(article, pairs > 0 ? taxable / pairs : 0, false, rule))
        : 0;
      const { cgst, sgst, igst } = splitExclusiveGst(taxable, gstRateBp, interState);
      return { hsn: article.hsn, gstRateBp, taxable, cgst, sgst, igst };
    },
  };
}

export const gstOf = ({ cgst, sgst, igst }: TaxRow): number => cgst + sgst + igst;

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
