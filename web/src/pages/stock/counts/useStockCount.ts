import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { articleRunQuery } from '#topics/footwear/api.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { merge } from '#ui/merge.ts';
import { shownFigures } from '#ui/shownFigures.ts';
import { useSeesCost } from '../rights.ts';
import { articleGridMaps, changedPairs, stockSetCells, withCounts } from './stockCounts.ts';

const booksOf = (run: ArticleStock) => articleGridMaps(run).books;

export type StockCount = ReturnType<typeof useStockCount>;

/** The counting of one article at one location. */
export function useStockCount(articleId: string, locationId: string | undefined) {
  const seesCost = useSeesCost();
  const query = useQuery({ ...articleRunQuery(articleId, locationId), enabled: locationId !== undefined });
  const run = query.data;
  const maps = articleGridMaps(run ?? { rows: [] });

  // Counts are absolute: typed against a size's books that have changed since, one would undo that sale or receipt.
  const [typed, setTyped] = useState<{ over: GridValue; counts: GridValue; locationId?: string }>();
  // Whoever finds that the wrong location was chosen has still counted these pairs.
  if (typed && run && typed.locationId !== locationId) {
    const counts = merge([typed.over], maps.value, typed.counts) as GridValue;
    setTyped({ over: maps.value, counts, locationId });
  }
  const counts = typed ? (merge([typed.over], typed.counts, maps.value) as GridValue) : maps.value;

  const [typedCost, setCost] = useState<number | null>();
  const cost = typedCost === undefined ? run?.article.cost || null : typedCost;

  return {
    query,
    source: shownFigures(articleRunQuery(articleId, locationId), booksOf, withCounts(maps, counts)),
    maps,
    counts,
    setCounts: (changed: GridValue) => setTyped({ over: maps.value, counts: changed, locationId }),
    seesCost,
    cost: { value: cost, onChange: setCost },
    /** What a save has changed, also when an earlier try did it whose answer was lost: the server then counts none. */
    savedPairs: (pairs: number) => pairs || changedPairs(maps, counts),
    /** Only opening stock carries a cost. */
    changedCells: (opening: boolean) =>
      stockSetCells(maps, counts, opening && seesCost ? (cost ?? undefined) : undefined),
  };
}
