import type { PartyRateCell, PartyRateRule } from '@mirvo/domain/api/wholesale/parties.ts';
import { areAtOldMrp } from '@mirvo/domain/footwear.ts';
import { applyBp, BP_SCALE, footwearGstRuleAt, goodsGstRate, shareBp } from '@mirvo/domain/gst.ts';
import type { PartyRateScope } from '@mirvo/domain/wholesale.ts';
import { mrpOf, variantRecord, type Pair } from '#articles/pairs.ts';
import { articles, variants, type StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt } from '#core/stockJournal.ts';
import { defaultLocation } from '#masters/records.ts';
import { invoiceLines } from '#sales/records.ts';
import type { Party } from './parties.ts';

/** Wholesale goods leave from the main location, so that is the stock that counts. */
export function stockReader(shop: ShopContext): (variantId: string) => number {
  const location = defaultLocation(shop).id;
  return (variantId) => Math.max(0, stockAt(shop, variantId, location));
}

/** The MRP on the pairs that leave: as at the counter, that of before a rise, while all in stock still bear it. */
export function stickerOf(shop: ShopContext, pair: Pair): number {
  const { oldMrp, oldMrpQty, size } = pair.variant;
  const mrp = mrpOf(pair.article, size);
  if (!oldMrp || oldMrpQty === 0) return mrp;
  const inShop = variantRecord(shop, pair, defaultLocation(shop).id);
  return areAtOldMrp(1, { ...inShop, mrp, oldMrp }, inShop.stockQty) ? oldMrp : mrp;
}

/** Where the MRP contains its tax, what a party pays with GST may not come to more. */
export function withinMrp(shop: ShopContext, pair: Pair, rate: number): number {
  const { article } = pair;
  const mrp = stickerOf(shop, pair);
  const { gstMode, retailPriceInclusive, footwearGstRules } = shop.settings;
  const rule = footwearGstRuleAt(shop.today, footwearGstRules);
  const gstOn = (price: number, inclusive: boolean) =>
    gstMode === 'REGULAR' && retailPriceInclusive ? goodsGstRate(article, price, inclusive, rule) : 0;
  if (mrp === 0 || rate + applyBp(rate, gstOn(rate, false)) <= mrp) return rate;
  return Math.floor((mrp * BP_SCALE) / (BP_SCALE + gstOn(mrp, true)));
}

/** What a party's discounts come off. */
const basisOf = (party: Party, { wsp }: StoredArticle) => (party.rateBasis === 'WSP' && wsp > 0 ? 'WSP' : 'MRP');

/** How far a rule of the party's rate list goes below that. */
export function discountOf(shop: ShopContext, party: Party, { refId, rate, discountBp }: PartyRateRule): number {
  if (rate === null) return discountBp ?? 0;
  const article = articles.get(shop, refId);
  const price = basisOf(party, article) === 'WSP' ? article.wsp : article.mrp;
  return shareBp(price - rate, price);
}

/** The first that exists of: the article's special rate, its discount, the brand's, the category's, the party's. */
export function partyRate(
  shop: ShopContext,
  party: Party,
  pair: Pair,
): Pick<PartyRateCell, 'rate' | 'basis' | 'discountBp'> {
  const { article } = pair;
  const ruleFor = (scope: PartyRateScope, refId: string | null) =>
    party.rates.find((rule) => rule.scope === scope && rule.refId === refId);
  const rule =
    ruleFor('ARTICLE', article.id) ?? ruleFor('BRAND', article.brandId) ?? ruleFor('CATEGORY', article.categoryId);
  if (rule?.rate != null) return { rate: withinMrp(shop, pair, rule.rate), basis: 'SPECIAL', discountBp: 0 };

  const from = basisOf(party, article);
  const price = from === 'WSP' ? article.wsp : stickerOf(shop, pair);
  const discountBp = rule?.discountBp ?? party.discountBp;
  const rate = withinMrp(shop, pair, price - applyBp(price, discountBp));
  return { rate, basis: rule?.scope ?? (discountBp ? 'PARTY' : from), discountBp };
}

function lastRateOf(shop: ShopContext, customerId: string, articleId: string): PartyRateCell['lastRate'] {
  if (!shop.settings.wholesale.showLastRate) return null;
  const line = invoiceLines.first(shop, {
    where: { articleId, customerId, kind: 'WHOLESALE', status: 'ACTIVE' },
    orderBy: '-date',
    newestFirst: true,
  });
  return line ? { rate: line.unitPrice, date: line.date } : null;
}

export function rateCells(shop: ShopContext, party: Party, articleId: string): PartyRateCell[] {
  const article = articles.get(shop, articleId);
  const lastRate = lastRateOf(shop, party.id, articleId);
  const stockOf = stockReader(shop);
  return variants.list(shop, { where: { articleId, active: true } }).map((variant) => {
    const { id, colour, size } = variant;
    const price = partyRate(shop, party, { article, variant });
    const marginBp = article.cost > 0 ? shareBp(price.rate - article.cost, price.rate) : null;
    return {
      colour,
      size,
      stock: stockOf(id),
      mrp: stickerOf(shop, { article, variant }),
      lastRate,
      marginBp,
      ...price,
    };
  });
}
