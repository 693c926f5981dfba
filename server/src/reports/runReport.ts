/*
 * Decides which reports a shop has and who may run them, and turns a query into a finished answer.
 * `reportsOf` joins each definition with its full right; the catalogue filters that list, while
 * `runReport` picks one entry, checks its right, fills in the defaults, runs it and has
 * `finishTable` cut the tables down to what this person may see.
 */
import type { ReportDefinition, ReportQuery, ReportResult } from '@mirvo/domain/api/reports.ts';
import { monthStartIst, sameRangeLastYear } from '@mirvo/domain/dates.ts';
import { refusal } from '#core/refusal.ts';
import { holdsRight, requireRight, type Right } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { AFTERSALES_REPORTS, REPAIR_REPORTS } from './catalogue/afterSales.ts';
import { BUYING_REPORTS } from './catalogue/buying.ts';
import { CUSTOMER_REPORTS, WHOLESALE_REPORTS } from './catalogue/customers.ts';
import { GST_REPORTS } from './catalogue/gst.ts';
import { MONEY_REPORTS } from './catalogue/money.ts';
import { PRODUCTION_REPORTS } from './catalogue/production.ts';
import { PURCHASE_REPORTS } from './catalogue/purchases.ts';
import { SALES_REPORTS } from './catalogue/sales.ts';
import { STOCK_REPORTS } from './catalogue/stock.ts';
import type { ReportRequest } from './report.ts';
import { finishTable } from './table.ts';
import { reportTitle, sectionTitle } from './texts.ts';

const FAMILIES = [
  SALES_REPORTS,
  BUYING_REPORTS,
  STOCK_REPORTS,
  CUSTOMER_REPORTS,
  AFTERSALES_REPORTS,
  PURCHASE_REPORTS,
  WHOLESALE_REPORTS,
  PRODUCTION_REPORTS,
  REPAIR_REPORTS,
  MONEY_REPORTS,
  GST_REPORTS,
];

/** The reports that this shop has, whoever asks. */
function reportsOf(shop: ShopContext) {
  // A family or a report without `applies` is there for every shop, as undefined falls back to
  // true.
  return FAMILIES.filter(({ applies }) => applies?.(shop) ?? true).flatMap((family) =>
    family.reports
      .filter(({ applies }) => applies?.(shop) ?? true)
      .map(({ code, filters = [], groupBy = [], right = 'anyStaff', run }) => {
        const definition: ReportDefinition = {
          code,
          title: reportTitle(code),
          group: family.group,
          groupBy,
          filters: groupBy.length > 0 ? [...filters, 'groupBy'] : filters,
        };
        // Both rights must be held. A report that names none of its own adds only `anyStaff`, so
        // its family's right decides.
        return { definition, run, right: { all: [family.right, right] } satisfies Right };
      }),
  );
}

export function reportCatalogue(shop: ShopContext): ReportDefinition[] {
  return reportsOf(shop)
    .filter(({ right }) => holdsRight(shop.staff, right))
    .map(({ definition }) => definition);
}

function requestOf(shop: ShopContext, { filters, groupBy }: ReportDefinition, query: ReportQuery): ReportRequest {
  const { from = monthStartIst(shop.today), to = shop.today, asOf = shop.today } = query;
  const lastYear = sameRangeLastYear({ from, to });
  const period2 = { from: query.from2 ?? lastYear.from, to: query.to2 ?? lastYear.to };
  // Checked after the defaults are filled in, so a lone `from` later than today is refused too.
  if (from > to || period2.from > period2.to) throw refusal('VALIDATION', { field: 'from' });
  // Only the filters that the report lists are copied from the query. The resolved fields come
  // after them and win, so an unknown grouping is replaced by the report's first one.
  return {
    ...Object.fromEntries(filters.map((key) => [key, query[key]])),
    period: { from, to },
    period2,
    asOf,
    groupBy: groupBy.find((grouping) => grouping === query.groupBy) ?? groupBy[0] ?? '',
  };
}

export function runReport(shop: ShopContext, code: string, query: ReportQuery): ReportResult & { title: string } {
  const report = reportsOf(shop).find(({ definition }) => definition.code === code);
  // A report that the shop does not have is not found, whatever rights the person holds; one that
  // it has but they may not see fails at the next check.
  if (!report) throw refusal('NOT_FOUND', { what: 'report' });
  requireRight(shop, report.right);
  const { filters, title } = report.definition;
  const request = requestOf(shop, report.definition, query);
  const { sections = {}, meta, ...main } = report.run(shop, request);
  // The empty grouping becomes undefined here, so the answer names none.
  const groupBy = request.groupBy || undefined;
  // The sections are finished with an empty query, so there `finishTable` narrows only the main
  // table by status, type or reason.
  return {
    code,
    title,
    ...(filters.includes('from') ? request.period : { asOf: filters.includes('asOf') ? request.asOf : shop.today }),
    ...finishTable(shop, main, request, { at: code, groupBy }),
    sections: Object.entries(sections).map(([key, section]) => ({
      key,
      title: sectionTitle(code, key),
      ...finishTable(shop, section, {}, { at: `${code}_${key}` }),
    })),
    meta: {
      ...meta,
      groupBy,
      ...(filters.includes('from2') && { from2: request.period2.from, to2: request.period2.to }),
    },
  };
}
