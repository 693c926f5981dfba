/*
 * Shows the closing of the one day named in the address, or an empty state if that day has none.
 * The date's shape is checked first, then the query's outcome chooses between the empty state and
 * the loaded content. That content sets the cash count and its actions beside the denominations,
 * with the day's summary underneath. Recounting and reopening both lead to the closing tab with
 * the same date filled in.
 */
import type { DayClose } from '@mirvo/domain/api/dayClose.ts';
import { denominationAmount, isCoins } from '@mirvo/domain/dayClose.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { Link, useNavigate, useParams } from 'react-router';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { closedDayQuery } from './api.ts';
import { ClosedDayActions } from './ClosedDayActions.tsx';
import { CountFigures } from './CountFigures.tsx';
import { DayCloseTable } from './summary/blocks.tsx';
import { DayCloseSummaryView } from './summary/DayCloseSummaryView.tsx';
import { closedByText } from './texts.ts';

/**
 * Tests the shape alone: 2024-5-1 is refused here, while 2024-13-45 passes and is left for the
 * server to judge.
 */
const ISO_DATE_PATTERN = /^\d{4}-\d{2}-\d{2}$/;

/**
 * The query string is already begun here, so a caller can append further parameters with an
 * ampersand, as the recount does with reclose=1.
 */
const closeTabOf = (date: string) => `/day-close?date=${date}`;

export function ClosedDayPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // A missing parameter becomes an empty string, which fails the pattern and so takes the same
  // path as a malformed date.
  const { date = '' } = useParams();
  const isDate = ISO_DATE_PATTERN.test(date);
  // Hooks must run on every render, so a malformed date disables the query instead of skipping it.
  const day = useQuery({ ...closedDayQuery(date), enabled: isDate });
  // A disabled query has no error, so the malformed date needs its own test. Errors other than
  // NOT_FOUND are not treated as an unclosed day and go on to Loaded.
  const notClosed = !isDate || isApiErrorCode(day.error, 'NOT_FOUND');
  const closeButton = (
    <Button variant="contained" component={Link} to={closeTabOf(date)}>
      {t('dayclose.closeThisDay')}
    </Button>
  );
  return (
    <>
      <PageHeader
        back="/day-close?tab=history"
        title={t('dayclose.detailTitle', { date: isDate ? formatDate(date) : '' })}
        subtitle={!notClosed && day.data && closedByText(day.data)}
      />
      {notClosed ? (
        <EmptyState title={t('dayclose.notClosed')} action={isDate && can('daybook', 'create') && closeButton} />
      ) : (
        <Loaded query={day}>{(close) => <ClosedDay close={close} />}</Loaded>
      )}
    </>
  );
}

/**
 * Mounted only once the closing has loaded, so it can read the fields without guarding against
 * missing data. The summary is the exception and may be absent.
 */
function ClosedDay({ close }: { close: DayClose }) {
  const t = useT();
  const navigate = useNavigate();
  const { can, isOwner } = useCurrentStaffRights();
  const { date, denominations, summary } = close;
  // A closing may hold no denominations. The denominations card is then left out and the count
  // takes the full width on wide screens.
  const byNotes = denominations.length > 0;
  return (
    <>
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: byNotes ? '1fr 1fr' : '1fr' },
          columnGap: 2,
        }}
      >
        <SectionCard
          title={t('dayclose.sec.count')}
          actions={summary?.reclosed && <ToneChip tone="warning" label={t('dayclose.recountedChip')} />}
        >
          <CountFigures count={close} />
          <ClosedDayActions
            date={date}
            onRecount={
              isOwner && can('daybook', 'create') ? () => navigate(`${closeTabOf(date)}&reclose=1`) : undefined
            }
            onReopened={() => navigate(closeTabOf(date))}
          />
        </SectionCard>
        {byNotes && (
          <SectionCard title={t('dayclose.sec.denominations')}>
            <DayCloseTable
              rows={denominations}
              columns={[
                {
                  header: t('dayclose.noteCol'),
                  // Coins are one lump without a face value, so they get a word here and no count
                  // in the next column. A note of 500 reads ₹500.
                  cell: (entry) => (isCoins(entry) ? t('dayclose.coins') : `₹${entry.denomination}`),
                },
                { header: t('dayclose.countCol'), count: (entry) => (isCoins(entry) ? null : entry.count) },
                { header: t('dayclose.amount'), money: denominationAmount },
              ]}
            />
            <Hint sx={{ mt: 1, textAlign: 'right' }}>
              {t('dayclose.countedTotalIs', { amount: formatRupees(close.countedCash) })}
            </Hint>
          </SectionCard>
        )}
      </Box>
      {summary ? <DayCloseSummaryView summary={summary} /> : <EmptyState title={t('dayclose.noSummary')} />}
    </>
  );
}
