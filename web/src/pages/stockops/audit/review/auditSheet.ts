/*
 * Turns a finished audit into a printable report and prints it. The header cards come from the
 * totals of the review, whereas the table and its totals row are worked out here from the single
 * cells that changed. Everything is formatted to text before it reaches the table report, and
 * showValues decides whether the cost column and the short value card appear.
 */
import type { AuditReview, StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { currentLanguage, t } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { printTableReport, type ReportDocument, type ReportTableBlock } from '#topics/print/tableReport.ts';
import { formatDate, joinParts } from '#ui/format.ts';
import { formatBpOneDecimal } from '../../kit/texts.ts';
import { isChangedCell } from '../api.ts';

interface AuditSheet {
  shopName: string;
  audit: StockAudit;
  review: AuditReview;
  showValues: boolean;
}

/**
 * Puts a plus before a gain: 3 gives '+3', -2 gives '-2', 0 gives '0', and a missing difference
 * gives a dash.
 */
const signed = (diff: number | null | undefined) => (diff && diff > 0 ? `+${diff}` : String(diff ?? '–'));
/**
 * A missing value prints as nothing, while a true 0 is still printed as an amount.
 */
const rupees = (paise: number | null | undefined) => (paise == null ? '' : formatRupees(paise, 0));

/**
 * One line per changed size, not per article, so an article with three changed sizes takes three
 * lines.
 */
function differencesTable({ review, showValues }: AuditSheet): ReportTableBlock {
  // Each cell carries its row along for the article and colour columns. Damaged and seconds pairs
  // are added into one figure: 1 and 2 give 3 set aside.
  const cells = review.rows.flatMap((row) =>
    row.cells.filter(isChangedCell).map((cell) => ({ ...cell, row, aside: cell.damaged + cell.seconds })),
  );
  // The order must match the cells of each row and of the totals below, which are placed by
  // position alone. The cost column comes last, so leaving it out shifts no other.
  const headers = [
    t('common.article'),
    t('common.colour'),
    t('common.size'),
    t('stockops.audit.books'),
    t('stockops.audit.found'),
    t('stockops.audit.diff'),
    t('stockops.audit.setAside'),
    ...(showValues ? [t('stockops.audit.valueAtCost')] : []),
  ];
  // Losses and gains are summed apart so that they don't cancel out: differences of -2, 3, -1 and
  // null give -3 here and 3 below, printed as '-3 / +3'.
  const short = sumOf(cells, (cell) => Math.min(0, cell.diff ?? 0));
  const excess = sumOf(cells, (cell) => Math.max(0, cell.diff ?? 0));
  // Five blanks bring the first sum under the difference column.
  const totals = [
    '',
    '',
    '',
    '',
    '',
    `${short} / +${excess}`,
    String(sumOf(cells, (cell) => cell.aside)),
    rupees(sumOf(cells, (cell) => cell.value ?? 0)),
  ];
  // Article, colour and size are text, and columns from index 3 on are numeric. An uncounted size
  // shows a dash, unlike one counted as 0, and nothing set aside leaves its cell blank. Without
  // changed cells there is no totals row.
  return {
    headers,
    numeric: headers.map((_, column) => column >= 3),
    rows: cells.map(({ row, size, expectedNow, counted, diff, aside, value }) => [
      `${row.articleNo} ${row.name}`,
      colourLabel(row.colour),
      sizeLabel(size),
      String(expectedNow),
      String(counted ?? '–'),
      signed(diff),
      String(aside || ''),
      rupees(value),
    ]),
    totals: cells.length > 0 ? totals : null,
  };
}

/**
 * The short value card needs both the right to see costs and a value that is there; a value of 0
 * still gets its card.
 */
function auditSheetReport(sheet: AuditSheet): ReportDocument {
  const {
    shopName,
    audit,
    review: { totals },
    showValues,
  } = sheet;
  return {
    shopName,
    lang: currentLanguage(),
    title: t('stockops.audit.sheetTitle', { number: audit.number }),
    period: joinParts(audit.locationName, formatDate(audit.date)),
    cards: [
      { label: t('stockops.audit.counted'), value: formatCount(totals.countedPairs) },
      { label: t('stockops.audit.short'), value: formatCount(totals.shortPairs) },
      { label: t('stockops.audit.excess'), value: formatCount(totals.excessPairs) },
      { label: t('stockops.audit.shrinkLabel'), value: formatBpOneDecimal(totals.shrinkBp) },
      ...(showValues && totals.shortValue != null
        ? [{ label: t('stockops.audit.shortValue'), value: rupees(totals.shortValue) }]
        : []),
    ],
    tables: [differencesTable(sheet)],
    footer: joinParts(
      audit.finishedByName && t('stockops.audit.finishedBy', { name: audit.finishedByName }),
      audit.counters.map(({ staffName, pairs }) => `${staffName}: ${pairs}`).join(', '),
    ),
  };
}

/**
 * Hands back the promise of the print, so the caller can report a failure.
 */
export const printAuditSheet = (sheet: AuditSheet): Promise<void> => printTableReport(auditSheetReport(sheet));
