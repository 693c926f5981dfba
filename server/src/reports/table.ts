import type { ReportLinkTarget, ReportQuery, ReportTableData } from '@mirvo/domain/api/reports.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { numberOrZero, type ColumnType } from '@mirvo/domain/reports.ts';
import { groupsOf } from '#core/groups.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { columnLabel, type ColumnKey, type TablePlace } from './texts.ts';

interface ColumnSpec<Field extends string = string> {
  type: ColumnType;
  link?: { to: ReportLinkTarget; id: Field };
  /** Only for staff who may see cost. */
  cost?: true;
  /** Money and counts are added up, unless they are of one thing each, like a price or an age. */
  each?: true;
  /** The rate of one field in another, worked out for every row and for the totals. */
  ratio?: [part: Field, whole: Field];
  /** The row's share of this field's total. */
  share?: Field;
  /** The filter that chooses among this column's values. */
  filter?: 'status' | 'type' | 'reason';
}

type Derived<Field extends string> = ColumnSpec<Field> & ({ ratio: unknown } | { share: unknown });

/** In their order. A key must have a heading in the catalogue, and be a field of the rows unless it is derived. */
export type Columns<Row, Field extends string = keyof Row & string> = {
  [Key in ColumnKey | `s:${string}`]?: Key extends Field ? ColumnType | ColumnSpec<Field> : Derived<Field>;
};

export const linkTo = <const Field extends string>(to: ReportLinkTarget, id: Field) =>
  ({ type: 'text', link: { to, id } }) as const;
export const ratio = <const Field extends string>(part: Field, whole: Field) => ({
  type: 'bp' as const,
  ratio: [part, whole] satisfies [Field, Field],
});
export const shareOf = <const Field extends string>(share: Field) => ({ type: 'bp', share }) as const;
export const filteredBy = (filter: ColumnSpec['filter']) => ({ type: 'enum', filter }) as const;
export const COST = { type: 'money', cost: true } as const;
export const PRICE = { type: 'money', each: true } as const;
export const MEASURE = { type: 'int', each: true } as const;

export interface Table {
  rows: readonly object[];
  columns: Partial<Record<string, ColumnType | ColumnSpec>>;
  /** `false` for no totals row; counts given here stand above the table. */
  totals?: false | Record<string, number>;
}

export function table<Row extends object>(
  rows: readonly Row[],
  columns: NoInfer<Columns<Row>>,
  totals?: Table['totals'],
): Table {
  return { rows, columns, totals };
}

export const rateBp = (part: number, whole: number) => (whole > 0 ? shareBp(part, whole) : null);

/** One row for each key, made from the records that share it; `first` is any of them. */
export function grouped<Item, Row>(
  items: Iterable<Item>,
  keyOf: (item: Item) => unknown,
  rowOf: (own: Item[], first: Item) => Row,
): Row[] {
  return groupsOf(items, keyOf).map(([first, own]) => rowOf(own, first));
}

export const highestFirst =
  <Field extends string>(field: Field) =>
  (a: Record<Field, number>, b: Record<Field, number>) =>
    b[field] - a[field];

const read = (row: object, field: string): unknown => Reflect.get(row, field);

type Spec = ColumnSpec & { key: string };

function visibleColumns(shop: ShopContext, { columns }: Table): Spec[] {
  const seen = Object.entries(columns)
    .flatMap(([key, spec]): Spec[] => (spec ? [{ key, ...(typeof spec === 'string' ? { type: spec } : spec) }] : []))
    .filter(({ type, cost }) => (!cost || shop.special('seeCost')) && (type !== 'money' || shop.special('seeTotals')));
  // A share stands beside what it is a share of.
  return seen.filter(({ share }) => !share || seen.some(({ key }) => key === share));
}

/** How a column's cells and its total are worked out from these rows. */
function figuresOf({ key, type, each, ratio: fields, share }: Spec, rows: readonly object[]) {
  const figure = (row: object, field: string) => numberOrZero(read(row, field));
  const sum = (field: string) => sumOf(rows, (row) => figure(row, field));
  if (fields) {
    const [part, whole] = fields;
    return {
      key,
      cell: (row: object) => rateBp(figure(row, part), figure(row, whole)),
      total: rateBp(sum(part), sum(whole)),
    };
  }
  if (share) {
    const whole = sum(share);
    return { key, cell: (row: object) => rateBp(figure(row, share), whole), total: rateBp(whole, whole) };
  }
  return {
    key,
    cell: (row: object) => read(row, key),
    total: (type === 'money' || type === 'int') && !each ? sum(key) : undefined,
  };
}

/** Filters the rows and adds them up. Only the columns that this person may see leave the server, and no other field. */
export function finishTable(shop: ShopContext, source: Table, query: ReportQuery, place: TablePlace): ReportTableData {
  const specs = visibleColumns(shop, source);
  const rows = source.rows.filter((row) =>
    specs.every(({ key, filter }) => !filter || !query[filter] || read(row, key) === query[filter]),
  );
  const figures = specs.map((spec) => figuresOf(spec, rows));
  const carried = specs.flatMap(({ key, link }) => (key === 'note' ? ['noteCode', 'noteParams'] : (link?.id ?? [])));
  const choices = (key: string, chosen: string | undefined) =>
    [...new Set([...source.rows.map((row) => read(row, key)), chosen])].filter((value) => typeof value === 'string');

  return {
    columns: specs.map(({ key, type, link, filter }) => ({
      key,
      type,
      link,
      label: columnLabel(key, place),
      values: filter && choices(key, query[filter]),
    })),
    rows: rows.map((row) =>
      Object.fromEntries([
        ...figures.map(({ key, cell }) => [key, cell(row)]),
        ...carried.map((field) => [field, read(row, field)]),
      ]),
    ),
    totals:
      source.totals === false
        ? null
        : { ...source.totals, ...Object.fromEntries(figures.map(({ key, total }) => [key, total])) },
  };
}
