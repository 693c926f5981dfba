import type { PartyRateCell } from '@mirvo/domain/api/wholesale/parties.ts';
import { applyBp, BP_SCALE, footwearGstRuleAt, goodsGstRate, shareBp } from '@mirvo/domain/gst.ts';
import type { PartyRateScope } from '@mirvo/domain/wholesale.ts';
import { mrpOf } from '#articles/pairs.ts';
import { articles, variants, type StoredArticle } from '#articles/records.ts';
import { refusal } from '#core/refusal.ts';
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

/** Where the MRP contains its tax, what a party pays with GST may not come to more. */
export function withinMrp(shop: ShopContext, article: StoredArticle, size: string, rate: number): number {
  const mrp = mrpOf(article, size);
  const { gstMode, retailPriceInclusive, footwearGstRules } = shop.settings;
  const rule = footwearGstRuleAt(shop.today, footwearGstRules);
  const gstOn = (price: number, inclusive: boolean) =>
    gstMode === 'REGULAR' && retailPriceInclusive ? goodsGstRate(article, price, inclusive, rule) : 0;
  if (mrp === 0 || rate + applyBp(rate, gstOn(rate, false)) <= mrp) return rate;
  return Math.floor((mrp * BP_SCALE) / (BP_SCALE + gstOn(mrp, true)));
}

/** The first that exists of: the article's special rate, its discount, the brand's, the category's, the party's. */
export function partyRate(
  shop: ShopContext,
  party: Party,
  article: StoredArticle,
  size: string,
): Pick<PartyRateCell, 'rate' | 'basis' | 'discountBp'> {
  const ruleFor = (scope: PartyRateScope, refId: string | null) =>
    party.rates.find((rule) => rule.scope === scope && rule.refId === refId);
  const rule =
    ruleFor('ARTICLE', article.id) ?? ruleFor('BRAND', article.brandId) ?? ruleFor('CATEGORY', article.categoryId);
  if (rule?.rate != null) return { rate: withinMrp(shop, article, size, rule.rate), basis: 'SPECIAL', discountBp: 0 };

  const from = party.rateBasis === 'WSP' && article.wsp > 0 ? 'WSP' : 'MRP';
  const price = from === 'WSP' ? article.wsp : mrpOf(article, size);
  const discountBp = rule?.discountBp ?? party.discountBp;
  const rate = withinMrp(shop, article, size, price - applyBp(price, discountBp));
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

/** A typed rate may not charge a party more than the MRP. */
export function refuseAboveMrp(shop: ShopContext, article: StoredArticle, sizes: object, rate: number): void {
  if (Object.keys(sizes).some((size) => withinMrp(shop, article, size, rate) < rate))
    throw refusal('RATE_ABOVE_MRP', { articleNo: article.articleNo });
}

export function rateCells(shop: ShopContext, party: Party, articleId: string): PartyRateCell[] {
  const article = articles.get(shop, articleId);
  const lastRate = lastRateOf(shop, party.id, articleId);
  const stockOf = stockReader(shop);
  return variants.list(shop, { where: { articleId, active: true } }).map(({ id, colour, size }) => {
    const price = partyRate(shop, party, article, size);
    const marginBp = article.cost > 0 ? shareBp(price.rate - article.cost, price.rate) : null;
    return { colour, size, stock: stockOf(id), mrp: mrpOf(article, size), lastRate, marginBp, ...price };
  });
}
