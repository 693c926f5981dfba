import type { BillPrintOptions, BillPrintSlab } from '@mirvo/domain/api/billPrint.ts';
import type { Paper } from '@mirvo/domain/print.ts';
import { printAmount, printPercent } from '../format.ts';
import { block, bold, type Content, html, labelled, prefixed } from '../html.ts';
import { htmlPage, pageRule } from '../page.ts';
import { filledRows, type ValueRow } from '../table.ts';
import { billLabels, type BillLabelSet } from './billLabels.ts';
import { shopAddress } from './billParts.ts';

const ROLLS = {
  THERMAL80: { blockMm: 74, fontPt: 9, qrMm: 30 },
  THERMAL58: { blockMm: 52, fontPt: 8, qrMm: 26 },
};

export function rollMeasures(paper: Paper) {
  return ROLLS[paper === 'THERMAL58' ? 'THERMAL58' : 'THERMAL80'];
}

/** A value that does not fit beside its label moves under it whole; only one wider than the roll is broken. */
function rollStyles(paper: Paper): string {
  const roll = rollMeasures(paper);
  return `
    ${pageRule(paper, 2)}
    body { width: ${roll.blockMm}mm; margin: 0 auto; font-size: ${roll.fontPt}pt; line-height: 1.35; }
    .small { font-size: 0.88em; }
    .logo { max-width: 60%; max-height: 16mm; }
    .shop { font-size: 1.4em; font-weight: 700; }
    .title, .grand { border-block: 1px solid #000; margin: 4px 0; padding: 2px 0; font-weight: 700; }
    .grand { font-size: 1.35em; }
    .rule { border-top: 1px dashed #000; margin: 4px 0; }
    .row { display: flex; flex-wrap: wrap; column-gap: 6px; }
    .row > * { max-width: 100%; }
    .row > :first-child { flex: 1 1 0; }
    .row > :last-child { margin-left: auto; text-align: right; }
    .line + .line { margin-top: 3px; }
    .spaced { margin-top: 5px; }`;
}

/** A tax document on a thermal roll, whose body is made of the pieces of this file. */
export function rollPage({ paper, lang }: BillPrintOptions, title: string, body: Content): string {
  return htmlPage({ lang, title, styles: rollStyles(paper), body });
}

export function rollHead(
  { shop, logoUrl, lang }: BillPrintOptions,
  title: string,
  cancelled?: boolean | null,
): Content {
  const label = billLabels(lang);
  return block('c', [
    logoUrl && html`<img class="logo" src="${logoUrl}" alt="" />`,
    block('shop', shop.name),
    block('small', shopAddress(shop)),
    block('small', prefixed('☎ ', shop.phone)),
    block('small', labelled(label('gstin'), shop.gstin)),
    block('title', title),
    block('b', cancelled && `*** ${label('cancelled')} ***`),
  ]);
}

/** Labels at the left and values at the right; rows without a value are left out. */
export function rollRows(rows: readonly ValueRow[]): Content {
  return filledRows(rows).map(([label, value, className = '']) =>
    block(`row ${className}`, html`<span>${label}</span><span>${value}</span>`),
  );
}

/** The content under a dashed rule; without content there is no rule either. */
export function ruledOff(content: Content): Content {
  return prefixed(html`<div class="rule"></div>`, content);
}

/** One pair on the roll: what it is, its arithmetic beside its total, and its notes. */
export function rollLine(heading: Content, arithmetic: Content, paise: number, notes?: Content): Content {
  return block('line keep', [
    block('b', heading),
    rollRows([[arithmetic, bold(printAmount(paise))]]),
    block('small', notes),
  ]);
}

export function rollSlabs(slabs: readonly BillPrintSlab[], interState: boolean, label: BillLabelSet): Content {
  const rows = slabs.map((slab): ValueRow => {
    const part = (name: 'cgst' | 'sgst' | 'igst') => `${label(name)} ${printAmount(slab[name])}`;
    const taxable = html`<span class="whole">${printPercent(slab.rateBp)} : ${printAmount(slab.taxable)}</span>`;
    return [taxable, interState ? part('igst') : `${part('cgst')} + ${part('sgst')}`, 'small'];
  });
  return ruledOff(prefixed(block('small b', label('gstSummary')), rollRows(rows)));
}

export function rollExchangePolicy({ exchangePolicy, lang }: BillPrintOptions): Content {
  return ruledOff(block('small', prefixed([bold(`${billLabels(lang)('exchangePolicy')}:`), ' '], exchangePolicy)));
}
