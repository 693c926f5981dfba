import type { Paper } from '@mirvo/domain/print.ts';
import { billPrintOptions } from '#print/billOptions.ts';
import { billPaper } from '#print/printerSettings.ts';
import { printOrSave } from '#print/printService.ts';
import { fetchCreditNotePrintView } from '../api.ts';

export async function printCreditNote(id: string, paper?: Paper, asPdf = false): Promise<void> {
  const { creditNoteHtml } = await import('#print/bill/creditNoteHtml.ts');
  const view = await fetchCreditNotePrintView(id, !asPdf);
  const options = billPrintOptions({ ...view.shop, settings: view.settings }, paper ?? billPaper(view.settings));
  await printOrSave(creditNoteHtml(view, options), view.creditNote.number, options.paper, asPdf);
}
