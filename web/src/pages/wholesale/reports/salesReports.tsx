/*
 * Builds the tables for the money reports: sales by party, by agent and by article, dues by age,
 * and the split between sets and loose pairs. Each builder takes the answer for one report and
 * returns a single untitled table from reportTable. The option objects and salesColumns are
 * shared, so the same figure is treated alike from one report to the next. Two builders also take
 * seeCost, which decides whether profit appears.
 */
import type { Ageing } from '@mirvo/domain/api/wholesale/parties.ts';
import type { WholesaleReports } from '@mirvo/domain/api/wholesale/reports.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import { AGEING_BUCKETS, type AgeingBucket } from '@mirvo/domain/wholesale.ts';
import { t } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import {
  countColumn,
  overdueColumn,
  paiseColumn,
  partyColumn,
  rupeesColumn,
  type WholesaleColumns,
} from '../kit/columns.tsx';
import { reportTable } from './reportTable.tsx';

/**
 * Shared column options. A figure is totalled only where adding its rows makes sense, so averages,
 * shares and counts that may overlap go without them.
 */
const SUMMED = { total: true };
const MAIN = { total: true, bold: true };
const UNLESS_ZERO = { total: true, blank: true };

/**
 * The four sales figures that the party and agent reports have in common. A function and not a
 * constant, so that the labels are looked up when a report is built and not when the module loads.
 */
const salesColumns = (): WholesaleColumns<{ total: number; bills: number; pairs: number; taxable: number }> => [
  rupeesColumn(t('wholesale.rep.col.sales'), (row) => row.total, MAIN),
  countColumn(t('wholesale.rep.col.bills'), (row) => row.bills, SUMMED),
  countColumn(t('common.pairs'), (row) => row.pairs, SUMMED),
  rupeesColumn(t('wholesale.bill.taxable'), (row) => row.taxable, SUMMED),
];

/**
 * Without seeCost the profit entry is false, and reportTable drops it before building either form,
 * so the column is missing from the screen and the paper alike.
 */
export const partySales = ({ rows }: WholesaleReports['party-sales'], seeCost: boolean) => [
  reportTable(rows, {
    columns: [
      partyColumn(({ party, city }) => ({ name: party, city })),
      ...salesColumns(),
      rupeesColumn(t('wholesale.rep.col.gst'), (row) => row.gst, SUMMED),
      seeCost && rupeesColumn(t('wholesale.rep.col.profit'), (row) => row.profit, SUMMED),
      rupeesColumn(t('wholesale.outstanding'), (row) => row.outstanding, UNLESS_ZERO),
      overdueColumn(),
      { label: t('wholesale.agent.one'), text: (row) => row.agentName },
    ],
  }),
];

/**
 * One column for each age of debt. Every bucket except notDue raises the alarm, since money not
 * yet due is no cause for one.
 */
const bucketColumn = (bucket: AgeingBucket) =>
  rupeesColumn<{ ageing: Ageing }>(t(`wholesale.age.${bucket}`), (row) => row.ageing[bucket], {
    ...UNLESS_ZERO,
    alarm: bucket !== 'notDue',
  });

/**
 * Parties whose dues come to exactly 0 are dropped first; a total below 0 stays. If nobody is left
 * the table has no rows, and the page shows its empty state. The bucket columns follow the order
 * of AGEING_BUCKETS.
 */
export const ageingOfDues = ({ rows }: WholesaleReports['outstanding']) => [
  reportTable(
    rows.filter((row) => row.ageing.total !== 0),
    {
      // Marks a party with anything overdue, however old the debt is.
      alert: (row) => row.ageing.overdue > 0,
      columns: [
        partyColumn((row) => row),
        rupeesColumn(t('wholesale.outstanding'), (row) => row.ageing.total, MAIN),
        ...AGEING_BUCKETS.map(bucketColumn),
        rupeesColumn(t('wholesale.age.onAccount'), (row) => row.ageing.onAccount, UNLESS_ZERO),
        countColumn(t('wholesale.col.daysLate'), (row) => row.ageing.daysOverdue, { blank: true }),
        { label: t('wholesale.agent.one'), text: (row) => row.agentName },
      ],
    },
  ),
];

/**
 * Sales made without an agent come as a row with no agent name, which gets a label of its own. The
 * count of parties billed is not totalled, as a party billed under two agents would be counted
 * twice.
 */
export const agentSales = ({ rows }: WholesaleReports['agent-sales']) => [
  reportTable(rows, {
    columns: [
      { label: t('wholesale.agent.one'), text: (row) => row.agent ?? t('wholesale.agent.none') },
      ...salesColumns(),
      countColumn(t('wholesale.rep.col.partiesBilled'), (row) => row.partiesBilled),
      rupeesColumn(t('wholesale.agent.commission'), (row) => row.commission, UNLESS_ZERO),
      rupeesColumn(t('wholesale.outstanding'), (row) => row.outstanding, UNLESS_ZERO),
      overdueColumn(),
    ],
  }),
];

/**
 * A party that buys two articles is counted in both rows, so the parties column has no total, and
 * neither has the average rate. Profit depends on seeCost, as in partySales.
 */
export const topArticles = ({ rows }: WholesaleReports['top-articles'], seeCost: boolean) => [
  reportTable(rows, {
    columns: [
      {
        label: t('common.article'),
        // The text has no brand, so the printed table shows the article number and name only.
        text: (row) => `${row.articleNo} ${row.name}`,
        node: (row) => <TwoLines main={<b>{row.articleNo}</b>} sub={joinParts(row.name, row.brand)} />,
      },
      countColumn(t('common.pairs'), (row) => row.pairs, MAIN),
      rupeesColumn(t('wholesale.bill.taxable'), (row) => row.taxable, SUMMED),
      countColumn(t('wholesale.nav.parties'), (row) => row.parties),
      paiseColumn(t('wholesale.rep.col.avgRate'), (row) => row.avgRate),
      seeCost && rupeesColumn(t('wholesale.rep.col.profit'), (row) => row.profit, SUMMED),
    ],
  }),
];

/**
 * Compares the ways pairs were sold, one row for each pack, whose value ends a message key. Bills
 * are not totalled, since a bill holding both kinds would count in both rows. The share is already
 * text from formatPercent, so num is set by hand.
 */
export const setLooseMix = ({ rows }: WholesaleReports['set-loose-mix']) => [
  reportTable(rows, {
    columns: [
      { label: t('wholesale.rep.col.soldAs'), text: (row) => t(`wholesale.rep.pack.${row.pack}`) },
      countColumn(t('common.pairs'), (row) => row.pairs, MAIN),
      { label: t('wholesale.rep.col.share'), text: (row) => formatPercent(row.shareBp), num: true },
      rupeesColumn(t('wholesale.bill.taxable'), (row) => row.taxable, SUMMED),
      countColumn(t('wholesale.rep.col.bills'), (row) => row.bills),
    ],
  }),
];
