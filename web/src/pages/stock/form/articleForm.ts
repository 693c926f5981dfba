/*
 * Defines the state of the article form and its conversions from a stored article and into a save
 * request. In between, fields hold what an input can show: empty text for a missing choice, null
 * for an empty price, digits as text for counts. articleToForm and buildArticleSaveRequest mirror
 * each other, so an article that nobody edits must come out as it went in. articleStepError gives
 * the first problem of a step as a message key.
 */
import type { Article, ArticleFields, ArticleSaveRequest } from '@mirvo/domain/api/articles.ts';
import type { MessageKey } from '#platform/messages.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { blankToNull } from '#ui/typedText.ts';
import { mrpBelowCost, ownSizeMrps, type TypedPrices } from '../prices.ts';

/**
 * The order is the order on screen, as StepIndicator finds the current step by its index. Each
 * name is also the last part of a message key, so a new step needs its label too.
 */
export const ARTICLE_FORM_STEPS = ['basic', 'sizes', 'colours', 'prices', 'extras'] as const;
type ArticleFormStep = (typeof ARTICLE_FORM_STEPS)[number];

export type ArticleColour = Article['colours'][number];

/**
 * Fields that have the same type in the form as in the article, so both conversions pass them on
 * with little or no change.
 */
type KeptAsIs =
  | 'articleNo'
  | 'name'
  | 'kind'
  | 'sizes'
  | 'colours'
  | 'photos'
  | 'taxKind'
  | 'gstRateBp'
  | 'isi'
  | 'addOnIds';
/**
 * Fields for which the form swaps a missing value for empty text, since inputs and selects work
 * with strings. The request turns that back into null.
 */
type MayBeEmpty =
  | 'brandId'
  | 'categoryId'
  | 'gender'
  | 'upper'
  | 'sole'
  | 'fit'
  | 'sizeScaleId'
  | 'hsn'
  | 'season'
  | 'rack'
  | 'supplierId'
  | 'isiLicence'
  | 'setRatioId'
  | 'notes';

/** A text or a choice that the article lacks is the empty text here. */
export type ArticleForm = Pick<ArticleFields, KeptAsIs> & {
  [Field in MayBeEmpty]: NonNullable<Article[Field]> | '';
} & TypedPrices & {
    /** The HSN was typed or saved, so no category or material fills it any more. */
    hsnManual: boolean;
    wsp: number | null;
    cost: number | null;
    /**
     * Kept as text because an empty field and a 0 mean different things here; a number could not
     * hold the first.
     */
    warrantyDays: string;
    lowStockQty: string;
    /** The rows `min` and `max` of the model stock. */
    model: GridValue;
  };

/**
 * The starting values of a new article. With hsnManual false, a category or an upper may still
 * fill in the HSN.
 */
export const ARTICLE_FORM_DEFAULTS: ArticleForm = {
  articleNo: '',
  name: '',
  brandId: '',
  categoryId: '',
  kind: 'FOOTWEAR',
  gender: '',
  upper: '',
  sole: '',
  fit: '',
  sizeScaleId: '',
  sizes: [],
  colours: [],
  photos: [],
  hsn: '',
  hsnManual: false,
  taxKind: 'FOOTWEAR',
  gstRateBp: 0,
  mrp: null,
  sizeWise: false,
  sizeMrp: {},
  wsp: null,
  cost: null,
  season: '',
  rack: '',
  supplierId: '',
  warrantyDays: '',
  isi: false,
  isiLicence: '',
  lowStockQty: '',
  model: {},
  addOnIds: [],
  setRatioId: '',
  notes: '',
};

export function articleToForm(article: Article): ArticleForm {
  const { articleNo, name, kind, sizes, colours, taxKind, gstRateBp, isi } = article;
  // Turns the stock per size into one row per bound, as the grid needs it: { 7: { min: 2, max: 0 }
  // } gives a min row of { 7: 2 } and a max row of { 7: 0 }.
  const modelRow = (bound: 'min' | 'max') =>
    Object.fromEntries(Object.entries(article.modelStock ?? {}).map(([size, pairs]) => [size, pairs[bound]]));
  // Prices use || so that a stored 0 shows as an empty field, and the request writes the 0 again.
  // Counts use ?? instead, so a warranty of 0 days remains a visible 0. The size-wise switch is
  // not stored; it is on when at least one size has a price of its own.
  return {
    articleNo,
    name,
    kind,
    sizes,
    colours,
    photos: article.photos ?? [],
    taxKind,
    gstRateBp,
    isi,
    addOnIds: article.addOnIds ?? [],
    brandId: article.brandId ?? '',
    categoryId: article.categoryId ?? '',
    gender: article.gender ?? '',
    upper: article.upper ?? '',
    sole: article.sole ?? '',
    fit: article.fit ?? '',
    sizeScaleId: article.sizeScaleId ?? '',
    hsn: article.hsn ?? '',
    hsnManual: true,
    mrp: article.mrp || null,
    sizeWise: Object.keys(article.sizeMrp ?? {}).length > 0,
    sizeMrp: article.sizeMrp ?? {},
    wsp: article.wsp || null,
    cost: article.cost || null,
    season: article.season ?? '',
    rack: article.rack ?? '',
    supplierId: article.supplierId ?? '',
    warrantyDays: String(article.warrantyDays ?? ''),
    isiLicence: article.isiLicence ?? '',
    lowStockQty: String(article.lowStockQty ?? ''),
    model: { min: modelRow('min'), max: modelRow('max') },
    setRatioId: article.setRatioId ?? '',
    notes: article.notes ?? '',
  };
}

/**
 * Returns one message at a time. An MRP of null or 0 counts as missing and is reported before the
 * comparison with the cost, which applies only to users who see the cost. The extras step has no
 * check and gives null.
 */
export function articleStepError(form: ArticleForm, step: ArticleFormStep, seesCost: boolean): MessageKey | null {
  if (step === 'basic' && !form.name.trim()) return 'stock.wizard.needName';
  if (step === 'sizes' && form.sizes.length === 0) return 'stock.wizard.needSizes';
  if (step === 'colours' && form.colours.length === 0) return 'stock.wizard.needColours';
  if (step === 'prices' && !form.mrp) return 'stock.wizard.needMrp';
  if (step === 'prices' && mrpBelowCost(form, seesCost)) return 'stock.wizard.belowCost';
  return null;
}

/**
 * The empty text needs its own case, because Number('') is 0 and would store a value that nobody
 * typed.
 */
const numberOrNull = (digits: string) => (digits === '' ? null : Number(digits));

function modelStockOf({ model, sizes }: ArticleForm): Article['modelStock'] {
  // Goes by the ticked sizes, so numbers left in the grid for a size since removed are dropped. A
  // missing cell counts as 0, and a size with 0 in both rows is left out.
  const kept = sizes
    .map((size) => [size, { min: model.min?.[size] ?? 0, max: model.max?.[size] ?? 0 }] as const)
    .filter(([, { min, max }]) => min > 0 || max > 0);
  // Null, not an empty object, says that there is no model stock.
  return kept.length > 0 ? Object.fromEntries(kept) : null;
}

interface SaveSetting {
  /**
   * Sets the order of the sizes in the request. A ticked size that is not among these choices is
   * not sent.
   */
  sizeChoices: readonly string[];
  /** The pairs in stock bear stickers, so their MRP changes only by a revision, which asks what becomes of those. */
  stockInHand: boolean;
  /**
   * False keeps the cost out of the request, so a user who cannot see it does not overwrite it
   * with 0.
   */
  seesCost: boolean;
}

/** What the request leaves out keeps its stored value. */
export function buildArticleSaveRequest(
  form: ArticleForm,
  { sizeChoices, stockInHand, seesCost }: SaveSetting,
): ArticleSaveRequest {
  const { kind, taxKind, isi, photos, addOnIds, colours } = form;
  // Null and absence differ here: an emptied brand or note is sent as null, while a blank article
  // number, a locked MRP or a hidden cost is not sent. Spreading false or empty text adds no
  // property, which is what the conditional spreads rely on. Filtering sizeChoices, and not
  // form.sizes, puts the sizes in scale order whatever order they were ticked in: 8 then 7 is sent
  // as 7, 8.
  return {
    kind,
    taxKind,
    isi,
    photos,
    addOnIds,
    colours,
    ...(form.articleNo.trim() && { articleNo: form.articleNo.trim() }),
    name: form.name.trim(),
    brandId: form.brandId || null,
    categoryId: form.categoryId || null,
    gender: form.gender || null,
    upper: form.upper || null,
    fit: form.fit || null,
    sizeScaleId: form.sizeScaleId || null,
    hsn: form.hsn || null,
    supplierId: form.supplierId || null,
    setRatioId: form.setRatioId || null,
    sole: blankToNull(form.sole),
    season: blankToNull(form.season),
    rack: blankToNull(form.rack),
    notes: blankToNull(form.notes),
    sizes: sizeChoices.filter((size) => form.sizes.includes(size)),
    gstRateBp: taxKind === 'FIXED' ? form.gstRateBp : 0,
    wsp: form.wsp ?? 0,
    warrantyDays: numberOrNull(form.warrantyDays),
    lowStockQty: numberOrNull(form.lowStockQty),
    isiLicence: isi ? blankToNull(form.isiLicence) : null,
    modelStock: modelStockOf(form),
    ...(!stockInHand && { mrp: form.mrp ?? 0, sizeMrp: ownSizeMrps(form, form.sizes) }),
    ...(seesCost && { cost: form.cost ?? 0 }),
  };
}
