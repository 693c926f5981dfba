/*
 * Turns report data that is already formatted into an A4 page and prints it. buildReportHtml uses
 * the widest table to choose orientation and type size for the whole document, then sets heading,
 * cards, tables and footer in that order, with reportTable preparing each block for gridTable.
 * Headers, numeric flags, cells and totals are matched by index, so they must share one column
 * order.
 */
import { block, html } from './html.ts';
import { htmlPage } from './page.ts';
import { printDocument } from './printService.ts';
import { gridTable } from './table.ts';

export interface ReportTableBlock {
  title?: string | null;
  /**
   * The number of headers sets the number of columns; cells beyond it in a row are not printed.
   */
  headers: readonly string[];
  /** One flag per column: a numeric column is right-aligned and never wrapped. */
  numeric: readonly boolean[];
  rows: readonly (readonly string[])[];
  totals?: readonly string[] | null;
}

/** What a screen shows, as an A4 document. The screen has formatted every text already. */
export interface ReportDocument {
  lang?: string;
  title: string;
  shopName: string;
  shopLine?: string | null;
  period?: string | null;
  cards?: readonly { label: string; value: string }[];
  tables: readonly ReportTableBlock[];
  footer?: string | null;
}

/**
 * Eight columns print in portrait; a ninth in one table turns the whole document to landscape.
 */
const MOST_COLUMNS_IN_PORTRAIT = 8;
/**
 * Twelve columns print at 9pt, thirteen at 7.5pt.
 */
const MOST_COLUMNS_AT_FULL_SIZE = 12;

function reportStyles(columns: number): string {
  return `
    @page { size: A4 ${columns > MOST_COLUMNS_IN_PORTRAIT ? 'landscape' : 'portrait'}; margin: 10mm; }
    body { font-size: ${columns > MOST_COLUMNS_AT_FULL_SIZE ? 7.5 : 9}pt; line-height: 1.3; }
    .head { display: flex; justify-content: space-between; align-items: flex-end; gap: 16px;
      border-bottom: 1.5px solid #000; padding-bottom: 6px; margin-bottom: 8px; }
    .shop { font-size: 1.5em; font-weight: 700; }
    .subject { text-align: right; }
    .title { font-size: 1.3em; font-weight: 700; }
    .sub { font-size: 0.9em; }
    .cards { display: flex; flex-wrap: wrap; gap: 6px 12px; margin-bottom: 10px; }
    .card { min-width: 22%; }
    .figure { font-size: 1.15em; font-weight: 700; }
    .caption { font-size: 1.1em; font-weight: 700; margin: 10px 0 4px; break-after: avoid; }
    .grid { margin-bottom: 8px; }
    .grid th, .grid td { border-color: #999; padding: 2px 4px; }
    td { white-space: pre-wrap; }
    td.whole { white-space: pre; }
    th:is(.r, .whole) { white-space: normal; }
    .closing { background: #fafafa; }
    .footer { font-size: 0.85em; color: #444; margin-top: 8px; }`;
}

/** Dates, sizes and the numbers of bills, none of which is longer. In two lines they are hard to read. */
const isShort = (text = '') => text.length <= 18 && /\d|^.?$/.test(text);

function reportTable({ title, headers, numeric, rows, totals }: ReportTableBlock) {
  // A text column is kept on one line only if every cell is short: up to 18 characters with a
  // digit among them, or at most one character. '07 Apr 2026' qualifies and 'Brown' does not, so
  // one such cell lets the column wrap. A missing cell counts as empty and therefore short. When
  // totals are given, a missing one becomes '' so that the closing row keeps a cell for each
  // column.
  const columns = headers.map((head, index) => ({
    head,
    className: numeric[index] ? 'r' : rows.every((row) => isShort(row[index])) ? 'whole' : '',
    cell: (row: readonly string[]) => row[index],
    total: totals ? (totals[index] ?? '') : undefined,
  }));
  return [block('caption', title), gridTable({ columns, rows })];
}

/**
 * The 0 in Math.max covers a report without tables, where the result would otherwise be -Infinity.
 */
export function buildReportHtml(report: ReportDocument): string {
  const cards = report.cards?.map(({ label, value }) => block('card', [label, block('figure', value)]));
  return htmlPage({
    lang: report.lang ?? 'en',
    title: report.title,
    styles: reportStyles(Math.max(0, ...report.tables.map((table) => table.headers.length))),
    body: [
      block('head', [
        html`<div>${block('shop', report.shopName)}${block('sub', report.shopLine)}</div>`,
        block('subject', [block('title', report.title), block('sub', report.period)]),
      ]),
      block('cards', cards),
      report.tables.map(reportTable),
      block('footer', report.footer),
    ],
  });
}

export function printTableReport(report: ReportDocument): Promise<void> {
  return printDocument(buildReportHtml(report), { paper: 'A4' });
}
