import type { Payment } from '@mirvo/domain/api/payments.ts';
import { OPEN_ORDER_STATUSES } from '@mirvo/domain/crm.ts';
import { bookPayments, cashOf, requireCashWithinLimit, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { invoiceLines, invoices } from '#sales/records.ts';
import { schoolBookings, specialOrders, type StoredSpecialOrder } from './records.ts';

// The advance on a special order or a school booking is kept in the customer's advance account, where a bill spends it.

/** The bill is made first, and the order marked as delivered later. */
function isBilled(shop: ShopContext, { customerId, variantId, date, takenAt = date }: StoredSpecialOrder): boolean {
  if (!variantId) return false;
  const lines = invoiceLines.list(shop, { where: { variantId, customerId, status: 'ACTIVE', date: { from: date } } });
  return lines.some(({ invoiceId }) => invoices.get(shop, invoiceId).createdAt >= takenAt);
}

/**
 * What each open order of a customer has left of its advance, what else the shop holds of them, and which orders are
 * billed. When bills or a refund have taken some, that was the money of the oldest. A billed order keeps none.
 */
export function advancesLeft(shop: ShopContext, customerId: string) {
  const orders = specialOrders.list(shop, { where: { customerId, status: { in: OPEN_ORDER_STATUSES } } });
  const billed = new Set(orders.filter((order) => isBilled(shop, order)).map(({ id }) => id));
  const bookings = schoolBookings.list(shop, { where: { customerId, status: 'BOOKED' } });
  const advances = [
    ...orders
      .filter(({ id }) => !billed.has(id))
      .map(({ id, date, takenAt = date, advanceTotal }) => ({ id, since: takenAt, advance: advanceTotal })),
    ...bookings.map(({ id, date, advance }) => ({ id, since: date, advance })),
  ].toSorted((a, b) => b.since.localeCompare(a.since));
  const { ADVANCE, CREDIT_NOTE } = customerLedger.balances(shop, customerId);
  let held = Math.max(0, ADVANCE);
  const ofOrders = new Map(
    advances.map(({ id, advance }) => {
      const left = Math.min(advance, held);
      held -= left;
      return [id, left];
    }),
  );
  return { ofOrders, unnamed: held + Math.max(0, CREDIT_NOTE), billed };
}

export function takeOrderAdvance(
  shop: ShopContext,
  source: JournalSource,
  customerId: string,
  payments: readonly Payment[],
): number {
  const amount = totalOf(payments);
  const partyName = customers.get(shop, customerId).name;
  requireCashWithinLimit(shop, source.date ?? shop.today, customerId, cashOf(payments));
  bookPayments(shop, source, { direction: 'IN', category: 'ORDER_ADVANCE', payments, partyName, customerId });
  customerLedger.post(shop, source, { partyId: customerId, account: 'ADVANCE', type: 'ORDER_ADVANCE', amount });
  return amount;
}

/** Pays back some of `advance`, as far as the customer has not spent it. Answers what is left of it. */
export function refundOrderAdvance(
  shop: ShopContext,
  source: JournalSource,
  customerId: string,
  advance: number,
  payments: readonly Payment[],
): number {
  const amount = totalOf(payments);
  const refundable = Math.max(0, Math.min(advance, customerLedger.balances(shop, customerId).ADVANCE));
  if (amount > refundable) throw refusal('REFUND_EXCEEDS_BALANCE');
  const partyName = customers.get(shop, customerId).name;
  // Any other advance is refunded only by those with this right.
  if (amount > 0 && !shop.can('udhaar', 'approve'))
    shop.requireApproval('RETURN', { amount, number: source.refNo, customer: partyName });
  bookPayments(shop, source, { direction: 'OUT', category: 'REFUND', payments, partyName, customerId });
  customerLedger.post(shop, source, { partyId: customerId, account: 'ADVANCE', type: 'REFUND', amount: -amount });
  return refundable - amount;
}
