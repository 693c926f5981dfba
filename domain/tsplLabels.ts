import { encodeCode128 } from './code128.ts';
import { shownSize } from './footwear.ts';
import {
  expandLabelCopies,
  inGroupsOf,
  LABEL_GAP_MM,
  LABEL_SIZES,
  labelAmount,
  labelsAcross,
  mrpLabelText,
  rollRowSize,
  type LabelEntry,
  type LabelOptions,
} from './labelModel.ts';
import { encodePriceCode } from './priceCode.ts';

const DOTS_PER_MM = 8;
const MARGIN = 8;
/** The room left for a barcode that cannot be encoded. */
const FALLBACK_MODULES = 120;

const dots = (mm: number) => Math.round(mm * DOTS_PER_MM);

/** A quote would end the text and a line break the command, and the printer's own fonts hold only ASCII. */
const clean = (text: string) =>
  text
    .replaceAll('"', "'")
    .replace(/[^ -~]/g, '')
    .trim();

const text = (x: number, y: number, font: string, scale: number, content: string) =>
  `TEXT ${x},${y},"${font}",0,${scale},${scale},"${content}"`;

function tagCommands(entry: LabelEntry, column: number, options: LabelOptions): string[] {
  const { w, h } = LABEL_SIZES[options.size];
  const scale = w >= 100 ? 2 : 1;
  const sizeFont = w < 50 ? { name: '4', charWidth: 24 } : { name: '5', charWidth: 32 * scale };
  const left = column * dots(w + LABEL_GAP_MM) + MARGIN;
  const width = dots(w) - 2 * MARGIN;
  const commands: string[] = [];
  let y = 6;

  function line(font: '1' | '2', content: string): void {
    commands.push(text(left, y, font, scale, content));
    y += font === '1' ? 14 * scale + 2 : 22 * scale;
  }

  const size = clean(shownSize(entry.size));
  const sizeWidth = size.length * sizeFont.charWidth;
  const articleChars = Math.max(6, Math.floor((width - sizeWidth - MARGIN) / (12 * scale)));
  if (options.showShop && options.shopName && !entry.carton)
    line('1', clean(options.shopName).slice(0, Math.floor(width / (8 * scale))));
  if (size) commands.push(text(left + width - sizeWidth, y, sizeFont.name, scale, size));
  line('2', clean(entry.articleNo).slice(0, articleChars));
  if (options.showColour) line('1', clean(entry.colour).slice(0, Math.floor(articleChars * 1.5)));
  if (entry.carton) {
    const { sizes, pairs, totalPairs } = entry.carton;
    const step = Math.floor(width / (sizes.length + 1));
    for (const cells of [
      [...sizes, '='],
      [...pairs, totalPairs],
    ]) {
      commands.push(...cells.map((cell, place) => text(left + place * step, y, '1', scale, clean(String(cell)))));
      y += 14 * scale + 2;
    }
  }
  if (entry.oldMrp) {
    const oldMrp = labelAmount(entry.oldMrp, 'Rs ');
    commands.push(`BAR ${left},${y + 5 * scale},${8 * scale * oldMrp.length},2`);
    line('1', oldMrp);
  }
  if ((options.showMrp || entry.oldMrp) && entry.mrp > 0) line('2', mrpLabelText(entry.mrp, 'Rs '));

  const barcode = clean(entry.barcode);
  const modules = encodeCode128(barcode)?.length ?? FALLBACK_MODULES;
  const bar = Math.max(1, Math.min(scale + 1, Math.floor(width / modules)));
  commands.push(`BARCODE ${left},${y + 2},"128",${Math.max(24, dots(h) - y - 28)},1,0,${bar},${bar},"${barcode}"`);

  const codedCost = clean(encodePriceCode(entry.cost, options.priceCodeWord));
  if (codedCost) commands.push(text(left + width - 8 * codedCost.length, dots(h) - 18, '1', 1, codedCost));
  return commands;
}

/** The commands that a thermal tag printer runs as they are. For rolls only. */
export function buildTsplLabels(entries: readonly LabelEntry[], options: LabelOptions): string {
  const { w, h } = rollRowSize(options);
  const header = [
    `SIZE ${w} mm, ${h} mm`,
    `GAP ${LABEL_GAP_MM} mm, 0 mm`,
    'DIRECTION 1',
    'CODEPAGE 1252',
    'DENSITY 8',
    'SPEED 3',
  ];
  const rows = inGroupsOf(labelsAcross(options), expandLabelCopies(entries)).flatMap((row) => [
    'CLS',
    ...row.flatMap((entry, column) => tagCommands(entry, column, options)),
    'PRINT 1,1',
  ]);
  return [...header, ...rows].map((command) => `${command}\r\n`).join('');
}
