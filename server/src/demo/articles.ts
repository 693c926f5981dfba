/*
 * Fills a shop with a fixed range of sample shoes and accessories. `addArticles` turns each row of
 * `ARTICLES` into a saved article, creating its brand when the shop has none of that name, and
 * returns the articles with a lookup by number. Each one keeps its demand and, for every variant,
 * the number of pairs the shelf should hold. No stock is booked here: the helpers at the end read
 * what is on the shelf, or build document lines from an article. The shop's categories must exist
 * beforehand, as they supply the tax and size details.
 */
import { createArticleRequest } from '@mirvo/domain/api/articles.ts';
import { saveBrandRequest } from '@mirvo/domain/api/masters.ts';
import { createArticle } from '#articles/saveArticle.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt } from '#core/stockJournal.ts';
import { brands, categories, colours, defaultLocation } from '#masters/records.ts';
import { saveBrand } from '#masters/saveMaster.ts';
import { made } from './dice.ts';
import type { SampleSuppliers } from './people.ts';

/**
 * Compared by identity further down, as `FREE` is: a row with its own copy of the same sizes would
 * not be taken for a men's article.
 */
export const MEN = ['6', '7', '8', '9', '10'];
const WOMEN = ['4', '5', '6', '7', '8'];
const KIDS = ['8C', '9C', '10C', '11C', '12C', '13C'];
const SCHOOL = ['12C', '13C', '1', '2', '3', '4', '5'];
const FREE = ['FREE'];

/**
 * Given to the articles with a demand of 0.
 */
export const OLD_SEASON = 'Last season';

/** By the letters that its article numbers begin with. */
const BRANDS: Record<string, [name: string, supplier: keyof SampleSuppliers]> = {
  DR: ['Darbari Oak', 'leather'],
  ZP: ['Zipzora', 'sports'],
  NL: ['Neelpari', 'local'],
  RM: ['Rimjhim Walk', 'local'],
  TT: ['Tinku Toes', 'sports'],
  CM: ['Chamko Care', 'local'],
};

/** `demand` is how briskly it sells, from 0 (not at all) to 5. */
type Row = [no: string, name: string, category: string, sizes: string[], colours: string, mrp: number, demand: number];
/**
 * A row's position counts too, as cost and rack are derived from it, so a row put in between
 * shifts those of the rows after it. The price is in whole rupees, colours are separated by
 * spaces, and the first two letters of the number must be a key of `BRANDS`.
 */
const ARTICLES: Row[] = [
  ['DR-101', 'Oxford lace-up', 'FORMAL', MEN, 'Black Brown', 2799, 2],
  ['DR-102', 'Office slip-on', 'FORMAL', MEN, 'Black Tan', 1899, 3],
  ['DR-110', 'Penny loafer', 'CASUAL', MEN, 'Tan Navy', 1599, 2],
  ['DR-120', 'Ankle boot', 'BOOTS', MEN, 'Brown', 3499, 1],
  ['DR-130', 'Leather sandal', 'SANDAL', MEN, 'Brown Black', 1099, 3],
  ['DR-140', 'Wedding mojari', 'CASUAL', MEN, 'Maroon', 1399, 0],
  ['ZP-201', 'Road runner', 'SPORTS', MEN, 'Navy Grey', 1999, 4],
  ['ZP-202', 'Morning walker', 'SPORTS', MEN, 'Black Grey', 1299, 4],
  ['ZP-210', 'Court sneaker', 'CASUAL', MEN, 'White', 1499, 3],
  ['ZP-220', 'Trail trekker', 'SPORTS', MEN, 'Green', 2999, 0],
  ['NL-301', 'Everyday flat', 'LADIES', WOMEN, 'Beige Black', 599, 5],
  ['NL-302', 'Soft-sole sandal', 'LADIES', WOMEN, 'Tan Maroon', 849, 4],
  ['NL-310', 'Block heel', 'LADIES_HEEL', WOMEN, 'Black Beige', 1249, 2],
  ['NL-320', 'Party stiletto', 'LADIES_HEEL', WOMEN, 'Red', 1699, 0],
  ['RM-401', 'Hawai chappal', 'SLIPPER', MEN, 'Blue Black', 199, 5],
  ['RM-402', 'Cushion slider', 'SLIPPER', MEN, 'Grey Navy', 449, 4],
  ['RM-410', 'All-weather sandal', 'SANDAL', MEN, 'Black Brown', 649, 4],
  ['RM-420', 'Monsoon gumboot', 'GUMBOOT', MEN, 'Black', 799, 0],
  ['TT-501', 'School shoe', 'SCHOOL', SCHOOL, 'Black White', 649, 3],
  ['TT-510', 'Light-up sneaker', 'KIDS', KIDS, 'Blue Pink', 799, 2],
  ['TT-520', 'Play sandal', 'KIDS', KIDS, 'Red', 399, 2],
  ['CM-601', 'Cotton socks', 'SOCKS', FREE, 'Black White', 99, 3],
  ['CM-610', 'Wax polish', 'POLISH', FREE, 'Black Brown', 85, 2],
];

/** What the shop aims to hold of a size: most of the middle ones. */
function fullShelf(sizes: string[], size: string, demand: number): number {
  if (sizes === FREE) return 30;
  // For men's sizes and a demand of 2, sizes 6 and 10 get 3 + 1 = 4 pairs and those between 4 + 1
  // = 5. Halves round up, so a demand of 5 adds 3.
  return (size === sizes[0] || size === sizes.at(-1) ? 3 : 4) + Math.ceil(demand / 2);
}

function addArticle(shop: ShopContext, suppliers: SampleSuppliers, row: Row, index: number) {
  const [articleNo, name, code, sizes, colourNames, rupees, demand] = row;
  const [brandName, supplier] = made(BRANDS[articleNo.slice(0, 2)]);
  // Articles of one brand share its record: the first one saves it and the next ones find it.
  const brand =
    brands.first(shop, { where: { name: { sameText: brandName } } }) ??
    saveBrand(shop, saveBrandRequest.parse({ name: brandName }));
  const category = made(categories.first(shop, { where: { code } }));
  const { kind, gender, sizeScaleId, hsn, taxKind, gstRateBp } = category;
  // Rounds to a whole rupee before turning it into paise: 68 percent of 199 is 135.32, which
  // becomes 13500.
  const shareOfMrp = (percent: number) => Math.round((rupees * percent) / 100) * 100;
  // The cost runs through 52, 54, 56 and 58 percent of the price from row to row, so margins
  // differ. The category's own gender goes before the one guessed from the sizes.
  const { article, variants } = createArticle(
    shop,
    createArticleRequest.parse({
      articleNo,
      name,
      brandId: brand.id,
      categoryId: category.id,
      kind,
      gender: gender ?? (sizes === MEN ? 'MEN' : null),
      sizeScaleId,
      sizes,
      colours: colourNames
        .split(' ')
        .map((colour) => ({ name: colour, hex: colours.first(shop, { where: { name: colour } })?.hex })),
      hsn,
      taxKind,
      gstRateBp,
      mrp: rupees * 100,
      wsp: shareOfMrp(68),
      cost: shareOfMrp(52 + (index % 4) * 2),
      season: demand === 0 ? OLD_SEASON : null,
      rack: `${articleNo.charAt(0)}${(index % 3) + 1}`,
      supplierId: suppliers[supplier],
    }),
  );
  const pairs = variants.map((variant) => ({ ...variant, full: fullShelf(sizes, variant.size, demand) }));
  return { ...article, demand, pairs };
}

export type SampleArticle = ReturnType<typeof addArticle>;

/**
 * Counts the default location only and asks anew at each call, so sales made in between are
 * reflected.
 */
export const onShelf = (shop: ShopContext, { variantId }: { variantId: string }) =>
  stockAt(shop, variantId, defaultLocation(shop).id);

/** A document's line for the article's first colour, with as many pairs of every size. */
export function runOf({ id, pairs, sizes }: SampleArticle, each: number) {
  // The count is per size: 2 of each in five sizes makes a line of 10 pairs.
  const colour = made(pairs[0]).colour;
  return { articleId: id, colour, sizes: Object.fromEntries(sizes.map((size) => [size, each])) };
}

/** The size of which the shop has most: one that can be counted on to be there. */
export const plentiful = (shop: ShopContext, { pairs }: SampleArticle) =>
  made(pairs.toSorted((a, b) => onShelf(shop, b) - onShelf(shop, a))[0]);

export function addArticles(shop: ShopContext, suppliers: SampleSuppliers) {
  const articles = ARTICLES.map((row, index) => addArticle(shop, suppliers, row, index));
  return { articles, article: (no: string) => made(articles.find(({ articleNo }) => articleNo === no)) };
}
