/*
 * Prints the goods table shared by papers that list articles by colour, with a small table of
 * sizes and quantities inside each row. The caller supplies the groups, the labels, the totals and
 * the content that goes under the table. Whether money appears at all follows from the total
 * amount it passes. The size helpers are exported so that a plain text version can list the same
 * sizes in the same way.
 */
import { joinTexts, printRupees } from '../format.ts';
import { bold, type Content, type Html, html, LINE_BREAK } from '../html.ts';
import type { Labels } from '../labels.ts';
import { gridTable, SERIAL_COLUMN } from '../table.ts';

/** One article and colour of a paper that lists goods. */
export interface PrintedGroup {
  articleNo: string;
  name: string;
  brand?: string | null;
  colour: string;
  sizes: readonly string[];
  /**
   * Pairs for each size, keyed by the same strings as in `sizes`. A size may be absent, which
   * counts as zero.
   */
  qty: Record<string, number>;
  pairs: number;
  rate?: number | null;
  amount?: number | null;
}

type GroupLabels = Labels<'article' | 'colour' | 'sizes' | 'pairs' | 'rate' | 'amount' | 'total'>;

/** Give these to `slipDocument` wherever `groupsTableHtml` is used. */
export const SIZE_TABLE_CSS = `
  .sz { width: auto; }
  .grid .sz td { border: 1px solid #777; padding: 1px 4px; text-align: center; min-width: 6.5mm; font-size: 0.92em; white-space: nowrap; }
  .sz .h td { background: #f2f2f2; font-weight: 700; }
  .goods > thead th:first-child { width: 7mm; }
  .goods > tbody > tr > td { overflow-wrap: break-word; }
  .goods .label { text-align: right; }`;

/**
 * FREE is shown as a dash, in the printed cells as well as in the text message.
 */
export const sizeCellLabel = (size: string): string => (size === 'FREE' ? '–' : size);

/**
 * Keeps the order of `sizes` and drops those without pairs. With sizes 6, 7 and FREE and
 * quantities of 2 for 7 and 3 for FREE, it gives 7 and FREE. A quantity whose size is not in
 * `sizes` is not listed.
 */
export const filledSizes = ({ sizes, qty }: PrintedGroup): string[] => sizes.filter((size) => (qty[size] ?? 0) > 0);

/** A longer run is folded, so that it leaves room for the other columns. */
const SIZES_IN_A_ROW = 10;

function sizeTable(group: PrintedGroup): Html {
  const sizes = filledSizes(group);
  const rows: Html[] = [];
  // Each pass adds a row of sizes and a row of quantities below it. With 23 filled sizes the runs
  // hold 10, 10 and 3.
  for (let from = 0; from < sizes.length; from += SIZES_IN_A_ROW) {
    const run = sizes.slice(from, from + SIZES_IN_A_ROW);
    rows.push(
      html`<tr class="h">
          ${run.map((size) => html`<td>${sizeCellLabel(size)}</td>`)}
        </tr>
        <tr>
          ${run.map((size) => html`<td>${group.qty[size]}</td>`)}
        </tr>`,
    );
  }
  return html`<table class="sz">
    ${rows}
  </table>`;
}

/**
 * Totals for the foot of the table. They are printed as passed, not summed from the groups.
 */
interface Sum {
  pairs: number;
  /** Without it, the table shows no money. */
  amount?: number | null;
}

export function groupsTableHtml(
  groups: readonly PrintedGroup[],
  label: GroupLabels,
  { pairs, amount }: Sum,
  under: Content,
): Html {
  // Tests for null and not for falsiness, so a total of 0 keeps the money columns. Rate and amount
  // go together: without a total, neither is printed, even if the groups carry them.
  const money = amount != null;
  return gridTable<PrintedGroup>({
    className: 'goods',
    rows: groups,
    under,
    totalLabel: label('total'),
    columns: [
      SERIAL_COLUMN,
      {
        head: label('article'),
        cell: (group) => [bold(group.articleNo), LINE_BREAK, joinTexts(' · ', group.name, group.brand)],
      },
      { head: label('colour'), cell: (group) => group.colour },
      { head: label('sizes'), cell: sizeTable },
      { head: label('pairs'), className: 'r b', cell: (group) => group.pairs, total: pairs },
      money && { head: label('rate'), className: 'r', cell: (group) => printRupees(group.rate) },
      money && {
        head: label('amount'),
        className: 'r',
        cell: (group) => printRupees(group.amount),
        total: printRupees(amount),
      },
    ],
  });
}
