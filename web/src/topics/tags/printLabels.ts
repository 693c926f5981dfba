/*
 * Prints a label job either as raw printer commands or as an HTML page, and tells the caller which
 * it was. The printer settings are read on each call, so a change counts from the next job. A
 * failed print rejects before any mode is returned.
 */
import {
  isSheetLabelSize,
  type LabelEntry,
  type LabelLayout,
  type LabelOptions,
  type LabelSizeCode,
  rollRowSize,
} from '@mirvo/domain/labelModel.ts';
import { buildTsplLabels } from '@mirvo/domain/tsplLabels.ts';
import { isDesktop } from '#platform/bridge.ts';
import { loadPrinterSettings } from '#topics/print/printerSettings.ts';
import { printDocument, printOnLabelRoll, sendRawToPrinter } from '#topics/print/printService.ts';
import { labelsHtmlDocument } from './labelHtml.ts';

export type LabelPrintMode = 'TSPL' | 'HTML';

export function labelPrintMode(size: LabelSizeCode): LabelPrintMode {
  const { tagMode, tagPrinter } = loadPrinterSettings();
  // Commands need all four: a roll size, the desktop app, the TSPL setting and a chosen printer.
  // An A4 sheet stays HTML whatever the settings say.
  return !isSheetLabelSize(size) && isDesktop() && tagMode === 'TSPL' && tagPrinter ? 'TSPL' : 'HTML';
}

/** Prints a page made by `layOutLabels`. In a browser the page's own rule gives a roll its size. */
export function printLabelPage(page: string, layout: LabelLayout): Promise<void> {
  return isSheetLabelSize(layout.size)
    ? printDocument(page, { paper: 'A4', copies: 1 })
    : printOnLabelRoll(page, rollRowSize(layout));
}

export async function printLabels(entries: readonly LabelEntry[], options: LabelOptions): Promise<LabelPrintMode> {
  const mode = labelPrintMode(options.size);
  if (mode === 'TSPL') await sendRawToPrinter(buildTsplLabels(entries, options));
  else await printLabelPage(labelsHtmlDocument(entries, options), options);
  return mode;
}
