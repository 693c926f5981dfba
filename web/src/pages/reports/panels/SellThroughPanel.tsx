/*
 * Compares, size by size, the share of sales with the share of purchases, or of stock when nothing
 * was bought, and adds a verdict to each. The answer's rows are first turned into one sorted list
 * of sizes, from which the bar scale, the buying lists and the size lines are all taken. The
 * legend and the bars use the same two looks, so their colours cannot drift apart.
 */
import type { ReportResult } from '@mirvo/domain/api/reports.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import { compareSizesChildFirst, numberOrZero } from '@mirvo/domain/reports.ts';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { plainText } from '#platform/plainText.ts';
import { reportEnumLabel, reportSizeLabel } from '#topics/reports/labels.ts';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS, WIDE_SCRIPT, WRAPPING_CHIP } from '#ui/theme.ts';
import { TONE_COLOURS } from '#ui/tones.ts';

/**
 * A verdict not listed here gets the accent colours in VerdictChip. Partial makes the compiler
 * treat a lookup as possibly undefined, so that fallback has to stay.
 */
const SELL_THROUGH_VERDICT_COLOURS: Partial<Record<string, { bg: string; fg: string }>> = {
  BUY_MORE: TONE_COLOURS.success,
  BUY_FEWER: TONE_COLOURS.error,
  NO_SALES: TONE_COLOURS.default,
};

const SOLD = { bgcolor: THEME_COLOURS.tan };
const SUPPLY = { bgcolor: '#EAD9C8', border: `2px solid ${THEME_COLOURS.brown}` };
/**
 * The three columns hold the size, the bars and the verdict. The nested rule widens the verdict
 * column for some scripts and restates the sm value too, because its xs value applies from zero
 * width upwards.
 */
const SIZE_LINE = {
  display: 'grid',
  gridTemplateColumns: { xs: '40px 1fr 84px', sm: '56px 1fr 120px' },
  [`&${WIDE_SCRIPT}`]: { gridTemplateColumns: { xs: '40px 1fr 108px', sm: '56px 1fr 120px' } },
  alignItems: 'center',
  gap: 1,
  py: 1.25,
  borderTop: 1,
  borderColor: 'divider',
};

/**
 * A hundred basis points make one percent: 1249 gives 12% and 1250, rounded up from 12.5, gives
 * 13%.
 */
const formatBpWholePercent = (bp: number) => `${Math.round(bp / 100)}%`;

function VerdictChip({ verdict }: { verdict: string }) {
  const { bg, fg } = SELL_THROUGH_VERDICT_COLOURS[verdict] ?? TONE_COLOURS.accent;
  return (
    <Chip
      size="small"
      label={reportEnumLabel('verdict', verdict)}
      sx={{
        ...WRAPPING_CHIP,
        justifySelf: 'end',
        minWidth: { xs: 76, sm: 92 },
        fontWeight: 700,
        bgcolor: bg,
        color: fg,
      }}
    />
  );
}

/**
 * The scale is the share that fills the track and must be above zero. On a scale of 6000 a share
 * of 3000 is 50% wide, while 50 would come to 0.8% and is raised to 2% to stay visible. A share of
 * 0 leaves the track empty, so it cannot be taken for a small one.
 */
function ShareBar({ share, scale, look }: { share: number; scale: number; look: object }) {
  return (
    <Box sx={{ height: 12, mb: 0.5, borderRadius: 6, bgcolor: 'background.default' }}>
      {share > 0 && (
        <Box
          sx={{ height: 12, borderRadius: 6, ...look }}
          style={{ width: `${Math.max(2, (100 * share) / scale)}%` }}
        />
      )}
    </Box>
  );
}

/**
 * An empty list renders nothing, so the lead never stands alone without sizes.
 */
function SizeList({ lead, sizes, color }: { lead: string; sizes: readonly string[]; color?: string }) {
  return (
    sizes.length > 0 && (
      <Typography sx={{ color }}>
        <b>{lead}</b> {sizes.join(', ')}
      </Typography>
    )
  );
}

export function SellThroughPanel({ answer: { rows, totals, meta } }: { answer: ReportResult }) {
  const t = useT();
  // The return comes after useT because hooks must run in the same order on every render.
  if (rows.length === 0) return null;
  // Settles both which share the second bar shows and how the legend names it, so the two agree. A
  // missing total counts as nothing bought.
  const boughtAny = numberOrZero(totals?.bought) !== 0;
  // The original row is kept beside the derived fields, because the caption under the bars reads
  // further figures from it.
  const sizes = rows
    .map((row) => ({
      row,
      size: plainText(row.size),
      verdict: plainText(row.verdict),
      sold: numberOrZero(row.saleShareBp),
      supply: numberOrZero(boughtAny ? row.buyShareBp : row.stockShareBp),
    }))
    .toSorted((a, b) => compareSizesChildFirst(a.size, b.size));
  // One scale for all bars makes them comparable across sizes. With sold shares of 4000 and 2000
  // and a largest supply share of 5000, the bars are 80%, 40% and 100% wide. The 1 prevents a
  // division by zero when all shares are 0.
  const scale = Math.max(1, ...sizes.flatMap(({ sold, supply }) => [sold, supply]));
  // Filters the sorted list, so the sizes to buy more or fewer of appear in the same order as the
  // lines below. The best sizes keep the order they have in meta.
  const judged = (wanted: string) => sizes.filter(({ verdict }) => verdict === wanted).map(({ size }) => size);
  const legend = [
    { look: SOLD, text: t('reports.sellThrough.soldShare') },
    { look: SUPPLY, text: t(boughtAny ? 'reports.sellThrough.boughtShare' : 'reports.sellThrough.stockShare') },
  ];

  // Each line is keyed by its size, so a size should occur once in the answer. Days of cover are
  // added to the caption only when the row has them; 0 days still counts as a value.
  return (
    <SectionCard title={t('reports.sellThrough.title')}>
      <Hint spaced>{t('reports.sellThrough.help')}</Hint>
      <SizeList lead={t('reports.sellThrough.best')} sizes={Array.isArray(meta.best) ? meta.best : []} />
      <SizeList lead={t('reports.sellThrough.buyMoreOf')} sizes={judged('BUY_MORE')} color={THEME_COLOURS.success} />
      <SizeList lead={t('reports.sellThrough.buyFewerOf')} sizes={judged('BUY_FEWER')} color={THEME_COLOURS.alert} />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 3, my: 1.5, fontSize: 13 }}>
        {legend.map(({ look, text }) => (
          <span key={text}>
            <Box
              component="span"
              sx={{ display: 'inline-block', width: 22, height: 12, mr: 0.75, mb: '-1px', borderRadius: 6, ...look }}
            />
            {text}
          </span>
        ))}
      </Box>
      {sizes.map(({ row, size, verdict, sold, supply }) => (
        <Box key={size} sx={SIZE_LINE}>
          <Typography
            sx={{ fontSize: size === 'FREE' ? 13 : 20, fontWeight: 700, lineHeight: 1.2, overflowWrap: 'anywhere' }}
          >
            {reportSizeLabel(size)}
          </Typography>
          <div>
            <ShareBar share={sold} scale={scale} look={SOLD} />
            <ShareBar share={supply} scale={scale} look={SUPPLY} />
            <Typography variant="caption" component="div" color="textSecondary">
              {joinParts(
                t('reports.sellThrough.line', {
                  sold: formatBpWholePercent(sold),
                  // The bar may be of the stock.
                  supply: formatBpWholePercent(numberOrZero(row.buyShareBp)),
                  pairs: formatCount(numberOrZero(row.sold)),
                  stock: formatCount(numberOrZero(row.stock)),
                }),
                row.coverDays != null && t('reports.sellThrough.cover', { count: numberOrZero(row.coverDays) }),
              )}
            </Typography>
          </div>
          <VerdictChip verdict={verdict} />
        </Box>
      ))}
    </SectionCard>
  );
}
