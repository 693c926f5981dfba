import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { SaleRequest } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { OFFLINE_PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import { ApiError, isNetworkError } from '#platform/apiError.ts';
import { sessionStore } from '#platform/session.ts';
import { type BillCart, cartContact } from '#topics/cart/cart.ts';
import type { BillPreview } from '#topics/cart/pricing.ts';
import { saveOfflineInvoice, saveOnlineInvoice, sendWaitingBills } from '#topics/offline/invoices.ts';
import { offlineState } from '#topics/offline/offlineState.ts';
import { withBillNumberTurn } from '#topics/offline/writeQueue.ts';
import { billPrintOptions } from '#topics/print/billOptions.ts';
import { billPaper } from '#topics/print/printerSettings.ts';
import type { SaleDone } from '../../done/saleDone.ts';
import { postEstimate } from '../api.ts';
import { offlineBillDocument } from './offlineBillDocument.ts';

export interface Sale {
  cart: BillCart;
  request: SaleRequest;
  /** The price that the cashier saw and the customer paid. */
  shown: BillPreview;
  /** The price that this device can stand for without the server. */
  local: BillPreview;
  shop: Shop | null;
}

type PaidRequest = SaleRequest & { payments: Tender[]; dueDate: string | null };

async function saveOnline({ cart, shown }: Sale, body: PaidRequest): Promise<SaleDone> {
  const expectTotal = shown.source === 'SERVER' ? shown.totals.total : undefined;
  const { invoice } = await saveOnlineInvoice({ ...body, expectTotal });
  const { id, number, total, changeReturned: change, customerId } = invoice;
  return {
    kind: 'BILL',
    id,
    number,
    total,
    change,
    offline: false,
    ...cartContact(cart),
    customerId: customerId ?? null,
  };
}

async function saveOffline({ cart, shown, local, shop }: Sale, body: PaidRequest): Promise<SaleDone> {
  const { payments } = body;
  const { total } = local.totals;
  if (!shop) throw new ApiError('OFFLINE_NO_DATA', 0);
  if (payments.some(({ mode }) => !OFFLINE_PAYMENT_MODES.includes(mode))) throw new ApiError('OFFLINE_PAYMENT_MODE', 0);
  if (total !== shown.totals.total) throw new ApiError('OFFLINE_TOTAL_CHANGED', 0);
  const unpriced = cart.items.find(({ v }) => v.mrp === 0);
  if (unpriced) throw new ApiError('MRP_NOT_SET', 0, { articleNo: unpriced.v.articleNo });

  const { paper, ...opts } = billPrintOptions(shop, billPaper(shop.settings));
  const printed = { cart, bill: local, payments, cashierName: sessionStore.getState().staff?.name ?? null };
  const { entry } = await saveOfflineInvoice({
    // Only the server can check a coupon.
    cart: { ...body, couponCode: null },
    total,
    prefix: shop.invoicePrefix,
    print: (number, date) => ({ doc: offlineBillDocument(number, date, printed), opts, paper }),
  });
  const change = entry.print?.doc.changeReturned ?? 0;
  return {
    kind: 'BILL',
    id: entry.id,
    number: entry.number,
    total,
    change,
    offline: true,
    ...cartContact(cart),
    entry,
  };
}

/**
 * Saves the bill on the server or, failing a network, in the outbox. Both carry the cart's id, so a bill whose
 * answer was lost on the way is still booked once.
 */
export function saveBill(sale: Sale, payments: Tender[], dueDate: string | null): Promise<SaleDone> {
  const body = { ...sale.request, payments, dueDate };
  return withBillNumberTurn(async () => {
    // While an offline bill waits, the server would give this one the number that is printed on that.
    if (offlineState.getState().online && (await sendWaitingBills())) {
      try {
        return await saveOnline(sale, body);
      } catch (error) {
        if (!isNetworkError(error)) throw error;
        offlineState.getState().set({ online: false });
      }
    }
    return saveOffline(sale, body);
  });
}

/** Estimates are never saved offline. */
export async function saveEstimate({ request: { estimateId: _source, ...request } }: Sale): Promise<SaleDone> {
  const estimate = await postEstimate(request);
  const { id, number, total, customerId, customer } = estimate;
  const contact = {
    customerId: customerId ?? null,
    phone: customer?.phone ?? null,
    customerName: customer?.name ?? null,
  };
  return { kind: 'ESTIMATE', id, number, total, change: 0, offline: false, ...contact, estimate };
}
