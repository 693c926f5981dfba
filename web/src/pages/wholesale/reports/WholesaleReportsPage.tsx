/*
 * Shows one wholesale report at a time, picked from a list, and prints the same tables. The chosen
 * kind selects an entry in REPORTS, which says whether the report takes a date range and how its
 * answer becomes tables. Those tables are built once per render, and both the screen and the print
 * job use them, so the two hold the same rows and columns. Tables without rows are dropped before
 * either sees them.
 */
import type { WholesaleReportKind, WholesaleReports } from '@mirvo/domain/api/wholesale/reports.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { currentLanguage, useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { printTableReport } from '#topics/print/tableReport.ts';
import { useAddressChoice } from '#ui/address.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, formatDateTime, joinParts } from '#ui/format.ts';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { usePosting } from '#ui/usePosting.ts';
import { wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { Heading } from '../kit/text.tsx';
import { lastDays, WholesaleDateRange } from '../kit/WholesaleDateRange.tsx';
import { dispatchRegister, onApproval, pendingOrders } from './goodsReports.tsx';
import type { WholesaleReportTable } from './reportTable.tsx';
import { ageingOfDues, agentSales, partySales, setLooseMix, topArticles } from './salesReports.tsx';

/**
 * The order of the picker. The compiler checks that REPORTS has every kind but not that this list
 * does, so a kind left out here would simply not be offered.
 */
const WHOLESALE_REPORTS = [
  'party-sales',
  'outstanding',
  'agent-sales',
  'dispatch-register',
  'pending-orders',
  'on-approval',
  'top-articles',
  'set-loose-mix',
] as const;

interface Report<Kind extends WholesaleReportKind> {
  /** The others stand as on today. */
  dated?: true;
  /**
   * Builds the report's tables from its answer. seeCost is passed to every builder, and those with
   * no cost figures leave the parameter out.
   */
  tables: (answer: WholesaleReports[Kind], seeCost: boolean) => WholesaleReportTable[];
}

/**
 * The mapped type ties each kind to a builder for that kind's own answer, so a missing kind, or a
 * builder for another report's answer, fails to compile.
 */
const REPORTS: { [Kind in WholesaleReportKind]: Report<Kind> } = {
  'party-sales': { dated: true, tables: partySales },
  outstanding: { tables: ageingOfDues },
  'agent-sales': { dated: true, tables: agentSales },
  'dispatch-register': { dated: true, tables: dispatchRegister },
  'pending-orders': { tables: pendingOrders },
  'on-approval': { tables: onApproval },
  'top-articles': { dated: true, tables: topArticles },
  'set-loose-mix': { dated: true, tables: setLooseMix },
};

/**
 * Being generic over the kind keeps the kind and its answer paired, which lets the compiler accept
 * the call to the matching builder.
 */
function wholesaleReportTables<Kind extends WholesaleReportKind>(
  kind: Kind,
  answer: WholesaleReports[Kind],
  seeCost: boolean,
) {
  // Emptiness is judged by the printed rows, which hold one entry for each row given to the table.
  // A report of two tables can so be left with one, or with none.
  return REPORTS[kind].tables(answer, seeCost).filter((table) => table.printed.rows.length > 0);
}

/**
 * Holds the chosen report and the period side by side. The period lives here and not with a
 * report, so it survives a visit to a report without dates and is still set on return.
 */
export function WholesaleReportsPage() {
  const t = useT();
  const { seeCost } = useWholesaleRights();
  const shop = useCurrentShop().data;
  const [kind, setKind] = useAddressChoice('r', WHOLESALE_REPORTS, 'party-sales');
  const [period, setPeriod] = useDateRange(() => lastDays(30));
  const { dated } = REPORTS[kind];
  // For a report without dates this passes undefined in place of the period.
  const report = useQuery(wholesaleQueries.report(kind, dated && period));
  // The list is empty while the answer is loading as well as when there is nothing to show, and
  // the print button is off in both cases.
  const tables = report.data ? wholesaleReportTables(kind, report.data, seeCost) : [];

  // The heading over the printed tables gives the range for a dated report, and today's date in
  // India for one that stands as of today. The footer's time is taken when the job runs, not when
  // the page was drawn.
  const printing = usePosting(() =>
    printTableReport({
      lang: currentLanguage(),
      title: t(`wholesale.rep.name.${kind}`),
      shopName: shop?.name ?? '',
      shopLine: joinParts(shop?.city, shop?.phone),
      period: dated
        ? `${formatDate(period.from)} – ${formatDate(period.to)}`
        : t('wholesale.rep.asOn', { date: formatDate(todayIst()) }),
      tables: tables.map((table) => table.printed),
      footer: t('wholesale.rep.printedOn', { when: formatDateTime(new Date().toISOString()) }),
    }),
  );

  // The tables are already built above, so the loaded callback ignores its argument. Each section
  // is keyed by its title, or by the kind where there is none, so a report with more than one
  // table needs a different title on each.
  return (
    <WholesaleFrame>
      <PageHeader
        title={t('wholesale.rep.title')}
        actions={
          <Button
            variant="outlined"
            startIcon={<PrintOutlinedIcon />}
            disabled={tables.length === 0}
            onClick={() => void printing.run()}
          >
            {t('common.print')}
          </Button>
        }
      />
      <FilterBar>
        <Box sx={{ width: { xs: '100%', md: 320 } }}>
          <OptionSelect
            label={t('wholesale.rep.pick')}
            options={toOptions(WHOLESALE_REPORTS, (one) => t(`wholesale.rep.name.${one}`))}
            value={kind}
            onChange={setKind}
          />
        </Box>
        {dated && <WholesaleDateRange value={period} onChange={setPeriod} />}
      </FilterBar>
      <WholesaleLoaded query={report}>
        {() =>
          tables.length === 0 ? (
            <EmptyState title={t('wholesale.rep.none')} />
          ) : (
            tables.map(({ onScreen, printed: { title } }) => (
              <section key={title ?? kind}>
                {title && <Heading>{title}</Heading>}
                {onScreen}
              </section>
            ))
          )
        }
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}
