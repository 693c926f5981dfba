/*
 * Turns the address into the state of a report's filters: the raw texts for the controls, the two
 * periods with defaults filled in, and the parameters to send.
 */
import type { ReportDefinition, ReportFilterKey, ReportQuery } from '@mirvo/domain/api/reports.ts';
import { sameRangeLastYear } from '@mirvo/domain/dates.ts';
import { reportPresetRange } from '#topics/reports/periods.ts';
import { useAddressFilter } from '#ui/address.ts';

/** The empty text is no filter, and stays out of the address. */
const NO_FILTERS: Record<keyof ReportQuery, string> = {
  from: '',
  to: '',
  from2: '',
  to2: '',
  asOf: '',
  brandId: '',
  categoryId: '',
  gender: '',
  supplierId: '',
  salesmanId: '',
  locationId: '',
  series: '',
  kind: '',
  mode: '',
  status: '',
  type: '',
  reason: '',
  groupBy: '',
  order: '',
};

/**
 * Tests the shape alone: "2024-1-5" or the empty text gives the fallback.
 */
const dateOr = (text: string, fallback: string) => (/^\d{4}-\d\d-\d\d$/.test(text) ? text : fallback);

/** A report's filters live in the address, so that a link or a reload opens it filtered. */
export function useReportFilterState({ filters, groupBy }: ReportDefinition) {
  const [address, set] = useAddressFilter(NO_FILTERS);
  const has = (key: ReportFilterKey) => filters.includes(key);

  const thisMonth = reportPresetRange('thisMonth');
  // Each end falls back by itself, so an address with just `from` runs to the end of the preset.
  const period = { from: dateOr(address.from, thisMonth.from), to: dateOr(address.to, thisMonth.to) };
  // Taken from the period in force, so the default comparison moves along with it.
  const lastYear = sameRangeLastYear(period);
  const period2 = { from: dateOr(address.from2, lastYear.from), to: dateOr(address.to2, lastYear.to) };

  const params: Partial<typeof NO_FILTERS> = {};
  // Raw values are copied first, and the lines below then overwrite the dates, so a malformed one
  // is not sent.
  for (const key of filters) if (address[key]) params[key] = address[key];
  if (has('from')) Object.assign(params, period);
  if (has('from2')) Object.assign(params, { from2: period2.from, to2: period2.to });
  // Keeps a chosen grouping and otherwise names the report's first one.
  if (has('groupBy')) params.groupBy ??= groupBy[0];

  return { address, set, params, period, period2, has };
}

export type ReportFilterState = ReturnType<typeof useReportFilterState>;
