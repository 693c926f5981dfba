import type { ReportFilterKey, ReportMeta, ReportQuery } from '@mirvo/domain/api/reports.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import type { ReportGroup } from '@mirvo/domain/reports.ts';
import type { Right } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { Table } from './table.ts';
import type { ReportCode } from './texts.ts';

/** The filters that the report takes, with the usual period, day and grouping where none was asked for. */
export interface ReportRequest extends ReportQuery {
  period: DateRange;
  period2: DateRange;
  asOf: string;
  groupBy: string;
}

export interface ReportBody extends Table {
  sections?: Record<string, Table>;
  meta?: ReportMeta;
}

/** One row of the catalogue. */
export interface Report {
  code: ReportCode;
  filters?: readonly ReportFilterKey[];
  groupBy?: readonly string[];
  /** Needed besides the rights of its group. */
  right?: Right;
  /** Whether this shop has the report at all. */
  applies?: (shop: ShopContext) => boolean;
  run: (shop: ShopContext, request: ReportRequest) => ReportBody;
}

export interface ReportFamily {
  group: ReportGroup;
  right: Right;
  applies?: Report['applies'];
  reports: readonly Report[];
}
