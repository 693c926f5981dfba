/*
 * Shows the dashboard's alerts as links to the screens that deal with them, as rows in one card on
 * a narrow screen and as a grid of cards otherwise. Alerts orders them with urgentFirst, and both
 * layouts take address, text and open state from describe. The order of DASHBOARD_ALERT_CODES
 * matters twice: placeOf uses it to rank alerts, and describe uses that place to find the known
 * code.
 */
import type { DashboardAlert } from '@mirvo/domain/api/dashboard.ts';
import { DASHBOARD_ALERT_CODES, type DashboardAlertCode } from '@mirvo/domain/dashboard.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import CheckCircleOutlinedIcon from '@mui/icons-material/CheckCircleOutlined';
import ChevronRightIcon from '@mui/icons-material/ChevronRight';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Typography from '@mui/material/Typography';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { joinParts } from '#ui/format.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { TONE_COLOURS } from '#ui/tones.ts';
import { LIFTS } from './DashboardCard.tsx';
import { pairsText } from './figures.ts';

/**
 * The Record type makes a code without an address here fail type checking, so a new alert code
 * needs its entry.
 */
const DASHBOARD_ALERT_LINKS: Record<DashboardAlertCode, string> = {
  APPROVALS_WAITING: '/approvals',
  BROKEN_RUNS: '/stock/alerts?tab=broken',
  LOW_STOCK: '/stock/alerts?tab=low',
  SPECIAL_ORDERS_ARRIVED: '/special-orders?tab=ARRIVED',
  SIZE_BACK: '/lost-sales?tab=back',
  REPAIR_READY: '/repair?tab=READY',
  REPAIR_OVERDUE: '/repair?tab=OVERDUE',
  WHOLESALE_OVERDUE: '/wholesale/reports?r=outstanding',
  APPROVAL_CHALLANS: '/wholesale/challans?kind=APPROVAL&open=1',
  PURCHASE_ORDERS_DUE: '/purchase-orders',
  CLAIMS_WITH_SUPPLIER: '/claims/suppliers',
  KIDS_SIZE_CHECK: '/customers/sizes-due',
  OLD_MRP: '/labels?tab=relabel',
  DEAD_STOCK: '/stock/dead',
};

/**
 * Gives -1 for a code that is not in the list; such an alert sorts ahead of the known ones in its
 * group.
 */
const placeOf = ({ code }: DashboardAlert) => DASHBOARD_ALERT_CODES.findIndex((known) => known === code);
/**
 * Alerts with a count come first, whatever its size: 3 against 0 gives 0 - 1 = -1, while 3 against
 * 50 gives 0 and falls through to the list order.
 */
const urgentFirst = (a: DashboardAlert, b: DashboardAlert) =>
  Number(b.count > 0) - Number(a.count > 0) || placeOf(a) - placeOf(b);

function describe(alert: DashboardAlert) {
  // Index -1 reads undefined, so an unknown code takes the alert's own link, or '/' when it has
  // none.
  const code = DASHBOARD_ALERT_CODES[placeOf(alert)];
  return {
    to: code ? DASHBOARD_ALERT_LINKS[code] : (alert.link ?? '/'),
    text: translateCodeOrWords('dashboard.alert', alert.code),
    pairs: alert.pairs == null ? null : pairsText(alert.pairs),
    open: alert.count > 0,
  };
}

const PRESSABLE = {
  display: 'flex',
  justifyContent: 'flex-start',
  gap: 1.5,
  px: 2,
  py: 1.25,
  overflowWrap: 'anywhere',
};
/**
 * minWidth rather than width lets a longer count widen the badge, and a radius of half the height
 * keeps its ends round.
 */
const BADGE = {
  ...TABULAR,
  display: 'grid',
  placeItems: 'center',
  flexShrink: 0,
  minWidth: 34,
  height: 34,
  px: 0.75,
  borderRadius: 17,
  fontSize: 14,
  fontWeight: 700,
};
const textLook = (open: boolean) => ({
  fontSize: 14,
  lineHeight: 1.3,
  fontWeight: open ? 600 : 400,
  color: open ? undefined : 'text.secondary',
});

/**
 * An alert at zero keeps its row, with the count in a default-toned badge and muted text.
 */
function AlertRow({ alert }: { alert: DashboardAlert }) {
  const { to, text, pairs, open } = describe(alert);
  const { bg, fg } = TONE_COLOURS[open ? 'error' : 'default'];
  return (
    <CardActionArea
      component={Link}
      to={to}
      sx={{ ...PRESSABLE, borderRadius: 0, '& + &': { borderTop: 1, borderColor: 'divider' } }}
    >
      <Box sx={{ ...BADGE, bgcolor: bg, color: fg }}>{formatCount(alert.count)}</Box>
      <Typography sx={{ ...textLook(open), flexGrow: 1 }}>{joinParts(text, pairs)}</Typography>
      <ChevronRightIcon fontSize="small" sx={{ color: 'text.secondary' }} />
    </CardActionArea>
  );
}

/**
 * Unlike the row, a card with nothing open shows a tick in place of the number, and the pairs go
 * on a line of their own.
 */
function AlertCard({ alert }: { alert: DashboardAlert }) {
  const { to, text, pairs, open } = describe(alert);
  return (
    <Card sx={{ borderColor: open ? '#E9BDB2' : undefined, ...LIFTS }}>
      <CardActionArea component={Link} to={to} sx={{ ...PRESSABLE, height: '100%', minHeight: 60 }}>
        <Box
          sx={{
            ...TABULAR,
            display: 'grid',
            placeItems: 'center',
            flexShrink: 0,
            minWidth: 32,
            fontSize: 24,
            fontWeight: 700,
            color: THEME_COLOURS.alert,
          }}
        >
          {open ? formatCount(alert.count) : <CheckCircleOutlinedIcon color="success" />}
        </Box>
        <div>
          <Typography sx={textLook(open)}>{text}</Typography>
          {pairs && (
            <Typography variant="caption" color="textSecondary" component="div">
              {pairs}
            </Typography>
          )}
        </div>
      </CardActionArea>
    </Card>
  );
}

export function Alerts({ alerts }: { alerts: readonly DashboardAlert[] }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  // Comes after the hooks, which React needs called in the same order on each render.
  if (alerts.length === 0) return null;
  // Copies, so the caller's array keeps its order. The code serves as the React key below, so a
  // code should appear once.
  const sorted = alerts.toSorted(urgentFirst);
  const gridTemplateColumns = { sm: 'repeat(2, 1fr)', md: 'repeat(3, 1fr)', lg: 'repeat(4, 1fr)' };
  return (
    <section aria-label={t('dashboard.alertsTitle')}>
      <Typography component="h2" sx={{ fontWeight: 700, mt: 0.5, mb: 1 }}>
        {t('dashboard.alertsTitle')}
      </Typography>
      {narrow ? (
        <Card>
          {sorted.map((alert) => (
            <AlertRow key={alert.code} alert={alert} />
          ))}
        </Card>
      ) : (
        <Box sx={{ display: 'grid', gridTemplateColumns, columnGap: 2, rowGap: 1.25 }}>
          {sorted.map((alert) => (
            <AlertCard key={alert.code} alert={alert} />
          ))}
        </Box>
      )}
    </section>
  );
}
