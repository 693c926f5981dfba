import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { articles, variants } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';

/** A pair as a customer asked for it: exactly, or by as much as is known. */
type WantedPair = Partial<
  Record<'variantId' | 'articleId' | 'articleText' | 'brandId' | 'categoryId' | 'colour' | 'size', string | null>
>;

/** A size alone names no article. */
function articleIdsFor(shop: ShopContext, { articleId, articleText, brandId, categoryId }: WantedPair): string[] {
  if (articleId) return [articleId];
  if (!articleText && !brandId && !categoryId) return [];
  return articles.distinct(shop, 'id', {
    where: { brandId: brandId ?? undefined, categoryId: categoryId ?? undefined },
    search: { text: articleText ?? undefined, in: ['articleNo', 'name'] },
  });
}

/** The good pairs, over all locations, that answer the wish. */
export function stockOfWanted(shop: ShopContext, wanted: WantedPair): SpecialOrder['stockVariants'] {
  const { variantId, colour, size } = wanted;
  const candidates = variantId
    ? [variants.get(shop, variantId)]
    : variants.list(shop, {
        where: {
          articleId: { in: articleIdsFor(shop, wanted) },
          colour: { sameText: colour ?? undefined },
          size: { sameText: size ?? undefined },
        },
      });
  return candidates
    .map((pair) => ({
      colour: pair.colour,
      size: pair.size,
      qty: stockLevels.sum(shop, 'GOOD', { where: { variantId: pair.id } }),
    }))
    .filter(({ qty }) => qty > 0);
}
