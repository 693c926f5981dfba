/*
 * Shows the sales row of the dashboard: a card for the day, one for the month, and a wide one with
 * daily bars and the split by payment mode. The first two share one component that differs only in
 * its figures and card props. Where sales amounts are withheld, the headline and the bars fall
 * back to pairs, and the rows that need money drop out. Links depend on the rights to the pages
 * they open.
 */
import type { DashboardSummary, PeriodFigures } from '@mirvo/domain/api/dashboard.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import BarChartIcon from '@mui/icons-material/BarChart';
import CalendarMonthOutlinedIcon from '@mui/icons-material/CalendarMonthOutlined';
import WbSunnyOutlinedIcon from '@mui/icons-material/WbSunnyOutlined';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ComponentProps } from 'react';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { reportModeLabel } from '#topics/reports/labels.ts';
import { SalesBars } from '#topics/reports/SalesBars.tsx';
import { FigureList } from '#ui/FigureList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { wholeRupees } from '#ui/rupees.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { BigFigure, DashboardCard } from './DashboardCard.tsx';
import { countRow, moneyRow, salesOrPairs } from './figures.ts';

const { brown, tan, alert, success } = THEME_COLOURS;
/**
 * Used again from the start when there are more modes than colours: the seventh, at index 6, gets
 * the first colour, since 6 % 6 is 0.
 */
const TENDER_COLOURS = [brown, tan, '#3F7D5A', '#3D6A9E', '#B5533C', '#B9A58F'];

/**
 * On a large screen the cards fill the four columns as 1 + 1 + 2, and on a small one the wide card
 * takes the second row. A phone gets no span, which would force a second column into its
 * single-column grid.
 */
const ROW = {
  display: 'grid',
  gridTemplateColumns: { xs: 'minmax(0, 1fr)', sm: 'repeat(2, minmax(0, 1fr))', lg: 'repeat(4, minmax(0, 1fr))' },
  gap: 2,
  '& > :last-child': { gridColumn: { sm: 'span 2' } },
};

/**
 * Everything but `figures` passes straight through to the card, and `leading` also turns the
 * headline brown.
 */
function PeriodSalesCard({
  figures,
  ...card
}: Omit<ComponentProps<typeof DashboardCard>, 'children'> & { figures: PeriodFigures }) {
  const t = useT();
  // The two returns are judged apart: a returned pair shows the row even if its amount was
  // withheld, and then only the count is given. Net sales appear only beside a non-zero returned
  // amount; otherwise moneyRow gets null and hides the row.
  const { returnedPairs, returns } = figures;
  return (
    <DashboardCard {...card}>
      <BigFigure size={32} color={card.leading ? brown : undefined}>
        {salesOrPairs(figures)}
      </BigFigure>
      <FigureList
        rows={[
          countRow(t('dashboard.bills'), figures.bills),
          countRow(t('dashboard.pairsSold'), figures.pairs),
          moneyRow(t('dashboard.avgBill'), figures.averageBill),
          {
            label: t('dashboard.returned'),
            figure: joinParts(formatCount(returnedPairs), returns ? wholeRupees(returns) : null),
            color: alert,
            show: returnedPairs !== 0,
          },
          moneyRow(t('dashboard.netSales'), returns ? figures.netSales : null),
          moneyRow(t('dashboard.profit'), figures.profit, success),
        ]}
      />
    </DashboardCard>
  );
}

function TenderSplit({ tenders }: { tenders: NonNullable<DashboardSummary['tenders']> }) {
  const t = useT();
  // At least 1, so that a day with amounts of zero gives widths of 0% and not NaN%. With 7500 and
  // 2500 the total is 10000 and the bar splits into 75% and 25%.
  const total = Math.max(
    1,
    sumOf(tenders, ({ amount }) => amount),
  );
  // The colour is fixed once per tender, so that the bar and the legend below it agree.
  const parts = tenders.map((tender, index) => ({ ...tender, bgcolor: TENDER_COLOURS[index % TENDER_COLOURS.length] }));
  return (
    <Box sx={{ mt: 1.5 }}>
      <Typography variant="caption" color="textSecondary">
        {t('dashboard.tenderSplit')}
      </Typography>
      <Box sx={{ display: 'flex', height: 10, my: 0.75, borderRadius: 5, overflow: 'hidden', bgcolor: 'divider' }}>
        {parts.map(({ mode, amount, bgcolor }) => (
          <Box key={mode} sx={{ bgcolor }} style={{ width: `${(100 * amount) / total}%` }} />
        ))}
      </Box>
      <Box sx={{ ...TABULAR, display: 'flex', flexWrap: 'wrap', columnGap: 2, rowGap: 0.25, fontSize: 13 }}>
        {parts.map(({ mode, amount, bgcolor }) => (
          <span key={mode}>
            <Box
              component="span"
              sx={{ display: 'inline-block', width: 9, height: 9, mr: 0.75, borderRadius: '50%', bgcolor }}
            />
            {reportModeLabel(mode)} <b>{wholeRupees(amount)}</b>
          </span>
        ))}
      </Box>
    </Box>
  );
}

export function SalesCards({ date, isToday, today, month, sparkline, tenders }: DashboardSummary) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // The daily sales report is linked only for staff with both rights.
  const mayOpenDays = can('reports') && can('billing');
  // Height and label follow the same rule: sales if they were sent, pairs if not. A day with sales
  // of 0 stays at 0 and does not turn to pairs. The first point also gives the start date of the
  // report link, so the days must come oldest first; with no days the range is the one date.
  const points = sparkline.map((day) => ({ date: day.date, value: day.sales ?? day.pairs, label: salesOrPairs(day) }));
  return (
    <Box sx={ROW}>
      <PeriodSalesCard
        leading
        title={isToday ? t('dashboard.today') : formatDate(date)}
        icon={WbSunnyOutlinedIcon}
        to={can('billing') && path`/invoices?from=${date}&to=${date}`}
        figures={today}
      />
      <PeriodSalesCard
        title={t('dashboard.thisMonth')}
        icon={CalendarMonthOutlinedIcon}
        to={mayOpenDays && '/reports/sales-daily'}
        figures={month}
      />
      <DashboardCard
        title={t('dashboard.last14')}
        icon={BarChartIcon}
        to={mayOpenDays && path`/reports/sales-daily?from=${points[0]?.date ?? date}&to=${date}`}
      >
        <Box sx={{ mt: 'auto' }}>
          <SalesBars points={points} />
        </Box>
        {tenders && tenders.length > 0 && <TenderSplit tenders={tenders} />}
      </DashboardCard>
    </Box>
  );
}
