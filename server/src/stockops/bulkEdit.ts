/*
 * Changes prices and other fields on the articles that a filter picks, or shows beforehand what
 * would change, and separately lists footwear that lacks BIS details. A bulk edit has two stages:
 * planning holds each article's fields before and after, then the rows either go back as the
 * preview or are written one by one. The checks on the request, the new prices and the cost all
 * come before the first write. Prices are in paise and percentages in hundredths of a percent.
 */
import type {
  BisMissingList,
  BisMissingQuery,
  BisMissingRow,
  BulkEditPreview,
  BulkEditRequest,
  BulkEditRow,
  BulkFields,
  PriceChange,
} from '@mirvo/domain/api/stockops.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { BIS_MISSING_REASONS, type PriceEnding } from '@mirvo/domain/stockops.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { changeMrp, updateArticle } from '#articles/saveArticle.ts';
import { audit, changedKeys } from '#core/audit.ts';
import { withChanges } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands } from '#masters/records.ts';
import { goodPairsByArticle, titleOf } from '#stock/holdings.ts';
import { suppliers } from '#suppliers/records.ts';

type Prices = BulkFields & Pick<StoredArticle, 'sizeMrp'>;

interface PlannedRow extends BulkEditRow {
  before: Prices;
  after: Prices;
}

/** In paise: the prices of an ending lie `step` apart, each `under` below a round one. */
const ENDINGS: Record<PriceEnding, { step: number; under: number }> = {
  RUPEE: { step: 1_00, under: 0 },
  NINE: { step: 10_00, under: 1_00 },
  NINETY_NINE: { step: 100_00, under: 1_00 },
  TEN: { step: 10_00, under: 0 },
};

/** The nearest price with the ending. Where that would turn a raise into a cut, or a cut into a raise, the price stays. */
export function changedPrice(
  price: number,
  { mode, value, ending }: Pick<PriceChange, 'mode' | 'value' | 'ending'>,
): number {
  // A negative value is a cut. 1,000.00 raised by 500, which is 5%, gives 1,050.00; with NINE,
  // 105,100 / 1,000 rounds to 105, and 105,000 - 100 is 1,049.00.
  const exact = price + (mode === 'PERCENT' ? (price * value) / 10_000 : value);
  if (exact <= 0) throw refusal('BULK_PRICE_INVALID');
  const { step, under } = ENDINGS[ending];
  // Adding `under` before the rounding finds the nearest ended price, not the nearest round one.
  // At least one step is kept, so the result can't fall to zero: with NINE the lowest is 9.00.
  const ended = Math.max(1, Math.round((exact + under) / step)) * step - under;
  // With NINETY_NINE, 1,020.00 raised by 1% to 1,030.20 would end at 999.00, so it stays at
  // 1,020.00.
  return value > 0 ? Math.max(price, ended) : Math.min(price, ended);
}

/**
 * A change of the MRP moves the sizes' own MRPs too, each worked out from its own price. An
 * article's MRP or WSP that is null or zero passes through as it is and doesn't reach the refusal
 * in changedPrice.
 */
function changedPrices({ mrp, sizeMrp, wsp }: Prices, change: PriceChange): Partial<Prices> {
  if (change.field === 'wsp') return { wsp: wsp && changedPrice(wsp, change) };
  return {
    mrp: mrp && changedPrice(mrp, change),
    sizeMrp:
      sizeMrp && Object.fromEntries(Object.entries(sizeMrp).map(([size, own]) => [size, changedPrice(own, change)])),
  };
}

/** A size may have an MRP of its own. */
function goesBelowCost(before: Prices, after: Prices, cost: number): boolean {
  // Only prices that this edit moves are compared with the cost, so an article that already lay
  // below it can still get a new rack or season. An MRP equal to the cost passes.
  const sizes = Object.entries(after.sizeMrp ?? {}).filter(([size, own]) => own !== before.sizeMrp?.[size]);
  const changed = [...(after.mrp === before.mrp ? [] : [after.mrp]), ...sizes.map(([, own]) => own)];
  return changed.some((mrp) => mrp < cost);
}

function plannedRows(shop: ShopContext, { filter, change: { price, ...fields } }: BulkEditRequest): PlannedRow[] {
  const good = goodPairsByArticle(shop);
  return articles
    .list(shop, { where: { ...filter, season: { sameText: filter.season } }, orderBy: 'articleNo' })
    .flatMap((article) => {
      const { mrp, sizeMrp, wsp, season, rack, status, supplierId, lowStockQty, cost } = article;
      const before = { mrp, sizeMrp, wsp, season, rack, status, supplierId, lowStockQty };
      const after = withChanges(before, { ...fields, ...(price && changedPrices(before, price)) });
      // An article that already has the wanted values drops out here, so it is neither counted nor
      // written.
      if (changedKeys(before, after).length === 0) return [];
      const warnings: BulkEditRow['warnings'] = goesBelowCost(before, after, cost) ? ['MRP_BELOW_COST'] : [];
      return { ...titleOf(article), stockQty: good.get(article.id) ?? 0, cost, warnings, before, after };
    });
}

const withoutSizeMrp = ({ sizeMrp, ...fields }: Prices): BulkFields => fields;

/** The preview and the change itself are the same computation, and one refused article stops the whole change. */
export function bulkEdit(shop: ShopContext, request: BulkEditRequest): BulkEditPreview | { count: number } {
  const { filter, change } = request;
  // A filter without a single value set would pick the whole shop's articles.
  if (!Object.values(filter).some(Boolean)) throw refusal('BULK_EDIT_TARGET_REQUIRED');
  if (Object.keys(change).length === 0) throw refusal('BULK_EDIT_EMPTY');
  // changedPrice treats whatever isn't above zero as a cut, so a zero would lower prices through
  // the ending alone: 1,000.00 with NINE would become 999.00.
  if (change.price?.value === 0) throw refusal('BULK_PRICE_INVALID');
  if (change.supplierId) suppliers.get(shop, change.supplierId);

  const rows = plannedRows(shop, request);
  if (request.preview)
    return {
      count: rows.length,
      rows: rows.map((row) => ({ ...row, before: withoutSizeMrp(row.before), after: withoutSizeMrp(row.after) })),
    };

  // The preview only warns about these rows. The change itself is refused with the numbers of all
  // of them, before anything is written.
  const belowCost = rows.filter((row) => row.warnings.length > 0).map((row) => row.articleNo);
  if (belowCost.length > 0) throw refusal('MRP_BELOW_COST', { articles: belowCost });
  const { price, ...fields } = change;
  for (const { articleId, after } of rows) {
    // The MRPs are taken out of what updateArticle gets and go through changeMrp, which also needs
    // to know about the old stickers. A WSP stays among the other fields.
    const { mrp, sizeMrp, ...others } = after;
    if (price?.field === 'mrp')
      changeMrp(shop, articleId, { mrp, sizeMrp, keepOldSticker: price.keepOldSticker ?? false });
    // As on the article's page: a clearance price left behind would come back unseen with the next clearance.
    updateArticle(shop, articleId, change.status === 'ACTIVE' ? { ...others, clearancePrice: null } : others);
  }
  audit(shop, 'ARTICLE_BULK_EDIT', {
    count: rows.length,
    keys: [...(price ? [price.field] : []), ...Object.keys(fields)],
  });
  return { count: rows.length };
}

/**
 * Lists the footwear with at least one thing missing, beside the count of all footwear looked at.
 * `inStock` narrows both, because it is applied before either is counted.
 */
export function bisMissing(shop: ShopContext, { inStock, ...filter }: BisMissingQuery): BisMissingList {
  const good = goodPairsByArticle(shop);
  const brandsById = brands.byId(shop);
  const footwear = articles
    .list(shop, { where: { ...filter, kind: 'FOOTWEAR' }, orderBy: 'articleNo' })
    .map((article): BisMissingRow => {
      const { isi, isiLicence } = article;
      const brand = brandsById.get(article.brandId ?? '');
      const brandLicence = brand?.isiLicence ?? null;
      // The brand's licence stands in for the article's own, so LICENCE is missing only when
      // neither has one. The ISI flag has no such fallback.
      const lacks = { ISI_FLAG: !isi, LICENCE: !isiLicence && !brandLicence };
      const missing = BIS_MISSING_REASONS.filter((reason) => lacks[reason]);
      return {
        ...titleOf(article),
        brand: brand?.name ?? null,
        stockQty: good.get(article.id) ?? 0,
        missing,
        isiLicence,
        brandLicence,
      };
    })
    .filter((row) => !inStock || row.stockQty > 0);
  const rows = footwear.filter((row) => row.missing.length > 0);
  return { missing: rows.length, total: footwear.length, pairs: sumOf(rows, (row) => row.stockQty), rows };
}
