import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { comparable, undotted } from '@mirvo/domain/text.ts';
import { articles, variants } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';
import { readCommonColour } from '#imports/articles/catalogue.ts';
import { brands, categories } from '#masters/records.ts';
import { goodPairs } from '#stock/holdings.ts';

/** A pair as a customer asked for it: exactly, or by as much as is known. */
type WantedPair = Partial<
  Record<'variantId' | 'articleId' | 'articleText' | 'brandId' | 'categoryId' | 'colour' | 'size', string | null>
>;

/** Leaves out pairs of which more is known than the wish says. */
type Choice = (variantId: string) => boolean;

type PairsInStock = SpecialOrder['stockVariants'][number] & { variantId: string };

const ARTICLES_AT_ONCE = 50;

const searchable = (text: string) => undotted(comparable(text));

interface Word {
  word: string;
  /** Whether it names an article that is called so. */
  names: (called: string) => boolean;
}

function readWord(word: string): Word {
  // A size is no part of an article's number.
  const isSize = /^\d\d?$/.test(word);
  return { word, names: (called) => (isSize ? called.split(' ') : called).includes(word) };
}

const wordsOf = (text?: string | null): Word[] =>
  searchable(text ?? '')
    .split(/[\s,]+/)
    .filter(Boolean)
    .map(readWord);

const meaningOf = (word: string) => readCommonColour(word) ?? comparable(word);

/** For a colour or a size. */
function isAsked(wanted?: string | null): (value: string) => boolean {
  const meant = wanted && meaningOf(wanted);
  return (value) => !meant || value === wanted || meaningOf(value) === meant;
}

/** Looks for many wishes in one reading of the catalogue, and of the stock of each article that they may mean. */
export function wantedStock(shop: ShopContext) {
  const calledBy = new Map<string, string>();
  const readCatalogue = () => {
    const [brandsById, categoriesById] = [brands.byId(shop), categories.byId(shop)];
    return articles.list(shop).map((article) => {
      const [brand, category] = [brandsById.get(article.brandId ?? ''), categoriesById.get(article.categoryId ?? '')];
      const called = searchable([article.articleNo, article.name, brand?.name, category?.name].join(' '));
      const comesIn = searchable([...article.colours.map(({ name }) => name), ...article.sizes].join(' '));
      calledBy.set(article.id, called);
      return { article, called, text: `${called} ${comesIn}` };
    });
  };
  let catalogue: ReturnType<typeof readCatalogue> | undefined;
  const read = new Map<string, PairsInStock[]>();

  /** A size or a colour alone names no article. */
  function articleIdsFor({ variantId, articleId, articleText, brandId, categoryId }: WantedPair): string[] {
    if (variantId) return [variants.get(shop, variantId).articleId];
    if (articleId) return [articleId];
    if (!articleText && !brandId && !categoryId) return [];
    catalogue ??= readCatalogue();
    const words = wordsOf(articleText);
    return catalogue
      .filter(({ article }) => !brandId || article.brandId === brandId)
      .filter(({ article }) => !categoryId || article.categoryId === categoryId)
      .filter(({ text }) => words.every(({ word }) => text.includes(word)))
      .filter(({ called }) => words.length === 0 || words.some(({ names }) => names(called)))
      .map(({ article }) => article.id);
  }

  function readStock(articleIds: readonly string[]): void {
    const ofThese = { articleId: { in: articleIds } };
    const good = goodPairs(shop, ofThese);
    for (const id of articleIds) read.set(id, []);
    for (const { id, articleId, colour, size } of variants.list(shop, { where: ofThese })) {
      const qty = good.get(id) ?? 0;
      if (qty > 0) read.get(articleId)?.push({ variantId: id, colour, size, qty });
    }
  }

  /** Of an article that was found in words, those that are meant: what doesn't name the article names a colour or size. */
  function pairsOf(articleId: string, words: readonly Word[]): PairsInStock[] {
    const called = calledBy.get(articleId) ?? '';
    const others = words.filter(({ names }) => !names(called));
    return (read.get(articleId) ?? []).filter(({ colour, size }) =>
      others.every(({ word }) => searchable(colour).includes(word) || searchable(size) === word),
    );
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
  const find = (wanted: WantedPair, counts?: Choice): SpecialOrder['stockVariants'] =>
    inStock(articleIdsFor(wanted), wanted, counts).map(({ colour, size, qty }) => ({ colour, size, qty }));

  /** Looks no further than the first pairs that answer the wish. */
  function has(wanted: WantedPair, counts?: Choice): boolean {
    const articleIds = articleIdsFor(wanted);
    for (let first = 0; first < articleIds.length; first += ARTICLES_AT_ONCE)
      if (inStock(articleIds.slice(first, first + ARTICLES_AT_ONCE), wanted, counts).length > 0) return true;
    return false;
  }

  return { find, has };
}

export type WantedStock = ReturnType<typeof wantedStock>;
