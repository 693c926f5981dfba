import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { articleRunQuery } from '#topics/footwear/api.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { useShownFigures } from '#ui/shownFigures.ts';
import { useSeesCost } from '../rights.ts';
import { articleGridMaps, changedPairs, stockSetCells, withCounts } from './stockCounts.ts';

const booksOf = (run: ArticleStock) => articleGridMaps(run).books;

/** A cell that was typed in. */
interface Figure {
  colour: string;
  size: string;
  pairs: number;
  locationId: string | undefined;
  /** What stood there, if anything could. */
  over: number | undefined;
}

/** A figure that was as in the books follows them, but not to another location. */
const holdsAt = (here: string | undefined, { pairs, over, locationId }: Figure) =>
  pairs !== over || locationId !== here;

export type StockCount = ReturnType<typeof useStockCount>;

/** The counting of one article at one location. */
export function useStockCount(articleId: string, locationId: string | undefined) {
  const seesCost = useSeesCost();
  const query = useQuery({ ...articleRunQuery(articleId, locationId), enabled: locationId !== undefined });
  const run = query.data;
  const maps = articleGridMaps(run ?? { rows: [] });

  // What was typed stays, also when the books move or another location is chosen. The other sizes follow the books.
  const [typed, setTyped] = useState<Figure[]>([]);
  const held = typed.filter((figure) => holdsAt(locationId, figure));
  const counts: GridValue = { ...maps.value };
  for (const { colour, size, pairs } of held) counts[colour] = { ...counts[colour], [size]: pairs };
  const source = useShownFigures(
    articleRunQuery(articleId, locationId),
    booksOf,
    held.length > 0,
    withCounts(maps, counts),
  );

  /** What is in the books is no longer typed. What was typed since the press is, maybe for another location. */
  const settle = (entered = typed) => setTyped((now) => now.filter((figure) => !entered.includes(figure)));
  /** By the last attempt. What was typed since is not in the books, whatever became of it. */
  const sent = useRef({ typed, locationId });

  const [typedCost, setCost] = useState<number | null>();
  const cost = typedCost === undefined ? run?.article.cost || null : typedCost;

  return {
    query,
    source: {
      async look(retrying: boolean) {
        // The lost attempt may have saved them, before a sale that they would undo, or at another location.
        const isElsewhere = retrying && sent.current.locationId !== locationId;
        const isUnchanged = (await source.look(retrying)) && !isElsewhere;
        if (retrying && !isUnchanged) settle(sent.current.typed);
        else sent.current = { typed, locationId };
        return isUnchanged;
      },
      saved() {
        source.saved();
        settle();
      },
    },
    maps,
    counts,
    isBegun: held.length > 0,
    setCounts(_: GridValue, cells: GridValue, isPutBack: boolean) {
      const figures = Object.entries(cells).flatMap(([colour, sizes]) =>
        Object.entries(sizes).map(([size, pairs]) => ({
          colour,
          size,
          pairs,
          locationId,
          over: maps.value[colour]?.[size],
        })),
      );
      const isAnew = ({ colour, size }: Figure) => cells[colour]?.[size] !== undefined;
      const entered = figures.filter(({ pairs, over = 0 }) => !isPutBack || pairs !== over);
      setTyped((now) => [...now.filter((figure) => !isAnew(figure)), ...entered]);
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
