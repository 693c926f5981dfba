/*
 * Shows, for each article and colour, how much stock makes up full sets and how many pairs are
 * left over as cut sizes. The page owns the show-all switch and the query; the loaded answer goes
 * to the card list, which draws the overall totals and one card per row. Each card shows its stock
 * by size and ends with the actions for that lot. The figures all come from the answer and are not
 * worked out here.
 */
import type { CutSizeRow, CutSizes } from '@mirvo/domain/api/wholesale/cartons.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { SizeRunStrip } from '#topics/footwear/SizeRunStrip.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { articleAndColour } from '../kit/text.tsx';
import { LeftOverStrip, LotActions } from './LotActions.tsx';

export function CutSizesPage() {
  const t = useT();
  // The switch value is an argument of the query, so flipping it asks the server for another set
  // of rows and does not filter those already loaded.
  const [all, setAll] = useState(false);
  const cutSizes = useQuery(wholesaleQueries.cutSizes(all));
  return (
    <WholesaleFrame>
      <PageHeader title={t('wholesale.cut.title')} subtitle={t('wholesale.cut.sub')} />
      <FilterBar>
        <SwitchField label={t('wholesale.cut.showAll')} value={all} onChange={setAll} />
      </FilterBar>
      <WholesaleLoaded query={cutSizes}>{(answer) => <CutSizeCards {...answer} />}</WholesaleLoaded>
    </WholesaleFrame>
  );
}

/**
 * Without rows the totals are left out too, and only the empty state is shown. An article can
 * appear once per colour, so the card key joins article id and colour; the id alone would clash.
 */
function CutSizeCards({ rows, totals }: CutSizes) {
  const t = useT();
  if (rows.length === 0) return <EmptyState title={t('wholesale.cut.none')} sub={t('wholesale.cut.noneSub')} />;
  return (
    <>
      <StatGrid>
        <StatCard label={t('wholesale.cut.fullSets')} value={formatCount(totals.looseSets)} tone="success" />
        <StatCard
          label={t('wholesale.cut.leftPairs')}
          value={formatCount(totals.cutPairs)}
          tone={totals.cutPairs > 0 ? 'error' : 'default'}
        />
      </StatGrid>
      <CardGrid paged columns={{ md: 2 }}>
        {rows.map((row) => (
          <CutSizeCard key={`${row.articleId} ${row.colour}`} row={row} />
        ))}
      </CardGrid>
    </>
  );
}

/**
 * The actions are offered on every card, but the left-over warning, its value and the strip
 * beneath it appear only when cutPairs is above 0. A ratio without a name is written out from its
 * pairs, so 1, 2, 2, 1 reads 1-2-2-1.
 */
function CutSizeCard({ row }: { row: CutSizeRow }) {
  const t = useT();
  const { looseSets, cartons, cutPairs } = row;
  // With no cartons this is false, so the stock line carries no text about sealed ones.
  const sealed = cartons > 0 && t('wholesale.cut.sealed', { count: cartons });
  return (
    <Card sx={{ p: 2 }}>
      <Stack spacing={1}>
        <Box sx={{ display: 'flex', justifyContent: 'space-between', gap: 2 }}>
          <div>
            <b>{articleAndColour(row)}</b>
            <Hint>{joinParts(row.name, row.ratioName ?? row.ratio.pairs.join('-'))}</Hint>
          </div>
          <Box sx={{ textAlign: 'right' }}>
            <Hint>{t('wholesale.cut.fullSets')}</Hint>
            <Typography variant="h5" component="p" color={looseSets > 0 ? 'success' : 'textSecondary'}>
              {looseSets}
            </Typography>
          </Box>
        </Box>
        <Hint>{joinParts(t('wholesale.cut.stock'), pairsText(row.totalPairs), sealed)}</Hint>
        <SizeRunStrip showQty sizes={row.sizes} stock={row.stock} />
        {cutPairs > 0 && (
          <>
            <Hint>
              <Verdict bad>
                {joinParts(t('wholesale.cut.leftOver'), pairsText(cutPairs), formatRupees(row.cutValue, 0))}
              </Verdict>
            </Hint>
            <LeftOverStrip row={row} />
          </>
        )}
        <LotActions row={row} />
      </Stack>
    </Card>
  );
}
