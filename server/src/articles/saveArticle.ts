import { randomUUID } from 'node:crypto';
import type {
  ArticleFields,
  ArticleSaveResult,
  CreateArticleRequest,
  MrpChangeRequest,
  ArticleSaveRequest,
} from '@mirvo/domain/api/articles.ts';
import { allDifferent } from '@mirvo/domain/api/fields.ts';
import { audit, changedKeys } from '#core/audit.ts';
import { withChanges } from '#core/collection.ts';
import { takeCode } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands, categories, setRatios, sizeScales } from '#masters/records.ts';
import { keepStickers, NEW_STICKERS, pairsHere, putNewLabels } from '#stock/marks.ts';
import { articleView } from './articleViews.ts';
import { typeCost } from './costs.ts';
import { articleByNumber, mrpOf, variantRecord } from './pairs.ts';
import { articles, barcodes, variants, type StoredArticle, type StoredVariant } from './records.ts';

const ARTICLE_NUMBERS_FROM = 1000;
/** Eight digits pack tightly into Code 128, and codes that start with 2 are kept for use inside a shop. */
const BARCODES_FROM = 20_000_000;

const BLANK_ARTICLE: ArticleFields = {
  articleNo: '',
  name: '',
  brandId: null,
  categoryId: null,
  kind: 'FOOTWEAR',
  gender: null,
  upper: null,
  sole: null,
  fit: null,
  sizeScaleId: null,
  sizes: [],
  colours: [],
  photos: [],
  hsn: null,
  taxKind: 'FOOTWEAR',
  gstRateBp: 0,
  mrp: 0,
  sizeMrp: null,
  wsp: 0,
  cost: 0,
  season: null,
  rack: null,
  supplierId: null,
  warrantyDays: null,
  isi: false,
  isiLicence: null,
  lowStockQty: null,
  modelStock: null,
  setRatioId: null,
  addOnIds: [],
  notes: null,
  status: 'ACTIVE',
  clearancePrice: null,
};

/** The next number of a count that nobody has typed in already. */
function nextFree(shop: ShopContext, name: string, from: number, isTaken: (code: string) => unknown): string {
  for (;;) {
    const code = String(from + takeCode(shop, name));
    if (!isTaken(code)) return code;
  }
}

const pricesOf = ({ mrp, sizeMrp, clearancePrice }: StoredArticle): number[] =>
  [mrp, clearancePrice ?? 0, ...Object.values(sizeMrp ?? {})].filter((price) => price > 0);

/** At the counter a set price passes unasked, so whoever may not sell below cost may not set such a price either. */
function requirePricesAboveCost(shop: ShopContext, article: StoredArticle, before?: StoredArticle): void {
  if (!shop.settings.priceFloor || shop.special('sellBelowCost')) return;
  const old = before ? pricesOf(before) : [];
  const amount = Math.min(...pricesOf(article).filter((price) => !old.includes(price)));
  if (amount < article.cost) shop.requireApproval('BELOW_COST', { amount, articleNo: article.articleNo });
}

function checkArticle(shop: ShopContext, article: StoredArticle, before?: StoredArticle): void {
  const { articleNo, mrp, cost, clearancePrice } = article;
  const holder = articleByNumber(shop, articleNo);
  if (holder && holder.id !== article.id) throw refusal('ARTICLE_NO_TAKEN', { articleNo });
  if (article.sizes.length === 0) throw refusal('ARTICLE_SIZES_REQUIRED');
  if (!allDifferent(article.colours.map((colour) => colour.name))) throw refusal('ARTICLE_COLOUR_DUPLICATE');
  // An article that came in on a purchase may have none yet, which must not block its other edits.
  if (mrp <= 0 && mrp !== before?.mrp) throw refusal('MRP_INVALID');
  // A cost that rose with a later purchase must not block edits that leave the prices alone.
  const repriced = cost !== before?.cost || mrp !== before.mrp;
  if (repriced && mrp > 0 && cost > mrp && shop.special('seeCost')) throw refusal('MRP_BELOW_COST');
  requirePricesAboveCost(shop, article, before);
  if (Object.values(article.modelStock ?? {}).some(({ min, max }) => max > 0 && min > max))
    throw refusal('MODEL_STOCK_INVALID');
  if (clearancePrice && clearancePrice !== before?.clearancePrice && clearancePrice > mrp)
    throw refusal('CLEARANCE_PRICE_ABOVE_MRP', { articleNo });
  if (article.brandId) brands.get(shop, article.brandId);
  if (article.categoryId) categories.get(shop, article.categoryId);
  if (article.sizeScaleId) sizeScales.get(shop, article.sizeScaleId);
  if (article.setRatioId) setRatios.get(shop, article.setRatioId);
}

/** Variants hang on the names of sizes and colours, so those that were saved stay, spelt as they were. */
function applyRequest(shop: ShopContext, stored: StoredArticle, request: ArticleSaveRequest): StoredArticle {
  const { colours: asked = stored.colours, sizes = [], cost, ...fields } = request;
  const savedName = (name: string) => stored.colours.find((saved) => !allDifferent([saved.name, name]))?.name;
  const colours = asked.map(({ name, hex = null, photo = null }) => ({ name: savedName(name) ?? name, hex, photo }));
  return withChanges(stored, {
    ...fields,
    cost: shop.special('seeCost') ? cost : undefined,
    sizes: [...new Set([...sizes, ...stored.sizes])],
    colours: [...colours, ...stored.colours.filter((saved) => !colours.some(({ name }) => name === saved.name))],
  });
}

export const nextArticleNo = (shop: ShopContext): string =>
  nextFree(shop, 'articleNo', ARTICLE_NUMBERS_FROM, (code) => articleByNumber(shop, code));

/** Gives the variant the shop's next barcode, unless it comes with one. */
export function addVariant(
  shop: ShopContext,
  cell: Pick<StoredVariant, 'articleId' | 'colour' | 'size'>,
  barcode = nextFree(shop, 'barcode', BARCODES_FROM, (code) => barcodes.find(shop, code)),
): StoredVariant {
  const id = randomUUID();
  barcodes.insert(shop, { id: barcode, variantId: id });
  return variants.insert(shop, { id, ...cell, barcode, altBarcodes: [], active: true, ...NEW_STICKERS, display: {} });
}

/** Saves the article, and gives each colour and size that is new to it a variant and a barcode. */
export function storeArticle(shop: ShopContext, article: StoredArticle): ArticleSaveResult {
  articles.put(shop, article);
  const made = variants.list(shop, { where: { articleId: article.id } });
  const all = article.colours.flatMap(({ name }) =>
    article.sizes.map(
      (size) =>
        made.find((variant) => variant.colour === name && variant.size === size) ??
        addVariant(shop, { articleId: article.id, colour: name, size }),
    ),
  );
  shop.emit('article.changed');
  return {
    article: articleView(shop, article),
    variants: all.map((variant) => variantRecord(shop, { article, variant })),
  };
}

/** An article as it would be saved, neither checked nor numbered. A goods receipt prices its new articles as drafts. */
export function draftArticle(shop: ShopContext, id: string, request: CreateArticleRequest): StoredArticle {
  return applyRequest(shop, { ...BLANK_ARTICLE, id, createdAt: shop.now, nextMrp: null, nextMrpFrom: null }, request);
}

export function createArticle(shop: ShopContext, request: CreateArticleRequest): ArticleSaveResult {
  const draft = draftArticle(shop, randomUUID(), request);
  checkArticle(shop, draft);
  return addDraftArticle(shop, draft);
}

export function addDraftArticle(shop: ShopContext, draft: StoredArticle): ArticleSaveResult {
  const article = { ...draft };
  article.articleNo ||= nextArticleNo(shop);
  const saved = storeArticle(shop, article);
  const { articleNo, name } = article;
  audit(
    shop,
    'ARTICLE_CREATE',
    { articleNo, name, variants: saved.variants.length },
    { entityId: article.id, after: article },
  );
  return saved;
}

/** What becomes of the stickers on the pairs that there are, when the prices change. */
function changeStickers(shop: ShopContext, before: StoredArticle, after: StoredArticle, keepOldSticker: boolean): void {
  for (const variant of variants.list(shop, { where: { articleId: after.id } })) {
    const [was, now] = [mrpOf(before, variant.size), mrpOf(after, variant.size)];
    if (!keepOldSticker) variants.update(shop, variant.id, NEW_STICKERS);
    else if (was !== now) keepStickers(shop, variant, { was, now, pairs: pairsHere(shop, variant.id) });
  }
}

export function updateArticle(shop: ShopContext, id: string, request: ArticleSaveRequest): ArticleSaveResult {
  const before = articles.get(shop, id);
  const after = applyRequest(shop, before, request);
  checkArticle(shop, after, before);
  const keys = changedKeys(before, after);
  // The form sets a price only where no good pair is at hand; others may be.
  if (keys.includes('mrp') || keys.includes('sizeMrp')) changeStickers(shop, before, after, true);
  if (keys.length > 0)
    audit(
      shop,
      'ARTICLE_EDIT',
      { articleNo: after.articleNo, name: after.name, keys },
      { entityId: id, before, after },
    );
  if (after.cost === before.cost) return storeArticle(shop, after);
  typeCost(shop, before, after.cost);
  const typedCost = after.cost ? { cost: after.cost, at: shop.now } : undefined;
  return storeArticle(shop, { ...after, lastCost: 0, typedAway: undefined, typedCost });
}

export function changeMrp(
  shop: ShopContext,
  id: string,
  { mrp, sizeMrp = null, keepOldSticker }: MrpChangeRequest,
): ArticleSaveResult {
  const before = articles.get(shop, id);
  const after = { ...before, mrp, sizeMrp };
  checkArticle(shop, after, before);
  changeStickers(shop, before, after, keepOldSticker);
  audit(
    shop,
    'MRP_REVISE',
    { articleNo: after.articleNo, oldMrp: before.mrp, mrp },
    { entity: 'article', entityId: id, before, after },
  );
  return storeArticle(shop, after);
}

/** Every pair that the shop has now bears the sticker of its present MRP. */
export function declareRelabelled(shop: ShopContext, id: string): void {
  const { articleNo } = articles.get(shop, id);
  for (const variant of variants.list(shop, { where: { articleId: id } })) putNewLabels(shop, variant.id);
  audit(shop, 'MRP_RELABEL', { articleNo }, { entity: 'article', entityId: id });
}
