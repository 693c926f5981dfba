/*
 * Connects a stock count to the grid of sizes and colours, where the pairs are typed.
 */
import type { ArticleStock, VariantRecord } from '@mirvo/domain/api/articles.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { t, useT } from '#platform/messages.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import type { StockCount } from './useStockCount.ts';

interface Props {
  run: ArticleStock;
  count: StockCount;
  /** Offers to fill a row by set. */
  withSets: boolean;
  /**
   * Shows the booked pairs as hints beside the fields.
   */
  withBooks: boolean;
  scanned?: VariantRecord;
}

/**
 * A scanned variant decides where the focus goes. Without one, the grid takes focus only on wide
 * screens.
 */
export function CountGrid({ run, count: { maps, counts, setCounts }, withSets, withBooks, scanned }: Props) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { ratiosFor } = useLookupMasters();
  return (
    <SizeColourGrid
      sizes={run.sizes}
      rows={maps.rows}
      blocked={maps.blocked}
      value={counts}
      onChange={setCounts}
      hints={withBooks ? maps.books : undefined}
      hintLabel={t('stock.set.hint')}
      ratios={withSets ? ratiosFor(run.article.sizeScaleId) : []}
      autoFocus={scanned ?? !narrow}
    />
  );
}

/**
 * A plain function and not a component, so it uses the imported t instead of the hook.
 */
export const saveSizesLabel = (count: number) => (count > 0 ? t('stock.set.save', { count }) : t('common.save'));
