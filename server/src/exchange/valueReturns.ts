import type { ReturnLine } from '@mirvo/domain/api/exchange.ts';
import {
  footwearGstRuleAt,
  goodsGstRate,
  roundHalfAway,
  roundToRupeeStep,
  splitInclusiveGst,
  sumOf,
} from '@mirvo/domain/gst.ts';
import { getPair } from '#articles/pairs.ts';
import type { StoredArticle } from '#articles/records.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoiceLines, type StoredInvoice } from '#sales/records.ts';
import { creditNoteLines, creditNotes, type ReturnedLine, type StoredCreditNoteLine } from './records.ts';
import { lineToTakeBack, paidPerPair } from './returnableBills.ts';

/** What the pairs coming back are worth. `total` is the lines' sum, rounded as a bill is. */
export interface Credit {
  lines: ReturnedLine[];
  total: number;
}

type Amount = 'total' | 'cgst' | 'sgst' | 'igst' | 'cost';

/** How much of its bill's line a credit has used up. */
function usedUp({ worth, total, ...amounts }: StoredCreditNoteLine, field: Amount): number {
  if (field === 'total') return worth ?? total;
  const amount = amounts[field] ?? 0;
  return worth === undefined || field === 'cost' ? amount : roundHalfAway((amount * worth) / total);
}

function soldLine(shop: ShopContext, invoice: StoredInvoice, returned: ReturnLine, index: number): ReturnedLine {
  const { qty, reason, condition } = returned;
  const sold = lineToTakeBack(shop, invoice, returned.invoiceLineId, qty);
  const earlier = creditNoteLines.list(shop, {
    where: { invoiceId: invoice.id, invoiceLineId: sold.id, status: 'ACTIVE' },
  });
  // A share of what is left, not of the whole, so that the returns of a line add up to it to the paisa.
  const share = (field: Amount) => {
    const left = (sold[field] ?? 0) - sumOf(earlier, (line) => usedUp(line, field));
    return roundHalfAway((left * qty) / (sold.qty - sold.returnedQty));
  };
  const tax = { cgst: share('cgst'), sgst: share('sgst'), igst: share('igst') };
  const gst = tax.cgst + tax.sgst + tax.igst;
  const total = share('total');
  return {
    lineNo: index + 1,
    invoiceLineId: sold.id,
    variantId: sold.variantId,
    articleId: sold.articleId,
    articleNo: sold.articleNo,
    name: sold.name,
    colour: sold.colour,
    size: sold.size,
    hsn: sold.hsn,
    brandId: sold.brandId,
    categoryId: sold.categoryId,
    salesmanId: sold.salesmanId,
    salesmanName: sold.salesmanName,
    qty,
    reason,
    condition,
    paidPerPair: paidPerPair(sold),
    gstRateBp: sold.gstRateBp,
    ...tax,
    gst,
    taxable: total - gst,
    total,
    cost: share('cost'),
  };
}

/** At the bill's own prices and rates. Its credit notes together never give more than was paid for its pairs. */
export function creditOnBill(shop: ShopContext, invoice: StoredInvoice, returns: readonly ReturnLine[]): Credit {
  if (new Set(returns.map((line) => line.invoiceLineId)).size < returns.length) throw refusal('RETURN_LINE_DUPLICATE');
  const lines = returns.map((line, index) => soldLine(shop, invoice, line, index));

  const sold = invoiceLines.list(shop, { where: { invoiceId: invoice.id } });
  const credited = creditNotes.sum(shop, 'total', { where: { invoiceId: invoice.id, status: 'ACTIVE' } });
  const heldBack = sumOf(
    creditNoteLines.list(shop, { where: { invoiceId: invoice.id, status: 'ACTIVE' } }),
    (line) => usedUp(line, 'total') - line.total,
  );
  const left = Math.max(0, sumOf(sold, (line) => line.total) + invoice.roundOff - credited - heldBack);
  const isLastReturn = sumOf(lines, (line) => line.qty) === sumOf(sold, (line) => line.qty - line.returnedQty);
  const rounded = roundToRupeeStep(
    sumOf(lines, (line) => line.total),
    shop.settings.roundingStepRupees,
  );
  return { lines, total: isLastReturn ? left : Math.min(rounded, left) };
}

function todaysGstRate(shop: ShopContext, article: StoredArticle, price: number): number {
  const { gstMode, footwearGstRules } = shop.settings;
  return gstMode === 'REGULAR'
    ? goodsGstRate(article, price, true, footwearGstRuleAt(shop.today, footwearGstRules))
    : 0;
}

function unbilledLine(shop: ShopContext, returned: ReturnLine, index: number): ReturnedLine {
  const { variantId, unitPrice, qty, reason, condition } = returned;
  if (!variantId) throw refusal('RETURN_VARIANT_REQUIRED');
  if (!unitPrice) throw refusal('RETURN_PRICE_REQUIRED');
  const { article, variant } = getPair(shop, variantId);
  const gstRateBp = todaysGstRate(shop, article, unitPrice);
  return {
    lineNo: index + 1,
    invoiceLineId: null,
    variantId,
    articleId: article.id,
    articleNo: article.articleNo,
    name: article.name,
    colour: variant.colour,
    size: variant.size,
    hsn: article.hsn,
    brandId: article.brandId,
    categoryId: article.categoryId,
    salesmanId: null,
    salesmanName: null,
    qty,
    reason,
    condition,
    paidPerPair: unitPrice,
    gstRateBp,
    ...splitInclusiveGst(unitPrice * qty, gstRateBp, false),
    total: unitPrice * qty,
    cost: (article.cost ?? 0) * qty,
  };
}

/** At the typed prices, which include today's GST. */
export function creditWithoutBill(shop: ShopContext, returns: readonly ReturnLine[]): Credit {
  const lines = returns.map((line, index) => unbilledLine(shop, line, index));
  return { lines, total: sumOf(lines, (line) => line.total) };
}
