/*
 * Prints the shop's slips and lists, one function for each kind of paper. Each function imports
 * its layout, builds the HTML from the record, and hands it to printDocument together with the
 * paper. A failed import or print rejects the returned promise, so the caller has to handle it.
 */
import type { DayClosePrint } from '@mirvo/domain/api/dayClose.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { printDocument } from './printService.ts';
import type { ClaimSlip, SupplierClaimList } from './slip/claimSlips.ts';
import type { MoneyReceiptDocument } from './slip/moneyReceipt.ts';
import type { PrintedRepairTicket } from './slip/repairTicket.ts';
import type { SlipOptions, SlipShop } from './slip/slipKit.ts';
import type { TransferChallan } from './slip/transferChallan.ts';

// Each layout is loaded when it is first printed: a screen that offers a slip does not carry five languages of it.

export type { MoneyReceiptDocument };

/**
 * The paper goes to the layout and to the print job alike. Left out of the job, it would be
 * replaced by the device's invoice paper, and a slip laid out for a roll could go to the A4
 * printer.
 */
export async function printMoneyReceipt(receipt: MoneyReceiptDocument, shop: SlipShop, options: SlipOptions) {
  const { moneyReceiptHtml } = await import('./slip/moneyReceipt.ts');
  await printDocument(moneyReceiptHtml(receipt, shop, options), { paper: options.paper });
}

export async function printRepairTicket(ticket: PrintedRepairTicket, shop: SlipShop, options: SlipOptions) {
  const { repairTicketHtml } = await import('./slip/repairTicket.ts');
  await printDocument(repairTicketHtml(ticket, shop, options), { paper: options.paper });
}

export async function printClaimSlip(claim: ClaimSlip, shop: SlipShop, options: SlipOptions) {
  const { claimSlipHtml } = await import('./slip/claimSlips.ts');
  await printDocument(claimSlipHtml(claim, shop, options), { paper: options.paper });
}

/**
 * Takes a language instead of slip options because the job is A4 whatever the device's settings
 * say. Its layout shares a module with the claim slip, so whichever is printed second finds it
 * loaded.
 */
export async function printSupplierClaimList(list: SupplierClaimList, shop: SlipShop, lang: PrintLanguage) {
  const { supplierClaimListHtml } = await import('./slip/claimSlips.ts');
  await printDocument(supplierClaimListHtml(list, shop, lang), { paper: 'A4' });
}

export async function printTransferChallan(challan: TransferChallan, shop: SlipShop, lang: PrintLanguage) {
  const { transferChallanHtml } = await import('./slip/transferChallan.ts');
  await printDocument(transferChallanHtml(challan, shop, lang), { paper: 'A4' });
}

export async function printDayClose(close: DayClosePrint, options: { paper: 'A4' | 'THERMAL80'; lang: string }) {
  const { dayCloseSummaryHtml } = await import('./slip/dayClose.ts');
  await printDocument(dayCloseSummaryHtml(close, options), { paper: options.paper });
}
