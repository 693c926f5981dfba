/*
 * Shows the two alert lists whose entries are one colour of one article: runs with missing sizes
 * and runs with sizes that are low. Each tab fetches its own list and says how one entry becomes a
 * card. The shared list takes care of loading, the empty state, paging and the legend, and the
 * shared card draws the strip of sizes with a foot line.
 */
import type { ColourRun, StockAlertsQuery } from '@mirvo/domain/api/stock.ts';
import Box from '@mui/material/Box';
import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { ColourName } from '#topics/footwear/ColourName.tsx';
import { SizeRunStrip } from '#topics/footwear/SizeRunStrip.tsx';
import { StockLegend } from '#topics/footwear/StockLegend.tsx';
import { MARK_COLOUR } from '#topics/footwear/stockTones.ts';
import { CardGrid } from '#ui/CardGrid.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { brokenRunsQuery, lowStockQuery } from '../api.ts';
import { ArticleCard } from '../ArticleCard.tsx';

/**
 * One article can be listed in several colours, so its id alone would not be a unique key.
 */
const keyOf = ({ articleId, colour }: ColourRun) => `${articleId} ${colour}`;

/**
 * The strip marks only the sizes in `missingCore`, while the foot line names all those in
 * `missing`.
 */
export function BrokenRunsTab({ filter }: { filter: StockAlertsQuery }) {
  const t = useT();
  const query = useQuery(brokenRunsQuery(filter));
  return (
    <RunList query={query} none={t('stock.alerts.noBroken')} help={t('stock.alerts.brokenHelp')}>
      {(run) => (
        <StockAlertCard
          key={keyOf(run)}
          run={run}
          mark={run.missingCore}
          figure={t('footwear.pairs', { count: run.remaining })}
        >
          <Box component="b" sx={{ color: MARK_COLOUR }}>
            {t('footwear.missing', { sizes: run.missing.join(', ') })}
          </Box>
          {run.lastSoldOn && ` · ${t('stock.alerts.lastSold', { date: formatDate(run.lastSoldOn) })}`}
        </StockAlertCard>
      )}
    </RunList>
  );
}

/**
 * Hands the strip the limit `lowAt` rather than a list of marked sizes; the figure counts the
 * entries of `low`, so ['6', '9'] gives 2.
 */
export function LowStockTab({ filter }: { filter: StockAlertsQuery }) {
  const t = useT();
  const query = useQuery(lowStockQuery(filter));
  return (
    <RunList query={query} none={t('stock.alerts.noLow')} help={t('stock.alerts.lowHelp')}>
      {(run) => (
        <StockAlertCard
          key={keyOf(run)}
          run={run}
          lowAt={run.lowAt}
          figure={t('stock.alerts.lowSizes', { count: run.low.length })}
        >
          {t('stock.alerts.lowList', { sizes: run.low.join(', ') })}
        </StockAlertCard>
      )}
    </RunList>
  );
}

interface RunListProps<Run> {
  query: UseQueryResult<Run[]>;
  none: string;
  help: string;
  /**
   * Passed straight to `map`, so the element it returns has to carry its own key.
   */
  children: (run: Run) => ReactNode;
}

/**
 * Generic because the two queries return different kinds of run; nothing here reads a run's
 * fields. The help text is shown in either case, below the title when the list is empty and above
 * the cards otherwise.
 */
function RunList<Run>({ query, none, help, children }: RunListProps<Run>) {
  return (
    <Loaded query={query}>
      {(runs) =>
        runs.length === 0 ? (
          <EmptyState title={none} sub={help} />
        ) : (
          <>
            <Hint spaced>{help}</Hint>
            <CardGrid paged columns={{ md: 2 }}>
              {runs.map(children)}
            </CardGrid>
            <StockLegend />
          </>
        )
      }
    </Loaded>
  );
}

interface CardProps {
  run: ColourRun;
  figure: string;
  /**
   * The low stock tab sets this one and the broken runs tab sets `mark`; the strip gets undefined
   * for the other.
   */
  lowAt?: number;
  mark?: string[];
  /** The foot line. */
  children: ReactNode;
}

function StockAlertCard({ run, figure, lowAt, mark, children }: CardProps) {
  return (
    <ArticleCard article={run} figure={figure} sub={<ColourName colour={run.colour} />}>
      <SizeRunStrip showQty sizes={run.sizes} stock={run.stock} lowAt={lowAt} mark={mark} />
      <Hint>{children}</Hint>
    </ArticleCard>
  );
}
