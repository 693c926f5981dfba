import type { SetRatio } from '@mirvo/domain/api/masters.ts';
import { toLatinDigits } from '@mirvo/domain/text.ts';

const MAX_SIZES = 60;

/** Appends the sizes typed, which commas or blanks part; `repeated` tells that one was already there. */
export function addSizes(sizes: readonly string[], typed: string): { sizes: string[]; repeated: boolean } {
  const pieces =
    toLatinDigits(typed)
      .toUpperCase()
      .match(/[^\s,]+/g) ?? [];
  const all = [...sizes, ...pieces.map((piece) => piece.slice(0, 10))];
  const different = [...new Set(all)];
  return { sizes: different.slice(0, MAX_SIZES), repeated: different.length < all.length };
}

/** The pairs of each size in one set, as two lists of one length. */
export type SetGrid = Pick<SetRatio, 'sizes' | 'pairs'>;

/** The grid over other sizes: each keeps the pairs that it had. */
export function withSizes(grid: SetGrid, sizes: string[]): SetGrid {
  return { sizes, pairs: sizes.map((size) => grid.pairs[grid.sizes.indexOf(size)] ?? 0) };
}

/** A stored ratio holds only its filled sizes; for editing, all of its chart's come first. */
export function openGrid(ratio: SetGrid, chartSizes: readonly string[] = []): SetGrid {
  return withSizes(ratio, [...new Set([...chartSizes, ...ratio.sizes])]);
}

export function filledSizes(grid: SetGrid): SetGrid {
  return withSizes(
    grid,
    grid.sizes.filter((_, index) => grid.pairs[index]),
  );
}
