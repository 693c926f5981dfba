import type { StoredArticle } from '#articles/records.ts';
import type { ArticleRow } from './readRow.ts';

export interface PlannedCell {
  colour: string;
  size: string;
  qty: number;
  /** One for each lot that it came in. */
  barcodes: string[];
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
