/*
 * Builds the dropdowns of a report's filter bar. Options come from the masters, from lists fetched
 * on demand, from fixed domain values, or from the columns of the last answer. The full set is put
 * together in display order and then cut down to the filters that the report's definition names. A
 * dropdown with too little to choose from is left out unless the address already uses one of its
 * options.
 */
import type { ReportColumn, ReportDefinition, ReportFilterKey } from '@mirvo/domain/api/reports.ts';
import { CUSTOMER_KINDS } from '@mirvo/domain/customers.ts';
import { GENDERS as REPORT_GENDERS } from '@mirvo/domain/masters.ts';
import { PAYMENT_MODES as REPORT_PAY_MODES } from '@mirvo/domain/paymentModes.ts';
import { useQuery } from '@tanstack/react-query';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { staffNamesQuery } from '#topics/billing/salesmen.ts';
import { reportEnumLabel, reportModeLabel } from '#topics/reports/labels.ts';
import { purchaseSuppliersQuery } from '#topics/suppliers/api.ts';
import { joinParts } from '#ui/format.ts';
import { namedOptions, toOptions, withEmpty, type Option } from '#ui/options.ts';
import { devicesQuery } from './api.ts';

interface FilterSelect {
  key: ReportFilterKey;
  label: string;
  options: Option<string>[];
  /** What the server takes when the address names nothing. */
  usual: string;
}

/** These filters choose among the values that the answer's column of the same name holds. */
const REPORT_VALUE_FILTERS = ['status', 'type', 'reason'] as const;

/** Each list is empty while it loads, when it fails and without the right to it, which hides its filter. */
function useReportFilterOptions(filters: readonly ReportFilterKey[]) {
  // Each query runs just when the report has the filter, and those for suppliers and devices also
  // need a right. The hooks are called regardless, because React needs the same hooks in the same
  // order on each render.
  const { can } = useCurrentStaffRights();
  const suppliers = useQuery({
    ...purchaseSuppliersQuery,
    staleTime: 60_000,
    enabled: filters.includes('supplierId') && can('purchases'),
  }).data;
  const staff = useQuery({ ...staffNamesQuery, enabled: filters.includes('salesmanId') }).data;
  const devices = useQuery({ ...devicesQuery, enabled: filters.includes('series') && can('settings') }).data?.devices;
  // Devices without a series code are dropped. Keying by code merges devices that share one: if
  // two have code A, a single option A remains, with the name of the later device.
  const counters = new Map(
    devices?.flatMap(({ seriesCode, name }) => (seriesCode ? [[seriesCode, name] as const] : [])),
  );
  return {
    suppliers: namedOptions(suppliers?.map(({ supplier }) => supplier) ?? []),
    staff: namedOptions(staff ?? []),
    series: toOptions([...counters.keys()], (code) => joinParts(code, counters.get(code))),
  };
}

/** The selects that a report shows, in their order. `columns` are those of its last answer. */
export function useFilterSelects(
  { code, filters }: ReportDefinition,
  columns: readonly ReportColumn[],
  address: Partial<Record<ReportFilterKey, string>>,
): FilterSelect[] {
  const t = useT();
  const { brands, categories, categoryLabel, locations } = useLookupMasters();
  const { suppliers, staff, series } = useReportFilterOptions(filters);
  // Undefined until the shop's lines are known. The customer kinds then count as an empty list,
  // which hides that filter.
  const wholesale = useCurrentShopLines()?.wholesale;

  // Returns a list of one or none, ready to be spread. `fewest` counts the options before "all" is
  // added: with 2, a shop with one location gets no location filter. If the address already names
  // that location, the filter stays, so that it can be seen and cleared.
  const select = (key: ReportFilterKey, label: string, options: Option<string>[], fewest = 0): FilterSelect[] =>
    options.length < fewest && !options.some(({ value }) => value === address[key])
      ? []
      : [{ key, label, options: withEmpty(t('common.all'), options), usual: '' }];

  // The order here is the order on screen. The payment mode skips `select`: it has no "all" entry,
  // and CASH stands for an address that names no mode.
  const selects: FilterSelect[] = [
    ...select('brandId', t('common.brand'), namedOptions(brands)),
    ...select(
      'categoryId',
      t('common.category'),
      categories.map((category) => ({ value: category.id, label: categoryLabel(category) })),
    ),
    ...select(
      'gender',
      t('reports.filter.gender'),
      toOptions(REPORT_GENDERS, (gender) => t(`footwear.gender.${gender}`)),
    ),
    ...select('supplierId', t('reports.filter.supplier'), suppliers, 1),
    ...select('salesmanId', t('reports.filter.salesman'), staff, 1),
    ...select('locationId', t('reports.filter.location'), namedOptions(locations), 2),
    ...select('series', t('reports.filter.counter'), series, 2),
    ...select(
      'kind',
      t('reports.filter.kind'),
      toOptions(wholesale ? CUSTOMER_KINDS : [], (kind) => reportEnumLabel('kind', kind)),
      1,
    ),
    {
      key: 'mode',
      label: t('reports.filter.mode'),
      options: toOptions(REPORT_PAY_MODES, reportModeLabel),
      usual: 'CASH',
    },
    ...REPORT_VALUE_FILTERS.flatMap((key) => {
      // In the exchange register, the values for the `type` filter sit in the column called
      // `kind`. The key sent to the server stays `type`; just the column lookup and the labels
      // change.
      const kind = code === 'exchange-register' && key === 'type' ? 'kind' : key;
      // Before the first answer there are no columns, so nothing is found and the filter stays
      // hidden unless the address holds a value for it.
      const found = columns.find((column) => column.key === kind)?.values ?? [];
      // What is chosen stays in force, and so in sight, when no row has it any more.
      const chosen = address[key];
      // The set avoids listing the chosen value twice. With A and B found and C chosen, the
      // options are A, B and C; with A chosen, they remain A and B.
      const values = new Set(chosen ? [...found, chosen] : found);
      return select(
        key,
        t(`reports.filter.${key}`),
        toOptions([...values], (value) => reportEnumLabel(kind, value)),
        1,
      );
    }),
  ];
  // Filters that the report doesn't take are dropped last, after the list has been built for all
  // of them.
  return selects.filter(({ key }) => filters.includes(key));
}
