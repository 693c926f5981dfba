/*
 * Turns the record of a closed day into a printable summary, on an A4 sheet or an 80 mm roll. The
 * cash count comes first and is built from the closing record itself, while the sections on modes,
 * bills, returns, expenses and articles come from its `summary` and are left out when there is
 * none. Small helpers produce either content or `false`, and `false` is how a row, column or
 * section is dropped throughout. The paper decides how much is shown: the roll gets fewer columns,
 * no day book heads and smaller type.
 */
import type { DayClosePrint, DayCloseSummary, PairTally } from '@mirvo/domain/api/dayClose.ts';
import { formatDateTime } from '@mirvo/domain/dates.ts';
import { denominationAmount, isCoins, modesInUse } from '@mirvo/domain/dayClose.ts';
import { expenseHeadKey } from '@mirvo/domain/expenseHeads.ts';
import { billPrintLanguage as printLanguageOrEnglish, type PrintLanguage } from '@mirvo/domain/print.ts';
import { printRupees } from '../format.ts';
import { block, bold, type Content, isBlank, labelled } from '../html.ts';
import { findLabel, labelsIn } from '../labels.ts';
import { type Column, gridTable } from '../table.ts';
import {
  DAY_BOOK_HEADS,
  DAY_CLOSE_PRINT_TEXTS,
  EXPENSE_HEAD_NAMES,
  PAYMENT_MODE_PRINT_LABELS,
} from './dayCloseLabels.ts';
import { slipDocument, slipKeyValueTable, slipShopHeader, slipSignatures } from './slipKit.ts';
import { formatSlipDate } from './slipLabels.ts';

/**
 * `break-after: avoid` asks the browser not to leave a section heading alone at the bottom of a
 * page.
 */
const STYLES = `.section { font-size: 1.05em; font-weight: 700; margin: 8px 0 3px; border-bottom: 1px solid #000; break-after: avoid; }`;
/** Four columns of amounts only fit the roll in smaller type. */
const ROLL_STYLES = '.grid { font-size: 0.85em; }';

/**
 * A heading is printed only with something beneath it. Content that is blank makes the whole
 * section `false`, so callers need not check first whether their tables have rows.
 */
const section = (heading: string, ...content: Content[]) => !isBlank(content) && [block('section', heading), content];

/**
 * Gives `false` for an empty list, so that no table with a bare head is printed and `section` can
 * see that it has nothing to show. A column may be `false` too, which is how the roll loses one.
 */
const grid = <Row>(rows: readonly Row[], ...columns: (Column<Row> | false)[]) =>
  rows.length > 0 && gridTable({ rows, columns });

/**
 * Makes a column of amounts aligned by the class `r`. `amount` must return paise, since the cell
 * formats the number with `printRupees`.
 */
const money = <Row>(head: string, amount: (row: Row) => number): Column<Row> => ({
  head,
  className: 'r',
  cell: (row) => printRupees(amount(row)),
});

/**
 * For rows that matter only on days when something happened: zero gives `false` in place of a
 * printed zero amount.
 */
const unlessZero = (paise: number) => paise !== 0 && printRupees(paise);
/**
 * Joins the number of papers, the pairs and the value. A count of 2 with 3 pairs worth 250000
 * paise reads "2 · 3 · ₹2,500.00", and a count of 0 gives `false`.
 */
const tally = ({ count, pairs, value }: PairTally) => count !== 0 && `${count} · ${pairs} · ${printRupees(value)}`;

/**
 * Builds the sections in printing order. `onSheet` adds the opening balance to the table of modes
 * and the section of day book heads, which the roll has no width for. Returns are tested by their
 * count, because the key and value table alone would not show that the day had none.
 */
function summarySections(summary: DayCloseSummary, onSheet: boolean, lang: PrintLanguage): Content {
  const word = labelsIn(DAY_CLOSE_PRINT_TEXTS, lang);
  const { bills, discounts, cancelled, returns, expenses } = summary;
  const modeColumn: Column<{ mode: string }> = {
    head: word('mode'),
    cell: ({ mode }) => findLabel(PAYMENT_MODE_PRINT_LABELS, mode, lang),
  };
  return [
    section(
      word('modes'),
      grid(
        modesInUse(summary.byMode),
        modeColumn,
        onSheet && money(word('start'), (row) => row.opening),
        money(word('in'), (row) => row.in),
        money(word('out'), (row) => row.out),
        money(word('closing'), (row) => row.closing),
      ),
    ),
    section(
      word('bills'),
      slipKeyValueTable([
        [word('billCount'), bills.count],
        [word('pairs'), bills.pairs],
        [word('sales'), printRupees(bills.value)],
        [word('gst'), printRupees(bills.gst)],
        [word('received'), printRupees(bills.moneyReceived)],
        [word('udhaar'), unlessZero(bills.udhaarGiven)],
        [word('discounts'), discounts.amount !== 0 && `${printRupees(discounts.amount)} (${discounts.bills})`],
        [word('cancelled'), cancelled.count !== 0 && `${cancelled.count} · ${printRupees(cancelled.value)}`],
      ]),
      grid(
        summary.salesByTender,
        modeColumn,
        { head: word('bills'), className: 'r', cell: (row) => row.bills },
        money(word('amount'), (row) => row.amount),
      ),
    ),
    returns.count !== 0 &&
      section(
        word('returns'),
        slipKeyValueTable([
          [word('exchanges'), tally(returns.exchanges)],
          [word('returnsOnly'), tally(returns.returnsOnly)],
          [word('refunded'), unlessZero(returns.refunded)],
          [word('credit'), unlessZero(returns.keptAsCredit)],
        ]),
      ),
    section(
      `${word('expenses')} — ${printRupees(expenses.total)}`,
      grid(
        expenses.byHead,
        {
          head: word('expenses'),
          // A head without a label in the table is printed as it was stored, so an expense never
          // loses its name.
          cell: ({ head }) => findLabel(EXPENSE_HEAD_NAMES, expenseHeadKey(head), lang) ?? head,
        },
        money(word('amount'), (row) => row.amount),
      ),
    ),
    onSheet &&
      section(
        word('heads'),
        grid(
          Object.entries(summary.byCategory),
          { head: '', cell: ([head]) => findLabel(DAY_BOOK_HEADS, head, lang) },
          money(word('in'), ([, flow]) => flow.in),
          money(word('out'), ([, flow]) => flow.out),
        ),
      ),
    section(
      word('top'),
      grid(
        summary.topArticles,
        { head: '', cell: (row) => `${row.articleNo} ${row.name}` },
        { head: word('pairs'), className: 'r', cell: (row) => row.pairs },
        money(word('amount'), (row) => row.value),
      ),
    ),
  ];
}

export function dayCloseSummaryHtml(
  close: DayClosePrint,
  options: { paper: 'A4' | 'THERMAL80'; lang: string },
): string {
  // `options.lang` is any string, and this narrows it to a language the labels have. It must come
  // before the first label lookup.
  const lang = printLanguageOrEnglish(options.lang);
  const word = labelsIn(DAY_CLOSE_PRINT_TEXTS, lang);
  // `summary` may be missing. The cash rows that read it then receive `undefined`, while the
  // expected and counted cash still print, as they stand on the closing record.
  const { summary, difference } = close;
  const onSheet = options.paper === 'A4';
  // The sign chooses the word, so the amount is printed without it: a difference of -5000 paise
  // reads as short by ₹50.00, and 5000 as extra by the same amount. Zero would also come out as
  // short here, which is why the row below tests for zero first and prints that the cash matches.
  const gap = `${word(difference > 0 ? 'extra' : 'short')} ${printRupees(Math.abs(difference))}`;
  const body = [
    slipShopHeader(close.shop, word('gstin')),
    block('title', word('title')),
    slipKeyValueTable([
      [word('date'), formatSlipDate(close.date, lang)],
      [word('closedBy'), close.closedByName],
      [word('closedAt'), close.closedAt && formatDateTime(close.closedAt, lang)],
    ]),
    section(
      word('cash'),
      slipKeyValueTable([
        [word('opening'), printRupees(summary?.cash.opening)],
        [word('cashIn'), printRupees(summary?.cash.in)],
        [word('cashOut'), printRupees(summary?.cash.out)],
        [word('expected'), printRupees(close.systemCash)],
        [word('counted'), printRupees(close.countedCash)],
        [word('difference'), difference === 0 ? word('matches') : gap],
      ]),
      grid(
        close.denominations.filter(({ count }) => count > 0),
        { head: word('note'), cell: (entry) => (isCoins(entry) ? word('coins') : `₹${entry.denomination}`) },
        { head: word('count'), className: 'r', cell: (entry) => !isCoins(entry) && entry.count },
        money(word('amount'), denominationAmount),
      ),
    ),
    summary && summarySections(summary, onSheet, lang),
    block('note', labelled(bold(word('remark')), close.note)),
    slipSignatures(word('cashier'), word('owner')),
  ];
  return slipDocument(
    options.paper,
    lang,
    `${word('title')} ${close.date}`,
    body,
    STYLES + (onSheet ? '' : ROLL_STYLES),
  );
}
