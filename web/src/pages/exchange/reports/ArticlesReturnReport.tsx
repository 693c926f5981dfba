/*
 * Shows for a date range which articles and brands come back and why. One query feeds everything:
 * LoadedReport hands the loaded report to the tiles, the size warning and two tables. Both tables
 * share the generic ReturnsTable and differ only in their rows, wording and name cell, so a change
 * to its columns reaches both. isSizeAlert decides the warning above and the chip in the rows
 * alike, which keeps the two in step.
 */
import type { ArticleReturns, ReturnFigures, ReturnReportRange } from '@mirvo/domain/api/creditNotes.ts';
import { topReason } from '@mirvo/domain/exchange.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import AlertTitle from '@mui/material/AlertTitle';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Link from '@mui/material/Link';
import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { Link as RouterLink } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { articleReturnsQuery } from '../api.ts';
import { LoadedReport } from './LoadedReport.tsx';
import { isSizeAlert, returnRateText } from './reasons.ts';
import { ReturnReasonBar, ReturnReasonLegend } from './ReturnReasonBar.tsx';

/**
 * Limits only the warning text; the table below still lists and marks the other articles.
 */
const NAMED_ALERTS = 6;

export function ArticlesReturnReport(range: ReturnReportRange) {
  const t = useT();
  const query = useQuery(articleReturnsQuery(range));
  return (
    <LoadedReport query={query} size={(report) => report.pairs}>
      {(report) => (
        <>
          <Overview {...report} />
          <SizeAlerts {...report} />
          <ReturnsTable
            title={t('exchange.rep.byArticle')}
            heading={t('common.article')}
            rows={report.articles}
            name={({ articleId, articleNo, name, brand }) => (
              <TwoLines
                main={
                  <Link
                    component={RouterLink}
                    to={path`/stock/${articleId}`}
                    underline="hover"
                    sx={{ fontWeight: 700 }}
                  >
                    {joinParts(articleNo, name)}
                  </Link>
                }
                sub={brand}
              />
            )}
          />
          <ReturnsTable
            title={t('exchange.rep.byBrand')}
            heading={t('common.brand')}
            rows={report.brands}
            name={({ brand }) => <b>{brand ?? t('exchange.rep.noBrand')}</b>}
          />
        </>
      )}
    </LoadedReport>
  );
}

function Overview({ pairs, value, reasons }: ArticleReturns) {
  const t = useT();
  // The reason's code completes the message key exchange.reason.*, so a new reason needs a text
  // there. reasons may hold no entry for it, and its count then falls back to 0.
  const top = topReason(reasons);
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr 1fr', md: 'repeat(4, 1fr)' }, gap: 1.5, mb: 2 }}>
      <StatCard label={t('exchange.rep.pairsBack')} value={pairs} sub={formatRupees(value, 0)} />
      <StatCard
        label={t('exchange.rep.topReason')}
        value={t(`exchange.reason.${top}`)}
        sub={pairsText(reasons[top] ?? 0)}
      />
      <Card sx={{ gridColumn: 'span 2', p: 2 }}>
        <Hint gutterBottom>{t('exchange.rep.why')}</Hint>
        <ReturnReasonBar reasons={reasons} height={28} />
        <ReturnReasonLegend />
      </Card>
    </Box>
  );
}

function SizeAlerts({ articles }: ArticleReturns) {
  const t = useT();
  // Filtering comes before slicing, so six alerts are named even when they stand far down in the
  // list. They keep the order of the report.
  const named = articles.filter(isSizeAlert).slice(0, NAMED_ALERTS);
  // Without this an empty warning box would stand above the tables.
  if (named.length === 0) return null;
  return (
    <Alert severity="warning" sx={{ mb: 2 }}>
      <AlertTitle>{t('exchange.rep.sizeAlert')}</AlertTitle>
      {joinParts(
        ...named.map(({ articleNo, name, sizeShareBp }) => `${articleNo} ${name} (${formatPercent(sizeShareBp)})`),
      )}
    </Alert>
  );
}

/**
 * Row stays generic so that name can read fields beyond the common figures, such as articleId for
 * the link of an article.
 */
interface TableProps<Row> {
  title: string;
  heading: string;
  rows: Row[];
  name: (row: Row) => ReactNode;
}

/**
 * ReturnFigures is the least that a row must have: the pairs, value, sold pairs, reasons and size
 * share that the cells read.
 */
function ReturnsTable<Row extends ReturnFigures>({ title, heading, rows, name }: TableProps<Row>) {
  const t = useT();
  // The chip appears only on rows that isSizeAlert picks. sizeShareBp is in basis points, so 4000
  // stands for 40%.
  const nameCell = (row: Row) => (
    <>
      <Box sx={{ minWidth: 130 }}>{name(row)}</Box>
      {isSizeAlert(row) && (
        <ToneChip tone="warning" label={t('exchange.rep.sizeFlag', { share: formatPercent(row.sizeShareBp) })} />
      )}
    </>
  );
  return (
    <SectionCard flush title={title}>
      <DataTable
        bare
        rows={rows}
        columns={[
          { header: heading, width: '35%', cell: nameCell },
          {
            header: t('exchange.rep.back'),
            align: 'right',
            cell: (row) => <TwoLines main={<b>{row.pairs}</b>} sub={formatRupees(row.value, 0)} />,
          },
          { header: t('exchange.rep.sold'), count: (row) => row.soldPairs },
          { header: t('exchange.rep.rate'), align: 'right', cell: returnRateText },
          { header: t('exchange.rep.why'), width: '28%', cell: (row) => <ReturnReasonBar reasons={row.reasons} /> },
        ]}
      />
    </SectionCard>
  );
}
