/*
 * Runs one report and shows it with its filters, export and print. The filter state yields the
 * parameters, the parameters drive the query, and the latest answer is split by `reportParts` for
 * the header, the body and the printed sheet. That answer is kept in component state, so the table
 * stays on screen while changed filters load. Socket events about invoices and the day close mark
 * the report's runs as stale.
 */
import type { ReportDefinition, ReportResult } from '@mirvo/domain/api/reports.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { currentLanguage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { printTableReport } from '#topics/print/tableReport.ts';
import { ExportButton } from '#topics/reports/ExportButton.tsx';
import { reportName } from '#topics/reports/labels.ts';
import { ReportPrintButton } from '#topics/reports/ReportPrintButton.tsx';
import { ReportTable } from '#topics/reports/ReportTable.tsx';
import { buildReportTable } from '#topics/reports/tables.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDateTime } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { reportQuery, reportSheetPath } from './api.ts';
import { useReportFilterState } from './filterState.ts';
import { ReportSummaryCards } from './panels/ReportSummaryCards.tsx';
import { SeasonCompareCards } from './panels/SeasonCompareCards.tsx';
import { SellThroughPanel } from './panels/SellThroughPanel.tsx';
import { ReportFilterBar } from './ReportFilterBar.tsx';
import { reportParts, type ReportParts } from './reportParts.ts';

/** The report's latest answer, which stays while other filters load, and when they fail. */
function useReportRun(code: string, params: object) {
  const { data, error, refetch } = useQuery(reportQuery(code, params));
  // A query key matches by its leading parts, so this one covers the report's runs under whatever
  // parameters they were made with.
  const stale = [['reports', 'run', code]];
  useInvalidateOnSocketEvents({ 'invoice.created': stale, 'invoice.cancelled': stale, 'dayclose.saved': stale });
  const [latest, setLatest] = useState<ReportResult>();
  // Setting state while rendering makes React render again at once with the new answer. The
  // comparison with `latest` ends that loop, and the check on `code` lets in just an answer that
  // names this report.
  if (data?.code === code && data !== latest) setLatest(data);
  // While new filters load, `data` is undefined and `latest` is the older answer, so the flag is
  // true. It turns false once the two are the same object, and is false too before the first
  // answer, when both are undefined.
  return { data: latest, error, refetch, isPlaceholderData: data !== latest };
}

/**
 * The hooks have to run during render, so the shop and the staff member are read here, and the
 * function returned is what the print button calls later. Until the shop has loaded, its name
 * prints as empty text.
 */
function usePrintReport(title: string) {
  const t = useT();
  const shop = useCurrentShop().data;
  const { staff } = useCurrentStaffRights();
  // With a comparison, both periods share one line: "A" and "B" print as "A  |  B". The extras,
  // which are chips on screen, become cards on paper.
  return ({ period, comparison, extras, tables }: ReportParts) =>
    printTableReport({
      lang: currentLanguage(),
      title,
      shopName: shop?.name ?? '',
      shopLine: shop?.gstin && `GSTIN ${shop.gstin}`,
      period: comparison ? `${period}  |  ${comparison}` : period,
      cards: extras,
      tables: tables.map((table) => buildReportTable(table, table.title, table)),
      footer: t('reports.printedOn', { when: formatDateTime(new Date().toISOString()), name: staff?.name }),
    });
}

function ReportBody({ answer }: { answer: ReportResult }) {
  const t = useT();
  const { code } = answer;
  // Every table goes into a card of its own, and with no tables a single card says so. That
  // message speaks of the period when the answer has a `from`, and otherwise just of missing rows.
  const { period, comparison, extras, tables } = reportParts(answer);
  // Stands in for a table whose title is null, and is false for reports other than sell-through,
  // which leaves such a card without a title. A table titled "X" with 12 rows is headed "X (12)".
  const mainTitle = code === 'sell-through' && t('reports.sellThrough.tableTitle');
  return (
    <>
      {code === 'season-compare' && <SeasonCompareCards answer={answer} periodA={period} periodB={comparison} />}
      {code === 'sell-through' && <SellThroughPanel answer={answer} />}
      <ReportSummaryCards answer={answer} />
      {extras.length > 0 && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mb: 2 }}>
          {extras.map(({ label, value }) => (
            <ToneChip key={label} size="medium" tone="accent" label={`${label}: ${value}`} />
          ))}
        </Box>
      )}
      {tables.length === 0 && (
        <SectionCard>
          <EmptyState title={t(answer.from ? 'reports.noRowsPeriod' : 'reports.noRows')} />
        </SectionCard>
      )}
      {tables.map(({ title, ...table }) => (
        <SectionCard key={table.at} flush title={title === null ? mainTitle : `${title} (${table.rows.length})`}>
          <ReportTable {...table} keepEmpty={table.at === 'season-compare'} />
        </SectionCard>
      ))}
    </>
  );
}

export function ReportRunner({ definition }: { definition: ReportDefinition }) {
  const t = useT();
  const { code } = definition;
  const title = reportName(code, definition.title);
  // These calls feed one another: the filters give `params`, the run needs `params`, and the parts
  // need the run's answer.
  const filters = useReportFilterState(definition);
  const run = useReportRun(code, filters.params);
  const print = usePrintReport(title);
  // Undefined until the first answer, which keeps back the subtitle and both buttons; an answer
  // without tables keeps back the buttons as well. Print uses these parts, so it matches the
  // answer on screen, while the export sends the current filters to the server.
  const parts = run.data && reportParts(run.data);

  return (
    <>
      <PageHeader
        back="/reports"
        title={title}
        subtitle={parts?.period}
        actions={
          parts &&
          parts.tables.length > 0 && (
            <>
              <ExportButton
                url={reportSheetPath(code)}
                params={filters.params}
                name={`mirvo-${code}.xlsx`}
                label={t('reports.excel')}
              />
              <ReportPrintButton onPrint={() => print(parts)} />
            </>
          )
        }
      />
      <ReportFilterBar definition={definition} state={filters} columns={run.data?.columns ?? []} />
      <Loaded query={run}>{(answer) => <ReportBody answer={answer} />}</Loaded>
    </>
  );
}
