import { z } from 'zod';
import { CUSTOMER_KINDS } from '../customers.ts';
import { GENDERS } from '../masters.ts';
import { PAYMENT_MODES } from '../paymentModes.ts';
import type { ColumnType, ReportGroup } from '../reports.ts';
import { id, isoDate, requiredText } from './fields.ts';
import type { ActivityParams } from './journals.ts';
import type { Sent } from './sent.ts';

const code = requiredText(40);

export const reportQuery = z
  .object({
    from: isoDate,
    to: isoDate,
    from2: isoDate,
    to2: isoDate,
    asOf: isoDate,
    brandId: id,
    categoryId: id,
    supplierId: id,
    salesmanId: id,
    locationId: id,
    gender: z.enum(GENDERS),
    kind: z.enum(CUSTOMER_KINDS),
    mode: z.enum(PAYMENT_MODES),
    order: z.enum(['best', 'worst']),
    series: code,
    status: code,
    type: code,
    reason: code,
    groupBy: code,
  })
  .partial();
export type ReportQuery = z.infer<typeof reportQuery>;

/** `from` stands for the period and `from2` for the period that it is compared with. */
export type ReportFilterKey = Exclude<keyof ReportQuery, 'to' | 'to2'>;

export interface ReportDefinition {
  code: string;
  title: string;
  group: ReportGroup;
  filters: readonly ReportFilterKey[];
  /** The first is the default. */
  groupBy: readonly string[];
}

export interface ReportCatalogue {
  reports: Sent<ReportDefinition, 'filters' | 'groupBy'>[];
}

export type ReportLinkTarget =
  | 'article'
  | 'invoice'
  | 'customer'
  | 'supplier'
  | 'party'
  | 'purchase'
  | 'creditNote'
  | 'estimate'
  | 'specialOrder'
  | 'stockAudit'
  | 'purchaseReturn'
  | 'supplierScheme'
  | 'agent'
  | 'salesOrder'
  | 'productionOrder'
  | 'karigar'
  | 'repair';

export interface ReportColumn {
  /** The row's field. `s:7` is the column of the size 7. */
  key: string;
  /** For a client whose catalogue has no heading for the key. */
  label: string;
  type: ColumnType;
  /** The codes that occur in the column, for its filter to offer. */
  values?: string[] | null;
  /** `id` names the row's field that holds the record's id. */
  link?: { to: ReportLinkTarget; id: string } | null;
}

export interface ReportRow {
  [key: string]: unknown;
  /** Tell the `note` of a stock move as a sentence. */
  noteCode?: string | null;
  noteParams?: ActivityParams | null;
}

export interface ReportTableData {
  columns: ReportColumn[];
  rows: ReportRow[];
  totals?: ReportRow | null;
}

export interface ReportSection extends ReportTableData {
  key: string;
  title: string;
}

/** The figures of single reports that their panels show. */
export interface ReportMeta {
  from2?: string | null;
  to2?: string | null;
  groupBy?: string | null;
  best?: string[] | null;
  /** One balance, or one for each payment mode. */
  opening?: number | Record<string, number> | null;
  closing?: number | Record<string, number> | null;
  totalIn?: number | null;
  totalOut?: number | null;
  income?: number | null;
  itc?: { total: number } | null;
  blocked?: number | null;
  payable?: { total: number } | null;
  problems?: number | null;
  buckets?: { days: number; articles: number; pairs: number }[] | null;
  settlement?: { notes: number; pairs: number; exchange: number; credit: number; refund: number } | null;
  loyaltyEnabled?: boolean | null;
  costJumpAlertBp?: number | null;
  check?: { ok: boolean } | null;
  gstMode?: string | null;
  /** The shop charged GST in this period, which it has to report whatever it has become since. */
  hasReturns?: boolean | null;
}

export interface ReportResult extends ReportTableData {
  code: string;
  from?: string | null;
  to?: string | null;
  asOf?: string | null;
  sections: ReportSection[];
  meta: ReportMeta;
}

export type SentReport = Sent<ReportResult, 'sections' | 'meta'>;
