/*
 * Supplies the common frame and tables of the production papers. A builder passes its sections to
 * productionPaper, which puts the shop's header and the title before them and adds the styles that
 * the sections' class names rely on. Sections may be false, which is how a table without rows or
 * an unneeded part drops out.
 */
import { sumOf } from '@mirvo/domain/gst.ts';
import { isThermalPaper } from '@mirvo/domain/print.ts';
import { coloursOf, findCell, type PairCell } from '@mirvo/domain/production.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { block, type Content } from '../html.ts';
import { type Labels, translated } from '../labels.ts';
import { slipDocument, type SlipOptions, type SlipShop, slipShopHeader, slipTitle } from '../slip/slipKit.ts';
import { gridTable } from '../table.ts';
import { PRODUCTION_PRINT_LABELS } from './labels.ts';

export type ProductionLabels = Labels<keyof typeof PRODUCTION_PRINT_LABELS>;

/**
 * These class names are used by the builders and by sectionHeading, so renaming one here means
 * renaming it there. The break rule keeps a heading on the same page as its table.
 */
const STYLES = `
  .heading { font-weight: 700; margin: 10px 0 4px; break-after: avoid; }
  .grid td.day { overflow-wrap: normal; }
  .by-hand td { height: 9mm; width: 20%; vertical-align: middle; }`;

/** Four columns fit a roll only in smaller type. */
const ROLL_STYLES = '.grid { font-size: 0.8em; } .doc .grid :is(th, td) { padding: 1px 2px; }';

interface Sheet extends SlipOptions {
  shop: SlipShop;
  title: string;
  /** The number or name that tells this paper from others of its kind. */
  subject: string;
  /**
   * Passed on to the title; left out, the paper is printed as a valid one.
   */
  cancelled?: boolean;
}

export function productionPaper({ shop, paper, lang, title, subject, cancelled }: Sheet, body: Content): string {
  const head = [
    slipShopHeader(shop, translated(PRODUCTION_PRINT_LABELS.gstin, lang)),
    slipTitle(title, lang, cancelled),
  ];
  return slipDocument(
    paper,
    lang,
    `${title} ${subject}`,
    [head, body],
    STYLES + (isThermalPaper(paper) ? ROLL_STYLES : ''),
  );
}

export const sectionHeading = (text: string) => block('heading', text);

/** A table under its heading, or nothing at all without rows. */
export function tableSection<Row>(heading: string, table: Parameters<typeof gridTable<Row>>[0]): Content {
  // Without rows this is false, and anything given as the table's "under" is dropped too.
  return table.rows.length > 0 && [sectionHeading(heading), gridTable(table)];
}

/**
 * Expects one cell for each colour and size, and a size list that covers all the cells. A size
 * column shows the single cell found, but the totals add up all matching cells, so a quantity
 * whose size has no column would still count in its row's total.
 */
export function colourSizeGridTable(
  sizes: readonly string[],
  cells: readonly PairCell[],
  label: ProductionLabels,
): Content {
  const colours = coloursOf(cells);
  const sum = (counts: (cell: PairCell) => boolean) => sumOf(cells.filter(counts), (cell) => cell.qty) || '';
  // With one colour a total row would repeat the row above it, so it is left out. With Tan 8 × 2,
  // Tan 9 × 3 and Black 9 × 4, the rows end in 5 and 4, size 9 totals 7 and the corner shows 9.
  const total = (counts: (cell: PairCell) => boolean) => (colours.length > 1 ? sum(counts) : undefined);
  return gridTable<string>({
    rows: colours,
    totalLabel: colours.length > 1 && label('total'),
    columns: [
      { head: label('colour'), className: 'b whole', cell: colourLabel },
      ...sizes.map((size) => ({
        head: sizeLabel(size),
        className: 'r',
        cell: (colour: string) => findCell(cells, { colour, size })?.qty || '',
        total: total((cell) => cell.size === size),
      })),
      {
        head: label('total'),
        className: 'r b',
        cell: (colour) => sum((cell) => cell.colour === colour),
        total: total(() => true),
      },
    ],
  });
}
