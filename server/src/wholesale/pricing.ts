/*
 * Prices wholesale goods and judges a party's credit, for the preview on screen and for the bill
 * that is booked. Both go through `priceGoods`, so the same goods, rates and settings give the
 * same total, and `requireTotal` lets the booking insist on the one that was shown. The preview
 * writes nothing and reports credit reasons and shortages as data, where booking may refuse.
 */
import type { CreditCheck, PreviewRequest, WholesalePreview } from '@mirvo/domain/api/wholesale/bills.ts';
import { priceBill, type TaxMode } from '@mirvo/domain/billCalculator.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { isOtherState } from '@mirvo/domain/salePricing.ts';
import { articles } from '#articles/records.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { duesOf } from './dues.ts';
import { goodsOf, shortagesOf } from './goods.ts';
import { creditDaysOf, getParty, type Party } from './parties.ts';
import type { Goods } from './records.ts';

export type Charges = Pick<PreviewRequest, 'charges' | 'chargesGstBp'>;

/** The one pricing of previews and bills. Rates are before GST, and the goods travel to the party's state. */
export function priceGoods(shop: ShopContext, party: Party, { items }: Goods, { charges, chargesGstBp }: Charges) {
  const { gstMode, footwearGstRules, roundingStepRupees } = shop.settings;
  // Any GST mode other than REGULAR prices the goods without tax.
  const taxMode: TaxMode = gstMode === 'REGULAR' ? 'GST' : 'NONE';
  const interState = isOtherState(party.stateCode, shop.profile.stateCode);
  // Sizes of one article share a single lookup, since the set removes repeated ids.
  const articleOf = new Map(
    [...new Set(items.map((item) => item.articleId))].map((id) => [id, articles.get(shop, id)]),
  );
  const { lines, cost, profit, hsn, ...totals } = priceBill({
    date: shop.today,
    rules: footwearGstRules,
    taxMode,
    interState,
    inclusive: false,
    roundingStepRupees,
    charges,
    chargesGstBp,
    lines: items.map(({ articleId, qty, rate, cost: costThen }) => {
      // A cost noted when the pairs left goes before the article's present cost. A missing or zero
      // one falls back to the article.
      const { taxKind, gstRateBp, hsn, cost } = articleOf.get(articleId) ?? articles.get(shop, articleId);
      return { qty, unitPrice: rate, taxKind, gstRateBp, hsn, unitCost: costThen || cost };
    }),
  });
  // One line without a cost hides both figures for the whole bill. Summing costs of 400 and 0
  // would count the second line as free and overstate the profit.
  const costed = lines.every((line) => line.cost > 0);
  return {
    taxMode,
    interState,
    lines,
    hsn,
    totals,
    cost: costed ? cost : undefined,
    profit: costed ? profit : undefined,
  };
}

/** Prices change on other devices meanwhile, and nothing is saved at another total than its person saw. */
export function requireTotal(expected: number | undefined, total: number): void {
  // A request without an expected total skips the comparison.
  if (expected !== undefined && expected !== total) throw refusal('TOTAL_MISMATCH', { expected, total });
}

export function checkCredit(shop: ShopContext, party: Party, amount: number): CreditCheck {
  const { total, overdue, daysOverdue } = duesOf(shop, party.id).ageing;
  // With a limit of 50000, dues of 42000 and 10000 more, `over` is 2000. A null limit is never
  // exceeded, but a limit of 0 is exceeded by any amount due.
  const over = party.creditLimit === null ? 0 : Math.max(0, total + amount - party.creditLimit);
  const reasons: CreditCheck['reasons'] = [];
  // The order of the reasons is part of the contract: `takePayment` looks at the first one. They
  // are listed for the owner too, who needs no approval.
  if (over > 0) reasons.push('OVER_LIMIT');
  if (overdue > 0) reasons.push('OVERDUE');
  return { needsApproval: reasons.length > 0 && !shop.staff.isOwner, reasons, over, daysOverdue };
}

export const usualDueDate = (shop: ShopContext, party: Party) => addDays(shop.today, creditDaysOf(shop, party));

export function previewBill(shop: ShopContext, request: PreviewRequest): WholesalePreview {
  const party = getParty(shop, request.customerId);
  const goods = goodsOf(shop, party, request.lines);
  const { taxMode, interState, totals, profit } = priceGoods(shop, party, goods, request);
  const { pairs, taxable, cgst, sgst, igst, charges, roundOff, total } = totals;
  const balances = customerLedger.balances(shop, party.id);
  // The preview assumes that nothing is paid now, so all that advance and credit notes do not
  // cover counts as credit. Held money beyond the total gives 0.
  const onCredit = Math.max(0, total - balances.ADVANCE - balances.CREDIT_NOTE);
  // The charges are taken out of `taxable`, as they are shown on their own: 110000 with charges of
  // 10000 shows 100000 for the goods.
  return {
    totals: { pairs, taxable: taxable - charges, cgst, sgst, igst, charges, roundOff, total, profit },
    pack: { sets: goods.sets, cartons: goods.cartonIds.length },
    taxMode,
    interState,
    customer: { balances },
    credit: checkCredit(shop, party, onCredit),
    dueDate: usualDueDate(shop, party),
    shortages: shortagesOf(shop, goods.items),
  };
}
