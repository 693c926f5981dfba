import type { ExchangeRequest } from '@mirvo/domain/api/exchange.ts';
import { areAtOldMrp, sellingPrice } from '@mirvo/domain/footwear.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { pricingSettingsOf, totalOfPairs } from '@mirvo/domain/salePricing.ts';
import { getPair, mrpOf, type Pair, variantRecord } from '#articles/pairs.ts';
import type { StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { defaultLocation } from '#masters/records.ts';
import { invoiceLines } from '#sales/records.ts';
import type { Credit } from './valueReturns.ts';

type NewLine = ExchangeRequest['newLines'][number];

/** Some pairs that the customer takes. Those that take the place of returned ones of their article have an `agreedTotal`. */
export interface TakenPairs extends NewLine {
  /** The position of the line that asks for them. */
  asked: number;
  oldMrp?: boolean;
  agreedTotal?: number;
}

/** What a customer pays for one pair at this price, which in some shops is without its GST. */
const priceWithGst = (shop: ShopContext, article: StoredArticle, price: number): number =>
  totalOfPairs({ qty: 1, price }, article, pricingSettingsOf(shop.profile), shop.today);

export const mrpWithGst = (shop: ShopContext, { article, variant }: Pair): number =>
  priceWithGst(shop, article, mrpOf(article, variant.size));

const priceToday = (shop: ShopContext, { article, variant }: Pair): number =>
  priceWithGst(shop, article, sellingPrice(article, mrpOf(article, variant.size)));

/**
 * A pair taken for one of the same article costs what that one did, and what the two sizes differ by today: the customer
 * has had the discount already. But nothing is sold above its MRP. A good pair for one of the seconds is no such swap.
 */
export function priceSwaps(shop: ShopContext, { lines, total }: Credit, newLines: readonly NewLine[]): TakenPairs[] {
  const roundOff = total - sumOf(lines, (line) => line.total);
  const back = [...Map.groupBy(lines, (line) => line.invoiceLineId ?? line.variantId).values()].flatMap(
    ([line, ...more], index) => {
      if (!line || invoiceLines.find(shop, line.invoiceLineId)?.bucket === 'SECONDS') return [];
      const worth = sumOf([line, ...more], (one) => one.total) + (index === 0 ? roundOff : 0);
      return { ...line, qty: sumOf([line, ...more], ({ qty }) => qty), worth };
    },
  );

  return newLines.flatMap(({ variantId, qty }, asked) => {
    const pair = getPair(shop, variantId);
    const { articleId, colour, size } = pair.variant;
    const likeness = (old: (typeof back)[number]) => Number(old.colour === colour) + Number(old.size === size);
    let wanted = qty;
    const swapped = back
      .filter((old) => old.articleId === articleId)
      .toSorted((a, b) => likeness(b) - likeness(a))
      .flatMap((old) => {
        const pairs = Math.min(wanted, old.qty);
        if (pairs === 0) return [];
        const worth = roundHalfAway((old.worth * pairs) / old.qty);
        wanted -= pairs;
        old.qty -= pairs;
        old.worth -= worth;
        const dearer = priceToday(shop, pair) - priceToday(shop, getPair(shop, old.variantId));
        const agreedTotal = Math.max(0, Math.min(worth + pairs * dearer, pairs * mrpWithGst(shop, pair)));
        return { variantId, qty: pairs, asked, agreedTotal };
      });
    if (wanted === 0) return swapped;
    const inShop = variantRecord(shop, pair, defaultLocation(shop).id);
    return [...swapped, { variantId, qty: wanted, asked, oldMrp: areAtOldMrp(wanted, inShop, inShop.stockQty) }];
  });
}
