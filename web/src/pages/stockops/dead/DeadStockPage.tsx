/*
 * Shows dead stock as cards under two tabs, one grouped by how long articles have been idle and
 * one by the season they were left over from. Each tab runs its own query, derives its visible
 * rows from the answer, and hands the same rows and the same set of ticks to DeadStockCards and to
 * ClearanceBar, so what is ticked on a card is what the bar works with. The bar also gets rowsNow,
 * which reads the tab's query again when called. The tab, the article choice and the age bucket go
 * through the address hooks, while the ticks are plain component state.
 */
import type { DeadStockEntry } from '@mirvo/domain/api/stockops.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { articleLink } from '#topics/footwear/articles.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { useAddressChoice, useAddressFilter } from '#ui/address.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { DEAD_STOCK, deadStockQuery, LEFTOVER, leftoverQuery } from '../api.ts';
import { ArticleChoiceBar } from '../kit/ArticleChoiceBar.tsx';
import { ItemCard } from '../kit/cards.tsx';
import { NO_ARTICLE_CHOICE } from '../kit/filters.ts';
import { useTicks, type Ticks } from '../kit/hooks.ts';
import { ChipLine, pillStyle, StockToolChips } from '../kit/StockToolChips.tsx';
import { formatBpOneDecimal, useCostText } from '../kit/texts.ts';
import { ClearanceBar } from './ClearanceBar.tsx';
import { DeadStockRow } from './DeadStockRow.tsx';

/**
 * Used twice in the age tab: as the statuses accepted from the address and as the options of the
 * status select. Keeping one list stops the two from drifting apart.
 */
const STATUSES = ['ACTIVE', 'CLEARANCE'] as const;

export function DeadStockPage() {
  const t = useT();
  const [tab, setTab] = useAddressChoice('tab', ['age', 'season'] as const, 'age');
  // Registered here rather than in a tab, with both query keys, so a changed article also reaches
  // the list of the tab that is not on screen.
  useInvalidateOnSocketEvents({ 'article.changed': [DEAD_STOCK, LEFTOVER] });
  return (
    <>
      <PageHeader title={t('stockops.dead.title')} subtitle={t('stockops.dead.subtitle')} back="/stock/alerts" />
      <StockToolChips here="dead" />
      <TabBar
        value={tab}
        onChange={setTab}
        options={[
          { value: 'age', label: t('stockops.dead.tabAge') },
          { value: 'season', label: t('stockops.dead.tabSeason') },
        ]}
      />
      {tab === 'age' ? <ByAgeTab /> : <LeftoverTab />}
    </>
  );
}

/**
 * Both tabs draw their rows through this grid. Ticks are kept under articleId, the same value that
 * keys the card, so an article stays ticked when the rows are filtered or reordered.
 */
function DeadStockCards({ rows, ticks }: { rows: DeadStockEntry[]; ticks: Ticks }) {
  // Without the edit right the choice passed to ItemCard is false, which leaves the tick box out
  // and keeps the card as a plain link.
  const mayEdit = useCurrentStaffRights().can('stock', 'edit');
  return (
    <CardGrid paged columns={{ md: 2, xl: 3 }}>
      {rows.map((row) => (
        <ItemCard key={row.articleId} to={articleLink(row.articleId)} choice={mayEdit && ticks.choice(row.articleId)}>
          <DeadStockRow row={row} />
        </ItemCard>
      ))}
    </CardGrid>
  );
}

/**
 * The bucket chips and the ladder hint come from the loaded answer, the cards from the filtered
 * rows. A band whose valueAtCost is 0 is passed to costText as null, so its chip carries no cost
 * text. Ladder steps are in basis points: a percentBp of 1250 reads as 12.5%. The ticks live in
 * this component, so switching to the other tab discards them.
 */
function ByAgeTab() {
  const t = useT();
  const costText = useCostText();
  // The bucket is split from the rest because it only narrows rows that are already loaded, while
  // the remaining fields form the choice given to the query. Both the chips and ArticleChoiceBar
  // send patches with just the fields they change.
  const [{ bucket, ...choice }, setFilter] = useAddressFilter(
    { ...NO_ARTICLE_CHOICE, bucket: 0 },
    { status: STATUSES },
  );
  // Kept in a variable so that the list and the later rowsNow read use the same choice. rowsNow
  // returns the rows of that whole choice, without the bucket filter.
  const query = deadStockQuery(choice);
  const list = useQuery(query);
  const ticks = useTicks();
  // Bucket 0 stands for all. A row without a bucket counts as bucket 1, so it shows under chips 0
  // and 1 but not under chip 2. Until data arrives the list is empty, which ClearanceBar has to
  // accept since it is drawn outside Loaded.
  const rows = list.data?.rows.filter((row) => bucket === 0 || (row.bucket ?? 1) === bucket) ?? [];
  // The chip is marked as pressed for screen readers by the same comparison that picks its style,
  // so the two cannot disagree.
  const chip = (value: number, label: string) => (
    <Chip
      key={value}
      label={label}
      variant="outlined"
      aria-pressed={value === bucket}
      sx={pillStyle(value === bucket)}
      onClick={() => setFilter({ bucket: value })}
    />
  );

  return (
    <>
      <ArticleChoiceBar value={choice} onChange={setFilter} statuses={STATUSES} />
      <Loaded query={list}>
        {({ buckets, ladder, brokenExtraBp, ageBuckets }) => (
          <>
            <ChipLine>
              {chip(0, t('common.all'))}
              {buckets.map((band) =>
                chip(
                  band.bucket,
                  joinParts(
                    t('stockops.dead.bucket', { count: band.days }),
                    pairsText(band.pairs),
                    costText(band.valueAtCost || null),
                  ),
                ),
              )}
            </ChipLine>
            {ladder.length > 0 && (
              <Hint spaced>
                {t('stockops.dead.ladder')}:{' '}
                {joinParts(
                  ...ladder.map(({ days, percentBp }) =>
                    t('stockops.dead.ladderStep', { days, pct: formatBpOneDecimal(percentBp) }),
                  ),
                  brokenExtraBp > 0 && t('stockops.dead.brokenExtra', { pct: formatBpOneDecimal(brokenExtraBp) }),
                )}
              </Hint>
            )}
            {rows.length === 0 && (
              <EmptyState
                title={t('stockops.dead.none')}
                sub={bucket === 0 && t('stockops.dead.noneHelp', { days: ageBuckets[0] })}
              />
            )}
            <DeadStockCards rows={rows} ticks={ticks} />
          </>
        )}
      </Loaded>
      <ClearanceBar rows={rows} ticks={ticks} rowsNow={async () => (await readAgain(query)).rows} />
    </>
  );
}

/**
 * Follows the same pattern as the age tab with no filter. One set of ticks spans all season
 * sections, and ClearanceBar gets the rows of every section joined into one list, so a selection
 * may cross seasons.
 */
function LeftoverTab() {
  const t = useT();
  const costText = useCostText();
  const list = useQuery(leftoverQuery);
  const ticks = useTicks();
  // Seasons without rows are dropped first, so no empty section is drawn and the empty state also
  // appears when the server lists seasons that have nothing left.
  const seasons = list.data?.seasons.filter((season) => season.rows.length > 0) ?? [];

  return (
    <>
      <ButtonRow sx={{ mb: 2 }}>
        <Hint>{t('stockops.dead.seasonHelp')}</Hint>
        <Button component={Link} to="/stock/seasons">
          {t('stockops.tools.seasons')}
        </Button>
      </ButtonRow>
      <Loaded query={list}>
        {() =>
          seasons.length === 0 ? (
            <EmptyState title={t('stockops.dead.noLeftover')} sub={t('stockops.dead.noLeftoverHelp')} />
          ) : (
            seasons.map(({ season, ended, daysSinceEnd, articles, pairs, valueAtCost, rows }) => (
              <SectionCard
                key={season.id}
                title={season.name}
                actions={<b>{joinParts(pairsText(pairs), costText(valueAtCost))}</b>}
              >
                <Alert severity={ended ? 'warning' : 'info'} sx={{ mb: 1.5 }}>
                  {joinParts(
                    t(ended ? 'stockops.dead.endedAgo' : 'stockops.dead.stillOn', {
                      date: formatDate(season.endDate),
                      count: daysSinceEnd,
                    }),
                    t('stockops.dead.articlesN', { count: articles, pairs }),
                  )}
                </Alert>
                <DeadStockCards rows={rows} ticks={ticks} />
              </SectionCard>
            ))
          )
        }
      </Loaded>
      <ClearanceBar
        rows={seasons.flatMap((season) => season.rows)}
        ticks={ticks}
        rowsNow={async () => (await readAgain(leftoverQuery)).seasons.flatMap((season) => season.rows)}
      />
    </>
  );
}
