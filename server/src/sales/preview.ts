/*
 * Turns a priced quote into the answer a counter sees before it saves a sale. `previewOf` copies
 * the prices from the quote and adds what the save would run into: the approvals to ask for, the
 * pairs that are short, and the points that the customer may redeem or earn. It only reads, so it
 * can run on every change of the cart. The points to earn are reckoned on the whole total, while
 * `postSale` first takes off what is paid in points or by exchange credit, so the bill may earn
 * fewer.
 */
import {
  PREVIEW_LINE_MEMBERS,
  type PairShortage,
  type PreviewCustomer,
  type SalePreview,
} from '@mirvo/domain/api/sales.ts';
import { pairsForSale } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { loyaltyPointsEarned } from '@mirvo/domain/loyalty.ts';
import { pick } from '#core/answers.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { secondsInShop, stockAt } from '#core/stockJournal.ts';
import { pointsBalance } from '#offers/loyalty.ts';
import { approvalsFor, type Quote } from './quote.ts';

/** What the save would refuse for want of pairs. */
export function shortagesOf(shop: ShopContext, { lines, locationId }: Quote): PairShortage[] {
  // Lines of the same variant and bucket draw on the same pairs, so they are judged together: two
  // lines of 2 and 1 good pairs, with 2 for sale, are each covered alone but make one shortage of
  // 3 against 2.
  return [...Map.groupBy(lines, (line) => `${line.variantId} ${line.bucket}`).values()].flatMap(([line, ...more]) => {
    if (!line) return [];
    const { variantId, articleNo, colour, size } = line.variant;
    const isGood = line.bucket === 'GOOD';
    // Books that stand below zero count as no pairs.
    const available = isGood ? Math.max(0, stockAt(shop, variantId, locationId)) : secondsInShop(shop, variantId);
    const forSale = isGood ? pairsForSale(available, shop.settings) : available;
    return line.qty + sumOf(more, ({ qty }) => qty) > forSale ? { variantId, articleNo, colour, size, available } : [];
  });
}

function previewCustomer(shop: ShopContext, id: string, total: number): PreviewCustomer {
  const { enabled, redeemPaisePerPoint, minRedeemPoints } = shop.settings.loyalty;
  const balance = pointsBalance(shop, id);
  // The rate must be above zero, because the next line divides by it.
  const usable = enabled && redeemPaisePerPoint > 0 && balance >= minRedeemPoints;
  // Points are whole, so the division rounds down: at 25 paise a point, a total of 9,990 takes at
  // most 399 points, even from a balance of 500.
  const maxRedeemable = usable ? Math.min(balance, Math.floor(total / redeemPaisePerPoint)) : 0;
  return {
    id,
    balances: customerLedger.balances(shop, id),
    loyalty: { enabled, balance, maxRedeemable, redeemPaisePerPoint },
  };
}

/** `newCustomer` says that someone not on file will be added with the bill, and earn its points. */
export function previewOf(shop: ShopContext, quote: Quote, newCustomer = false): SalePreview {
  const { date, taxMode, interState, priceInclusive, totals, offers, manualDiscount, offerDiscount, coupon, customer } =
    quote;
  // Without this right the profit is null and no line is flagged as below cost.
  const seesCost = shop.special('seeCost');
  return {
    date,
    taxMode,
    interState,
    priceInclusive,
    offers,
    manualDiscount,
    offerDiscount,
    coupon,
    lines: quote.lines.map(({ price }) => ({
      ...pick(price, PREVIEW_LINE_MEMBERS),
      belowCost: seesCost && price.belowCost,
    })),
    totals: { ...totals, profit: seesCost ? totals.profit : null },
    approvals: approvalsFor(shop, quote).map(({ kind }) => ({ kind })),
    shortages: shortagesOf(shop, quote).map((short) => pick(short, ['articleNo', 'size', 'available'])),
    customer: customer && previewCustomer(shop, customer.id, totals.total),
    loyaltyEarn: customer || newCustomer ? loyaltyPointsEarned(totals.total, shop.settings.loyalty) : 0,
  };
}
