/*
 * Sums up lost sales over a date range to show what to buy: the total, the size asked for most,
 * and bar cards by reason, article, category and brand. BuyingGuide loads the summary and hands it
 * to GuideFigures only when something was recorded. The cards share BarCard, which sets one scale
 * for its bars, and CountBar, which turns a count into a width. The figures arrive already
 * grouped; nothing here adds them up or orders the groups.
 */
import type { LostSaleSummary } from '@mirvo/domain/api/lostSales.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import { sizeEntries } from '@mirvo/domain/reports.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { STOCK_TONES } from '#topics/footwear/stockTones.ts';
import { joinTexts } from '#topics/print/format.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { lostSaleSummaryQuery } from './api.ts';

/**
 * Caps the article card only; the other cards show every group they are given.
 */
const ARTICLES_SHOWN = 15;

/**
 * The caller owns the range, so picking another one goes up through onRangeChange and comes back
 * as a prop before the query changes.
 */
export function BuyingGuide({ range, onRangeChange }: { range: DateRange; onRangeChange: (range: DateRange) => void }) {
  const t = useT();
  const summary = useQuery(lostSaleSummaryQuery(range));
  return (
    <>
      <FilterBar>
        <DateRangeChips value={range} onChange={onRangeChange} />
      </FilterBar>
      <Loaded query={summary}>
        {(figures) =>
          figures.total > 0 ? (
            <GuideFigures {...figures} />
          ) : (
            <Card>
              <EmptyState title={t('crm.lost.empty')} sub={t('crm.lost.emptyHelp')} />
            </Card>
          )
        }
      </Loaded>
    </>
  );
}

/**
 * Puts the size asked for most first: { 7: 2, 8: 5 } lists size 8 with × 5, then size 7 with × 2.
 * Equal counts keep the order of sizeEntries. The double spaces around the dot survive because
 * CountBar shows the caption with pre-wrap.
 */
function sizesText(sizes: Record<string, number>): string {
  return sizeEntries(sizes)
    .toSorted(([, a], [, b]) => b - a)
    .map(([size, count]) => `${sizeLabel(size)} × ${count}`)
    .join('  ·  ');
}

function GuideFigures({ total, bySize, byReason, byArticle, byCategory, byBrand }: LostSaleSummary) {
  const t = useT();
  const { categoryName } = useLookupMasters();
  // Takes the first size as the one asked for most, so bySize must come with the highest count
  // first. It is undefined when no lost sale had a size, and then both the figure and the size
  // card are left out.
  const [top] = bySize;
  // Sizes that tie with the top count share its highlight. The reason bars are scaled to the total
  // and read as shares, so 4 of 10 fills 40%, while the other cards compare with their own first
  // bar. A category takes its name from the masters first, then from the summary, and only then
  // falls back to the word for other.
  return (
    <>
      <StatGrid>
        <StatCard label={t('crm.lost.asked')} value={formatCount(total)} tone="error" />
        {top && (
          <StatCard
            label={t('crm.lost.topSize')}
            value={sizeLabel(top.size)}
            sub={t('crm.lost.times', { count: top.count })}
          />
        )}
      </StatGrid>
      <Box sx={{ display: 'grid', gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: '1fr 1fr' }, columnGap: 2 }}>
        {top && (
          <SectionCard title={t('crm.lost.bySize')}>
            <ButtonRow>
              {bySize.map(({ size, count }) => (
                <Box
                  key={size}
                  sx={{
                    minWidth: 72,
                    p: 1,
                    borderRadius: 1,
                    textAlign: 'center',
                    ...STOCK_TONES[count === top.count ? 'LOW' : 'OUT'],
                  }}
                >
                  <Typography sx={{ fontSize: 22, fontWeight: 700 }}>{sizeLabel(size)}</Typography>
                  <Typography variant="caption">{t('crm.lost.times', { count })}</Typography>
                </Box>
              ))}
            </ButtonRow>
          </SectionCard>
        )}
        <BarCard
          title={t('crm.lost.byReason')}
          scale={total}
          bars={byReason.map(({ reason, count }) => ({ label: t(`crm.lostReason.${reason}`), count }))}
        />
        <BarCard
          title={t('crm.lost.byArticle')}
          bars={byArticle.slice(0, ARTICLES_SHOWN).map(({ articleNo, articleText, count, sizes }) => ({
            label: joinTexts(' ', articleNo, articleText) || t('crm.lost.anyArticle'),
            count,
            caption: sizesText(sizes),
          }))}
        />
        <BarCard
          title={t('crm.lost.byCategory')}
          bars={byCategory.map(({ categoryId, name, count }) => ({
            label: categoryName(categoryId) || name || t('common.other'),
            count,
          }))}
        />
        <BarCard
          title={t('crm.lost.byBrand')}
          bars={byBrand.map(({ name, count }) => ({ label: name || t('common.other'), count }))}
        />
      </Box>
    </>
  );
}

interface Bar {
  label: string;
  count: number;
  /**
   * Small print under the bar; the article card uses it for the sizes asked for.
   */
  caption?: string;
}

/** Scaled to the first bar unless a scale is given. Nothing shows without bars. */
function BarCard({ title, bars, scale = bars[0]?.count }: { title: string; bars: Bar[]; scale?: number }) {
  // Lets callers pass a group without checking it first, and keeps an empty titled card off the
  // page.
  if (bars.length === 0) return null;
  return (
    <SectionCard title={title}>
      <Stack spacing={1.5}>
        {bars.map((bar, index) => (
          <CountBar key={index} {...bar} scale={scale ?? 1} />
        ))}
      </Stack>
    </SectionCard>
  );
}

function CountBar({ label, count, caption, scale }: Bar & { scale: number }) {
  // A count of 5 on a scale of 20 gives 25%. One of 50 would be 2% and is raised to 4 so that the
  // bar stays visible. The inner maximum prevents a division by zero. There is no upper limit, so
  // the scale has to be at least the largest count, which for a card without a scale means that
  // its first bar is the longest.
  const percent = Math.max(4, (count / Math.max(1, scale)) * 100);
  // The width goes into style rather than sx, which would generate a separate CSS class for each
  // percentage.
  return (
    <div>
      <Typography
        variant="body2"
        sx={{ display: 'flex', justifyContent: 'space-between', gap: 2, overflowWrap: 'anywhere' }}
      >
        <span>{label}</span>
        <strong style={TABULAR}>{count}</strong>
      </Typography>
      <Box sx={{ mt: 0.5, borderRadius: 3, bgcolor: THEME_COLOURS.chipFill }}>
        <Box sx={{ height: 6, borderRadius: 3, bgcolor: 'secondary.main' }} style={{ width: `${percent}%` }} />
      </Box>
      {caption && (
        <Typography variant="caption" color="textSecondary" sx={{ whiteSpace: 'pre-wrap' }}>
          {caption}
        </Typography>
      )}
    </div>
  );
}
