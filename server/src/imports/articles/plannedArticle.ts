import type { StoredArticle } from '#articles/records.ts';
import type { ArticleRow } from './readRow.ts';

export interface PlannedCell {
  colour: string;
  size: string;
  qty: number;
  barcode: string | null;
}

/** One article, put together from all its rows. */
export interface PlannedArticle {
  rows: ArticleRow[];
  existing: StoredArticle | undefined;
  details: ArticleRow['details'];
  colours: string[];
  mrpBySize: Map<string, number>;
  /** The books value all its pairs at one cost. */
  cost: number;
  cells: PlannedCell[];
}
