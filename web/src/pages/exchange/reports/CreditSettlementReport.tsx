/*
 * Shows how the credit of returned pairs was settled in a date range: as exchange, kept credit,
 * refund or udhaar adjustment. The summary tiles, the shares and the table by kind all come from a
 * single query. CreditShares builds one list of parts and uses it for both the bar and the rows
 * below, so colours, labels and order agree.
 */
import type { CreditSettlement, ReturnReportRange } from '@mirvo/domain/api/creditNotes.ts';
import { CREDIT_NOTE_KINDS } from '@mirvo/domain/exchange.ts';
import { BP_SCALE } from '@mirvo/domain/gst.ts';
import { formatCount, formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { AmountRow } from '../AmountRow.tsx';
import { creditSettlementQuery } from '../api.ts';
import { LoadedReport } from './LoadedReport.tsx';
import { RETURN_REASON_COLOURS } from './reasons.ts';
import { LegendLabel, ShareBar } from './ShareBar.tsx';

/**
 * Only the colours are borrowed here; the reasons they belong to elsewhere have no meaning for the
 * four parts of a settlement.
 */
const { SIZE: TAN, CHANGED_MIND: GREEN, DEFECT: RED, OTHER: GREY } = RETURN_REASON_COLOURS;
/**
 * In basis points, so a part needs 14% of the total before it gets a percentage text.
 */
const PERCENT_SHOWN_FROM_BP = 1400;

export function CreditSettlementReport(range: ReturnReportRange) {
  const t = useT();
  const query = useQuery(creditSettlementQuery(range));
  // Spread into a StatCard: a count above 0 takes the error tone, and 0 leaves the tone undefined.
  const warning = (count: number) => ({ value: formatCount(count), tone: count > 0 ? ('error' as const) : undefined });
  return (
    <LoadedReport query={query} size={({ notes }) => notes}>
      {(report) => (
        <>
          <StatGrid>
            <StatCard label={t('exchange.rep.notes')} value={formatCount(report.notes)} sub={pairsText(report.pairs)} />
            <StatCard label={t('exchange.cn.credit')} value={formatRupees(report.total, 0)} />
            <StatCard label={t('exchange.rep.late')} {...warning(report.late)} />
            <StatCard label={t('exchange.rep.noBill')} {...warning(report.noBill)} />
          </StatGrid>
          <CreditShares {...report} />
          <SectionCard flush title={t('exchange.rep.set.byKind')}>
            <DataTable
              bare
              rows={CREDIT_NOTE_KINDS}
              columns={[
                { header: t('exchange.cn.kindCol'), cell: (kind) => t(`exchange.kind.${kind}`) },
                { header: t('exchange.rep.notes'), count: (kind) => report.byKind[kind].notes },
                { header: t('common.pairs'), count: (kind) => report.byKind[kind].pairs },
                { header: t('exchange.cn.credit'), bold: true, money: (kind) => report.byKind[kind].total },
              ]}
            />
          </SectionCard>
        </>
      )}
    </LoadedReport>
  );
}

function CreditShares({ total, exchange, credit, refund, udhaarAdjusted, refundByMode }: CreditSettlement) {
  const t = useT();
  // The labels serve as React keys as well, so they must differ from each other.
  const parts = [
    { label: t('exchange.rep.set.exchange'), amount: exchange, fill: TAN },
    { label: t('exchange.rep.set.credit'), amount: credit, fill: GREEN },
    { label: t('exchange.rep.set.refund'), amount: refund, fill: RED },
    { label: t('exchange.rep.set.udhaar'), amount: udhaarAdjusted, fill: GREY },
  ];
  const shares = parts.map(({ label, amount, fill }) => {
    // A part of ₹1,500 in a total of ₹6,000 gives 2500 basis points and gets its percentage; ₹500
    // gives 833 and has only its label. The weight is the amount itself, not the rounded share.
    const shareBp = Math.round((amount * BP_SCALE) / total);
    const text = shareBp >= PERCENT_SHOWN_FROM_BP && formatPercent(shareBp);
    return { weight: amount, fill, label: `${label} ${formatRupees(amount, 0)}`, text };
  });
  // A mode with nothing refunded yields false instead of a text, and the hint below is rendered
  // only if refunds is not empty.
  const refunds = joinParts(
    ...Object.entries(refundByMode).map(
      ([mode, amount]) => amount > 0 && `${translateCodeOrWords('exchange.mode', mode)} ${formatRupees(amount, 0)}`,
    ),
  );
  return (
    <SectionCard title={t('exchange.rep.set.title')}>
      <ShareBar shares={shares} height={30} />
      <Box sx={{ maxWidth: 460, mt: 1.5 }}>
        {parts.map(({ label, amount, fill }) => (
          <AmountRow key={label} label={<LegendLabel fill={fill} label={label} />} amount={amount} />
        ))}
      </Box>
      {refunds && (
        <Hint sx={{ mt: 1 }}>
          {t('exchange.rep.set.refundBy')}: {refunds}
        </Hint>
      )}
    </SectionCard>
  );
}
