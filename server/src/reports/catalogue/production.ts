/*
 * Presents the figures of the production module as report tables. The sums are done by the
 * imported report functions; each entry here passes on the period, takes the rows and says how
 * each column is to be shown. The whole family depends on a shop setting as well as on a right.
 */
import { consumptionReport, costReport, registerReport, wagesReport } from '#production/reports.ts';
import type { ReportFamily } from '../report.ts';
import { COST, filteredBy, linkTo, table } from '../table.ts';

/**
 * Keeps the cost marking of `COST` and adds `each`, which sets a price of one pair apart from a
 * sum of money.
 */
const PER_PAIR = { ...COST, each: true } as const;
const MATERIAL = { name: 'text', kind: 'enum', unit: 'enum' } as const;

export const PRODUCTION_REPORTS: ReportFamily = {
  group: 'PRODUCTION',
  right: ['production', 'view'],
  // Ties the family to the shop's production setting, so the test is made on settings and not on
  // whether production records exist.
  applies: ({ settings }) => settings.lines.production,
  reports: [
    {
      code: 'production-register',
      filters: ['from', 'status'],
      // Cancelled orders are dropped before the table is built, so they are in neither its rows
      // nor anything `table` works out from them. The status filter can therefore only choose
      // among the other statuses.
      run: (shop, { period }) =>
        table(
          registerReport(shop, period).rows.filter(({ status }) => status !== 'CANCELLED'),
          {
            date: 'date',
            number: linkTo('productionOrder', 'id'),
            articleNo: linkTo('article', 'articleId'),
            articleName: 'text',
            status: filteredBy('status'),
            totalPairs: 'int',
            goodPairs: 'int',
            secondsPairs: 'int',
            rejectedPairs: 'int',
            plannedEnd: 'date',
            finishedOn: 'date',
          },
        ),
    },
    {
      code: 'production-cost',
      filters: ['from'],
      right: { all: ['seeCost', 'seeTotals'] },
      // Costs per pair and the margin per pair are marked as unit figures, because adding them
      // down the column would mean nothing. The `Bp` columns are rates.
      run: (shop, { period }) =>
        table(costReport(shop, period).rows, {
          articleNo: linkTo('article', 'articleId'),
          articleName: 'text',
          goodPairs: 'int',
          rejectBp: 'bp',
          materialPerPair: PER_PAIR,
          labourPerPair: PER_PAIR,
          overheadPerPair: PER_PAIR,
          costPerPair: PER_PAIR,
          estCostPerPair: PER_PAIR,
          marginWsp: PER_PAIR,
          marginWspBp: 'bp',
        }),
    },
    {
      code: 'karigar-wages',
      filters: ['from'],
      // All money columns use `COST`, so wages are shown under the same rule as purchase costs.
      run: (shop, { period }) =>
        table(wagesReport(shop, period).rows, {
          name: linkTo('karigar', 'karigarId'),
          pairs: 'int',
          wages: COST,
          jobCharges: COST,
          advances: COST,
          paid: COST,
          balance: COST,
        }),
    },
    {
      code: 'material-consumption',
      filters: ['from'],
      // Quantities stay in the fields ending in `Milli` and are passed on unconverted; the `qty`
      // kind together with `unit` in each row is what the display has to work from.
      run: (shop, { period }) =>
        table(consumptionReport(shop, period).rows, {
          ...MATERIAL,
          floorMilli: 'qty',
          jobMilli: 'qty',
          returnedMilli: 'qty',
          consumedMilli: 'qty',
          value: COST,
        }),
    },
  ],
};
