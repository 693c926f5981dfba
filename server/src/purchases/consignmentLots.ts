import type { ConsignmentLot } from '@mirvo/domain/api/consignment.ts';
import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import type { StockMoveType } from '@mirvo/domain/journals.ts';
import type { Where } from '#core/query.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { invoiceLines, invoices } from '#sales/records.ts';
import { pairsHere } from '#stock/marks.ts';
import { billedFromChallans, NET_SALE_MOVES } from '#stock/netSales.ts';
import { pairsOnTheWay } from '#transfers/transfers.ts';
import { pairsOf } from './priceBill.ts';
import { consignmentLots, type StoredLot, type StoredPurchase } from './records.ts';

export type CountedLot = StoredLot & ConsignmentLot;

/**
 * The moves by which pairs go to customers and come back from them. A defective pair comes back, goes out to its supplier,
 * and comes back as a new one.
 */
const SALES: readonly StockMoveType[] = [...NET_SALE_MOVES, 'CLAIM_OUT', 'CLAIM_IN'];

/** Pairs that lie with a party are still the supplier's, as are those on their way to a godown. */
const ON_CHALLAN: readonly StockMoveType[] = ['CHALLAN_OUT', 'CHALLAN_RETURN'];
const ELSEWHERE: readonly StockMoveType[] = [...ON_CHALLAN, 'TRANSFER_OUT', 'TRANSFER_IN'];

type Move = Pick<StockMove, 'type' | 'qty' | 'createdAt' | 'refId'>;

const salesFromChallans = (shop: ShopContext, variantId: string): Move[] =>
  invoiceLines.list(shop, billedFromChallans(shop, { variantId })).map(({ invoiceId, qty }) => {
    const { createdAt } = invoices.get(shop, invoiceId);
    return { type: 'SALE', qty: -qty, createdAt, refId: invoiceId };
  });

function movesOf(shop: ShopContext, variantId: string): Move[] {
  const moves = stockMoves.list(shop, { where: { variantId } }).filter(({ type }) => !ELSEWHERE.includes(type));
  const billed = salesFromChallans(shop, variantId);
  if (billed.length === 0) return moves;
  return [...moves, ...billed].sort((a, b) => a.createdAt.localeCompare(b.createdAt));
}

export function openLots(shop: ShopContext, purchase: StoredPurchase): void {
  const { id: purchaseId, number: purchaseNumber, supplierId, date, locationId } = purchase;
  for (const line of purchase.lines) {
    const { articleId, variantId, articleNo, name, colour, size, gstRateBp } = line;
    // All sizes of a line have one price, whichever of them bears the odd paisa of its discount.
    const alike = purchase.lines.filter(
      (other) => other.articleId === articleId && other.colour === colour && other.rate === line.rate,
    );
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
      rate: roundHalfAway(sumOf(alike, (other) => other.taxable) / sumOf(alike, pairsOf)),
      gstRateBp,
      received: pairsOf(line),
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

/** The moves that bring back pairs which another had taken away, if only to elsewhere in the shop. */
const FINDS: readonly StockMoveType[] = ['OPENING', 'ADJUST', 'AUDIT', 'DAMAGE', 'SECONDS'];

/**
 * The pairs of each lot of a variant that must be paid for, by lot id. Nothing on a pair says whose it is, so a sale
 * takes from the oldest lot that has a pair left before the shop's own stock, and a pair that comes back undoes the
 * latest sale. A lost pair is the shop's own as long as it has any; after that, the supplier is owed for it.
 */
function soldByLot(shop: ShopContext, variantId: string): Map<string, number> {
  const lots = consignmentLots.list(shop, { where: { variantId } });
  const arrived: StoredLot[] = [];
  const sold = new Map<string, number>();
  const soldOf = (lot: StoredLot) => sold.get(lot.id) ?? 0;
  const unsold = (lot: StoredLot) => lot.received - lot.returned - soldOf(lot);
  /** Whose each pair was that has left, the latest last; none is the shop itself. */
  const gone: (StoredLot | undefined)[] = [];
  let lost = 0;
  function take() {
    const lot = arrived.find((one) => unsold(one) > 0);
    gone.push(lot);
    if (lot) sold.set(lot.id, soldOf(lot) + 1);
  }
  function putBack() {
    const lot = gone.pop();
    if (lot) sold.set(lot.id, soldOf(lot) - 1);
  }

  let held = 0;
  for (const { type, qty, refId } of movesOf(shop, variantId)) {
    held += qty;
    if (type === 'PURCHASE') arrived.push(...lots.filter((lot) => lot.purchaseId === refId));
    const isSale = SALES.includes(type);
    const found = FINDS.includes(type) ? Math.max(0, Math.min(qty, lost)) : 0;
    lost -= found;
    for (let back = 0; back < (isSale ? qty : found); back++) putBack();
    if (isSale) for (let pair = 0; pair < -qty; pair++) take();
    for (; sumOf(arrived, unsold) > Math.max(0, held); lost++) take();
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

const unsoldPairs = (shop: ShopContext, where: Where<StoredLot>) =>
  sumOf(countedLots(shop, where), (lot) => lot.inHand);

/** The pairs of a variant, good or not, that are no supplier's. */
function ownPairs(shop: ShopContext, variantId: string): number {
  const sent = -stockMoves.sum(shop, 'qty', { where: { variantId, type: { in: ON_CHALLAN } } });
  const withParties = sent + sumOf(salesFromChallans(shop, variantId), (move) => move.qty);
  const all = pairsHere(shop, variantId) + pairsOnTheWay(shop, variantId);
  return all - Math.max(0, unsoldPairs(shop, { variantId }) - withParties);
}

/** How many pairs of a size can still leave with the purchase that brought them. */
export function pairsLeftOf(shop: ShopContext, { id, consignment }: StoredPurchase, variantId: string): number {
  return consignment ? unsoldPairs(shop, { purchaseId: id, variantId }) : ownPairs(shop, variantId);
}

/** Pairs that were never paid for cannot go back on a debit note. */
export function refuseConsignedPairs(shop: ShopContext, { variantId, qty }: { variantId: string; qty: number }): void {
  if (unsoldPairs(shop, { variantId }) > 0 && qty > ownPairs(shop, variantId)) throw refusal('CONSIGNMENT_USE_RETURN');
}
