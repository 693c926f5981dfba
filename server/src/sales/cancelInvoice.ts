import type { InvoiceCancellation } from '@mirvo/domain/api/invoices.ts';
import { audit } from '#core/audit.ts';
import { requireOpenDay, reversePayments } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { reverseStock } from '#core/stockJournal.ts';
import { requireUnreported } from '#gst/returnsDue.ts';
import { defaultLocation } from '#masters/records.ts';
import { reversePoints } from '#offers/loyalty.ts';
import { couponUses } from '#offers/records.ts';
import { refillVouchers } from '#offers/vouchers.ts';
import { notifyOwner } from '#push/notify.ts';
import { countStickersBack } from '#stock/marks.ts';
import { reopenEstimate } from './estimates.ts';
import { invoiceSource } from './invoiceViews.ts';
import { invoiceLines, invoices, type StoredInvoice } from './records.ts';

/** A module that books something of its own on a bill adds here how that is undone, or refuses if it cannot be. */
export const afterInvoiceCancelled: ((shop: ShopContext, invoice: StoredInvoice) => void)[] = [];

/** Reverses everything that the bill booked, as of today. The bill keeps its number and its figures. */
export function cancelInvoice(shop: ShopContext, id: string, reason: string): InvoiceCancellation {
  const invoice = invoices.get(shop, id);
  const { number, customerId } = invoice;
  const lines = invoiceLines.list(shop, { where: { invoiceId: id } });
  if (invoice.status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  if (invoice.creditNotes.length > 0) throw refusal('BILL_HAS_RETURNS');
  // The bill leaves the sales of its own day, so that day must still be open to whoever cancels.
  requireOpenDay(shop, invoice.date);
  requireUnreported(shop, { ...invoice, taxed: invoice.taxMode === 'GST' }, 'BILL_REPORTED');
  if (!shop.special('cancelBill')) shop.requireApproval('CANCEL_BILL', { amount: invoice.total, number, reason });

  const advance = () => customerLedger.balances(shop, customerId ?? '').ADVANCE;
  const advanceBefore = advance();
  const source = { ...invoiceSource(invoice), note: reason };
  const told = { noteCode: 'BILL_CANCELLED', noteParams: { number, reason } } as const;
  // Nothing comes back on a challan's bill: its pairs stay with the party.
  const isBack =
    reverseStock(shop, { ...source, ...told }, 'SALE_CANCEL', { backTo: defaultLocation(shop).id }).length > 0;
  reversePayments(shop, source);
  customerLedger.reverse(shop, source, 'CANCEL_REVERSAL');
  reversePoints(shop, source);
  refillVouchers(shop, source);
  couponUses.remove(shop, id);
  reopenEstimate(shop, invoice);

  for (const line of lines) {
    invoiceLines.put(shop, { ...line, status: 'CANCELLED' });
    if (isBack && (line.oldMrp || line.bucket === 'GOOD')) countStickersBack(shop, line.variantId, line.mrp, line.qty);
  }
  const cancelled = invoices.update(shop, id, {
    status: 'CANCELLED',
    cancelledAt: shop.now,
    cancelledByName: shop.staff.name,
    cancelReason: reason,
  });
  for (const undo of afterInvoiceCancelled) undo(shop, cancelled);
  audit(shop, 'INVOICE_CANCEL', { number, reason }, { entityId: id });
  if (!shop.staff.isOwner)
    notifyOwner(shop, 'BILL_CANCELLED', { title: number, body: `${shop.staff.name}: ${reason}` });
  shop.emit('invoice.cancelled', { id });
  return { excessToAdvance: advance() - advanceBefore };
}
