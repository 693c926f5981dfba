import { setImmediate } from 'node:timers/promises';
import type { OfflineVariant } from '@mirvo/domain/api/offline.ts';
import type { AddOn, SaleLookup } from '@mirvo/domain/api/sales.ts';
import { sellingPrice } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { describeVariant, inArticleOrder, scanCode } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import { afterCommit, jsonText } from '#core/answers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { secondsInShop, stockAt, stockLevels } from '#core/stockJournal.ts';
import { brands, defaultLocation } from '#masters/records.ts';

// The counter sells good pairs from the main location, so that is the stock it is told about.

export function lookUp(shop: ShopContext, code: string): SaleLookup {
  const scan = scanCode(shop, code, defaultLocation(shop).id);
  if (scan.kind === 'ARTICLE') return scan;
  const { stockQty: qty, variantId } = scan.variant;
  return { ...scan, stock: { qty, seconds: secondsInShop(shop, variantId) } };
}

const ARTICLES_PER_TURN = 50;

/** Every pair of these articles that can be sold. */
function offlineVariants(shop: ShopContext, articleIds: string[]): OfflineVariant[] {
  const where = { articleId: { in: articleIds } };
  const brandsById = brands.byId(shop);
  const mainId = defaultLocation(shop).id;
  const levels = Map.groupBy(stockLevels.list(shop, { where }), (level) => level.variantId);
  const made = Map.groupBy(variants.list(shop, { where: { ...where, active: true } }), (variant) => variant.articleId);
  return articles.list(shop, { where: { id: { in: articleIds } } }).flatMap((article) => {
    const brand = brandsById.get(article.brandId ?? '')?.name ?? null;
    return inArticleOrder(article, made.get(article.id)).map((variant) => {
      const own = levels.get(variant.id) ?? [];
      const good = own.find(({ locationId }) => locationId === mainId)?.GOOD ?? 0;
      const record = describeVariant(
        { article, variant },
        brand,
        good,
        sumOf(own, (level) => level.GOOD),
      );
      if (!shop.special('seeCost')) record.cost = undefined;
      return Object.assign(record, { altBarcodes: variant.altBarcodes, seconds: sumOf(own, (level) => level.SECONDS) });
    });
  });
}

/** An `OfflineCatalogue`, sent in short turns: every counter asks for it each five minutes, and scans must not wait. */
export const offlineCatalogue = () =>
  afterCommit((transact) => {
    const ids = transact((shop) => articles.distinct(shop, 'id'));

    async function* written() {
      yield '{"variants":[';
      let comma = '';
      for (let first = 0; first < ids.length; first += ARTICLES_PER_TURN) {
        const part = transact((shop) => offlineVariants(shop, ids.slice(first, first + ARTICLES_PER_TURN)));
        const rows = JSON.stringify(part).slice(1, -1);
        if (!rows) continue;
        yield comma + rows;
        comma = ',';
        await setImmediate();
      }
      yield ']}';
    }
    return jsonText(ReadableStream.from(written()).pipeThrough(new TextEncoderStream()));
  });

/** The accessories that go with these pairs, as far as they are in stock. */
export function addOnsFor(shop: ShopContext, variantIds: string[]): AddOn[] {
  const locationId = defaultLocation(shop).id;
  const onBill = articles.byId(
    shop,
    [...variants.byId(shop, variantIds).values()].map((variant) => variant.articleId),
  );
  const addOnIds = new Set([...onBill.values()].flatMap((article) => article.addOnIds));
  return [...addOnIds].flatMap((articleId) => {
    const article = articles.find(shop, articleId);
    const stocked = variants
      .list(shop, { where: { articleId, active: true } })
      .filter(({ id }) => stockAt(shop, id, locationId) > 0);
    if (!article || stocked.length === 0) return [];
    return {
      articleId,
      name: article.name,
      mrp: sellingPrice(article, article.mrp),
      variants: stocked.map(({ id, barcode }) => ({ variantId: id, barcode })),
    };
  });
}
