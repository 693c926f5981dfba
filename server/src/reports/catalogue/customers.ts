/*
 * Reports on customers and wholesale parties: what they owe and for how long, what they bought,
 * the points and vouchers they hold, and the sales that were missed. Most rows start as a customer
 * record with computed figures spread over it, so a figure replaces a customer field of the same
 * name. Retail ranking and wholesale party sales share salesByCustomer and differ in the request
 * they pass and the columns they show.
 */
import { daysBetween } from '@mirvo/domain/dates.ts';
import { articles } from '#articles/records.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { unpaidUdhaar } from '#customers/udhaar.ts';
import { pointsBalance } from '#offers/loyalty.ts';
import { loyaltyEntries, vouchers } from '#offers/records.ts';
import { lostSales } from '#sales/records.ts';
import { partyRows } from '#wholesale/partyViews.ts';
import type { ReportFamily, ReportRequest } from '../report.ts';
import { salesFigures, soldPairs } from '../soldPairs.ts';
import { filteredBy, grouped, highestFirst, linkTo, MEASURE, PRICE, shareOf, table } from '../table.ts';

const CUSTOMER = { name: linkTo('customer', 'id'), phone: 'text' } as const;
const AGES = ['d0_30', 'd31_60', 'd61_90'] as const;

/**
 * Splits a customer's unpaid amounts by age on the given day. Each amount goes into the balance
 * and exactly one age band, so the bands add up to the balance; overdue is a separate cut across
 * the same amounts.
 */
function ageUdhaar(shop: ShopContext, customer: StoredCustomer, asOf: string) {
  const aged = { balance: 0, d0_30: 0, d31_60: 0, d61_90: 0, d90: 0, overdue: 0, oldestDate: asOf };
  for (const { amount, date, dueDate } of unpaidUdhaar(shop, customer.id, asOf)) {
    aged.balance += amount;
    // Age runs from the entry's date, not its due date. Day 0 gives -1, which Math.max lifts to
    // the first band; day 30 gives 0, day 31 gives 1 and day 90 gives 2. Day 91 gives 3, past the
    // end of AGES, so it falls into d90.
    aged[AGES[Math.max(0, Math.ceil(daysBetween(date, asOf) / 30) - 1)] ?? 'd90'] += amount;
    // Dates are compared as text, which needs year-first strings of equal length. An amount due on
    // the day itself is not yet overdue, and one without a due date never is.
    if (dueDate && dueDate < asOf) aged.overdue += amount;
    if (date < aged.oldestDate) aged.oldestDate = date;
  }
  return { ...customer, ...aged };
}

function udhaarAgeing(shop: ShopContext, { asOf, kind }: ReportRequest) {
  // The ledger only supplies the customers who ever had an entry on this account. What they owe on
  // the day comes from ageUdhaar, and those with nothing left to pay drop out by their balance.
  const rows = customerLedger.entries
    .distinct(shop, 'partyId', { where: { account: 'UDHAAR' } })
    .map((id) => ageUdhaar(shop, customers.get(shop, id), asOf))
    .filter((row) => row.balance > 0 && (!kind || row.kind === kind))
    .toSorted(highestFirst('balance'));
  return table(
    rows,
    {
      ...CUSTOMER,
      balance: 'money',
      d0_30: 'money',
      d31_60: 'money',
      d61_90: 'money',
      d90: 'money',
      overdue: 'money',
      oldestDate: 'date',
    },
    { customers: rows.length },
  );
}

function salesByCustomer(shop: ShopContext, request: ReportRequest) {
  // Sales without a customer are left out, so the share columns built on these rows compare known
  // customers only. The kind filter is not applied here; it takes effect through soldPairs, which
  // gets the whole request.
  return [...Map.groupBy(soldPairs(shop, request), ({ customerId }) => customerId)]
    .flatMap(([id, own]) => (id ? { ...customers.get(shop, id), ...salesFigures(own) } : []))
    .toSorted(highestFirst('netValue'));
}

function loyaltyLiability(shop: ShopContext) {
  const { enabled, redeemPaisePerPoint } = shop.settings.loyalty;
  // Points are valued even while the loyalty scheme is switched off, and meta tells the reader
  // which is the case. At 25 paise a point, 200 points come to 5000 paise.
  const rows = loyaltyEntries
    .distinct(shop, 'customerId')
    .map((id) => ({ ...customers.get(shop, id), points: pointsBalance(shop, id) }))
    .filter(({ points }) => points > 0)
    .map((row) => ({ ...row, value: row.points * redeemPaisePerPoint }));
  return {
    ...table(rows.toSorted(highestFirst('points')), { ...CUSTOMER, points: 'int', value: 'money' }),
    meta: { loyaltyEnabled: enabled },
  };
}

function missedSales(shop: ShopContext, { period, brandId, categoryId }: ReportRequest) {
  const allArticles = articles.byId(shop);
  // The label is the number in the article master, then the number stored on the entry, then the
  // free text. Rows are grouped by this label, so the same shoe typed in two ways makes two rows.
  const asked = lostSales.list(shop, { where: { date: period, brandId, categoryId } }).map((lost) => ({
    ...lost,
    article: allArticles.get(lost.articleId ?? '')?.articleNo ?? lost.articleNo ?? lost.articleText,
  }));
  // Requests without a size count in the row but not in sizes. Three requests, two for size 7 and
  // one with no size, give count 3 and sizes with 7 at 2.
  const rows = grouped(
    asked,
    ({ article, reason }) => `${reason} ${article}`,
    (own, { article, articleId, reason }) => ({
      article,
      articleId,
      reason,
      count: own.length,
      sizes: Object.fromEntries(
        grouped(
          own.flatMap(({ size }) => size ?? []),
          (size) => size,
          (times, size) => [size, times.length] as const,
        ),
      ),
    }),
  );
  return table(rows.toSorted(highestFirst('count')), {
    article: linkTo('article', 'articleId'),
    reason: filteredBy('reason'),
    sizes: 'sizes',
    count: 'int',
    shareBp: shareOf('count'),
  });
}

/**
 * In the voucher report, one without a last date is compared with today itself and so never shows
 * as expired; one valid till today is still good. Expired vouchers with a balance stay listed.
 */
export const CUSTOMER_REPORTS: ReportFamily = {
  group: 'CUSTOMERS',
  right: ['customers', 'view'],
  reports: [
    {
      code: 'udhaar-ageing',
      filters: ['asOf', 'kind'],
      right: { all: [['udhaar', 'view'], 'seeTotals'] },
      run: udhaarAgeing,
    },
    {
      code: 'customer-ranking',
      filters: ['from', 'kind'],
      run: (shop, request) =>
        table(salesByCustomer(shop, request), {
          ...CUSTOMER,
          city: 'text',
          bills: 'int',
          netPairs: 'int',
          netValue: 'money',
          shareBp: shareOf('netValue'),
        }),
    },
    { code: 'loyalty-liability', run: loyaltyLiability },
    {
      code: 'vouchers-outstanding',
      right: { all: [['offers', 'view'], 'seeTotals'] },
      // A voucher's code is as good as money, so it is in no report.
      run: (shop) =>
        table(
          vouchers
            .list(shop, { where: { status: 'ACTIVE', balance: { above: 0 } } })
            .map((voucher) => ({ ...voucher, expired: (voucher.validTill ?? shop.today) < shop.today })),
          {
            date: 'date',
            number: 'text',
            customerName: 'text',
            amount: 'money',
            balance: 'money',
            validTill: 'date',
            expired: 'bool',
          },
        ),
    },
    { code: 'lost-sales', filters: ['from', 'brandId', 'categoryId', 'reason'], run: missedSales },
  ],
};

export const WHOLESALE_REPORTS: ReportFamily = {
  group: 'WHOLESALE',
  right: ['wholesale', 'view'],
  applies: ({ settings }) => settings.lines.wholesale,
  reports: [
    {
      code: 'ws-party-sales',
      filters: ['from', 'brandId', 'categoryId'],
      // The kind is set after the request is spread, so it overrides whatever kind the caller
      // sent.
      run: (shop, request) =>
        table(
          salesByCustomer(shop, { ...request, kind: 'WHOLESALE' }).map((row) => ({ ...row, party: row.name })),
          {
            party: linkTo('party', 'id'),
            city: 'text',
            bills: 'int',
            pairs: 'int',
            retPairs: 'int',
            netValue: 'money',
            shareBp: shareOf('netValue'),
          },
        ),
    },
    {
      code: 'ws-party-ageing',
      right: 'seeTotals',
      run: (shop) =>
        table(
          partyRows(shop, { onlyDue: true })
            .map((row) => ({ ...row, party: row.name }))
            .toSorted(highestFirst('outstanding')),
          {
            party: linkTo('party', 'id'),
            city: 'text',
            agentName: linkTo('agent', 'agentId'),
            outstanding: 'money',
            overdue: 'money',
            daysOverdue: MEASURE,
            openBills: 'int',
            creditLimit: PRICE,
            lastBillDate: 'date',
          },
        ),
    },
  ],
};
