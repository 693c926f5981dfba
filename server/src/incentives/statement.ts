/*
 * Works out what a salesman has earned in a month, for his statement and for the leaderboard. Both
 * take the earning lines of the month and pass them through `monthFigures`, so their figures
 * agree. The statement then takes off what earlier months left owing and what was paid out.
 * Nothing is stored here: each call works from the records as they stand, so a late cancellation
 * changes past months too.
 */
import type {
  IncentiveBoardRow,
  IncentiveRuleEarning,
  IncentiveSlabProgress,
  IncentiveStatement,
  IncentiveTargetProgress,
} from '@mirvo/domain/api/incentives.ts';
import { addMonths, monthEnd, type DateRange } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { TargetBasis } from '@mirvo/domain/incentives.ts';
import { totalOf } from '#core/dayBook.ts';
import { groupsOf } from '#core/groups.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { invoices } from '#sales/records.ts';
import { earningLines, type EarningLine } from './earnings.ts';
import { incentivePayouts, incentiveTargets } from './records.ts';

const daysOf = (month: string): DateRange => ({ from: `${month}-01`, to: monthEnd(month) });

/** A salesman works towards the target for everyone, and towards his own. */
function targetProgress(
  shop: ShopContext,
  staffId: string,
  month: string,
  achievedBy: Record<TargetBasis, number>,
): IncentiveTargetProgress[] {
  return incentiveTargets
    .list(shop, { where: { month } })
    .filter((target) => (target.staffId ?? staffId) === staffId)
    .map(({ slabs }) => ({
      month,
      slabs: slabs.map((slab) => {
        const achieved = achievedBy[slab.basis];
        // `toGo` stops at 0 once the reach is passed.
        return { ...slab, achieved, reached: achieved >= slab.reach, toGo: Math.max(0, slab.reach - achieved) };
      }),
    }));
}

const slabsOf = (targets: readonly IncentiveTargetProgress[]): IncentiveSlabProgress[] =>
  targets.flatMap(({ slabs }) => slabs);

/** What the statement and the leaderboard both show of one salesman's month. */
function monthFigures(shop: ShopContext, staffId: string, month: string, sold: readonly EarningLine[]) {
  // Only footwear counts as pairs, while sales and incentive take in every line.
  const footwear = sold.filter(({ line }) => line.articleKind === 'FOOTWEAR');
  const returnedPairs = sumOf(footwear, (line) => line.returnedQty);
  const pairs = sumOf(footwear, (line) => line.qty) - returnedPairs;
  const sales = sumOf(sold, (one) => one.sales);
  const incentive = sumOf(sold, (one) => one.incentive);
  const targets = targetProgress(shop, staffId, month, { VALUE: sales, PAIRS: pairs });
  // The biggest bonus reached is paid, not the sum. The leading 0 covers a month without slabs,
  // where `Math.max` would give -Infinity.
  const bonus = Math.max(0, ...slabsOf(targets).map((slab) => (slab.reached ? slab.bonus : 0)));
  // A line that is here only for a return has a `qty` of 0 and adds no bill. The set counts a bill
  // with several lines once.
  const bills = new Set(sold.flatMap(({ line, qty }) => (qty > 0 ? line.invoiceId : []))).size;
  return { pairs, returnedPairs, bills, sales, incentive, bonus, total: incentive + bonus, targets };
}

const MONTHS_LOOKED_BACK = 12;

/** More came back in earlier months than was earned there: the next earnings make up for it. */
function owedFromBefore(shop: ShopContext, staffId: string, month: string): number {
  let owed = 0;
  // Runs from the oldest month to the newest, as each month can only make up for those before it.
  // With June at 40 and July at −20, August sees 0 after June and 20 after July. What fell short
  // more than twelve months ago is not counted.
  for (let ago = MONTHS_LOOKED_BACK; ago > 0; ago--) {
    const earlier = addMonths(month, -ago);
    const sold = earningLines(shop, daysOf(earlier), staffId);
    // The floor of 0 keeps a good month from being saved up against a later bad one.
    owed = Math.max(0, owed - monthFigures(shop, staffId, earlier, sold).total);
  }
  return owed;
}

/** A row for each rate: one that was changed in the month has two. */
const earningsByRule = (sold: readonly EarningLine[]): IncentiveRuleEarning[] =>
  groupsOf(
    sold.flatMap(({ earnings }) => earnings),
    ({ ruleId, kind, value }) => `${ruleId} ${kind} ${value}`,
  )
    .map(([first, same]) => ({ ...first, pairs: sumOf(same, (one) => one.pairs), amount: totalOf(same) }))
    .toSorted((a, b) => b.amount - a.amount);

export function incentiveStatement(shop: ShopContext, staffId: string, month: string): IncentiveStatement {
  const { name } = staffMembers.get(shop, staffId);
  const days = daysOf(month);
  const sold = earningLines(shop, days, staffId);
  const figures = monthFigures(shop, staffId, month, sold);
  const bills = invoices.byId(
    shop,
    sold.map(({ line }) => line.invoiceId),
  );
  // A payout settles the month that it was made for, which as a rule has ended by then.
  const payouts = incentivePayouts.list(shop, { where: { staffId, fromDate: days }, orderBy: 'date' });
  // Cancelled payouts stay in the list that is shown but not in the sum.
  const paid = totalOf(payouts.filter(({ status }) => status === 'ACTIVE'));
  const owed = owedFromBefore(shop, staffId, month);
  // The balance is the total less `owed` and `paid`, and it can be negative.
  return {
    staff: { id: staffId, name },
    ...days,
    ...figures,
    paid,
    owed,
    balance: figures.total - owed - paid,
    byRule: earningsByRule(sold),
    lines: sold.map(({ line, date, qty, returnedQty, sales, incentive }) => {
      const { id, invoiceId, articleNo, colour, size } = line;
      const number = bills.get(invoiceId)?.number ?? '';
      return { lineId: id, date, number, articleNo, colour, size, qty, returnedQty, taxable: sales, incentive };
    }),
    payouts: payouts.map(({ id, date, mode, status, amount }) => ({ id, date, mode, status, amount })),
  };
}

/** By sales after returns; equal sales share a place. */
export function leaderboard(shop: ShopContext, month: string): IncentiveBoardRow[] {
  const bySalesman = Map.groupBy(earningLines(shop, daysOf(month)), ({ line }) => line.salesmanId);
  // Only staff with a line in the month appear. The sort by sales keeps the order by name among
  // equals.
  const standings = staffMembers
    .list(shop, { orderBy: 'name' })
    .filter(({ id }) => bySalesman.has(id))
    .map(({ id, name }) => ({ staffId: id, name, ...monthFigures(shop, id, month, bySalesman.get(id) ?? []) }))
    .toSorted((a, b) => b.sales - a.sales);

  return standings.map(({ staffId, name, pairs, bills, sales, total, targets }) => {
    const me = staffId === shop.staff.id;
    // The first row with the same sales sets the place, so sales of 500, 300, 300 and 100 rank 1,
    // 2, 2 and 4. This relies on the standings being sorted.
    const rank = 1 + standings.findIndex((other) => other.sales === sales);
    const row = { staffId, rank, name, me, pairs, bills };
    // Others' sales, total and target progress are left out here, before they reach the reply.
    if (!me && !shop.can('staff')) return row;
    // In basis points, rounded down: 2 pairs of 3 give 6666. `saveIncentiveTarget` refuses a reach
    // of 0, which would break the division.
    const shares = slabsOf(targets).map(({ achieved, reach }) => Math.floor((achieved * 10_000) / reach));
    return { ...row, sales, total, targetProgressBp: shares.length > 0 ? Math.max(...shares) : undefined };
  });
}
