/*
 * Prints the paper that goes with material and pairs sent out to a worker. The builder turns the
 * job into sections for productionPaper, which adds the shop's header, the title and the styles,
 * and the exported function sends the result to the printer. Labels and dates follow the language
 * passed in, while unit names come from the interface's own messages.
 */
import type { JobWork } from '@mirvo/domain/api/production/jobWork.ts';
import type { Karigar } from '@mirvo/domain/api/production/karigars.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { jobWorkSizes } from '@mirvo/domain/production.ts';
import { milliQtyText } from '#topics/print/production/texts.ts';
import { joinTexts } from '../format.ts';
import { block } from '../html.ts';
import { labelsIn } from '../labels.ts';
import { printDocument } from '../printService.ts';
import { slipKeyValueTable, type SlipShop, slipSignatures } from '../slip/slipKit.ts';
import { formatSlipDate } from '../slip/slipLabels.ts';
import { PRODUCTION_PRINT_LABELS } from './labels.ts';
import { colourSizeGridTable, productionPaper, sectionHeading, tableSection } from './paperKit.ts';

interface JobWorkChallanData {
  job: JobWork;
  /**
   * May be undefined: the name is printed from the job itself, and just the address and phone are
   * taken from here.
   */
  worker: Karigar | undefined;
  /** The stage's name, else the challan's own words. */
  work: string | null | undefined;
}

function buildJobWorkChallanHtml(
  { job, worker, work }: JobWorkChallanData,
  shop: SlipShop,
  lang: PrintLanguage,
): string {
  const label = labelsIn(PRODUCTION_PRINT_LABELS, lang);
  const cancelled = job.status === 'CANCELLED';
  // The pairs section depends on job.sentPairs: with 0 the entry is false and both heading and
  // grid are left out, with 24 the heading ends in "— 24". The material table likewise disappears
  // when the job has no materials.
  return productionPaper({ shop, paper: 'A5', lang, title: label('challan'), subject: job.number, cancelled }, [
    slipKeyValueTable([
      [label('challanNo'), job.number],
      [label('date'), formatSlipDate(job.date, lang)],
      [label('worker'), joinTexts(', ', job.workerName, worker?.address)],
      [label('phone'), worker?.phone],
      [label('work'), work],
      [label('article'), job.articleNo],
      [label('orderNo'), job.orderNo],
      [label('expected'), formatSlipDate(job.expectedDate, lang)],
      [label('note'), job.note],
    ]),
    tableSection(label('sentMaterial'), {
      rows: job.materials,
      columns: [
        { head: label('material'), cell: (row) => row.name },
        { head: label('qty'), className: 'r b', cell: (row) => milliQtyText(row.issuedMilli, row.unit) },
      ],
    }),
    job.sentPairs > 0 && [
      sectionHeading(`${label('sentPairs')} — ${job.sentPairs}`),
      colourSizeGridTable(jobWorkSizes(job), job.pairs, label),
    ],
    block('note', label('notSale')),
    slipSignatures(label('issuedBy'), label('receivedBy')),
  ]);
}

/**
 * A5 is named here and in the builder, and the two must agree: this one picks the printer, the
 * other the layout.
 */
export const printJobWorkChallan = (data: JobWorkChallanData, shop: SlipShop, lang: PrintLanguage) =>
  printDocument(buildJobWorkChallanHtml(data, shop, lang), { paper: 'A5' });
