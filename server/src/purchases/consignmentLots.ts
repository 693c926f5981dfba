import type { ConsignmentLot } from '@mirvo/domain/api/consignment.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { STOCK_BUCKETS, type StockMoveType } from '@mirvo/domain/journals.ts';
import type { Where } from '#core/query.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { stockLevels, stockMoves } from '#core/stockJournal.ts';
import { NET_SALE_MOVES } from '#stock/netSales.ts';
import { pairsOf } from './priceBill.ts';
import { consignmentLots, type StoredLot, type StoredPurchase } from './records.ts';

export type CountedLot = StoredLot & ConsignmentLot;

/** The moves by which pairs go to customers and come back from them. */
const SALES: readonly StockMoveType[] = [...NET_SALE_MOVES, 'CLAIM_OUT'];

export function openLots(shop: ShopContext, purchase: StoredPurchase): void {
  const { id: purchaseId, number: purchaseNumber, supplierId, date, locationId, interState } = purchase;
  for (const line of purchase.lines) {
    const { articleId, variantId, articleNo, name, colour, size, gstRateBp } = line;
    const received = pairsOf(line);
    consignmentLots.add(shop, {
      articleId,
      variantId,
      articleNo,
      name,
      colour,
      size,
      supplierId,
      purchaseId,
      purchaseNumber,
      date,
      locationId,
      rate: roundHalfAway(line.taxable / received),
      gstRateBp,
      interState,
      received,
      returned: 0,
      settled: 0,
    });
  }
  shop.emit('consignment.changed');
}

export function dropLots(shop: ShopContext, purchaseId: string): void {
  const lots = consignmentLots.list(shop, { where: { purchaseId } });
  if (lots.some((lot) => lot.settled + lot.returned > 0)) throw refusal('CONSIGNMENT_IN_USE');
  consignmentLots.removeWhere(shop, { purchaseId });
  shop.emit('consignment.changed');
}

/**
 * The pairs sold of each lot of a variant, by lot id. Nothing on a pair says whose it is, so a sale takes from the
 * oldest lot that has a pair left before the shop's own stock, and a pair that comes back undoes the latest sale.
 */
function soldByLot(shop: ShopContext, variantId: string): Map<string, number> {
  const lots = consignmentLots.list(shop, { where: { variantId } });
  const arrived: StoredLot[] = [];
  const sold = new Map<string, number>();
  const soldOf = (lot: StoredLot) => sold.get(lot.id) ?? 0;
  const sales: (StoredLot | undefined)[] = [];

  const moves = stockMoves.list(shop, { where: { variantId, type: { in: ['PURCHASE', ...SALES] } } });
  for (const { type, refId, qty, noteCode } of moves) {
    // The defective pair that goes to its supplier was the customer's; the one given in its place was the lot's.
    if (type === 'CLAIM_OUT' && noteCode !== 'CLAIM_REPLACEMENT_OUT') continue;
    if (type === 'PURCHASE') {
      arrived.push(...lots.filter((lot) => lot.purchaseId === refId));
      continue;
    }
    for (let pair = 0; pair < Math.abs(qty); pair++) {
      const lot = qty > 0 ? sales.pop() : arrived.find((one) => soldOf(one) < one.received - one.returned);
      if (qty < 0) sales.push(lot);
      if (lot) sold.set(lot.id, soldOf(lot) - Math.sign(qty));
    }
  }
  return sold;
}

/** Oldest first. */
export function countedLots(shop: ShopContext, where: Where<StoredLot>): CountedLot[] {
  return consignmentLots.list(shop, { where }).map((lot) => {
    // A pair that a customer brings back after it was paid for is the shop's own.
    const sold = Math.max(lot.settled, soldByLot(shop, lot.variantId).get(lot.id) ?? 0);
    return { ...lot, lotId: lot.id, sold, inHand: lot.received - lot.returned - sold, toSettle: sold - lot.settled };
  });
}

/** Pairs that were never paid for cannot go back on a debit note. */
export function refuseConsignedPairs(shop: ShopContext, { variantId, qty }: { variantId: string; qty: number }): void {
  const consigned = sumOf(countedLots(shop, { variantId }), (lot) => lot.inHand);
  const held = sumOf(STOCK_BUCKETS, (bucket) => stockLevels.sum(shop, bucket, { where: { variantId } }));
  if (consigned > 0 && qty > held - consigned) throw refusal('CONSIGNMENT_USE_RETURN');
}
