import type { TransportDetails, WholesaleBillPrintView, WholesaleBillView } from '@mirvo/domain/api/wholesale/bills.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { headerOf, invoicePrintView } from '#sales/invoiceViews.ts';
import { invoices, type StoredInvoice } from '#sales/records.ts';
import { duesOf } from './dues.ts';
import { groupLines } from './goods.ts';
import { agents, wholesaleBills, type WholesaleBill } from './records.ts';

export interface Bill extends WholesaleBill {
  invoice: StoredInvoice;
}

export function getBill(shop: ShopContext, id: string): Bill {
  const invoice = invoices.get(shop, id);
  const bill = wholesaleBills.find(shop, id);
  if (!bill) throw refusal('NOT_A_WHOLESALE_BILL');
  return { ...bill, invoice };
}

/** The bill calculator counts charges into the taxable value; the trade reckons on the pairs alone. */
export const goodsValue = (invoice: StoredInvoice) => invoice.taxable - invoice.charges;

export function billView(shop: ShopContext, id: string): WholesaleBillView {
  const { invoice, goods, packing, hsn, transport, agentId, order, challan } = getBill(shop, id);
  const dues = duesOf(shop, invoice.customerId ?? '');
  const thresholdPaise = shop.settings.wholesale.ewayThresholdPaise;
  return {
    invoice: {
      ...headerOf(invoice),
      taxable: goodsValue(invoice),
      hsn,
      extra: { salesOrderNo: order?.number ?? null, challanNo: challan?.number ?? null },
    },
    ...groupLines(goods.items),
    packing,
    transport,
    agentName: agents.find(shop, agentId)?.name ?? null,
    payments: invoice.payments,
    credit: {
      amount: invoice.udhaarAmount,
      dueDate: invoice.dueDate,
      outstanding: dues.bills.find((bill) => bill.invoiceId === id)?.outstanding ?? 0,
      partyOutstanding: dues.ageing.total,
    },
    eway: {
      required: thresholdPaise > 0 && invoice.total > thresholdPaise,
      thresholdPaise,
      ewayBillNo: transport?.ewayBillNo || null,
    },
    shop: shop.profile,
  };
}

export function billPrintView(shop: ShopContext, id: string, record: boolean): WholesaleBillPrintView {
  const view = billView(shop, id);
  const { copy, amountInWords, settings } = invoicePrintView(shop, id, record);
  return { ...view, copy, amountInWords, settings };
}

export function setTransport(shop: ShopContext, id: string, transport: TransportDetails): void {
  const { number, status } = getBill(shop, id).invoice;
  if (status !== 'ACTIVE') throw refusal('ALREADY_CANCELLED');
  wholesaleBills.update(shop, id, { transport });
  const { transporter, lrNo } = transport;
  audit(shop, 'WS_TRANSPORT', { number, transporter, lrNo }, { entity: 'invoice', entityId: id });
}
