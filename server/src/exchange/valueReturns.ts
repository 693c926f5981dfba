import type { ReturnLine } from '@mirvo/domain/api/exchange.ts';
import { gstSlabs } from '@mirvo/domain/billCalculator.ts';
import {
  footwearGstRuleAt,
  goodsGstRate,
  roundHalfAway,
  roundToRupeeStep,
  splitInclusiveGst,
  sumOf,
} from '@mirvo/domain/gst.ts';
import { isInterState, isOtherState } from '@mirvo/domain/salePricing.ts';
import { getPair } from '#articles/pairs.ts';
import type { StoredArticle } from '#articles/records.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { StoredCustomer } from '#customers/records.ts';
import { invoiceLines, type StoredInvoice, type StoredInvoiceLine } from '#sales/records.ts';
import { creditNoteLines, creditNotes, type ReturnedLine } from './records.ts';
import { lineToTakeBack, paidPerPair, pricedTogether, weightOf } from './returnableBills.ts';

/** What the pairs coming back are worth. `total` is the lines' sum, rounded as a bill is. */
export interface Credit {
  lines: ReturnedLine[];
  total: number;
}

/** What goes back at each rate of GST. A free pair gives nothing back at its own. */
export const slabsOf = ({ lines }: Credit) => gstSlabs(lines.filter(({ total }) => total > 0));

type Amount = 'total' | 'cgst' | 'sgst' | 'igst' | 'cost';

/** How much of its bill's line a credit has used up. */
function usedUp({ worth, total, ...amounts }: ReturnedLine, field: Amount): number {
  if (field === 'total') return worth ?? total;
  const amount = amounts[field] ?? 0;
  return worth === undefined || total === 0 || field === 'cost' ? amount : roundHalfAway((amount * worth) / total);
}

const taxedAs = ({ hsn, gstRateBp }: Pick<ReturnedLine, 'hsn' | 'gstRateBp'>) => `${hsn} ${gstRateBp}`;

/**
 * The share of the returned pairs in what their line has left, or all lines that an offer priced together with it. A
 * share of what is left, not of the whole, so that the returns add up to the bill to the paisa. The pairs' own money goes
 * back first. What others had paid for them, as for a free pair, is a line without pairs, with the HSN and GST of those.
 */
function soldPairs(
  shop: ShopContext,
  invoice: StoredInvoice,
  returned: ReturnLine,
  earlier: readonly ReturnedLine[],
): Omit<ReturnedLine, 'lineNo'>[] {
  const { qty, reason, condition } = returned;
  const sold = lineToTakeBack(shop, invoice, returned.invoiceLineId, qty);
  const together = pricedTogether(shop, sold);
  const usedBy = (line: StoredInvoiceLine) => earlier.filter((credit) => credit.invoiceLineId === line.id);
  const held = (line: StoredInvoiceLine) => line.qty - sumOf(usedBy(line), (credit) => credit.qty);
  const weight = sumOf(together, (line) => held(line) * weightOf(line, together));
  const credited = together.flatMap(usedBy);
  const left = (field: Amount, lines = together, credits = credited) =>
    sumOf(lines, (line) => line[field] ?? 0) - sumOf(credits, (line) => usedUp(line, field));

  let due = roundHalfAway((left('total') * qty * weightOf(sold, together)) / weight);
  const kinds = new Map([sold, ...together].map((line) => [taxedAs(line), line]));
  const parts = [...kinds].map(([kind, { hsn, gstRateBp }]) => {
    const isOfKind = (line: Pick<ReturnedLine, 'hsn' | 'gstRateBp'>) => taxedAs(line) === kind;
    const leftOfKind = (field: Amount) => left(field, together.filter(isOfKind), credited.filter(isOfKind));
    const all = leftOfKind('total');
    const total = Math.max(0, Math.min(due, all));
    due -= total;
    const share = (field: Amount) => (total > 0 ? roundHalfAway((leftOfKind(field) * total) / all) : 0);
    const tax = { cgst: share('cgst'), sgst: share('sgst'), igst: share('igst') };
    const gst = tax.cgst + tax.sgst + tax.igst;
    return { hsn, gstRateBp, ...tax, gst, taxable: total - gst, total };
  });
  const costLeft = (sold.cost ?? 0) - sumOf(usedBy(sold), (line) => line.cost);
  return parts
    .filter(({ total }, index) => index === 0 || total > 0)
    .map((part, index) => ({
      invoiceLineId: sold.id,
      variantId: sold.variantId,
      articleId: sold.articleId,
      articleNo: sold.articleNo,
      name: sold.name,
      colour: sold.colour,
      size: sold.size,
      brandId: sold.brandId,
      categoryId: sold.categoryId,
      salesmanId: sold.salesmanId,
      salesmanName: sold.salesmanName,
      reason,
      condition,
      paidPerPair: paidPerPair(shop, sold),
      ...part,
      qty: index === 0 ? qty : 0,
      cost: index === 0 ? roundHalfAway((costLeft * qty) / held(sold)) : 0,
    }));
}

/** At the bill's own prices and rates. Its credit notes together never give more than was paid for its pairs. */
export function creditOnBill(shop: ShopContext, invoice: StoredInvoice, returns: readonly ReturnLine[]): Credit {
  if (new Set(returns.map((line) => line.invoiceLineId)).size < returns.length) throw refusal('RETURN_LINE_DUPLICATE');
  const earlier = creditNoteLines.list(shop, { where: { invoiceId: invoice.id, status: 'ACTIVE' } });
  const lines: ReturnedLine[] = [];
  for (const line of returns)
    for (const credit of soldPairs(shop, invoice, line, [...earlier, ...lines]))
      lines.push({ ...credit, lineNo: lines.length + 1 });

  const sold = invoiceLines.list(shop, { where: { invoiceId: invoice.id } });
  const credited = creditNotes.sum(shop, 'total', { where: { invoiceId: invoice.id, status: 'ACTIVE' } });
  const heldBack = sumOf(earlier, (line) => usedUp(line, 'total') - line.total);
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

/** Where pairs without a bill had gone: what a party buys travels to its state. */
export function supplyTo(
  { profile: { stateCode } }: ShopContext,
  buyer: StoredCustomer | null,
): Pick<StoredInvoice, 'interState' | 'placeOfSupply'> {
  const isParty = buyer?.kind === 'WHOLESALE';
  const interState = isParty ? isOtherState(buyer.stateCode, stateCode) : isInterState(buyer, stateCode);
  return { interState, placeOfSupply: interState && buyer ? buyer.stateCode : stateCode };
}

function unbilledLine(shop: ShopContext, returned: ReturnLine, index: number, interState: boolean): ReturnedLine {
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
    ...splitInclusiveGst(unitPrice * qty, gstRateBp, interState),
    total: unitPrice * qty,
    cost: (article.cost ?? 0) * qty,
  };
}

/** At the typed prices, which include today's GST. */
export function creditWithoutBill(
  shop: ShopContext,
  buyer: StoredCustomer | null,
  returns: readonly ReturnLine[],
): Credit {
  const { interState } = supplyTo(shop, buyer);
  const lines = returns.map((line, index) => unbilledLine(shop, line, index, interState));
  return { lines, total: sumOf(lines, (line) => line.total) };
}
