import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { CASH_LIMIT } from '@mirvo/domain/cashLimit.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { overDiscountLimit } from '@mirvo/domain/discountLimit.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OFFLINE_PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import { hasSpecialRight } from '@mirvo/domain/permissions.ts';
import { ApiError } from '#platform/apiError.ts';
import { type BillCart, cartContact } from '#topics/cart/cart.ts';
import type { BillPreview } from '#topics/cart/pricing.ts';
import type { OutboxEntry } from '#topics/offline/outboxEntry.ts';
import { paymentBalance, tendered } from '#topics/payments/billPayments.ts';

interface PaidCart {
  cart: BillCart;
  /** The price that the customer was told. */
  shown: BillPreview;
  /** The price that this device can stand for without the server. */
  local: BillPreview;
  shop: Shop | null;
  payments: Tender[];
  staff: Staff | null;
  /** The bills that wait. */
  outbox: OutboxEntry[];
}

/** The cash in bills of today to the same mobile that the server has not seen. */
function cashWaiting({ cart, outbox }: PaidCart): number {
  const { phone } = cartContact(cart);
  const today = todayIst();
  const papers = outbox.flatMap(({ id, date, print }) => (id !== cart.id && date === today && print ? print.doc : []));
  return sumOf(phone ? papers.filter((doc) => doc.customer?.phone === phone) : [], (doc) =>
    tendered(doc.payments as Tender[], 'CASH'),
  );
}

const REDUCED = [
  { kind: 'oldMrp', code: 'OLD_MRP_NOT_AVAILABLE', knownOf: (v: Variant) => v.oldMrpQty },
  { kind: 'seconds', code: 'SECONDS_NOT_AVAILABLE', knownOf: (v: Variant) => v.seconds ?? Infinity },
] as const;

/** Any good pair could pass for one with an old sticker, or for seconds. So there are no more than the device knows of. */
function missingReduced({ items }: BillCart): ApiError | null {
  for (const { kind, code, knownOf } of REDUCED) {
    const reduced = items.filter((item) => item[kind]);
    for (const { v } of reduced) {
      const wanted = sumOf(reduced, (item) => (item.v.variantId === v.variantId ? item.qty : 0));
      const { articleNo, size } = v;
      const available = knownOf(v);
      if (wanted > available) return new ApiError(code, 0, { articleNo, size, available, wanted });
    }
  }
  return null;
}

/** As far as the device can tell: costs are a secret from most. */
function isOwnersDecision({ shown, local, shop, staff }: PaidCart): boolean {
  if (shown.approvals.length > 0) return true;
  if (!staff || staff.isOwner || local.manualDiscount === 0) return false;
  const mayLose = !shop?.settings.priceFloor || hasSpecialRight(staff.permissions, 'sellBelowCost');
  const overLimit = overDiscountLimit(staff.permissions, local.manualDiscount, local.totals.gross);
  return overLimit || (!mayLose && Boolean(local.undercut?.length));
}

/**
 * What keeps the device from answering for a bill without the server: whatever every server would refuse later, when the
 * customer has gone. A count of pairs is no such thing, as the pair in the cashier's hands says more.
 */
export function whyServerIsNeeded(sale: PaidCart): ApiError | null {
  const { cart, shown, local, shop, payments } = sale;
  if (!shop) return new ApiError('OFFLINE_NO_DATA', 0);
  if (payments.some(({ mode }) => !OFFLINE_PAYMENT_MODES.includes(mode)))
    return new ApiError('OFFLINE_PAYMENT_MODE', 0);
  const unpriced = cart.items.find(({ v }) => v.mrp === 0);
  if (unpriced) return new ApiError('MRP_NOT_SET', 0, { articleNo: unpriced.v.articleNo });
  const { lines, totals } = local;
  const worth = sumOf(lines, (line) => line.qty * line.mrp - line.manualDiscount);
  if (cart.billDiscount > worth) return new ApiError('DISCOUNT_EXCEEDS_PRICE', 0);
  const cashNow = tendered(payments, 'CASH') - paymentBalance(payments, totals.total).change;
  const priorToday = cashWaiting(sale);
  if (cashNow > 0 && cashNow + priorToday >= CASH_LIMIT)
    return new ApiError('CASH_LIMIT_269ST', 0, { cashNow, priorToday, limit: CASH_LIMIT });
  if (totals.total !== shown.totals.total) return new ApiError('OFFLINE_TOTAL_CHANGED', 0);
  return isOwnersDecision(sale) ? new ApiError('OFFLINE_APPROVAL', 0) : missingReduced(cart);
}
