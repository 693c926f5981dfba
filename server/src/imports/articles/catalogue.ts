import type { Category } from '@mirvo/domain/api/masters.ts';
import { comparable } from '@mirvo/domain/text.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands, categories, colours, sizeScales } from '#masters/records.ts';
import { ALL_TEXTS, bare, textsIn, wordReader } from '../words.ts';
import { sizeReader } from './sizes.ts';

/** By its name in any language. */
export const readCommonColour = wordReader(
  Object.keys(textsIn('en').footwear.colourName),
  (texts) => texts.footwear.colourName,
  {
    Black: 'काले, काली, kala, kali',
    Brown: 'भूरा, भूरे, भूरी',
    Blue: 'नीले, नीली',
    Grey: 'gray',
    Green: 'हरे, हरी',
    Yellow: 'पीले, पीली',
  },
);

/**
 * A built-in category also answers to its code ("Sports") and to its name in every language. "Belts / wallets" has two.
 */
export function namesOf({ name, code }: Category): string[] {
  if (!code) return [name];
  const labels = ALL_TEXTS.map(({ footwear }) => new Map(Object.entries(footwear.cat)).get(code) ?? name);
  return [code, ...labels, ...labels.flatMap((label) => label.split('/'))];
}

/** Finds a master by name, whatever its case and punctuation. A new name keeps the first spelling that was met. */
function nameBook<Entry extends { name: string }>(entries: readonly (readonly [name: string, entry: Entry])[]) {
  const keyOf = (name: string) => bare(name) || name;
  const stored = new Map(entries.map(([name, entry]) => [keyOf(name), entry]));
  const spellings = new Map<string, string>();
  return (typed: string): { name: string; stored?: Entry } => {
    const key = keyOf(typed);
    const name = stored.get(key)?.name ?? spellings.get(key) ?? typed;
    spellings.set(key, name);
    return { name, stored: stored.get(key) };
  };
}

/** What tells apart two articles that come without a number. */
export const nameKey = (brand: string | undefined, name: string) => [brand ?? '', name].map(comparable).join('\n');

export type Catalogue = ReturnType<typeof readCatalogue>;

/** What the shop has already, read once for all the rows of a sheet. */
export function readCatalogue(shop: ShopContext) {
  const scales = sizeScales.list(shop);
  const brandsById = brands.byId(shop);
  const categoriesById = categories.byId(shop);
  const accessories = [...categoriesById.values()].filter(({ code, kind }) => code && kind === 'ACCESSORY');
  /** Bags, belts and polish are known by their HSN where the list has no category for them, or a new one. */
  const accessoryOf = (code: string | null | undefined) =>
    accessories.find(({ hsn }) => hsn && code?.startsWith(hsn.slice(0, 4)));
  const colour = nameBook(colours.list(shop).map((entry) => [entry.name, entry]));
  const stored = articles.list(shop);
  const brandOf = ({ brandId }: StoredArticle) => brandsById.get(brandId ?? '');
  return {
    scales,
    readSize: sizeReader(scales),
    brand: nameBook([...brandsById.values()].map((entry) => [entry.name, entry])),
    category: nameBook([...categoriesById.values()].flatMap((entry) => namesOf(entry).map((name) => [name, entry]))),
    colour: (typed: string) => (colour(typed).stored ? colour(typed) : colour(readCommonColour(typed) ?? typed)),
    brandOf,
    categoryOf: ({ categoryId }: StoredArticle) => categoriesById.get(categoryId ?? ''),
    accessoryOf,
    /** All footwear has an HSN of chapter 64. */
    knowsHsn: (code: string | null) => code?.startsWith('64') || accessoryOf(code) !== undefined,
    chartOf: (category?: Category) => scales.find(({ id }) => id === category?.sizeScaleId),
    byNumber: new Map(stored.map((article) => [article.articleNo, article])),
    byName: Map.groupBy(stored, (article) => nameKey(brandOf(article)?.name, article.name)),
  };
}
