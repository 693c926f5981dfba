import type { SQLInputValue } from 'node:sqlite';
import { phoneNumberIn } from '@mirvo/domain/identifiers.ts';
import { toLatinDigits, undotted } from '@mirvo/domain/text.ts';

export type Field<T> = keyof T & string;

interface Comparison<V> {
  in?: readonly V[];
  not?: V;
  /** `from` and `to` include their bound; `above` and `below` do not. */
  from?: V;
  to?: V;
  above?: V;
  below?: V;
  /** Equal but for the case of Latin letters and the script of digits. */
  sameText?: string;
}

type Condition<V> = [NonNullable<V>] extends [readonly (infer Item)[]] ? { has?: Item } : V | Comparison<V>;

/** Every condition must hold. One that is `undefined` is no condition, so optional filters pass straight in. */
export type Where<T> = { [K in Field<T>]?: Condition<T[K]> };

export interface Filter<T> {
  where?: Where<T>;
  /** Every word of `text` must stand somewhere in one of the fields. A phone number is found however it is written. */
  search?: { text: string | undefined; in: readonly Field<T>[] };
}

type Order<T> = Field<T> | `-${Field<T>}`;

export interface Query<T> extends Filter<T> {
  /**
   * A leading "-" sorts downwards. Ties, and queries without an order, keep the order of saving. A search in the field
   * that comes first here lists what matches best before all else.
   */
  orderBy?: Order<T> | readonly Order<T>[];
  /** Reverses the order of saving. */
  newestFirst?: boolean;
  limit?: number;
  offset?: number;
}

/** Names of tables and fields cannot be bound as values, so they are checked instead. */
export function checkedName(name: string): string {
  if (!/^[a-z]\w*$/i.test(name)) throw new Error(`Not a table or field name: ${name}`);
  return name;
}

export const column = (field: string) => (field === 'id' ? 'id' : `data ->> '$.${checkedName(field)}'`);

function bindable(value: unknown): SQLInputValue {
  if (typeof value === 'boolean') return Number(value);
  if (value === null || typeof value === 'string' || typeof value === 'number') return value;
  return JSON.stringify(value);
}

const OPERATORS: Record<string, (column: string) => string> = {
  is: (name) => `${name} IS ?`,
  not: (name) => `${name} IS NOT ?`,
  in: (name) => `${name} IN (SELECT value FROM json_each(?))`,
  from: (name) => `${name} >= ?`,
  to: (name) => `${name} <= ?`,
  above: (name) => `${name} > ?`,
  below: (name) => `${name} < ?`,
  sameText: (name) => `${name} GLOB ?`,
  has: (name) => `? IN (SELECT value FROM json_each(${name}))`,
};

const wordsOf = (text: string) => text.split(/\s+/).filter(Boolean);

const ZEROS = ['0', '०', '০', '௦', '൦'];
/** A digit in every script, or a letter in both cases. */
const formsOf = (sign: string) =>
  /\d/.test(sign)
    ? ZEROS.map((zero) => String.fromCharCode(zero.charCodeAt(0) + Number(sign))).join('')
    : sign.toLowerCase() + sign.toUpperCase();
/** For GLOB: the text, from whatever keyboard it came. */
const inAnyForm = (text: string) => toLatinDigits(text).replace(/[a-z\d[*?]/gi, (sign) => `[${formsOf(sign)}]`);

const looksLike = (field: string) => `replace(${column(field)}, '\u093c', '') GLOB ?`;

/** A paper keeps the names and the mobile that it was made with, but is also found by those of today. */
const NOW: Partial<Record<string, { table: string; id: string; fields: string[] }>> = {
  customerName: { table: 'customers', id: 'customerId', fields: ['name'] },
  customerPhone: { table: 'customers', id: 'customerId', fields: ['mobile', 'altPhone'] },
  supplierName: { table: 'suppliers', id: 'supplierId', fields: ['name'] },
};

function holds(field: string, shopId: string, pattern: string): { sql: string; values: SQLInputValue[] } {
  const now = NOW[field];
  if (!now) return { sql: looksLike(field), values: [pattern] };
  const isTheirs = now.fields.map(looksLike).join(' OR ');
  return {
    sql: `${looksLike(field)} OR ${column(now.id)} IN (SELECT id FROM ${now.table} WHERE shop = ? AND (${isTheirs}))`,
    values: [pattern, shopId, ...now.fields.map(() => pattern)],
  };
}

/** The conditions of a filter, each beginning with AND, and the values to bind. */
export function filterSql<T>({ where, search }: Filter<T>, shopId = ''): { sql: string; values: SQLInputValue[] } {
  let sql = '';
  const values: SQLInputValue[] = [];
  for (const [field, condition] of Object.entries(where ?? {})) {
    const comparison = typeof condition === 'object' && condition !== null ? condition : { is: condition };
    for (const [name, value] of Object.entries(comparison)) {
      if (value === undefined) continue;
      const operator = OPERATORS[name];
      if (!operator) throw new Error(`Not a comparison: ${name}`);
      sql += ` AND ${operator(column(field))}`;
      values.push(bindable(name === 'sameText' ? inAnyForm(String(value)) : value));
    }
  }
  if (search?.text) {
    const isSomewhere = (word: string) => {
      const fields = search.in.map((field) => holds(field, shopId, `*${inAnyForm(undotted(word))}*`));
      values.push(...fields.flatMap((field) => field.values));
      return `(${fields.map((field) => field.sql).join(' OR ')})`;
    };
    const found = wordsOf(search.text).slice(0, 12).map(isSomewhere).join(' AND ');
    const phone = phoneNumberIn(search.text);
    if (found) sql += ` AND (${found}${phone ? ` OR ${isSomewhere(phone)}` : ''})`;
  }
  return { sql, values };
}

/** The terms to sort by, and the values to bind. */
export function orderSql<T>({ orderBy = [], newestFirst, search }: Query<T>): { sql: string; values: SQLInputValue[] } {
  const orders: readonly string[] = typeof orderBy === 'string' ? [orderBy] : orderBy;
  const terms = orders.map((order) => {
    const field = order.replace(/^-/, '');
    // A day has no capitals, and without a collation its index gives the order too.
    const collation = field === 'date' ? '' : 'COLLATE NOCASE';
    return `(${column(field)}) ${collation} ${order.startsWith('-') ? 'DESC' : 'ASC'}`;
  });
  const values: SQLInputValue[] = [];
  if (search?.text && search.in.some((field) => field === orders[0])) {
    const whole = inAnyForm(undotted(wordsOf(search.text).join(' ')));
    // The whole text of a field, then its beginning.
    for (const pattern of [`${whole}*`, whole]) {
      terms.unshift(`(${search.in.map((field) => `ifnull(${looksLike(field)}, 0)`).join(' OR ')}) DESC`);
      values.unshift(...search.in.map(() => pattern));
    }
  }
  return { sql: [...terms, newestFirst ? 'rowid DESC' : 'rowid'].join(', '), values };
}
