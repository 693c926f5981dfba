/*
 * Describes the server reads behind the reports and GST pages as TanStack Query options, so that
 * components asking for the same thing share one cached answer. The catalogue and the report runs
 * also fill in lists and objects that the server may leave out, which spares the screens from
 * testing for them.
 */
import type { DeviceList } from '@mirvo/domain/api/auth.ts';
import type { GstProblems, Gstr1Summary, Gstr3bSummary } from '@mirvo/domain/api/gst.ts';
import type { ReportCatalogue, ReportDefinition, ReportResult, SentReport } from '@mirvo/domain/api/reports.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { apiGet } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';

const FIVE_MINUTES = 300_000;

export function useReportCatalogue() {
  return useQuery({
    // What the shop does decides which reports it has.
    queryKey: ['shop', 'reports'],
    // Missing `filters` and `groupBy` become empty lists, because the filter code calls `includes`
    // and takes `length` on them directly.
    async queryFn(): Promise<ReportDefinition[]> {
      const { reports } = await apiGet<ReportCatalogue>('/reports');
      return reports.map((report) => ({ ...report, filters: report.filters ?? [], groupBy: report.groupBy ?? [] }));
    },
    staleTime: FIVE_MINUTES,
    enabled: useCurrentStaffRights().can('reports'),
  });
}

/**
 * The parameters are part of the key, so each set of filters is cached on its own. The report
 * runner invalidates by the first three parts, so their order has to stay.
 */
export const reportQuery = (code: string, params: object) =>
  queryOptions({
    queryKey: ['reports', 'run', code, params],
    async queryFn(): Promise<ReportResult> {
      const answer = await apiGet<SentReport>(path`/reports/${code}`, params);
      return { ...answer, sections: answer.sections ?? [], meta: answer.meta ?? {} };
    },
  });

export const reportSheetPath = (code: string) => path`/reports/${code}/xlsx`;

/**
 * A constant rather than a function, since it takes no parameters. Callers spread it and add their
 * own `enabled`.
 */
export const devicesQuery = queryOptions({
  queryKey: ['devices'],
  queryFn: () => apiGet<DeviceList>('/devices'),
  staleTime: FIVE_MINUTES,
});

/**
 * The range is compared by its contents, so an equal period in a new object finds the same cached
 * answer.
 */
export const gstProblemsQuery = (period: DateRange) =>
  queryOptions({ queryKey: ['gst', 'problems', period], queryFn: () => apiGet<GstProblems>('/gst/problems', period) });

export const gstr1Query = (period: DateRange) =>
  queryOptions({ queryKey: ['gst', 'gstr1', period], queryFn: () => apiGet<Gstr1Summary>('/gst/gstr1', period) });

export const gstr3bQuery = (period: DateRange) =>
  queryOptions({ queryKey: ['gst', 'gstr3b', period], queryFn: () => apiGet<Gstr3bSummary>('/gst/gstr3b', period) });
