/*
 * Shows on the dashboard whether today's cash has been closed, when and by whom the last close was
 * made, and by how much its count was off. The button leads to the day close page in either state;
 * only its weight and wording change.
 */
import type { DashboardSummary } from '@mirvo/domain/api/dashboard.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import LockClockOutlinedIcon from '@mui/icons-material/LockClockOutlined';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { formatDate } from '#ui/format.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { Banner } from './Banner.tsx';

export function DayCloseCard({ isToday, dayClosed, lastDayClose: last }: DashboardSummary) {
  const t = useT();
  // Zero covers three cases that show no amount: no close yet, no difference sent and an exact
  // count. Otherwise the sign picks the word and the amount loses it: -5000 reads as short by
  // 5000, and 5000 as extra by 5000.
  const difference = last?.difference ?? 0;
  // The chip speaks of today, so it is left out when the summary is for another date.
  return (
    <Banner
      icon={LockClockOutlinedIcon}
      title={t('dashboard.dayClose.title')}
      actions={
        <>
          {isToday && (
            <ToneChip
              size="medium"
              tone={dayClosed ? 'success' : 'warning'}
              label={t(dayClosed ? 'dashboard.dayClose.closedToday' : 'dashboard.dayClose.openToday')}
            />
          )}
          <Button variant={dayClosed ? 'outlined' : 'contained'} component={Link} to="/day-close">
            {t(dayClosed ? 'dashboard.dayClose.view' : 'dashboard.dayClose.close')}
          </Button>
        </>
      }
    >
      {last
        ? t('dashboard.dayClose.last', { date: formatDate(last.date), name: last.closedByName ?? '—' })
        : t('dashboard.dayClose.never')}
      {difference !== 0 && (
        <>
          {' · '}
          <b style={{ color: THEME_COLOURS.alert }}>
            {t(difference < 0 ? 'dashboard.dayClose.short' : 'dashboard.dayClose.extra', {
              amount: formatRupees(Math.abs(difference)),
            })}
          </b>
        </>
      )}
    </Banner>
  );
}
