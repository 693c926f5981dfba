/*
 * Lists articles that have not sold for long, grouped into bands of idle days that the chips can
 * narrow down. The tab fetches the list for the page's filter and shows either an empty state or
 * the list. The list holds the chosen band and derives the chips, the totals and the cards from
 * the same items, and each card can open the clearance dialog for its article. Money at cost is
 * shown only to staff who may see it.
 */
import type { AgeingItem, StockAlertsQuery } from '@mirvo/domain/api/stock.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ArticleStatusChip } from '#topics/footwear/ArticleStatusChip.tsx';
import { MARK_COLOUR } from '#topics/footwear/stockTones.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { ageingQuery } from '../api.ts';
import { ArticleCard, CardLine } from '../ArticleCard.tsx';
import { ClearanceDialog } from '../ClearanceDialog.tsx';
import { useSeesCost } from '../rights.ts';

/**
 * Stands for no band at all. It relies on no item having bucket 0, as then the lookup below would
 * find that band instead of falling back to all items.
 */
const ALL_BANDS = 0;
/** More idle days than this are no count, but stand for "never sold". */
const NEVER_SOLD_DAYS = 9000;

export function DeadStockTab({ filter }: { filter: StockAlertsQuery }) {
  const t = useT();
  const query = useQuery(ageingQuery(filter));
  // Shared by the empty state and the filled list, so the way to the dead stock page is there in
  // both cases.
  const toMarkdown = (
    <Button variant="outlined" component={Link} to="/stock/dead">
      {t('stock.alerts.openDead')}
    </Button>
  );
  return (
    <Loaded query={query}>
      {(items) =>
        items.length === 0 ? (
          <EmptyState title={t('stock.alerts.noDead')} sub={t('stock.alerts.deadHelp')} action={toMarkdown} />
        ) : (
          <>
            <ButtonRow sx={{ mb: 2 }}>
              <Hint sx={{ flexGrow: 1 }}>{t('stock.alerts.deadHelp')}</Hint>
              {toMarkdown}
            </ButtonRow>
            <AgeingList items={items} />
          </>
        )
      }
    </Loaded>
  );
}

/**
 * Mounted only while there are items, so a chosen band is forgotten once the list runs empty.
 */
function AgeingList({ items }: { items: AgeingItem[] }) {
  const t = useT();
  const seesCost = useSeesCost();
  const [band, setBand] = useState(ALL_BANDS);
  const bands = Map.groupBy(items, (item) => item.bucket);
  // A band can vanish when the items are fetched again. Then all items are shown, and the chips
  // fall back to "all" by the same test; the state keeps the old number, so the band is chosen
  // again if it returns.
  const shown = bands.get(band) ?? items;
  // A group has at least one item, so the last one can lend its `bucketDays` to the label. The
  // label fits the whole chip only if all items of a bucket agree on it. Groups come in order of
  // first appearance, hence the sort by bucket.
  const chips = Array.from(bands, ([value, inBand]) => ({
    value,
    label: t('stock.alerts.daysPlus', { days: inBand.at(-1)?.bucketDays }),
    count: inBand.length,
  })).toSorted((a, b) => a.value - b.value);
  // An item without a value at cost counts as 0. The sum is made for everyone but shown only with
  // the right to see cost.
  const value = formatRupees(
    sumOf(shown, (item) => item.valueAtCost ?? 0),
    0,
  );

  return (
    <>
      <FilterChips
        value={bands.has(band) ? band : ALL_BANDS}
        onChange={setBand}
        options={[{ value: ALL_BANDS, label: t('common.all'), count: items.length }, ...chips]}
      />
      <Typography variant="subtitle2" sx={{ mb: 1 }}>
        {joinParts(
          t('stock.alerts.deadTotal', { count: sumOf(shown, (item) => item.qty) }),
          seesCost && t('stock.alerts.deadValue', { value }),
        )}
      </Typography>
      <CardGrid paged columns={{ md: 2 }}>
        {shown.map((item) => (
          <AgeingCard key={item.articleId} item={item} />
        ))}
      </CardGrid>
    </>
  );
}

function AgeingCard({ item }: { item: AgeingItem }) {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  const { brandName, categoryName } = useLookupMasters();
  // The dialog exists only while this is true, so each opening starts afresh. It gets the
  // article's id as `id`, which an ageing item carries as `articleId`.
  const [clearing, setClearing] = useState(false);
  const { status, idleDays, valueAtCost, lastSoldOn } = item;
  // Past the limit the band's own days are shown instead: with 9001 idle days and `bucketDays` of
  // 90 the card says 90, while 9000 is still shown as it is.
  const idle = t('stock.alerts.idle', { count: idleDays > NEVER_SOLD_DAYS ? item.bucketDays : idleDays });
  // A value of 0 is left out just like a missing one.
  const atCost =
    special('seeCost') && valueAtCost ? t('stock.alerts.deadValue', { value: formatRupees(valueAtCost, 0) }) : null;

  return (
    <>
      <ArticleCard
        article={item}
        sub={joinParts(brandName(item.brandId), categoryName(item.categoryId), item.season)}
        figure={
          <TwoLines
            main={<span style={{ color: MARK_COLOUR }}>{idle}</span>}
            sub={t('footwear.pairs', { count: item.qty })}
          />
        }
        action={
          status === 'ACTIVE' &&
          can('stock', 'edit') && (
            <Button size="small" onClick={() => setClearing(true)}>
              {t('stock.clearance.move')}
            </Button>
          )
        }
      >
        <CardLine>
          {joinParts(`${t('footwear.mrp')} ${formatRupees(item.mrp, 0)}`, atCost)}
          {status !== 'ACTIVE' && <ArticleStatusChip status={status} />}
          {lastSoldOn && <Hint>{t('stock.alerts.lastSold', { date: formatDate(lastSoldOn) })}</Hint>}
        </CardLine>
      </ArticleCard>
      {clearing && <ClearanceDialog article={{ ...item, id: item.articleId }} onClose={() => setClearing(false)} />}
    </>
  );
}
