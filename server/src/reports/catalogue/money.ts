import type { DayBookEntry } from '@mirvo/domain/api/journals.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { DayBookCategory } from '@mirvo/domain/journals.ts';
import { flowOf } from '@mirvo/domain/moneyFlow.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { expensesByHead } from '#accounts/expenses.ts';
import { moneyBook } from '#accounts/moneyBook.ts';
import { articles } from '#articles/records.ts';
import { claimsOutsideBooks, creditsOutsideBooks, unpaidPairs } from '#claims/records.ts';
import { dayBook, totalOf } from '#core/dayBook.ts';
import { customerLedger, supplierLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { giftsIn } from '#exchange/moneyInBill.ts';
import { closedRepairs } from '#gst/outward.ts';
import { incentivePayouts } from '#incentives/records.ts';
import { workWithoutOrder } from '#production/orderView.ts';
import { debitNotes } from '#purchases/records.ts';
import { billsOf, sumField } from '#sales/figures.ts';
import type { ReportFamily, ReportRequest } from '../report.ts';
import { salesFigures, soldPairs } from '../soldPairs.ts';
import { COST, grouped, PRICE, ratio, shareOf, table } from '../table.ts';

const MODE_COLUMNS = { CASH: 'money', UPI: 'money', CARD: 'money', BANK: 'money', CHEQUE: 'money' } as const;
const FROM_CUSTOMERS: readonly DayBookCategory[] = ['SALE', 'RECEIPT', 'ADVANCE', 'ORDER_ADVANCE', 'REPAIR', 'VOUCHER'];

const signed = ({ direction, amount }: DayBookEntry) => (direction === 'IN' ? amount : -amount);

/** In less out. */
function netByMode(entries: readonly DayBookEntry[]) {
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

function dayBookSummary(shop: ShopContext, { period }: ReportRequest) {
  const { rows: entries, opening, closing } = moneyBook(shop, period);
  const rows = grouped(
    entries,
    ({ category, direction }) => `${category} ${direction}`,
    (own, { category, direction }) => ({ category, direction, entries: own.length, ...netByMode(own) }),
  );
  const flow = flowOf(entries);
  return {
    ...table(
      rows.toSorted((a, b) => a.direction.localeCompare(b.direction)),
      { category: 'enum', direction: 'enum', entries: 'int', ...MODE_COLUMNS, total: 'money' },
    ),
    meta: { opening, closing, totalIn: flow.in, totalOut: flow.out },
  };
}

function cashBankBook(shop: ShopContext, { period, mode = 'CASH' }: ReportRequest) {
  const { rows: entries, opening, closing } = moneyBook(shop, period, mode);
  let balance = opening[mode];
  const rows = entries.map((entry) => {
    const flow = flowOf([entry]);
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

function netProfit(shop: ShopContext, request: ReportRequest) {
  const { period } = request;
  const monthOf = ({ date }: { date: string }) => date.slice(0, 7);
  const sales = Map.groupBy(soldPairs(shop, request), monthOf);
  const repairs = Map.groupBy(closedRepairs(shop, period), monthOf);
  const bills = Map.groupBy(billsOf(shop, period), monthOf);
  const bounced = Map.groupBy(
    customerLedger.entries.list(shop, { where: { date: period, type: 'BOUNCE_CHARGE' } }),
    monthOf,
  );
  const spending = Map.groupBy(
    dayBook.list(shop, { where: { date: period, category: { in: ['EXPENSE', 'COMMISSION'] } } }),
    monthOf,
  );
  const outside = Map.groupBy(
    [...claimsOutsideBooks(shop, period), ...creditsOutsideBooks(shop, period), ...workWithoutOrder(shop, period)],
    monthOf,
  );
  const costs = articles.byId(shop);
  const writeOffs = stockMoves.list(shop, { where: { date: period, type: 'WRITE_OFF' } });
  const lostPairs = Map.groupBy(
    [
      ...writeOffs.map(({ date, articleId, qty, cost }) => ({
        date,
        amount: -qty * (cost ?? costs.get(articleId)?.cost ?? 0),
      })),
      ...unpaidPairs(shop, period),
      ...debitNotes
        .list(shop, { where: { date: period, belowCost: { above: 0 } } })
        .map(({ date, belowCost = 0 }) => ({ date, amount: belowCost })),
    ],
    monthOf,
  );
  const schemes = Map.groupBy(
    supplierLedger.entries.list(shop, { where: { date: period, type: 'SCHEME_CREDIT' } }),
    monthOf,
  );
  const payouts = Map.groupBy(incentivePayouts.list(shop, { where: { date: period, status: 'ACTIVE' } }), monthOf);
  const kinds = [sales, repairs, bounced, spending, outside, payouts, lostPairs, schemes];
  const rows = [...new Set(kinds.flatMap((byMonth) => [...byMonth.keys()]))].toSorted().map((month) => {
    const { netValue, cost, profit } = salesFigures(sales.get(month) ?? []);
    const billed = bills.get(month) ?? [];
    const gifts = sumOf(billed, (bill) => giftsIn(shop, bill));
    const expenses = gifts + totalOf(outside.get(month) ?? []) - sumOf(spending.get(month) ?? [], signed);
    const otherIncome = sumField(repairs.get(month) ?? [], 'taxable');
    const charges = sumField(billed, 'charges') + totalOf(bounced.get(month) ?? []);
    const incentives = totalOf(payouts.get(month) ?? []);
    const writtenOff = totalOf(lostPairs.get(month) ?? []);
    const schemeCredits = 0 - totalOf(schemes.get(month) ?? []);
    return {
      month,
      sales: netValue,
      cogs: cost,
      grossProfit: profit,
      expenses,
      incentives,
      charges,
      otherIncome,
      writtenOff,
      schemeCredits,
      netProfit: profit + charges + otherIncome + schemeCredits - expenses - incentives - writtenOff,
    };
  });
  return table(rows, {
    month: 'text',
    sales: 'money',
    cogs: COST,
    grossProfit: COST,
    grossBp: ratio('grossProfit', 'sales'),
    expenses: 'money',
    incentives: 'money',
    charges: 'money',
    otherIncome: 'money',
    writtenOff: COST,
    schemeCredits: COST,
    netProfit: COST,
    netBp: ratio('netProfit', 'sales'),
  });
}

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
