/*
 * Prints an order for the workshop: its key dates, the pairs by colour and size, the materials and
 * a stage table to be filled in with a pen. The data comes from the order view, and paperKit
 * supplies the frame, the grid and the table sections. The heading's pair count is the order's own
 * total, whereas the grid adds up its cells, so the two agree as long as the order is consistent.
 */
import type { ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { orderCells } from '@mirvo/domain/production.ts';
import { articleTitle, milliQtyText, stageName } from '#topics/print/production/texts.ts';
import { labelsIn } from '../labels.ts';
import { printDocument } from '../printService.ts';
import { slipKeyValueTable, type SlipShop, slipSignatures } from '../slip/slipKit.ts';
import { formatSlipDate } from '../slip/slipLabels.ts';
import { PRODUCTION_PRINT_LABELS } from './labels.ts';
import { colourSizeGridTable, productionPaper, sectionHeading, tableSection } from './paperKit.ts';

/**
 * Just these members of the view are read, so a caller may pass the whole view or the three alone.
 */
type OrderSheetData = Pick<ProductionOrderView, 'order' | 'sizes' | 'requirement'>;

/** Pinned to the job on the floor, where its stage record is filled in by hand. */
function buildOrderSheetHtml(
  { order, sizes, requirement }: OrderSheetData,
  shop: SlipShop,
  lang: PrintLanguage,
): string {
  const label = labelsIn(PRODUCTION_PRINT_LABELS, lang);
  // Leaves a cell empty for handwriting. The by-hand class in paperKit gives those cells their
  // height and makes each a fifth of the width, which suits the stage table's five columns; a
  // sixth would need another width there.
  const blank = () => '';
  const cancelled = order.status === 'CANCELLED';
  return productionPaper({ shop, paper: 'A4', lang, title: label('orderSheet'), subject: order.number, cancelled }, [
    slipKeyValueTable([
      [label('orderNo'), order.number],
      [label('date'), formatSlipDate(order.date, lang)],
      [label('article'), articleTitle(order)],
      [label('pairs'), order.totalPairs],
      [label('start'), formatSlipDate(order.plannedStart, lang)],
      [label('finish'), formatSlipDate(order.plannedEnd, lang)],
      [label('note'), order.note],
    ]),
    sectionHeading(`${label('pairs')} — ${order.totalPairs}`),
    colourSizeGridTable(sizes, orderCells(order.grid), label),
    tableSection(label('materials'), {
      rows: requirement,
      columns: [
        { head: label('material'), cell: (row) => row.name },
        { head: label('needed'), className: 'r', cell: (row) => milliQtyText(row.requiredMilli, row.unit) },
        {
          head: label('issued'),
          className: 'r',
          // Nothing consumed yet gives false, so the cell carries no amount instead of a zero with
          // a unit.
          cell: (row) => row.consumedMilli > 0 && milliQtyText(row.consumedMilli, row.unit),
        },
      ],
    }),
    tableSection(label('stages'), {
      className: 'by-hand',
      rows: order.stages,
      columns: [
        { head: label('stage'), className: 'b', cell: ({ code, name }) => stageName(code, name) },
        { head: label('karigar'), cell: blank },
        { head: label('done'), className: 'r', cell: blank },
        { head: label('date'), cell: blank },
        { head: label('sign'), cell: blank },
      ],
    }),
    slipSignatures(label('supervisor'), label('owner')),
  ]);
}

/**
 * The paper must match the A4 given to the builder, since printDocument would otherwise use the
 * device's invoice paper.
 */
export const printProductionOrderSheet = (data: OrderSheetData, shop: SlipShop, lang: PrintLanguage) =>
  printDocument(buildOrderSheetHtml(data, shop, lang), { paper: 'A4' });
