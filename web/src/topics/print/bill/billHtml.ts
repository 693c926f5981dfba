/*
 * Chooses the roll or the sheet layout by the paper alone.
 */
import type { BillPrintDocument, BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import { isThermalPaper } from '@mirvo/domain/print.ts';
import { thermalBillHtml } from './rollBill.ts';
import { sheetBillHtml } from './sheetBill.ts';

export function billHtml(doc: BillPrintDocument, options: BillPrintOptions): string {
  return isThermalPaper(options.paper) ? thermalBillHtml(doc, options) : sheetBillHtml(doc, options);
}

/**
 * The overrides follow the spread, so payments or a duplicate mark on `doc` never reach the paper.
 */
export function estimateHtml(doc: BillPrintDocument, options: BillPrintOptions): string {
  return billHtml({ ...doc, kind: 'ESTIMATE', payments: [], copy: 'ORIGINAL' }, options);
}
