import type { ArticleStock, StockAdjustment } from '@mirvo/domain/api/articles.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { GridRow, GridValue } from '#topics/footwear/gridValue.ts';
import { colourLabel } from '#topics/footwear/labels.ts';

/** An article's stock grid as an editor takes it, by colour and size. */
export interface GridMaps {
  rows: GridRow[];
  /** The good pairs in the books, which may be below 0. */
  books: GridValue;
  /** What the editor starts with. It cannot show a count below 0, so such a cell has no entry until it is typed in. */
  value: GridValue;
  ids: Record<string, Record<string, string>>;
  /** Sizes that are retired or were never made. */
  blocked: Record<string, string[]>;
}

export function articleGridMaps({ rows }: Pick<ArticleStock, 'rows'>): GridMaps {
  const maps: GridMaps = { rows: [], books: {}, value: {}, ids: {}, blocked: {} };
  for (const { colour, hex, cells } of rows) {
    const open = cells.flatMap(({ size, qty, made, variantId }) =>
      made && variantId ? [{ size, qty, variantId }] : [],
    );
    maps.rows.push({ key: colour, label: colourLabel(colour), hex });
    maps.books[colour] = Object.fromEntries(open.map(({ size, qty }) => [size, qty]));
    maps.value[colour] = Object.fromEntries(open.filter(({ qty }) => qty >= 0).map(({ size, qty }) => [size, qty]));
    maps.ids[colour] = Object.fromEntries(open.map(({ size, variantId }) => [size, variantId]));
    maps.blocked[colour] = cells.filter((cell) => !cell.made || !cell.variantId).map((cell) => cell.size);
  }
  return maps;
}

/** The sizes whose count differs from the books, as new absolute counts. */
export function stockSetCells(
  { books, ids }: GridMaps,
  counts: GridValue,
  unitCost?: number,
): StockAdjustment['cells'] {
  return Object.entries(ids).flatMap(([colour, sizes]) =>
    Object.entries(sizes).flatMap(([size, variantId]) => {
      const qty = counts[colour]?.[size];
      return qty === undefined || qty === books[colour]?.[size] ? [] : [{ variantId, qty, unitCost }];
    }),
  );
}

/** The books as they are once `counts` is saved. */
export const withCounts = ({ books }: GridMaps, counts: GridValue): GridValue =>
  Object.fromEntries(Object.entries(books).map(([colour, sizes]) => [colour, { ...sizes, ...counts[colour] }]));

/** By how many pairs `counts` differs from the books. */
export const changedPairs = (maps: GridMaps, counts: GridValue): number =>
  sumOf(Object.entries(maps.ids), ([colour, sizes]) =>
    sumOf(Object.keys(sizes), (size) => {
      const booked = maps.books[colour]?.[size] ?? 0;
      return Math.abs((counts[colour]?.[size] ?? booked) - booked);
    }),
  );

/** Whether `counts` takes pairs out of the books anywhere. */
export const lowersBooks = ({ books }: GridMaps, counts: GridValue): boolean =>
  Object.entries(books).some(([colour, sizes]) =>
    Object.entries(sizes).some(([size, booked]) => (counts[colour]?.[size] ?? booked) < booked),
  );
