/*
 * Builds the tables for the reports about goods: what was dispatched, what is still to be sent on
 * orders, and what is out on approval. Each builder takes one report's answer and returns a list
 * of tables made by reportTable. Columns that look richer on screen have both a text and a node,
 * and the printed table uses the text, so whatever the paper must say has to be in it.
 */
import type { WholesaleReports } from '@mirvo/domain/api/wholesale/reports.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { sizeEntries } from '@mirvo/domain/reports.ts';
import Box from '@mui/material/Box';
import { t } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { formatDateOrBlank } from '#ui/format.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { outsideColumns } from '../documents/outsideColumns.ts';
import { articleColumn, countColumn, dateColumn, partyColumn, rupeesColumn } from '../kit/columns.tsx';
import { reportTable } from './reportTable.tsx';

/**
 * Sizes on one line, parted by two spaces: entries of 2 and 1 pairs give the first label with ×2,
 * then the second with ×1.
 */
const sizesText = (sizes: [size: string, pairs: number][]) =>
  sizes.map(([size, pairs]) => `${sizeLabel(size)}×${pairs}`).join('  ');

/**
 * Named so that partyColumn can be given it outright; inside a spread the row type is not inferred
 * from the table around it.
 */
type DispatchRow = WholesaleReports['dispatch-register']['rows'][number];

/**
 * One table with a row for each dispatch. Amount, pairs and cartons are totalled; the rest
 * describe the transport and have no sum.
 */
export const dispatchRegister = ({ rows }: WholesaleReports['dispatch-register']) => [
  reportTable(rows, {
    columns: [
      { label: t('wholesale.bill.no'), text: (row) => row.number, noWrap: true },
      rupeesColumn(t('common.total'), (row) => row.total, { total: true }),
      dateColumn(t('common.date'), (row) => row.date),
      { ...partyColumn<DispatchRow>(({ party, city }) => ({ name: party, city })), noWrap: true },
      countColumn(t('common.pairs'), (row) => row.pairs, { total: true }),
      countColumn(t('wholesale.tr.cartons'), (row) => row.cartons, { total: true, blank: true }),
      { label: t('wholesale.tr.transporter'), text: (row) => row.transporter },
      {
        label: t('wholesale.tr.lrNo'),
        // The number wins when there is one. Failing that, a pending row says so, and a row that
        // is neither stays blank.
        text: (row) => row.lrNo || (row.lrPending ? t('wholesale.rep.lrPending') : ''),
        // The same choice in the same order as the text above, with the pending note marked as
        // bad. Keep the two in step, or screen and paper will disagree.
        node: (row) => row.lrNo || (row.lrPending && <Verdict bad>{t('wholesale.rep.lrPending')}</Verdict>),
      },
      dateColumn(t('wholesale.tr.lrDate'), (row) => row.lrDate),
      {
        label: t('wholesale.tr.freight'),
        // The plus binds tighter than the &&, so the amount is added only after a freight term. A
        // row with no term shows nothing even if it has an amount, and an amount of 0 is left off.
        text: ({ freight, freightAmount }) =>
          freight && t(`wholesale.tr.${freight}`) + (freightAmount ? ` ${formatRupees(freightAmount, 0)}` : ''),
      },
      { label: t('wholesale.tr.vehicleNo'), text: (row) => row.vehicleNo },
      { label: t('wholesale.tr.destination'), text: (row) => row.destination },
    ],
  }),
];

/**
 * One chip for each size of an article. With 10 pending and a shortfall of 4 the chip reads "× 10
 * (−4)" after the size and takes the error tone; with a shortfall of 0 it reads "× 10" in the
 * default tone.
 */
const pendingChips = ({ sizes }: WholesaleReports['pending-orders']['rows'][number]) => (
  <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5 }}>
    {sizes.map(({ size, pending, shortfall }) => (
      <ToneChip
        key={size}
        tone={shortfall > 0 ? 'error' : 'default'}
        label={`${sizeLabel(size)} × ${pending}${shortfall > 0 ? ` (−${shortfall})` : ''}`}
      />
    ))}
  </Box>
);

/**
 * Two views of the same pending pairs, first by article and size, then by order. The titles do
 * more than head the tables, since the page keys its sections by them. The shortfall column is
 * totalled only when the answer's own total is above 0.
 */
export const pendingOrders = ({ rows, orders, totals }: WholesaleReports['pending-orders']) => [
  reportTable(rows, {
    title: t('wholesale.rep.bySize'),
    columns: [
      articleColumn(),
      countColumn(t('wholesale.order.pending'), (row) => row.pending, { bold: true, total: true }),
      {
        label: t('wholesale.rep.col.sizeWise'),
        // The paper gets sizes and pending pairs without the shortfall that the chips add in
        // brackets; there the shortfall is seen only in its own column.
        text: (row) => sizesText(row.sizes.map(({ size, pending }) => [size, pending])),
        node: pendingChips,
      },
      countColumn(t('wholesale.rep.col.shortfall'), (row) => row.shortfall, {
        blank: true,
        alarm: true,
        total: totals.shortfall > 0,
      }),
    ],
  }),
  reportTable(orders, {
    title: t('wholesale.rep.byOrder'),
    // A late order is marked twice on screen, by the row's alert and by its expected date. The
    // alert is not part of the printed table.
    alert: (order) => order.late,
    columns: [
      { label: t('wholesale.order.no'), text: (order) => order.number, noWrap: true },
      countColumn(t('wholesale.order.pending'), (order) => order.pending),
      { label: t('wholesale.party.one'), text: (order) => order.party },
      dateColumn(t('common.date'), (order) => order.date),
      {
        label: t('wholesale.order.expected'),
        text: (order) => formatDateOrBlank(order.expectedDate),
        // Both branches show the same date, or a blank when there is none; being late changes only
        // how it is drawn.
        node: ({ expectedDate, late }) =>
          late ? <Verdict bad>{formatDateOrBlank(expectedDate)}</Verdict> : formatDateOrBlank(expectedDate),
      },
      countColumn(t('wholesale.order.ordered'), (order) => order.pairs),
    ],
  }),
];

/**
 * Goods out on approval, by party and then by article. The party table takes its columns from
 * outsideColumns with totals switched on, while the article table has none. Here sizes do not
 * arrive as a list of entries, so sizeEntries makes one for sizesText.
 */
export const onApproval = ({ parties, articles }: WholesaleReports['on-approval']) => [
  reportTable(parties, { title: t('wholesale.rep.byParty'), columns: outsideColumns({ total: true }) }),
  reportTable(articles, {
    title: t('wholesale.rep.byArticle'),
    columns: [
      articleColumn(),
      countColumn(t('common.pairs'), (row) => row.pairs, { bold: true }),
      { label: t('wholesale.rep.col.sizeWise'), text: (row) => sizesText(sizeEntries(row.sizes)) },
      rupeesColumn(t('wholesale.col.value'), (row) => row.value),
    ],
  }),
];
