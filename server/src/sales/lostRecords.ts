/*
 * Makes sure that an offline bill points at records which the shop's books hold, before it is
 * booked. Each line keeps its variant where the books still know it; otherwise the pair is looked
 * for under another id, or rebuilt from what the device sent along in asMade. The customer is
 * found or put back likewise, while an unknown salesman just becomes null. The caller gets a copy
 * of the sale with the ids to use.
 */
import type { KnownPair } from '@mirvo/domain/api/offline.ts';
import type { PaidSale } from '@mirvo/domain/api/sales.ts';
import { articleByNumber } from '#articles/pairs.ts';
import { articles, barcodes, variants } from '#articles/records.ts';
import { addDraftArticle, addVariant, draftArticle, storeArticle } from '#articles/saveArticle.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { customers } from '#customers/records.ts';
import { customerByPhone, putCustomerBack } from '#customers/saveCustomer.ts';
import { brands, categories } from '#masters/records.ts';

/** The pair may have come back under another id, with a better import. */
function putPairBack(shop: ShopContext, known: KnownPair): string {
  const { articleId, articleNo, colour, size, oldMrp, oldMrpQty } = known;
  const code = known.barcode?.toUpperCase();
  const sameCode = barcodes.find(shop, code);
  // The barcode goes first, since it finds the pair even if article, colour and size are written
  // otherwise now.
  if (sameCode) return sameCode.variantId;

  const kept = articles.find(shop, articleId) ?? articleByNumber(shop, articleNo);
  const where = { articleId: kept?.id, colour: { sameText: colour }, size };
  const samePair = kept && variants.first(shop, { where });
  if (samePair) return samePair.id;

  const { name, kind, mrp, hsn, taxKind, gstRateBp, status, season } = known;
  const brandId = brands.find(shop, known.brandId)?.id;
  const categoryId = categories.find(shop, known.categoryId)?.id;
  const facts = { articleNo, name, kind, mrp, hsn, taxKind, gstRateBp, status, season, brandId, categoryId };
  // A new article starts without sizes or colours, so the pair's own are added below just as they
  // are to a kept one.
  const article = kept ?? draftArticle(shop, articleId, { ...facts, sizes: [], colours: [] });
  const isNewColour = !article.colours.some((one) => one.name === colour);
  const { id } = addVariant(shop, { articleId: article.id, colour, size }, code);
  variants.update(shop, id, { oldMrp, oldMrpQty });
  // The Set keeps a known size from being listed twice: sizes 7 and 8 with another 8 stay 7 and 8.
  (kept ? storeArticle : addDraftArticle)(shop, {
    ...article,
    sizes: [...new Set([...article.sizes, size])],
    colours: [...article.colours, ...(isNewColour ? [{ name: colour, hex: null, photo: null }] : [])],
  });
  shop.requireApproval('PRICE_CHANGE', { articleNo, amount: known.mrp });
  return id;
}

function knownCustomerId(shop: ShopContext, { customerId, asMade }: PaidSale): string | null {
  const customer = asMade?.customer;
  // A customer is put back only if the id is unknown and the device sent details. A match by phone
  // comes first, which avoids a second record for the same number.
  if (!customerId || customers.find(shop, customerId) || !customer) return customers.find(shop, customerId)?.id ?? null;
  return (customerByPhone(shop, customer.phone) ?? putCustomerBack(shop, { ...customer, id: customerId })).id;
}

/** An offline bill with whatever it names in the shop's books again. */
export function withLostRecords(shop: ShopContext, sale: PaidSale): PaidSale {
  const lines = sale.lines.map((line, index) => {
    // Pairs are matched to lines by position, so both lists must keep the same order.
    const known = sale.asMade?.pairs?.[index];
    const isLost = known && !variants.find(shop, line.variantId);
    return {
      ...line,
      variantId: isLost ? putPairBack(shop, known) : line.variantId,
      salesmanId: staffMembers.find(shop, line.salesmanId)?.id ?? null,
    };
  });
  return { ...sale, lines, customerId: knownCustomerId(shop, sale) };
}
