/*
 * Shows the incentive leaderboard of one month as a grid of cards, one for each row. The month
 * belongs to the parent and goes into both the picker and the query, so another month loads its
 * own board. Cards keep the order of the rows, while the place drawn on a card comes from its
 * `rank`. Sales, earnings and target progress may be missing from a row, and the card then leaves
 * them out.
 */
import type { IncentiveBoardRow } from '@mirvo/domain/api/incentives.ts';
import EmojiEventsIcon from '@mui/icons-material/EmojiEvents';
import Alert from '@mui/material/Alert';
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatMonthYear, joinParts } from '#ui/format.ts';
import { LabelledProgressBar } from '#ui/LabelledProgressBar.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { wholeRupees } from '#ui/rupees.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { leaderboardQuery } from './api.ts';
import { MonthPicker, type MonthProps } from './MonthPicker.tsx';

/** Gold, silver and bronze. */
const BOARD_PLACE_COLOURS = ['#D9A441', '#A8A8A8', '#B8793F'];

/**
 * The picker stands outside `Loaded`, so the month can still be changed whatever state the query
 * is in.
 */
export function IncentiveLeaderboardTab({ month, onMonth }: MonthProps) {
  const t = useT();
  const board = useQuery(leaderboardQuery(month));
  return (
    <>
      <FilterBar>
        <MonthPicker month={month} onMonth={onMonth} />
        <Typography color="textSecondary">{formatMonthYear(month)}</Typography>
      </FilterBar>
      <Loaded query={board}>
        {({ rows }) => (
          <>
            <CardGrid empty={<EmptyState title={t('incentives.noBoard')} sub={t('incentives.noBoardHelp')} />}>
              {rows.map((row) => (
                <BoardCard key={row.staffId} row={row} />
              ))}
            </CardGrid>
            <Alert severity="info">{t('incentives.boardHelp')}</Alert>
          </>
        )}
      </Loaded>
    </>
  );
}

/**
 * One's own card gets a border and a "you" mark. Progress counts in hundredths of a percent: 7,550
 * reads 76% and 12,000 is capped to read 100%, while the bar is handed the uncapped figure with a
 * total of 10,000.
 */
function BoardCard({ row }: { row: IncentiveBoardRow }) {
  const t = useT();
  const { rank, name, me, pairs, bills, sales, total, targetProgressBp } = row;
  // Ranks count from 1, so rank 1 takes the colour at index 0. Rank 4 and below find none and fall
  // back to the neutral background.
  const bgcolor = BOARD_PLACE_COLOURS[rank - 1] ?? THEME_COLOURS.sizeOut.bg;
  // Compared with null so that earnings of 0 still show. The text appears only beside sales, so a
  // row without `sales` shows neither.
  const earned = total == null ? null : t('incentives.earnedN', { amount: wholeRupees(total) });
  return (
    <Card component="section" aria-label={name} sx={me ? { border: 2, borderColor: THEME_COLOURS.tan } : undefined}>
      <ListRow
        leading={
          <Avatar sx={{ width: 44, height: 44, bgcolor, color: 'text.primary', fontWeight: 700 }}>
            {rank === 1 ? <EmojiEventsIcon titleAccess="1" /> : rank}
          </Avatar>
        }
        title={joinParts(name, me && t('incentives.you'))}
        sub={joinParts(t('footwear.pairs', { count: pairs }), t('incentives.billsN', { count: bills }))}
        {...(sales != null && { right: wholeRupees(sales), rightSub: earned })}
      />
      {targetProgressBp != null && (
        <Box sx={{ px: 2, py: 1.5 }}>
          <LabelledProgressBar
            label={t('incentives.target')}
            right={`${Math.min(100, Math.round(targetProgressBp / 100))}%`}
            value={targetProgressBp}
            total={10_000}
          />
        </Box>
      )}
    </Card>
  );
}
