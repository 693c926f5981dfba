/*
 * Prints a worker's account for a period: the totals first, then the work by stage, the list of
 * work and the ledger. The figures arrive ready in the statement and are not summed here, so this
 * code decides just their signs, labels and order. Column definitions are built once and shared
 * between the tables, and paperKit leaves out a table that has no rows.
 */
import type { KarigarStatement } from '@mirvo/domain/api/production/karigars.ts';
import { joinTexts, printRupees } from '../format.ts';
import { findLabel, labelsIn } from '../labels.ts';
import { printDocument } from '../printService.ts';
import { slipKeyValueTable, type SlipOptions, type SlipShop, slipSignatures, slipTotals } from '../slip/slipKit.ts';
import { formatSlipDate } from '../slip/slipLabels.ts';
import type { Column } from '../table.ts';
import { KARIGAR_LEDGER_LABELS, PRODUCTION_PRINT_LABELS } from './labels.ts';
import { productionPaper, tableSection } from './paperKit.ts';

/** For a statement whose stages are named. */
function buildKarigarStatementHtml(statement: KarigarStatement, shop: SlipShop, options: SlipOptions): string {
  const { lang } = options;
  const label = labelsIn(PRODUCTION_PRINT_LABELS, lang);
  // A closing below zero means the worker still holds an advance: -50000 is printed as 50000 under
  // "advanceLeft", while zero or more goes under "toPay". Advances, payments and recoveries are
  // negated below to show them as deductions, and a recovery of 0 gets no line.
  const { karigar, from, to, recovered, closing } = statement;
  // Typed by the one field it reads, so the same column fits both work rows and ledger entries.
  // The pairs and amount columns are shared in the same way.
  const date: Column<{ date: string }> = {
    head: label('date'),
    className: 'day',
    cell: (row) => formatSlipDate(row.date, lang),
  };
  const pairs: Column<{ pairs: number }> = { head: label('pairs'), className: 'r', cell: (row) => row.pairs };
  const amount: Column<{ amount?: number | null }> = {
    head: label('amount'),
    className: 'r',
    // A missing amount is printed as zero rupees.
    cell: (row) => printRupees(row.amount ?? 0),
  };
  // A ledger type without a label of its own is named as another entry, so its row still appears
  // with its amount.
  const typeName = (type: string) => findLabel(KARIGAR_LEDGER_LABELS, type, lang) ?? label('otherEntry');

  // Used in one of two places: under the ledger table, or by itself when there are no entries. An
  // empty table section returns nothing, including what was to stand under it, and the signatures
  // would be lost with it.
  const signatures = slipSignatures(label('karigar'), label('owner'));

  return productionPaper({ shop, ...options, title: label('statement'), subject: karigar.name }, [
    slipKeyValueTable([
      [label('karigar'), karigar.name],
      [label('phone'), karigar.phone],
      [label('period'), `${formatSlipDate(from, lang)} – ${formatSlipDate(to, lang)}`],
    ]),
    slipTotals([
      [label('opening'), printRupees(statement.opening)],
      [`${label('workDone')} (${statement.pairs} ${label('pairs')})`, printRupees(statement.earned)],
      [label('advances'), printRupees(-statement.advances)],
      [label('paid'), printRupees(-statement.paid)],
      recovered !== 0 && [label('recovered'), printRupees(-recovered)],
      [label(closing < 0 ? 'advanceLeft' : 'toPay'), printRupees(Math.abs(closing)), 'b'],
    ]),
    tableSection(label('workDone'), {
      rows: statement.byStage,
      columns: [{ head: label('stage'), cell: (row) => row.stage }, pairs, amount],
    }),
    tableSection(label('workList'), {
      rows: statement.work,
      columns: [date, { head: label('work'), cell: (row) => joinTexts(' · ', row.stage, row.orderNo) }, pairs, amount],
    }),
    tableSection(label('ledger'), {
      rows: statement.entries,
      columns: [
        date,
        { head: label('details'), cell: (entry) => joinTexts(' · ', typeName(entry.type), entry.refNo) },
        amount,
        { head: label('balance'), className: 'r', cell: (entry) => printRupees(entry.balance) },
      ],
      under: signatures,
    }),
    statement.entries.length === 0 && signatures,
  ]);
}

export const printKarigarStatement = (statement: KarigarStatement, shop: SlipShop, options: SlipOptions) =>
  printDocument(buildKarigarStatementHtml(statement, shop, options), { paper: options.paper });
