import type { Article, ArticleFields } from '@mirvo/domain/api/articles.ts';
import { collection } from '#core/collection.ts';

/** Stock and its dates are not kept here: they follow from the stock journal. */
export interface StoredArticle extends ArticleFields, Required<Pick<Article, 'id' | 'nextMrp' | 'nextMrpFrom'>> {
  createdAt: string;
  /** On its latest purchase; 0 is none, or a cost that was typed since. */
  lastCost?: number;
  /** The last one that was typed, and that all pairs of that time had. */
  typedCost?: { cost: number; at: string };
  /** Only on older articles: what the stock was worth less by a typed cost, which is yet to be booked. */
  typedAway?: number;
}

/** One colour and size of an article. Its price is the article's. */
export interface StoredVariant {
  id: string;
  articleId: string;
  colour: string;
  size: string;
  barcode: string;
  altBarcodes: string[];
  /** A retired size is neither sold nor ordered. */
  active: boolean;
  oldMrp: number | null;
  oldMrpQty: number;
  /** Good pairs standing on the shelf, by location id. */
  display: Record<string, number>;
}

export const articles = collection<StoredArticle>('articles', {
  what: 'article',
  indexes: ['articleNo', { order: 'articleNo' }, 'status'],
});

export const variants = collection<StoredVariant>('variants', {
  what: 'variant',
  indexes: ['articleId', 'oldMrpQty'],
});

/** Every barcode, own or linked, in upper case: a scan is one look-up, and no code can name two pairs. */
export const barcodes = collection<{ id: string; variantId: string }>('barcodes', { what: 'barcode' });
