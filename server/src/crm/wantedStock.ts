import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { GENDERS, type Gender } from '@mirvo/domain/masters.ts';
import { articles, type StoredArticle, variants } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';
import { namesOf } from '#imports/articles/catalogue.ts';
import { brands, categories } from '#masters/records.ts';
import { goodPairs } from '#stock/holdings.ts';
import { choicesIn, isForChild, isForSmallChild, isNamed, plainWords, withChildSizes } from './wishWords.ts';

/** A pair as a customer asked for it: exactly, or by as much as is known. */
type WantedPair = Partial<
  Record<'variantId' | 'articleId' | 'articleText' | 'brandId' | 'categoryId' | 'colour' | 'size', string | null>
>;

/** Leaves out pairs of which more is known than the wish says. */
type Choice = (variantId: string) => boolean;

type PairsInStock = SpecialOrder['stockVariants'][number] & { variantId: string; articleId: string };

const ARTICLES_AT_ONCE = 50;

/** In whose words a pair is asked for. */
const WEARERS: Record<Gender, string> = {
  MEN: 'MEN',
  WOMEN: 'WOMEN',
  BOYS: 'BOYS KIDS',
  GIRLS: 'GIRLS KIDS',
  KIDS: 'KIDS BOYS GIRLS',
  UNISEX: 'MEN WOMEN UNISEX',
};

/**
 * An article's own words ("Girls sandal") say more than its category, which may only say that it is for kids. If neither says
 * anything, a child's size does.
 */
function wearersOf({ gender, sizes }: StoredArticle, words: string): string {
  const named = GENDERS.find((one) => `${words} `.includes(` ${one.toLowerCase()} `));
  return WEARERS[named ?? gender ?? (sizes.some((size) => /^\d+C$/.test(size)) ? 'KIDS' : 'UNISEX')];
}

/** Looks for many wishes in one reading of the catalogue, and of the stock of each article that they may mean. */
export function wantedStock(shop: ShopContext) {
  const plainTexts = new Map<string, string>();
  function plain(text: string): string {
    const known = plainTexts.get(text) ?? plainWords(text);
    plainTexts.set(text, known);
    return known;
  }
  const wordsOf = (text?: string | null) => (text ? plain(text).split(' ').slice(1) : []);

  const calledBy = new Map<string, string>();
  const readCatalogue = () => {
    const [brandsById, categoriesById] = [brands.byId(shop), categories.byId(shop)];
    const kinds = new Map([...categoriesById].map(([id, category]) => [id, plain(namesOf(category).join(' '))]));
    return articles.list(shop).map((article) => {
      const { id, articleNo, name, colours, sizes } = article;
      const brand = brandsById.get(article.brandId ?? '')?.name ?? '';
      const kind = kinds.get(article.categoryId ?? '') ?? '';
      const words = plainWords(`${articleNo} ${name}`) + plain(brand) + kind;
      const called = words + plain(wearersOf(article, words));
      calledBy.set(id, called);
      const comesIn = [...colours.map((colour) => colour.name), ...sizes].map(plain).join('');
      return { article, called, text: called + comesIn };
    });
  };
  let catalogue: ReturnType<typeof readCatalogue> | undefined;
  const read = new Map<string, PairsInStock[]>();

  /** A size or a colour alone names no article. */
  function articleIdsFor({ variantId, articleId, articleText, brandId, categoryId, size }: WantedPair): string[] {
    if (variantId) return [variants.get(shop, variantId).articleId];
    const isSize = isAsked(size);
    const comesInIt = (article: StoredArticle) => article.sizes.some(isSize);
    if (articleId) return comesInIt(articles.get(shop, articleId)) ? [articleId] : [];
    const words = wordsOf(articleText);
    if (words.length === 0 && !brandId && !categoryId) return [];
    catalogue ??= readCatalogue();
    return catalogue
      .filter(({ article }) => !brandId || article.brandId === brandId)
      .filter(({ article }) => !categoryId || article.categoryId === categoryId)
      .filter(({ text }) => words.every((word) => isNamed(word, text)))
      .filter(({ called }) => words.length === 0 || words.some((word) => isNamed(word, called)))
      .filter(({ article }) => comesInIt(article))
      .map(({ article }) => article.id);
  }

  /** Takes a child's size as it is written, or 12 as 12C, whichever an article that is meant comes in. */
  function understand(wanted: WantedPair): [articleIds: string[], wanted: WantedPair] {
    const { articleId, articleText, size, categoryId } = wanted;
    const wish = [articleText, size, categories.find(shop, categoryId)?.name].join(' ');
    const childs = { ...wanted, articleText: withChildSizes(articleText), size: withChildSizes(size) };
    const readings = articleId || isForChild(wish) ? [wanted, childs] : [wanted];
    for (const reading of isForSmallChild(wish) ? readings.toReversed() : readings) {
      const articleIds = articleIdsFor(reading);
      if (articleIds.length > 0) return [articleIds, reading];
    }
    return [[], wanted];
  }

  function readStock(articleIds: readonly string[]): void {
    const ofThese = { articleId: { in: articleIds } };
    const good = goodPairs(shop, ofThese);
    for (const id of articleIds) read.set(id, []);
    for (const { id, articleId, colour, size } of variants.list(shop, { where: ofThese })) {
      const qty = good.get(id) ?? 0;
      if (qty > 0) read.get(articleId)?.push({ variantId: id, articleId, colour, size, qty });
    }
  }

  /** Of an article that was found in words, those that are meant: what doesn't name the article names a colour or size. */
  function pairsOf(articleId: string, words: readonly string[]): PairsInStock[] {
    const called = calledBy.get(articleId) ?? '';
    const others = words.filter((word) => !isNamed(word, called));
    return (read.get(articleId) ?? []).filter(({ colour, size }) =>
      others.every((word) => isNamed(word, plain(colour)) || plain(size) === ` ${word}`),
    );
  }

  /** For a colour or a size. */
  function isAsked(wanted?: string | null): (value: string) => boolean {
    const meant = wanted ? choicesIn(wanted).map(plain) : undefined;
    return (value) => !meant || value === wanted || meant.includes(plain(value));
  }

  function inStock(articleIds: readonly string[], wanted: WantedPair, counts?: Choice): PairsInStock[] {
    const { variantId, articleId, articleText, colour, size } = wanted;
    const words = variantId || articleId ? [] : wordsOf(articleText);
    const unread = articleIds.filter((id) => !read.has(id));
    if (unread.length > 0) readStock(unread);
    const [isColour, isSize] = [isAsked(colour), isAsked(size)];
    return articleIds
      .flatMap((id) => pairsOf(id, words))
      .filter((pairs) => (variantId ? pairs.variantId === variantId : isColour(pairs.colour) && isSize(pairs.size)))
      .filter((pairs) => !counts || counts(pairs.variantId));
  }

  /** The good pairs, over all locations, that answer the wish. */
  const find = (wanted: WantedPair, counts?: Choice): PairsInStock[] => inStock(...understand(wanted), counts);

  /** Looks no further than the first pairs that answer the wish. */
  function has(wish: WantedPair, counts?: Choice): boolean {
    const [articleIds, wanted] = understand(wish);
    for (let first = 0; first < articleIds.length; first += ARTICLES_AT_ONCE)
      if (inStock(articleIds.slice(first, first + ARTICLES_AT_ONCE), wanted, counts).length > 0) return true;
    return false;
  }

  return { find, has };
}

export type WantedStock = ReturnType<typeof wantedStock>;
