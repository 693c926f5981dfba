/*
 * Turns raw report values into display text, and into the link a cell may carry.
 * `formatReportCell` first handles notes that need special wording, then picks a formatter by the
 * column's type; for text columns that formatter looks for a translation by the column's key.
 * Values that give no text become a dash.
 */
import type { ReportColumn, ReportLinkTarget, ReportRow } from '@mirvo/domain/api/reports.ts';
import { formatCount, formatMilliQty, formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { numberOrZero, sizeEntries, type ColumnType } from '@mirvo/domain/reports.ts';
import { t, tStandard } from '#platform/messages.ts';
import { plainText } from '#platform/plainText.ts';
import { isRecord } from '#platform/record.ts';
import { composeActivityText } from '#topics/activity/activityText.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { formatDate, formatMonthYear } from '#ui/format.ts';
import { expenseHeadLabel, expenseNote } from './expenses.ts';
import { reportEnumLabel, reportSizeLabel } from './labels.ts';

/**
 * 0 and false are not empty, so they are written as '0' and 'No'.
 */
export const isEmptyCell = (value: unknown) => value == null || value === '';

export function sizeCounts(value: unknown): [size: string, count: number][] {
  return isRecord(value) ? sizeEntries(value).map(([size, count]) => [size, numberOrZero(count)]) : [];
}

/** Columns whose texts are the same in every shop's books, whatever its language, until the shop renames them. */
const STANDARD_TEXTS: Record<string, (text: string) => string> = {
  // Expense heads and footwear categories share this key: 'Tea & snacks' gets its label as a head,
  // while 'Sandals' passes through to the footwear names.
  category: (name) => tStandard('footwear.cat', expenseHeadLabel(name)),
  colour: colourLabel,
  month: (month) => (/^\d{4}-\d{2}$/.test(month) ? formatMonthYear(month) : month),
  services: (name) => tStandard('repair.svc', name),
};

const CELL_TEXTS: Record<ColumnType, (value: unknown, key: string) => string> = {
  money: (value) => formatRupees(numberOrZero(value)),
  int: (value) => formatCount(numberOrZero(value)),
  bp: (value) => formatPercent(numberOrZero(value)),
  number: (value) => numberOrZero(value).toLocaleString('en-IN', { maximumFractionDigits: 2 }),
  qty: (value) => formatMilliQty(numberOrZero(value)),
  date: (value) => formatDate(plainText(value)),
  bool: (value) => t(value ? 'common.yes' : 'common.no'),
  // Text may hold several codes: 'SIZE + COLOUR,DISPLAY_WORN' is split at the plus sign and the
  // comma into three.
  enum: (value, key) =>
    (Array.isArray(value) ? value.map(plainText) : plainText(value).split(/\s*[,+]\s*/))
      .filter(Boolean)
      .map((item) => reportEnumLabel(key, item))
      .join(', '),
  sizes: (value) =>
    sizeCounts(value)
      .filter(([, count]) => count !== 0)
      .map(([size, count]) => `${reportSizeLabel(size)}:\u00a0${count}`)
      .join('  '),
  text: (value, key) => {
    // `Object.hasOwn` keeps a key such as 'constructor' from finding a function that the object
    // inherits.
    const translate = Object.hasOwn(STANDARD_TEXTS, key) ? STANDARD_TEXTS[key] : undefined;
    return translate ? [value].flat().map(plainText).map(translate).join(', ') : plainText(value);
  },
};

export function formatReportCell({ key, type }: ReportColumn, row: ReportRow): string {
  const value = row[key];
  // Comes before the check for empty values, because a row with a code can get its text even when
  // the note is empty.
  if (key === 'note' && row.noteCode)
    return composeActivityText('stockMove', row.noteCode, row.noteParams, plainText(value)) || '—';
  if (key === 'note' && row.category === 'EXPENSE') return expenseNote(plainText(value)) || '—';
  const format = Object.hasOwn(CELL_TEXTS, type) ? CELL_TEXTS[type] : plainText;
  // Empty values are caught before formatting, or a missing amount would read as zero. The final
  // dash also covers formatters that return nothing, as for sizes that are all 0.
  const text = (!isEmptyCell(value) && format(value, key)) || '—';
  return key === 'size' ? reportSizeLabel(text) : text;
}

const REPORT_ROW_LINKS: Record<ReportLinkTarget, string> = {
  article: '/stock/:id',
  invoice: '/invoices/:id',
  customer: '/customers/:id',
  supplier: '/suppliers/:id',
  party: '/wholesale/parties/:id',
  purchase: '/purchases/:id',
  creditNote: '/exchange/credit-notes/:id',
  estimate: '/estimates/:id',
  specialOrder: '/special-orders/:id',
  stockAudit: '/stock/audit/:id',
  purchaseReturn: '/purchases/returns/:id',
  supplierScheme: '/suppliers/schemes',
  agent: '/wholesale/agents/:id',
  salesOrder: '/wholesale/orders/:id',
  productionOrder: '/production/orders/:id',
  karigar: '/production/karigars/:id',
  repair: '/repair/:id',
};

export function reportRowLink({ link }: ReportColumn, row: ReportRow): string | null {
  if (!link || !row[link.id] || !Object.hasOwn(REPORT_ROW_LINKS, link.to)) return null;
  // Slashes in an id are encoded, so 'a/../b' becomes 'a%2F..%2Fb' and stays one path segment.
  return REPORT_ROW_LINKS[link.to].replace(':id', encodeURIComponent(plainText(row[link.id])));
}
