import type { ShopSettings } from '@mirvo/domain/api/shop.ts';
import { type Paper, PAPERS } from '@mirvo/domain/print.ts';
import { isRecord } from '#platform/record.ts';
import { deviceStorage } from '#platform/storage.ts';

const STORAGE_KEY = 'mirvo.printers.v1';

/** They belong to the device, not to the shop, and never reach the server. */
export interface PrinterSettings {
  /** For A4 and A5; null is the system's default printer. */
  invoicePrinter: string | null;
  invoicePaper: Paper;
  /** For rolls; null is the invoice printer. */
  receiptPrinter: string | null;
  /** A Windows printer's name, or host:port of one on the network. */
  tagPrinter: string | null;
  /** A sticker sheet on any printer, a label printer through its driver, or raw commands to one. */
  tagMode: 'A4_SHEET' | 'HTML_TAG' | 'TSPL';
  tagWidthMm: number;
  tagHeightMm: number;
  sheetCols: number;
  sheetRows: number;
  /** Print without the dialog when a printer is named for the job. */
  silent: boolean;
  copies: number;
}

const DEFAULT_PRINTER_SETTINGS: PrinterSettings = {
  invoicePrinter: null,
  invoicePaper: 'A4',
  receiptPrinter: null,
  tagPrinter: null,
  tagMode: 'A4_SHEET',
  tagWidthMm: 95,
  tagHeightMm: 12,
  sheetCols: 4,
  sheetRows: 13,
  silent: true,
  copies: 1,
};

export function loadPrinterSettings(): PrinterSettings {
  const stored = deviceStorage.getJson(STORAGE_KEY);
  const settings = { ...DEFAULT_PRINTER_SETTINGS, ...(isRecord(stored) && stored) };
  return PAPERS.includes(settings.invoicePaper) ? settings : { ...settings, invoicePaper: 'A4' };
}

/** Answers whether the settings were stored. */
export function savePrinterSettings(settings: PrinterSettings): boolean {
  return deviceStorage.setJson(STORAGE_KEY, settings);
}

/** A device follows the shop's bill template until printer settings have been saved on it. */
export function billPaper(settings: Pick<ShopSettings, 'invoiceTemplate'> | null | undefined): Paper {
  return deviceStorage.get(STORAGE_KEY) ? loadPrinterSettings().invoicePaper : settings?.invoiceTemplate || 'A4';
}
