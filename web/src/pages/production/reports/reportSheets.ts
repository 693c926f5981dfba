/*
 * Turns production report answers into tables of ready-made text. Each exported builder declares
 * its columns, mostly with the helpers words, count, money, percent and quantity, which pair a
 * translated heading with a function from row to cell text. productionReportTable then runs the
 * columns over the rows, so the cells in a row stand in the same order as the headings. Totals
 * come from the report answers and are not summed here. Headings are translated while a builder
 * runs, so a sheet must be built again to appear in another language.
 */
import type { Wip, WipOrder } from '@mirvo/domain/api/production/orders.ts';
import type {
  ConsumptionReport,
  CostReport,
  LowMaterial,
  RegisterReport,
  WagesReport,
} from '@mirvo/domain/api/production/reports.ts';
import { formatCount, formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { type MessageKey, t } from '#platform/messages.ts';
import { articleTitle, materialKindName, milliQtyText, stageName } from '#topics/print/production/texts.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { formatDate } from '#ui/format.ts';

interface ReportColumn<Row> {
  head: string;
  text: (row: Row) => string;
  num?: boolean;
  bold?: boolean;
  /**
   * Already formatted text. The quantity helper has no way to set it, because each of its rows
   * brings its own unit.
   */
  total?: string;
}

/** A report as texts, which the screen and the print both show as they are. */
export interface ReportSheet {
  /**
   * Only the type hides `text`: productionReportTable passes the column objects on whole, so at
   * run time they still hold the function.
   */
  columns: Omit<ReportColumn<never>, 'text'>[];
  rows: string[][];
  cards: { label: string; value: string }[];
}

/**
 * Missing figures are not replaced here but handed to the formatter, which decides how an empty
 * cell reads.
 */
type Figure = number | null | undefined;

function productionReportTable<Row>(
  rows: readonly Row[],
  all: (ReportColumn<Row> | false)[],
  cards: ([MessageKey, string] | false)[] = [],
): ReportSheet {
  // A false entry comes from `seeCost && ...` in a builder. Filtering before both headings and
  // cells are made keeps them aligned: registerSheet without seeCost gives 9 columns instead of
  // 11, and 9 cells in each row.
  const columns = all.filter((column) => column !== false);
  return {
    columns,
    rows: rows.map((row) => columns.map((column) => column.text(row))),
    cards: cards.filter((card) => card !== false).map(([label, value]) => ({ label: t(label), value })),
  };
}

const words = <Row>(head: MessageKey, text: (row: Row) => string, bold = false): ReportColumn<Row> => ({
  head: t(head),
  text,
  bold,
});

/**
 * The first call fixes the formatter and the second makes a column, so cells and total are
 * formatted alike. The total is tested with `== null`, so a total of 0 is still formatted and only
 * a missing one is left out.
 */
const figures =
  (format: (figure: Figure) => string) =>
  <Row>(
    head: MessageKey,
    figure: (row: Row) => Figure,
    { total, bold }: { total?: Figure; bold?: boolean } = {},
  ): ReportColumn<Row> => ({
    head: t(head),
    text: (row) => format(figure(row)),
    num: true,
    bold,
    total: total == null ? undefined : format(total),
  });
const count = figures(formatCount);
/**
 * Amounts are in paise. Cells use the formatter's default second argument, while the cards pass 0
 * for it.
 */
const money = figures((paise) => formatRupees(paise));
const percent = figures(formatPercent);

/**
 * The unit is read from each row, so one column can mix materials measured differently.
 */
const quantity = <Row extends { unit: string }>(
  head: MessageKey,
  milli: (row: Row) => Figure,
  bold = false,
): ReportColumn<Row> => ({
  head: t(head),
  text: (row) => milliQtyText(milli(row), row.unit),
  num: true,
  bold,
});

/**
 * Without seeCost the two per-pair cost columns and the spent card drop out. `costPerPair || null`
 * makes a cost of 0 go to the formatter as a missing figure, so it is not shown as a real price of
 * nothing; 12500 passes unchanged.
 */
export const registerSheet = ({ rows, totals }: RegisterReport, seeCost: boolean) =>
  productionReportTable(
    rows,
    [
      words('production.rep.orderNo', (row) => row.number, true),
      words('common.date', (row) => formatDate(row.date)),
      words('common.article', articleTitle),
      words('common.status', (row) => translateCodeOrWords('production.orderStatus', row.status)),
      count('production.rep.ordered', (row) => row.totalPairs, { total: totals.totalPairs }),
      count('production.finish.good', (row) => row.goodPairs, { total: totals.goodPairs }),
      count('production.finish.seconds', (row) => row.secondsPairs, { total: totals.secondsPairs }),
      count('production.finish.rejected', (row) => row.rejectedPairs, { total: totals.rejectedPairs }),
      words('production.rep.finishedOn', (row) => formatDate(row.finishedOn)),
      seeCost && money('production.cost.estPerPair', (row) => row.estCostPerPair),
      seeCost && money('production.cost.perPair', (row) => row.costPerPair || null),
    ],
    [
      ['production.rep.orders', String(totals.orders)],
      ['production.rep.ordered', formatCount(totals.totalPairs)],
      ['production.finish.good', formatCount(totals.goodPairs)],
      seeCost && ['production.rep.spent', formatRupees(totals.actualCost, 0)],
    ],
  );

/**
 * Only the value column has a total. Without seeCost both that column and the single card go,
 * which leaves the list of cards empty.
 */
export const consumptionSheet = ({ rows, totals }: ConsumptionReport, seeCost: boolean) =>
  productionReportTable(
    rows,
    [
      words('production.material', (row) => row.name, true),
      words('production.materials.kind', (row) => materialKindName(row.kind)),
      quantity('production.rep.toFloor', (row) => row.floorMilli),
      quantity('production.rep.toJob', (row) => row.jobMilli),
      quantity('production.rep.returned', (row) => row.returnedMilli),
      quantity('production.rep.used', (row) => row.consumedMilli, true),
      seeCost && money('production.ledgerCols.value', (row) => row.value, { total: totals.value }),
    ],
    [seeCost && ['production.rep.materialUsed', formatRupees(totals.value, 0)]],
  );

/**
 * A row is dropped when all six figures are zero or missing; a negative balance is truthy, so that
 * row stays. The filter does not touch the totals. The paid card adds advances to payments, so
 * 5000 paid and 2000 advanced give a card for 7000 while the two columns keep them apart.
 */
export const wagesSheet = ({ rows, totals }: WagesReport) =>
  productionReportTable(
    rows.filter((row) => row.pairs || row.wages || row.jobCharges || row.advances || row.paid || row.balance),
    [
      words('production.karigar', (row) => row.name, true),
      count('common.pairs', (row) => row.pairs, { total: totals.pairs }),
      money('production.rep.wagesCol', (row) => row.wages, { total: totals.wages }),
      money('production.rep.jobCharges', (row) => row.jobCharges, { total: totals.jobCharges }),
      money('production.statement.advances', (row) => row.advances, { total: totals.advances }),
      money('production.statement.paid', (row) => row.paid, { total: totals.paid }),
      money('production.rep.balanceToday', (row) => row.balance, { total: totals.balance, bold: true }),
    ],
    [
      ['production.rep.wagesCol', formatRupees(totals.wages, 0)],
      ['production.statement.paid', formatRupees(totals.paid + totals.advances, 0)],
      ['production.rep.balanceToday', formatRupees(totals.balance, 0)],
    ],
  );

/**
 * There is no seeCost argument, so the cost columns are in every sheet built here. The margin
 * column is written out by hand because its cell joins two figures, an amount and a percentage.
 */
export const costSheet = ({ rows, totals }: CostReport) =>
  productionReportTable(
    rows,
    [
      words('common.article', articleTitle, true),
      count('production.finish.good', (row) => row.goodPairs),
      money('production.cost.material', (row) => row.materialPerPair),
      money('production.cost.labour', (row) => row.labourPerPair),
      money('production.cost.overhead', (row) => row.overheadPerPair),
      money('production.cost.perPair', (row) => row.costPerPair, { bold: true }),
      money('production.cost.estPerPair', (row) => row.estCostPerPair),
      percent('production.rep.rejectPct', (row) => row.rejectBp),
      {
        head: t('production.rep.wspMargin'),
        num: true,
        // Only a null or undefined margin becomes a dash. A margin of 0 or below is still printed
        // with its percentage.
        text: (row) =>
          row.marginWsp == null ? '—' : `${formatRupees(row.marginWsp)} (${formatPercent(row.marginWspBp)})`,
      },
    ],
    [
      ['production.finish.good', formatCount(totals.goodPairs)],
      ['production.rep.spent', formatRupees(totals.actualCost, 0)],
    ],
  );

/**
 * The number of columns depends on the data: five fixed ones, then one for each stage in the
 * answer, so four stages give nine columns. The stage columns follow the order of `stages`, and
 * their totals come from `at` there.
 */
export const wipSheet = ({ orders, stages, totalPairs, notStarted }: Wip) =>
  productionReportTable(
    orders,
    [
      words('production.rep.orderNo', (row) => row.number, true),
      words('common.article', articleTitle),
      words(
        'production.rep.dueOn',
        (row) => formatDate(row.plannedEnd) + (row.late ? ` (${t('production.orders.late')})` : ''),
      ),
      count('production.rep.ordered', (row) => row.totalPairs, { total: totalPairs }),
      count('production.wip.notStarted', (row) => row.notStarted, { total: notStarted }),
      ...stages.map(({ code, name, at }) => ({
        head: stageName(code, name),
        num: true,
        total: formatCount(at),
        // Stages are matched by code, not by position, and an order with no entry for a stage
        // counts as 0 there. The row type is spelled out because no helper is here to supply it.
        text: (row: WipOrder) => formatCount(row.stages.find((stage) => stage.code === code)?.at ?? 0),
      })),
    ],
    [
      ['production.rep.openOrders', String(orders.length)],
      ['production.rep.pairsInWork', formatCount(totalPairs)],
    ],
  );

/**
 * Takes a bare list without totals, so no column has a total and the cards fall back to the empty
 * default.
 */
export const lowSheet = (rows: LowMaterial[]) =>
  productionReportTable(rows, [
    words('production.material', (row) => row.name, true),
    words('production.materials.kind', (row) => materialKindName(row.kind)),
    quantity('production.materials.inStore', (row) => row.qtyMilli),
    quantity('production.materials.lowLevel', (row) => row.lowQtyMilli),
    quantity('production.req.short', (row) => row.shortMilli, true),
    words('production.supplier', (row) => row.supplierName ?? '—'),
  ]);
