import type { Article } from '@mirvo/domain/api/articles.ts';
import type { GoodsLine, NewPurchaseArticle, PurchaseLine, PurchasePricingRow } from '@mirvo/domain/api/purchases.ts';
import type { ShopSettings } from '@mirvo/domain/api/shop.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { keepPositiveSizes, rateBehindCost, type SizeQty, sumSizeQty } from '@mirvo/domain/purchasing.ts';
import { isSameName } from '#ui/names.ts';

export interface PurchaseColourRow {
  colour: string;
  hex: string | null;
  /** The billed pairs. */
  qty: SizeQty;
  free: SizeQty;
  showFree: boolean;
  rate: number | null;
  /** Only on rows that came from an order. */
  sizeRates?: Record<string, number>;
  discountBp: number | null;
  /** Null leaves the rate to the server. */
  gstRateBp: number | null;
  barcodes: Record<string, string>;
}

/** One article of the entry grid. */
export interface PurchaseEntryBlock extends Pick<Article, 'articleNo' | 'name' | 'sizes' | 'sizeScaleId'> {
  articleId: string;
  brand: string;
  known: { name: string; hex: string | null }[];
  /** The rate that a first row starts with. */
  cost: number | null;
  rows: PurchaseColourRow[];
  applyMrp: boolean;
  applyWsp: boolean;
  /** Set on an article that the purchase will create. */
  isNew?: NewPurchaseArticle;
}

export type PricingByArticle = ReadonlyMap<string, PurchasePricingRow>;

export const rowPairs = (row: PurchaseColourRow): number => sumSizeQty(row.qty) + sumSizeQty(row.free);

export const totalBlockPairs = (blocks: readonly PurchaseEntryBlock[]): number =>
  sumOf(
    blocks.flatMap((block) => block.rows),
    rowPairs,
  );

/** Free pairs alone need no rate. */
export const lacksRate = (row: PurchaseColourRow): boolean => row.rate === null && sumSizeQty(row.qty) > 0;

export const hasMissingRate = (blocks: readonly PurchaseEntryBlock[]): boolean =>
  blocks.some((block) => block.rows.some(lacksRate));

export function newColourRow(colour: string, hex: string | null, rate: number | null): PurchaseColourRow {
  return { colour, hex, rate, qty: {}, free: {}, showFree: false, discountBp: null, gstRateBp: null, barcodes: {} };
}

/** The rate that an article's rows start with; none for staff who may not see cost. */
export function startRate(
  { lastCost, cost: average, ...article }: Article,
  seeCost: boolean,
  shop: { settings: ShopSettings } | undefined,
  supplier: { gstType?: string | null } | null | undefined,
): number | null {
  const cost = lastCost || average;
  return seeCost && cost && shop ? rateBehindCost({ ...article, cost }, shop.settings, todayIst(), supplier) : null;
}

/** Starts with a row of the given colour, or of the article's only one. */
export function purchaseBlockFromArticle(
  article: Article,
  brand: string,
  cost: number | null,
  colour?: string,
): PurchaseEntryBlock {
  const { id: articleId, articleNo, name, sizes, sizeScaleId, colours: known } = article;
  const first = known.find((one) => one.name === colour) ?? (known.length === 1 ? known[0] : undefined);
  const rows = first ? [newColourRow(first.name, first.hex, cost)] : [];
  return { articleId, articleNo, name, brand, sizes, sizeScaleId, known, cost, rows, applyMrp: false, applyWsp: false };
}

export function newArticleBlock(isNew: NewPurchaseArticle, brand: string): PurchaseEntryBlock {
  const { id: articleId, name, sizes, sizeScaleId } = isNew;
  return {
    articleId,
    articleNo: '',
    name,
    brand,
    sizes,
    sizeScaleId,
    known: [],
    cost: null,
    rows: [],
    applyMrp: false,
    applyWsp: false,
    isNew,
  };
}

type ShadeOf = (colour: string) => string | null;

/** A row under the article's own spelling and shade of the colour, where it knows the colour. */
export function rowOfColour(
  block: PurchaseEntryBlock,
  name: string,
  shadeOf: ShadeOf,
  rate: number | null,
): PurchaseColourRow {
  const known = block.known.find((one) => isSameName(one.name, name));
  return newColourRow(known?.name ?? name, known?.hex ?? shadeOf(name), rate);
}

/** The next colour is as a rule bought on the terms of the last. A colour that has a row already changes nothing. */
export function withColour(block: PurchaseEntryBlock, typed: string, shadeOf: ShadeOf): PurchaseEntryBlock {
  const name = typed.trim().slice(0, 40).trim();
  if (!name || block.rows.some((row) => isSameName(row.colour, name))) return block;
  const { rate = null, discountBp = null, gstRateBp = null } = block.rows.at(-1) ?? {};
  return {
    ...block,
    rows: [...block.rows, { ...rowOfColour(block, name, shadeOf, rate ?? block.cost), discountBp, gstRateBp }],
  };
}

/** An order can have several lines of one colour, each with its own rate, so a row is known by itself. */
export function withRow(
  block: PurchaseEntryBlock,
  changed: PurchaseColourRow,
  patch: Partial<PurchaseColourRow>,
): PurchaseEntryBlock {
  return { ...block, rows: block.rows.map((row) => (row === changed ? { ...row, ...patch } : row)) };
}

/** Names each row for good, also beside others of its colour. */
export const rowKeys = ({ rows }: Pick<PurchaseEntryBlock, 'rows'>): string[] =>
  rows.map(({ colour }, index) => `${colour}/${rows.slice(0, index).filter((row) => row.colour === colour).length}`);

export function withBlock(blocks: readonly PurchaseEntryBlock[], changed: PurchaseEntryBlock): PurchaseEntryBlock[] {
  return blocks.map((block) => (block.articleId === changed.articleId ? changed : block));
}

/** The block as it was, unless its article has got a size since. */
export const withSizes = (block: PurchaseEntryBlock, { sizes }: Pick<Article, 'sizes'>): PurchaseEntryBlock =>
  sizes.every((size) => block.sizes.includes(size)) ? block : { ...block, sizes };

function unlessEmpty<Value>(bySize: Record<string, Value> = {}): Record<string, Value> | undefined {
  return Object.keys(bySize).length > 0 ? bySize : undefined;
}

function goodsOf({ colour, qty, rate, sizeRates }: PurchaseColourRow): Omit<GoodsLine, 'articleId'> {
  return { colour, sizes: keepPositiveSizes(qty), rate: rate ?? undefined, sizeRates: unlessEmpty(sizeRates) };
}

/** The lines of an order, or of a return without a bill. */
export function buildOrderLines(blocks: readonly PurchaseEntryBlock[]): GoodsLine[] {
  return blocks.flatMap(({ articleId, rows }) =>
    rows.filter((row) => sumSizeQty(row.qty) > 0).map((row) => ({ articleId, ...goodsOf(row) })),
  );
}

/** The suggested prices that were ticked on a block. */
export function appliedPrices(
  { articleId, applyMrp, applyWsp }: PurchaseEntryBlock,
  pricing?: PricingByArticle,
): { mrp?: number; wsp?: number } {
  const { suggestedMrp, suggestedWsp } = pricing?.get(articleId) ?? {};
  return {
    ...(applyMrp && suggestedMrp ? { mrp: suggestedMrp } : {}),
    ...(applyWsp && suggestedWsp ? { wsp: suggestedWsp } : {}),
  };
}

/** The lines of a supplier's bill. With `pricing`, a new article is made at the prices that were ticked. */
export function buildPurchaseLines(blocks: readonly PurchaseEntryBlock[], pricing?: PricingByArticle): PurchaseLine[] {
  return blocks.flatMap((block) =>
    block.rows
      .filter((row) => rowPairs(row) > 0)
      .map((row, index) => ({
        ...(block.isNew && index === 0
          ? { article: { ...block.isNew, ...appliedPrices(block, pricing) } }
          : { articleId: block.articleId }),
        ...goodsOf(row),
        rate: row.rate ?? 0,
        free: unlessEmpty(keepPositiveSizes(row.free)),
        discountBp: row.discountBp || undefined,
        gstRateBp: row.gstRateBp ?? undefined,
        barcodes: unlessEmpty(
          Object.fromEntries(Object.entries(row.barcodes).filter(([size]) => row.qty[size] || row.free[size])),
        ),
      })),
  );
}
