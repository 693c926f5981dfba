/*
 * Sends goods to a party without a bill and closes them later by billing, taking back or
 * cancelling. What is open is never stored: it is the quantity sent less the pairs billed and
 * returned, matched by line number. Each change therefore reads the open lines, takes pairs from
 * them and saves the new picks, from which `storeChallan` works out the status.
 */
import type { SavedBill } from '@mirvo/domain/api/wholesale/bills.ts';
import type { ChallanRequest, PickRequest } from '@mirvo/domain/api/wholesale/documents.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPEN_CHALLAN_STATUSES } from '@mirvo/domain/wholesale.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import {
  billedPicks,
  goodsToBill,
  newDocument,
  numberedLines,
  picksOf,
  takePairs,
  tally,
  withBill,
} from './documents.ts';
import { getParty } from './parties.ts';
import { billGoods, moveGoods, savedBill, withStickers } from './postBill.ts';
import { checkCredit } from './pricing.ts';
import { challans, type StoredChallan } from './records.ts';

const sourceOf = ({ id, number }: StoredChallan) => ({ refType: 'challan', refId: id, refNo: number });
const closedPicks = (challan: StoredChallan) => [...billedPicks(challan), ...challan.returned];

/** `open` is what still lies with the party. */
export function challanLines(challan: StoredChallan) {
  const closed = tally(closedPicks(challan));
  return numberedLines(challan.goods).map((line) => ({ ...line, open: line.qty - closed(line.lineNo) }));
}

/** Saves the challan with the status that its bills and returns give it. */
export function storeChallan(shop: ShopContext, challan: StoredChallan): void {
  // Of 24 pairs, none closed gives `OPEN`, 10 give `PARTLY_CLOSED` and 24 give `CLOSED`. As the
  // count starts afresh each time, a challan opens again when a cancelled bill is taken off it.
  const closed = pairsIn(closedPicks(challan));
  const started = closed < pairsIn(challan.goods.items) ? 'PARTLY_CLOSED' : 'CLOSED';
  challans.put(shop, { ...challan, status: closed === 0 ? 'OPEN' : started });
}

function openChallan(shop: ShopContext, id: string): StoredChallan {
  const challan = challans.get(shop, id);
  if (!OPEN_CHALLAN_STATUSES.includes(challan.status)) throw refusal('CHALLAN_NOT_OPEN');
  return challan;
}

/** Pairs that go out unbilled are worth as much as on a bill, so the party's limit holds for all that lie with it. */
function requireCredit(shop: ShopContext, { customerId, customerName: customer }: StoredChallan): void {
  const outside = challans
    .list(shop, { where: { customerId, status: { in: OPEN_CHALLAN_STATUSES } } })
    .flatMap(challanLines);
  // Only open pairs count, at the challan's own rates: 3 left at 400 add 1200.
  const amount = sumOf(outside, (line) => line.open * line.rate);
  if (checkCredit(shop, getParty(shop, customerId), amount).needsApproval)
    shop.requireApproval('CREDIT_LIMIT', { amount, customer });
}

export function postChallan(shop: ShopContext, request: ChallanRequest): { challan: { id: string; number: string } } {
  const { kind, transport = null } = request;
  const document = newDocument(shop, 'DC', request);
  const challan = challans.insert(shop, {
    ...document,
    goods: withStickers(shop, document.goods),
    kind,
    transport,
    movedStock: true,
    returned: [],
  });
  // The amount is summed from the stored challans, so this check has to follow the insert; before
  // it, the new goods could not count towards the limit.
  requireCredit(shop, challan);
  const { id, number, customerName: customer, goods } = challan;
  moveGoods(shop, sourceOf(challan), goods.items, 'CHALLAN_OUT');
  audit(shop, 'CHALLAN_CREATE', { number, kind, customer, pairs: pairsIn(goods.items) }, { entityId: id });
  return { challan: { id, number } };
}

/** Bills the pairs that the party keeps, on credit, at the challan's rates. */
export function billChallan(shop: ShopContext, id: string, request: PickRequest): SavedBill {
  const challan = openChallan(shop, id);
  const { number, customerId, transport } = challan;
  // Pairs are taken from the open counts and not from the quantities sent, so what is already
  // billed or returned is not on offer again.
  const taken = takePairs(challanLines(challan), request.lines, 'CHALLAN_QTY_INVALID');
  // No goods are moved in this method, as they left the stock when the challan was posted. The
  // bill carries the challan's id, by which `releaseBill` finds its way back here.
  const invoice = billGoods(shop, getParty(shop, customerId), goodsToBill(challan, taken), {
    id: request.id,
    transport: transport ?? undefined,
    challan: { id, number },
  });
  // The picks are saved with the bill, so that cancelling it can give back exactly these pairs.
  storeChallan(shop, withBill(challan, invoice, taken));
  audit(shop, 'CHALLAN_BILL', { number, invoiceNo: invoice.number, pairs: invoice.pairs }, { entityId: id });
  return savedBill(invoice);
}

export function takeBack(shop: ShopContext, id: string, request: PickRequest): { pairs: number } {
  const challan = openChallan(shop, id);
  const taken = takePairs(challanLines(challan), request.lines, 'CHALLAN_QTY_INVALID');
  const pairs = pairsIn(taken);
  moveGoods(shop, sourceOf(challan), taken, 'CHALLAN_RETURN', 1);
  // Earlier returns must stay in the list, or their pairs would count as open again.
  storeChallan(shop, { ...challan, returned: [...challan.returned, ...picksOf(taken)] });
  audit(shop, 'CHALLAN_RETURN', { number: challan.number, pairs }, { entityId: id });
  return { pairs };
}

export function cancelChallan(shop: ShopContext, id: string, reason: string): void {
  const challan = challans.get(shop, id);
  const { number } = challan;
  if (challan.status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  // Billed pairs belong to their bills, so those have to be cancelled first.
  if (challan.invoices.length > 0) throw refusal('CHALLAN_HAS_BILLS');
  // Without requested lines, everything still open is taken. Of 20 pairs with 8 returned before,
  // 12 come back now, and none is booked in twice.
  const outside = takePairs(challanLines(challan), undefined, 'CHALLAN_QTY_INVALID');
  const source = { ...sourceOf(challan), noteCode: 'CHALLAN_CANCEL' as const, noteParams: { number, reason } };
  moveGoods(shop, source, outside, 'CHALLAN_RETURN', 1);
  // The status is written directly, as `storeChallan` would find every pair returned and call the
  // challan `CLOSED`.
  challans.update(shop, id, {
    status: 'CANCELLED',
    cancelReason: reason,
    returned: [...challan.returned, ...picksOf(outside)],
  });
  audit(shop, 'CHALLAN_CANCEL', { number, reason }, { entityId: id });
}
