/*
 * Shows the key numbers of an article as cards: pairs in stock, the price, pairs kept apart and
 * the value at cost. The last two appear only when there is something to show, and the value also
 * needs the right to see cost.
 */
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { clearancePriceOf } from '#topics/footwear/articles.ts';
import { joinParts } from '#ui/format.ts';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { useSeesCost } from '../rights.ts';

/**
 * Adds up one kind of pair over all colours and sizes of the run, so the result covers whatever
 * location the run was fetched for.
 */
export function pairsIn({ rows }: ArticleStock, kind: 'damaged' | 'seconds' | 'oldMrpQty'): number {
  return sumOf(rows, (row) => sumOf(row.cells, (cell) => cell[kind]));
}

export function ArticleFigures({ run }: { run: ArticleStock }) {
  const t = useT();
  const seesCost = useSeesCost();
  const { mrp, cost, stockQty } = run.article;
  // When there is one it takes the main place on the price card, and the MRP moves to the line
  // below.
  const clearancePrice = clearancePriceOf(run.article);
  // Counts rows, not missing sizes: a row lacking three sizes adds 1.
  const broken = run.rows.filter((row) => row.broken).length;
  // Gives false instead of "0", so a kind without pairs is not named.
  const apart = (kind: 'damaged' | 'seconds') =>
    pairsIn(run, kind) > 0 && `${t(`footwear.marks.${kind}`)} ${pairsIn(run, kind)}`;
  const keptApart = joinParts(apart('damaged'), apart('seconds'));

  return (
    <StatGrid>
      <StatCard
        label={t('stock.detail.inStock')}
        value={t('footwear.pairs', { count: run.total })}
        sub={broken > 0 && t('stock.detail.brokenColours', { count: broken })}
        tone={broken > 0 ? 'error' : 'default'}
      />
      <StatCard
        label={t(clearancePrice ? 'stock.detail.clearancePrice' : 'footwear.mrp')}
        value={formatRupees(clearancePrice ?? mrp, 0)}
        sub={clearancePrice && `${t('footwear.mrp')} ${formatRupees(mrp, 0)}`}
        tone="accent"
      />
      {keptApart && <StatCard label={t('stock.detail.notSellable')} value={keptApart} />}
      {seesCost && cost ? (
        <StatCard
          label={t('stock.detail.stockValue')}
          value={formatRupees(cost * Math.max(0, stockQty), 0)}
          sub={t('stock.detail.atCost')}
        />
      ) : null}
    </StatGrid>
  );
}
