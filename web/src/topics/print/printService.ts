import type { PrinterInfo, PrintOutcome } from '@mirvo/domain/bridge.ts';
import { isThermalPaper, type Paper, PAPER_SIZES } from '@mirvo/domain/print.ts';
import { getDesktopBridge } from '#platform/bridge.ts';
import { withPrintFonts } from './fonts.ts';
import { loadPrinterSettings } from './printerSettings.ts';
import { printThroughFrame } from './printFrame.ts';

type PrintErrorCode = 'PRINT_FAILED' | 'PDF_FAILED' | 'RAW_PRINT_UNAVAILABLE';

/** `errorMessage` shows the text of its code; its own message is what the shell said. */
class PrintError extends Error {
  readonly code: PrintErrorCode;

  constructor(code: PrintErrorCode, reason?: string) {
    super(reason || code);
    this.name = 'PrintError';
    this.code = code;
  }
}

function requirePrinted(outcome: PrintOutcome): void {
  if (!outcome.ok) throw new PrintError('PRINT_FAILED', outcome.error);
}

/** What is not given comes from the device's printer settings. In a browser its print dialog decides instead. */
interface PrintOptions {
  paper?: Paper;
  printer?: string | null;
  copies?: number;
}

export async function printDocument(html: string, options: PrintOptions = {}): Promise<void> {
  const page = withPrintFonts(html);
  const bridge = getDesktopBridge();
  if (!bridge) return printThroughFrame(page);

  const settings = loadPrinterSettings();
  const paper = options.paper ?? settings.invoicePaper;
  const roll = isThermalPaper(paper);
  const printer = options.printer || (roll && settings.receiptPrinter) || settings.invoicePrinter || undefined;
  requirePrinted(
    await bridge.printHtml(page, {
      printer,
      silent: settings.silent && printer !== undefined,
      pageWidthMm: roll ? PAPER_SIZES[paper].width : undefined,
      copies: options.copies ?? settings.copies,
    }),
  );
}

/** Prints on the device's tag printer, with one row of labels as the page. Sizes are in millimetres. */
export async function printOnLabelRoll(html: string, row: { w: number; h: number }): Promise<void> {
  const bridge = getDesktopBridge();
  if (!bridge) return printDocument(html);
  const { tagPrinter, silent } = loadPrinterSettings();
  const printer = tagPrinter || undefined;
  requirePrinted(
    await bridge.printHtml(withPrintFonts(html), {
      printer,
      silent: silent && printer !== undefined,
      pageWidthMm: row.w,
      pageHeightMm: row.h,
      copies: 1,
    }),
  );
}

/** Answers the saved file's path; null when saving was cancelled, and in a browser, whose print dialog saves it. */
export async function saveAsPdf(html: string, fileName: string, paper: Paper = 'A4'): Promise<string | null> {
  const bridge = getDesktopBridge();
  if (!bridge) {
    await printDocument(html, { paper });
    return null;
  }
  const size = isThermalPaper(paper) ? { pageWidthMm: PAPER_SIZES[paper].width } : { pageSize: paper };
  const pdf = await bridge.htmlToPdf(withPrintFonts(html), size);
  if (!pdf.ok || !pdf.base64) throw new PrintError('PDF_FAILED');
  const saved = await bridge.savePdf(pdf.base64, fileName);
  return saved.ok ? saved.path : null;
}

/** Prints a numbered document, or saves it as a PDF named after its number. */
export async function printOrSave(html: string, number: string, paper: Paper, asPdf: boolean): Promise<void> {
  if (asPdf) await saveAsPdf(html, `${number.replaceAll('/', '-')}.pdf`, paper);
  else await printDocument(html, { paper });
}

export async function sendRawToPrinter(data: string, printer?: string | null): Promise<void> {
  const bridge = getDesktopBridge();
  const target = printer || loadPrinterSettings().tagPrinter;
  if (!bridge || !target) throw new PrintError('RAW_PRINT_UNAVAILABLE');
  requirePrinted(await bridge.printRaw({ printer: target, data }));
}

export async function listDesktopPrinters(): Promise<PrinterInfo[]> {
  return (await getDesktopBridge()?.listPrinters()) ?? [];
}
