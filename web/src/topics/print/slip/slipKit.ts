import { isThermalPaper, type Paper, type PrintLanguage } from '@mirvo/domain/print.ts';
import { joinTexts } from '../format.ts';
import { block, type Content, html, labelled, prefixed } from '../html.ts';
import { translated } from '../labels.ts';
import { htmlPage, pageRule } from '../page.ts';
import { type ValueRow, valueTable } from '../table.ts';
import { SLIP_LABELS } from './slipLabels.ts';

export interface SlipOptions {
  paper: Paper;
  lang: PrintLanguage;
}

export interface SlipShop {
  name: string;
  legalName?: string | null;
  address?: string | null;
  city?: string | null;
  state?: string | null;
  phone?: string | null;
  gstin?: string | null;
}

const SLIPS = {
  THERMAL58: { marginMm: 2, fontPt: 8.5, width: '52mm' },
  THERMAL80: { marginMm: 2, fontPt: 9.5, width: '74mm' },
  A5: { marginMm: 8, fontPt: 9.5, width: '100%' },
  A4: { marginMm: 12, fontPt: 10.5, width: '100%' },
};

/** At full size a word as plain as "customer" is wider than its column on the narrow roll, and "cash" breaks the next. */
const NARROW_TAMIL = ':lang(ta) :is(.k, .sig) { font-size: 0.8em; } :lang(ta) .grid { font-size: 0.9em; }';

function slipStyles(paper: Paper): string {
  const { marginMm, fontPt, width } = SLIPS[paper];
  const roll = isThermalPaper(paper);
  return `
    ${pageRule(paper, marginMm)}
    body { font-size: ${fontPt}pt; line-height: 1.4; }
    .doc { width: ${width}; margin: 0 auto; }
    .hdr { text-align: center; border-bottom: 1px solid #000; padding-bottom: 4px; margin-bottom: 6px; }
    .shop { font-size: 1.45em; font-weight: 700; }
    .sub { font-size: 0.9em; }
    .title { text-align: center; font-weight: 700; font-size: 1.15em; margin: 6px 0; }
    .stamp { width: fit-content; margin: 4px auto; border: 2px solid #000; padding: 1px 8px; font-weight: 700; }
    .barcode { text-align: center; margin: 4px 0 6px; }
    .kv td { padding: 2px 0; overflow-wrap: anywhere; }
    .kv .k { width: ${roll ? 42 : 32}%; padding-right: 4px; color: #222; overflow-wrap: normal; }
    .sides { display: grid; grid-template-columns: 55fr 45fr; gap: 12px; align-items: start; margin-bottom: 8px; }
    .grid { margin-top: 6px; }
    .grid > * > tr > * { padding: ${roll ? '2px 3px' : '3px 5px'}; }
    .grid td { overflow-wrap: anywhere; }
    .grid .name { min-width: 6em; }
    .tot tr, .words, .note, .sig, .foot { break-before: avoid; }
    .tot { margin-top: 6px; }
    .words { margin-top: 4px; font-style: italic; }
    .note { margin-top: 6px; font-size: 0.9em; break-inside: avoid; }
    .sig { display: flex; justify-content: space-between; gap: 8px; padding-top: ${roll ? 26 : 42}px; font-size: 0.9em; }
    .sig > div { flex: 0 1 auto; min-width: 40%; border-top: 1px solid #000; padding-top: 2px; text-align: center; }
    .foot { text-align: center; font-size: 0.85em; margin-top: 8px; }
    ${paper === 'THERMAL58' ? NARROW_TAMIL : ''}`;
}

/** A complete page around a body made of this file's pieces, `gridTable` and the classes of `slipStyles`. */
export function slipDocument(paper: Paper, lang: PrintLanguage, title: string, body: Content, moreStyles = ''): string {
  return htmlPage({ lang, title, styles: slipStyles(paper) + moreStyles, body: block('doc', body) });
}

export function slipShopHeader(shop: SlipShop, gstinLabel: string): Content {
  return block('hdr', [
    block('shop', shop.name),
    block('sub', joinTexts(', ', shop.address, shop.city, shop.state)),
    block('sub', prefixed('☎ ', shop.phone)),
    block('sub', labelled(gstinLabel, shop.gstin)),
  ]);
}

/** The paper's name, marked if what it tells of no longer stands. */
export function slipTitle(title: string, lang: PrintLanguage, cancelled: boolean | undefined): Content {
  return [block('title', title), block('stamp', cancelled && translated(SLIP_LABELS.cancelled, lang))];
}

/** Facts with their values in bold; those without a value are left out. */
export function slipKeyValueTable(rows: readonly ValueRow[]): Content {
  return valueTable(rows, { table: 'kv', label: 'k', value: 'b' });
}

/** Amounts at the right edge; those without a value are left out. */
export function slipTotals(rows: readonly ValueRow[]): Content {
  return valueTable(rows, { table: 'kv tot', value: 'r' });
}

/** "Label: text" in smaller type, or nothing without a text. */
export function slipNote(label: string, text: Content): Content {
  return block('note', labelled(label, text));
}

/** A line to sign on for each caption. */
export function slipSignatures(...captions: string[]): Content {
  return block(
    'sig keep',
    captions.map((caption) => block('', caption)),
  );
}

/** A caption with the name of who signs, when that is known. */
export function signedBy(caption: string, name: string | null | undefined): string {
  return name ? `${caption} (${name})` : caption;
}

/** Two blocks side by side on a sheet: who the paper is for, and its own facts. */
export function slipSides(left: Content, right: Content): Content {
  return block(
    'sides',
    [left, right].map((side) => html`<div>${side}</div>`),
  );
}
