import { shownSize } from '@mirvo/domain/footwear.ts';
import {
  expandLabelCopies,
  inGroupsOf,
  LABEL_GAP_MM,
  LABEL_SIZES,
  type LabelEntry,
  type LabelLayout,
  type LabelOptions,
  labelsAcross,
  mrpLabelText,
  rollRowSize,
} from '@mirvo/domain/labelModel.ts';
import { encodePriceCode } from '@mirvo/domain/priceCode.ts';
import { stretchedBarcode } from '#topics/print/barcodes.ts';
import { block, type Content, type Html, html, trustedHtml } from '#topics/print/html.ts';

export function labelHtml(entry: LabelEntry, options: LabelOptions): Html {
  const { w, h } = LABEL_SIZES[options.size];
  // The bars take about a third of the height, never under 6 mm: 25 mm gives 8.00, and the 100x50
  // label gives 17.00.
  const barHeight = Math.max(6, h * (options.size === '100x50' ? 0.34 : 0.32)).toFixed(2);
  const texts = [
    block('art', entry.articleNo),
    options.showColour && block('col', entry.colour),
    options.showMrp && entry.mrp > 0 && block('mrp', mrpLabelText(entry.mrp)),
  ];
  // The last line holds the barcode's text at the left and the cost at the right, written in the
  // letters of the shop's code word.
  return html`<div class="lb" style="width: ${w}mm; height: ${h}mm">
    ${options.showShop && block('shop', options.shopName)}
    ${block('mid', [block('txt', texts), block('size', shownSize(entry.size))])}
    <div class="bc" style="height: ${barHeight}mm">${stretchedBarcode(entry.barcode)}</div>
    ${block('num', [block('', entry.barcode), block('', encodePriceCode(entry.cost, options.priceCodeWord))])}
  </div>`;
}

export function labelCss({ size }: Pick<LabelOptions, 'size'>): string {
  const { w } = LABEL_SIZES[size];
  // Base sizes are meant for a 50 mm label. The article number's 8.5pt becomes 17.00pt at 100 mm
  // and 6.97pt at 38 mm.
  const factor = w >= 100 ? 2 : w >= 50 ? 1 : 0.82;
  const scaled = (base: number) => (base * factor).toFixed(2);
  return `
    * { box-sizing: border-box; margin: 0; padding: 0; }
    body { font-family: Arial, Helvetica, "Noto Sans", sans-serif; color: #000; print-color-adjust: exact; }
    .lb { overflow: hidden; padding: ${scaled(1)}mm ${scaled(1.5)}mm; line-height: 1.1; white-space: nowrap; }
    .lb { display: flex; flex-direction: column; justify-content: space-between; }
    .shop { font-size: ${scaled(6)}pt; font-weight: 700; text-align: center; flex: none; }
    /* Only at the side: the letters of many scripts reach below their line. */
    .shop, .art, .col, .txt { overflow-x: clip; text-overflow: ellipsis; }
    .mid { display: flex; justify-content: space-between; align-items: center; gap: 1mm; min-height: 0; }
    .txt { min-width: 0; }
    .art { font-size: ${scaled(8.5)}pt; font-weight: 700; }
    .col { font-size: ${scaled(6.5)}pt; }
    .mrp { font-size: ${scaled(8)}pt; font-weight: 700; }
    .size { font-size: ${scaled(19)}pt; font-weight: 700; line-height: 1; flex: none; }
    .set { font-size: ${scaled(6.5)}pt; }
    .bc { width: 100%; min-height: 0; }
    .bc svg { display: block; width: 100%; height: 100%; }
    .num { display: flex; justify-content: space-between; font-size: ${scaled(5.5)}pt; letter-spacing: 0.3px; }`;
}

export function labelPage(styles: string, body: Content, title?: string): string {
  // A browser does not decode entities inside a style element, so escaped quotes, as around "Noto
  // Sans", would break the rule. The styles therefore go in as markup, and text from a record must
  // stay in `body`.
  const head = [title && html`<title>${title}</title>`, trustedHtml(`<style>${styles}</style>`)];
  return html`<!doctype html>
    <html>
      <head>
        <meta charset="utf-8" />
        ${head}
      </head>
      <body>
        ${body}
      </body>
    </html>`.markup;
}

/** What one printed page is: a sticker sheet, or one row of a roll. */
function pageLayout(layout: LabelLayout) {
  const { w, h, sheet } = LABEL_SIZES[layout.size];
  if (sheet) {
    // A sheet of the full 297 mm would spill onto a blank page.
    const css = `width: 210mm; height: 296.5mm; padding: ${sheet.top}mm 0 0 ${sheet.left}mm; display: grid;
      grid-template-columns: repeat(${sheet.cols}, ${w}mm); grid-auto-rows: ${h}mm; column-gap: ${sheet.gapX}mm;`;
    return { name: 'sheet', paper: 'A4', holds: sheet.cols * sheet.rows, css };
  }
  // The row's width includes the gaps between labels: two 50 mm labels with a 3 mm gap make a page
  // 103 mm wide. The flex gap below has to match it.
  const row = rollRowSize(layout);
  const css = `width: ${row.w}mm; height: ${h}mm; display: flex; gap: ${LABEL_GAP_MM}mm;`;
  return { name: 'row', paper: `${row.w}mm ${h}mm`, holds: labelsAcross(layout), css };
}

/** Lays tags that are already drawn out on sheets or a roll. `styles` never holds a value from a record. */
export function layOutLabels(tags: readonly Html[], layout: LabelLayout, styles: string): string {
  const { name, paper, holds, css } = pageLayout(layout);
  // Each group starts a new page. The last one must not break after itself, or the printer would
  // feed an empty page.
  return labelPage(
    `@page { size: ${paper}; margin: 0; }${styles}
    .${name} { ${css} overflow: hidden; break-after: page; }
    .${name}:last-child { break-after: auto; }`,
    inGroupsOf(holds, tags).map((group) => block(name, group)),
    'Labels',
  );
}

/**
 * Copies are expanded before grouping, so the copies of one entry can run over from one page to
 * the next.
 */
export function labelsHtmlDocument(entries: readonly LabelEntry[], options: LabelOptions): string {
  return layOutLabels(
    expandLabelCopies(entries).map((entry) => labelHtml(entry, options)),
    options,
    labelCss(options),
  );
}

/**
 * The frame that shows this is exactly as large as the label, so overflow is hidden to keep scroll
 * bars from covering it.
 */
export function labelPreviewHtml(entry: LabelEntry, options: LabelOptions): string {
  return labelPage(`${labelCss(options)} html { background: #fff; overflow: hidden; }`, labelHtml(entry, options));
}
