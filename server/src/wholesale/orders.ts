/*
 * Takes wholesale orders, bills them in one or more dispatches and cancels what is left. How much
 * is pending is not stored: it is worked out from the goods and the bills made, and the status is
 * derived from the same two whenever the order is saved. An advance is booked to the party's
 * account and not held by the order, so later bills of the party may use it. Dispatching and
 * cancelling both begin with the check that the order is still open.
 */
import type { SavedBill } from '@mirvo/domain/api/wholesale/bills.ts';
import type { DispatchRequest, OrderRequest } from '@mirvo/domain/api/wholesale/documents.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPEN_ORDER_STATUSES } from '@mirvo/domain/wholesale.ts';
import { getPair } from '#articles/pairs.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, cashOf, requireCashWithinLimit, totalOf } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoices } from '#sales/records.ts';
import { billedPicks, goodsToBill, newDocument, numberedLines, takePairs, tally, withBill } from './documents.ts';
import { valueOf } from './goods.ts';
import { getParty } from './parties.ts';
import { billGoods, savedBill } from './postBill.ts';
import { withinMrp } from './rates.ts';
import { salesOrders, type StoredOrder } from './records.ts';

const about = (entityId: string) => ({ entity: 'salesOrder', entityId });

/** A cancelled order has dropped what was pending. */
export function orderLines(order: StoredOrder) {
  // Pairs are counted by line number: a line for 10 with 4 billed has 6 open.
  const dispatched = tally(billedPicks(order));
  return numberedLines(order.goods).map((line) => ({
    ...line,
    open: order.status === 'CANCELLED' ? 0 : line.qty - dispatched(line.lineNo),
  }));
}

/** What its next bill can take of the order's advance. Other bills of the party may have taken it, as they are one account. */
export function advanceLeft(shop: ShopContext, { customerId, advance, invoices: bills }: StoredOrder): number {
  // The smaller of two sums counts: ₹1,000 taken less ₹400 used leaves ₹600, but only ₹500 if that
  // is all the account holds. A bill can draw more from the account than this order brought in, so
  // the result is held at zero.
  const used = sumOf(bills, (bill) => invoices.get(shop, bill.id).paid.ADVANCE ?? 0);
  return Math.max(0, Math.min(advance - used, customerLedger.balances(shop, customerId).ADVANCE));
}

/** Saves the order with the status that its bills give it. */
export function storeOrder(shop: ShopContext, order: StoredOrder): void {
  // The status is worked out from nothing each time, so it can go back as well as forward. Of 10
  // pairs, 0 billed gives OPEN, 4 PARTLY_DISPATCHED and 10 DISPATCHED.
  const dispatched = pairsIn(billedPicks(order));
  const started = dispatched < pairsIn(order.goods.items) ? 'PARTLY_DISPATCHED' : 'DISPATCHED';
  const status = dispatched === 0 ? 'OPEN' : started;
  // A cancelled order stays cancelled, whatever its bills say.
  salesOrders.put(shop, order.status === 'CANCELLED' ? order : { ...order, status });
}

function openOrder(shop: ShopContext, id: string): StoredOrder {
  const order = salesOrders.get(shop, id);
  // Callers work with the order returned here, so they neither bill nor cancel one that is closed.
  if (!OPEN_ORDER_STATUSES.includes(order.status)) throw refusal('ORDER_NOT_OPEN');
  return order;
}

export function postOrder(shop: ShopContext, request: OrderRequest): { order: { id: string; number: string } } {
  const { advance: payments = [], expectedDate = null } = request;
  // Today is accepted, and so is an order without an expected date.
  if (expectedDate && expectedDate < shop.today) throw refusal('DATE_INVALID');
  const advance = totalOf(payments);
  const { id, number, customerId, customerName, goods } = salesOrders.insert(shop, {
    ...newDocument(shop, 'WO', request),
    expectedDate,
    advance,
  });

  // The day book and the party's ledger both get this source, which ties the money and the advance
  // to the same order.
  const source = {
    refType: 'salesOrder',
    refId: id,
    refNo: number,
    noteCode: 'ORDER_ADVANCE' as const,
    noteParams: { number },
  };
  // Checked ahead of both bookings, so cash over the limit reaches neither the day book nor the
  // ledger.
  requireCashWithinLimit(shop, shop.today, customerId, cashOf(payments));
  const party = { customerId, partyName: customerName };
  bookPayments(shop, source, { direction: 'IN', category: 'ORDER_ADVANCE', payments, ...party });
  customerLedger.post(shop, source, {
    partyId: customerId,
    account: 'ADVANCE',
    type: 'ORDER_ADVANCE',
    amount: advance,
  });

  const figures = { pairs: pairsIn(goods.items), total: valueOf(goods.items) };
  audit(shop, 'SALES_ORDER_CREATE', { number, customer: customerName, ...figures }, about(id));
  return { order: { id, number } };
}

/** Bills the picked pairs on the party's account, at the order's rates unless the MRP has come down below them. */
export function dispatchOrder(shop: ShopContext, id: string, request: DispatchRequest): SavedBill {
  const order = openOrder(shop, id);
  const { number, customerId } = order;
  // Only what is still open can be taken; a quantity that does not fit is refused before any bill
  // is made.
  const taken = takePairs(orderLines(order), request.lines, 'DISPATCH_QTY_INVALID');
  const goods = goodsToBill(order, taken);
  // The MRP is looked up at the time of dispatch, because the order may be older than the present
  // price. Only the rate is replaced; the picked quantities stay.
  const items = goods.items.map((item) => ({
    ...item,
    rate: withinMrp(shop, getPair(shop, item.variantId), item.rate),
  }));
  const invoice = billGoods(
    shop,
    getParty(shop, customerId),
    { ...goods, items },
    {
      id: request.id,
      transport: request.transport,
      order: { id, number },
    },
  );
  // Has to follow the billing: the bill is added to the order first, and the new status is counted
  // with it.
  storeOrder(shop, withBill(order, invoice, taken));
  audit(shop, 'SALES_ORDER_DISPATCH', { number, invoiceNo: invoice.number, pairs: invoice.pairs }, about(id));
  return savedBill(invoice);
}

/** Its bills stay, and so does its advance, in the party's account. */
export function cancelOrder(shop: ShopContext, id: string, reason: string): void {
  const { number } = openOrder(shop, id);
  // From here on the order lines report nothing open, and saving the order again does not revive
  // it.
  salesOrders.update(shop, id, { status: 'CANCELLED', cancelReason: reason });
  audit(shop, 'SALES_ORDER_CANCEL', { number, reason }, about(id));
}
