import { joinParts } from '#ui/format.ts';
import { colourLabel, sizeLabel } from './labels.ts';

type Pair = Partial<Record<'articleNo' | 'articleName' | 'colour' | 'size', string | null>>;

/** A pair in one line, by whatever is known of it: "D10 Derby · Black · 8". */
export function describePair({ articleNo, articleName, colour, size }: Pair): string {
  const article = [articleNo, articleName].filter(Boolean).join(' ');
  return joinParts(article, colour && colourLabel(colour), size && sizeLabel(size));
}
