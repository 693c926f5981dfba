/*
 * Draws the two kinds of stock label that differ from the plain tag, carton labels and new-price
 * labels, and sends a job holding them to print. `isExtendedLabel` decides the way: plain entries
 * go to the ordinary preview and print functions, the rest get their own parts and extra CSS.
 * Those parts still pass through the shared page and sheet layout, so page breaks and roll sizes
 * work the same for both.
 */
import { shownSize } from '@mirvo/domain/footwear.ts';
import {
  expandLabelCopies,
  isExtendedLabel,
  LABEL_SIZES,
  labelAmount,
  mrpLabelText,
  type LabelEntry,
  type LabelOptions,
} from '@mirvo/domain/labelModel.ts';
import { stretchedBarcode } from '#topics/print/barcodes.ts';
import { block, html, type Content, type Html } from '#topics/print/html.ts';
import { labelCss, labelPage, labelPreviewHtml, layOutLabels } from './labelHtml.ts';
import { printLabelPage, printLabels, type LabelPrintMode } from './printLabels.ts';

function barcodeBlock({ barcode }: LabelEntry, heightMm: number): Html {
  return html`<div class="bc" style="height: ${heightMm.toFixed(2)}mm">${stretchedBarcode(barcode)}</div>`;
}

function cartonParts(entry: LabelEntry, carton: NonNullable<LabelEntry['carton']>, options: LabelOptions): Content {
  const row = (cells: (string | number)[]) =>
    html`<tr>
      ${cells.map((cell) => html`<td>${cell}</td>`)}
    </tr>`;
  // The first row ends in "=" and the second in the total: sizes 6, 7, 8 with pairs 2, 3, 1 and a
  // total of 6 read "6 7 8 =" over "2 3 1 6". `sizes` and `pairs` must run in parallel, or a count
  // lands under the wrong size.
  return [
    block('top', [block('art', entry.articleNo), options.showColour && block('col', entry.colour)]),
    html`<table class="set">
      ${row([...carton.sizes, '='])}${row([...carton.pairs, carton.totalPairs])}
    </table>`,
    barcodeBlock(entry, Math.max(5, LABEL_SIZES[options.size].h * 0.24)),
    block('num', [block('', entry.barcode), options.showMrp && entry.mrp > 0 && block('', mrpLabelText(entry.mrp))]),
  ];
}

/** The price is the whole point of this label, so it is printed whatever the options say. */
function newMrpParts(entry: LabelEntry, options: LabelOptions): Content {
  // An old price that is missing or zero gives no struck-out text.
  const struck = entry.oldMrp ? html`<s>${labelAmount(entry.oldMrp)}</s> ` : null;
  const texts = [
    block('art', entry.articleNo),
    options.showColour && block('col', entry.colour),
    block('mrp', ['MRP ', struck, labelAmount(entry.mrp)]),
  ];
  // The bars take 30% of the height but at least 6 mm: a 25 mm label gets 7.50 mm.
  return [
    options.showShop && block('shop', options.shopName),
    block('mid', [block('txt', texts), block('size', shownSize(entry.size))]),
    barcodeBlock(entry, Math.max(6, LABEL_SIZES[options.size].h * 0.3)),
    block('num', entry.barcode),
  ];
}

function extendedLabelHtml(entry: LabelEntry, options: LabelOptions): Html {
  const { w, h } = LABEL_SIZES[options.size];
  const parts = entry.carton ? cartonParts(entry, entry.carton, options) : newMrpParts(entry, options);
  return html`<div class="lb" style="width: ${w}mm; height: ${h}mm">${parts}</div>`;
}

/**
 * Builds on `labelCss`, which scales the font of `.set`; the rules here add only what the extra
 * parts need.
 */
function extendedLabelCss(options: LabelOptions): string {
  return `${labelCss(options)}
    .mrp s { font-size: calc(1em * 7 / 8); font-weight: 400; }
    .top { display: flex; align-items: baseline; gap: 1.5mm; flex: none; }
    .set { width: 100%; table-layout: fixed; border-collapse: collapse; line-height: 1.15; }
    .set td { border: 0.2mm solid #000; text-align: center; }
    .set tr:last-child { font-weight: 700; }
    .set td:last-child { background: #e6e6e6; }`;
}

function extendedLabelsHtmlDocument(entries: readonly LabelEntry[], options: LabelOptions): string {
  return layOutLabels(
    expandLabelCopies(entries).map((entry) => extendedLabelHtml(entry, options)),
    options,
    extendedLabelCss(options),
  );
}

export function stockLabelPreviewHtml(entry: LabelEntry, options: LabelOptions): string {
  if (!isExtendedLabel(entry)) return labelPreviewHtml(entry, options);
  return labelPage(
    `${extendedLabelCss(options)} html { background: #fff; overflow: hidden; }`,
    extendedLabelHtml(entry, options),
  );
}

/** One new-MRP or carton label in a job gives all its labels the extended layout. */
export async function printStockLabels(entries: readonly LabelEntry[], options: LabelOptions): Promise<LabelPrintMode> {
  // An empty job counts as plain. An extended job is printed as a page even where the tag printer
  // is set up for commands.
  if (!entries.some(isExtendedLabel)) return printLabels(entries, options);
  await printLabelPage(extendedLabelsHtmlDocument(entries, options), options);
  return 'HTML';
}
