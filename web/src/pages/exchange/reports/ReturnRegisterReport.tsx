/*
 * Shows the returns of a date range as totals above a table of credit notes, narrowed by kind and
 * reason. The chosen chips live in state here and go into the query together with the range.
 * LoadedReport then deals with the result and passes rows and totals on to the parts below. The
 * table draws columns on wide screens and hands narrow ones to RegisterListRow, and both views
 * share the link and the late check.
 */
import type { ReturnRegister, ReturnRegisterRow, ReturnReportRange } from '@mirvo/domain/api/creditNotes.ts';
import { CREDIT_NOTE_KINDS, RETURN_REASONS, type CreditNoteKind, type ReturnReason } from '@mirvo/domain/exchange.ts';
import { gstOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { colourLabel, pairsText, sizeLabel } from '#topics/footwear/labels.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { returnRegisterQuery } from '../api.ts';
import { LoadedReport } from './LoadedReport.tsx';
import { RETURN_REASON_COLOURS } from './reasons.ts';

/**
 * The props are the range itself, so they can be spread into the query as they are. The chips
 * stand outside LoadedReport, so that a filter that matches nothing can still be changed from the
 * empty notice.
 */
export function ReturnRegisterReport(range: ReturnReportRange) {
  const t = useT();
  // An empty string stands for no filter, because the chips need a value for their "all" option.
  const [kind, setKind] = useState<CreditNoteKind | ''>('');
  const [reason, setReason] = useState<ReturnReason | ''>('');
  // Turns the chips' empty string into undefined, so that the query gets no filter rather than an
  // empty one. With only a reason of SIZE chosen it gets the range, `kind: undefined` and `reason:
  // 'SIZE'`.
  const query = useQuery(returnRegisterQuery({ ...range, kind: kind || undefined, reason: reason || undefined }));
  const kinds = toOptions(CREDIT_NOTE_KINDS, (one) => t(`exchange.kind.${one}`));
  const reasons = toOptions(RETURN_REASONS, (one) => t(`exchange.reason.${one}`));
  return (
    <>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 4, rowGap: 1.5, mb: 2 }}>
        <ChoiceChips
          label={t('exchange.cn.kindCol')}
          options={withEmpty(t('common.all'), kinds)}
          value={kind}
          onChange={setKind}
        />
        <ChoiceChips
          label={t('common.reason')}
          options={withEmpty(t('exchange.rep.anyReason'), reasons)}
          value={reason}
          onChange={setReason}
        />
      </Box>
      <LoadedReport query={query} size={({ rows }) => rows.length}>
        {({ rows, totals }) => (
          <>
            <RegisterTotals {...totals} />
            <RegisterTable rows={rows} />
          </>
        )}
      </LoadedReport>
    </>
  );
}

/**
 * The totals come with the query result; nothing is added up here from the rows. GST goes through
 * the same gstOf as in the rows, so both are worked out alike.
 */
function RegisterTotals(totals: ReturnRegister['totals']) {
  const t = useT();
  return (
    <StatGrid>
      <StatCard label={t('exchange.rep.notes')} value={formatCount(totals.notes)} />
      <StatCard label={t('exchange.rep.pairsBack')} value={formatCount(totals.pairs)} />
      <StatCard label={t('exchange.rep.gstBack')} value={formatRupees(gstOf(totals))} />
      <StatCard label={t('exchange.cn.credit')} value={formatRupees(totals.total)} />
    </StatGrid>
  );
}

const creditNotePath = (row: ReturnRegisterRow) => path`/exchange/credit-notes/${row.creditNoteId}`;
/**
 * A return without a bill has no sale date to count from, so it is not called late whatever
 * `withinWindow` says. Only a billed return outside the window gets the mark.
 */
const cameLate = (row: ReturnRegisterRow) => !row.noBill && !row.withinWindow;

/**
 * The narrow form of a table row. It repeats the facts of the columns in RegisterTable, so a field
 * added to one usually belongs in the other too.
 */
function RegisterListRow({ row }: { row: ReturnRegisterRow }) {
  const t = useT();
  return (
    <ListRow
      to={creditNotePath(row)}
      title={row.number}
      sub={
        <TwoLines
          main={joinParts(row.articleNo, row.name, colourLabel(row.colour), sizeLabel(row.size), pairsText(row.qty))}
          sub={joinParts(
            formatDate(row.date),
            t(`exchange.kind.${row.kind}`),
            row.invoiceNo ?? t('exchange.cn.noBill'),
            row.salesmanName,
          )}
        />
      }
      chips={
        <>
          <Chip size="small" label={t(`exchange.reason.${row.reason}`)} sx={RETURN_REASON_COLOURS[row.reason]} />
          <ToneChip tone="default" label={t(`exchange.condition.${row.condition}`)} />
          {cameLate(row) && <ToneChip tone="error" label={t('exchange.cn.late')} />}
        </>
      }
      right={formatRupees(row.total)}
      rightSub={`GST ${formatRupees(gstOf(row))}`}
    />
  );
}

function RegisterTable({ rows }: { rows: ReturnRegisterRow[] }) {
  const t = useT();
  // Built once per render and shared by the late rows, as it does not depend on the row.
  const lateMark = <span style={{ color: THEME_COLOURS.alert }}>{t('exchange.cn.late')}</span>;
  return (
    <DataTable
      dense
      label={t('exchange.rep.tab.register')}
      rows={rows}
      rowLink={creditNotePath}
      narrowRow={(row) => <RegisterListRow row={row} />}
      columns={[
        {
          header: t('exchange.cn.no'),
          noWrap: true,
          cell: (row) => <TwoLines main={row.number} sub={t(`exchange.kind.${row.kind}`)} />,
        },
        { header: t('common.date'), noWrap: true, cell: (row) => formatDate(row.date) },
        {
          header: t('exchange.cn.bill'),
          noWrap: true,
          // Gives `false` instead of a second line when the return was in time or had no bill. A
          // missing invoice number is replaced by the "no bill" text.
          cell: (row) => <TwoLines main={row.invoiceNo ?? t('exchange.cn.noBill')} sub={cameLate(row) && lateMark} />,
        },
        {
          header: t('exchange.cn.pair'),
          cell: (row) => (
            <TwoLines
              main={<b>{joinParts(row.articleNo, row.name)}</b>}
              sub={joinParts(colourLabel(row.colour), sizeLabel(row.size))}
            />
          ),
        },
        { header: t('common.qty'), count: (row) => row.qty },
        {
          header: t('common.reason'),
          noWrap: true,
          // The chip takes its background and text colour from the same table as the reason bars,
          // so a reason looks alike across the reports.
          cell: ({ reason, condition }) => (
            <TwoLines
              main={<Chip size="small" label={t(`exchange.reason.${reason}`)} sx={RETURN_REASON_COLOURS[reason]} />}
              sub={t(`exchange.condition.${condition}`)}
            />
          ),
        },
        { header: t('exchange.cn.taxable'), money: (row) => row.taxable },
        {
          header: 'GST',
          align: 'right',
          // The amount is worked out from the row, while the rate below it is the row's own
          // `gstRateBp`.
          cell: (row) => <TwoLines main={formatRupees(gstOf(row))} sub={formatPercent(row.gstRateBp)} />,
        },
        { header: t('exchange.cn.credit'), bold: true, money: (row) => row.total },
        { header: t('exchange.rep.salesman'), cell: (row) => row.salesmanName ?? '—' },
      ]}
    />
  );
}
