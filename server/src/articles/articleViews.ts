/*
 * Builds the answers about articles: a single article, a page of the list, and the grid of colours
 * by sizes. Quantities are not part of the stored article but are summed from the stock levels on
 * each call. `articleView` supplies the article's own members for all three, and the list hands it
 * the sales of the whole page, so that they are looked up once. In the grid everything starts from
 * single cells, from which the rows, the gaps and the totals are derived.
 */
import type {
  Article,
  ArticleList,
  articleListQuery,
  ArticleStock,
  StockCell,
  StockRow,
} from '@mirvo/domain/api/articles.ts';
import { stockLevel } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { z } from 'zod';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels, stockMoves } from '#core/stockJournal.ts';
import { brands, categories, locations } from '#masters/records.ts';
import { lastSales } from '#stock/netSales.ts';
import { mrpOf, oldMrpPairs, pairByBarcode } from './pairs.ts';
import { articles, variants, type StoredArticle } from './records.ts';
import { arrivalsOf, lastArrival } from './stockAge.ts';

/**
 * `createdAt`, `typedCost` and `typedAway` are taken out here so that the spread below does not
 * send them along.
 */
export function articleView(
  shop: ShopContext,
  { createdAt, typedCost, typedAway, ...article }: StoredArticle,
  soldOn = lastSales(shop, { articleId: article.id }),
): Article {
  const articleId = article.id;
  // Only moves that add pairs count, so a correction downwards is not taken for the first arrival.
  const firstIn = stockMoves.first(shop, { where: { articleId, qty: { above: 0 } }, orderBy: 'date' });
  return {
    ...article,
    // The MRP may have been cut below it since.
    clearancePrice: article.clearancePrice && Math.min(article.clearancePrice, article.mrp),
    firstStockedOn: firstIn?.date ?? null,
    lastSoldOn: soldOn.get(articleId) ?? null,
    stockQty: stockLevels.sum(shop, 'GOOD', { where: { articleId } }),
  };
}

/**
 * Adds up the good pairs of each size over all colours and locations: 2 black and 3 tan pairs of
 * size 8 give 5. A size with no active variant is left out, while one without any stock level
 * shows 0.
 */
function sizeStockOf(shop: ShopContext, articleId: string): Record<string, number> {
  const levels = Map.groupBy(stockLevels.list(shop, { where: { articleId } }), (level) => level.variantId);
  const bySize = Map.groupBy(variants.list(shop, { where: { articleId, active: true } }), (variant) => variant.size);
  return Object.fromEntries(
    [...bySize].map(([size, made]) => [
      size,
      sumOf(
        made.flatMap(({ id }) => levels.get(id) ?? []),
        (level) => level.GOOD,
      ),
    ]),
  );
}

export function listArticles(
  shop: ShopContext,
  { q, inStock, season, status, page, limit, ...filter }: z.output<typeof articleListQuery>,
): ArticleList {
  // A text that is a pair's barcode fixes the article by its id, and the search in names and
  // numbers is switched off below, as it would look for the barcode there.
  const scannedId = q ? pairByBarcode(shop, q)?.article.id : undefined;
  // Together with a barcode, only that article's levels are looked at. If it has no good pairs
  // this is an empty list, which must stay a filter that lets nothing through, whereas `undefined`
  // means no filter.
  const stocked = inStock
    ? stockLevels.distinct(shop, 'articleId', { where: { articleId: scannedId, GOOD: { above: 0 } } })
    : undefined;
  // A discontinued article shows only when asked for: by its status, by its barcode, or for the pairs that it still has.
  const onSale = scannedId || inStock ? undefined : ({ not: 'DISCONTINUED' } as const);
  const { rows, total } = articles.page(shop, {
    where: {
      ...filter,
      status: status ?? onSale,
      season: { sameText: season },
      id: { in: stocked ?? (scannedId ? [scannedId] : undefined) },
    },
    search: { text: scannedId || !q ? undefined : q, in: ['name', 'articleNo'] },
    orderBy: 'articleNo',
    page,
    limit,
  });
  // One lookup for the page, where `articleView` would otherwise make one for each row.
  const soldOn = lastSales(shop, { articleId: { in: rows.map(({ id }) => id) } });
  const brandsById = brands.byId(shop);
  const categoriesById = categories.byId(shop);
  return {
    total,
    rows: rows.map((article) => {
      const category = categoriesById.get(article.categoryId ?? '');
      return {
        ...articleView(shop, article, soldOn),
        brand: brandsById.get(article.brandId ?? '')?.name ?? null,
        category: category?.name ?? null,
        categoryCode: category?.code ?? null,
        sizeStock: sizeStockOf(shop, article.id),
      };
    }),
  };
}

/** The smallest and the largest size of a long run sell little, and their lack does not break it. */
export function coreSizesOf(sizes: string[]): string[] {
  // Sizes 6 to 10 are five, so 7, 8 and 9 are the core; of 6 to 9 all four are. The sizes must
  // come in order, as the ends are cut off by position.
  return sizes.length > 4 ? sizes.slice(1, -1) : sizes;
}

/** The colour-by-size grid of one article, at one location or over all. */
export function articleStock(shop: ShopContext, articleId: string, locationId?: string): ArticleStock {
  const article = articles.get(shop, articleId);
  // Inactive variants are read too: pairs left of them still count in their cell, though `made` is
  // false there.
  const made = variants.list(shop, { where: { articleId } });
  const everywhere = stockLevels.list(shop, { where: { articleId } });
  // The cells count only the chosen location. The list by location below uses `everywhere`, so it
  // stays the same whichever one is chosen, and the arrivals are not narrowed either.
  const here = everywhere.filter((level) => !locationId || level.locationId === locationId);
  const arrivals = arrivalsOf(shop, { articleId });
  const lowAt = article.lowStockQty ?? shop.settings.lowStockQty;
  const coreSizes = coreSizesOf(article.sizes);
  /** What never came is not sold out. */
  const isSoldOut = ({ made: isMade, qty, variantId }: StockCell) =>
    isMade && qty <= 0 && here.some((level) => level.variantId === variantId);

  // A colour and size without a variant still gives a cell, with zero pairs and null ids, so that
  // each row has one cell per size. Pairs on display are capped by the good pairs at each
  // location: 3 meant for display where 2 are left count as 2.
  function cellOf(colour: string, size: string): StockCell {
    const variant = made.find((one) => one.colour === colour && one.size === size);
    const levels = here.filter((level) => level.variantId === variant?.id);
    const qty = sumOf(levels, (level) => level.GOOD);
    const damaged = sumOf(levels, (level) => level.DAMAGED);
    const seconds = sumOf(levels, (level) => level.SECONDS);
    return {
      size,
      variantId: variant?.id ?? null,
      made: variant?.active ?? false,
      status: stockLevel(qty, lowAt),
      qty,
      damaged,
      seconds,
      display: sumOf(levels, (level) => Math.max(0, Math.min(level.GOOD, variant?.display[level.locationId] ?? 0))),
      mrp: mrpOf(article, size),
      oldMrp: variant?.oldMrp ?? null,
      oldMrpQty: variant ? oldMrpPairs(variant, qty + damaged + seconds) : 0,
      barcode: variant?.barcode ?? null,
      lastInOn: lastArrival(arrivals.filter((move) => move.variantId === variant?.id)),
    };
  }

  const rows = article.colours.map(({ name: colour, hex }): StockRow => {
    const cells = article.sizes.map((size) => cellOf(colour, size));
    const total = sumOf(cells, (cell) => cell.qty);
    const gaps = cells.filter((cell) => isSoldOut(cell) && coreSizes.includes(cell.size));
    // A colour with nothing left is not broken but gone. With 5 pairs of 7, none of 8 and 5 of 9,
    // size 8 is missing; with none of any size, the list is empty.
    const missing = total > 0 ? gaps.map((cell) => cell.size) : [];
    return { colour, hex, total, broken: missing.length > 0, missing, cells };
  });

  // The size totals pick cells by column, which works because the cells of each row follow the
  // order of `article.sizes`.
  return {
    article: articleView(shop, article),
    sizes: article.sizes,
    coreSizes,
    rows,
    sizeTotals: article.sizes.map((size, column) => ({ size, qty: sumOf(rows, (row) => row.cells[column]?.qty ?? 0) })),
    total: sumOf(rows, (row) => row.total),
    byLocation: locations
      .list(shop)
      .filter(({ id }) => everywhere.some((level) => level.locationId === id))
      .map(({ id, name }) => ({
        id,
        name,
        qty: sumOf(everywhere, (level) => (level.locationId === id ? level.GOOD : 0)),
      })),
    lowAt,
  };
}
