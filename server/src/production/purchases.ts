/*
 * Posts a supplier's bill for materials, lists the bills, and cancels them. Posting checks the
 * supplier, the bill and the payments first, then stores the purchase, moves each line into stock
 * and books the debt and the payments in the supplier's account. The stock moves and account
 * entries carry the purchase's id as `refId`, and cancelling works from that id. A cancelled
 * purchase stays on record with its reason.
 */
import type {
  MaterialPurchase,
  MaterialPurchaseRow,
  SavedMaterialPurchase,
} from '@mirvo/domain/api/production/materials.ts';
import { roundHalfAway, runningShares, sumOf } from '@mirvo/domain/gst.ts';
import { purchaseLineGst, purchaseLineValue } from '@mirvo/domain/production.ts';
import { audit } from '#core/audit.ts';
import { requireOpenDay, reversePayments, totalOf } from '#core/dayBook.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { isReturnDue, taxDateOf } from '#gst/returnsDue.ts';
import { taxTerms } from '#purchases/inputGst.ts';
import { bookSupplierPayments, dueDateFor, supplierBalance } from '#suppliers/account.ts';
import { openReader } from '#suppliers/dues.ts';
import { refuseEnteredBill } from '#suppliers/enteredBills.ts';
import { suppliers } from '#suppliers/records.ts';
import { postingDate } from './checks.ts';
import { materialMoves, materialPurchases, materials } from './records.ts';
import { moveMaterial, takeBillBack, valueUnrated } from './store.ts';
import { purchaseRow } from './views.ts';

const sourceOf = ({ id, number }: { id: string; number: string }) => ({
  refType: 'material_purchase',
  refId: id,
  refNo: number,
});

/** Shares out freight by value, to the last paisa, and evenly when the goods came free. */
function freightShares(freight: number, values: readonly number[]): number[] {
  // Weights of 1 keep `whole` above zero when no line has a value; weights of zero would make the
  // division below 0 / 0.
  const weights = values.some((value) => value > 0) ? values : values.map(() => 1);
  const whole = sumOf(weights, Number);
  // Rounding the share of a sum, rather than of one weight, keeps the parts equal to the whole.
  // Freight of 100 over weights 1, 1, 1 gives 33, 67 and 100 for the sums 1, 2 and 3, so the steps
  // between them are 33, 34 and 33.
  return runningShares(weights, (sum) => roundHalfAway((freight * sum) / whole));
}

export function postMaterialPurchase(shop: ShopContext, request: MaterialPurchase): SavedMaterialPurchase {
  const { id, billNo = null, billDate = null, otherCharges = 0, payments = [], note = null } = request;
  const date = postingDate(shop, request.date);
  const supplier = suppliers.get(shop, request.supplierId);
  if (supplier.kind !== 'SUPPLIER') throw refusal('NOT_FOUND', { what: 'supplier' });
  const standing = { supplierId: supplier.id, status: 'ACTIVE' } as const;
  refuseEnteredBill(request, () => materialPurchases.list(shop, { where: standing, newestFirst: true }));
  const terms = taxTerms(shop, supplier, date);
  // Decides whether GST enters the stock value below. It is stored on the purchase as well, so the
  // bill keeps the terms that held on its date.
  const gstInCost = terms.gstInCost || !terms.chargesGst;

  // Name, unit and HSN are copied onto the line, so a later change to the material leaves the bill
  // as it was entered.
  const lines = request.lines.map((line) => {
    const { name, unit, hsn } = materials.get(shop, line.materialId);
    return { ...line, name, unit, hsn, taxable: purchaseLineValue(line), gst: purchaseLineGst(line) };
  });
  const total = sumOf(lines, (line) => line.taxable + line.gst) + otherCharges;
  const paid = totalOf(payments);
  // Paying the bill in full is allowed, anything above it is not. The check stands before
  // `takeNumber`, so a refused bill draws no number.
  if (paid > total) throw refusal('PAYMENT_EXCEEDS_TOTAL');

  const purchase = materialPurchases.insert(shop, {
    id,
    number: takeNumber(shop, 'MP', { date }).number,
    status: 'ACTIVE',
    supplierId: supplier.id,
    supplierName: supplier.name,
    date,
    taxDate: taxDateOf(shop, date, billDate),
    billNo,
    billDate,
    lines,
    otherCharges,
    total,
    paid,
    gstInCost,
    note,
    cancelReason: null,
  });

  const source = { ...sourceOf(purchase), date };
  const freight = freightShares(
    otherCharges,
    lines.map((line) => line.taxable),
  );
  // With taxable 1000, GST 50 and a freight share of 33, the stock value is 1083 when GST is part
  // of the cost and 1033 when it is not.
  lines.forEach(({ materialId, qtyMilli, taxable, gst }, index) => {
    const value = taxable + (gstInCost ? gst : 0) + (freight[index] ?? 0);
    // A free line tells no price, even if freight gives it a value. This runs before the move,
    // while the stock does not yet include the new quantity.
    if (taxable > 0) valueUnrated(shop, source, { materialId, qtyMilli, value });
    moveMaterial(shop, { ...source, note: supplier.name }, { materialId, type: 'PURCHASE', qtyMilli, value });
  });
  // The whole total is posted as owed, and payments follow as entries of their own. The due date
  // counts from the supplier's bill date if there is one.
  supplierLedger.post(
    shop,
    { ...source, note, ...(billNo && { noteCode: 'SUPPLIER_BILL', noteParams: { billNo } }) },
    {
      partyId: supplier.id,
      account: 'MONEY',
      type: 'PURCHASE',
      amount: total,
      dueDate: dueDateFor(supplier, billDate ?? date),
    },
  );
  bookSupplierPayments(shop, source, supplier, payments);

  audit(shop, 'MATERIAL_PURCHASE', { number: purchase.number, supplier: supplier.name, total }, { entityId: id });
  return { purchase: purchaseRow(purchase), supplierBalance: supplierBalance(shop, supplier.id) };
}

/** The latest first. What has been paid on a bill follows from its supplier's account. */
export function listMaterialPurchases(shop: ShopContext): MaterialPurchaseRow[] {
  // A bill of 1150 with 400 still open shows 750 as paid. Cancelled bills keep the figure stored
  // when they were posted.
  const openOn = openReader(shop);
  return materialPurchases
    .list(shop, { newestFirst: true, limit: 50 })
    .map((bill) => (bill.status === 'ACTIVE' ? { ...bill, paid: bill.total - openOn(bill) } : bill))
    .map(purchaseRow);
}

/** Refused once the store no longer holds what the bill brought. */
export function cancelMaterialPurchase(shop: ShopContext, id: string, reason: string): void {
  const purchase = materialPurchases.get(shop, id);
  if (purchase.status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  requireOpenDay(shop, purchase.date);
  // The reversals are dated today, although it is the purchase's own day that must still be open.
  const source = { ...sourceOf(purchase), date: shop.today, note: reason };
  const others = materialPurchases.list(shop, { where: { id: { not: id }, status: 'ACTIVE' } });
  const isBilled = (materialId: string) =>
    others.some(({ lines }) => lines.some((line) => line.materialId === materialId));
  for (const move of materialMoves.list(shop, { where: { refId: id } })) {
    // What the bill told of older stock is lost with it, unless another one tells the same.
    if (move.type !== 'OPENING' || !isBilled(move.materialId)) takeBillBack(shop, source, move);
  }
  supplierLedger.reverse(shop, source, 'PURCHASE_CANCEL');
  reversePayments(shop, source);
  // The bill's tax date decides here, with its entry date standing in when none is stored. Null
  // means that no separate day is needed for giving the tax back.
  const reversedOn = isReturnDue(shop, purchase.taxDate ?? purchase.date) ? shop.today : null;
  materialPurchases.update(shop, id, { status: 'CANCELLED', cancelReason: reason, reversedOn });
  audit(shop, 'MATERIAL_PURCHASE_CANCEL', { number: purchase.number, reason }, { entityId: id });
}
