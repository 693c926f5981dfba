/*
 * Lists for each salesman the pairs sold, returned and net over a range, with the return rate and
 * a bar of reasons. The query takes the range unchanged, and LoadedReport shows the empty notice
 * when there are no rows. The three figures share one cell layout, pairs above value, and one
 * legend below the table explains the colours of all the bars.
 */
import type { ReturnReportRange } from '@mirvo/domain/api/creditNotes.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { salesmanReturnsQuery } from '../api.ts';
import { LoadedReport } from './LoadedReport.tsx';
import { returnRateText } from './reasons.ts';
import { ReturnReasonBar, ReturnReasonLegend } from './ReturnReasonBar.tsx';

/** The server leaves the value out for staff who may not see totals. */
const pairsOverValue = (pairs: number, value?: number | null) => (
  <TwoLines main={formatCount(pairs)} sub={value != null && formatRupees(value, 0)} />
);

/**
 * The props are the range and go to the query whole, so a prop added here would also reach the
 * query.
 */
export function SalesmanReturnReport(range: ReturnReportRange) {
  const t = useT();
  const query = useQuery(salesmanReturnsQuery(range));
  return (
    <LoadedReport query={query} size={({ rows }) => rows.length}>
      {({ rows }) => (
        <SectionCard flush title={t('exchange.rep.bySalesman')}>
          <DataTable
            bare
            rows={rows}
            columns={[
              {
                header: t('exchange.rep.salesman'),
                bold: true,
                // Sales and returns with no salesman on them come as a row without a name, which
                // gets a text of its own instead of a blank cell.
                cell: (row) => row.salesmanName ?? t('exchange.rep.noSalesman'),
              },
              {
                header: t('exchange.rep.sold'),
                align: 'right',
                // A value of 0 is still written, as the check is for null and undefined only.
                // Without a value the pairs stand alone.
                cell: (row) => pairsOverValue(row.soldPairs, row.soldValue),
              },
              {
                header: t('exchange.rep.back'),
                align: 'right',
                bold: true,
                cell: (row) => pairsOverValue(row.returnedPairs, row.returnedValue),
              },
              { header: t('exchange.rep.rate'), align: 'right', cell: returnRateText },
              {
                header: t('exchange.rep.net'),
                align: 'right',
                cell: (row) => pairsOverValue(row.netPairs, row.netValue),
              },
              { header: t('exchange.rep.why'), width: '28%', cell: (row) => <ReturnReasonBar reasons={row.reasons} /> },
            ]}
          />
          <Box sx={{ px: 2, pb: 2 }}>
            <ReturnReasonLegend />
          </Box>
        </SectionCard>
      )}
    </LoadedReport>
  );
}
