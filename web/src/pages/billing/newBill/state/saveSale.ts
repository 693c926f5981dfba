import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { SaleRequest } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { isApiErrorCode, isOutcomeUnknown } from '#platform/apiError.ts';
import { sessionStore } from '#platform/session.ts';
import { type BillCart, cartContact } from '#topics/cart/cart.ts';
import type { BillPreview } from '#topics/cart/pricing.ts';
import { fetchInvoice } from '#topics/offline/invoices.ts';
import { offlineState } from '#topics/offline/offlineState.ts';
import { findOutAbout, saveInvoice } from '#topics/offline/saveInvoice.ts';
import { billPrintOptions } from '#topics/print/billOptions.ts';
import { billPaper } from '#topics/print/printerSettings.ts';
import { doneWithEntry, doneWithInvoice, type SaleDone } from '../../done/saleDone.ts';
import { postEstimate } from '../api.ts';
import { asMadeFrom } from './asMade.ts';
import { whyServerIsNeeded } from './needsServer.ts';
import { offlineBillDocument, printedPayments } from './offlineBillDocument.ts';
import type { PricedBy } from './pricingStore.ts';

export interface Sale {
  cart: BillCart;
  request: SaleRequest;
  /** The price that the cashier saw and the customer paid. */
  shown: BillPreview;
  /** The price that this device can stand for without the server. */
  local: BillPreview;
  terms: PricedBy;
  shop: Shop | null;
}

/**
 * Saves the bill on the server or, failing a network, on this device. What is confirmed is always what the books hold
 * or will hold, which after an earlier attempt need not be the cart on screen.
 */
export async function saveBill(sale: Sale, payments: Tender[], dueDate: string | null): Promise<SaleDone> {
  const { cart, shown, local, terms, shop } = sale;
  const { total } = shown.totals;
  const { staff } = sessionStore.getState();
  const needsServer = whyServerIsNeeded({ ...sale, payments, staff, outbox: offlineState.getState().outbox });

  const bill = needsServer ? shown : local;
  const printFor = (knownShop: Shop) => (number: string, date: string) => {
    const { paper, ...opts } = billPrintOptions(knownShop, billPaper(knownShop.settings));
    const cashierName = staff?.name ?? null;
    const doc = offlineBillDocument(number, date, { cart, bill, payments, dueDate, cashierName });
    return { doc, opts, paper };
  };

  try {
    const outcome = await saveInvoice({
      request: { ...sale.request, payments, dueDate, expectTotal: total },
      asMade: asMadeFrom(cart, bill, terms, staff?.id ?? null),
      total,
      prefix: shop?.invoicePrefix ?? '',
      print: shop ? printFor(shop) : undefined,
      needsServer,
      needsApproval: shown.approvals.length > 0,
      short: shown.shortages.length > 0,
    });
    if (!('answer' in outcome)) return doneWithEntry(outcome.entry, outcome.earlier);
    const { id, number, total: booked, changeReturned: change, customerId = null } = outcome.answer.invoice;
    const contact = { ...cartContact(cart), customerId };
    const contents = { pairs: shown.totals.pairs, payments: printedPayments(payments, change) };
    return { kind: 'BILL', id, number, total: booked, change, offline: false, ...contact, contents };
  } catch (error) {
    // The id is known with other contents, so an earlier attempt was booked after all.
    if (!isApiErrorCode(error, 'ID_CONFLICT')) throw error;
    const earlier = await fetchInvoice(cart.id).catch((failure: unknown) => {
      throw isOutcomeUnknown(failure) ? failure : error;
    });
    return doneWithInvoice(earlier);
  }
}

/** Null for a cart that never went out, or that was refused. */
export async function findEarlierSale({ id }: BillCart): Promise<SaleDone | null> {
  const entry = await findOutAbout(id);
  return entry && doneWithEntry(entry, true);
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
