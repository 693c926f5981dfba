import type { IncentiveRule, IncentiveRuleEarning } from '@mirvo/domain/api/incentives.ts';
import { daysBetween, type DateRange } from '@mirvo/domain/dates.ts';
import { isOddSize } from '@mirvo/domain/footwear.ts';
import { applyBp, sumOf } from '@mirvo/domain/gst.ts';
import { articles } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { returnedLinesOf, sumField } from '#sales/figures.ts';
import { invoiceLines, invoices, type StoredInvoiceLine } from '#sales/records.ts';
import { termsThen } from './earlierTerms.ts';
import { incentiveRules } from './records.ts';

/** Pairs of a bill's line with what their salesman earns on them, or loses again on those that came back later. */
export interface EarningLine {
  line: StoredInvoiceLine;
  /** The day of the sale, or that of the return. */
  date: string;
  qty: number;
  returnedQty: number;
  sales: number;
  incentive: number;
  earnings: IncentiveRuleEarning[];
}

type Rate = Omit<IncentiveRuleEarning, 'pairs' | 'amount'>;

function fits(rule: IncentiveRule, line: StoredInvoiceLine, sizes: string[]): boolean {
  const { scope, fromDate, toDate } = rule;
  if ((fromDate && line.date < fromDate) || (toDate && line.date > toDate)) return false;
  if (scope === 'ARTICLE') return line.articleId === rule.articleId;
  if (scope === 'CATEGORY') return line.categoryId === rule.categoryId;
  // A tin of polish is no pair, and may cost less than a pair earns: only a rule that names it pays by the piece.
  if (rule.kind === 'PER_PAIR' && line.articleKind !== 'FOOTWEAR') return false;
  if (scope === 'BRAND') return line.brandId === rule.brandId;
  if (scope === 'CLEARANCE') return line.articleStatus === 'CLEARANCE';
  if (scope === 'AGED') return daysBetween(line.stockedOn ?? line.date, line.date) > (rule.agedDays ?? 0);
  if (scope === 'ODD_SIZE') return line.oddSize ?? isOddSize(sizes, line.size);
  return true;
}

function earningsOn(
  line: StoredInvoiceLine,
  pairs: number,
  rules: readonly IncentiveRule[],
  flatBp: number,
): Pick<EarningLine, 'sales' | 'incentive' | 'earnings'> {
  const sales = Math.round((line.taxable * pairs) / line.qty);
  const amountAt = ({ kind, value }: Rate) => (kind === 'PERCENT' ? applyBp(sales, value) : value * pairs);

  const bestBase = rules
    .filter((rule) => !rule.stackable)
    .toSorted((a, b) => b.priority - a.priority || amountAt(b) - amountAt(a))
    .slice(0, 1);
  const rates: Rate[] = [...bestBase, ...rules.filter((rule) => rule.stackable)].map(({ id, name, kind, value }) => ({
    ruleId: id,
    name,
    kind,
    value,
  }));
  if (flatBp > 0) rates.push({ name: '', kind: 'PERCENT', value: flatBp });

  const earnings = pairs > 0 ? rates.map((rate) => ({ ...rate, pairs, amount: amountAt(rate) })) : [];
  return { sales, incentive: sumOf(earnings, ({ amount }) => amount), earnings };
}

/** Whoever only takes another size of an article bought it on the first day, as it stood then. */
function asFirstSold(shop: ShopContext, line: StoredInvoiceLine): StoredInvoiceLine {
  const { invoiceId, articleId, swappedUnder, size, oddSize, stockedOn } = line;
  if (swappedUnder === undefined) return line;
  const { originalInvoiceId } = invoices.get(shop, invoiceId);
  const first = originalInvoiceId && invoiceLines.first(shop, { where: { invoiceId: originalInvoiceId, articleId } });
  return first ? { ...asFirstSold(shop, first), size, oddSize, stockedOn } : line;
}

/**
 * What this salesman, or anybody, sold in a period, less what came back in it. A pair that comes back in a later month
 * is taken off there, as its own month may have been paid. Nothing earned is stored: the terms of its day count.
 */
export function earningLines(shop: ShopContext, period: DateRange, salesmanId?: string): EarningLine[] {
  const returns = Map.groupBy(
    returnedLinesOf(shop, { from: period.from, to: shop.today }),
    ({ invoiceLineId }) => invoiceLineId ?? '',
  );
  const own = { status: 'ACTIVE', salesmanId: salesmanId ?? { not: null } } as const;
  const sold = invoiceLines.list(shop, { where: { ...own, date: period }, orderBy: 'date' });
  const soldEarlier = invoiceLines.list(shop, {
    where: { ...own, id: { in: [...returns.keys()] }, date: { below: period.from } },
  });

  const rules = incentiveRules.list(shop);
  const termsOn = termsThen(shop);
  const staff = staffMembers.byId(shop);
  const catalogue = articles.byId(
    shop,
    [...sold, ...soldEarlier].map((line) => line.articleId),
  );
  const earned = (line: StoredInvoiceLine, pairs: number) => {
    const first = asFirstSold(shop, line);
    const sizes = catalogue.get(line.articleId)?.sizes ?? [];
    return earningsOn(
      line,
      pairs,
      rules.flatMap((rule) => {
        const earlier = termsOn(rule.id, first.date);
        const then = earlier ? earlier.rule : rule;
        return then?.active && fits(then, first, sizes) ? { ...then, name: rule.name } : [];
      }),
      (termsOn(line.salesmanId ?? '', first.date) ?? staff.get(line.salesmanId ?? ''))?.incentiveBp ?? 0,
    );
  };

  const kept = sold.map((line) => {
    const backLater = (returns.get(line.id) ?? []).filter(({ date }) => date > period.to);
    const returnedQty = line.returnedQty - sumField(backLater, 'qty');
    return { line, date: line.date, qty: line.qty, returnedQty, ...earned(line, line.qty - returnedQty) };
  });
  const lost = soldEarlier.flatMap((line) => {
    const back = (returns.get(line.id) ?? []).filter(({ date }) => date <= period.to);
    const returnedQty = sumField(back, 'qty');
    const { sales, incentive, earnings } = earned(line, returnedQty);
    const takenBack = earnings.map((one) => ({ ...one, pairs: -one.pairs, amount: -one.amount }));
    const date = back.at(-1)?.date;
    return date ? { line, date, qty: 0, returnedQty, sales: -sales, incentive: -incentive, earnings: takenBack } : [];
  });
  return [...kept, ...lost];
}
