/*
 * Works out the figures of one day's close from the shop's books: money, sales, returns, expenses,
 * approvals used and stock corrections. `daySummary` hands the same one-day range or date to the
 * helpers above it and puts their results together. Those of `moneyOf` and `salesOf` are spread
 * side by side at the top level, the others sit under a key of their own. Nothing is stored here,
 * so a later call reflects whatever was entered or cancelled in between.
 */
import type { DayCloseSummary } from '@mirvo/domain/api/dayClose.ts';
import type { DayBookEntry } from '@mirvo/domain/api/journals.ts';
import { addDays, type DateRange, startOfIstDay } from '@mirvo/domain/dates.ts';
import type { DayBookCategory, StockMoveType } from '@mirvo/domain/journals.ts';
import { flowOf } from '@mirvo/domain/moneyFlow.ts';
import { PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import { expensesByHead } from '#accounts/expenses.ts';
import { flowsBy, moneyBook } from '#accounts/moneyBook.ts';
import { grantedBy } from '#approvals/askForApproval.ts';
import { articles } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { approvals } from '#core/approvals.ts';
import { isOfCount, netOf } from '#core/dayBook.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { INCENTIVE_REF } from '#incentives/records.ts';
import {
  bestSellers,
  billsOf,
  creditNotesOf,
  discountGiven,
  salesByTender,
  soldLinesOf,
  sumField,
} from '#sales/figures.ts';
import { invoices } from '#sales/records.ts';

/** Moves that change the count of pairs without any trade. */
export const STOCK_CORRECTIONS: readonly StockMoveType[] = ['ADJUST', 'AUDIT', 'DAMAGE', 'SECONDS', 'WRITE_OFF'];

/**
 * Bills and credit notes both carry these two fields, so sales, cancellations and returns are
 * counted in the same shape.
 */
const tally = (documents: readonly { total: number; pairs: number }[]) => ({
  count: documents.length,
  pairs: sumField(documents, 'pairs'),
  value: sumField(documents, 'total'),
});

function moneyOf(shop: ShopContext, day: DateRange) {
  const book = moneyBook(shop, day);
  const { opening } = book;
  // The entry that books a count's difference must not count towards the cash expected. With 5,000
  // at opening, a sale of 1,000 and 5,900 counted, 6,000 stays expected. Were the -100 included,
  // 5,900 would be expected and the shortage would vanish.
  const rows = book.rows.filter((entry) => !isOfCount(entry));
  const totals = flowsBy(rows, 'mode');
  const cash = rows.filter(({ mode }) => mode === 'CASH');
  // Money moved from one bank mode to another has no head: it shows under its modes only.
  const heads = Object.entries(
    flowsBy(
      rows.filter(({ category }) => category !== 'ADJUST'),
      'category',
    ),
  );
  // A net amount: a row that goes the other way under the same category lowers it.
  const netIn = (entries: DayBookEntry[], categories: DayBookCategory[]) =>
    netOf(entries.filter(({ category }) => categories.includes(category)));
  // The day book has a salesman's incentive under wages, but it is no payment to a karigar.
  const { incentives = [], others = [] } = Object.groupBy(rows, ({ refType }) =>
    refType === INCENTIVE_REF ? 'incentives' : 'others',
  );
  const received = (...categories: DayBookCategory[]) => netIn(rows, categories);
  // Turns money that went out into a positive figure. On a day without such payments `0 -` gives
  // 0, where a plain minus sign would give -0.
  const paid = (...categories: DayBookCategory[]) => 0 - netIn(rows, categories);
  // Incentives move from the wages to the commission. `netIn` of them is negative, so subtracting
  // it adds: 500 of commission and 300 of incentives give 500 - (-300) = 800. Deposits and
  // withdrawals are read from the cash rows alone, so they tell what left or entered the drawer.
  return {
    cash: {
      opening: opening.CASH,
      ...flowOf(cash),
      expected: opening.CASH + netOf(cash),
      byCategory: flowsBy(cash, 'category'),
    },
    byMode: Object.fromEntries(
      PAYMENT_MODES.map((mode) => {
        // A mode without a row that day still gets its line, with the opening amount as its
        // closing.
        const flow = totals[mode] ?? { in: 0, out: 0 };
        return [mode, { opening: opening[mode], ...flow, closing: opening[mode] + flow.in - flow.out }];
      }),
    ),
    byCategory: Object.fromEntries(heads.map(([head, flow]) => [head, { ...flow, net: flow.in - flow.out }])),
    receipts: received('RECEIPT'),
    advances: received('ADVANCE', 'ORDER_ADVANCE'),
    vouchersSold: received('VOUCHER'),
    repairIncome: received('REPAIR'),
    refunds: paid('REFUND'),
    supplierPayments: paid('PURCHASE_PAY'),
    karigarPayments: 0 - netIn(others, ['WAGES', 'JOB_WORK']),
    commissionPaid: paid('COMMISSION') - netIn(incentives, ['WAGES']),
    deposits: 0 - netIn(cash, ['DEPOSIT']),
    withdrawals: netIn(cash, ['WITHDRAW']),
  };
}

function salesOf(shop: ShopContext, day: DateRange) {
  const bills = billsOf(shop, day);
  // By the day of the cancelling: that of the bill may have been closed long before.
  const cancelledAt = { from: startOfIstDay(day.from), below: startOfIstDay(addDays(day.to, 1)) };
  // The range runs from midnight in India up to the next midnight, so a bill cancelled at 23:59
  // still belongs to this day.
  const cancelled = invoices.list(shop, { where: { cancelledAt } });
  const given = bills.map((bill) => discountGiven(bill, bill)).filter((bill) => bill.discount > 0);
  // `discount` takes in the offers, and what remains is counted as given by hand: 500 in all with
  // 200 from offers leaves 300.
  const [discount, offers] = [sumField(given, 'discount'), sumField(bills, 'offerDiscount')];
  return {
    bills: {
      ...tally(bills),
      taxable: sumField(bills, 'taxable'),
      gst: sumField(bills, 'gst'),
      moneyReceived: sumField(bills, 'moneyPaid'),
      udhaarGiven: sumField(bills, 'udhaarAmount'),
      retail: tally(bills.filter(({ kind }) => kind === 'RETAIL')),
      wholesale: tally(bills.filter(({ kind }) => kind === 'WHOLESALE')),
    },
    salesByTender: salesByTender(bills),
    cancelled: {
      ...tally(cancelled),
      rows: cancelled.map(({ id, number, total, cancelledByName, cancelReason: reason }) => ({
        id,
        number,
        total,
        cancelledByName,
        reason,
      })),
    },
    discounts: {
      amount: discount,
      bills: given.length,
      byHand: discount - offers,
      offers,
    },
    topArticles: bestSellers(soldLinesOf(shop, day), 'articleId').map(
      ({ line: { articleId, articleNo, name }, ...sold }) => ({ articleId, articleNo, name, ...sold }),
    ),
  };
}

function returnsOf(shop: ShopContext, day: DateRange): DayCloseSummary['returns'] {
  // Each note falls into just one of the two groups below, so their counts add up to `count`.
  const notes = creditNotesOf(shop, day);
  return {
    count: notes.length,
    pairs: sumField(notes, 'pairs'),
    exchanges: tally(notes.filter(({ kind }) => kind === 'EXCHANGE')),
    returnsOnly: tally(notes.filter(({ kind }) => kind !== 'EXCHANGE')),
    refunded: sumField(notes, 'refundAmount'),
    keptAsCredit: sumField(notes, 'balanceAmount'),
  };
}

function stockCorrectionsOf(shop: ShopContext, date: string): DayCloseSummary['stockAdjustments'] {
  const moves = stockMoves.list(shop, { where: { date, type: { in: STOCK_CORRECTIONS } } });
  // Looks up the names for all moves at once instead of article by article.
  const named = articles.byId(
    shop,
    moves.map(({ articleId }) => articleId),
  );
  // The sign of `qty` tells the direction. Moves of +3, -2 and -1 give 3 pairs in and 3 pairs out,
  // and do not cancel each other.
  return {
    count: moves.length,
    pairsIn: sumField(
      moves.filter(({ qty }) => qty > 0),
      'qty',
    ),
    pairsOut:
      0 -
      sumField(
        moves.filter(({ qty }) => qty < 0),
        'qty',
      ),
    rows: moves.map(
      ({ articleId, type, articleNo, colour, size, bucket, qty, staffName, noteCode, noteParams, note }) => {
        // A move whose article is not found still gets its row, with an empty name.
        const name = named.get(articleId)?.name ?? '';
        return { type, articleNo, name, colour, size, bucket, qty, staffName, noteCode, noteParams, note };
      },
    ),
  };
}

/**
 * Later keys replace earlier ones in the object built here, so a new figure in `moneyOf` or
 * `salesOf` needs a name that no other part uses.
 */
export function daySummary(shop: ShopContext, date: string): DayCloseSummary {
  const day = { from: date, to: date };
  const byHead = expensesByHead(shop, day);
  // By the day an approval was used, whatever day it was asked for.
  const used = approvals.list(shop, { where: { usedOn: date } });
  return {
    date,
    ...moneyOf(shop, day),
    ...salesOf(shop, day),
    returns: returnsOf(shop, day),
    expenses: { count: sumField(byHead, 'count'), total: sumField(byHead, 'amount'), byHead },
    approvals: {
      count: used.length,
      rows: used.map((one) => ({ ...pick(one, ['kind', 'requestedByName', 'via']), summary: grantedBy(one) })),
    },
    stockAdjustments: stockCorrectionsOf(shop, date),
  };
}
