import type { ExchangeRequest } from '@mirvo/domain/api/exchange.ts';
import { areAtOldMrp, sellingPrice } from '@mirvo/domain/footwear.ts';
import { roundHalfAway, roundToRupeeStep, sumOf } from '@mirvo/domain/gst.ts';
import type { OfferKind } from '@mirvo/domain/offerTerms.ts';
import { pricingSettingsOf, totalOfPairs } from '@mirvo/domain/salePricing.ts';
import { getPair, mrpOf, type Pair, variantRecord } from '#articles/pairs.ts';
import type { StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { defaultLocation } from '#masters/records.ts';
import { invoiceLines, type StoredInvoice, type StoredInvoiceLine } from '#sales/records.ts';
import type { ReturnedLine } from './records.ts';
import type { Credit } from './valueReturns.ts';

type NewLine = ExchangeRequest['newLines'][number];

/** Some pairs that the customer takes. Those that take the place of returned ones of their article have an `agreedTotal`. */
export interface TakenPairs extends NewLine, Partial<Pick<StoredInvoiceLine, 'salesmanId' | 'familyMemberId'>> {
  /** The position of the line that asks for them. */
  asked: number;
  oldMrp?: boolean;
  agreedTotal?: number;
  swappedUnder?: StoredInvoiceLine['swappedUnder'];
}

/** What a customer pays for one pair at its MRP, which in some shops is without its GST. */
export const mrpWithGst = (shop: ShopContext, { article, variant }: Pair): number =>
  totalOfPairs({ qty: 1, price: mrpOf(article, variant.size) }, article, pricingSettingsOf(shop.profile), shop.today);

/** Boys and girls also wear what is made for children. Socks stand for no shoe, whoever wears them. */
function wearersOf({ kind, gender }: StoredArticle) {
  if (kind !== 'FOOTWEAR') return kind;
  return gender === 'BOYS' || gender === 'GIRLS' ? 'KIDS' : gender;
}

/** Some of the pairs that came back, and what of their credit pays for no other pair yet. */
interface OldPairs extends Pick<ReturnedLine, 'articleId' | 'colour' | 'size' | 'qty' | 'reason' | 'salesmanId'> {
  worth: number;
  wearers: ReturnType<typeof wearersOf>;
  sold: StoredInvoiceLine | undefined;
  /** The one that they were bought with. */
  offer: OfferKind | undefined;
}

function pairsBack(shop: ShopContext, invoice: StoredInvoice | null, { lines, total }: Credit): OldPairs[] {
  const exact = sumOf(lines, (line) => line.total);
  // The new bill is rounded by itself. Within the price of a pair, the difference could change its rate of GST.
  const roundOff = roundToRupeeStep(exact, shop.settings.roundingStepRupees) === total ? 0 : total - exact;
  return [...Map.groupBy(lines, (line) => line.invoiceLineId ?? line.variantId).values()].flatMap((own, index) => {
    const [line] = own;
    if (!line) return [];
    const sold = invoiceLines.find(shop, line.invoiceLineId);
    const worth = sumOf(own, (one) => one.total) + (index === 0 ? roundOff : 0);
    const offer = sold?.swappedUnder ?? invoice?.offers.find(({ id }) => id === sold?.offerId)?.kind;
    const wearers = wearersOf(getPair(shop, line.variantId).article);
    return { ...line, qty: sumOf(own, ({ qty }) => qty), worth, wearers, sold, offer };
  });
}

/** What was paid at one price comes to this at another, under the same offer. */
function atPrice(paid: number, from: number, to: number, offer: OfferKind | undefined): number {
  if (offer === 'FIXED_PRICE') return paid;
  return offer === 'AMOUNT_OFF' ? Math.max(0, paid + to - from) : roundHalfAway((paid * to) / from);
}

/**
 * A pair taken for one of the same article costs what that one did, but for what the two sizes differ by today: the customer
 * has had the discount already. And nothing is sold above its sticker, which may be an `oldMrp`.
 */
function agreedTotal(shop: ShopContext, old: OldPairs, { article, variant }: Pair, oldMrp: number | null): number {
  const { qty, worth, sold, offer } = old;
  const mrp = mrpOf(article, variant.size);
  const unrounded = { ...pricingSettingsOf(shop.profile), roundingStepRupees: 0 };
  const asked = (price: number) => qty * totalOfPairs({ qty: 1, price }, article, unrounded, shop.today);
  const inPlaceOf = (was: number, now: number) =>
    atPrice(worth, asked(sellingPrice(article, was)), asked(sellingPrice(article, now)), offer);
  return Math.min(
    asked(oldMrp ?? mrp),
    inPlaceOf(mrpOf(article, old.size), mrp),
    // A pair that was swapped before did not cost what its own sticker said.
    oldMrp && sold && sold.swappedUnder === undefined ? inPlaceOf(sold.mrp, oldMrp) : Infinity,
  );
}

/**
 * The old pairs, with those first that a new one is likely to be for: the nearest in size. Nobody takes the size or colour of
 * an article again that was wrong, and whoever changes the size seldom changes the colour.
 */
function nearestTo({ article, variant }: Pair, back: readonly OldPairs[]): OldPairs[] {
  const distance = ({ articleId, wearers, colour, size, reason }: OldPairs) => {
    const far = article.sizes.length;
    const steps = Math.abs(article.sizes.indexOf(variant.size) - article.sizes.indexOf(size));
    if (articleId !== article.id) return steps + (wearers === wearersOf(article) ? 0 : far);
    const isSameColour = colour === variant.colour;
    if (reason === 'SIZE') return isSameColour ? steps || 2 * far : far + steps;
    return steps + Number(isSameColour === (reason === 'COLOUR'));
  };
  return back.filter(({ qty }) => qty > 0).toSorted((a, b) => distance(a) - distance(b));
}

export function priceSwaps(
  shop: ShopContext,
  invoice: StoredInvoice | null,
  credit: Credit,
  newLines: readonly NewLine[],
): TakenPairs[] {
  const back = pairsBack(shop, invoice, credit);
  const taken = newLines.flatMap(({ variantId, qty }, asked): TakenPairs[] => {
    const pair = getPair(shop, variantId);
    const { articleId } = pair.variant;
    const inShop = variantRecord(shop, pair, defaultLocation(shop).id);
    const inAll = sumOf(newLines, (line) => (line.variantId === variantId ? line.qty : 0));
    const oldMrp = areAtOldMrp(inAll, inShop, inShop.stockQty);
    let wanted = qty;
    const swapped = nearestTo(pair, back)
      // A good pair for one that was sold as seconds is no swap.
      .filter((old) => old.articleId === articleId && old.sold?.bucket !== 'SECONDS')
      .flatMap((old) => {
        const pairs = Math.min(wanted, old.qty);
        if (pairs === 0) return [];
        const worth = roundHalfAway((old.worth * pairs) / old.qty);
        wanted -= pairs;
        old.qty -= pairs;
        old.worth -= worth;
        // Without its bill, nobody knows which sticker the old pair bore.
        const isMarked = oldMrp && old.sold !== undefined;
        const total = agreedTotal(shop, { ...old, qty: pairs, worth }, pair, isMarked ? pair.variant.oldMrp : null);
        return {
          variantId,
          qty: pairs,
          asked,
          oldMrp: isMarked,
          agreedTotal: total,
          swappedUnder: old.offer ?? null,
          salesmanId: old.salesmanId,
          familyMemberId: old.sold?.familyMemberId,
        };
      });
    return wanted > 0 ? [...swapped, { variantId, qty: wanted, asked, oldMrp }] : swapped;
  });
  // Another article stands for a pair that is left, and is for the same person unless it is made for others.
  const salesmanId = credit.lines.find((line) => line.salesmanId)?.salesmanId;
  return taken.map((line) => {
    const pair = getPair(shop, line.variantId);
    const [old] = nearestTo(pair, back);
    if (line.agreedTotal !== undefined || !old) return { salesmanId, ...line };
    const own = { ...line, salesmanId: old.salesmanId ?? salesmanId };
    if (old.wearers !== wearersOf(pair.article)) return own;
    old.qty -= Math.min(old.qty, line.qty);
    return { ...own, familyMemberId: old.sold?.familyMemberId };
  });
}
