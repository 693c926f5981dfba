import type { PurchaseDetailView, SavePurchaseRequest } from '@mirvo/domain/api/purchases.ts';
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { owedOnReceipt } from '@mirvo/domain/purchasing.ts';
import { audit } from '#core/audit.ts';
import { requireOpenDay, reversePayments, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import { ShopContext } from '#core/shopContext.ts';
import { moveStock, stockLevels, takeOut } from '#core/stockJournal.ts';
import { requireUnreported, taxDateOf } from '#gst/returnsDue.ts';
import { activeLocation, defaultLocation } from '#masters/records.ts';
import { bookSupplierPayments } from '#suppliers/account.ts';
import { refuseEnteredBill } from '#suppliers/enteredBills.ts';
import { suppliers } from '#suppliers/records.ts';
import { supplierMoney } from '#suppliers/rights.ts';
import { dropLots, openLots, pairsLeftOf } from './consignmentLots.ts';
import { comparedCost, giveBack, noteLatestCost } from './costs.ts';
import { isInputCredit, supplierOn, taxOnReceipt } from './inputGst.ts';
import { countReceipts, openOrder, refuseSecondReceipt } from './orders.ts';
import { pairsOf, priceBill } from './priceBill.ts';
import { applyPurchasePrices, landingCostOf } from './prices.ts';
import { purchaseView } from './purchaseViews.ts';
import { forgetUsualSupplier, nameUsualSupplier, receiveRows } from './receiveRows.ts';
import { purchases, type StoredPurchase } from './records.ts';

const sourceOf = ({ id, number }: StoredPurchase): JournalSource => ({ refType: 'purchase', refId: id, refNo: number });

function bookPayable(shop: ShopContext, purchase: StoredPurchase, supplier: Supplier): void {
  const { date, billNo, dueDate, payments } = purchase;
  const source = { ...sourceOf(purchase), date };
  const billNote = billNo ? { noteCode: 'SUPPLIER_BILL' as const, noteParams: { billNo } } : {};
  supplierLedger.post(
    shop,
    { ...source, ...billNote },
    { partyId: supplier.id, account: 'MONEY', type: 'PURCHASE', amount: owedOnReceipt(purchase), dueDate },
  );
  bookSupplierPayments(shop, source, supplier, payments);
}

/** Books a goods receipt: catalogue, stock, cost, the supplier's account and the order's progress. */
export function postPurchase(shop: ShopContext, request: SavePurchaseRequest): PurchaseDetailView {
  const { id, consignment = false, orderId = null, payments = [], prices = [] } = request;
  const { supplier, date, terms, rows, amounts, dueDate } = priceBill(shop, request);
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  if (consignment && payments.length > 0) throw refusal('CONSIGNMENT_NO_PAYMENT');
  if (totalOf(payments) > amounts.total) throw refusal('PAYMENT_EXCEEDS_PAYABLE');
  if (orderId && openOrder(shop, orderId).supplierId !== supplier.id) throw refusal('ORDER_SUPPLIER_MISMATCH');
  if (payments.length > 0) requireRight(shop, supplierMoney('create'));
  if (prices.length > 0) requireRight(shop, ['stock', 'edit']);
  const location = request.locationId ? activeLocation(shop, request.locationId) : defaultLocation(shop);
  const standing = { supplierId: supplier.id, status: 'ACTIVE' } as const;
  refuseEnteredBill(request, () => purchases.list(shop, { where: standing, newestFirst: true }));

  const lines = receiveRows(shop, rows);
  if (orderId) refuseSecondReceipt(shop, orderId, lines);
  const previousCosts = Object.fromEntries(rows.map(({ article }) => [article.id, comparedCost(article)]));
  const purchase = purchases.insert(shop, {
    id,
    number: takeNumber(shop, 'PUR', { date }).number,
    status: 'ACTIVE',
    cancelReason: null,
    consignment,
    supplierId: supplier.id,
    supplierName: supplier.name,
    date,
    taxDate: taxDateOf(shop, date, request.billDate),
    billNo: request.billNo ?? null,
    billDate: request.billDate ?? null,
    dueDate: consignment && owedOnReceipt({ ...amounts, consignment }) === 0 ? null : (request.dueDate ?? dueDate),
    locationId: location.id,
    orderId,
    staffName: shop.staff.name,
    notes: request.notes ?? null,
    pairs: sumOf(lines, pairsOf),
    returnedPairs: 0,
    ...amounts,
    returnedAmount: 0,
    payments,
    articleIds: Object.keys(previousCosts),
    lines,
    gstInCost: terms.gstInCost,
    previousCosts,
    firstOf: [...new Set(rows.flatMap(({ article }) => (article.supplierId ? [] : article.id)))],
  });

  const { number, locationId, pairs, total } = purchase;
  moveStock(
    shop,
    { ...sourceOf(purchase), date, note: supplier.name },
    lines.map((line) => ({
      ...line,
      type: 'PURCHASE',
      qty: pairsOf(line),
      locationId,
      cost: landingCostOf(line.articleId, lines),
    })),
  );
  for (const articleId of purchase.articleIds) noteLatestCost(shop, articleId);
  nameUsualSupplier(shop, purchase);
  applyPurchasePrices(shop, purchase, prices);
  if (consignment) openLots(shop, purchase);
  bookPayable(shop, purchase, supplier);
  if (orderId) countReceipts(shop, orderId);

  audit(
    shop,
    consignment ? 'CONSIGNMENT_IN' : 'PURCHASE_CREATE',
    { number, supplier: supplier.name, pairs, total },
    { entity: 'purchase', entityId: id },
  );
  shop.emit('purchase.created');
  return purchaseView(shop, id);
}

/** The sizes of which the shop has fewer pairs left than the purchase brought, wherever they lie. */
function soldSizes(shop: ShopContext, purchase: StoredPurchase) {
  return purchase.lines
    .map((line) => {
      const { articleNo, colour, size, variantId } = line;
      const good = stockLevels.sum(shop, 'GOOD', { where: { variantId } });
      const inStock = Math.max(0, Math.min(good, pairsLeftOf(shop, purchase, variantId)));
      return { articleNo, colour, size, inStock, needed: pairsOf(line) };
    })
    .filter(({ inStock, needed }) => inStock < needed);
}

/**
 * What was entered as paid with the bill goes back today; later payments stay with the supplier as an advance. The bill
 * leaves the figures of its own day, which must still be open to whoever cancels.
 */
export function cancelPurchase(shop: ShopContext, id: string, reason: string): PurchaseDetailView {
  const purchase = purchases.get(shop, id);
  const { number, supplierName, orderId, lines, locationId } = purchase;
  if (purchase.status === 'CANCELLED') throw refusal('PURCHASE_CANCELLED');
  if (purchase.returnedPairs > 0) throw refusal('PURCHASE_HAS_RETURNS');
  if (purchase.payments.length > 0) requireRight(shop, supplierMoney('edit'));
  requireOpenDay(shop, purchase.date);
  const supplier = supplierOn(purchase, suppliers.get(shop, purchase.supplierId));
  const taxed = taxOnReceipt(purchase).gst > 0 && isInputCredit(supplier, purchase.gstInCost);
  requireUnreported(shop, { date: purchase.taxDate ?? purchase.date, taxed }, 'PURCHASE_REPORTED');
  const sizes = soldSizes(shop, purchase);
  if (purchase.consignment) dropLots(shop, id);
  if (sizes.length > 0) throw refusal('PURCHASE_STOCK_SOLD', { sizes });

  const cancelled = purchases.update(shop, id, { status: 'CANCELLED', cancelReason: reason });
  const source = { ...sourceOf(purchase), note: reason };
  const changes = lines.map((line) => {
    const [qty, cost] = [pairsOf(line), landingCostOf(line.articleId, lines)];
    return { ...line, type: 'PURCHASE_RETURN', locationId, qty, cost, value: qty * cost } as const;
  });
  giveBack(shop, changes, cancelled);
  for (const change of changes) takeOut(shop, source, change, ['GOOD']);
  supplierLedger.reverse(shop, source, 'PURCHASE_CANCEL');
  reversePayments(shop, source);
  forgetUsualSupplier(shop, purchase);
  if (orderId) countReceipts(shop, orderId);

  audit(shop, 'PURCHASE_CANCEL', { number, supplier: supplierName, reason }, { entityId: id });
  shop.emit('purchase.cancelled');
  return purchaseView(shop, id);
}
