/*
 * Builds the HTML of a purchase order or a debit note and sends it to the printer as A4, taking
 * the same arguments as the builder.
 */
import { printDocument } from '#topics/print/printService.ts';
import { debitNoteHtml, purchaseOrderHtml } from '#topics/print/slip/purchasePapers.ts';

export function printPurchaseOrder(...paper: Parameters<typeof purchaseOrderHtml>): Promise<void> {
  return printDocument(purchaseOrderHtml(...paper), { paper: 'A4' });
}

export function printDebitNote(...paper: Parameters<typeof debitNoteHtml>): Promise<void> {
  return printDocument(debitNoteHtml(...paper), { paper: 'A4' });
}
