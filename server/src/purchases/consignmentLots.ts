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
import { pairsInTransit, pairsOnTheWay } from '#transfers/transfers.ts';
import { pairsOf } from './priceBill.ts';
import { consignmentLots, type StoredLot, type StoredPurchase } from './records.ts';

export type CountedLot = StoredLot & ConsignmentLot;

/** The moves by which pairs go to customers and come back from them. */
const SALES: readonly StockMoveType[] = [...NET_SALE_MOVES, 'CLAIM_OUT'];

/** Pairs that lie with a party are still the supplier's. */
const ON_CHALLAN: readonly StockMoveType[] = ['CHALLAN_OUT', 'CHALLAN_RETURN'];

type Move = Pick<StockMove, 'type' | 'qty' | 'createdAt' | 'refId' | 'noteCode'>;

const salesFromChallans = (shop: ShopContext, variantId: string): Move[] =>
  invoiceLines.list(shop, billedFromChallans(shop, { variantId })).map(({ invoiceId, qty }) => {
    const { createdAt } = invoices.get(shop, invoiceId);
    return { type: 'SALE', qty: -qty, createdAt, refId: invoiceId, noteCode: null };
  });

function movesOf(shop: ShopContext, variantId: string): Move[] {
  const moves = stockMoves.list(shop, { where: { variantId } }).filter(({ type }) => !ON_CHALLAN.includes(type));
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

/** The defective pair that goes to its supplier was the customer's; the one given in its place was the lot's. */
const isSale = ({ type, noteCode }: Move) =>
  SALES.includes(type) && (type !== 'CLAIM_OUT' || noteCode === 'CLAIM_REPLACEMENT_OUT');

/** The moves that bring back pairs which another had taken away, if only to elsewhere in the shop. */
const FINDS: readonly StockMoveType[] = ['OPENING', 'ADJUST', 'AUDIT', 'DAMAGE', 'SECONDS', 'TRANSFER_IN'];

/**
 * The pairs of each lot of a variant that must be paid for, by lot id. Nothing on a pair says whose it is, so a sale
 * takes from the oldest lot that has a pair left before the shop's own stock, and a pair that comes back undoes the
 * latest sale. A lost pair is the shop's own as long as it has any; after that, the supplier is owed for it.
 */
function soldByLot(shop: ShopContext, variantId: string, onTheWay: number): Map<string, number> {
  const lots = consignmentLots.list(shop, { where: { variantId } });
  const arrived: StoredLot[] = [];
  const sold = new Map<string, number>();
  const soldOf = (lot: StoredLot) => sold.get(lot.id) ?? 0;
  const unsold = (lot: StoredLot) => lot.received - lot.returned - soldOf(lot);
  /** Whose each pair was, the latest last; none is the shop itself. */
  const [sales, losses]: [(StoredLot | undefined)[], (StoredLot | undefined)[]] = [[], []];
  function take(gone: typeof sales) {
    const lot = arrived.find((one) => unsold(one) > 0);
    gone.push(lot);
    if (lot) sold.set(lot.id, soldOf(lot) + 1);
  }
  function putBack(gone: typeof sales) {
    const lot = gone.pop();
    if (lot) sold.set(lot.id, soldOf(lot) - 1);
  }

  let held = onTheWay;
  for (const move of movesOf(shop, variantId)) {
    held += move.qty;
    if (move.type === 'PURCHASE') arrived.push(...lots.filter((lot) => lot.purchaseId === move.refId));
    if (isSale(move) || FINDS.includes(move.type))
      for (let back = 0; back < move.qty; back++) putBack(isSale(move) ? sales : losses);
    if (isSale(move)) for (let gone = 0; gone < -move.qty; gone++) take(sales);
    while (sumOf(arrived, unsold) > Math.max(0, held)) take(losses);
  }
  return sold;
}

/** Oldest first. */
export function countedLots(shop: ShopContext, where: Where<StoredLot>): CountedLot[] {
  const lots = consignmentLots.list(shop, { where });
  const inTransit = lots.length > 0 ? pairsInTransit(shop) : [];
  return lots.map((lot) => {
    const onTheWay = sumOf(inTransit, (pair) => (pair.variantId === lot.variantId ? pair.qty : 0));
    // A pair that a customer brings back after it was paid for is the shop's own.
    const sold = Math.max(lot.settled, soldByLot(shop, lot.variantId, onTheWay).get(lot.id) ?? 0);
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
