/*
 * Chooses between raw printer commands and the general label printing, waits for the chosen one,
 * and then builds the record of the job.
 */
import type { LabelJob, LabelJobEntry, PrintedJobRequest } from '@mirvo/domain/api/labels.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { isSheetLabelSize, labelsAcross, toLabelEntry, type LabelOptions } from '@mirvo/domain/labelModel.ts';
import { randomUuid } from '#platform/uuid.ts';
import { sendRawToPrinter } from '#topics/print/printService.ts';
import { printStockLabels } from '#topics/tags/extendedLabels.ts';
import { labelPrintMode, type LabelPrintMode } from '#topics/tags/printLabels.ts';
import { fetchLabelCommands } from './api.ts';

/** Prints the entries, and answers the record to send once somebody has seen that the labels came out. */
export async function printLabelJob(
  kind: LabelJob['kind'],
  entries: LabelJobEntry[],
  options: LabelOptions,
): Promise<PrintedJobRequest> {
  const { size, showMrp, showShop, showColour, priceCodeWord } = options;
  const up = labelsAcross(options);
  let mode: LabelPrintMode = 'TSPL';
  // Article labels take the other branch whatever their size, as do sizes other than these two.
  if (kind !== 'ARTICLE' && (size === '50x25' || size === '38x25') && labelPrintMode(size) === 'TSPL') {
    // Only the fact that a coded cost is wanted is sent, not the word itself.
    const { tspl } = await fetchLabelCommands({
      entries,
      size,
      up,
      showMrp,
      showShop,
      showColour,
      priceCode: priceCodeWord !== null,
    });
    await sendRawToPrinter(tspl);
  } else {
    mode = await printStockLabels(
      entries.map((entry) => toLabelEntry(entry, priceCodeWord)),
      options,
    );
  }
  // Reached only if printing did not throw. Sheet sizes are recorded as A4, whatever mode the
  // printing answered.
  return {
    id: randomUuid(),
    kind,
    labels: sumOf(entries, (entry) => entry.copies),
    size,
    up,
    mode: isSheetLabelSize(size) ? 'A4' : mode,
    items: entries.map(({ articleId, variantId, copies }) => ({ articleId, variantId, copies })),
  };
}
