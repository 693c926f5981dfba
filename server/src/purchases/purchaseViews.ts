/*
 * Builds what the screens read of stored purchases: one bill in full, the list of bills, and the
 * labels for its pairs. The detail and the list both take what is owed from balanceReader, which
 * derives it from the supplier's account and not from the bill. Amounts that tell the cost pass
 * through ifCostSeen or a check of the seeCost right, and turn up as null in the list for those
 * without it.
 */
import type {
  PurchaseDetailView,
  PurchaseLabelRow,
  PurchaseList,
  PurchaseListQuery,
  PurchaseListRow,
} from '@mirvo/domain/api/purchases.ts';
import { gstOf, sumOf } from '@mirvo/domain/gst.ts';
import type { PaidStatus } from '@mirvo/domain/purchasing.ts';
import { getPair, mrpOf } from '#articles/pairs.ts';
import { articles } from '#articles/records.ts';
import type { Query } from '#core/query.ts';
import { requireRight } from '#core/rights.ts';
import { ShopContext } from '#core/shopContext.ts';
import { brands, locations } from '#masters/records.ts';
import { openReader } from '#suppliers/dues.ts';
import { suppliers, supplierView } from '#suppliers/records.ts';
import { ifCostSeen } from '#suppliers/rights.ts';
import { bySize, groupLines, sharedRate } from './goodsRows.ts';
import { isInputCredit, supplierOn, taxOnReceipt, underHeads } from './inputGst.ts';
import { pairsOf } from './priceBill.ts';
import { pricingAdvice } from './prices.ts';
import { debitNotes, purchaseOrders, purchases, type StoredPurchase } from './records.ts';

/** Tells what is still owed on a bill. */
function balanceReader(shop: ShopContext): (purchase: StoredPurchase) => number | null {
  // The reader is opened once and serves all rows of a list.
  const openOn = openReader(shop);
  // Null means that the bill has no balance of its own to speak of, which is different from 0, a
  // settled one.
  return (purchase) => (purchase.status === 'CANCELLED' || purchase.consignment ? null : openOn(purchase));
}

/**
 * Returns lower what there was to pay, so the balance is held against the total less returns. A
 * bill of 7922.50 with 6922.50 open is PARTLY paid.
 */
function paidStatusOf({ total, returnedAmount }: StoredPurchase, balance: number | null): PaidStatus | null {
  if (balance === null) return null;
  // This test must come first: a bill sent back in full has 0 on both sides below and would read
  // as UNPAID.
  if (balance === 0) return 'PAID';
  return balance < total - returnedAmount ? 'PARTLY' : 'UNPAID';
}

export function purchaseView(shop: ShopContext, id: string): PurchaseDetailView {
  const stored = purchases.get(shop, id);
  // The fields named here are taken out so that the spread of the rest into the answer does not
  // carry them along.
  const {
    articleIds,
    lines,
    gstInCost,
    previousCosts,
    averages,
    locationId,
    orderId,
    slabs,
    taxDate,
    supplierWas,
    firstOf,
    ...purchase
  } = stored;
  const supplier = supplierOn(stored, suppliers.get(shop, purchase.supplierId));
  const { gst } = taxOnReceipt(stored);
  const order = purchaseOrders.find(shop, orderId);
  const location = locations.find(shop, locationId);
  // The total stands after both spreads because a later key wins; placed earlier, the stored
  // amount would overwrite the guarded one.
  return {
    purchase: {
      ...purchase,
      ...underHeads(shop, supplier, gstOf(purchase)),
      total: ifCostSeen(shop, purchase.total),
    },
    supplier: supplierView(supplier),
    location: location ? { name: location.name } : null,
    order: order ? { id: order.id, number: order.number } : null,
    groups: groupLines(shop, lines, (group, { articleId, landingCost }) => ({
      articleId,
      rate: sharedRate(group),
      free: bySize(group, (line) => line.free),
      returned: bySize(group, (line) => line.returned),
      taxable: sumOf(group, (line) => line.taxable),
      landingCost,
    })),
    inputGst:
      purchase.status === 'CANCELLED'
        ? null
        : {
            gst,
            slabs,
            creditAvailable: gst > 0 && isInputCredit(supplier, gstInCost),
            needsGstin: !supplier.gstin && !gstInCost,
          },
    balance: ifCostSeen(shop, balanceReader(shop)(stored)),
    returns: debitNotes
      .list(shop, { where: { purchaseId: id } })
      .map(({ id, number, date, pairs, total }) => ({ id, number, date, pairs, total: ifCostSeen(shop, total) })),
    pricing: articleIds.map((articleId) =>
      pricingAdvice(shop, articles.get(shop, articleId), lines, previousCosts[articleId]),
    ),
  };
}

export function listPurchases(
  shop: ShopContext,
  { q, supplierId, from, to, articleId, paid, consignment, status, page, limit }: PurchaseListQuery,
): PurchaseList {
  // The filter alone would tell who is paid, even with the amounts blanked, so it needs the right
  // to see cost.
  if (paid) requireRight(shop, 'seeCost');
  const balanceOf = balanceReader(shop);
  function rowOf(purchase: StoredPurchase): PurchaseListRow {
    const { id, number, date, supplierName, billNo, pairs, status, consignment, returnedPairs, total } = purchase;
    const money = shop.special('seeCost')
      ? { total, paidStatus: paidStatusOf(purchase, balanceOf(purchase)) }
      : { total: null, paidStatus: null };
    return { id, number, date, supplierName, billNo, pairs, status, consignment, returnedPairs, ...money };
  }

  // An absent consignment filter stays undefined, while '1' becomes true and any other text false.
  const query: Query<StoredPurchase> = {
    where: {
      supplierId,
      status,
      date: { from, to },
      articleIds: { has: articleId },
      consignment: consignment && consignment === '1',
    },
    search: { text: q, in: ['number', 'billNo', 'supplierName'] },
    orderBy: '-date',
    newestFirst: true,
  };
  // Without the paid filter the database can cut the page itself, and balances are read for the
  // rows of that page only.
  if (!paid) {
    const { rows, total } = purchases.page(shop, { ...query, page, limit });
    return { rows: rows.map(rowOf), total };
  }
  // Whether a bill is paid follows from the account, so this filter cannot be left to the database.
  const rows = purchases
    .list(shop, query)
    .map(rowOf)
    .filter((row) => row.paidStatus === paid);
  // Pages count from 1, so page 2 with a limit of 20 takes rows 20 to 39. The total counts all
  // matches, not just those on the page.
  return { rows: rows.slice((page - 1) * limit, page * limit), total: rows.length };
}

/** One row for each pair of the bill that has not gone back, at today's MRP. */
export function purchaseLabels(shop: ShopContext, id: string): PurchaseLabelRow[] {
  return purchases.get(shop, id).lines.flatMap((line) => {
    const { variantId, colour, size, landingCost: cost } = line;
    const { article, variant } = getPair(shop, variantId);
    const brand = brands.find(shop, article.brandId)?.name ?? null;
    const label = {
      variantId,
      articleNo: article.articleNo,
      name: article.name,
      brand,
      colour,
      size,
      mrp: mrpOf(article, size),
      barcode: variant.barcode,
      cost,
    };
    // Billed and free pairs both need a label. A line of 4 billed and 2 free with 1 returned gives
    // 5 rows, which share one label object.
    return Array.from({ length: pairsOf(line) - line.returned }, () => label);
  });
}
