/*
 * Fetches a credit note's print view, builds its HTML and prints or saves it. A paper passed in
 * wins over the one from the settings, and the template is imported on the first call.
 */
import type { Paper } from '@mirvo/domain/print.ts';
import { billPrintOptions } from '#topics/print/billOptions.ts';
import { billPaper } from '#topics/print/printerSettings.ts';
import { printOrSave } from '#topics/print/printService.ts';
import { fetchCreditNotePrintView } from '../api.ts';

export async function printCreditNote(id: string, paper?: Paper, asPdf = false): Promise<void> {
  const { creditNoteHtml } = await import('#topics/print/bill/creditNoteHtml.ts');
  const view = await fetchCreditNotePrintView(id, !asPdf);
  const options = billPrintOptions({ ...view.shop, settings: view.settings }, paper ?? billPaper(view.settings));
  await printOrSave(creditNoteHtml(view, options), view.creditNote.number, options.paper, asPdf);
}
