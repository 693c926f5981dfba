/*
 * Takes special orders from OPEN through ORDERED and ARRIVED to DELIVERED, or to CANCELLED from
 * any open status, and works out what is left to pay. A change to an existing order first fetches
 * it through a check of its status, then writes the audit and ends in one shared save that
 * announces the change and answers the fresh view. Advances are booked through the order advances.
 * The order keeps the total it was given, while its balance is not stored but worked out at each
 * reading from the advances left.
 */
import type { MoneyInRequest } from '@mirvo/domain/api/customerMoney.ts';
import type {
  CancelWithRefund,
  CustomerOrder,
  NewSpecialOrder,
  SpecialOrder,
  SpecialOrderRow,
  SpecialOrderTerms,
  SpecialOrderView,
} from '@mirvo/domain/api/specialOrders.ts';
import { isSpecialOrderOpen, OPEN_ORDER_STATUSES, type SpecialOrderStatus } from '@mirvo/domain/crm.ts';
import { shownSize } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { pricingSettingsOf, totalOfPairs } from '@mirvo/domain/salePricing.ts';
import { getPair } from '#articles/pairs.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { canBeTold } from '#messaging/sendMessage.ts';
import { invoices } from '#sales/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { advancesLeft, refundOrderAdvance, takeOrderAdvance } from './orderAdvances.ts';
import { specialOrders, type StoredSpecialOrder } from './records.ts';
import { wantedStock, type WantedStock } from './wantedStock.ts';

/**
 * Uses today's date and the shop's present settings, not those of the day the order was taken. An
 * order described only in words has no article to ask, so it is priced as footwear.
 */
function totalOfOrder(shop: ShopContext, order: StoredSpecialOrder): number {
  const goods = order.variantId ? getPair(shop, order.variantId).article : ({ taxKind: 'FOOTWEAR' } as const);
  return totalOfPairs(order, goods, pricingSettingsOf(shop.profile), shop.today);
}

/** A bill has taken the customer's advance since the pair came, and it was not that of an order delivered meanwhile. */
function hasSpentAdvance(shop: ShopContext, { customerId, arrivedOn, advanceTotal }: StoredSpecialOrder): boolean {
  // Before the pair comes, or without any advance on the order, there is nothing that a bill could
  // have spent.
  if (!arrivedOn || advanceTotal === 0) return false;
  const since = { from: arrivedOn };
  const bills = invoices.list(shop, { where: { customerId, status: 'ACTIVE', date: since } });
  const delivered = specialOrders.list(shop, { where: { customerId, status: 'DELIVERED', deliveredOn: since } });
  // Bills and deliveries are compared by number, not matched one to one. Two bills paid partly by
  // advance and one delivered order leave one bill over, so the advance counts as spent.
  return bills.filter(({ paid }) => paid.ADVANCE).length > delivered.length;
}

/**
 * What is left to pay for an order of the given ones: what its bill will ask for beyond the advance that it still finds.
 * Money that was given for no order pays for the customer's oldest first. Nothing is left once the order is closed, its
 * pair is on a bill, or the advance on a pair that has come is spent.
 */
export function orderBalances(shop: ShopContext, orders: readonly StoredSpecialOrder[]) {
  const customerId = { in: orders.map((order) => order.customerId) };
  // Reads all open orders of these customers, not only the given ones, because they share the
  // money that names no order. An order asked for alone thus gets the same balance as in a list.
  const open = specialOrders.list(shop, {
    where: { customerId, status: { in: OPEN_ORDER_STATUSES } },
    orderBy: 'date',
  });
  const balances = new Map<string, number>();
  for (const [customerId, own] of Map.groupBy(open, (order) => order.customerId)) {
    let { ofOrders, unnamed, billed } = advancesLeft(shop, customerId);
    for (const order of own) {
      const left = ofOrders.get(order.id) ?? 0;
      // A skipped order gets no entry, which reads as 0 below, and takes nothing from the unnamed
      // money, so that passes on to the next order.
      if (billed.has(order.id) || (left === 0 && hasSpentAdvance(shop, order))) continue;
      const due = totalOfOrder(shop, order) - left;
      // With 500 unnamed, a first order of 1200 with 900 left is due 300 and takes 300. A second
      // of 1000 with nothing left takes the remaining 200 and shows 800. An order whose own
      // advance exceeds its total takes nothing and shows a negative balance.
      const paid = Math.min(unnamed, Math.max(0, due));
      unnamed -= paid;
      balances.set(order.id, due - paid);
    }
  }
  return (order: StoredSpecialOrder): number => balances.get(order.id) ?? 0;
}

type BalanceOf = ReturnType<typeof orderBalances>;

function describeOrder(shop: ShopContext, stored: StoredSpecialOrder): SpecialOrder {
  const { takenAt, advanceKept, ...order } = stored;
  // Name and phone come from the customer's present record and replace the copies made when the
  // order was taken. The second number stands in when the first is empty.
  const { name, phone, altPhone } = customers.get(shop, order.customerId);
  // Stock is not looked up for a closed order, which therefore shows no pairs.
  const stockVariants = isSpecialOrderOpen(order.status) ? [...wantedStock(shop)(order)] : [];
  return {
    ...order,
    total: totalOfOrder(shop, order),
    balance: orderBalances(shop, [order])(order),
    customerName: name,
    customerPhone: phone || altPhone,
    supplierName: suppliers.find(shop, order.supplierId)?.name ?? null,
    inStockNow: stockVariants.length > 0,
    stockQty: sumOf(stockVariants, ({ qty }) => qty),
    stockVariants,
  };
}

/**
 * The stock lookup is a generator, and some() ends it at the first pair found, so later batches of
 * articles are not read just to answer yes.
 */
export const customerOrder = (
  shop: ShopContext,
  order: StoredSpecialOrder,
  stock: WantedStock,
  balanceOf: BalanceOf,
): CustomerOrder => ({
  ...pick(order, ['id', 'number', 'item', 'expectedDate', 'status']),
  total: totalOfOrder(shop, order),
  balance: balanceOf(order),
  inStockNow: isSpecialOrderOpen(order.status) && stock(order).some(() => true),
});

export const listedOrder = (
  shop: ShopContext,
  order: StoredSpecialOrder,
  stock: WantedStock,
  balanceOf: BalanceOf,
): SpecialOrderRow => ({
  ...customerOrder(shop, order, stock, balanceOf),
  ...pick(order, ['qty', 'deliveredOn', 'cancelledOn']),
  customerName: customers.get(shop, order.customerId).name,
});

/**
 * The advance balance is the customer's whole one, across orders, and can be more than this order
 * was given.
 */
export function specialOrderView(shop: ShopContext, order: StoredSpecialOrder): SpecialOrderView {
  return {
    order: describeOrder(shop, order),
    customerAdvanceBalance: customerLedger.balances(shop, order.customerId).ADVANCE,
    advanceKept: order.advanceKept,
  };
}

/**
 * Only adds what the message needs to the answer; nothing is sent here. When nothing is due, or
 * too much was paid, the balance goes out as an empty text.
 */
function withReadyMessage(view: SpecialOrderView): SpecialOrderView {
  const { id, customerId, number, item, balance } = view.order;
  const params = { number, item, balance: balance > 0 ? formatRupees(balance) : '' };
  return {
    ...view,
    messageParams: { template: 'ORDER_READY', params, refType: 'specialOrder', refId: id, customerId },
  };
}

function sourceOf({ id, number }: StoredSpecialOrder, noteCode: 'ORDER_ADVANCE' | 'ORDER_CANCELLED'): JournalSource {
  return { refType: 'specialOrder', refId: id, refNo: number, noteCode, noteParams: { number } };
}

const about = ({ id }: StoredSpecialOrder) => ({ entity: 'specialOrder', entityId: id });

/**
 * Writes the whole order, so callers must pass the stored one with their changes spread over it,
 * never the changes alone.
 */
function save(shop: ShopContext, order: StoredSpecialOrder): SpecialOrderView {
  if (order.supplierId) suppliers.get(shop, order.supplierId);
  shop.emit('specialOrder.changed', { id: order.id });
  return specialOrderView(shop, specialOrders.put(shop, order));
}

/** The order, when it is still open and, if any are named, in one of the statuses. */
function openOrder(shop: ShopContext, id: string, ...statuses: SpecialOrderStatus[]): StoredSpecialOrder {
  const order = specialOrders.get(shop, id);
  if (!isSpecialOrderOpen(order.status)) throw refusal('ORDER_CLOSED');
  if (statuses.length > 0 && !statuses.includes(order.status)) throw refusal('ORDER_STATUS_INVALID');
  return order;
}

/**
 * Does not check the present status itself: callers pass an order that openOrder has let through.
 * The new status is set last, so the changes cannot override it.
 */
function moveOn(
  shop: ShopContext,
  order: StoredSpecialOrder,
  to: SpecialOrderStatus,
  changes: Partial<StoredSpecialOrder>,
): SpecialOrderView {
  audit(shop, 'SPECIAL_ORDER_STATUS', { number: order.number, from: order.status, to }, about(order));
  return save(shop, { ...order, ...changes, status: to });
}

export function createSpecialOrder(shop: ShopContext, { advance, ...request }: NewSpecialOrder): SpecialOrderView {
  const customer = customers.get(shop, request.customerId);
  const pair = request.variantId ? getPair(shop, request.variantId) : undefined;
  const what = pair ? `${pair.article.articleNo} ${pair.article.name}` : request.articleText;
  // An order needs a known pair or a description; an empty text is refused like a missing one. No
  // number has been taken yet at this point.
  if (!what) throw refusal('ORDER_ITEM_REQUIRED');
  // A known pair's own colour and size win over those in the request, which count only for an
  // order in words.
  const { colour, size } = pair?.variant ?? request;
  const order = specialOrders.insert(shop, {
    ...request,
    colour,
    size,
    item: [what, colour, shownSize(size)].filter(Boolean).join(' · '),
    number: takeNumber(shop, 'SPO').number,
    date: shop.today,
    takenAt: shop.now,
    customerName: customer.name,
    customerPhone: customer.phone,
    advanceTotal: totalOf(advance),
    staffName: shop.staff.name,
    status: 'OPEN',
    arrivedOn: null,
    informedOn: null,
    deliveredOn: null,
    cancelledOn: null,
    invoiceNo: null,
    cancelReason: null,
  });
  // Comes after the insert because the source needs the order's id and number. The insert already
  // holds the full advanceTotal, so adding the answer here would count it twice.
  takeOrderAdvance(shop, sourceOf(order, 'ORDER_ADVANCE'), customer.id, advance);
  const { number, item, qty } = order;
  audit(shop, 'SPECIAL_ORDER_CREATE', { number, customer: customer.name, item, qty }, about(order));
  return save(shop, order);
}

export function editSpecialOrder(shop: ShopContext, id: string, terms: SpecialOrderTerms): SpecialOrderView {
  const before = openOrder(shop, id);
  const after = { ...before, ...terms };
  // The audit gets the order as it was and as it will be, so this has to run with both at hand.
  audit(shop, 'SPECIAL_ORDER_EDIT', { number: before.number }, { ...about(before), before, after });
  return save(shop, after);
}

export function markOrdered(
  shop: ShopContext,
  id: string,
  terms: Pick<SpecialOrderTerms, 'supplierId' | 'expectedDate'>,
): SpecialOrderView {
  return moveOn(shop, openOrder(shop, id, 'OPEN'), 'ORDERED', terms);
}

export function markArrived(shop: ShopContext, id: string): SpecialOrderView {
  // The status must be saved first, since markInformed reads the order again and accepts only
  // ARRIVED. This view is dropped in favour of the one with the ready message. An order never
  // marked as ordered may arrive too.
  moveOn(shop, openOrder(shop, id, 'OPEN', 'ORDERED'), 'ARRIVED', { arrivedOn: shop.today });
  return markInformed(shop, id);
}

export function markInformed(shop: ShopContext, id: string): SpecialOrderView {
  const order = openOrder(shop, id, 'ARRIVED');
  // For a customer who cannot be told, the earlier date stays, which is null if there was none.
  // Otherwise a repeated call moves the date to today.
  const informedOn = canBeTold(shop, order.customerId) ? shop.today : order.informedOn;
  return withReadyMessage(save(shop, { ...order, informedOn }));
}

/** Moves neither stock nor money: the bill at the counter does both. */
export function deliverSpecialOrder(shop: ShopContext, id: string, invoiceNo: string | null): SpecialOrderView {
  // The delivery date set here is what hasSpentAdvance later weighs against the customer's bills.
  return moveOn(shop, openOrder(shop, id, 'ARRIVED'), 'DELIVERED', { deliveredOn: shop.today, invoiceNo });
}

export function addOrderAdvance(
  shop: ShopContext,
  id: string,
  { payments, note, date }: MoneyInRequest,
): SpecialOrderView {
  const order = openOrder(shop, id);
  const amount = takeOrderAdvance(
    shop,
    { ...sourceOf(order, 'ORDER_ADVANCE'), note, date },
    order.customerId,
    payments,
  );
  audit(shop, 'SPECIAL_ORDER_ADVANCE', { number: order.number, amount }, about(order));
  // Adds the amount that was taken: 500 on the order and 300 now make 800. Cancelling hands this
  // total to the refund.
  return save(shop, { ...order, advanceTotal: order.advanceTotal + amount });
}

export function cancelSpecialOrder(
  shop: ShopContext,
  id: string,
  { reason, refund }: CancelWithRefund,
): SpecialOrderView {
  const order = openOrder(shop, id);
  const source = { ...sourceOf(order, 'ORDER_CANCELLED'), note: reason };
  // Uses the total ever given for the order. What the refund answers is stored as advanceKept and
  // shown in the view.
  const advanceKept = refundOrderAdvance(shop, source, order.customerId, order.advanceTotal, refund);
  audit(shop, 'SPECIAL_ORDER_CANCEL', { number: order.number, reason, refund: totalOf(refund) }, about(order));
  return save(shop, { ...order, status: 'CANCELLED', cancelledOn: shop.today, cancelReason: reason, advanceKept });
}
