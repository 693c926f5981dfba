import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { articleRunQuery } from '#topics/footwear/api.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { isSame, merge } from '#ui/merge.ts';
import { useShownFigures } from '#ui/shownFigures.ts';
import { useSeesCost } from '../rights.ts';
import { articleGridMaps, changedPairs, stockSetCells, withCounts } from './stockCounts.ts';

const booksOf = (run: ArticleStock) => articleGridMaps(run).books;

interface Entry {
  locationId: string | undefined;
  /** What the books said there. */
  over: GridValue;
  counts: GridValue;
  /** The cells that were typed in, also with what the books said. */
  entered: GridValue;
}

/** A figure that was as in the books follows them, but not to another location. */
const typedAt = (locationId: string | undefined, entry: Entry): Pick<Entry, 'over' | 'counts'> =>
  entry.locationId === locationId ? entry : { over: {}, counts: entry.entered };

export type StockCount = ReturnType<typeof useStockCount>;

/** The counting of one article at one location. */
export function useStockCount(articleId: string, locationId: string | undefined) {
  const seesCost = useSeesCost();
  const query = useQuery({ ...articleRunQuery(articleId, locationId), enabled: locationId !== undefined });
  const run = query.data;
  const maps = articleGridMaps(run ?? { rows: [] });

  // What was typed stays, also when the books move or another location is chosen. The other sizes follow the books.
  const [entry, setEntry] = useState<Entry>();
  const typed = entry && typedAt(locationId, entry);
  const counts = typed ? (merge([typed.over], typed.counts, maps.value, true) as GridValue) : maps.value;
  const begun = typed !== undefined && !isSame(typed.over, typed.counts);
  const source = useShownFigures(articleRunQuery(articleId, locationId), booksOf, begun, withCounts(maps, counts));

  /** What is in the books is no longer typed. What was typed since the press is. */
  const settle = () => setEntry((now) => now && { ...now, locationId, over: counts, entered: {} });

  const [typedCost, setCost] = useState<number | null>();
  const cost = typedCost === undefined ? run?.article.cost || null : typedCost;

  return {
    query,
    source: {
      async look(retrying: boolean) {
        const isUnchanged = await source.look(retrying);
        // The lost attempt may have saved them, before a sale that they would undo.
        if (retrying && !isUnchanged) settle();
        return isUnchanged;
      },
      saved() {
        source.saved();
        settle();
      },
    },
    maps,
    counts,
    setCounts(changed: GridValue, cells: GridValue) {
      const entered = merge([{}], entry?.entered, cells) as GridValue;
      setEntry({ locationId, over: maps.value, counts: changed, entered });
    },
    seesCost,
    cost: { value: cost, onChange: setCost },
    /** What a save has changed, also when an earlier try did it whose answer was lost: the server then counts none. */
    savedPairs: (pairs: number) => pairs || changedPairs(maps, counts),
    /** Only opening stock carries a cost. */
    changedCells: (opening: boolean) =>
      stockSetCells(maps, counts, opening && seesCost ? (cost ?? undefined) : undefined),
  };
}
