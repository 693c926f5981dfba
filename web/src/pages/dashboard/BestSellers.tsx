/*
 * Shows the top articles, the top brands and the sizes customers asked for in vain, side by side
 * where there is room. BestSellers holds the chosen period and picks that part of the summary for
 * both seller lists, which TopSellersList draws. AskedSizes stands apart from the period and works
 * from the summary's date and lost sales.
 */
import type { DashboardPeriod, DashboardSummary, TopSeller } from '@mirvo/domain/api/dashboard.ts';
import { monthStartIst } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { reportSizeLabel } from '#topics/reports/labels.ts';
import { joinParts } from '#ui/format.ts';
import { wholeRupees } from '#ui/rupees.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { DashboardCard, Footnote } from './DashboardCard.tsx';
import { pairsText } from './figures.ts';

/**
 * With two columns the last card spans both, so no gap is left beside it; with three it goes back
 * to one. minmax(0, …) lets a column shrink below the width of its content, so long names wrap.
 */
const ROW = {
  display: 'grid',
  gridTemplateColumns: {
    xs: 'minmax(0, 1fr)',
    sm: 'repeat(2, minmax(0, 1fr))',
    lg: 'minmax(0, 5fr) minmax(0, 4fr) minmax(0, 3fr)',
  },
  gap: 2,
  '& > :last-child': { gridColumn: { sm: 'span 2', lg: 'auto' } },
};

/**
 * Rows may be links or plain divs, so the look sits on any child, while the hover style is for
 * links and touches just the name, their first span.
 */
const SELLERS = {
  '& > *': {
    display: 'flex',
    alignItems: 'baseline',
    gap: 1.5,
    py: 1,
    fontSize: 14,
    color: 'inherit',
    textDecoration: 'none',
  },
  '& > * + *': { borderTop: 1, borderColor: 'divider' },
  '& > a:hover > :first-of-type': { color: 'primary.main', textDecoration: 'underline' },
};

interface ListProps {
  rows: readonly TopSeller[];
  /**
   * Left out when the rows have nowhere to lead or the reader may not go there.
   */
  linkOf?: (id: string) => string;
  /** Stands for a missing name. */
  unnamed?: string;
}

function TopSellersList({ rows, linkOf, unnamed = '—' }: ListProps) {
  const t = useT();
  if (rows.length === 0) return <Footnote>{t('dashboard.noSales')}</Footnote>;
  return (
    <Box sx={SELLERS}>
      {rows.map(({ id, articleNo, name, pairs, value }, place) => {
        // The value is tested against null, so a sum of 0 is still printed and a missing one is
        // left out.
        const content = (
          <>
            <Box component="span" sx={{ flexGrow: 1, minWidth: 0, fontWeight: 600, overflowWrap: 'anywhere' }}>
              {joinParts(articleNo, name ?? unnamed)}
            </Box>
            <Box component="span" sx={{ ...TABULAR, color: 'text.secondary', whiteSpace: 'nowrap' }}>
              {joinParts(pairsText(pairs), value != null && wholeRupees(value))}
            </Box>
          </>
        );
        // A link needs both an id and linkOf. The place is the key because a row can come without
        // an id.
        return id && linkOf ? (
          <Link key={place} to={linkOf(id)}>
            {content}
          </Link>
        ) : (
          <div key={place}>{content}</div>
        );
      })}
    </Box>
  );
}

/**
 * The link opens the lost sales from the start of the month up to the summary's date. Without the
 * billing right `to` is false and the card gets no address, though the sizes are still shown.
 */
function AskedSizes({ date, lostSales: { sizes } }: Pick<DashboardSummary, 'date' | 'lostSales'>) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  return (
    <DashboardCard
      title={t('dashboard.lostSizes')}
      to={can('billing') && path`/lost-sales?tab=guide&from=${monthStartIst(date)}&to=${date}`}
    >
      {sizes.length === 0 && <Footnote>{t('dashboard.noLostSales')}</Footnote>}
      <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(92px, 1fr))', gap: 1, mb: 1 }}>
        {sizes.map(({ size, count }) => (
          <Box
            key={size}
            sx={{
              p: 0.75,
              borderRadius: 1,
              bgcolor: THEME_COLOURS.chipFill,
              textAlign: 'center',
              fontSize: 12,
              overflowWrap: 'anywhere',
            }}
          >
            <Typography sx={{ fontSize: 17, fontWeight: 700, lineHeight: 1.25 }}>{reportSizeLabel(size)}</Typography>
            {t('dashboard.askedN', { count })}
          </Box>
        ))}
      </Box>
      <Typography variant="caption" color="textSecondary" sx={{ mt: 'auto' }}>
        {t('dashboard.lostSizesSub')}
      </Typography>
    </DashboardCard>
  );
}

export function BestSellers({ date, topArticles, topBrands, lostSales }: DashboardSummary) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Switching needs no new request, since the summary carries both periods. The toggle sits in the
  // articles card but moves the brands card too, which is why the title of the latter names the
  // period.
  const [period, setPeriod] = useState<DashboardPeriod>('today');
  const toggle = (
    <ToggleChoice
      value={period}
      onChange={setPeriod}
      options={[
        { value: 'today', label: t('dashboard.todayShort') },
        { value: 'month', label: t('dashboard.monthShort') },
      ]}
    />
  );
  // Article rows link to their stock page if the reader has the stock right. Brand rows get no
  // linkOf and stay plain text, with a wording of their own for sales without a brand.
  return (
    <Box sx={ROW}>
      <DashboardCard title={t('dashboard.topArticles')} action={toggle}>
        <TopSellersList rows={topArticles[period]} linkOf={can('stock') ? (id) => path`/stock/${id}` : undefined} />
      </DashboardCard>
      <DashboardCard title={t(period === 'today' ? 'dashboard.topBrandsToday' : 'dashboard.topBrandsMonth')}>
        <TopSellersList rows={topBrands[period]} unnamed={t('dashboard.noBrand')} />
      </DashboardCard>
      <AskedSizes date={date} lostSales={lostSales} />
    </Box>
  );
}
