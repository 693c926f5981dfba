import type { BillPrintDocument, BillPrintLine, BillPrintPayment } from '@mirvo/domain/api/billPrint.ts';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import { type BillCart, isNamed } from '#topics/cart/cart.ts';
import type { BillPreview } from '#topics/cart/pricing.ts';
import { paymentBalance, tendered } from '#topics/payments/billPayments.ts';

interface OfflineSale {
  cart: BillCart;
  bill: BillPreview;
  payments: Tender[];
  dueDate: string | null;
  cashierName: string | null;
}

function printedCustomer({ customer, newCustomer }: BillCart): BillPrintDocument['customer'] {
  if (!customer) return isNamed(newCustomer) ? { ...newCustomer, name: newCustomer.name.trim() } : null;
  const { name, phone, gstin, stateCode, address, city } = customer;
  return { name, phone, gstin, stateCode, address, city };
}

function printedLines(cart: BillCart, bill: BillPreview): BillPrintLine[] {
  return cart.items.flatMap(({ v: { articleNo, name, colour, size, hsn }, qty, seconds, oldMrp }, index) => {
    const line = bill.lines[index];
    if (!line) return [];
    const { mrp, taxable, gstRateBp, total, offerName } = line;
    const discount = line.manualDiscount + line.offerDiscount + line.billDiscountShare;
    return {
      articleNo,
      name,
      colour,
      size,
      hsn,
      qty,
      mrp,
      discount,
      taxable,
      gstRateBp,
      total,
      offerName,
      seconds,
      oldMrp,
    };
  });
}

/** The printed payments add up to the total: all cash as one row, less the change. */
export function printedPayments(payments: Tender[], change: number): BillPrintPayment[] {
  const others = payments
    .filter(({ mode }) => mode !== 'CASH')
    .map(({ mode, amount, txnRef }) => ({ mode, amount, txnRef }));
  const cashKept = tendered(payments, 'CASH') - change;
  return cashKept > 0 ? [...others, { mode: 'CASH', amount: cashKept }] : others;
}

/** What the server would have sent to print, for a bill that it has not seen yet. */
export function offlineBillDocument(number: string, date: string, sale: OfflineSale): BillPrintDocument {
  const { cart, bill, payments, dueDate, cashierName } = sale;
  // The record is stored and printed, so the margin stays out of it.
  const { profit: _profit, gst: _gst, ...totals } = bill.totals;
  const { change } = paymentBalance(payments, totals.total);
  return {
    kind: 'INVOICE',
    number,
    date,
    copy: 'ORIGINAL',
    offline: true,
    taxMode: bill.taxMode,
    interState: bill.interState,
    priceInclusive: bill.priceInclusive,
    customer: printedCustomer(cart),
    placeOfSupply: bill.interState ? cart.customer?.stateCode : null,
    lines: printedLines(cart, bill),
    ...totals,
    offers: bill.offers.map(({ name, amount }) => ({ name, amount })),
    payments: printedPayments(payments, change),
    cashReceived: tendered(payments, 'CASH'),
    changeReturned: change,
    udhaarAmount: tendered(payments, 'UDHAAR'),
    dueDate,
    cashierName,
  };
}
