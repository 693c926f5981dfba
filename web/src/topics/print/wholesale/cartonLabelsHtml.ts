/*
 * Builds a printable page of barcode labels, one for each carton, at a fixed size that does not
 * depend on the shop's paper. The labels are laid out one by one and then wrapped in a single HTML
 * page with the shared styles.
 */
import type { WholesaleCarton } from '@mirvo/domain/api/wholesale/cartons.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { stretchedBarcode } from '../barcodes.ts';
import { joinTexts } from '../format.ts';
import { block, bold, type Content } from '../html.ts';
import { htmlPage } from '../page.ts';
import { sizeCellLabel } from '../slip/groupsTable.ts';
import { gridTable } from '../table.ts';
import { wholesalePrintLabels, type WholesaleLabels } from './printLabels.ts';

/**
 * The page break stands before every label but the first, so no blank page comes out at the end.
 * The fixed height and hidden overflow keep a long label from spilling onto a second page.
 */
const STYLES = `
  @page { size: 100mm 50mm; margin: 0; }
  .carton { display: flex; flex-direction: column; justify-content: space-between; width: 100mm; height: 50mm;
    padding: 2.5mm 3mm; overflow: hidden; line-height: 1.15; white-space: nowrap; }
  .carton + .carton { break-before: page; }
  .top { display: flex; justify-content: space-between; align-items: baseline; gap: 3mm; font-size: 10pt; }
  .top b { font-size: 15pt; }
  .shop { max-width: 38mm; overflow-x: clip; font-size: 7pt; }
  .name { font-size: 8pt; }
  .grid { table-layout: fixed; }
  .grid th, .grid td { border-width: 0.3mm; padding: 0.3mm 0; background: none; text-align: center; font-size: 9pt; }
  .grid td { font-size: 11pt; font-weight: 700; }
  .grid .all { background: #eee; }
  .bars { height: 11mm; }
  .bars svg { width: 100%; height: 100%; }
  .code { font-size: 7.5pt; letter-spacing: 0.4px; text-align: center; }`;

function cartonLabel(carton: WholesaleCarton, shopName: string, label: WholesaleLabels): Content {
  const { barcode, articleNo, colour, name, ratio, sets, pairs } = carton;
  // Sizes and pairs are matched by position, so both lists of the ratio must be in the same order.
  const sizes = ratio.sizes.map((size, index) => ({
    head: sizeCellLabel(size),
    // The ratio is for one set: 2 pairs of a size in 3 sets print as 6. A size without a figure
    // counts as 0.
    cell: () => (ratio.pairs[index] ?? 0) * sets,
  }));
  // The last column prints the carton's own `pairs`, not a sum of the cells. The number of sets
  // follows the barcode only when there is more than one.
  return block('carton', [
    block('top', [block('', [bold(articleNo), ` ${colour}`]), block('shop', shopName)]),
    block('name', name),
    gridTable({ rows: [carton], columns: [...sizes, { head: label('pairs'), className: 'all', cell: () => pairs }] }),
    block('bars', stretchedBarcode(barcode, 320, 46)),
    block('code', joinTexts(' · ', barcode, sets > 1 && `${sets} ${label('sets')}`)),
  ]);
}

/** One page of 100 × 50 mm for each carton. */
export function buildCartonLabelsHtml(
  cartons: readonly WholesaleCarton[],
  shopName: string,
  lang: PrintLanguage,
): string {
  const label = wholesalePrintLabels(lang);
  const body = cartons.map((carton) => cartonLabel(carton, shopName, label));
  return htmlPage({ lang, title: label('cartons'), styles: STYLES, body });
}
