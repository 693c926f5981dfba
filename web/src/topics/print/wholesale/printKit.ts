/*
 * Holds the page style and the building blocks that the wholesale documents share. A builder first
 * gets its options from the shop, then makes its body out of the party block, the size grid and
 * the transport box, and at last wraps the body in a page. The page style depends on the paper and
 * on a column count that the builder gives, because the finished body is not measured. The grid
 * takes its size columns from the data, so the same code serves any range of sizes.
 */
import type { BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import type { ShopAnswer } from '@mirvo/domain/api/shop.ts';
import type {
  DocumentParty,
  GroupedLines,
  TransportDetails,
  WholesaleLineGroup,
} from '@mirvo/domain/api/wholesale/bills.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { billPrintLanguage } from '@mirvo/domain/print.ts';
import { stateNamed } from '@mirvo/domain/states.ts';
import { readLineNote } from '@mirvo/domain/wholesale.ts';
import { fact, sheetStyles } from '../bill/sheetKit.ts';
import { billPrintOptions } from '../billOptions.ts';
import { joinDistinctParts, joinTexts, printAmount, printDate, printRupees } from '../format.ts';
import { block, bold, html, labelled, type Content } from '../html.ts';
import { htmlPage } from '../page.ts';
import { sizeCellLabel } from '../slip/groupsTable.ts';
import { filledRows, gridTable, SERIAL_COLUMN } from '../table.ts';
import type { WholesaleLabels } from './printLabels.ts';

export type WholesalePaper = 'A4' | 'A5';

export interface WholesalePrintOptions extends BillPrintOptions {
  paper: WholesalePaper;
}

/**
 * A language given by the caller wins over the one in the shop's bill options; null, undefined and
 * an empty string all leave the shop's choice in place.
 */
export function wholesalePrintOptions(
  shop: ShopAnswer,
  paper: WholesalePaper,
  language?: string | null,
): WholesalePrintOptions {
  const options = billPrintOptions(shop, paper);
  // The spread must come first so that the fields after it replace its values. The email is
  // cleared in a copy of the shop, which leaves the object from `billPrintOptions` as it was.
  return {
    ...options,
    paper,
    lang: language ? billPrintLanguage(language) : options.lang,
    shop: { ...options.shop, email: null },
  };
}

/** `tight` and `landscape` are the most columns that fit without narrowing the cells, and without turning the page. */
const MEASURES = {
  A4: {
    marginMm: 10,
    fontPt: 9.2,
    logoMm: [32, 19],
    articleMm: 30,
    tileMm: 28,
    totals: '38%',
    tight: 12,
    landscape: 16,
  },
  A5: { marginMm: 7, fontPt: 7.6, logoMm: [22, 13], articleMm: 20, tileMm: 22, totals: '44%', tight: 7, landscape: 9 },
};

/** The sheet of the counter's bill, made denser and given a grid of sizes. */
function wholesalePrintStyle(paper: WholesalePaper, columnCount: number): string {
  const sheet = MEASURES[paper];
  // Both limits are the last count that still fits. On A4 the cells narrow from 13 columns and the
  // page turns from 17; on A5 that happens from 8 and from 10. After the six fixed columns, A4 has
  // room for 6 sizes at full width and 10 upright.
  const tight = columnCount > sheet.tight;
  // The shared sheet style must stay first, because the rules below replace equally specific ones
  // only by coming later.
  return `${sheetStyles(paper)}
    @page { size: ${paper}${columnCount > sheet.landscape ? ' landscape' : ''}; margin: ${sheet.marginMm}mm; }
    body { font-size: ${sheet.fontPt}pt; line-height: 1.35; }
    .logo { max-width: ${sheet.logoMm[0]}mm; max-height: ${sheet.logoMm[1]}mm; }
    .grid > * > tr > * { padding: ${tight || paper === 'A5' ? '2px' : '3px 4px'}; }
    .grid th.r { white-space: normal; }
    .article { min-width: ${sheet.articleMm}mm; overflow-wrap: anywhere; }
    .size { text-align: center; white-space: nowrap; ${tight ? 'font-size: 0.9em; min-width: 5mm; width: 6mm;' : 'min-width: 7mm; width: 9mm;'} }
    .closing { background: #f2f2f2; }
    .foot { break-inside: auto; margin: 7px 0 0; }
    .signs { font-size: 0.9em; }
    .box, .totals { break-inside: avoid; }
    .totals { max-width: ${sheet.totals}; }
    .two { display: grid; grid-template-columns: 1fr 1fr; column-gap: 12px; }
    .pair { display: flex; justify-content: space-between; gap: 8px; }
    .pair .grey { flex: none; }
    .pair b { text-align: right; }
    .heading { font-size: 1.05em; font-weight: 700; margin: 9px 0 3px; break-after: avoid; }
    .tick { display: inline-block; width: 3.2mm; height: 3.2mm; border: 1px solid #000; }
    .tiles { display: flex; flex-wrap: wrap; gap: 4px; margin: 4px 0; break-inside: avoid; }
    .tile { break-before: avoid; flex: 1; min-width: ${sheet.tileMm}mm; border: 1px solid #000; padding: 2px 6px; }`;
}

/**
 * `columnCount` has to match the widest table in `body`. A count that is too low leaves wide cells
 * on an upright page, and the table may run past its edge.
 */
export function wrapPrintDocument(
  { paper, lang }: WholesalePrintOptions,
  title: string,
  columnCount: number,
  body: Content,
): string {
  return htmlPage({ lang, title, styles: wholesalePrintStyle(paper, columnCount), body });
}

/** A document's number or balance, which stands out among its facts. */
export const mainFact = (caption: string, value: string) =>
  fact(caption, html`<span class="number whole">${value}</span>`);

/** Whom the document is for at the left, and its facts at the right. */
export function metaRow(caption: string, name: string | undefined, lines: Content[], facts: Content): Content {
  // Each entry of `lines` gets a block of its own, so the caller decides what stands together on
  // one line.
  return block('meta', [
    block('fill', [block('small grey', caption), block('b', name), lines.map((line) => block('', line))]),
    block('facts end', facts),
  ]);
}

export function partyBlock(label: WholesaleLabels, party: DocumentParty, facts: Content): Content {
  // The state is looked up only when the party has a code; otherwise the empty value goes to
  // `labelled` as it is.
  const lines = [
    joinDistinctParts(party.address, party.city),
    labelled(label('mobile'), party.phone),
    bold(labelled(label('gstin'), party.gstin)),
    labelled(label('state'), party.stateCode && stateNamed(party.stateCode)),
  ];
  return metaRow(label('party'), party.name, lines, facts);
}

/**
 * Asks only for the two fields it prints, so items of a pick list and grouped lines both fit. The
 * smaller line below comes from the caller, as the two tables describe an article differently.
 */
export const articleCell = ({ articleNo, colour }: { articleNo: string; colour: string }, sub: string): Content => [
  bold(articleNo),
  ` ${colour}`,
  block('small grey', sub),
];

/**
 * A note may be the record of a pack or free text. A pack is put into words in the print language,
 * so 3 sets read as the word for a set, then 3 × and the ratio. A note of no known pack is printed
 * just as it was written.
 */
function printLineNote(label: WholesaleLabels, text: string): string {
  const note = readLineNote(text);
  if (note.pack === 'SET') return `${label('set')} ${note.sets} × ${note.ratio}`;
  if (note.pack === 'CARTON') return `${label('carton')} ${note.code}`;
  return note.pack === 'LOT' ? label('lot') : text;
}

/** The columns of `sizeGridTable` besides the sizes. */
export const FIXED_COLUMNS = 6;

/**
 * Expects lines already grouped, with pairs stored by size in each group. The columns follow
 * `sizeColumns`, so a size missing from that list would not be shown, though its pairs still count
 * in the group's own total.
 */
export function sizeGridTable(label: WholesaleLabels, { sizeColumns, groups }: GroupedLines, under: Content): Content {
  const sum = (figure: (group: WholesaleLineGroup) => number) => sumOf(groups, figure);
  // The name and all the notes share the small line under the article.
  const described = ({ name, notes }: WholesaleLineGroup) =>
    joinTexts(' · ', name, ...notes.map((note) => printLineNote(label, note)));
  // The HSN column appears only if some group has a code. `FIXED_COLUMNS` counts it in any case,
  // so without it the page style is chosen for one column more than the table has.
  return gridTable({
    rows: groups,
    under,
    totalLabel: label('totalPairs'),
    columns: [
      SERIAL_COLUMN,
      {
        head: `${label('article')} / ${label('colour')}`,
        className: 'article',
        cell: (group) => articleCell(group, described(group)),
      },
      groups.some((group) => group.hsn) && { head: label('hsn'), className: 'c', cell: (group) => group.hsn },
      ...sizeColumns.map((size) => ({
        head: sizeCellLabel(size),
        className: 'size b',
        // No pairs and zero pairs both leave the cell blank, which makes the sizes that were sold
        // easy to find. The total below follows the same rule.
        cell: (group: WholesaleLineGroup) => group.sizes[size] || null,
        total: sum((group) => group.sizes[size] ?? 0) || null,
      })),
      { head: label('pairs'), className: 'r b', cell: (group) => group.pairs, total: sum((group) => group.pairs) },
      { head: label('rate'), className: 'r', cell: (group) => printAmount(group.rate) },
      {
        head: label('amount'),
        className: 'r b',
        // Amounts are added up as numbers and formatted afterwards; the formatted texts could not
        // be summed.
        cell: (group) => printAmount(group.amount),
        total: printAmount(sum((group) => group.amount)),
      },
    ],
  });
}

/**
 * `packedCartons` stands in only when the transport details have no carton count. A recorded 0 is
 * kept, and then leaves the row without a value even if cartons were packed.
 */
export function transportBox(
  label: WholesaleLabels,
  transport: TransportDetails | null | undefined,
  packedCartons = 0,
): Content {
  // The empty object lets a document without transport details go through the same rows.
  const { transporter, lrNo, lrDate, cartons, bundles, freight, freightAmount, vehicleNo, destination, ewayBillNo } =
    transport ?? {};
  // Any freight term other than `PAID` reads as still to pay. Without a term the whole freight row
  // has no value, even if there is an amount.
  const terms = freight && label(freight === 'PAID' ? 'paid' : 'toPay');
  const rows = filledRows([
    [label('transporter'), transporter],
    [label('lrNo'), lrNo],
    [label('lrDate'), printDate(lrDate)],
    [label('cartons'), (cartons ?? packedCartons) || null],
    [label('bundles'), bundles || null],
    [label('freight'), terms && joinTexts(' ', terms, printRupees(freightAmount || null))],
    [label('vehicle'), vehicleNo],
    [label('destination'), destination],
    [label('ewayNo'), ewayBillNo],
  ]).map(([caption, value]) => block('pair', [block('small grey', caption), bold(value)]));
  // The box is left out when no row has a value. Packed cartons alone are enough to show it.
  return rows.length > 0 && block('box', [block('b', label('transport')), block('two', rows)]);
}

/**
 * The amounts are in paise. Zero is printed as an amount here, unlike in the tables that turn it
 * into null.
 */
export const tiles = (amounts: [caption: string, paise: number][]): Content =>
  block(
    'tiles',
    amounts.map(([caption, paise]) => block('tile', [caption, block('b', printAmount(paise))])),
  );
