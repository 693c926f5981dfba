import type { ExchangeRequest } from '@mirvo/domain/api/exchange.ts';
import { areAtOldMrp, sellingPrice } from '@mirvo/domain/footwear.ts';
import { roundHalfAway, roundToRupeeStep, sumOf } from '@mirvo/domain/gst.ts';
import type { OfferKind } from '@mirvo/domain/offerTerms.ts';
import { pricingSettingsOf, totalOfPairs } from '@mirvo/domain/salePricing.ts';
import { getPair, mrpOf, type Pair, variantRecord } from '#articles/pairs.ts';
import type { StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { defaultLocation } from '#masters/records.ts';
import { invoiceLines, type StoredInvoice } from '#sales/records.ts';
import type { Credit } from './valueReturns.ts';

type NewLine = ExchangeRequest['newLines'][number];

/** Some pairs that the customer takes. Those that take the place of returned ones of their article have an `agreedTotal`. */
export interface TakenPairs extends NewLine {
  /** The position of the line that asks for them. */
  asked: number;
  oldMrp?: boolean;
  agreedTotal?: number;
  swappedUnder?: OfferKind | undefined;
}

/** What a customer pays for one pair at this price, which in some shops is without its GST. */
const priceWithGst = (
  shop: ShopContext,
  article: StoredArticle,
  price: number,
  roundingStepRupees = shop.settings.roundingStepRupees,
): number =>
  totalOfPairs({ qty: 1, price }, article, { ...pricingSettingsOf(shop.profile), roundingStepRupees }, shop.today);

export const mrpWithGst = (shop: ShopContext, { article, variant }: Pair): number =>
  priceWithGst(shop, article, mrpOf(article, variant.size));

/** What the customer would have paid for the other size, under the offer that the pair was bought with. */
function inOtherSize(paid: number, from: number, to: number, offer: OfferKind | undefined): number {
  if (offer === 'FIXED_PRICE') return paid;
  return offer === 'AMOUNT_OFF' ? Math.max(0, paid + to - from) : roundHalfAway((paid * to) / from);
}

/**
 * A pair taken for one of the same article costs what that one did, as far as the two sizes cost the same: the customer has
 * had the discount already. But nothing is sold above its sticker. A good pair for one of the seconds is no such swap.
 */
export function priceSwaps(
  shop: ShopContext,
  invoice: StoredInvoice | null,
  { lines, total }: Credit,
  newLines: readonly NewLine[],
): TakenPairs[] {
  const exact = sumOf(lines, (line) => line.total);
  // The new bill is rounded by itself. Within the price of a pair, the difference could change its rate of GST.
  const roundOff = roundToRupeeStep(exact, shop.settings.roundingStepRupees) === total ? 0 : total - exact;
  const back = [...Map.groupBy(lines, (line) => line.invoiceLineId ?? line.variantId).values()].flatMap(
    ([line, ...more], index) => {
      const sold = invoiceLines.find(shop, line?.invoiceLineId);
      if (!line || sold?.bucket === 'SECONDS') return [];
      const worth = sumOf([line, ...more], (one) => one.total) + (index === 0 ? roundOff : 0);
      const offer = sold?.swappedUnder ?? invoice?.offers.find(({ id }) => id === sold?.offerId)?.kind;
      return { ...line, qty: sumOf([line, ...more], ({ qty }) => qty), worth, offer, sold };
    },
  );

  return newLines.flatMap(({ variantId, qty }, asked) => {
    const pair = getPair(shop, variantId);
    const { article, variant } = pair;
    const inShop = variantRecord(shop, pair, defaultLocation(shop).id);
    const pairs = sumOf(newLines, (line) => (line.variantId === variantId ? line.qty : 0));
    const oldMrp = areAtOldMrp(pairs, inShop, inShop.stockQty);
    const likeness = (old: (typeof back)[number]) =>
      Number(old.colour === variant.colour) + Number(old.size === variant.size);
    let wanted = qty;
    const swapped = back
      .filter((old) => old.articleId === article.id)
      .toSorted((a, b) => likeness(b) - likeness(a))
      .flatMap((old) => {
        const taken = Math.min(wanted, old.qty);
        if (taken === 0) return [];
        const worth = roundHalfAway((old.worth * taken) / old.qty);
        wanted -= taken;
        old.qty -= taken;
        old.worth -= worth;
        // Without its bill, nobody knows which sticker the old pair bore.
        const { sold } = old;
        const isMarked = oldMrp && sold !== undefined;
        const sticker = (isMarked && variant.oldMrp) || mrpOf(article, variant.size);
        const compared = [[mrpOf(article, old.size), mrpOf(article, variant.size)] as const];
        // A pair that was swapped before did not cost what its own sticker said.
        if (isMarked && !invoice?.originalInvoiceId) compared.push([sold.mrp, sticker]);
        const price = (mrp: number) => taken * priceWithGst(shop, article, sellingPrice(article, mrp), 0);
        const agreedTotal = Math.min(
          ...compared.map(([was, now]) => inOtherSize(worth, price(was), price(now), old.offer)),
          taken * priceWithGst(shop, article, sticker, 0),
        );
        return { variantId, qty: taken, asked, oldMrp: isMarked, agreedTotal, swappedUnder: old.offer };
      });
    return wanted > 0 ? [...swapped, { variantId, qty: wanted, asked, oldMrp }] : swapped;
  });
}
