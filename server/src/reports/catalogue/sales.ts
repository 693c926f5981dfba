/*
 * Builds the sales and profit reports from sold pairs, from whole bills and from invoice lines.
 * Reports that differ only in how pairs are grouped share one factory: it names each pair, groups
 * equal names and runs the same figures over every group. Reports on bills go through one shared
 * choice of bills, which applies the request's filters, and the discount report then joins lines
 * back to those bills. A bill can hold several brands or salesmen, so whether bill counts may be
 * added up depends on the grouping.
 */
import { toIstTime } from '@mirvo/domain/dates.ts';
import { roundHalfAway } from '@mirvo/domain/gst.ts';
import { compareSizesChildFirst } from '@mirvo/domain/reports.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { devices } from '#core/shopRecords.ts';
import { billsOf, discountGiven, discountOnLine, salesByTender, soldLinesOf, sumField } from '#sales/figures.ts';
import {
  estimates,
  invoiceLines,
  invoices,
  voidedNumbers,
  type StoredInvoice,
  type StoredInvoiceLine,
} from '#sales/records.ts';
import type { Report, ReportFamily, ReportRequest } from '../report.ts';
import { BILL_FILTERS, passes, SALE_FILTERS, salesFigures, soldPairs, type SoldPair } from '../soldPairs.ts';
import {
  COST,
  filteredBy,
  grouped,
  highestFirst,
  linkTo,
  MEASURE,
  PRICE,
  ratio,
  shareOf,
  table,
  type Table,
} from '../table.ts';
import type { ColumnKey, ReportCode } from '../texts.ts';

/**
 * Derived from the function itself, so a ranking key that the figures no longer contain fails to
 * compile.
 */
type Figures = ReturnType<typeof salesFigures>;

/**
 * Describes one way of splitting sales into rows. `name` yields the fields of a row, and `columns`
 * must show those same fields, since the factory adds only the figures.
 */
interface Breakdown {
  /** The fields that name a row. Lines that agree in all of them are one row. */
  name: (line: SoldPair) => Partial<Record<ColumnKey | 'articleId', string | null>>;
  columns: Table['columns'];
  /** Rows that a bill can only be in one of, so that their bills add up. */
  wholeBills?: true;
  /** The rows' own order; otherwise the highest sales come first. */
  order?: (a: SoldPair, b: SoldPair) => number;
}

/**
 * The margin is a ratio and not a sum, so it does not carry the cost marking of `COST` by itself.
 * `cost: true` adds it, because cost could be worked back from margin and sales.
 */
const PROFIT = { cost: COST, profit: COST, marginBp: { ...ratio('profit', 'netValue'), cost: true } } as const;
const SALES = {
  pairs: 'int',
  retPairs: 'int',
  value: 'money',
  discount: 'money',
  retValue: 'money',
  netValue: 'money',
  shareBp: shareOf('netValue'),
} as const;

/**
 * Returns a complete report, with `rank` choosing between two shapes. Ranking by profit gives the
 * cost columns and asks for the right to see costs and totals; any other rank gives the sales
 * columns and leaves the right unset here.
 */
function breakdown(
  code: ReportCode,
  { name, columns, wholeBills, order }: Breakdown,
  rank: keyof Figures = 'netValue',
): Report {
  // Without `wholeBills` one bill can fall in several rows: a bill with two brands counts once
  // under each, so a sum of the column would say 2. `MEASURE` marks it as not to be added up.
  const figures =
    rank === 'profit'
      ? ({ netPairs: 'int', netValue: 'money', ...PROFIT } as const)
      : ({ bills: wholeBills ? 'int' : MEASURE, ...SALES, profit: COST } as const);
  return {
    code,
    filters: SALE_FILTERS,
    right: rank === 'profit' ? { all: ['seeCost', 'seeTotals'] } : undefined,
    run(shop, request) {
      // Sorting happens before grouping, and sorted rows are returned as `grouped` gives them. The
      // order thus rests on groups being kept in the order in which they are first met.
      const lines = soldPairs(shop, request);
      const named = (order ? lines.toSorted(order) : lines).map((line) => ({ ...line, title: name(line) }));
      // The name is an object, and two equal objects are not the same key, so its JSON text is
      // used. Two articles with the same name and brand still get separate rows, because the
      // article id is part of the text.
      const rows = grouped(
        named,
        ({ title }) => JSON.stringify(title),
        (own, { title }) => ({ ...title, ...salesFigures(own) }),
      );
      return {
        rows: order ? rows : rows.toSorted(highestFirst<keyof Figures>(rank)),
        columns: { ...columns, ...figures },
      };
    },
  };
}

/**
 * The hour is that of the paper's creation in Indian time, not of its business date. A time of
 * 14:35 gives 14:00, and the fixed two digits let the hours sort as text.
 */
const hourOf = ({ paper }: SoldPair) => `${toIstTime(paper.createdAt).slice(0, 2)}:00`;
const byDate = (a: SoldPair, b: SoldPair) => a.date.localeCompare(b.date);

const BY_BRAND: Breakdown = { name: ({ article }) => ({ brand: article.brand }), columns: { brand: 'text' } };
const BY_ARTICLE: Breakdown = {
  // The article id is kept in the name though it has no column of its own: the article number
  // links through it, and it keeps articles with equal details apart.
  name: ({ article: { id, articleNo, name, brand } }) => ({ articleId: id, articleNo, name, brand }),
  columns: { articleNo: linkTo('article', 'articleId'), name: 'text', brand: 'text' },
};

/**
 * Pairs are grouped by the series of their bill, and the counter name is looked up from the
 * devices. A series that no device has now still gets its row, with the counter left empty.
 */
function salesByCounter(shop: ShopContext, request: ReportRequest) {
  const counters = new Map(devices.list(shop).map(({ seriesCode, name }) => [seriesCode, name]));
  const rows = grouped(
    soldPairs(shop, request),
    ({ paper }) => paper.series,
    (own, { paper: { series } }) => ({ series, counter: series && counters.get(series), ...salesFigures(own) }),
  );
  return table(rows, { series: 'text', counter: 'text', bills: 'int', ...SALES });
}

/** A bill belongs to everybody who sold a pair on it, as in the list of bills. */
function chosenBills(shop: ShopContext, request: ReportRequest) {
  // Without a salesman `theirs` stays falsy and the bills are only filtered. With one, the bill
  // ids are gathered from the lines of the same period, since the salesman is held on the line and
  // not on the bill.
  const { period: date, salesmanId } = request;
  // Both a set and a missing set have a meaning: an empty set means the salesman sold nothing and
  // lets no bill through, while no set means no such filter was asked for.
  const theirs = salesmanId && new Set(invoiceLines.distinct(shop, 'invoiceId', { where: { date, salesmanId } }));
  return billsOf(shop, date).filter((bill) => passes(request, BILL_FILTERS, bill) && (!theirs || theirs.has(bill.id)));
}

/**
 * The salesman is named apart from the bill filters because it cannot be tested on a bill;
 * `chosenBills` handles it through the lines.
 */
const WHOLE_BILL_FILTERS = ['from', 'salesmanId', ...BILL_FILTERS] as const;

function billRegister(shop: ShopContext, request: ReportRequest) {
  // A bill chosen for a salesman is shown with its full amounts, including pairs that others sold
  // on it. The tender column lists the modes only, as the keys of `paid`, without their amounts.
  const rows = chosenBills(shop, request).map((bill) => ({
    ...bill,
    ...discountGiven(bill, bill),
    gstin: bill.customer?.gstin,
    tenders: Object.keys(bill.paid),
  }));
  return table(
    rows,
    {
      date: 'date',
      number: linkTo('invoice', 'id'),
      customerName: linkTo('customer', 'customerId'),
      gstin: 'text',
      pairs: 'int',
      discount: 'money',
      taxable: 'money',
      cgst: 'money',
      sgst: 'money',
      igst: 'money',
      roundOff: 'money',
      total: 'money',
      tenders: 'enum',
      udhaarAmount: 'money',
      cashierName: 'text',
    },
    { bills: rows.length },
  );
}

/** A line names only the largest of its offers, and none that is on the whole bill. So each bill tells what they gave. */
function discountByOffer(request: ReportRequest, bills: Iterable<StoredInvoice>, lines: readonly StoredInvoiceLine[]) {
  // Grouped once up front, so each bill finds its lines without a search through the whole period.
  // The lines come in unfiltered, because the shares below need the bill's full gross.
  const linesOfBill = Map.groupBy(lines, ({ invoiceId }) => invoiceId);
  const given = [...bills].flatMap(({ id, offers }) =>
    offers.map((offer) => {
      // If some lines name the offer, its amount is spread over those; if none does, it is spread
      // over the whole bill.
      const sold = linesOfBill.get(id) ?? [];
      const named = sold.filter(({ offerId }) => offerId === offer.id);
      const all = named.length > 0 ? named : sold;
      const own = all.filter((line) => passes(request, ['salesmanId'], line));
      // The chosen salesman gets the offer's amount in proportion to gross. For an offer of 100 on
      // lines of gross 1000, of which 400 is his, he gets 40. With no salesman chosen, the whole
      // 100 stays. Each share is rounded by itself, so shares of several salesmen may differ
      // slightly from the full amount.
      const amount = roundHalfAway((offer.amount * sumField(own, 'gross')) / sumField(all, 'gross'));
      return { ...offer, amount, pairs: sumField(own, 'qty') };
    }),
  );
  // An offer in which the salesman had no pairs is dropped here instead of showing as a row of
  // zeros. The name comes from the first entry of each offer id.
  return grouped(
    given.filter(({ pairs }) => pairs > 0),
    ({ id }) => id,
    (own, { name }) => ({ offerName: name, pairs: sumField(own, 'pairs'), discount: sumField(own, 'amount') }),
  );
}

/**
 * Starts from the bills that pass the filters and then walks the period's lines. The full list of
 * lines also goes to `discountByOffer`, so it must not be narrowed to the salesman beforehand.
 */
function discountRegister(shop: ShopContext, request: ReportRequest) {
  const bills = new Map(chosenBills(shop, request).map((bill) => [bill.id, bill]));
  const lines = soldLinesOf(shop, request.period);
  const rows = lines.flatMap((line) => {
    const bill = bills.get(line.invoiceId);
    // A line is skipped if its bill was not chosen. The salesman is tested again because a bill
    // chosen for one salesman can also hold lines of another.
    if (!bill || !passes(request, ['salesmanId'], line)) return [];
    const { number, couponCode, cashierName } = bill;
    const given = discountOnLine(bill, line);
    // Spread last over the line, so the worked-out discount fields win over stored ones of the
    // same name. Lines without a discount give an empty list, which `flatMap` removes.
    return given.discount > 0 ? { ...line, ...given, number, couponCode, cashierName } : [];
  });
  const byOffer = discountByOffer(request, bills.values(), lines);
  // `gross` has no column, but the rows carry it from the line and the discount rate is worked out
  // against it.
  return {
    ...table(rows, {
      date: 'date',
      number: linkTo('invoice', 'invoiceId'),
      articleNo: linkTo('article', 'articleId'),
      qty: 'int',
      mrp: PRICE,
      manualDiscount: 'money',
      offerDiscount: 'money',
      billDiscountShare: 'money',
      discount: 'money',
      discountBp: ratio('discount', 'gross'),
      offerName: 'text',
      couponCode: 'text',
      cashierName: 'text',
    }),
    sections: { byOffer: table(byOffer, { offerName: 'text', pairs: 'int', discount: 'money' }) },
  };
}

/**
 * Joins cancelled bills with numbers that were voided, so that gaps in the numbering can be
 * explained from one list.
 */
function cancelledBills(shop: ShopContext, { period }: ReportRequest) {
  const cancelled = invoices
    .list(shop, { where: { date: period, status: 'CANCELLED' } })
    .map((bill) => ({ ...bill, invoiceId: bill.id }));
  // Voided numbers are given the fields of a cancelled bill. Zero pairs and total keep them out of
  // the sums, and the null invoice id leaves the number without a bill to link to.
  const voided = voidedNumbers.list(shop, { where: { date: period } }).map(({ date, number, reason }) => ({
    date,
    number,
    invoiceId: null,
    status: 'VOID',
    customerName: null,
    pairs: 0,
    total: 0,
    cancelReason: reason,
    cancelledByName: null,
  }));
  // The sort is stable, so on one date the cancelled bills stay ahead of the voided numbers.
  return table(
    [...cancelled, ...voided].toSorted((a, b) => a.date.localeCompare(b.date)),
    {
      date: 'date',
      number: linkTo('invoice', 'invoiceId'),
      status: filteredBy('status'),
      customerName: 'text',
      pairs: 'int',
      total: 'money',
      cancelReason: 'text',
      cancelledByName: 'text',
    },
  );
}

export const SALES_REPORTS: ReportFamily = {
  group: 'SALES',
  right: ['billing', 'view'],
  reports: [
    breakdown('sales-daily', {
      // A bill has one date, so it falls in a single row and the bill counts can be added up. Rows
      // run by day instead of by sales.
      name: ({ date }) => ({ date }),
      columns: { date: 'date' },
      wholeBills: true,
      order: byDate,
    }),
    breakdown('sales-monthly', {
      name: ({ date }) => ({ month: date.slice(0, 7) }),
      columns: { month: 'text' },
      wholeBills: true,
      order: byDate,
    }),
    breakdown('sales-by-brand', BY_BRAND),
    breakdown('sales-by-category', {
      name: ({ article }) => ({ category: article.category }),
      columns: { category: 'text' },
    }),
    breakdown('sales-by-article', BY_ARTICLE),
    breakdown('sales-by-colour', { name: ({ colour }) => ({ colour }), columns: { colour: 'text' } }),
    breakdown('sales-by-size', {
      // Sizes are text, and plain text order would put 10 before 9, so a comparison made for sizes
      // sets the order.
      name: ({ size }) => ({ size }),
      columns: { size: 'text' },
      order: (a, b) => compareSizesChildFirst(a.size, b.size),
    }),
    breakdown('sales-by-salesman', {
      name: ({ salesmanName }) => ({ salesmanName }),
      columns: { salesmanName: 'text' },
    }),
    { code: 'sales-by-counter', filters: SALE_FILTERS, run: salesByCounter },
    breakdown('sales-by-hour', {
      name: (line) => ({ hour: hourOf(line) }),
      columns: { hour: 'text' },
      wholeBills: true,
      // Sorts on the hour label itself, so 09:00 comes before 14:00 and the same hour of different
      // days falls in one row.
      order: (a, b) => hourOf(a).localeCompare(hourOf(b)),
    }),
    {
      code: 'sales-by-tender',
      filters: WHOLE_BILL_FILTERS,
      // One bill can be paid in several modes and then counts under each, which is why its count
      // is a `MEASURE`.
      run: (shop, request) =>
        table(salesByTender(chosenBills(shop, request)), {
          mode: 'enum',
          bills: MEASURE,
          amount: 'money',
          shareBp: shareOf('amount'),
        }),
    },
    { code: 'bill-register', filters: WHOLE_BILL_FILTERS, run: billRegister },
    { code: 'discount-register', filters: WHOLE_BILL_FILTERS, right: 'seeTotals', run: discountRegister },
    breakdown('profit-by-article', BY_ARTICLE, 'profit'),
    breakdown('profit-by-brand', BY_BRAND, 'profit'),
    { code: 'cancelled-bills', filters: ['from', 'status'], run: cancelledBills },
    {
      code: 'estimates',
      filters: ['from', 'status'],
      right: ['estimates', 'view'],
      // Lists every estimate of the period whatever its status; the status column is marked as the
      // one that the status filter works on.
      run: (shop, { period }) =>
        table(estimates.list(shop, { where: { date: period } }), {
          date: 'date',
          number: linkTo('estimate', 'id'),
          customerName: 'text',
          pairs: 'int',
          total: 'money',
          status: filteredBy('status'),
          validTill: 'date',
          invoiceNo: linkTo('invoice', 'invoiceId'),
          staffName: 'text',
        }),
    },
  ],
};
