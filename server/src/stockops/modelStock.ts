/*
 * Sets how many pairs of each size an article should have in stock, by hand or from a size curve.
 * A curve holds each size's share in basis points; it is typed in or learned from sales, and both
 * ways end in saveCurve. Applying one spreads a total over the sizes of each chosen article and
 * stores a least and a most for each size. The same largest-remainder split serves both the shares
 * and the pairs, so each adds up exactly.
 */
import type { ArticleTitle } from '@mirvo/domain/api/stock.ts';
import type {
  ApplyCurveRequest,
  CurveApplyPreview,
  CurveLearnResult,
  LearnCurveRequest,
  ModelStock,
  SaveCurveRequest,
  SizeCurve,
} from '@mirvo/domain/api/stockops.ts';
import { addMonths } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { articles, variants } from '#articles/records.ts';
import { updateArticle } from '#articles/saveArticle.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands, categories } from '#masters/records.ts';
import { titleOf } from '#stock/holdings.ts';
import { netSales } from '#stock/netSales.ts';

export const sizeCurves = collection<SizeCurve>('sizeCurves', { what: 'curve' });

export function setModelStock(shop: ShopContext, articleId: string, modelStock: ModelStock | null): void {
  const { articleNo, sizes } = articles.get(shop, articleId);
  // Null has no sizes to check and clears the model stock. Otherwise each size must belong to the
  // article, and a least equal to the most is allowed.
  for (const [size, { min, max }] of Object.entries(modelStock ?? {})) {
    if (!sizes.includes(size)) throw refusal('MODEL_STOCK_SIZE_UNKNOWN', { articleNo, size });
    if (min > max) throw refusal('MODEL_STOCK_INVALID');
  }
  updateArticle(shop, articleId, { modelStock });
}

/** Whole parts in proportion to the weights, adding up to the total. Sizes that get nothing are left out. */
function spread(total: number, weights: [size: string, weight: number][]): [string, number][] {
  const weighed = weights.filter(([, weight]) => weight > 0);
  const whole = sumOf(weighed, ([, weight]) => weight);
  const parts = weighed.map(([size, weight]) => ({
    size,
    part: Math.floor((total * weight) / whole),
    rest: (total * weight) % whole,
  }));
  // Rounding down leaves fewer pairs over than there are sizes, and they go to the largest
  // remainders. 12 pairs on weights 2, 3 and 2 give 3, 5 and 3 with remainders 3, 1 and 3; the one
  // left over goes to the first, as ties keep their order: 4, 5, 3.
  const left = total - sumOf(parts, ({ part }) => part);
  // The sorted array is new but holds the same objects, so adding to them changes `parts`, which
  // keeps the order of the sizes.
  for (const nearest of parts.toSorted((a, b) => b.rest - a.rest).slice(0, left)) nearest.part += 1;
  return parts.filter(({ part }) => part > 0).map(({ size, part }) => [size, part]);
}

/**
 * The weights may be on any scale, such as pairs sold or percentages: 1 and 3 become 2,500 and
 * 7,500.
 */
const sharesOf = (weights: Record<string, number>) => Object.fromEntries(spread(10_000, Object.entries(weights)));

type CurveOrigin = Pick<SizeCurve, 'source' | 'months' | 'pairs' | 'learnedOn'>;
/**
 * As the default origin, this also turns a learned curve into a manual one when it is edited by
 * hand.
 */
const BY_HAND: CurveOrigin = { source: 'MANUAL', months: null, pairs: null, learnedOn: null };

export function saveCurve(shop: ShopContext, { id, ...request }: SaveCurveRequest, origin = BY_HAND): SizeCurve {
  // Without a positive weight, spread would return nothing and the curve would be empty.
  if (!Object.values(request.shares).some((weight) => weight > 0)) throw refusal('CURVE_SHARES_INVALID');
  if (request.brandId) brands.get(shop, request.brandId);
  const gender = request.categoryId ? categories.get(shop, request.categoryId).gender : null;
  // Origin, gender and shares come after the request so that they win over it. The gender follows
  // from the category, and the shares are scaled to 10,000.
  const fields = { ...request, ...origin, gender, shares: sharesOf(request.shares) };
  const curve = id ? sizeCurves.update(shop, id, fields) : sizeCurves.add(shop, fields);
  audit(
    shop,
    id ? 'SIZE_CURVE_EDIT' : 'SIZE_CURVE_CREATE',
    { name: curve.name },
    { entity: 'sizeCurve', entityId: curve.id },
  );
  return curve;
}

export function deleteCurve(shop: ShopContext, id: string): void {
  // Goes before the removal because the name is read from the curve that is about to go.
  audit(shop, 'SIZE_CURVE_DELETE', { name: sizeCurves.get(shop, id).name }, { entity: 'sizeCurve', entityId: id });
  sizeCurves.remove(shop, id);
}

export function learnCurve(
  shop: ShopContext,
  { brandId, categoryId, months, save, name }: LearnCurveRequest,
): CurveLearnResult {
  const articleIds = articles.distinct(shop, 'id', { where: { brandId, categoryId, kind: 'FOOTWEAR' } });
  // The end of today's date, such as -15, is put back behind the month, so the window starts on
  // the same day of an earlier month.
  const sales = netSales(shop, 'variantId', {
    articleId: { in: articleIds },
    date: { from: addMonths(shop.today, -months) + shop.today.slice(7) },
  });
  // Colours and articles are merged here, so only the size counts. A size with more returns than
  // sales has a negative sum, which spread leaves out.
  const bySize = Map.groupBy(variants.byId(shop, [...sales.keys()]).values(), (variant) => variant.size);
  const sold = Object.fromEntries(
    Array.from(bySize, ([size, made]) => [size, sumOf(made, ({ id }) => sales.get(id) ?? 0)]),
  );
  const pairs = sumOf(sales.values(), (qty) => qty);
  if (pairs <= 0) throw refusal('CURVE_NO_SALES', { months });

  const target = { brandId: brandId ?? null, categoryId: categoryId ?? null };
  // No id is passed, so learning adds a new curve each time. Without a name nothing is saved, but
  // the result still comes back.
  if (save && name)
    saveCurve(shop, { name, ...target, shares: sold }, { source: 'LEARNED', months, pairs, learnedOn: shop.today });
  return { pairs, months, shares: sharesOf(sold), sold };
}

/** The preview and the change itself are the same computation. */
export function applyCurve(
  shop: ShopContext,
  { curveId, totalMax, minBp, preview, ...chosen }: ApplyCurveRequest,
): CurveApplyPreview | { count: number } {
  const curve = sizeCurves.find(shop, curveId);
  if (!curve) throw refusal('CURVE_REQUIRED');
  // A brand or category in the request replaces both of the curve's own, even if only one is
  // given.
  const target =
    chosen.brandId || chosen.categoryId
      ? chosen
      : { brandId: curve.brandId ?? undefined, categoryId: curve.categoryId ?? undefined };
  if (!target.brandId && !target.categoryId) throw refusal('CURVE_TARGET_REQUIRED');

  const rows: CurveApplyPreview['rows'] = [];
  const skipped: ArticleTitle[] = [];
  for (const article of articles.list(shop, {
    where: { ...target, kind: 'FOOTWEAR', status: 'ACTIVE' },
    orderBy: 'articleNo',
  })) {
    // Sizes the article doesn't have drop out before the split, so the others share the full total
    // between them.
    const most = spread(
      totalMax,
      article.sizes.map((size) => [size, curve.shares[size] ?? 0]),
    );
    // Rounded up, so that a small size keeps a least above zero: at 5,000, a most of 3 gives 2 and
    // a most of 1 gives 1.
    const modelStock = Object.fromEntries(
      most.map(([size, max]) => [size, { min: Math.ceil((max * minBp) / 10_000), max }]),
    );
    if (most.length === 0) skipped.push(titleOf(article));
    else rows.push({ ...titleOf(article), sizes: article.sizes, modelStock });
  }
  const count = rows.length;
  if (preview) return { count, rows, skipped };

  // These writes go straight to the collection, and the change is announced once after the loop
  // instead of for each article.
  for (const { articleId, modelStock } of rows) articles.update(shop, articleId, { modelStock });
  audit(shop, 'MODEL_STOCK_BULK', { count, pairs: totalMax }, { entity: 'article' });
  shop.emit('article.changed');
  return { count };
}
