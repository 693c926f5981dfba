/*
 * Joins a wholesale bill with its sales invoice, which share one id, and shapes the pair for the
 * list, the screen and the printed page. The invoice supplies the money and the customer; the
 * wholesale record supplies goods, packing, transport and agent. The print view builds on the
 * screen view and adds what paper needs, and setTransport is the one function here that changes a
 * bill.
 */
import type {
  TransportDetails,
  WholesaleBillPrintView,
  WholesaleBillRow,
  WholesaleBillView,
} from '@mirvo/domain/api/wholesale/bills.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoicePrintView } from '#sales/invoiceViews.ts';
import { invoices, type StoredInvoice } from '#sales/records.ts';
import { partyOf } from './documents.ts';
import { duesOf } from './dues.ts';
import { groupLines } from './goods.ts';
import { agents, wholesaleBills, type WholesaleBill } from './records.ts';

export interface Bill extends WholesaleBill {
  invoice: StoredInvoice;
}

export function getBill(shop: ShopContext, id: string): Bill {
  const invoice = invoices.get(shop, id);
  // The invoice is fetched first, so one that exists without a wholesale record gets a refusal of
  // its own.
  const bill = wholesaleBills.find(shop, id);
  if (!bill) throw refusal('NOT_A_WHOLESALE_BILL');
  return { ...bill, invoice };
}

export const billRow = ({ customer, ...invoice }: StoredInvoice): WholesaleBillRow => ({
  ...pick(invoice, ['id', 'number', 'status', 'total', 'date', 'pairs', 'udhaarAmount', 'dueDate']),
  customer: { name: customer?.name ?? '', city: customer?.city ?? null },
});

/** The bill calculator counts charges into the taxable value; the trade reckons on the pairs alone. */
export const goodsValue = (invoice: StoredInvoice) => invoice.taxable - invoice.charges;

export function billView(shop: ShopContext, id: string): WholesaleBillView {
  const { invoice, goods, packing, transport, agentId, order, challan } = getBill(shop, id);
  const dues = duesOf(shop, invoice.customerId ?? '');
  // A threshold of 0 switches the e-way requirement off. Otherwise the total must be above it; a
  // bill of exactly the threshold needs none.
  const thresholdPaise = shop.settings.wholesale.ewayThresholdPaise;
  // The taxable figure shown is that of the goods, with charges beside it: 12,000 + 500 charges +
  // 660 tax = 13,160 in total. Under credit, outstanding is what remains on this bill, while
  // partyOutstanding covers all that the party owes.
  return {
    invoice: {
      ...pick(invoice, [
        'id',
        'number',
        'date',
        'customerId',
        'status',
        'taxMode',
        'interState',
        'placeOfSupply',
        'cgst',
        'sgst',
        'igst',
        'charges',
        'roundOff',
        'total',
        'notes',
        'cancelReason',
      ]),
      taxable: goodsValue(invoice),
      customer: invoice.customer ? partyOf(invoice.customer) : { name: invoice.customerName ?? '' },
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
      outstanding: sumOf(dues.bills, (bill) => (bill.invoiceId === id ? bill.outstanding : 0)),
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
  // Whether this print is recorded is left to invoicePrintView, which also answers the copy.
  const { copy, amountInWords, settings } = invoicePrintView(shop, id, record);
  // Read for the discount and the HSN summary, which the screen view does not carry.
  const { invoice, hsn } = getBill(shop, id);
  return {
    ...view,
    invoice: { ...view.invoice, discount: invoice.discount, hsn },
    copy,
    amountInWords,
    settings: pick(settings, ['invoiceLanguage', 'invoiceTerms', 'bankAccounts', 'upiId', 'gstMode']),
  };
}

export function setTransport(shop: ShopContext, id: string, transport: TransportDetails): void {
  const { number, status } = getBill(shop, id).invoice;
  // A bill that is no longer active keeps the transport details it had.
  if (status !== 'ACTIVE') throw refusal('ALREADY_CANCELLED');
  wholesaleBills.update(shop, id, { transport });
  const { transporter, lrNo } = transport;
  audit(shop, 'WS_TRANSPORT', { number, transporter, lrNo }, { entity: 'invoice', entityId: id });
}
