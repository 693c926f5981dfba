/*
 * Registers the report routes as the module loads: the list, one report as data, and the same
 * report as a spreadsheet. Both of the latter go through `runReport`, which checks the report's
 * own right besides the route's.
 */
import { reportQuery, type ReportCatalogue } from '@mirvo/domain/api/reports.ts';
import { get } from '#core/route.ts';
import { EXPORTS_REPORTS } from './rights.ts';
import { reportCatalogue, runReport } from './runReport.ts';
import { reportSpreadsheet } from './sheets.ts';

get('/reports', { right: ['reports', 'view'] }, ({ shop }): ReportCatalogue => ({ reports: reportCatalogue(shop) }));
get('/reports/:code', { right: ['reports', 'view'], query: reportQuery }, ({ shop, params, query }) =>
  runReport(shop, params.code, query),
);
get('/reports/:code/xlsx', { right: EXPORTS_REPORTS, query: reportQuery }, ({ shop, params, query }) =>
  reportSpreadsheet(shop, runReport(shop, params.code, query), `mirvo-${params.code}.xlsx`),
);
