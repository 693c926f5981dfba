/*
 * Brings invoices and estimates into the one document shape that the bill layouts print, so those
 * need not know where a bill came from. Both convert their lines through `printLine`, and an
 * invoice then adds what concerns sold pairs only, such as the warranty.
 */
import type { BillPrintDocument, BillPrintLine } from '@mirvo/domain/api/billPrint.ts';
import type { Estimate, InvoicePrintView, PrintedLine } from '@mirvo/domain/api/invoices.ts';

function printLine(line: PrintedLine): BillPrintLine {
  const { articleNo, name, colour, size, hsn, qty, taxable, gstRateBp, total, offerName } = line;
  // The paper shows one discount per line: 5000 off the line and a 2500 share of the bill's
  // discount print as 7500.
  const discount = line.lineDiscount + line.billDiscountShare;
  return {
    articleNo,
    name,
    colour,
    size,
    hsn,
    qty,
    mrp: line.unitPrice,
    discount,
    taxable,
    gstRateBp,
    total,
    offerName,
  };
}

/** An invoice names its totals, customer and staff as the print does, so only the rest is spelt out. */
export function invoicePrintDocument(view: InvoicePrintView): BillPrintDocument {
  // The spread must stay first, because the fields after it replace the invoice's own: a `taxable`
  // of 110000 with 10000 of charges becomes 100000.
  return {
    ...view.invoice,
    kind: 'INVOICE',
    copy: view.copy,
    cancelled: view.invoice.status === 'CANCELLED',
    // The books count charges into it, and the paper gives them a row of their own.
    taxable: view.invoice.taxable - view.invoice.charges,
    lines: view.lines.map((line) => ({
      ...printLine(line),
      warrantyTill: line.warrantyTill,
      seconds: line.bucket === 'SECONDS',
      oldMrp: line.oldMrp,
    })),
    payments: view.payments.map(({ mode, amount, txnRef, voucherCode }) => ({
      mode,
      amount,
      txnRef: mode === 'VOUCHER' ? voucherCode : txnRef,
    })),
    amountInWords: view.amountInWords,
    exchangeAgainst: view.original?.number ?? null,
  };
}

/**
 * Lines and `totals` may be missing. Without totals the estimate prints as GST within the state,
 * prices inclusive, with zero taxes and no slabs or offers.
 */
export function estimatePrintDocument(estimate: Estimate): BillPrintDocument {
  const { number, date, customer, pairs, gross, discount, taxable, roundOff, total, validTill, notes, totals } =
    estimate;
  return {
    kind: 'ESTIMATE',
    copy: 'ORIGINAL',
    cancelled: estimate.status === 'CANCELLED',
    number,
    date,
    validTill,
    customer,
    lines: (estimate.lines ?? []).map(printLine),
    pairs,
    gross,
    discount,
    taxable,
    charges: 0,
    roundOff,
    total,
    taxMode: totals?.taxMode ?? 'GST',
    interState: totals?.interState ?? false,
    priceInclusive: totals?.priceInclusive ?? true,
    cgst: totals?.cgst ?? 0,
    sgst: totals?.sgst ?? 0,
    igst: totals?.igst ?? 0,
    slabs: totals?.slabs ?? [],
    offers: totals?.offers ?? [],
    payments: [],
    cashierName: estimate.staffName,
    notes,
  };
}
