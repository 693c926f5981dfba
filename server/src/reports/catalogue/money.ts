/*
 * Turns the day book, ledgers, bills and stock losses of a period into tables of money. Each
 * runner reads the records for the request's period, groups them by category, day or month, and
 * passes plain rows to `table` with a map from column to kind. Direction tells money in from money
 * out, so sums over day book entries go through one signing helper. The net profit runner draws on
 * the widest set of sources and joins them by month. Nothing here writes to the shop or keeps
 * state between runs.
 */
import type { DayBookEntry } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { DayBookCategory } from '@mirvo/domain/journals.ts';
import { flowOf } from '@mirvo/domain/moneyFlow.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { expensesByHead } from '#accounts/expenses.ts';
import { moneyBook } from '#accounts/moneyBook.ts';
import { costDifferences } from '#articles/costs.ts';
import { claimsOutsideBooks, creditsOutsideBooks, unpaidPairs } from '#claims/records.ts';
import { dayBook, totalOf } from '#core/dayBook.ts';
import { customerLedger, supplierLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { giftsIn } from '#exchange/moneyInBill.ts';
import { closedRepairs } from '#gst/outward.ts';
import { incentivePayouts } from '#incentives/records.ts';
import { materialInNoPair, missingMaterial, overheadInPairs, workInNoPair } from '#production/spending.ts';
import { debitNotes } from '#purchases/records.ts';
import { billsOf, creditNotesOf, sumField } from '#sales/figures.ts';
import { lostPairs } from '#stock/lostPairs.ts';
import type { ReportFamily, ReportRequest } from '../report.ts';
import { salesFigures, soldPairs } from '../soldPairs.ts';
import { COST, grouped, PRICE, ratio, shareOf, table } from '../table.ts';

/**
 * The keys must match the mode fields that `netByMode` returns, because both are spread side by
 * side into the same tables. A mode added to one and not to the other would give a column with no
 * figure or a figure with no column.
 */
const MODE_COLUMNS = { CASH: 'money', UPI: 'money', CARD: 'money', BANK: 'money', CHEQUE: 'money' } as const;
/**
 * These categories make up the mode columns and total of the tender report. REFUND is left out
 * here and added in the query there, since refunds get a column of their own.
 */
const FROM_CUSTOMERS: readonly DayBookCategory[] = ['SALE', 'RECEIPT', 'ADVANCE', 'ORDER_ADVANCE', 'REPAIR', 'VOUCHER'];

/**
 * Any direction other than IN counts as money out. An IN of 500 and an OUT of 200 therefore add up
 * to 300.
 */
const signed = ({ direction, amount }: DayBookEntry) => (direction === 'IN' ? amount : -amount);

/** In less out. */
function netByMode(entries: readonly DayBookEntry[]) {
  // Entries of other modes count as 0 rather than being filtered out, so a mode with no entries
  // comes to 0. The total sums all entries whatever their mode, not the five figures.
  const net = (mode: PaymentMode) => sumOf(entries, (entry) => (entry.mode === mode ? signed(entry) : 0));
  return {
    CASH: net('CASH'),
    UPI: net('UPI'),
    CARD: net('CARD'),
    BANK: net('BANK'),
    CHEQUE: net('CHEQUE'),
    total: sumOf(entries, signed),
  };
}

/**
 * Direction is part of the group key, so a category with money both ways gets two rows instead of
 * one netted row. The amounts in OUT rows come out negative, since `netByMode` signs them.
 */
function dayBookSummary(shop: ShopContext, { period }: ReportRequest) {
  const { rows: entries, opening, closing } = moneyBook(shop, period);
  const rows = grouped(
    entries,
    ({ category, direction }) => `${category} ${direction}`,
    (own, { category, direction }) => ({ category, direction, entries: own.length, ...netByMode(own) }),
  );
  // Taken from the entries, not from the grouped rows, so that in and out stay as two separate
  // totals beside the opening and closing balances.
  const flow = flowOf(entries);
  return {
    ...table(
      rows.toSorted((a, b) => a.direction.localeCompare(b.direction)),
      { category: 'enum', direction: 'enum', entries: 'int', ...MODE_COLUMNS, total: 'money' },
    ),
    meta: { opening, closing, totalIn: flow.in, totalOut: flow.out },
  };
}

/**
 * Without a mode in the request this is the cash book. The running balance starts from the opening
 * figure of that one mode and follows the order in which `moneyBook` returns the entries, so
 * sorting the rows afterwards would make the balances meaningless.
 */
function cashBankBook(shop: ShopContext, { period, mode = 'CASH' }: ReportRequest) {
  const { rows: entries, opening, closing } = moneyBook(shop, period, mode);
  let balance = opening[mode];
  const rows = entries.map((entry) => {
    // Splitting a single entry gives a figure on one side and 0 on the other. The `|| null` below
    // turns that 0 into an empty cell.
    const flow = flowOf([entry]);
    // Must run before the row is returned, as each row shows the balance after its own entry. From
    // an opening of 1000, an IN of 500 shows 1500 and an OUT of 200 after it shows 1300.
    balance += signed(entry);
    // The code of a journal line's sentence is not always that of a stock move, which is how a report's note is read.
    return { ...entry, noteCode: null, moneyIn: flow.in || null, moneyOut: flow.out || null, balance };
  });
  return {
    ...table(rows, {
      date: 'date',
      mode: 'enum',
      category: 'enum',
      refNo: 'text',
      partyName: 'text',
      note: 'text',
      moneyIn: 'money',
      moneyOut: 'money',
      balance: PRICE,
      staffName: 'text',
    }),
    meta: { opening: opening[mode], closing: closing[mode] },
  };
}

/**
 * Every source is grouped by month first, then one row is worked out per month that has an entry
 * in at least one of the kinds. Each lookup falls back to an empty list, so a month with spending
 * but no sales still gets a full row, with a loss.
 */
function netProfit(shop: ShopContext, request: ReportRequest) {
  const { period } = request;
  // Dates are text that starts with year and month, so the first seven characters name the month
  // and also sort in time order.
  const monthOf = ({ date }: { date: string }) => date.slice(0, 7);
  const byMonth = <Entry extends { date: string }>(entries: readonly Entry[]) => Map.groupBy(entries, monthOf);
  const sales = byMonth(soldPairs(shop, request));
  const repairs = byMonth(closedRepairs(shop, period));
  const bills = byMonth(billsOf(shop, period));
  const notes = byMonth(creditNotesOf(shop, period));
  const bounced = byMonth(customerLedger.entries.list(shop, { where: { date: period, type: 'BOUNCE_CHARGE' } }));
  const spending = byMonth(
    dayBook.list(shop, { where: { date: period, category: { in: ['EXPENSE', 'COMMISSION'] } } }),
  );
  // Costs that do not come from the day book query above. They are added to expenses with a plain
  // total, while day book spending has to be signed first.
  const outside = byMonth([
    ...claimsOutsideBooks(shop, period),
    ...creditsOutsideBooks(shop, period),
    ...workInNoPair(shop, period),
  ]);
  const overhead = byMonth(overheadInPairs(shop, period));
  // These are summed as they are, so a negative amount in one source lowers the loss of the month.
  // Debit notes count only by the part that went back below cost.
  const lost = byMonth([
    ...lostPairs(shop, period, ['WRITE_OFF']),
    ...unpaidPairs(shop, period),
    ...costDifferences.list(shop, { where: { date: period } }),
    ...debitNotes
      .list(shop, { where: { date: period, belowCost: { above: 0 } } })
      .map(({ date, belowCost = 0 }) => ({ date, amount: belowCost })),
    ...materialInNoPair(shop, period),
  ]);
  // Kept apart from `lost` because each of the two is held at zero or above for each month before
  // it is added.
  const missing = [lostPairs(shop, period, ['ADJUST', 'AUDIT']), missingMaterial(shop, period)].map(byMonth);
  const schemes = byMonth(supplierLedger.entries.list(shop, { where: { date: period, type: 'SCHEME_CREDIT' } }));
  const payouts = byMonth(incentivePayouts.list(shop, { where: { date: period, status: 'ACTIVE' } }));
  const kinds = [sales, repairs, bounced, spending, outside, overhead, payouts, lost, ...missing, schemes];
  const rows = [...new Set(kinds.flatMap((months) => [...months.keys()]))].toSorted().map((month) => {
    const { netValue, cost, profit } = salesFigures(sales.get(month) ?? []);
    const billed = bills.get(month) ?? [];
    const gifts = sumOf(billed, (bill) => giftsIn(shop, bill));
    // Signed spending is negative for money out, so subtracting it raises expenses. With 500 paid
    // out and 100 returned the signed sum is -400, and 400 is added. Gifts given on the month's
    // bills count as an expense too.
    const expenses = gifts + totalOf(outside.get(month) ?? []) - sumOf(spending.get(month) ?? [], signed);
    const otherIncome = sumField(repairs.get(month) ?? [], 'taxable');
    const charges = sumField(billed, 'charges') + totalOf(bounced.get(month) ?? []);
    // Rounding on credit notes reverses rounding on bills, so it is taken off.
    const roundOff = sumField(billed, 'roundOff') - sumField(notes.get(month) ?? [], 'roundOff');
    const incentives = totalOf(payouts.get(month) ?? []);
    const inPairs = totalOf(overhead.get(month) ?? []);
    // What a count finds beyond what was missing may be how the stock was first entered, so it is no gain.
    const notFound = sumOf(missing, (months) => Math.max(0, totalOf(months.get(month) ?? [])));
    const writtenOff = totalOf(lost.get(month) ?? []) + notFound;
    // Turns the sign of the ledger total round, as the result is added to income. Subtracting from
    // 0 also gives a plain 0 for a total of 0, where a unary minus would give -0.
    const schemeCredits = 0 - totalOf(schemes.get(month) ?? []);
    // With profit 1000, charges 50 and round-off -2, and the rest 0, income is 1048. Expenses of
    // 300, incentives of 20 and write-offs of 100 then leave a net profit of 628.
    const income = profit + charges + roundOff + otherIncome + inPairs + schemeCredits;
    return {
      month,
      sales: netValue,
      cogs: cost,
      grossProfit: profit,
      expenses,
      overheadInPairs: inPairs,
      incentives,
      charges,
      roundOff,
      otherIncome,
      writtenOff,
      schemeCredits,
      netProfit: income - expenses - incentives - writtenOff,
    };
  });
  return table(rows, {
    month: 'text',
    sales: 'money',
    cogs: COST,
    grossProfit: COST,
    grossBp: ratio('grossProfit', 'sales'),
    expenses: 'money',
    overheadInPairs: COST,
    incentives: 'money',
    charges: 'money',
    roundOff: 'money',
    otherIncome: 'money',
    writtenOff: COST,
    schemeCredits: COST,
    netProfit: COST,
    netBp: ratio('netProfit', 'sales'),
  });
}

/**
 * Refunds are filtered out before the modes are netted, so the mode columns and total show what
 * customers paid that day. Refunds stand in their own column as a positive figure: an OUT of 200
 * is -200 when signed, and 0 less that is 200.
 */
function tenderCollections(shop: ShopContext, { period }: ReportRequest) {
  const entries = dayBook.list(shop, {
    where: { date: period, category: { in: [...FROM_CUSTOMERS, 'REFUND'] } },
    orderBy: 'date',
  });
  const rows = grouped(
    entries,
    ({ date }) => date,
    (own, { date }) => ({
      date,
      ...netByMode(own.filter(({ category }) => category !== 'REFUND')),
      refunds:
        0 -
        sumOf(
          own.filter(({ category }) => category === 'REFUND'),
          signed,
        ),
    }),
  );
  return table(rows, { date: 'date', ...MODE_COLUMNS, total: 'money', refunds: 'money' });
}

export const MONEY_REPORTS: ReportFamily = {
  group: 'MONEY',
  right: { all: [['daybook', 'view'], 'seeTotals'] },
  reports: [
    { code: 'day-book', filters: ['from'], run: dayBookSummary },
    {
      code: 'expenses-by-head',
      filters: ['from'],
      right: ['expenses', 'view'],
      // The head goes into the `category` column and the count into `entries`, so this table
      // shares column keys with the day book.
      run: (shop, { period }) =>
        table(
          expensesByHead(shop, period).map(({ head, count, amount }) => ({ category: head, entries: count, amount })),
          { category: 'text', entries: 'int', amount: 'money', shareBp: shareOf('amount') },
        ),
    },
    { code: 'net-profit', filters: ['from'], right: 'seeCost', run: netProfit },
    { code: 'cash-bank-book', filters: ['from', 'mode'], run: cashBankBook },
    { code: 'tender-collections', filters: ['from'], run: tenderCollections },
  ],
};
