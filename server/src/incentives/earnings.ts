import type { IncentiveRule, IncentiveRuleEarning } from '@mirvo/domain/api/incentives.ts';
import { daysBetween, type DateRange } from '@mirvo/domain/dates.ts';
import { applyBp, sumOf } from '@mirvo/domain/gst.ts';
import { articles } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { invoiceLines, type StoredInvoiceLine } from '#sales/records.ts';
import { incentiveRules } from './records.ts';

/** A bill's line with what its salesman earns on it. Pairs that came back are taken off the day they were sold. */
export interface EarningLine {
  line: StoredInvoiceLine;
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
  if (scope === 'ODD_SIZE') return sizes.length > 2 && [sizes[0], sizes.at(-1)].includes(line.size);
  return true;
}

function earningsOn(line: StoredInvoiceLine, rules: readonly IncentiveRule[], flatBp: number): EarningLine {
  const pairs = line.qty - line.returnedQty;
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
  return { line, sales, incentive: sumOf(earnings, ({ amount }) => amount), earnings };
}

/** The lines of a period that carry this salesman's name, or anybody's. Nothing earned is stored: today's rules count. */
export function earningLines(shop: ShopContext, period: DateRange, salesmanId?: string): EarningLine[] {
  const lines = invoiceLines.list(shop, {
    where: { date: period, status: 'ACTIVE', salesmanId: salesmanId ?? { not: null } },
    orderBy: 'date',
  });
  const rules = incentiveRules.list(shop, { where: { active: true } });
  const staff = staffMembers.byId(shop);
  const sold = articles.byId(
    shop,
    lines.map((line) => line.articleId),
  );
  return lines.map((line) =>
    earningsOn(
      line,
      rules.filter((rule) => fits(rule, line, sold.get(line.articleId)?.sizes ?? [])),
      staff.get(line.salesmanId ?? '')?.incentiveBp ?? 0,
    ),
  );
}
