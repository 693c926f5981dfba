/*
 * Stores the planned articles of an import and books their opening stock. The new brands and
 * categories are made first, since the articles refer to them by id. Each plan then becomes a new
 * or a widened article, and the variants with barcodes from the file are added to it. Only after
 * all plans have gone through that does a second pass add the variants still lacking and gather
 * the stock entries, which are moved in a single call.
 */
import { randomUUID } from 'node:crypto';
import { saveBrandRequest, saveCategoryRequest, type Category } from '@mirvo/domain/api/masters.ts';
import { HSN_BY_MATERIAL } from '@mirvo/domain/footwear.ts';
import { stockItemOf } from '#articles/pairs.ts';
import { articles, variants, type StoredArticle, type StoredVariant } from '#articles/records.ts';
import { addVariant, draftArticle, nextArticleNo } from '#articles/saveArticle.ts';
import { addBarcode } from '#articles/variantEdits.ts';
import type { JournalSource } from '#core/journal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock } from '#core/stockJournal.ts';
import { saveBrand, saveCategory } from '#masters/saveMaster.ts';
import { savingRow } from '../plan.ts';
import type { Additions } from '../records.ts';
import type { Catalogue } from './catalogue.ts';
import type { PlannedArticle } from './plannedArticle.ts';
import { onChart } from './sizes.ts';

const colourOf = (catalogue: Catalogue, name: string) => ({
  name,
  hex: catalogue.colour(name).stored?.hex ?? null,
  photo: null,
});

/** What the sheet leaves out follows the category, as it does in the article form. That of a new one is only a guess. */
function newArticle(
  shop: ShopContext,
  catalogue: Catalogue,
  { details, colours, mrpBySize, cost }: PlannedArticle,
  brandId: string | undefined,
  category: Category | undefined,
): StoredArticle {
  // Only the sizes priced apart from the article are kept: with an MRP of 500 and sizes 6 at 500
  // and 7 at 550, sizeMrp holds just 7.
  const mrp = details.mrp ?? 0;
  const ownMrps = [...mrpBySize].filter(([, own]) => own !== mrp);
  // Without a stored category, the article's own HSN decides the kind and tax, as a new category
  // follows only the first of its articles. categoryId still points to that category.
  const goods = details.hsn && !details.category?.stored ? catalogue.accessoryOf(details.hsn) : category;
  // This chart is tried before the shop's others, so it wins whenever it holds all the sizes.
  const chart = catalogue.chartOf(goods);
  return draftArticle(shop, randomUUID(), {
    articleNo: details.articleNo ?? nextArticleNo(shop),
    name: details.name ?? '',
    brandId,
    categoryId: category?.id,
    kind: goods?.kind,
    taxKind: goods?.taxKind,
    gstRateBp: goods?.gstRateBp,
    gender: details.gender ?? goods?.gender,
    hsn: details.hsn ?? goods?.hsn,
    ...onChart([...mrpBySize.keys()], chart ? [chart, ...catalogue.scales] : catalogue.scales),
    colours: colours.map((name) => colourOf(catalogue, name)),
    mrp,
    sizeMrp: ownMrps.length > 0 ? Object.fromEntries(ownMrps) : null,
    wsp: details.wsp ?? 0,
    cost,
    season: details.season,
    rack: details.rack,
  });
}

/** An article that the shop has keeps its details, and gains only the colours, sizes and cost that it lacks. */
function widened(
  catalogue: Catalogue,
  article: StoredArticle,
  { colours, mrpBySize, cost }: PlannedArticle,
): StoredArticle {
  // Without new sizes the saved list stays untouched; otherwise old and new are put in order
  // together.
  const newSizes = [...mrpBySize.keys()].filter((size) => !article.sizes.includes(size));
  // Names must match exactly here, which works because coloursOf hands back the saved spelling of
  // a colour the article has.
  const newColours = colours.filter((name) => !article.colours.some((saved) => saved.name === name));
  return {
    ...article,
    cost,
    sizes: newSizes.length > 0 ? onChart([...article.sizes, ...newSizes], catalogue.scales).sizes : article.sizes,
    colours: [...article.colours, ...newColours.map((name) => colourOf(catalogue, name))],
  };
}

/** A new category is of the kind that the first of its articles shows by its HSN. */
function addCategory(shop: ShopContext, catalogue: Catalogue, name: string, planned: readonly PlannedArticle[]) {
  const first = planned.find(({ details }) => details.hsn && details.category?.name === name);
  // The spread comes first in the request below, so that the null id and the new name replace
  // those of the accessory found.
  const alike = catalogue.accessoryOf(first?.details.hsn) ?? { hsn: HSN_BY_MATERIAL.LEATHER };
  return saveCategory(shop, saveCategoryRequest.parse({ ...alike, id: null, name, active: true }));
}

const variantIn = (made: readonly StoredVariant[], { colour, size }: { colour: string; size: string }) =>
  made.find((variant) => variant.colour === colour && variant.size === size);

/** Numbers and barcodes that the file brings are stored first, so that none of them is given to another article. */
export function saveArticles(
  shop: ShopContext,
  source: JournalSource,
  catalogue: Catalogue,
  planned: readonly PlannedArticle[],
  { newBrands, newCategories }: { newBrands: string[]; newCategories: string[] },
): Additions {
  const brands = new Map(newBrands.map((name) => [name, saveBrand(shop, saveBrandRequest.parse({ name }))]));
  const categories = new Map(newCategories.map((name) => [name, addCategory(shop, catalogue, name, planned)]));

  function store(plan: PlannedArticle) {
    const { existing, details } = plan;
    const brand = details.brand?.stored ?? brands.get(details.brand?.name ?? '');
    const category = details.category?.stored ?? categories.get(details.category?.name ?? '');
    const article = existing
      ? widened(catalogue, existing, plan)
      : newArticle(shop, catalogue, plan, brand?.id, category);
    articles.put(shop, article);
    // Grows as barcodes are stored, and is searched again by the second pass.
    const made = existing ? variants.list(shop, { where: { articleId: article.id } }) : [];
    for (const { colour, size, barcodes } of plan.cells)
      for (const barcode of barcodes) {
        // Of a cell's barcodes A and B, A creates the variant and B then finds it and is added to
        // it.
        const old = variantIn(made, { colour, size });
        if (old) addBarcode(shop, old.id, barcode);
        else made.push(addVariant(shop, { articleId: article.id, colour, size }, barcode));
      }
    return { plan, article, made };
  }

  // Plans with a number go first, so nextArticleNo runs when those are stored: none, A1, none, B2
  // becomes A1, B2, none, none.
  const stored = planned
    .toSorted((a, b) => Number(!a.details.articleNo) - Number(!b.details.articleNo))
    .map((plan) => savingRow(plan.rows[0]?.row.number ?? 0, () => store(plan)));

  // Covers the whole grid of the stored article, even what the sheet leaves out: two colours in
  // three sizes give six entries.
  const changes = stored.flatMap(({ plan, article, made }) =>
    article.colours.flatMap(({ name: colour }) =>
      article.sizes.map((size) => {
        const variant = variantIn(made, { colour, size }) ?? addVariant(shop, { articleId: article.id, colour, size });
        const { qty = 0 } = plan.cells.find((cell) => cell.colour === colour && cell.size === size) ?? {};
        // A cost of 0 is passed on as null.
        return { ...stockItemOf({ article, variant }), type: 'OPENING', qty, cost: plan.cost || null } as const;
      }),
    ),
  );
  moveStock(shop, { ...source, noteCode: 'IMPORT_OPENING_STOCK' }, changes);
  shop.emit('article.changed');
  // Articles that were only widened are left out of the ids.
  return {
    ids: stored.filter(({ plan }) => !plan.existing).map(({ article }) => article.id),
    masterIds: [...brands.values(), ...categories.values()].map(({ id }) => id),
  };
}
