/*
 * Plans the import of an article sheet: reads the rows, checks them against the shop and each
 * other, and gathers them into articles with colours, sizes, prices and opening stock. Faults are
 * noted on the rows with `row.fail`, and later steps look at `row.isSound`, so the order of the
 * checks counts. An article is kept if its rows are all sound. The plan holds a preview, totals
 * and a `save` function that stores those articles.
 */
import type { ArticlePreviewRow, ImportSheetLayout } from '@mirvo/domain/api/imports.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import { getPair, mrpOf } from '#articles/pairs.ts';
import { barcodes, variants, type StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels, stockMoves } from '#core/stockJournal.ts';
import { articleLayoutOf } from '../matchColumns.ts';
import { PREVIEW_ROWS, repeatFinder, type Planner } from '../plan.ts';
import { readCatalogue, type Catalogue } from './catalogue.ts';
import type { PlannedArticle, PlannedCell } from './plannedArticle.ts';
import { readArticleRow, type ArticleRow } from './readRow.ts';
import { saveArticles } from './saveArticles.ts';

/** An article may have this many colours, and as many sizes. */
const MAX_GRID_SIDE = 60;

/** Each detail comes from the first row that gives it. */
function mergedDetails(first: ArticleRow, rest: readonly ArticleRow[]): ArticleRow['details'] {
  // Nulls are dropped so that a gap in an earlier row does not hide what a later one gives. If the
  // first row has an MRP of 999 and no brand, and the second has 1099 and a brand, the result is
  // 999 with that brand.
  const given = (details: object) => Object.fromEntries(Object.entries(details).filter(([, value]) => value !== null));
  return rest.reduce((merged, { details }) => ({ ...details, ...given(merged) }), first.details);
}

function checkBarcodes(shop: ShopContext, rows: readonly ArticleRow[]): void {
  const isRepeat = repeatFinder();
  for (const { row, barcode, colours, counts } of rows) {
    if (!barcode) continue;
    // A barcode stands for one colour in one size. A row of 2 colours and 3 sizes covers 6 such
    // pairs, and the code could not tell them apart.
    if (colours.length * counts.length > 1) row.fail('barcode', 'BARCODE_NEEDS_VARIANT_ROWS');
    const holder = barcodes.find(shop, barcode);
    if (holder) {
      const { article, variant } = getPair(shop, holder.variantId);
      row.fail('barcode', 'BARCODE_TAKEN', { articleNo: article.articleNo, size: variant.size });
    }
    // Asked even when the barcode is taken already, so that the finder remembers it for the rows
    // below.
    if (isRepeat(barcode)) row.fail('barcode', 'BARCODE_DUPLICATE_IN_FILE');
  }
}

/** What is counted, by whatever means, is all that there is. */
const COUNTED: readonly StockMoveType[] = ['OPENING', 'ADJUST', 'AUDIT'];

/**
 * Opening stock is for colours of which none was entered, so that a corrected sheet neither doubles the pairs nor brings
 * back sold ones. Those that were sold before the first sheet came are still to be taken off its pairs.
 */
function checkOldStock(shop: ShopContext, article: StoredArticle, rows: readonly ArticleRow[]): void {
  const made = variants.list(shop, { where: { articleId: article.id } });
  const counted = stockMoves.sumBy(shop, 'qty', ['colour', 'type'], {
    where: { articleId: article.id, type: { in: COUNTED } },
  });
  // Sales are not among the counted types, so a colour whose 12 opening pairs have been sold is
  // still entered.
  const entered = new Set(counted.filter(({ total }) => total > 0).map(({ colour }) => colour));
  for (const { row, colours, counts } of rows) {
    for (const { size, qty, field } of counts) {
      // Catches pairs that came in some other way, such as on a purchase. This blocks just the
      // size that has stock, whereas a counted colour is blocked in all its sizes.
      const stocked = made.some(
        ({ id, ...cell }) =>
          cell.size === size &&
          colours.includes(cell.colour) &&
          stockLevels.count(shop, { where: { variantId: id, GOOD: { above: 0 } } }) > 0,
      );
      // A quantity of 0 passes, so a sheet may name the sizes of an old article without touching
      // its stock.
      if (qty > 0 && (stocked || colours.some((colour) => entered.has(colour))))
        row.fail(field, 'STOCK_ALREADY_ENTERED');
    }
  }
}

const pairsIn = (cells: readonly PlannedCell[]) => sumOf(cells, ({ qty }) => qty);

/**
 * Works through the rows of one article in sheet order, because prices and cells met earlier
 * decide how later rows are read. It returns a plan even when rows have failed; the caller drops
 * those articles.
 */
function planArticle(
  shop: ShopContext,
  catalogue: Catalogue,
  layout: ImportSheetLayout,
  first: ArticleRow,
  rest: ArticleRow[],
): PlannedArticle {
  const rows = [first, ...rest];
  const { existing } = first;
  const details = mergedDetails(first, rest);
  const brand = existing ? catalogue.brandOf(existing) : details.brand;
  for (const { row, details: own } of rows)
    if (brand && own.brand && own.brand.name !== brand.name)
      row.fail('brand', 'ARTICLE_OF_OTHER_BRAND', { brand: brand.name });
  if (existing)
    checkOldStock(
      shop,
      existing,
      rows.filter(({ row }) => row.isSound),
    );
  if (!existing && details.name === null) first.row.fail('name', 'REQUIRED');
  if (!existing && details.mrp === null) first.row.fail('mrp', 'REQUIRED');
  // Its colours may have rows of their own.
  const isOldColour = repeatFinder();
  // `filter` goes through all the colours, where `some` would stop at the first repeat and leave
  // the rest of the row unremembered.
  for (const { row, colours } of layout === 'ARTICLE_ROWS' ? rows : [])
    if (colours.filter(isOldColour).length > 0)
      row.fail(details.articleNo ? 'articleNo' : 'name', 'ARTICLE_DUPLICATE_IN_FILE');

  const mrpBySize = new Map<string, number>();
  const cells = new Map<string, PlannedCell>();
  let value = 0;
  for (const { row, details: own, colours, counts, barcode } of rows) {
    // The row's own cost comes first, then the one merged from all rows, then the stored one. It
    // is used to value the pairs and to check the price.
    const cost = own.cost ?? details.cost ?? existing?.cost ?? 0;
    for (const { size, qty, field } of counts) {
      // An old article keeps its stored prices whatever the sheet says. For a new one, a row
      // without a price takes that of the same size further up before the article's: if size 8 was
      // given 1200 and the article 999, it gets 1200.
      const mrp = existing ? mrpOf(existing, size) : (own.mrp ?? mrpBySize.get(size) ?? details.mrp);
      const known = colours.flatMap((colour) => cells.get(`${colour}\n${size}`) ?? []);
      // Each lot of a size may have come with a sticker of its own.
      const isLot = barcode && mrp === mrpBySize.get(size) && known.every((cell) => cell.barcodes.length > 0);
      // A row that has failed already is not blamed for the repeat as well.
      if (known.length > 0 && !isLot) {
        if (row.isSound) row.fail(field, 'VARIANT_DUPLICATE_IN_FILE');
      } else if (mrp !== null) {
        // A size has one price in all colours: after black in size 8 at 999, brown in size 8 at
        // 1099 fails.
        if (mrp === 0) row.fail('mrp', 'AMOUNT_INVALID');
        else if (mrp !== (mrpBySize.get(size) ?? mrp)) row.fail('mrp', 'MRP_OF_OTHER_COLOUR');
        else mrpBySize.set(size, mrp);
        if (!existing && mrp < cost) row.fail('mrp', 'MRP_BELOW_COST');
      }
      // The quantity holds for each colour, so 2 colours with 3 pairs make 6. Another lot adds to
      // the cell: 6 and then 4 pairs give 10, with both barcodes kept.
      for (const colour of colours) {
        const key = `${colour}\n${size}`;
        const cell = cells.get(key) ?? { colour, size, qty: 0, barcodes: [] };
        cells.set(key, { ...cell, qty: cell.qty + qty, barcodes: cell.barcodes.concat(barcode ?? []) });
        value += qty * cost;
      }
    }
  }
  const colours = [...new Set(rows.flatMap((one) => one.colours))];
  if (Math.max(colours.length, mrpBySize.size) > MAX_GRID_SIDE) first.row.fail('', 'OTHER');

  // Half an article would be harder to put right than none of it.
  if (rows.some(({ row }) => !row.isSound))
    for (const { row } of rows) if (row.isSound) row.fail('', 'ARTICLE_HAS_ERRORS');
  const planned = [...cells.values()];
  // The cost is weighted by pairs: 10 at 500 and 5 at 800 give 9000 / 15 = 600. Without any value
  // there may be no pairs to divide by, so the stated cost is used.
  const average = value > 0 ? Math.round(value / pairsIn(planned)) : (details.cost ?? 0);
  // A stored cost wins over the sheet's average unless it is 0.
  return { rows, existing, details, colours, mrpBySize, cost: existing?.cost || average, cells: planned };
}

function previewRows(
  catalogue: Catalogue,
  { rows, existing, details, mrpBySize, cost }: PlannedArticle,
): ArticlePreviewRow[] {
  // Sizes are left empty when they are filed under the sizes column but the row has nothing there.
  // The price shown is that of the row's first size.
  return rows.map(({ row, colours, counts }) => ({
    row: row.number,
    articleNo: existing?.articleNo ?? details.articleNo ?? '',
    name: existing?.name ?? details.name ?? '',
    brand: (existing ? catalogue.brandOf(existing) : details.brand)?.name ?? null,
    category: (existing ? catalogue.categoryOf(existing) : details.category)?.name ?? null,
    colours,
    sizes: counts[0]?.field === 'sizes' && !row.raw('sizes') ? [] : counts.map(({ size }) => size),
    mrp: mrpBySize.get(counts[0]?.size ?? '') ?? 0,
    wsp: existing?.wsp ?? details.wsp ?? 0,
    cost,
    pairs: colours.length * sumOf(counts, ({ qty }) => qty),
    existing: Boolean(existing),
  }));
}

export const planArticles: Planner = (shop, sheetRows, sheet) => {
  const layout = articleLayoutOf(sheet);
  const catalogue = readCatalogue(shop);
  const rows = sheetRows.map((row) => readArticleRow(row, catalogue, layout, sheet));
  // Has to come before the planning, so that a bad barcode keeps its whole article out.
  checkBarcodes(shop, rows);
  // Rows of an old article are grouped by the stored object itself, which works because the
  // catalogue is read once and hands out the same object for each row.
  const sound = [...Map.groupBy(rows, ({ key, existing }) => existing ?? key).values()]
    .flatMap(([first, ...rest]) => (first ? planArticle(shop, catalogue, layout, first, rest) : []))
    .filter((article) => article.rows.every(({ row }) => row.isSound));

  const added = sound.filter(({ existing }) => !existing);
  const cells = sound.flatMap((article) => article.cells);
  // Old articles keep their brand and category, so names are gathered from new ones alone.
  const newNames = (master: 'brand' | 'category') => [
    ...new Set(added.flatMap(({ details: { [master]: named } }) => (named && !named.stored ? named.name : []))),
  ];
  const masters = { newBrands: newNames('brand'), newCategories: newNames('category') };
  // Tells whether the kind of an article is clear, from a stored category or from its HSN. New
  // articles where neither helps, nor another article of the same category, are counted in
  // `asFootwear`.
  const isKnown = ({ category, hsn }: ArticleRow['details']) => category?.stored ?? catalogue.knowsHsn(hsn);
  // A new category is of the kind that one of its articles shows.
  const known = new Set(added.flatMap(({ details }) => (isKnown(details) && details.category?.name) || []));
  // Cutting the articles first saves work and loses nothing: they are in the order of their first
  // rows, so a later article cannot have a row among the first PREVIEW_ROWS.
  const preview = sound.slice(0, PREVIEW_ROWS).flatMap((article) => previewRows(catalogue, article));
  return {
    layout,
    firstRows: { kind: 'ARTICLES', preview: preview.toSorted((a, b) => a.row - b.row).slice(0, PREVIEW_ROWS) },
    totals: {
      articles: added.length,
      existingArticles: sound.length - added.length,
      variants: cells.length,
      pairs: pairsIn(cells),
      stockValue: sumOf(sound, (article) => article.cost * pairsIn(article.cells)),
      pairsOfNoSize: sumOf(
        sound.flatMap((article) => article.rows),
        (row) => row.pairsOfNoSize,
      ),
      asFootwear: added.filter(({ details }) => !isKnown(details) && !known.has(details.category?.name ?? '')).length,
    },
    ...masters,
    // Storing is left to this call, which works from the catalogue and articles as they were when
    // planned.
    save: (source) => saveArticles(shop, source, catalogue, sound, masters),
  };
};
