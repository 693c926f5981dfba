/*
 * Turns a finished report into a spreadsheet. Each table becomes one sheet, whose cells
 * `sheetValue` words for a reader: codes get their labels, and size counts become one line of
 * text. It works on the answer of `runReport`, so columns hidden from this person are already
 * gone.
 */
import { activitySentence } from '@mirvo/domain/activity/activitySentence.ts';
import type { ReportColumn, ReportResult, ReportRow, ReportTableData } from '@mirvo/domain/api/reports.ts';
import { formatDate } from '@mirvo/domain/dates.ts';
import { sizeEntries } from '@mirvo/domain/reports.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { spreadsheetAnswer, type Sheet, type SheetValue } from '#core/spreadsheet.ts';
import { codeLabel, englishWords } from './texts.ts';

function sheetValue({ key, type }: ReportColumn, row: ReportRow): SheetValue {
  const value = row[key];
  // The row carries the note as a code with parameters, which is worded here; the plain text goes
  // along as a further argument.
  if (key === 'note' && row.noteCode)
    return activitySentence(
      englishWords,
      'stockMove',
      row.noteCode,
      row.noteParams,
      typeof value === 'string' ? value : null,
    );
  if (typeof value === 'number') return value;
  if (typeof value === 'boolean') return value ? 'Yes' : 'No';
  if (typeof value === 'string') return type === 'enum' ? codeLabel(key, value) : value;
  if (Array.isArray(value)) return value.map((code) => codeLabel(key, String(code))).join(', ');
  if (typeof value !== 'object' || value === null) return null;
  // Sizes with a count of 0 are left out: 2 of size 7, none of 8 and 1 of 9 read "7: 2  9: 1".
  return sizeEntries<unknown>({ ...value })
    .filter(([, count]) => count !== 0)
    .map(([size, count]) => `${size}: ${String(count)}`)
    .join('  ');
}

function sheetOf(name: string, heading: string[], { columns, rows, totals }: ReportTableData): Sheet {
  const cells = (row: ReportRow) => columns.map((column) => sheetValue(column, row));
  const sums = totals ? cells(totals) : [];
  // The word Total fills the first cell only if no sum stands there. A table whose sums are all
  // empty gets no totals row.
  const totalsRow = sums.some((sum) => sum != null) ? sums.with(0, sums[0] ?? 'Total') : undefined;
  return { name, heading, columns, rows: rows.map(cells), totals: totalsRow };
}

/** A report's answer as an Excel file: a sheet for its table, and one for each section. */
export function reportSpreadsheet(shop: ShopContext, report: ReportResult & { title: string }, fileName: string) {
  const { title, from, to, asOf, sections } = report;
  const period = from ? `${formatDate(from)} – ${formatDate(to)}` : `As on ${formatDate(asOf)}`;
  const heading = (subject: string) => [shop.profile.name, subject, period];
  return spreadsheetAnswer(fileName, [
    sheetOf(title, heading(title), report),
    ...sections.map((section) => sheetOf(section.key, heading(section.title), section)),
  ]);
}
