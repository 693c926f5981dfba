/*
 * Draws size-by-colour grids from two sources: the cells of a document or the definition of an
 * article. Both build the colour rows here and pass the remaining grid props through. The
 * document's grid also blocks the sizes for which it has no cell, while the article's grid takes
 * its sizes and ratios from the article.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import { coloursOf, findCell, type PairCell } from '@mirvo/domain/production.ts';
import type { ComponentProps } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';

type GridProps = Omit<ComponentProps<typeof SizeColourGrid>, 'rows' | 'blocked'>;

/** The grid of a document: only the given cells are open. */
export function PairsGrid({ cells, ...grid }: GridProps & { cells: readonly Omit<PairCell, 'qty'>[] }) {
  const { colourHex } = useLookupMasters();
  const colours = coloursOf(cells);
  // With sizes 38, 39 and 40 and Black cells for 38 and 39 only, Black gets [40] as its blocked
  // sizes.
  const absent = (colour: string) => grid.sizes.filter((size) => !findCell(cells, { colour, size }));
  return (
    <SizeColourGrid
      {...grid}
      rows={colours.map((colour) => ({ key: colour, label: colourLabel(colour), hex: colourHex(colour) }))}
      blocked={Object.fromEntries(colours.map((colour) => [colour, absent(colour)]))}
    />
  );
}

/** The grid of an article: every size of the given colours, with the set ratios that suit it. */
export function ArticleGrid({
  article,
  colours = article.colours,
  ...grid
}: Omit<GridProps, 'sizes'> & { article: Article; colours?: Article['colours'] }) {
  const { colourHex, ratiosFor } = useLookupMasters();
  // The colour's own hex wins; the masters are asked only when it is null or undefined.
  const rows = colours.map(({ name, hex }) => ({ key: name, label: colourLabel(name), hex: hex ?? colourHex(name) }));
  return <SizeColourGrid {...grid} sizes={article.sizes} rows={rows} ratios={ratiosFor(article.sizeScaleId)} />;
}
