import { z } from 'zod';
import {
  ARTICLE_FITS,
  ARTICLE_STATUSES,
  FOOTWEAR_MATERIALS,
  STOCK_ADJUST_REASONS,
  type ArticleStatus,
  type StockLevel,
} from '../footwear.ts';
import { TAX_KINDS, type TaxKind } from '../gst.ts';
import { ARTICLE_KINDS, GENDERS, type ArticleKind } from '../masters.ts';
import { id, optionalText, orNull, paise, queryCount, queryFlag, requiredText, storedFile } from './fields.ts';

const size = requiredText(10);
const pairCount = z.int().min(0).max(99_999);

const articleColour = z.object({
  name: requiredText(40),
  hex: orNull(z.string().regex(/^#[0-9a-f]{6}$/i)),
  photo: orNull(storedFile),
});

/** The writable fields. None has a default here, because a field left out of an edit keeps its value. */
export const articleFields = z.object({
  articleNo: z
    .string()
    .trim()
    .toUpperCase()
    .regex(/^[A-Z0-9 ./_-]{1,30}$/),
  name: requiredText(120),
  brandId: id.nullable(),
  categoryId: id.nullable(),
  kind: z.enum(ARTICLE_KINDS),
  gender: z.enum(GENDERS).nullable(),
  upper: z.enum(FOOTWEAR_MATERIALS).nullable(),
  sole: requiredText(30).nullable(),
  fit: z.enum(ARTICLE_FITS).nullable(),
  sizeScaleId: id.nullable(),
  sizes: z.array(size).max(60),
  colours: z.array(articleColour).min(1).max(60),
  photos: z.array(storedFile).max(4),
  hsn: z
    .string()
    .regex(/^\d{1,8}$/)
    .nullable(),
  taxKind: z.enum(TAX_KINDS),
  gstRateBp: z.int().min(0).max(2800),
  mrp: paise,
  /** Only the sizes whose MRP differs from `mrp`. */
  sizeMrp: z.record(size, paise.min(1)).nullable(),
  /** Wholesale price before GST; 0 is none. */
  wsp: paise,
  /** Landing cost; 0 is none. */
  cost: paise,
  season: requiredText(40).nullable(),
  rack: requiredText(40).nullable(),
  supplierId: id.nullable(),
  /** Null follows the brand, then the shop. */
  warrantyDays: z.int().min(0).max(9999).nullable(),
  isi: z.boolean(),
  isiLicence: requiredText(30).nullable(),
  /** Null follows the shop. */
  lowStockQty: z.int().min(0).max(999).nullable(),
  modelStock: z.record(size, z.object({ min: pairCount, max: pairCount })).nullable(),
  setRatioId: id.nullable(),
  addOnIds: z.array(id).max(20),
  notes: requiredText(300).nullable(),
  status: z.enum(ARTICLE_STATUSES),
  clearancePrice: paise.nullable(),
});
export type ArticleFields = z.output<typeof articleFields>;

export const updateArticleRequest = articleFields.partial();
export type ArticleSaveRequest = z.input<typeof updateArticleRequest>;

export const createArticleRequest = updateArticleRequest.required({
  name: true,
  sizes: true,
  colours: true,
  mrp: true,
});
export type CreateArticleRequest = z.input<typeof createArticleRequest>;

export const mrpChangeRequest = z.object({
  mrp: paise,
  sizeMrp: articleFields.shape.sizeMrp.default(null),
  /** The pairs in stock go on selling at the old MRP until they are sold or relabelled. */
  keepOldSticker: z.boolean(),
});
export type MrpChangeRequest = z.input<typeof mrpChangeRequest>;

export interface Article extends Omit<ArticleFields, 'cost' | 'photos' | 'addOnIds'> {
  id: string;
  photos?: string[] | null;
  addOnIds?: string[] | null;
  /** Only for staff who may see cost. */
  cost?: number | null;
  /** On its latest purchase, where the pairs in stock cost another average. */
  lastCost?: number | null;
  nextMrp?: number | null;
  nextMrpFrom?: string | null;
  firstStockedOn?: string | null;
  lastSoldOn?: string | null;
  /** Good pairs. */
  stockQty: number;
}

/** What a list says of an article, and no more: a form that needs the rest loads the record. */
export interface ArticleListRow extends Pick<
  Article,
  | 'id'
  | 'articleNo'
  | 'name'
  | 'status'
  | 'mrp'
  | 'clearancePrice'
  | 'sizes'
  | 'colours'
  | 'photos'
  | 'lowStockQty'
  | 'stockQty'
> {
  brand?: string | null;
  category?: string | null;
  categoryCode?: string | null;
  /** A size without an entry is outside the run. */
  sizeStock?: Record<string, number> | null;
}

export const articleListQuery = z.object({
  q: optionalText(200),
  brandId: id.optional(),
  categoryId: id.optional(),
  season: z.string().optional(),
  status: z.enum(ARTICLE_STATUSES).optional(),
  kind: z.enum(ARTICLE_KINDS).optional(),
  inStock: queryFlag,
  page: queryCount(1, 100_000),
  limit: queryCount(50, 1000),
});

export interface ArticleList {
  rows: ArticleListRow[];
  total: number;
}

export interface ArticleSaveResult {
  article: Article;
  variants: VariantRecord[];
}

/** One size and colour of an article, with all that is needed to price it. */
interface VariantFacts {
  variantId: string;
  articleId: string;
  articleNo: string;
  name: string;
  brand: string | null;
  brandId: string | null;
  categoryId: string | null;
  kind: ArticleKind;
  colour: string;
  size: string;
  barcode: string | null;
  /** What a pair sells at: the clearance price while there is one, else its MRP. */
  mrp: number;
  /** The earlier MRP that `oldMrpQty` pairs still carry on their sticker. */
  oldMrp: number | null;
  oldMrpQty: number;
  /** Some good pairs, here or elsewhere, bear the present MRP, and nobody knows where those lie. */
  mixedStickers?: boolean;
  hsn: string | null;
  taxKind: TaxKind;
  gstRateBp: number;
  status: ArticleStatus;
  season: string | null;
  cost?: number | null;
}

/** A variant as the server answers it. */
export interface VariantRecord extends VariantFacts {
  stockQty?: number | null;
}

/** A variant as a cart holds it. */
export interface Variant extends VariantFacts {
  stock?: number | null;
  seconds?: number | null;
}

export const scanQuery = z.object({ code: z.string().trim().max(200).default('') });

export interface ArticleScan {
  kind: 'ARTICLE';
  articleId: string;
  articleNo: string;
  name: string;
}

export type CatalogueScan = { kind: 'VARIANT'; variant: VariantRecord } | Pick<ArticleScan, 'kind' | 'articleId'>;

export interface StockCell {
  size: string;
  variantId: string | null;
  /** The variant exists and is not retired. */
  made: boolean;
  status: StockLevel;
  qty: number;
  damaged: number;
  seconds: number;
  display: number;
  mrp: number;
  oldMrp: number | null;
  oldMrpQty: number;
  barcode: string | null;
  lastInOn: string | null;
}

export interface StockRow {
  colour: string;
  hex: string | null;
  total: number;
  /** The colour is in stock, but not in all of its core sizes. */
  broken: boolean;
  missing: string[];
  cells: StockCell[];
}

export const articleStockQuery = z.object({ locationId: id.optional() });

export interface ArticleStock {
  article: Article;
  sizes: string[];
  coreSizes: string[];
  rows: StockRow[];
  sizeTotals: { size: string; qty: number }[];
  total: number;
  byLocation: { id: string; name: string; qty: number }[];
  lowAt: number;
}

export const stockAdjustment = z.object({
  locationId: id.nullish(),
  reason: z.enum(STOCK_ADJUST_REASONS),
  note: optionalText(190),
  /** `qty` is the new count of good pairs, not a difference. */
  cells: z
    .array(z.object({ variantId: id, qty: pairCount, unitCost: paise.optional() }))
    .min(1)
    .max(5000),
});
export type StockAdjustment = z.input<typeof stockAdjustment>;

export interface StockAdjustmentResult {
  /** By how many pairs the books changed, up or down. */
  pairs: number;
}

export const sizeGuideQuery = z.object({ fit: z.enum(['MEN', 'WOMEN', 'KIDS']).default('MEN') });
export type SizeGuideFit = z.output<typeof sizeGuideQuery>['fit'];

export interface SizeGuideRow {
  uk: string;
  eu: string;
  us: string;
  cm: string;
}

export const oldestStockQuery = z.object({ variantId: id, locationId: id.optional() });

export interface OldestStock {
  /** The pairs in stock came in on more than one date. */
  mixed: boolean;
  oldestInOn: string | null;
  oldestQty: number;
}
