import { z } from 'zod';
import { BUCKET_REASONS, KEPT_APART, type ArticleStatus } from '../footwear.ts';
import { STOCK_BUCKETS } from '../journals.ts';
import { GENDERS, type Gender } from '../masters.ts';
import { id, isoDate, optionalText, ownId } from './fields.ts';
import type { StockMove } from './journals.ts';

const pairs = z.int().min(0).max(99_999);

/** The pairs of one size at one location, the main one unless another is named. */
const place = z.object({ variantId: id, locationId: id.nullish() });
const movedPairs = place.extend({ id: ownId, qty: pairs.min(1), note: optionalText(180) });

export const rebucketRequest = movedPairs
  .extend({ from: z.enum(STOCK_BUCKETS), to: z.enum(STOCK_BUCKETS), reason: z.enum([...BUCKET_REASONS, 'REPAIRED']) })
  .refine(({ from, to }) => from !== to, { path: ['to'] });
export type RebucketRequest = z.input<typeof rebucketRequest> & { id: string };

export const writeOffRequest = movedPairs.extend({ bucket: z.enum(KEPT_APART) });
export type WriteOffRequest = z.input<typeof writeOffRequest> & { id: string };

export const displayRequest = place.extend({ displayQty: pairs });
export type DisplayRequest = z.input<typeof displayRequest>;

export const variantRequest = z.object({ active: z.boolean() });

export const variantBarcodeRequest = z.object({ barcode: z.string().trim().max(64) });

/** A barcode that finds a variant besides its own, as a rule the supplier's on the box. */
export interface VariantBarcode {
  id: string;
  barcode: string;
}

/** One line of an article's stock history. */
export const ARTICLE_MOVE_MEMBERS = [
  'id',
  'date',
  'type',
  'qty',
  'bucket',
  'variantId',
  'locationId',
  'refNo',
  'staffName',
  'note',
  'noteCode',
  'noteParams',
] as const;
export type ArticleMove = Pick<StockMove, (typeof ARTICLE_MOVE_MEMBERS)[number]>;

export const articleMovesQuery = z.object({ from: isoDate.optional() });

export const stockAlertsQuery = z.object({ brandId: id.optional(), categoryId: id.optional() });
export type StockAlertsQuery = z.output<typeof stockAlertsQuery>;

export const stockSearchQuery = stockAlertsQuery.extend({
  size: z.string().trim().max(10).optional(),
  colour: z.string().trim().max(40).optional(),
  gender: z.enum(GENDERS).optional(),
  q: z.string().trim().max(200).optional(),
  maxMrp: z.coerce.number().min(0).optional(),
});
export type StockSearchQuery = z.output<typeof stockSearchQuery>;

export interface ArticleTitle {
  articleId: string;
  articleNo: string;
  name: string;
}

/** One colour and size in stock. */
export interface StockSearchHit extends ArticleTitle {
  brand?: string | null;
  category?: string | null;
  categoryCode?: string | null;
  /** Not every server says it; the category may. */
  gender?: Gender | null;
  rack?: string | null;
  photo?: string | null;
  variantId: string;
  colour: string;
  hex?: string | null;
  size: string;
  qty: number;
  /** What the pair sells at. */
  mrp: number;
}

export interface ColourRun extends ArticleTitle {
  colour: string;
  sizes: string[];
  /** Good pairs by size. A retired size has no entry. */
  stock: Record<string, number>;
}

export interface BrokenRun extends ColourRun {
  missing: string[];
  missingCore: string[];
  remaining: number;
  lastSoldOn?: string | null;
}

export interface LowStockRun extends ColourRun {
  low: string[];
  lowAt: number;
}

export interface AgeingItem extends ArticleTitle {
  brandId?: string | null;
  categoryId?: string | null;
  season?: string | null;
  status: ArticleStatus;
  mrp: number;
  qty: number;
  /** Only for staff who may see cost. */
  valueAtCost?: number | null;
  /** A server that cannot date an article which never sold answers a value above 9000. */
  idleDays: number;
  /** The age band, from 1, and the least age in it. */
  bucket: number;
  bucketDays: number;
  lastSoldOn?: string | null;
}
