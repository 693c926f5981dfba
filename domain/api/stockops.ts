/*
 * Describes what goes over the wire for stock planning and selling off: model stock, size curves,
 * reorders, seasons, old stock, clearance prices, bulk edits and missing BIS details. Zod schemas
 * check what comes in, and the request types are inferred from them, so a changed rule changes its
 * type too. The answers are plain interfaces that nothing checks at run time. A learned or typed
 * curve is saved, then applied to articles to give them a model stock, which a reorder line can
 * name as its basis. Curve, reorder, filter and BIS requests all narrow the articles by the same
 * optional brand and category.
 */
import { z } from 'zod';
import { ARTICLE_STATUSES, type ArticleStatus } from '../footwear.ts';
import { BIS_MISSING_REASONS, PRICE_ENDINGS } from '../stockops.ts';
import { updateArticleRequest, type ArticleFields } from './articles.ts';
import { basisPoints, bookDate, id, ownId, paise, queryFlag, requiredText } from './fields.ts';
import type { Category } from './masters.ts';
import type { ArticleTitle } from './stock.ts';
import { colourLine } from './transfers.ts';

const size = requiredText(10);
/**
 * Whole numbers from 0; a fraction or a negative count fails. It also bounds the weights of a
 * curve, so a wider range here widens both.
 */
const pairs = z.int().min(0).max(99_999);
/**
 * The base that other schemas extend. Zod drops keys it does not know, so a misspelt brandId is
 * not refused: the request parses as if no brand had been named.
 */
const target = z.object({ brandId: id.optional(), categoryId: id.optional() });

/**
 * A size without a key reads as undefined at run time, so give it a default before adding up. Key
 * order is no size order: JavaScript puts whole-number keys first, so 6, 6.5, 7 comes back as 6,
 * 7, 6.5. Where a `sizes` list stands beside it, take the order from there.
 */
type BySize = Record<string, number>;

/**
 * Null is a valid value, but the key itself must be sent; leaving it out fails.
 */
export const modelStockRequest = z.object({
  modelStock: z.record(size, z.object({ min: pairs, max: pairs })).nullable(),
});
export type ModelStock = NonNullable<z.infer<typeof modelStockRequest>['modelStock']>;

export interface SizeCurve {
  id: string;
  name: string;
  categoryId?: string | null;
  brandId?: string | null;
  gender?: Category['gender'] | null;
  /** Any other value than LEARNED is a curve typed by hand. */
  source?: string | null;
  months?: number | null;
  pairs?: number | null;
  learnedOn?: string | null;
  /** In basis points. */
  shares: BySize;
}

/**
 * Weights of 1, 2, 1 and of 10, 20, 10 are the same curve: a quarter, a half and a quarter, or
 * 2500, 5000 and 2500 as the basis points of SizeCurve. Brand and category must be sent, as null
 * where the curve has none.
 */
export const saveCurveRequest = z.object({
  id: id.optional(),
  name: requiredText(60),
  categoryId: id.nullable(),
  brandId: id.nullable(),
  /** Weights: only their proportion counts. */
  shares: z.record(size, pairs),
});
export type SaveCurveRequest = z.infer<typeof saveCurveRequest>;

/**
 * A name is needed just when the curve is to be saved: months 12 with save false passes without
 * one, while save true fails and puts the error on `name`, where a form can show it.
 */
export const learnCurveRequest = target
  .extend({ months: z.int().min(1).max(36), save: z.boolean(), name: requiredText(60).optional() })
  .refine(({ save, name }) => !save || name, { path: ['name'] });
export type LearnCurveRequest = z.infer<typeof learnCurveRequest>;

export interface CurveLearnResult {
  pairs: number;
  months: number;
  shares: BySize;
  sold: BySize;
}

/**
 * `preview` has no default, so a caller must say each time which of the two it wants.
 */
export const applyCurveRequest = target.extend({
  curveId: id,
  totalMax: z.int().min(1).max(999),
  minBp: basisPoints,
  preview: z.boolean(),
});
export type ApplyCurveRequest = z.infer<typeof applyCurveRequest>;

export interface CurveApplyPreview {
  count: number;
  rows: (ArticleTitle & { sizes: string[]; modelStock: ModelStock })[];
  /** Articles none of whose sizes is in the curve, by name or just their number. */
  skipped?: ArticleTitle[] | number | null;
}

export const reorderQuery = target.extend({ locationId: id.optional(), roundToSets: queryFlag });
export type ReorderQuery = z.output<typeof reorderQuery>;

export interface ReorderLine extends ArticleTitle {
  colour: string;
  basis: 'MODEL' | 'SALES';
  sets?: number | null;
  sizes: string[];
  stock: BySize;
  min?: BySize | null;
  max?: BySize | null;
  onOrder?: BySize | null;
  need?: BySize | null;
  rate?: number | null;
}

/**
 * Id and name may be missing because the same shape also carries the articles that have no
 * supplier.
 */
export interface ReorderGroup {
  supplierId?: string | null;
  supplierName?: string | null;
  value?: number | null;
  articles: ReorderLine[];
}

export interface ReorderSuggestion {
  suppliers: ReorderGroup[];
  noSupplier?: ReorderGroup | null;
  /** 60 when missing. */
  days?: number | null;
}

export const reorderRequest = z.object({
  id: ownId,
  /** Without one, each article goes to its usual supplier. */
  supplierId: id.optional(),
  items: z.array(colourLine.extend({ rate: paise.optional() })).max(5000),
});
export type ReorderRequest = z.infer<typeof reorderRequest>;

/**
 * One request can end in several orders, since its articles may go to different suppliers.
 */
export interface ReorderResult {
  orders: { order: { id: string; number: string; supplierName: string; pairs: number } }[];
  skipped?: string[] | null;
}

export const saveSeasonRequest = z.object({
  id: id.optional(),
  name: requiredText(40),
  startDate: bookDate,
  endDate: bookDate,
  active: z.boolean(),
});
export type SaveSeasonRequest = z.infer<typeof saveSeasonRequest>;
/**
 * Required makes the optional id compulsory: a season that is being added has none yet, a stored
 * one does.
 */
export type Season = Required<SaveSeasonRequest>;

/**
 * All its fields are optional, so an empty object is a valid filter that narrows nothing. Bulk
 * edits take it as their choice of articles.
 */
export const articleFilter = target.extend({
  season: requiredText(40).optional(),
  status: z.enum(ARTICLE_STATUSES).optional(),
});
export type ArticleFilter = z.infer<typeof articleFilter>;

export interface DeadStockEntry extends ArticleTitle {
  brand?: string | null;
  season?: string | null;
  qty: number;
  lastSoldOn?: string | null;
  idleDays?: number | null;
  /** The age band, from 1, and the least age in it; neither for stock younger than the first band. */
  bucket?: number | null;
  bucketDays?: number | null;
  broken: boolean;
  status: ArticleStatus;
  /**
   * In basis points, where 10,000 is the whole: 6500 means 65 percent.
   */
  sellThroughBp: number;
  mrp: number;
  clearancePrice?: number | null;
  suggestedPrice?: number | null;
  suggestedPercentBp?: number | null;
  valueAtCost?: number | null;
  belowCost: boolean;
}

export interface DeadStockList {
  rows: DeadStockEntry[];
  buckets: { bucket: number; days: number; pairs: number; valueAtCost?: number | null }[];
  ladder: { days: number; percentBp: number }[];
  brokenExtraBp: number;
  /**
   * Read-only, so copy it before sorting or changing it.
   */
  ageBuckets: readonly number[];
}

export interface SeasonLeftover {
  season: Pick<Season, 'id' | 'name' | 'endDate'>;
  ended: boolean;
  daysSinceEnd: number;
  articles: number;
  pairs: number;
  valueAtCost?: number | null;
  rows: DeadStockEntry[];
}

/**
 * A null price is accepted, a missing one is not, and the list needs at least one item.
 */
export const clearanceRequest = z.object({
  items: z
    .array(z.object({ articleId: id, clearancePrice: paise.nullable() }))
    .min(1)
    .max(5000),
});
export type ClearanceRequest = z.infer<typeof clearanceRequest>;

export const restoreRequest = z.object({ articleIds: z.array(id).min(1).max(5000) });

/**
 * One range serves both modes. On a price of 99,900 paise, PERCENT with -1000 takes off a tenth
 * and gives 89,910, while AMOUNT with -5000 gives 94,900, both before `ending` is applied.
 */
const priceChange = z.object({
  field: z.enum(['mrp', 'wsp']),
  mode: z.enum(['PERCENT', 'AMOUNT']),
  /** Basis points or paise; below 0 lowers. */
  value: z.int().min(-1_000_000_00).max(1_000_000_00),
  ending: z.enum(PRICE_ENDINGS),
  keepOldSticker: z.boolean().optional(),
});
export type PriceChange = z.infer<typeof priceChange>;

export const bulkEditRequest = z.object({
  /** With one, a repeated apply changes nothing twice. */
  id: id.optional(),
  filter: articleFilter,
  change: updateArticleRequest
    .pick({ season: true, rack: true, status: true, supplierId: true, lowStockQty: true })
    .extend({ price: priceChange.optional() }),
  preview: z.boolean(),
});
export type BulkEditRequest = z.infer<typeof bulkEditRequest>;

/**
 * The request carries a price as a rule, because one figure would not suit many articles; the rows
 * carry the resulting `mrp` or `wsp` instead.
 */
export type BulkFields = Pick<
  ArticleFields,
  'mrp' | 'wsp' | 'season' | 'rack' | 'status' | 'supplierId' | 'lowStockQty'
>;

export interface BulkEditRow extends ArticleTitle {
  stockQty: number;
  cost?: number | null;
  warnings: 'MRP_BELOW_COST'[];
  before: Partial<BulkFields>;
  after: Partial<BulkFields>;
}

export interface BulkEditPreview {
  count: number;
  rows: BulkEditRow[];
}

export const bisMissingQuery = target.extend({ inStock: queryFlag });
export type BisMissingQuery = z.output<typeof bisMissingQuery>;

export interface BisMissingRow extends ArticleTitle {
  brand?: string | null;
  stockQty: number;
  /**
   * The type follows the list of reasons, so a reason added there is allowed here too.
   */
  missing: (typeof BIS_MISSING_REASONS)[number][];
  isiLicence?: string | null;
  brandLicence?: string | null;
}

export interface BisMissingList {
  missing: number;
  total: number;
  pairs: number;
  rows: BisMissingRow[];
}
