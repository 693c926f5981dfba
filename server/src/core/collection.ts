import { randomUUID } from 'node:crypto';
import type { SQLInputValue } from 'node:sqlite';
import { declareTable, type Database, type Scope } from './database.ts';
import { checkedName, column, filterSql, orderSql, type Field, type Filter, type Query, type Where } from './query.ts';
import { refusal } from './refusal.ts';

type NumberField<T> = { [K in Field<T>]: NonNullable<T[K]> extends number ? K : never }[Field<T>];

type Index<Name> = Name | readonly Name[] | { order: Name };

interface CollectionOptions<T> {
  /** Names a missing record in `NOT_FOUND`. */
  what?: string;
  /** What lookups filter by, a field or a group of fields, or the `order` of long lists. */
  indexes?: readonly Index<Field<T>>[];
}

function indexSql(table: string, index: Index<string>): string {
  const create = (name: string, columns: string) =>
    `CREATE INDEX IF NOT EXISTS "${table}.${name}" ON "${table}" (shop, ${columns});`;
  if (typeof index === 'string') return create(index, column(index));
  if ('order' in index) return create(`${index.order}:text`, `(${column(index.order)}) COLLATE NOCASE`);
  return create(index.join('.'), index.map(column).join(', '));
}

/** Records of one kind, kept as JSON. Every call sees the records of one shop only. */
export class Collection<T extends { id: string }> {
  readonly name: string;
  readonly #what: string;

  constructor(name: string, { what = name, indexes = [] }: CollectionOptions<T>) {
    this.name = checkedName(name);
    this.#what = what;
    declareTable(
      name,
      `CREATE TABLE IF NOT EXISTS "${name}" (shop TEXT NOT NULL, id TEXT NOT NULL, data TEXT NOT NULL, UNIQUE (shop, id));${indexes.map((index) => indexSql(name, index)).join('')}`,
    );
  }

  find(shop: Scope, id: string | null | undefined): T | undefined {
    const [row] = shop.db.rows(`SELECT data FROM "${this.name}" WHERE shop = ? AND id = ?`, [shop.id, id ?? null]);
    return row && JSON.parse(String(row.data));
  }

  /** Refuses with `NOT_FOUND` when there is none. */
  get(shop: Scope, id: string): T {
    const record = this.find(shop, id);
    if (!record) throw refusal('NOT_FOUND', { what: this.#what });
    return record;
  }

  /** The records with these ids, or all records, by id: one query in place of one for each row of a list. */
  byId(shop: Scope, ids?: readonly (string | null | undefined)[]): Map<string, T> {
    const where: Where<{ id: string }> = { id: { in: ids?.filter((id) => typeof id === 'string') } };
    const records: T[] = this.#select(shop, 'data', { where }).map((row) => JSON.parse(String(row.data)));
    return new Map(records.map((record) => [record.id, record]));
  }

  list(shop: Scope, query: Query<T> = {}): T[] {
    const order = orderSql(query);
    const tail = `ORDER BY ${order.sql} LIMIT ? OFFSET ?`;
    return this.#select(shop, 'data', query, tail, [...order.values, query.limit ?? -1, query.offset ?? 0]).map((row) =>
      JSON.parse(String(row.data)),
    );
  }

  first(shop: Scope, query: Query<T>): T | undefined {
    return this.list(shop, { ...query, limit: 1 })[0];
  }

  /** Pages count from 1. */
  page(shop: Scope, query: Query<T> & { page: number; limit: number }): { rows: T[]; total: number } {
    return {
      rows: this.list(shop, { ...query, offset: (query.page - 1) * query.limit }),
      total: this.count(shop, query),
    };
  }

  count(shop: Scope, filter: Filter<T> = {}): number {
    return Number(this.#select(shop, 'count(*) AS total', filter)[0]?.total);
  }

  /** The length of all records. */
  bytes(shop: Scope): number {
    return Number(this.#select(shop, 'total(octet_length(data)) AS total', {})[0]?.total);
  }

  sum(shop: Scope, field: NumberField<T>, filter: Filter<T> = {}): number {
    return Number(this.#select(shop, `total(${column(field)}) AS total`, filter)[0]?.total);
  }

  /** The sum of a field, and the number of records, for each combination of the `groups` fields, which are no flags. */
  sumBy<G extends Field<T>>(
    shop: Scope,
    field: NumberField<T>,
    groups: readonly [G, ...G[]],
    filter?: Filter<T>,
  ): (Pick<T, G> & { total: number; count: number })[];
  sumBy(shop: Scope, field: string, groups: readonly string[], filter: Filter<T> = {}) {
    return this.#grouped(shop, 'total(figure) AS total, count(*) AS count', field, groups, filter);
  }

  /** The latest date, or last text, of a field for each combination of the `groups` fields. */
  lastBy<G extends Field<T>>(
    shop: Scope,
    field: Field<T>,
    groups: readonly [G, ...G[]],
    filter?: Filter<T>,
  ): (Pick<T, G> & { last: string })[];
  lastBy(shop: Scope, field: string, groups: readonly string[], filter: Filter<T> = {}) {
    return this.#grouped(shop, 'max(figure) AS last', field, groups, filter);
  }

  /** The different texts that a field holds, sorted. */
  distinct(shop: Scope, field: Field<T>, filter: Filter<T> = {}): string[] {
    return this.#select(shop, `DISTINCT ${column(field)} AS value`, filter, 'ORDER BY value COLLATE NOCASE').flatMap(
      ({ value }) => (typeof value === 'string' && value ? [value] : []),
    );
  }

  /** Saves a record under a new id. */
  add(shop: Scope, fields: Omit<T, 'id'>): T {
    const id = randomUUID();
    this.#insert(shop, { ...fields, id });
    return this.get(shop, id);
  }

  /** Saves a new record under its own id; refuses with `ID_CONFLICT` when that is taken. */
  insert(shop: Scope, record: T): T {
    this.#insert(shop, record);
    return record;
  }

  /** Saves the record, whether or not its id exists. */
  put(shop: Scope, record: T): T {
    shop.db.run(`INSERT INTO "${this.name}" VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET data = excluded.data`, [
      shop.id,
      record.id,
      JSON.stringify(record),
    ]);
    return record;
  }

  /** Members that are `undefined` stay as they are. */
  update(shop: Scope, id: string, changes: Partial<T>): T {
    return this.put(shop, { ...withChanges(this.get(shop, id), changes), id });
  }

  remove(shop: Scope, id: string): void {
    shop.db.run(`DELETE FROM "${this.name}" WHERE shop = ? AND id = ?`, [shop.id, id]);
  }

  removeWhere(shop: Scope, where: Where<T>): void {
    const { sql, values } = filterSql({ where });
    if (!sql) throw new Error(`No condition was given for removing ${this.name}`);
    shop.db.run(`DELETE FROM "${this.name}" WHERE shop = ?${sql}`, [shop.id, ...values]);
  }

  /** For signing in, which must find the shop first. */
  acrossShops(db: Database, where: Where<T>): { shop: Scope; record: T }[] {
    const { sql, values } = filterSql({ where });
    return db
      .rows(`SELECT shop, data FROM "${this.name}" WHERE true${sql} ORDER BY rowid`, values)
      .map((row) => ({ shop: { db, id: String(row.shop) }, record: JSON.parse(String(row.data)) }));
  }

  #insert(shop: Scope, record: { id: string }): void {
    const sql = `INSERT INTO "${this.name}" VALUES (?, ?, ?) ON CONFLICT DO NOTHING`;
    if (!shop.db.run(sql, [shop.id, record.id, JSON.stringify(record)])) throw refusal('ID_CONFLICT');
  }

  /** Picks the few fields first: SQLite would else sort whole records, and read each again for every field of it. */
  #grouped(shop: Scope, figures: string, field: string, groups: readonly string[], filter: Filter<T>) {
    const { sql, values } = filterSql(filter, shop.id);
    const fields = [...groups.map((group) => `${column(group)} AS "${group}"`), `${column(field)} AS figure`];
    const keys = groups.map((group) => `"${group}"`).join(', ');
    return shop.db.rows(
      `WITH picked AS MATERIALIZED (SELECT ${fields.join(', ')} FROM "${this.name}" WHERE shop = ?${sql})
       SELECT ${keys}, ${figures} FROM picked GROUP BY ${keys}`,
      [shop.id, ...values],
    );
  }

  #select<R>(shop: Scope, what: string, filter: Filter<R>, tail = '', tailValues: SQLInputValue[] = []) {
    const { sql, values } = filterSql(filter, shop.id);
    return shop.db.rows(`SELECT ${what} FROM "${this.name}" WHERE shop = ?${sql} ${tail}`, [
      shop.id,
      ...values,
      ...tailValues,
    ]);
  }
}

export function collection<T extends { id: string }>(name: string, options: CollectionOptions<T> = {}): Collection<T> {
  return new Collection(name, options);
}

export function withChanges<T extends object>(record: T, changes: Partial<T>): T {
  return { ...record, ...Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== undefined)) };
}
