/*
 * Gathers one dashboard answer from the sales, ledgers, stock, production and repair of a shop.
 * The day and the month so far go through the same reduction, and its bills are used again for the
 * tenders and for the retail and wholesale cards. A card that the staff member may not open, or
 * whose line the shop does not run, is left undefined. The alerts come last, because some of them
 * read their counts from the finished cards.
 */
import type { DashboardSummary, LineSales, PeriodFigures } from '@mirvo/domain/api/dashboard.ts';
import type { CustomerKind } from '@mirvo/domain/customers.ts';
import { addDays, monthStartIst, type DateRange } from '@mirvo/domain/dates.ts';
import { balancesAtEnd } from '#accounts/moneyBook.ts';
import { withBrands } from '#articles/pairs.ts';
import { articles } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { dayCloses } from '#core/dayCloses.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { dayCloseView } from '#dayClose/closeDay.ts';
import { brands } from '#masters/records.ts';
import { lowMaterials } from '#production/reports.ts';
import { workInProgress } from '#production/stages.ts';
import { repairSummary } from '#repair/jobViews.ts';
import {
  bestSellers,
  billsOf,
  creditNotesOf,
  profitOn,
  returnedLinesOf,
  salesByTender,
  soldLinesOf,
  sumField,
} from '#sales/figures.ts';
import { invoices, lostSales, type StoredInvoice } from '#sales/records.ts';
import { stockWorth } from '#stock/valuation.ts';
import { supplierDues } from '#suppliers/dues.ts';
import { dashboardAlerts } from './alerts.ts';
import { wholesalePosition } from './wholesale.ts';

const CHART_DAYS = 14;
const MOST_ASKED_SIZES = 6;

const soldOn = (bills: readonly StoredInvoice[]) => ({
  bills: bills.length,
  pairs: sumField(bills, 'pairs'),
  sales: sumField(bills, 'total'),
});

/**
 * Reduces a period to its figures and best sellers. The bills are handed back as well, so that the
 * caller can split them by kind or tender without another query.
 */
function tradeOf(shop: ShopContext, period: DateRange) {
  const [bills, lines, notes] = [billsOf(shop, period), soldLinesOf(shop, period), creditNotesOf(shop, period)];
  const sold = soldOn(bills);
  const returns = sumField(notes, 'total');
  // Returns lower netSales and profit but not sales: 9050_00 sold and 1050_00 returned leave
  // 8000_00 net. Without bills the average is 0, as 0 / 0 would be NaN; three bills of 9050_00
  // together average 301667 paise after rounding.
  const figures: PeriodFigures = {
    ...sold,
    averageBill: sold.bills && Math.round(sold.sales / sold.bills),
    returnedPairs: sumField(notes, 'pairs'),
    returns,
    netSales: sold.sales - returns,
    profit: profitOn(lines) - profitOn(returnedLinesOf(shop, period)),
  };
  // An article is shown with the name it has now, or with the one on the sold line if its record
  // is not found.
  return {
    bills,
    figures,
    articles: bestSellers(lines, 'articleId').map(({ line, ...top }) => ({
      id: line.articleId,
      ...pick(articles.find(shop, line.articleId) ?? line, ['articleNo', 'name']),
      ...top,
    })),
    brands: bestSellers(withBrands(shop, lines), 'brandId').map(({ line, ...top }) => ({
      id: line.brandId,
      name: brands.find(shop, line.brandId)?.name,
      ...top,
    })),
  };
}

function sparkline(shop: ShopContext): DashboardSummary['sparkline'] {
  return Array.from({ length: CHART_DAYS }, (_, index) => {
    // Index 0 lies 13 days back and index 13 is today. The days come from the calendar and not
    // from the bills, so a day without sales still has its point, with 0.
    const date = addDays(shop.today, index + 1 - CHART_DAYS);
    const filter = { where: { date, status: 'ACTIVE' } } as const;
    return { date, pairs: invoices.sum(shop, 'pairs', filter), sales: invoices.sum(shop, 'total', filter) };
  });
}

function udhaarOf(shop: ShopContext): DashboardSummary['udhaar'] {
  // Without the right the list is empty, and the card shows zeros. Customers in credit are left
  // out before summing: balances of 300_00 and -100_00 count as one customer who owes 300_00.
  const owing = shop.can('udhaar')
    ? [...customerLedger.balancesByParty(shop).values()].filter(({ UDHAAR }) => UDHAAR > 0)
    : [];
  return { customers: owing.length, outstanding: sumField(owing, 'UDHAAR') };
}

function duesOf(shop: ShopContext): DashboardSummary['supplierDues'] {
  const { rows, totals } = supplierDues(shop);
  // Without the right to see cost, the number of suppliers is all that goes out.
  if (!shop.special('seeCost')) return { suppliers: rows.length };
  // Today is the first of the seven days: from 10 June the week runs to 16 June.
  const weekEnd = addDays(shop.today, 6);
  // A bill without a due date falls due on its own date. Bills already overdue are kept out here,
  // since they have their own figure.
  const soon = rows
    .flatMap(({ bills }) => bills)
    .filter(({ date, dueDate, overdueDays }) => overdueDays === 0 && (dueDate ?? date) <= weekEnd);
  return {
    suppliers: rows.length,
    balance: totals.balance,
    overdue: totals.overdue,
    dueThisWeek: sumField(soon, 'open'),
  };
}

function askedSizes(shop: ShopContext, month: DateRange): DashboardSummary['lostSales']['sizes'] {
  // Requests lost over the price say nothing about a missing size, and entries without a size
  // vanish in the flatMap.
  const asked = lostSales
    .list(shop, { where: { date: month, reason: { not: 'PRICE' } } })
    .flatMap(({ size }) => size ?? []);
  // The sort is stable and the groups keep the order of first appearance, so sizes asked for
  // equally often stay in the order of the list.
  return Array.from(
    Map.groupBy(asked, (size) => size),
    ([size, times]) => ({ size, count: times.length }),
  )
    .toSorted((a, b) => b.count - a.count)
    .slice(0, MOST_ASKED_SIZES);
}

function productionOf(shop: ShopContext): DashboardSummary['production'] {
  return { openOrders: workInProgress(shop).orders.length, lowMaterials: lowMaterials(shop).length };
}

function repairOf(shop: ShopContext): DashboardSummary['repair'] {
  const { counts, dueToday, overdue, unclaimed } = repairSummary(shop);
  return { received: counts.RECEIVED, inWork: counts.IN_WORK, ready: counts.READY, dueToday, overdue, unclaimed };
}

/** Each card goes only to those who may open what it stands for; the route takes out the amounts they may not see. */
export function dashboardSummary(shop: ShopContext): DashboardSummary {
  const date = shop.today;
  const { lines } = shop.settings;
  const thisMonth = { from: monthStartIst(date), to: date };
  const [today, month] = [tradeOf(shop, { from: date, to: date }), tradeOf(shop, thisMonth)];
  // The lines are split from bills already loaded. The day keeps its number of bills, while the
  // month is cut down to pairs and sales.
  const lineSales = (line: CustomerKind): LineSales => ({
    today: soldOn(today.bills.filter(({ kind }) => kind === line)),
    month: pick(soldOn(month.bills.filter(({ kind }) => kind === line)), ['pairs', 'sales']),
  });
  // Looked up for those who may open the day book; for others lastDayClose below becomes null,
  // though dayClosed is still told.
  const last = shop.can('daybook') ? dayCloses.find(shop, shop.profile.lastDayClosed) : undefined;

  const summary = {
    date,
    isToday: true,
    today: today.figures,
    month: month.figures,
    sparkline: sparkline(shop),
    tenders: salesByTender(today.bills),
    cashInHand: shop.can('daybook') ? balancesAtEnd(shop, date).CASH : undefined,
    udhaar: udhaarOf(shop),
    supplierDues: shop.can('purchases') ? duesOf(shop) : undefined,
    stock: stockWorth(shop),
    topArticles: { today: today.articles, month: month.articles },
    topBrands: { today: today.brands, month: month.brands },
    lostSales: { sizes: askedSizes(shop, thisMonth) },
    lines,
    retail: lines.retail && shop.can('billing') ? lineSales('RETAIL') : undefined,
    wholesale:
      lines.wholesale && shop.can('wholesale') ? { ...lineSales('WHOLESALE'), ...wholesalePosition(shop) } : undefined,
    production: lines.production && shop.can('production') ? productionOf(shop) : undefined,
    repair: lines.repair && shop.can('repair') ? repairOf(shop) : undefined,
    dayClosed: shop.profile.lastDayClosed === date,
    lastDayClose: last
      ? { date: last.date, closedByName: last.closedByName, difference: dayCloseView(last).difference }
      : null,
  };
  // The wholesale and repair cards must be ready by now. Where one is undefined, the alerts that
  // read it count nothing and are not sent.
  return { ...summary, alerts: dashboardAlerts(shop, summary) };
}
