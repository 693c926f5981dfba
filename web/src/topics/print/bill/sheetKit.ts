/*
 * Holds the building pieces of tax documents on A4 and A5 sheets, together with the styles they
 * rely on. `sheetPage` wraps a finished body with those styles, whose measures depend on the
 * paper, while the other pieces return content or table rows for the caller to arrange. The class
 * names in the pieces must match the selectors in `sheetStyles` or the shared page styles, so
 * rename them together. Money comes in as paise and becomes text only here, and most captions
 * vanish along with a blank value.
 */
import { amountInWordsWholeRupees } from '@mirvo/domain/amountInWords.ts';
import type { BillPrintCustomer, BillPrintOptions, BillPrintSlab } from '@mirvo/domain/api/billPrint.ts';
import type { Paper, PrintLanguage } from '@mirvo/domain/print.ts';
import { stateNamed } from '@mirvo/domain/states.ts';
import { joinDistinctParts, joinTexts, printAmount, printPercent, printRupees } from '../format.ts';
import { block, bold, type Content, html, isBlank, labelled, prefixed } from '../html.ts';
import { htmlPage, pageRule } from '../page.ts';
import { gridTable, type ValueRow, valueTable } from '../table.ts';
import { billLabels, type BillLabelSet } from './billLabels.ts';
import { shopAddress } from './billParts.ts';

/**
 * `logoMm` is the greatest width and height, `totals` the greatest width of the totals column, and
 * `signPx` the room left for signing above the line. The smaller sheet gives the totals a larger
 * share: 40% of the 188 mm between A4 margins is about 75 mm, 46% of the 134 mm on A5 about 62 mm.
 */
const SHEETS = {
  A4: { marginMm: 11, fontPt: 9.6, logoMm: [34, 20], cell: '3px 5px', totals: '40%', qrMm: 28, signPx: 34 },
  A5: { marginMm: 7, fontPt: 8.2, logoMm: [24, 14], cell: '2px 3px', totals: '46%', qrMm: 24, signPx: 22 },
};

/**
 * Any paper other than A5 gets the A4 measures, so the result is never undefined.
 */
export function sheetMeasures(paper: Paper) {
  return SHEETS[paper === 'A5' ? 'A5' : 'A4'];
}

/**
 * Most text sizes are in em and scale with `fontPt`: the shop name at 1.6em is 15.36pt on A4 and
 * 13.12pt on A5. The foot may wrap; the automatic left margin then keeps the totals at the right
 * edge. `htmlPage` inserts this text unescaped, so put only fixed measures into it, never a value
 * from a record.
 */
export function sheetStyles(paper: Paper): string {
  const sheet = sheetMeasures(paper);
  return `
    ${pageRule(paper, sheet.marginMm)}
    body { font-size: ${sheet.fontPt}pt; line-height: 1.38; }
    small, .small { font-size: 0.86em; }
    .grey { color: #444; }
    .end { text-align: right; }
    .head, .meta, .foot, .signs { display: flex; justify-content: space-between; align-items: flex-start; gap: 12px; }
    .fill { flex: 1; min-width: 0; }
    .head { border-bottom: 1.5px solid #000; padding-bottom: 6px; }
    .logo { max-width: ${sheet.logoMm[0]}mm; max-height: ${sheet.logoMm[1]}mm; }
    .shop { font-size: 1.6em; font-weight: 700; line-height: 1.25; }
    .subject { max-width: 38%; }
    .title { font-size: 1.25em; font-weight: 700; }
    .stamp { display: inline-block; border: 2px solid #000; margin-top: 4px; padding: 1px 8px; font-weight: 700; }
    .meta { margin: 7px 0; }
    .facts { max-width: 50%; }
    .number { font-size: 1.1em; }
    .grid > * > tr > * { padding: ${sheet.cell}; }
    .grid th { font-size: 0.9em; }
    .item { width: 40%; overflow-wrap: anywhere; }
    .closing { background: #fafafa; }
    .closing .label { text-align: right; }
    .foot { flex-wrap: wrap; margin: 8px 0 6px; }
    .foot .fill { min-width: min-content; }
    .foot .fill > * { margin-bottom: 5px; }
    .box { border: 1px solid #000; padding: 3px 6px; overflow-wrap: anywhere; }
    .rows td { padding: 0; }
    .rows .r { padding-left: 8px; }
    .slabs { font-size: 0.92em; }
    .slabs th.r { white-space: normal; }
    .words { font-style: italic; }
    .totals { flex: 1 0 min-content; max-width: ${sheet.totals}; margin-left: auto; }
    .totals td { padding-block: 1px; }
    .grand td { font-size: 1.3em; font-weight: 700; border-block: 1.5px solid #000; padding-block: 3px; }
    .saved { margin-top: 4px; }
    .qr { display: flex; justify-content: flex-end; align-items: center; gap: 8px; margin-top: 8px; }
    .qr svg { flex: none; }
    .notice { font-size: 0.86em; margin-top: 3px; break-inside: avoid; }
    .notice + .notice { break-before: avoid; }
    .signs { padding-top: ${sheet.signPx}px; break-before: avoid; }
    .sign { min-width: 36%; border-top: 1px solid #000; padding-top: 2px; text-align: center; }
    .thanks { font-size: 0.9em; margin-top: 8px; text-align: center; }`;
}

/** A tax document on A4 or A5, whose body is made of the pieces of this file. */
export function sheetPage({ paper, lang }: BillPrintOptions, title: string, body: Content): string {
  return htmlPage({ lang, title, styles: sheetStyles(paper), body });
}

interface Subject {
  title: string;
  /** Which copy this is, or the like. */
  subtitle?: Content;
  /**
   * Left out, `null` and `false` all mean that no stamp is printed.
   */
  cancelled?: boolean | null;
}

/**
 * The legal name is printed only when it differs from the shop name. The phone is tested before
 * its symbol is added, since the template string would otherwise turn an absent number into
 * visible text; the separator appears only when both phone and email are there.
 */
export function sheetHead({ shop, logoUrl, lang }: BillPrintOptions, { title, subtitle, cancelled }: Subject): Content {
  const label = billLabels(lang);
  return block('head', [
    logoUrl && html`<img class="logo" src="${logoUrl}" alt="" />`,
    block('fill', [
      block('shop', shop.name),
      block('', shop.legalName !== shop.name && shop.legalName),
      block('', shopAddress(shop)),
      block('', joinTexts(' · ', shop.phone && `☎ ${shop.phone}`, shop.email)),
      block('b', labelled(label('gstin'), shop.gstin)),
    ]),
    block('subject end', [
      block('title', title),
      block('small', subtitle),
      block('stamp', cancelled && label('cancelled')),
    ]),
  ]);
}

/** A caption with its bold value, for the right side of `sheetMeta`. */
export function fact(caption: string, value: Content): Content {
  // Blankness is decided by the value alone: the caption's markup always counts as content, so a
  // plain list of both would leave a caption with nothing after it.
  return block('', prefixed([html`<small class="grey">${caption}</small>`, ' '], bold(value)));
}

/** Who the document is for at the left, and its number, date and other facts at the right. */
export function sheetMeta(
  customer: BillPrintCustomer | null | undefined,
  facts: Content,
  label: BillLabelSet,
): Content {
  // Worked out first because the state is shown only behind a GSTIN; without one the whole line
  // goes. With a GSTIN but no state code, the separator goes along with the state. An empty
  // customer name falls back to the walk-in label just as an absent customer does.
  const gstin = bold(labelled(label('gstin'), customer?.gstin));
  return block('meta', [
    block('fill', [
      block('small grey', label('customer')),
      block('b', customer?.name || label('walkIn')),
      block('', labelled(label('mobile'), customer?.phone)),
      block('', joinDistinctParts(customer?.address, customer?.city)),
      block(
        '',
        gstin && [
          gstin,
          prefixed(' · ', labelled(label('state'), customer?.stateCode && stateNamed(customer.stateCode))),
        ],
      ),
    ]),
    block('facts end', facts),
  ]);
}

/**
 * The names `rows` and `r` tie the table to the `.rows` rules, which remove the cell padding and
 * set the value apart from its caption.
 */
export function amountRows(rows: readonly ValueRow[]): Content {
  return valueTable(rows, { table: 'rows', value: 'r' });
}

/** A frame with a heading; left out when it has no rows. */
export function amountBox(heading: string, rows: readonly ValueRow[], closing?: Content): Content {
  // The table is tested by itself because `block` could not drop the frame: the heading alone
  // would make its content non-blank.
  const table = amountRows(rows);
  return !isBlank(table) && block('box', [block('b', heading), table, closing]);
}

/**
 * Interstate supply shows one IGST column, any other supply CGST and SGST, so a tax is never
 * listed under both schemes. A slab of 500 basis points with 283.80 taxable reads 5%, 283.80,
 * 7.10, 7.10 and then its whole tax. An empty list gives `false`, so not even the headings print.
 */
export function slabTable(slabs: readonly BillPrintSlab[], interState: boolean, label: BillLabelSet): Content {
  const amount = (head: string, field: keyof BillPrintSlab) => ({
    head,
    className: 'r',
    // The type also admits `rateBp` as a field, but a rate of 500 would come out as 5.00 here;
    // pass money fields only.
    cell: (slab: BillPrintSlab) => printAmount(slab[field]),
  });
  return (
    slabs.length > 0 &&
    gridTable({
      className: 'slabs',
      rows: slabs,
      columns: [
        { head: label('gst'), cell: (slab) => printPercent(slab.rateBp) },
        amount(label('taxableValue'), 'taxable'),
        interState && amount(label('igst'), 'igst'),
        !interState && amount(label('cgst'), 'cgst'),
        !interState && amount(label('sgst'), 'sgst'),
        amount(label('tax'), 'gst'),
      ],
    })
  );
}

/**
 * Names just the fields that are read, so a whole bill document can be passed as it is.
 */
type Taxes = Pick<BillPrintSlab, 'taxable' | 'cgst' | 'sgst' | 'igst'> & { interState: boolean };

/**
 * Each part serves both as label key and as field name, and `as const` keeps those literal types
 * so that both lookups compile. With `interState` set and `igst` at 56322 the second row is IGST
 * 563.22; otherwise two rows follow the taxable value.
 */
export function taxRows(taxes: Taxes, label: BillLabelSet): ValueRow[] {
  const parts = taxes.interState ? (['igst'] as const) : (['cgst', 'sgst'] as const);
  return [
    [label('taxableValue'), printAmount(taxes.taxable)],
    ...parts.map((part): ValueRow => [label(part), printAmount(taxes[part])]),
  ];
}

/**
 * The third entry is the row's class, which the `.grand` rule sets larger and between two lines.
 * 389700 paise prints as ₹3,897.00.
 */
export function grandTotalRow(label: string, paise: number): ValueRow {
  return [label, printRupees(paise), 'grand'];
}

/**
 * Words stored with the document win and print as written, whatever `lang` is; only when they are
 * absent or empty is the amount put into words.
 */
export function wordsLine(paise: number, lang: PrintLanguage, written?: string | null): Content {
  const caption = html`<small class="grey">${billLabels(lang)('words')}:</small>`;
  return block('words', [caption, ' ', written || amountInWordsWholeRupees(paise, lang)]);
}

/** Remarks at the left and totals at the right, kept on one page. */
export function sheetFoot(remarks: Content, totals: Content): Content {
  // The left side is a plain `div` and not a `block`, so the column stays in place even when there
  // are no remarks.
  return block('foot keep', [html`<div class="fill">${remarks}</div>`, block('totals', totals)]);
}

/** A line of small print under a bold caption. */
export function notice(caption: string, text: Content): Content {
  // A `null` or empty text takes the caption with it, so callers can pass optional shop settings
  // directly.
  return block('notice', prefixed([bold(`${caption}:`), ' '], text));
}

/**
 * `??` replaces only an absent `otherSide` with the customer's label. An empty string is kept, and
 * being blank it removes the left signature.
 */
export function sheetSignatures({ shop, lang }: BillPrintOptions, otherSide?: string): Content {
  const label = billLabels(lang);
  return block('signs keep', [
    block('sign', otherSide ?? label('customerSign')),
    block('sign', [`${label('forShop')} ${shop.name}`, block('small', label('signatory'))]),
  ]);
}
