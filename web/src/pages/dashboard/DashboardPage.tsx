/*
 * Puts the dashboard together from one summary query, whose result is spread into the cards below
 * the greeting and the quick actions. Those upper parts do not wait for the summary, so they show
 * while it loads or after it fails. The query is marked stale when a sale, a day close or an
 * approval is announced over the socket, and its own options also refetch it on a timer. Rights
 * decide whether the setup banner and the day close card appear, and the demo data card is for the
 * owner.
 */
import SearchIcon from '@mui/icons-material/Search';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Skeleton from '@mui/material/Skeleton';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { Link, useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { formatDate } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { Alerts } from './Alerts.tsx';
import { dashboardQuery } from './api.ts';
import { BestSellers } from './BestSellers.tsx';
import { BusinessLineCards } from './BusinessLineCards.tsx';
import { CardRow } from './DashboardCard.tsx';
import { DayCloseCard } from './DayCloseCard.tsx';
import { DemoDataCard } from './DemoDataCard.tsx';
import { MoneyCards } from './MoneyCards.tsx';
import { QuickActions } from './QuickActions.tsx';
import { SalesCards } from './SalesCards.tsx';

/**
 * Stands in for the setup step while the shop is still loading, so the banner does not flash up
 * for a shop that has finished. A step of 98 or less shows the banner; 99 or more does not.
 */
const SETUP_DONE = 99;
/**
 * Taken from the query itself, so the events below keep hitting the right cache entry if its key
 * changes.
 */
const STALE = [dashboardQuery.queryKey];
/**
 * The grid's gap is the only space between blocks. Alerts that are direct children lose their own
 * bottom margin, which would otherwise add to it.
 */
const PAGE = {
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 1fr)',
  gap: 2,
  maxWidth: 1400,
  mx: 'auto',
  '& > .MuiAlert-root': { mb: 0 },
};

/**
 * Both props are missing until their queries answer. The non-breaking space keeps the date line at
 * its height, so the page does not jump when the date arrives.
 */
function Greeting({ name, date }: { name?: string; date?: string }) {
  const t = useT();
  const navigate = useNavigate();
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 2 }}>
      <Box sx={{ flexGrow: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
        <Typography variant="h5" component="h1" sx={{ fontSize: { xs: 22, sm: 26 }, letterSpacing: '-0.01em' }}>
          {t('dashboard.hello', { name })}
        </Typography>
        <Hint>{date ? formatDate(date) : '\u00a0'}</Hint>
      </Box>
      <IconAction
        label={t('dashboard.search')}
        icon={SearchIcon}
        color="primary"
        onClick={() => navigate('/search')}
        sx={{ border: 1, borderColor: 'divider', bgcolor: 'background.paper' }}
      />
    </Box>
  );
}

function SetupBanner() {
  const t = useT();
  return (
    <Alert
      severity="info"
      sx={{ alignItems: 'center', flexWrap: { xs: 'wrap', sm: 'nowrap' } }}
      slotProps={{ action: { sx: { pt: 0, mr: 0 } }, message: { sx: { flex: '1 1 200px' } } }}
      action={
        <Button variant="contained" component={Link} to="/setup">
          {t('dashboard.setupGo')}
        </Button>
      }
    >
      <b>{t('dashboard.setupTitle')}</b>
      <div>{t('dashboard.setupSub')}</div>
    </Alert>
  );
}

/**
 * Placeholders for the time before the first summary, with heights near those of cards so that
 * less moves when the figures come in.
 */
function DashboardSkeleton() {
  return (
    <>
      <CardRow>
        {[1, 2, 3, 4].map((place) => (
          <Skeleton key={place} variant="rounded" height={150} />
        ))}
      </CardRow>
      <Box sx={{ display: 'grid', gridTemplateColumns: { md: '2fr 1fr' }, gap: 2 }}>
        <Skeleton variant="rounded" height={140} />
        <Skeleton variant="rounded" height={140} />
      </Box>
    </>
  );
}

export function DashboardPage() {
  const { can, isOwner, staff } = useCurrentStaffRights();
  const setupStep = useCurrentShop().data?.setupStep ?? SETUP_DONE;
  // After a failed refetch the last good summary stays in `summary` beside `error`, so the page
  // can show both the alert and the older figures.
  const { data: summary, error, refetch } = useQuery(dashboardQuery);
  useInvalidateOnSocketEvents({
    'invoice.created': STALE,
    'invoice.cancelled': STALE,
    'dayclose.saved': STALE,
    'approval.requested': STALE,
    'approval.decided': STALE,
  });

  // The skeleton needs both no summary and no error; without the second test it would go on
  // pulsing under the error alert after a failed first load.
  return (
    <Box sx={PAGE}>
      <Greeting name={staff?.name} date={summary?.date} />
      {isOwner && <DemoDataCard />}
      {setupStep < SETUP_DONE && can('settings', 'edit') && <SetupBanner />}
      <QuickActions />
      <ErrorAlert error={error} onRetry={refetch} />
      {!summary && !error && <DashboardSkeleton />}
      {summary && (
        <>
          <SalesCards {...summary} />
          <MoneyCards {...summary} />
          <Alerts alerts={summary.alerts} />
          <BestSellers {...summary} />
          <BusinessLineCards {...summary} />
          {can('daybook') && <DayCloseCard {...summary} />}
        </>
      )}
    </Box>
  );
}
