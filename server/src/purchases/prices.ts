import type { PriceChange, PurchasePricingRow } from '@mirvo/domain/api/purchases.ts';
import { applyBp, BP_SCALE, footwearGstRuleAt, goodsGstRate, roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import type { PricingWarning } from '@mirvo/domain/purchasing.ts';
import { mrpOf, oldMrpPairs } from '#articles/pairs.ts';
import { articles, type StoredArticle, variants } from '#articles/records.ts';
import { audit, changedKeys } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { keepStickers, pairsHere } from '#stock/marks.ts';
import type { ReceivedLine, StoredPurchase } from './records.ts';

type CostedLine = Pick<ReceivedLine, 'articleId' | 'size' | 'qty' | 'free' | 'landingCost'>;

/** A margin is a share of the selling price, so one near the whole of it has no price. */
const MAX_MARGIN_BP = 9000;

/** The average over all pairs of the article on a bill. */
export function landingCostOf(articleId: string, lines: readonly CostedLine[]): number {
  const own = lines.filter((line) => line.articleId === articleId);
  return roundHalfAway(
    sumOf(own, (line) => line.landingCost * (line.qty + line.free)) / sumOf(own, (line) => line.qty + line.free),
  );
}

const priceAtMargin = (cost: number, marginBp: number) => (cost * BP_SCALE) / (BP_SCALE - marginBp);

/** Leaves the margin after the shop's own GST, and ends in 9 as shoe prices do. */
function suggestMrp(shop: ShopContext, article: StoredArticle, cost: number, marginBp: number): number {
  if (cost === 0) return 0;
  const { gstMode, retailPriceInclusive, footwearGstRules } = shop.settings;
  const net = priceAtMargin(cost, marginBp);
  const holdsGst = gstMode === 'REGULAR' && retailPriceInclusive;
  const gst = holdsGst
    ? applyBp(net, goodsGstRate(article, net, false, footwearGstRuleAt(shop.today, footwearGstRules)))
    : 0;
  return Math.ceil((net + gst + 1_00) / 10_00) * 10_00 - 1_00;
}

export function pricingAdvice(
  shop: ShopContext,
  article: StoredArticle,
  lines: readonly CostedLine[],
  previousCost = 0,
): PurchasePricingRow {
  const { id: articleId, articleNo, name, wsp } = article;
  const sizes = lines.filter((line) => line.articleId === articleId).map((line) => line.size);
  // Of sizes that differ in MRP, the one that earns the least tells whether the price is right.
  const mrp = Math.min(...sizes.map((size) => mrpOf(article, size)));
  const landingCost = landingCostOf(articleId, lines);
  const marginBp = Math.min(shop.settings.defaultMarginBp, MAX_MARGIN_BP);
  const costChangeBp =
    previousCost && landingCost ? roundHalfAway(((landingCost - previousCost) * BP_SCALE) / previousCost) : null;

  const warnings: PricingWarning[] = [];
  if (mrp < landingCost || mrp === 0) warnings.push(mrp === 0 ? 'MRP_NOT_SET' : 'MRP_BELOW_COST');
  if (costChangeBp && Math.abs(costChangeBp) >= shop.settings.costJumpAlertBp)
    warnings.push(costChangeBp > 0 ? 'COST_UP' : 'COST_DOWN');

  return {
    articleId,
    articleNo,
    name,
    landingCost,
    mrp,
    wsp,
    suggestedMrp: suggestMrp(shop, article, landingCost, marginBp),
    // A wholesale buyer keeps half of the margin.
    suggestedWsp: Math.ceil(priceAtMargin(landingCost, marginBp / 2) / 1_00) * 1_00,
    marginBp,
    warnings,
    costChangeBp,
    previousCost: previousCost || null,
  };
}

/** The pairs of this bill are yet to be tagged; all others in stock carry the price that is being replaced. */
function keepOlderStickers(
  shop: ShopContext,
  purchase: StoredPurchase,
  before: StoredArticle,
  after: StoredArticle,
): void {
  for (const variant of variants.list(shop, { where: { articleId: before.id } })) {
    const [was, now] = [mrpOf(before, variant.size), mrpOf(after, variant.size)];
    if (was === now) continue;
    const inStock = pairsHere(shop, variant.id);
    const line = purchase.lines.find(({ variantId }) => variantId === variant.id);
    const older = inStock - (line ? line.qty + line.free - line.returned : 0);
    // Correcting the new price must not forget the sticker that the older pairs really carry.
    keepStickers(shop, variant, { was, now, pairs: Math.max(older, oldMrpPairs(variant, inStock)) });
  }
}

/**
 * The pairs of the bill carry the new MRP, so the MRP that one of their sizes has of its own stays only if it is dearer.
 * That of any other size stays as long as it covers the cost.
 */
function sizeMrpBeside(mrp: number, { id, sizeMrp, cost }: StoredArticle, { lines }: StoredPurchase) {
  const billed = new Set(lines.filter((line) => line.articleId === id).map((line) => line.size));
  const kept = Object.entries(sizeMrp ?? {}).filter(([size, own]) => own > mrp || (!billed.has(size) && own >= cost));
  return kept.length > 0 ? Object.fromEntries(kept) : null;
}

export function applyPurchasePrices(shop: ShopContext, purchase: StoredPurchase, prices: readonly PriceChange[]): void {
  if (purchase.status === 'CANCELLED') throw refusal('PURCHASE_CANCELLED');
  for (const change of prices) {
    if (!purchase.articleIds.includes(change.articleId)) throw refusal('ARTICLE_NOT_IN_PURCHASE');
    const before = articles.get(shop, change.articleId);
    const { mrp = before.mrp, wsp = before.wsp } = change;
    const sizeMrp = change.mrp === undefined ? before.sizeMrp : sizeMrpBeside(mrp, before, purchase);
    const after = { ...before, mrp, sizeMrp, wsp };
    if (changedKeys(before, after).length === 0) continue;
    if (mrp !== before.mrp && mrp < landingCostOf(before.id, purchase.lines)) throw refusal('MRP_BELOW_COST');
    keepOlderStickers(shop, purchase, before, after);
    articles.put(shop, after);
    const changes = { mrpFrom: before.mrp, mrpTo: mrp, wspFrom: before.wsp, wspTo: wsp };
    audit(
      shop,
      'MRP_REVISE_PURCHASE',
      { articleNo: before.articleNo, ...changes },
      { entity: 'article', entityId: before.id, before, after },
    );
    shop.emit('article.changed');
  }
}
