/*
 * Turns a table of rules into the alerts of the dashboard. A rule is counted once the staff member
 * is known to hold its right, either from the records or from the cards that the summary has
 * already built, and a count of zero is dropped unless the rule asks to be sent anyway. Counts of
 * the whole stock may come from a map that outlives the request and is shared by everybody in the
 * shop, so a rule marked that way must not depend on who asks.
 */
import type { DashboardAlert, DashboardSummary } from '@mirvo/domain/api/dashboard.ts';
import type { DashboardAlertCode } from '@mirvo/domain/dashboard.ts';
import { articles } from '#articles/records.ts';
import { claims } from '#claims/records.ts';
import { approvals, expireApprovals } from '#core/approvals.ts';
import { holdsRight, type Right } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { kidsDue } from '#crm/family.ts';
import { countSizesBack } from '#crm/lostSales.ts';
import { specialOrders } from '#crm/records.ts';
import { purchaseOrders } from '#purchases/records.ts';
import { sumField } from '#sales/figures.ts';
import { ageingStock, countBrokenRuns, lowStockRuns } from '#stock/alerts.ts';
import { pairsToRelabel } from '#stock/marks.ts';

type Cards = Pick<DashboardSummary, 'wholesale' | 'repair'>;
type Count = number | { count: number; pairs: number } | undefined;

interface AlertRule {
  code: DashboardAlertCode;
  /** What the alert's page asks for. */
  right: Right;
  /** Nothing where the alert does not apply to the shop. */
  count: (shop: ShopContext, cards: Cards) => Count;
  /** Also sent at 0, as good news. */
  always?: true;
  /** It looks at every article, and comes to the same for everybody. */
  wholeStock?: true;
}

function approvalsWaiting(shop: ShopContext): number {
  // Expiry runs before the count, so that requests whose time has run out are not counted as
  // waiting.
  expireApprovals(shop);
  return approvals.count(shop, { where: { status: 'PENDING' } });
}

function notSelling(shop: ShopContext): Count {
  // With nothing idle the result is the plain number 0. Two rows with 3 and 5 pairs give { count:
  // 2, pairs: 8 }.
  const idle = ageingStock(shop);
  return idle.length && { count: idle.length, pairs: sumField(idle, 'qty') };
}

const RULES: readonly AlertRule[] = [
  { code: 'APPROVALS_WAITING', right: ['approvals', 'approve'], count: approvalsWaiting },
  {
    code: 'BROKEN_RUNS',
    right: ['stock', 'view'],
    always: true,
    wholeStock: true,
    count: countBrokenRuns,
  },
  {
    code: 'LOW_STOCK',
    right: ['stock', 'view'],
    always: true,
    wholeStock: true,
    // Counts the low entries and not the runs: two runs with 2 and 3 entries in low give 5.
    count: (shop) => lowStockRuns(shop).flatMap(({ low }) => low).length,
  },
  {
    code: 'SPECIAL_ORDERS_ARRIVED',
    right: ['billing', 'view'],
    count: (shop) => specialOrders.count(shop, { where: { status: 'ARRIVED' } }),
  },
  { code: 'SIZE_BACK', right: ['billing', 'view'], count: countSizesBack },
  { code: 'KIDS_SIZE_CHECK', right: ['customers', 'view'], count: (shop) => kidsDue(shop).length },
  { code: 'REPAIR_READY', right: ['repair', 'view'], count: (_, { repair }) => repair?.ready },
  { code: 'REPAIR_OVERDUE', right: ['repair', 'view'], count: (_, { repair }) => repair?.overdue },
  { code: 'WHOLESALE_OVERDUE', right: ['wholesale', 'view'], count: (_, { wholesale }) => wholesale?.overdueParties },
  { code: 'APPROVAL_CHALLANS', right: ['wholesale', 'view'], count: (_, { wholesale }) => wholesale?.approvalChallans },
  {
    code: 'PURCHASE_ORDERS_DUE',
    right: ['purchases', 'view'],
    always: true,
    count: (shop) =>
      purchaseOrders.count(shop, {
        where: { status: { in: ['OPEN', 'PARTLY_RECEIVED'] }, expectedDate: { to: shop.today } },
      }),
  },
  {
    code: 'CLAIMS_WITH_SUPPLIER',
    right: ['claims', 'view'],
    count: (shop) => claims.count(shop, { where: { supplierStatus: 'SENT' } }),
  },
  { code: 'OLD_MRP', right: ['labels', 'view'], count: (shop) => sumField(pairsToRelabel(shop), 'pairs') },
  { code: 'DEAD_STOCK', right: ['stock', 'view'], always: true, wholeStock: true, count: notSelling },
];

const MANY_ARTICLES = 1000;
const KEPT_MS = 5 * 60_000;
const keptCounts = new Map<string, { until: number; found: Count }>();

/**
 * Every bill refreshes the dashboard, and no pair is scanned while the server counts. So the counts of a large stock are
 * kept for a while, and one answer renews only one of them.
 */
function sparingCounter(shop: ShopContext, cards: Cards): (rule: AlertRule) => Count {
  // Read once for the whole answer; a shop with exactly 1000 articles is already spared.
  const sparing = articles.count(shop) >= MANY_ARTICLES;
  const now = Date.parse(shop.now);
  let renewed = false;
  return ({ code, count, wholeStock }) => {
    if (!wholeStock || !sparing) return count(shop, cards);
    const key = `${shop.id} ${code}`;
    const kept = keptCounts.get(key);
    // A count that has run out is still served when another one was renewed in this answer. If all
    // three whole-stock counts have run out, the first is taken afresh and the other two wait for
    // the next answers. A count that was not kept before is taken in any case, so the first answer
    // after a start may take all three.
    if (kept && (now < kept.until || renewed)) return kept.found;
    renewed = true;
    const found = count(shop, cards);
    keptCounts.set(key, { until: now + KEPT_MS, found });
    return found;
  };
}

export function dashboardAlerts(shop: ShopContext, cards: Cards): DashboardAlert[] {
  const countOf = sparingCounter(shop, cards);
  return RULES.filter(({ right }) => holdsRight(shop.staff, right)).flatMap((rule) => {
    const { code, always } = rule;
    // A rule that does not apply gives undefined, which becomes 0 here and so drops out, unless it
    // is marked always.
    const found = countOf(rule) ?? 0;
    const alert = typeof found === 'number' ? { code, count: found } : { code, ...found };
    return always || alert.count > 0 ? alert : [];
  });
}
