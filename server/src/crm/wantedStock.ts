import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { GENDERS, type Gender } from '@mirvo/domain/masters.ts';
import { articles, type StoredArticle, variants } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';
import { namesOf } from '#imports/articles/catalogue.ts';
import { brands, categories } from '#masters/records.ts';
import { goodPairs } from '#stock/holdings.ts';
import { isNamed, plainWords } from './wishWords.ts';

/** A pair as a customer asked for it: exactly, or by as much as is known. */
type Wish = Partial<
  Record<'variantId' | 'articleId' | 'articleText' | 'brandId' | 'categoryId' | 'colour' | 'size', string | null>
>;

type PairsInStock = SpecialOrder['stockVariants'][number] & { variantId: string; articleId: string };

const ARTICLES_AT_ONCE = 50;

const CHILD = / (kid|boy|girl|baby|school|स्कूल|স্কুল|பள்ளி|സ്കൂൾ)/;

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

function readCatalogue(shop: ShopContext) {
  const brandsById = brands.byId(shop);
  const kinds = new Map(categories.list(shop).map((category) => [category.id, namesOf(category).join(' ')]));
  return articles.list(shop).map((article) => {
    const { id, articleNo, name, brandId, categoryId, colours, sizes } = article;
    const own = plainWords(`${articleNo} ${name}`);
    const others = [brandsById.get(brandId ?? '')?.name, kinds.get(categoryId ?? ''), wearersOf(article, own)];
    const called = own + others.map((text) => plainWords(text ?? '')).join('');
    const comesIn = [...colours.map((colour) => colour.name), ...sizes, ...sizes.map((size) => size.replace('C', ''))];
    return { id, brandId, categoryId, called, text: called + comesIn.map(plainWords).join('') };
  });
}

/**
 * Answers the good pairs, over all locations, that a wish means. Each of its words begins one that names the article, or is
 * the pair's colour or size. What is looked up for one wish serves the next.
 */
export function wantedStock(shop: ShopContext) {
  let catalogue: ReturnType<typeof readCatalogue> | undefined;
  const read = new Map<string, PairsInStock[]>();

  function readStock(articleIds: readonly string[]): void {
    const ofThese = { articleId: { in: articleIds } };
    const good = goodPairs(shop, ofThese);
    for (const id of articleIds) read.set(id, []);
    for (const { id, articleId, colour, size } of variants.list(shop, { where: ofThese })) {
      const qty = good.get(id) ?? 0;
      if (qty > 0) read.get(articleId)?.push({ variantId: id, articleId, colour, size, qty });
    }
  }

  function articlesFor({ variantId, articleId, brandId, categoryId }: Wish, words: readonly string[]) {
    if (variantId || articleId) return [{ id: articleId ?? variants.get(shop, variantId ?? '').articleId, called: '' }];
    catalogue ??= readCatalogue(shop);
    return catalogue
      .filter((article) => !brandId || article.brandId === brandId)
      .filter((article) => !categoryId || article.categoryId === categoryId)
      .filter(({ text }) => words.every((word) => isNamed(word, text)))
      .filter(({ called }) => brandId || categoryId || words.some((word) => isNamed(word, called)));
  }

  return function* pairsFor(wish: Wish): Generator<PairsInStock> {
    const { variantId, articleId, articleText, categoryId, colour, size } = wish;
    const text = variantId || articleId ? '' : (articleText ?? '');
    const words = plainWords(text).split(' ').slice(1);
    // Children's sizes are often written without their C.
    const isForChild = articleId
      ? !articles.get(shop, articleId).sizes.includes(size ?? '')
      : CHILD.test(plainWords([text, categories.find(shop, categoryId)?.name].join(' ')));
    const isSize = (own: string, asked: string) => [asked, isForChild && `${asked}c`].includes(plainWords(own));
    const isMeant = (pair: PairsInStock, called: string) =>
      (!colour || plainWords(pair.colour) === plainWords(colour)) &&
      (!size || isSize(pair.size, plainWords(size))) &&
      words.every((word) => isNamed(word, called + plainWords(pair.colour)) || isSize(pair.size, ` ${word}`));

    const found = articlesFor(wish, words);
    while (found.length > 0) {
      const next = found.splice(0, ARTICLES_AT_ONCE);
      readStock(next.map(({ id }) => id).filter((id) => !read.has(id)));
      for (const { id, called } of next)
        for (const pair of read.get(id) ?? [])
          if (variantId ? pair.variantId === variantId : isMeant(pair, called)) yield pair;
    }
  };
}

export type WantedStock = ReturnType<typeof wantedStock>;
