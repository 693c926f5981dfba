import type { BillPrintRecord } from '@mirvo/domain/api/billPrint.ts';
import type { Estimate, InvoicePrintView } from '@mirvo/domain/api/invoices.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { Paper } from '@mirvo/domain/print.ts';
import { withAccessToken } from '#platform/files.ts';
import { apiGet } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { estimatePrintDocument, invoicePrintDocument } from './bill/billDocuments.ts';
// Unlike the slips, the bill layouts are not loaded on first use: the first bill may be printed with the server gone.
import { billHtml, estimateHtml } from './bill/billHtml.ts';
import { billPrintOptions } from './billOptions.ts';
import { billPaper, loadPrinterSettings } from './printerSettings.ts';
import { printDocument, printOrSave } from './printService.ts';

/** The server counts recorded prints: every one after the first is a duplicate. */
function fetchInvoicePrintView(id: string, record: boolean): Promise<InvoicePrintView> {
  return apiGet(path`/sales/invoices/${id}/print`, record ? { record: 1 } : undefined);
}

export async function printInvoice(id: string, paper?: Paper | null, asPdf = false): Promise<void> {
  const view = await fetchInvoicePrintView(id, !asPdf);
  const options = billPrintOptions({ ...view.shop, settings: view.settings }, paper ?? billPaper(view.settings));
  await printOrSave(billHtml(invoicePrintDocument(view), options), view.invoice.number, options.paper, asPdf);
}

export async function printEstimate(
  estimate: Estimate,
  shop: Shop,
  paper?: Paper | null,
  asPdf = false,
): Promise<void> {
  const options = billPrintOptions(shop, paper ?? billPaper(shop.settings));
  await printOrSave(estimateHtml(estimatePrintDocument(estimate), options), estimate.number, options.paper, asPdf);
}

/** Prints a bill made offline from what was stored with it. */
export async function printOutboxEntry({ print }: { print?: BillPrintRecord | null }): Promise<void> {
  if (!print) return;
  const paper = print.paper ?? loadPrinterSettings().invoicePaper;
  const logoUrl = print.opts.logoUrl ? withAccessToken(print.opts.logoUrl) : null;
  await printDocument(billHtml(print.doc, { ...print.opts, logoUrl, paper }), { paper });
}
