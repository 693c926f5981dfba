/*
 * Lays out an incentive statement as a printed report: a row of summary cards, then a table of
 * earnings by rule and a table of the sold lines. The two table builders turn the statement into
 * plain text cells, and `printIncentiveStatement` hands them to the shared table printer. Money
 * totals are taken from the statement as given; the pairs under the sold lines are the one figure
 * added up here.
 */
import type { IncentiveStatement } from '@mirvo/domain/api/incentives.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { currentLanguage, t } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { printTableReport, type ReportTableBlock } from '#topics/print/tableReport.ts';
import { formatDate } from '#ui/format.ts';
import { wholeRupees } from '#ui/rupees.ts';
import { earningTitle, periodText, rateText } from '../labels.ts';

/**
 * Headers, `numeric`, row cells and totals match by position, so a new column needs an entry in
 * all four. The pairs column is left without a total; the amount column closes with the
 * statement's own `incentive`, which leaves out the bonus shown on its own card.
 */
const earningsTable = ({ byRule, incentive }: IncentiveStatement): ReportTableBlock => ({
  title: t('incentives.byRule'),
  headers: [t('incentives.rule'), t('incentives.rate'), t('common.pairs'), t('common.amount')],
  numeric: [false, false, true, true],
  rows: byRule.map((row) => [earningTitle(row), rateText(row), String(row.pairs), formatRupees(row.amount)]),
  totals: ['', '', '', formatRupees(incentive)],
});

/**
 * Pairs the customer kept: 3 sold with 1 returned count as 2. The rows and the total both use
 * this, so the column adds up.
 */
const pairsOf = (line: IncentiveStatement['lines'][number]) => line.qty - line.returnedQty;

/** Its total counts whatever is listed, so socks and polish too, unlike the pairs that a target asks for. */
const linesTable = ({ lines, sales, incentive }: IncentiveStatement): ReportTableBlock => ({
  title: t('incentives.bills'),
  headers: [
    t('common.date'),
    t('incentives.billNo'),
    t('common.article'),
    t('common.size'),
    t('common.pairs'),
    t('incentives.sales'),
    t('incentives.incentive'),
  ],
  numeric: [false, false, false, false, true, true, true],
  rows: lines.map((line) => [
    formatDate(line.date),
    line.number,
    `${line.articleNo} ${colourLabel(line.colour)}`,
    sizeLabel(line.size),
    String(pairsOf(line)),
    formatRupees(line.taxable),
    formatRupees(line.incentive),
  ]),
  totals: ['', '', '', '', String(sumOf(lines, pairsOf)), formatRupees(sales), formatRupees(incentive)],
});

/**
 * Settles when the table printer does, and passes its failures on to the caller.
 */
export function printIncentiveStatement(statement: IncentiveStatement, shopName: string): Promise<void> {
  // The pairs card shows the statement's own `pairs`, which may differ from the total under the
  // sold lines. Sales go through `wholeRupees` on the card but `formatRupees` in the table, so the
  // two can be written differently.
  return printTableReport({
    lang: currentLanguage(),
    shopName,
    title: t('incentives.statementOf', { name: statement.staff.name }),
    period: periodText(statement.from, statement.to),
    cards: [
      { label: t('common.pairs'), value: formatCount(statement.pairs) },
      { label: t('incentives.sales'), value: wholeRupees(statement.sales) },
      { label: t('incentives.incentive'), value: formatRupees(statement.incentive) },
      { label: t('incentives.bonus'), value: formatRupees(statement.bonus) },
      { label: t('incentives.earned'), value: formatRupees(statement.total) },
      { label: t('incentives.paid'), value: formatRupees(statement.paid) },
      { label: t('incentives.balance'), value: formatRupees(statement.balance) },
    ],
    tables: [earningsTable(statement), linesTable(statement)],
  });
}
