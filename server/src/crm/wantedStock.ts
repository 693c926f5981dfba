import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { articles, variants, type StoredArticle, type StoredVariant } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';
import { goodPairsByVariant } from '#stock/holdings.ts';

/** A pair as a customer asked for it: exactly, or by as much as is known. */
type WantedPair = Partial<
  Record<'variantId' | 'articleId' | 'articleText' | 'brandId' | 'categoryId' | 'colour' | 'size', string | null>
>;

const ARTICLES_AT_ONCE = 50;

/** Every word stands somewhere in the article's number or name. */
function isCalled({ articleNo, name }: StoredArticle, text: string): boolean {
  const called = [articleNo.toLowerCase(), name.toLowerCase()];
  return text
    .toLowerCase()
    .split(/\s+/)
    .every((word) => called.some((field) => field.includes(word)));
}

/** Looks for many wishes in one reading of the catalogue. */
export function wantedStock(shop: ShopContext) {
  let catalogue: StoredArticle[] | undefined;

  /** A size alone names no article. */
  function articleIdsFor({ articleId, articleText, brandId, categoryId }: WantedPair): string[] {
    if (articleId) return [articleId];
    if (!articleText && !brandId && !categoryId) return [];
    catalogue ??= articles.list(shop);
    return catalogue
      .filter((article) => !brandId || article.brandId === brandId)
      .filter((article) => !categoryId || article.categoryId === categoryId)
      .filter((article) => !articleText || isCalled(article, articleText))
      .map(({ id }) => id);
  }

  function inStock(candidates: readonly StoredVariant[]): SpecialOrder['stockVariants'] {
    const good = goodPairsByVariant(
      shop,
      candidates.map(({ id }) => id),
    );
    return candidates
      .map(({ id, colour, size }) => ({ colour, size, qty: good.get(id) ?? 0 }))
      .filter(({ qty }) => qty > 0);
  }

  const made = (articleIds: readonly string[], { colour, size }: WantedPair) =>
    variants.list(shop, {
      where: {
        articleId: { in: articleIds },
        colour: { sameText: colour ?? undefined },
        size: { sameText: size ?? undefined },
      },
    });

  /** The good pairs, over all locations, that answer the wish. */
  const find = (wanted: WantedPair): SpecialOrder['stockVariants'] =>
    inStock(wanted.variantId ? [variants.get(shop, wanted.variantId)] : made(articleIdsFor(wanted), wanted));

  /** Looks no further than the first pairs that answer the wish. */
  function has(wanted: WantedPair): boolean {
    if (wanted.variantId) return find(wanted).length > 0;
    const articleIds = articleIdsFor(wanted);
    for (let first = 0; first < articleIds.length; first += ARTICLES_AT_ONCE)
      if (inStock(made(articleIds.slice(first, first + ARTICLES_AT_ONCE), wanted)).length > 0) return true;
    return false;
  }

  return { find, has };
}

export type WantedStock = ReturnType<typeof wantedStock>;
