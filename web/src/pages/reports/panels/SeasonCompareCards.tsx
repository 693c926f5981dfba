/*
 * Shows two periods side by side with pairs, value and profit, and under them the growth as a
 * percentage. All figures come from the totals of one answer, where the second period has its own
 * keys ending in 2. Missing money figures leave out their line, while missing pairs show as 0.
 */
import type { ReportResult } from '@mirvo/domain/api/reports.ts';
import { formatCount, formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { numberOrZero } from '@mirvo/domain/reports.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { Hint } from '#ui/Hint.tsx';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

const formatMoneyNoPaise = (value: unknown) => formatRupees(numberOrZero(value), 0);

export function SeasonCompareCards({
  answer,
  periodA,
  periodB,
}: {
  answer: ReportResult;
  periodA: string;
  periodB: string;
}) {
  const t = useT();
  // An answer without totals still draws both cards, with 0 pairs and no money lines.
  const totals = answer.totals ?? {};
  // Used for the colour and the text only. Whether to show growth is tested on the raw total,
  // since a missing one has become 0 here and would read as no change.
  const growth = numberOrZero(totals.growthBp);
  const cards = [
    {
      caption: t('reports.season.periodA'),
      period: periodA,
      pairs: totals.pairs,
      value: totals.value,
      profit: totals.profit,
    },
    {
      caption: t('reports.season.periodB'),
      period: periodB,
      pairs: totals.pairs2,
      value: totals.value2,
      profit: totals.profit2,
    },
  ];
  // Only growth below zero takes the alert colour; exactly 0 is shown in the success colour.
  return (
    <>
      <Box sx={{ display: 'grid', gridTemplateColumns: { sm: '1fr 1fr' }, gap: 1.5, mb: 2 }}>
        {cards.map(({ caption, period, pairs, value, profit }) => (
          <Card key={caption} sx={{ ...TABULAR, p: 2 }}>
            <Typography sx={{ fontWeight: 700 }}>{caption}</Typography>
            <Hint>{period}</Hint>
            <Typography sx={{ mt: 1, fontSize: 24, fontWeight: 700 }}>
              {t('footwear.pairs', { count: formatCount(numberOrZero(pairs)) })}
            </Typography>
            {value != null && <Typography sx={{ fontWeight: 600 }}>{formatMoneyNoPaise(value)}</Typography>}
            {profit != null && <Hint>{`${t('reports.col.profit')}: ${formatMoneyNoPaise(profit)}`}</Hint>}
          </Card>
        ))}
      </Box>
      {totals.growthBp != null && (
        <Typography sx={{ mb: 2, fontWeight: 700, color: growth < 0 ? THEME_COLOURS.alert : THEME_COLOURS.success }}>
          {t('reports.season.growth', { pct: formatPercent(growth) })}
        </Typography>
      )}
    </>
  );
}
